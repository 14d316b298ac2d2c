#include "app/game/bag/BagSynthesisView.h"

#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ItemExchangeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<BagSynthesisView> bagSynthesisViewScreen{"BagSynthesisView"};

BagSynthesisView::BagSynthesisView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	btnUse->setClickCallback([this] { onUse(); }, "sound_common_confirmed");
	btnUse->as<Pays>(); // with what it is made of
	chooser_->setChangeCallback([this](int64_t count) {
		child("nodeItemView")
			->as<CommonItemView>()
			->init({{ResourceTypeEnum::ITEM, itemRead::getComposeCfg(composeID_)["itemCfgID"].toWhole(), count}});
		btnUse->setTouchEnabled(count > 0);
		btnUse->setBright(count > 0);
	});
}

void BagSynthesisView::onInit(const Args &args)
{
	composeID_ = args.composeID;
	show(1);
}

void BagSynthesisView::onMessageListener()
{
	listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", [this] { show(std::max<int64_t>(1, chooser_->getCount())); });
}

void BagSynthesisView::show(int64_t first)
{
	Value recipe = itemRead::getComposeCfg(composeID_), need = recipe["compositionFormula"].at(1);
	int64_t owned = ctrl<PlayerBagCtrl>().getItemNum(need.at(2).toWhole());
	setLocalString(child<Label>("labName"), i18nt(itemRead::getItemBase(recipe["itemCfgID"].toWhole())["itemName"]));
	child("btnCraftedItem")->as<CommonItemView>()->init({{ResourceTypeEnum::ITEM, need.at(2).toWhole(), 0}});
	int64_t each = need.at(3).toWhole();
	ZadaDStandardRatioLabel(*child<Label>("labCraftedNum"),
							{.num1 = owned, .num2 = each, .color1 = owned < each ? "#d8433f" : "#2f7a34"});
	chooser_->init(ctrl<PlayerBagCtrl>().getComposeMax(composeID_), first);
}

void BagSynthesisView::onUse()
{
	if (chooser_->getCount() <= 0)
		return;
	ctrl<ItemExchangeCtrl>().reqItemExchange(composeID_, chooser_->getCount());
	closePanel();
	gUIMgr->closeByName("TipsMainViews"); // what was missing is being made
}

} // namespace game
