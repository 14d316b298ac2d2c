#include "app/game/mainBars/MainTopView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<MainTopView> mainTopViewScreen{"MainTopView"};

// One resource of the bar: picture, amount, and a way to more of it.
class MainTopResItem : public View {
public:
	explicit MainTopResItem(Node &layout) : View(layout)
	{
		child<Button>("btnAdd")->setClickCallback([this] {
			ZadaDShowInsufficientTips(id);
			ctrl<SourceMgr>().setSource(SourceMgr::SourceType::TopRes);
		});
	}
	void init(int64_t resource)
	{
		id = resource;
		ItemInfo thing{{0, id}};
		icon->setSpriteFrame(ResourceHelper::GetResourceImg(thing), false);
		for (const Ref<Node> &part : {Ref<Node>(icon), Ref<Node>(labNum)}) // stamina tells when it comes back
			UIUtil::createSpriteResourceTip(part, {}, {.resTab = thing, .parent = part, .scaleNode = icon});
		show(getResourceOrItemNum(id));
	}
	void show(int64_t amount)
	{
		shown_ = amount;
		labNum->setString(ZadaDConvertNumberWithIndentation(double(amount)));
	}
	void swallow(int64_t amount)
	{
		stop();
		icon->run(sequence({scaleTo(0.1, rest_ * 1.3), scaleTo(0.15, rest_)}), swallowing);
		int64_t from = shown_;
		labNum->run(change(0.4,
						   [this, from, amount](Node &) {
							   return [this, from, amount](double part) { show(from + int64_t(double(amount - from) * part)); };
						   }),
					swallowing);
	}
	void stop()
	{
		icon->stopActionByTag(swallowing);
		labNum->stopActionByTag(swallowing);
		icon->setScale(rest_);
	}

	int64_t id = 0;
	Ref<Sprite> icon = child<Sprite>("icon");

private:
	static constexpr int swallowing = 1;
	Ref<Label> labNum = child<Label>("labNum");
	double rest_ = icon->getScale();
	int64_t shown_ = 0;
};

// "resCRYSTAL", or the id of an item.
static std::string nodeName(int64_t id)
{
	std::string_view name = membersOf<ResourceIDEnum>().name(int(id));
	return "res" + (name.empty() ? std::to_string(id) : std::string(name));
}

MainTopView::MainTopView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	child<Button>("btnBack")->setClickCallback([] { gUIMgr->navigateBack(); });
	child<Button>("btnHelp")->setClickCallback([this] {
		if (detailType)
			showDescription(*detailType);
	});
}

void MainTopView::onMessageListener()
{
	auto refresh = [this] {
		if (!isSwallowRes)
			refreshAll();
	};
	listen("MESSAGE_RESOURCE_INFO_SYNC", refresh);
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", refresh);
	listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", refresh);
	listen("MESSAGE_LOCALIZATION_CHANGED", refresh); // numbers have other marks
}

void MainTopView::onInit(const TopBarData &data)
{
	detailType = data.detailType;
	isSwallowRes = data.isSwallowRes;
	chooseStyle(data.nStyle);
	child("btnBack")->setVisible(data.hasBack);
	refreshTitle(data.sTitle);
	initTopRes(data.resType);
}

void MainTopView::chooseStyle(int style)
{
	nStyle = style;
	bool hasTitle = style >= 2 && style <= 4, hasRes = style != 5;
	child("nodeTitle")->setVisible(style >= 2);
	child("bgTop")->setVisible(hasTitle);
	child<Sprite>("bgTop")->setColor(style == 3 ? Color{150, 140, 190} : Color{255, 255, 255});
	child("txtTitle")->setVisible(hasTitle);
	child("btnHelp")->setVisible(hasTitle && detailType);
	rowRes->setVisible(hasRes);
	rowRes->moveTo(*child(hasTitle ? "placeBelow" : "placeTop")); // under the title, or at the edge
}

void MainTopView::refreshTitle(const Value &title)
{
	setLocalString(child<Label>("txtTitle"), title);
}

// What the ladder or a raid asks for looks like news before these open.
static bool isOfClosedSystem(int64_t id)
{
	int system = publicResourceRead::getResourceCfg(id)["systemID"].toInt();
	return system && !ctrl<SystemUnlockCtrl>().isUnlock(system);
}

void MainTopView::initTopRes(std::vector<int64_t> ids)
{
	std::erase_if(ids, isOfClosedSystem);
	bool isSame = ids == resType && rowRes->getChildren().size() == ids.size();
	resType = ids;
	if (!isSame) {
		rowRes->removeAllChildren();
		for (int64_t id : ids) {
			Ref<Node> made = loadLayout("mainTopResItem");
			made->as<MainTopResItem>()->init(id);
			rowRes->addChild(made, 0, nodeName(id));
		}
		forceDoLayout(*rowRes);
		constexpr double edges = 12;
		rowRes->setScale(
			std::min(1.0, (nodeBar->getContentSize().width - edges) / std::max(1.0, rowRes->getContentSize().width)));
	} else if (!isSwallowRes) {
		refreshAll();
	}
}

void MainTopView::refreshAll()
{
	for (int64_t id : resType)
		updateResouce(id, getResourceOrItemNum(id));
}

MainTopResItem *MainTopView::item(int64_t id) const
{
	Ref<Node> found = rowRes->childByName(nodeName(id));
	return found ? found->has<MainTopResItem>() : nullptr;
}

std::optional<Point> MainTopView::getResIconPosition(int64_t id) const
{
	auto shown = item(id);
	if (!shown)
		return {};
	Size size = shown->icon->getContentSize();
	return shown->icon->toWorld({size.width / 2, size.height / 2});
}

void MainTopView::startResBtnSwallowAni(int64_t id, int64_t amount)
{
	if (auto shown = item(id))
		shown->swallow(amount);
}

void MainTopView::stopAllResBtnSwallowAni()
{
	for (int64_t id : resType)
		if (auto shown = item(id))
			shown->stop();
}

void MainTopView::updateResouce(int64_t id, int64_t amount)
{
	if (auto shown = item(id))
		shown->show(amount);
}

// The bar comes down from the edge and goes back there.
constexpr double slideSeconds = 0.25, slideWay = 160;

void MainTopView::playShowAction()
{
	showDirectly();
	nodeBar->setPositionY(nodeBar->getPositionY() + slideWay);
	nodeBar->run(sequence(
		{eased(moveBy(slideSeconds, {0, -slideWay}), "EaseSineOut"), call([this] { nodeBar->as<Aligned>()->align(); })}));
}

void MainTopView::playHideAction()
{
	showDirectly();
	nodeBar->run(sequence({moveBy(slideSeconds, {0, slideWay}), call([this] { node.setVisible(false); })}));
}

void MainTopView::showDirectly()
{
	nodeBar->stopAllActions();
	nodeBar->as<Aligned>()->align(); // the window may have another size since it slid away
}

} // namespace game
