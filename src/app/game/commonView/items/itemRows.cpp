#include "app/game/commonView/items/itemRows.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ItemDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/heads/heroShards.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ShopCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/HuntCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/store.h"
#include "engine/base/Log.h"
#include "engine/layout/Container.h"
#include "engine/widget/ProgressBar.h"
#include "server/ResourceEnum.h"

namespace game {

bagDescribeItem::bagDescribeItem(Node &row) : View(row), lines_{child<Label>("txtitemTitle"), child<Label>("txtitemDesc")}
{
	for (auto &line : lines_)
		ZadaDChangeTextToHtml(line);
}

void bagDescribeItem::init(const Value &textIDs)
{
	while (lines_.size() < textIDs.size()) {
		Ref<Label> more{lines_[1]->clone()->as<Label>()};
		ZadaDChangeTextToHtml(more);
		node.addChild(more);
		lines_.push_back(more);
	}
	for (size_t i = 0; i < lines_.size(); i++) {
		lines_[i]->setVisible(i < textIDs.size());
		if (i < textIDs.size()) {
			const Value &text = textIDs.at(int64_t(i) + 1);
			setLocalString(lines_[i], text.isTable() ? text : i18nt_rich_html(text));
		}
	}
	forceDoLayout(node);
}

bagDesJumpItem::bagDesJumpItem(Node &row) : View(row)
{
	ZadaDChangeTextToHtml(child<Label>("labJumpTitle"));
	ZadaDChangeTextToHtml(child<Label>("labJumpDesc"));
	child<Button>("btnJumpTo")->setClickCallback([this] { jump(); });
}

void bagDesJumpItem::init(const Value &way)
{
	setLocalString(child<Label>("labJumpTitle"), i18nt_rich_html(way.at(1)));
	auto labJumpDesc = child<Label>("labJumpDesc");
	setLocalString(labJumpDesc, i18nt_rich_html(way.at(2)));
	constexpr double above = 32, below = 8, least = 60;
	node.setContentSize(node.getContentSize().width, std::max(least, above + labJumpDesc->getContentSize().height + below));
	jumpID_ = way.at(3).toInt();
	thingID_ = way.at(4).toWhole();
	child<Button>("btnJumpTo")->setBright(ctrl<SystemJumpCtrl>().isUnlock(jumpID_));
	bool isEntry = jumpID_ % 100 == 1; // a system's first page, which may lie behind this box
	child("btnJumpTo")->setVisible(jumpID_ > 0 && (!isEntry || !gUIMgr->getViewVisibleForSysID(jumpID_ / 100)));
}

void bagDesJumpItem::jump()
{
	if (!ctrl<SystemJumpCtrl>().isUnlock(jumpID_)) {
		ctrl<SystemJumpCtrl>().JumpTo(jumpID_); // says why
		return;
	}
	if (gameUtil::isRewardShown())
		gameUtil::clearBackHandle(); // what was to follow there would come over the new page
	ctrl<SystemJumpCtrl>().JumpTo(jumpID_, Value::table({{"thing", thingID_}}));
	if (auto then = jumped_)
		then();
	send("MESSAGE_UI_ITEM_JUMP");
}

bool showShards(const View &cell, const Value &itemRow, int64_t num)
{
	int64_t whole = itemRow["activeUse"] == ItemDef::ItemActiveUse::Call
						? itemRead::getItemSynthesisOfItem(itemRow["parameter"])["synthesisCount"].toWhole()
						: 0;
	auto bar = cell.child<ProgressBar>("progressBar");
	bar->setVisible(whole > 0);
	if (whole > 0) {
		bar->setPercent(std::min(100.0, 100.0 * double(num) / double(whole)));
		cell.child<Label>("labProgress")->setString(groupThousands(num) + "/" + groupThousands(whole));
	}
	return whole > 0;
}

static bool callsWhoIsHere(const Value &itemRow) // a shard of somebody whom the player has already
{
	if (itemRow["activeUse"] != ItemDef::ItemActiveUse::Call)
		return false;
	ItemInfo called = ItemInfo::from(itemRead::getItemSynthesisOfItem(itemRow["parameter"])["product"]);
	return ResourceHelper::haveResource(called.type, called.id);
}

std::vector<Value> descriptionsOf(const Value &itemRow)
{
	std::vector<Value> rows{Value::list({itemRow["itemDesc"]})};
	if (itemRow["itemProduceDesc"])
		rows.push_back(Value::list({itemRow["itemProduceDesc"]}));
	for (const Value &more : itemRow["itemExtraDesc"].items())
		rows.push_back(more);
	if (const Value &limit = itemRow["carryLimit"])
		rows.push_back(Value::list({i18nt_rich_html("item_carry_limit", Value::table({{"num", limit}}))}));
	if (callsWhoIsHere(itemRow))
		rows.push_back(Value::list({"shard_at_court"}));
	return rows;
}

// What lies on shelves changes. Of one that is still closed it is told when it opens.
static bool isGoneToday(int jumpID, int64_t thingID)
{
	using JumpDef::JumpID;
	if (!ctrl<SystemJumpCtrl>().isUnlock(jumpID))
		return false;
	if (jumpID == JumpID::HUNT_SHOP)
		return std::ranges::none_of(ctrl<HuntCtrl>().getShelf(),
									[thingID](const auto &one) { return one.thing.id == thingID && one.left > 0; });
	return jumpID >= JumpID::SHOP && jumpID <= JumpID::SHOP_SOUL && !ctrl<ShopCtrl>().getShelfWith(thingID);
}

std::vector<Value> waysToMore(const Value &jumps, int64_t thingID)
{
	std::vector<Value> ways, gone;
	HeroShards hero = shardsOf(thingID);
	if (gBattleMgr->isBattleRunning() || (hero.heroID && !hero.isMissing()))
		return ways;
	for (const Value &way : jumps.items()) {
		if (!way.at(1) || !way.at(2) || !way.at(3))
			reportOnce("jump of " + std::to_string(thingID),
					   "BagPopUpView:showAccessInfo jump is Wrong~ " + std::to_string(thingID));
		int jumpID = way.at(3).toInt();
		bool isForNewStages = jumpID == JumpDef::JumpID::BATTLE_CUR_SECTION && thingID == ResourceIDEnum::PLAYER_EXP;
		if (isForNewStages && !ctrl<ChapterBattleCtrl>().getWorldToGoOn())
			continue;
		if (isGoneToday(jumpID, thingID))
			gone.push_back(Value::list({way.at(1), "shop_way_not_today", 0}));
		else if (!lacksStore(jumpID / 100)) // the market's page
			ways.push_back(Value::list({way.at(1), way.at(2), jumpID, thingID}));
	}
	return ways.empty() ? gone : ways;
}

} // namespace game
