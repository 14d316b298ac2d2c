#include "app/game/commonView/items/ItemNewQuickLookTipView.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/layout/Container.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ItemNewQuickLookTipView> itemNewQuickLookTipViewScreen{"ItemNewQuickLookTipView"};

ItemNewQuickLookTipView::ItemNewQuickLookTipView(Node &layout) : basePanel(layout)
{
	beTip();
}

void ItemNewQuickLookTipView::init(const ItemInfo &item)
{
	Value row = itemRead::getItemBase(item.id);
	auto icon = child("CommonItemView")->as<CommonItemView>();
	icon->init({{ResourceTypeEnum::ITEM, item.id, 0}});
	icon->setItemTouchEnabled(false);
	setLocalString(child<Label>("labName"), i18nt(row["itemName"]));
	setLocalString(child<Label>("labItemType"), i18nt(row["itemSimpleDesc"]));
	setLocalString(child<Label>("labNum"), i18nt(300033, {{"num", ctrl<PlayerBagCtrl>().getItemNum(item.id)}}));
	showLimitTime(item.id);
	showRows<bagDescribeItem>(child("nodeItem"), descriptionsOf(row));

	// over a popup of what was won there is no way to elsewhere
	std::vector<Value> ways;
	if (!gameUtil::isRewardShown())
		ways = waysToMore(row["jump"], item.id);
	child("layoutJump")->setVisible(!ways.empty());
	showRows<bagDesJumpItem>(child("jumpItem"), ways,
							 [this](bagDesJumpItem &made) { made.setJumpCallback([this] { closePanel(); }); });
	forceDoLayout(*nodeTips);
}

void ItemNewQuickLookTipView::showLimitTime(int64_t itemID)
{
	std::optional<int64_t> end = ctrl<PlayerBagCtrl>().getItemExpiredTime(itemID);
	child("nodeLimitTime")->setVisible(end.has_value());
	if (!end)
		return;
	int64_t left = *end - ctrl<TimeCtrl>().getServerTime();
	setLocalString(child<Label>("labLimitTime"), left > 0 ? i18nt("item_ends", {{"date", ZadaDConvertTimeToYear(*end)},
																				{"time", ZadaDGetRemainTimeString(double(left))}})
														  : i18nt(120073));
}

void ItemNewQuickLookTipView::adjustTips(Node &target, Point arrowShift, std::optional<double> objCountScaleY)
{
	placeTips(*nodeTips, *child("sp_direction"), target, arrowShift, objCountScaleY);
}

} // namespace game
