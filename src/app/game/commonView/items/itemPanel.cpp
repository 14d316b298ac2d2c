#include "app/game/commonView/items/itemPanel.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/CommonItemListView.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "engine/layout/Container.h"
#include "server/ResourceEnum.h"

namespace game {

// The colour of its frame.
static const char *styleOfRarity(int rarity)
{
	constexpr const char *styles[] = {"",           "162_HUISE",       "133_ZIRANXI", "135_HANBINGXI",
									  "137_ANYEXI", "139_GUNAGMINGXI", "131_HUOXI"};
	return styles[rarity > 0 && rarity < int(std::size(styles)) ? rarity : 0];
}

itemPanel::itemPanel(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	child("CommonItemView")->as<CommonItemView>()->setItemTouchEnabled(false);
	child<Button>("btnHolds")->setClickCallback([this] {
		if (auto contents = gUIMgr->showTip<CommonItemListView>({.rewards = itemRead::getContents(itemID_)}))
			contents->adjustTips(*child("btnHolds"));
	});
}

void itemPanel::showItem(int64_t itemID)
{
	itemID_ = itemID;
	row_ = itemRead::getItemBase(itemID);
	child("CommonItemView")->as<CommonItemView>()->init({{ResourceTypeEnum::ITEM, itemID, 0}});
	setLocalString(child<Label>("txtName"), i18nt(row_["itemName"]));
	setLocalString(child<Label>("txtItemType"), i18nt(row_["itemSimpleDesc"]));
	child<Label>("txtName")->setFontModelName(styleOfRarity(row_["rarity"].toInt()));
	showOwned(ctrl<PlayerBagCtrl>().getItemNum(itemID));
	showLimitTime();
	child("btnHolds")->setVisible(itemRead::getContents(itemID).size() > 1); // of one thing its text tells enough
	showRows<bagDescribeItem>(child("nodeItem"), descriptionsOf(row_));
	std::vector<Value> ways = waysToMore(row_["jump"], itemID);
	child("nodeAccess")->setVisible(!ways.empty());
	showRows<bagDesJumpItem>(child("jumpItem"), ways,
							 [this](bagDesJumpItem &row) { row.setJumpCallback([this] { closeAfterJump(); }); });
	forceDoLayout(*child("nodeMain"));
}

void itemPanel::showOwned(int64_t num)
{
	setLocalString(child<Label>("txtQuantityNum"), i18nt(120054, {{"num", num}}));
	showShards(*this, row_, num);
}

void itemPanel::showLimitTime()
{
	auto end = ctrl<PlayerBagCtrl>().getItemExpiredTime(itemID_);
	child("nodeLimitTime")->setVisible(end.has_value());
	auto labLimitTime = child<Label>("labLimitTime");
	auto time = labLimitTime->as<TimeText>();
	if (!end) {
		time->stop();
		return;
	}
	time->setInfo([labLimitTime](double seconds) {
		setLocalString(labLimitTime, seconds > 0 ? i18nt(120074, {{"time", ZadaDGetRemainTimeString(seconds)}}) : i18nt(120073));
	});
	time->startTimestamp(double(*end));
	if (time->getTimeNum() <= 0)
		setLocalString(labLimitTime, i18nt(120073));
}

void itemPanel::closeAfterJump()
{
	if (gUIMgr->getStackTop().get() == this)
		closePanel();
}

void itemPanel::closeShortage()
{
	gUIMgr->closeByName("TipsMainViews");
}

} // namespace game
