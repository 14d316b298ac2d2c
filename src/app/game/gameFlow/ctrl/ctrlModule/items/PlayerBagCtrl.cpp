/*
 * Keeps the player's items and those marked as new, and sends the requests to use, sell and
 * combine them. The stock changes only through the server's two pushes, which both go through
 * take; an answer to a request just shows what it brought. Lists and single items are given out as
 * clones, so callers can't change the bag through them.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/reward/gameUtil.h"

#include <algorithm>

namespace game {

const Controller<PlayerBagCtrl> playerBagCtrlEntry{"PlayerBagCtrl", Stage::EARLY};

using ItemDef::BagCategory;

namespace {

Value some(int64_t itemID, int64_t count)
{
	return Value::table({{"itemCfgID", itemID}, {"num", count}});
}

} // namespace

int64_t PlayerBagCtrl::getItemNum(int64_t itemID) const
{
	auto item = items_.find(itemID);
	return item == items_.end() ? 0 : item->second["num"].toWhole();
}

int PlayerBagCtrl::getKindCount() const
{
	// take drops what has run out, but the count is tested all the same, as in getItemNum.
	return int(std::count_if(items_.begin(), items_.end(), [](auto &item) { return item.second["num"].toWhole() > 0; }));
}

Value PlayerBagCtrl::getItemByID(int64_t itemID) const
{
	auto item = items_.find(itemID);
	return item == items_.end() ? Value() : item->second.clone();
}

std::optional<int64_t> PlayerBagCtrl::getItemExpiredTime(int64_t itemID) const
{
	auto item = items_.find(itemID);
	// An end of 0, or an item that isn't there, means no expiry and gives nullopt.
	int64_t end = item == items_.end() ? 0 : item->second["expiredTime"].toWhole();
	return end ? std::optional(end) : std::nullopt;
}

int64_t PlayerBagCtrl::getComposeMax(int composeID) const
{
	std::optional<int64_t> most;
	// The scarcest ingredient decides. With 7 of one that needs 2 and 6 of another that needs 3,
	// it is min(3, 2) = 2. Needs of 0 or less are passed over, which also keeps the division
	// valid; if none is left, the answer is 0.
	for (const Value &need : itemRead::getComposeCfg(composeID)["compositionFormula"].items())
		if (int64_t count = need.at(3).toWhole(); count > 0)
			most = std::min(most.value_or(INT64_MAX), getItemNum(need.at(2).toWhole()) / count);
	return most.value_or(0);
}

std::vector<Value> PlayerBagCtrl::filterItem(int category) const
{
	return sorted([category](int64_t itemID) {
		// An item without a category counts as NoShow, so All leaves it out, too.
		int own = itemRead::getItemBase(itemID)["bagCategory"].toInt(BagCategory::NoShow);
		return own == category || (category == BagCategory::All && own != BagCategory::NoShow);
	});
}

std::vector<Value> PlayerBagCtrl::filterItemBy_itemType(int itemType) const
{
	return sorted([itemType](int64_t itemID) { return itemRead::getItemItemType(itemID) == itemType; });
}

std::vector<Value> PlayerBagCtrl::sorted(const std::function<bool(int64_t itemID)> &fits) const
{
	std::vector<std::tuple<int64_t, int64_t, int64_t, Value>> found;
	for (auto &[id, item] : items_)
		if (fits(id)) {
			auto order = itemRead::getItemBagOrder(id);
			found.emplace_back(order.group, order.inGroup, id, item);
		}
	// Sorted by group, then by place in the group, then by id. The id is unique, so the order is
	// the same each time, and the Value at the end of the tuple isn't compared.
	std::sort(found.begin(), found.end(), [](auto &a, auto &b) {
		return std::tie(std::get<0>(a), std::get<1>(a), std::get<2>(a)) <
			   std::tie(std::get<0>(b), std::get<1>(b), std::get<2>(b));
	});
	std::vector<Value> items;
	for (auto &one : found)
		items.push_back(std::get<3>(one).clone());
	return items;
}

void PlayerBagCtrl::setIsItemCheck(int64_t itemID, bool isNew)
{
	if (isNew)
		new_.insert(itemID);
	else
		new_.erase(itemID);
	// With an itemID the message concerns one item; resetIsItemCheckList sends it without, for all
	// of them.
	send("MESSAGE_SERVER_ITEM_CHECK_UPDATE", {{"itemID", itemID}});
}

void PlayerBagCtrl::resetIsItemCheckList()
{
	if (new_.empty())
		return;
	new_.clear();
	send("MESSAGE_SERVER_ITEM_CHECK_UPDATE");
}

// What an answer has brought. What brings nothing at once has worked all the same.
static void celebrate(const Value &content)
{
	if (content["reward"].empty())
		ZadaDShowMsgTip(i18n("item_used"));
	else
		gameUtil::commonShowReward({.rewards = content["reward"], .customCloseAni = true});
}

void PlayerBagCtrl::item_use_req(int64_t itemID, int64_t count)
{
	request("itemUse", Value::table({{"items", Value::list({some(itemID, count)})}}), celebrate);
}

void PlayerBagCtrl::item_use_batch_req(const Value &items, OwnedCall<> onDone, OwnedCall<> onRefused)
{
	// Unlike the single use, this shows nothing itself: the reward isn't passed on, and the caller
	// only learns whether it went through.
	request(
		"itemUse", Value::table({{"items", items}}), [onDone = std::move(onDone)](const Value &) { onDone(); },
		[onRefused = std::move(onRefused)](int) { onRefused(); });
}

void PlayerBagCtrl::item_optional_req(int64_t itemID, int64_t count, const Value &chosenIndexes)
{
	auto answered = [](bool isSuccess) { send("MESSAGE_SERVER_ITEM_OPTIONAL", {{"isSuccess", isSuccess}}); };
	request(
		"itemUse", Value::table({{"items", Value::list({some(itemID, count)})}, {"indexes", chosenIndexes}}),
		[answered](const Value &content) {
			// The message goes out before the reward is shown, so listeners can react first. A
			// refusal sends false and shows nothing here.
			answered(true);
			celebrate(content);
		},
		[answered](int) { answered(false); });
}

void PlayerBagCtrl::item_sell_req(int64_t itemID, int64_t count)
{
	request("itemSell", some(itemID, count), celebrate);
}
void PlayerBagCtrl::item_synthesis_req(int64_t itemID, int64_t count)
{
	request("itemSynthesis", some(itemID, count), celebrate);
}

void PlayerBagCtrl::onMessageRegister()
{
	push("itemSync", [this](const Value &content) {
		// A full sync marks nothing as new, since it tells what the player already had.
		items_.clear();
		take(content["itemChanges"]);
		send("MESSAGE_SERVER_ITEM_INFO_SYNC");
	});
	push("itemChange", [this](const Value &content) {
		// The numbers are totals, not differences: with 3 in the bag, a record of 5 marks the item
		// as new, one of 2 doesn't. This has to come before take, which overwrites the old count.
		for (const Value &one : content["itemChanges"].items())
			if (int64_t id = one["itemCfgID"].toWhole(); one["num"].toWhole() > getItemNum(id))
				new_.insert(id);
		take(content["itemChanges"]);
		send("MESSAGE_SERVER_ITEM_NUM_CHANGE", {{"itemChanges", content["itemChanges"]}});
	});
}

void PlayerBagCtrl::take(const Value &changes)
{
	for (const Value &one : changes.items()) {
		int64_t id = one["itemCfgID"].toWhole();
		// A total of 0 removes the entry, so that used up items don't turn up in the filtered
		// lists.
		if (one["num"].toWhole() > 0)
			items_[id] = one;
		else
			items_.erase(id);
	}
}

void PlayerBagCtrl::resetData(bool)
{
	items_.clear();
	new_.clear();
}

} // namespace game
