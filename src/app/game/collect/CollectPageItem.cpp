#include "app/game/collect/CollectPageItem.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/collectRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/CollectConfig.h"
#include "app/constdef/HintDef.h"
#include "app/game/collect/collectTimeCountDown.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Director.h"

namespace game {

using State = CollectDef::StateTextType;

CollectPageItem::CollectPageItem(Node &pages) : View(pages)
{
	for (int type : CollectConfig::UiType) {
		of(type).type = type;
		of(type).paper = child("imgPaper0" + std::to_string(type));
	}
}

void CollectPageItem::build(const Ref<Node> &screen)
{
	screen_ = screen;
	for (Banner &banner : banners_)
		bind(banner);
	updateUI();
}

void CollectPageItem::bind(Banner &banner)
{
	Node &paper = *banner.paper;
	auto button = childOf<Button>(paper, "btnPaper");
	HintButton::extend(button, gHintType::COLLECT_NUM, childOf<Node>(paper, "nodeHint")).setHintConditionParam(banner.type);
	button->setActionTarget(banner.paper);
	button->enableClickAction(true, 0.97);
	button->setClickCallback([this, &banner] { onTap(banner); }, "sound_collect_battle");
	childOf<Node>(paper, "nodeDispatchMinister")->setVisible(false);
}

// --- what they show

void CollectPageItem::updateUI()
{
	for (Banner &banner : banners_)
		updateLock(banner);
	updateAllDispatch();
}

void CollectPageItem::updateLock(Banner &banner)
{
	Node &paper = *banner.paper;
	auto lock = ctrl<CollectCtrl>().isUnlockByType(banner.type);
	childOf<Node>(paper, "nodeLocked")->setVisible(!lock.isOpen);
	for (const char *part : {"nodeNum", "nodeEffect", "txtReward"})
		childOf<Node>(paper, part)->setVisible(lock.isOpen);
	childOf<Button>(paper, "btnPaper")->setTouchEnabled(lock.isOpen);
	if (!lock.isOpen) {
		setLocalString(childOf<Label>(paper, "labelLocked"), lock.missing);
		UIUtil::SetGray(*childOf<Node>(paper, "imgPaper"), true);
		return;
	}
	if (banner.flag)
		return;
	banner.flag = childOf<Node>(paper, "nodeSpine")->as<CollectPageSpine>();
	banner.flag->setTarget(childOf<Node>(paper, "nodeEffect"));
	banner.flag->setCollectType(banner.type);
	banner.flag->setAnimationMgr(screen_);
	banner.flag->startIdle();
	UIUtil::SetGray(*childOf<Node>(paper, "imgPaper"), false); // it hangs there until the cloth has been drawn
	engine::preloadSkeleton(*this, banner.flag->getFile(), {},
							[still = childOf<Node>(paper, "imgPaper")] { still->setVisible(false); });
	if (Ref<Node> content = paper.find("nodeContent"))
		content->as<CollectPageContent>()->extend(banner.flag->getFlag(), banner.flag->getFile());
}

void CollectPageItem::updateAllDispatch()
{
	for (int type : CollectConfig::UiType)
		updateTimesForType(type);
}

void CollectPageItem::updateTimesForType(int type)
{
	auto &collect = ctrl<CollectCtrl>();
	if (!collect.isUnlockByType(type).isOpen)
		return;
	Node &paper = *of(type).paper;
	collect.setTimeLabel(childOf<Label>(paper, "labTimes"), type);
	int state = collect.getState(type);
	childOf<Node>(paper, "imgAddSeat")->setVisible(state == State::NOTENOUGH);
	childOf<Node>(paper, "nodeSupplement")->setVisible(state == State::NOTENOUGH);
	childOf<Node>(paper, "nodeTime")->setVisible(state != State::FULL);
	Ref<Node> glow = childOf<Node>(paper, "nodeFullAni");
	glow->setVisible(state == State::FULL);
	if (state == State::FULL)
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_collection_shinetips", .addToObj = glow, .addCheck = true, .loop = true});
	childOf<Node>(paper, "recoverTime")->as<collectTimeCountDown>()->init({type});
	ZadaDShowCountDownIconAni(childOf<Node>(paper, "iconRecoverTime"));
	updateRewardForType(type);
}

void CollectPageItem::setTimes(int type, int64_t left, int64_t most)
{
	Node &paper = *of(type).paper;
	ctrl<CollectCtrl>().setTimeLabel(childOf<Label>(paper, "labTimes"), type, std::max<int64_t>(0, left), most);
	childOf<Node>(paper, "nodeSupplement")->setVisible(left <= 0);
}

void CollectPageItem::updateRewards()
{
	for (int type : CollectConfig::UiType)
		updateRewardForType(type);
}

void CollectPageItem::updateRewardForType(int type)
{
	auto yield = double(ctrl<CollectCtrl>().getItemBaseAddByType(type).totalNum);
	setLocalString(childOf<Label>(*of(type).paper, "txtReward"),
				   i18nt_rich_html(260025, Value::table({{"num", ZadaDConvertNumberWithIndentation(yield)}})));
}

// --- taps

void CollectPageItem::switchPage(int type)
{
	current_ = type;
}

void CollectPageItem::onTap(Banner &banner)
{
	auto &collect = ctrl<CollectCtrl>();
	if (collect.isQuickUnderWay()) // what is left is being collected
		return;
	int type = banner.type;
	if (collect.getHasTimes(type) <= 0) {
		constexpr double hasLooked = 1; // who has been collecting until now doesn't know yet that nothing is left
		if (TapGuard::pauseBeforeTap() >= hasLooked)
			offerItems(type);
		return;
	}
	setStopPlayingCollectEffect(false);
	if (block_)
		block_(true);
	bool isMiracle = collect.isMiracle(type);
	int miracle = isMiracle ? collect.getCollectionMiracleType(type) : 0;
	int64_t value = isMiracle ? collect.getMiracleValue(type) : collect.getItemBaseAddByType(type).totalNum;
	collect.updateUseTimes(type, 1, isMiracle);
	waitForPause();
	Value once = Value::table({{"triggerMiracle", isMiracle}, {"collectValue", value}, {"miracleType", miracle}});
	Value page = Value::table({{"collectionType", type}, {"result", Value::list({once})}});
	send("MSSSAGE_SERVER_COLLECT_TIMESCHANGE", {{"resultData", Value::list({page})}});
	send("MSSSAGE_SERVER_COLLECT_TIMESREPLY", {{"collectType", type}});
	if (current_ && banner.flag)
		banner.flag->showCollectSuc();
}

// All banners share one pause, so one request carries the taps on all of them.
void CollectPageItem::waitForPause()
{
	constexpr double pause = 0.3;
	node.unschedule(pause_);
	pause_ = node.after(pause, [this] {
		pause_ = 0;
		ctrl<CollectCtrl>().reqContinualCollect();
		if (block_)
			block_(false);
	});
}

void CollectPageItem::offerItems(int type)
{
	auto costs = ctrl<CollectCtrl>().getCostItem(type);
	int tips = InsufficientTipsCtrl::TIPS_ID::EXPROPRIATION_ORDER;
	if (costs.empty() || !ctrl<InsufficientTipsCtrl>().checkCount(tips, 1))
		return ctrl<InsufficientTipsCtrl>().showInsufficientTips(tips);
	Node &paper = *of(type).paper;
	showItemUse(*this, {.itemCfgID = costs.back().item.at(2).toWhole(),
						.btnUseCallback = [id = costs.back().recoverID](
											  int64_t count) { ctrl<CollectCtrl>().requestUseItemRecoverTmp(id, count); },
						.initSelectMaxNum = ctrl<CollectCtrl>().getTotleTimes(type),
						.above = paper.toWorld({0, paper.getContentSize().height}).y}); // he may still be collecting
}

// --- what flies into the top bar

void CollectPageItem::playCollectEffect(int type)
{
	if (isEffectOff_)
		return;
	int64_t id = collectRead::getResourceID(type);
	Size room = director().screen().size;
	Point to{room.width / 2, room.height / 2};
	if (auto bar = gUIMgr->get<MainTopView>())
		to = bar->getResIconPosition(id).value_or(Point());
	int64_t amount = ctrl<PlayerResourceCtr>().getResource(id) + ctrl<CollectCtrl>().getForeseen(type);
	std::erase_if(flights_, [](auto &flight) { return !flight; });
	flights_.push_back(GlobalAniMgr::playCollectResAni(
		*this, director().scene(), childOf<Node>(*of(type).paper, "nodeCollect")->toWorld({}), to, id, [this, id, amount] {
			if (auto bar = gUIMgr->get<MainTopView>(); bar && !isEffectOff_)
				bar->startResBtnSwallowAni(id, amount);
		}));
}

void CollectPageItem::stopCollectResAni()
{
	if (auto bar = gUIMgr->get<MainTopView>())
		bar->stopAllResBtnSwallowAni();
	for (auto &flight : std::exchange(flights_, {}))
		if (flight)
			flight->node.removeFromParent();
	isEffectOff_ = true;
}

bool CollectPageItem::isQuiet()
{
	std::erase_if(flights_, [](auto &flight) { return !flight; });
	return flights_.empty() && !pause_;
}

void CollectPageItem::onExit()
{
	if (auto bar = gUIMgr ? gUIMgr->get<MainTopView>() : nullptr)
		bar->stopAllResBtnSwallowAni();
	node.unschedule(std::exchange(pause_, 0)); // the screen sends what waits
}

NodeList CollectPageItem::getImgPaperList() const
{
	NodeList papers;
	for (const Banner &banner : banners_) {
		banner.paper->setCascadeOpacityEnabledEx(true);
		papers.push_back(banner.paper);
	}
	return papers;
}

Ref<Button> CollectPageItem::getBtnPaper(int type) const
{
	int wanted = type ? type : std::max(1, current_);
	return childOf<Button>(*of(wanted).paper, "btnPaper");
}

} // namespace game
