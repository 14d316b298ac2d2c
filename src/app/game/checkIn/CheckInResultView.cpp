#include "app/common/ConfigManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/basePanel.h"
#include "app/game/checkIn/CheckInView.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CheckInCtrl.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Timeline.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/widget/ScrollView.h"

namespace game {

// The card that tells the result of a paid check-in: the constellation and how good it is, what was won, and the buff, or how the
// last one has changed. It opens with light, and can be closed when all of it has been seen. Without rewards it shows the
// constellation alone.
class CheckInResultView : public basePanel {
public:
	static constexpr const char *reveal = "CheckInResultView-ani"; // on the UI context
	struct Args {
		Value param; // {rewardIndex, reward}
		bool bShowAward = true;
		static Args from(const Value &data) { return {data["param"] ? data["param"] : data, data["bShowAward"].toBool(true)}; }
	};
	explicit CheckInResultView(Node &layout);
	void onInit(const Args &args);

private:
	void onDestroy(bool cleanup, bool byExit) override;
	void fillBuff();
	void fillRewards(const std::vector<ItemInfo> &things);
	Flow<> tabReveal(vandoContext &c);
	void revealCell(size_t index);
	Ref<VideoSprite> film(const std::string &name, const Ref<Node> &on, bool isAdditive = false);

