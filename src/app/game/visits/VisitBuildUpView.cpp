#include "app/game/visits/VisitBuildUpView.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/videos.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/visitRead.h"
#include "app/constdef/ItemDef.h"
#include "app/constdef/VisitDef.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/items/thingsPanel.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {

const Screen<VisitBuildUpView> levelUpScreen{"VisitBuildUpView"};

// Its texts are settled when it opens.
void VisitBuildUpView::onInit(const Args &args)
{
	const VisitLevelUp &up = args.levelUp;
	std::string name = i18n(visitRead::getAreaCfg(up.areaID)["nameID"]);
	auto withLevel = [&](int level) { return name + "\n" + i18n(100693, Value::table({{"lv", level}})); };
	child<Label>("labelBuildBefore")->setString(withLevel(up.level - 1));
	child<Label>("labelBuildAfter")->setString(withLevel(up.level));
	child<Sprite>("bgBuild")->setSpriteFrame(VisitDef::ImgBuild[up.areaID], false);
	child("layoutTip")->setVisible(!up.addPartners.empty());
	child<Label>("labelTips1")->setString(i18n(449035, Value::table({{"num", up.level}, {"build", name}})));
	std::string partners;
	for (int64_t partnerID : up.addPartners)
		partners += (partners.empty() ? "" : i18n("list_comma")) + i18nt_parse(visits::partnerName(partnerID)).toText();
	child<Label>("labelTips2")->setString(partners);
	constexpr double margins = 106;
	forceDoLayout(*child("content"));
	child("nodeMain")
		->setContentSize(child("nodeMain")->getContentSize().width, child("content")->getContentSize().height + margins);
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_visit_buildup", .addToObj = child("nodeState"), .isAutoRemove = true});
	soundAux->playName("sound_search_upgrade_building");
}

// --- what a player finds beside the map

// The chancellor asks the lord to go out among his people.
class VisitMailView : public touchPanel {
public:
	explicit VisitMailView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnGo")->setClickCallback([this] { closePanel(); });
		showVideo(*child("nodeFlower"), "vfx_ui_visit_flower");
	}
};
const Screen<VisitMailView> letterScreen{"VisitMailView"};

class VisitRewardPreView : public thingsPanel {
public:
	explicit VisitRewardPreView(Node &layout) : thingsPanel(layout)
	{
		constexpr size_t perRow = 5;
		auto things = resItemFactory::thingsOf(visitRead::getClientAward());
		child<Container>("gridThings")->setAlign(things.size() > perRow ? Container::Align::start : Container::Align::centre);
		resItemFactory::createItemsWithParam(
			{.resCfgs = things, .parent = child("gridThings"), .unSort = true, .isHideReplaceRes = true});
		forceDoLayout(*child("nodeMain"));
	}
	void onInit(const basePanel::Args &) {}
	using Args = basePanel::Args;
};
const Screen<VisitRewardPreView> previewScreen{"VisitRewardPreView"};

// Royal summons restore the strength for visits, as many as the player likes.
class VisitOrderUseView : public CommonItemUseView {
public:
	using CommonItemUseView::CommonItemUseView;
	void onInit(const Args &args) { updateInfo(args); }
	void updateInfo(const Args &info, bool isOtherView = false) // whether only one is to be used
	{
		Args orders = info;
		orders.initSelectMaxNum = isOtherView ? 1 : ctrl<VisitCtrl>().getStaminaMaxVal();
		int rule = itemRead::getItemBase(info.itemCfgID)["countChoose"].toInt();
		if (!isOtherView && rule != ItemDef::CountChooseType::Max)
			orders.initSelectNum = rule == ItemDef::CountChooseType::Zero ? 0 : 1;
		orders.btnUseCallback = [](int64_t count) { ctrl<VisitCtrl>().requestRecoverStaByItem(count); };
		CommonItemUseView::onInit(orders);
	}
};
const Screen<VisitOrderUseView> orderScreen{"VisitOrderUseView"};

} // namespace game