	static constexpr double cell = 118;
	std::string grade_; // "orange", "purple", "blue"; "": there is no such result
	NodeList cells_;
};

const Screen<CheckInResultView> checkInResultViewScreen{"CheckInResultView"};

CheckInResultView::CheckInResultView(Node &layout) : basePanel(layout)
{
	setPlayCloseSound("sound_politics_button_click");
	setLocalString(child<Label>("txtQuit"), i18nt(440008));
	setLocalString(child<Label>("labBuffTitleFirst"), i18nt(251234));
	setIsHidePrePanel(false);
	setAutoClose(true);
	child("_CommonItemView")->setVisible(false);
	child<Button>("btnClose")->setClickCallback([this] {
		if (getAutoClose())
			closePanel();
	});
}

void CheckInResultView::onInit(const Args &args)
{
	setBlurBGEnable(!args.bShowAward);
	Value row = gConfig->getServerConfig("daily_checkin_reward", args.param["rewardIndex"], true);
	child("bgReward")->setVisible(false);
	child("nodeBuffRow")->setVisible(false);
	if (int stage = row["stage"].toInt(); stage >= 1 && stage <= 3) {
		constexpr const char *grades[] = {"orange", "purple", "blue"};
		grade_ = grades[stage - 1];
		child<Sprite>("ImgGrade")->setSpriteFrame("bg_sign_" + grade_ + "02.png", false);
		child<Sprite>("circleGrade")->setSpriteFrame("bg_sign_" + grade_ + "03.png", false);
		child<Sprite>("ImgConstellation")->setSpriteFrame(row["constellation"].toText(), false);
		setLocalString(child<Label>("labName"), i18nt(row["name"]));
		setLocalString(child<Label>("labResult"), i18nt(row["resultText"]));
		if (args.bShowAward) {
			fillBuff();
			if (child("bgReward")->isVisible() && !args.param["reward"].empty())
				fillRewards(resItemFactory::thingsOf(args.param["reward"]));
		}
	}
	if (args.bShowAward) {
		gUIContext->stop(reveal);
		gUIContext->call(reveal, flow(this, &CheckInResultView::tabReveal));
	} else if (!grade_.empty()) {
		film("checkinresult_" + grade_, child("nodeVideo"));
	}
}

// The first one of the day is new, with what was won; a later one shows what has become of the buff.
void CheckInResultView::fillBuff()
{
	auto &stars = ctrl<CheckInCtrl>();
	bool isSenior = stars.isSenior(), isFirst = isSenior && stars.isFirstSeniorToday();
	child("nodeBuffRow")->setVisible(isSenior);
	child("bgReward")->setVisible(!isSenior || isFirst);
	child("bgReward")->setContentSize(600, isSenior ? 180 : 140);
	child("labBuffTitleFirst")->setVisible(isFirst);
	for (const char *part : {"iconArrow", "labBuffAfter"})
		child(part)->setVisible(isSenior && !isFirst);
	auto before = child<Label>("labBuffBefore");
	for (const Ref<Label> &label : {before, child<Label>("labBuffAfter")})
		ZadaDChangeTextToHtml(label);
	setLocalString(before, isFirst ? stars.getBuffDesc() : stars.getOldBuffDesc());
	UIUtil::SetGray(*before, !isFirst);
	setLocalString(child<Label>("labBuffAfter"), stars.getBuffDesc());
	if (isFirst)
		before->setPositionX(child("nodeBuffRow")->getContentSize().width / 2);
}

// In one row, which scrolls when it is long.
void CheckInResultView::fillRewards(const std::vector<ItemInfo> &things)
{
	constexpr double longest = 480;
	double length = cell * double(things.size()), width = std::min(length, longest);
	auto view = child<ScrollView>("scrollView");
	view->setContentSize(width, cell);
	view->setInnerContainerSize({length, cell});
	view->setInnerContainerPosition({(width - length) / 2, 0});
	view->setTouchEnabled(length > longest);
	for (size_t i = 0; i < things.size(); i++) {
		Ref<Node> item = child("_CommonItemView")->clone();
		item->setVisible(true);
		item->setPosition(cell * (double(i) + 0.5), cell / 2);
		view->addChild(item);
		item->as<CommonItemView>()->init(things[i]);
		item->setCascadeOpacityEnabledEx(true);
		item->setOpacity(0);
		cells_.push_back(item);
	}
}

Ref<VideoSprite> CheckInResultView::film(const std::string &name, const Ref<Node> &on, bool isAdditive)
{
	auto video = videoMgr->newVideo(*this, {.name = {name}, .isLoop = true, .isAdditive = isAdditive});
	on->addChild(video, -1);
	return video;
}

Flow<> CheckInResultView::tabReveal(vandoContext &)
{
	setAutoClose(false);
	setCantNavigateBack(true);
	Size room = director().screen().size;
	Ref<Node> dusk = make<ColorLayer>(Color{0, 0, 0, 255}, room);
	dusk->setPosition(node.toNode({0, 0}));
	dusk->setOpacity(0);
	node.addChild(dusk, -1, "colorMask");
	dusk->run(fadeTo(1, 178));
	for (const char *part : {"nodeOther", "beijingL", "beijingR"}) {
		child(part)->setCascadeOpacityEnabledEx(true);
		child(part)->setOpacity(0);
	}
	child("ImgConstellation")->setScale(0.8);
	child("ImgConstellation")->run(scaleTo(0.2, 1));
	co_await g_t::delay(1);

	for (const char *part : {"beijingL", "beijingR"})
		child(part)->run(fadeIn(0.3));
	if (!grade_.empty())
		film("checkinresult_" + grade_, child("beijingR"));
	ZadaDPlayCreatorAnim(*this,
						 {.target = Ref<Node>(&node), .animNodeName = "nodeVideo", .animName = "effect_ui_divination_result"});
	co_await g_t::delay(0.3);

	film("checkinresult_star", child("nodeLightVideo"), true);
	child("nodeOther")->run(fadeIn(0.5));
	co_await g_t::delay(0.5);

	revealCell(0);
	setCantNavigateBack(false);
	setAutoClose(true);
}

void CheckInResultView::revealCell(size_t index)
{
	if (index >= cells_.size() || !cells_[index])
		return;
	cells_[index]->setOpacity(255);
	auto light = ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_report_05", .addToObj = cells_[index], .isAutoRemove = true});
	light.node->setPosition(cells_[index]->getContentSize().width / 2, cells_[index]->getContentSize().height / 2);
	node.after(0.06, [this, index] { revealCell(index + 1); });
}

void CheckInResultView::onDestroy(bool cleanup, bool byExit)
{
	gUIContext->stop(reveal);
	if (auto below = gUIMgr->get<CheckInView>()) { // which has hidden its buff for this
		below->getBuffNode()->stopAllActions();
		below->getBuffNode()->run(fadeIn(0.3));
	}
	basePanel::onDestroy(cleanup, byExit);
}

} // namespace game
