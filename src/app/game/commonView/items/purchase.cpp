/*
 * Decides whether an action that costs something may run at once, needs a question first, or gives
 * way to the tip about a shortage. Both entry points turn their price into a Cost; canPay() looks
 * up the stock and opens the tip itself, so its callers have nothing left to report. Nothing is
 * deducted here: that is up to the handlers. The remaining functions classify ids and cut flat
 * lists of numbers into records.
 */
#include "app/game/commonView/items/purchase.h"

#include "app/common/helpers/serviceTools.h"
#include "app/common/read/publicVariableRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/ItemBuyTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "server/ResourceEnum.h"

namespace game {

int64_t getResourceOrItemNum(const Value &entry)
{
	return getResourceOrItemNum(Cost::from(entry).id);
}
int64_t getResourceOrItemNum(int64_t id)
{
	constexpr int64_t firstItem = 100000000; // resources are numbered below
	return id < firstItem ? ctrl<PlayerResourceCtr>().getResource(id) : ctrl<PlayerBagCtrl>().getItemNum(id);
}

void ZadaDShowInsufficientTips(int64_t id, int64_t needed)
{
	auto &tips = ctrl<InsufficientTipsCtrl>();
	tips.showInsufficientTips({.nTipsID = tips.getTipsID(id), .minCost = needed});
}

// True when the player has it; else the ways to more are open.
static bool canPay(const Cost &cost)
{
	if (getResourceOrItemNum(cost.id) >= cost.count)
		return true;
	ZadaDShowInsufficientTips(cost.id, cost.count);
	return false;
}

void ZadaDShowConditionBuyLimit(const Owner &owner, BuyLimit data)
{
	if (data.cost && data.cost->empty()) {
		if (data.handler)
			data.handler();
		return;
	}
	// A given cost wins over id and count; with neither cost nor id, count means crystals.
	Cost cost{0, data.id.value_or(0), data.count};
	if (data.cost)
		cost = Cost::from(*data.cost);
	else if (!data.id)
		cost = {1, ResourceIDEnum::CRYSTAL, data.count};
	// The crystal box opens without canPay(), so the stock isn't compared here.
	if (cost.id == ResourceIDEnum::CRYSTAL) {
		gUIMgr->showBox<ItemBuyTip>({.cost = cost,
									 .titleID = data.titleID ? data.titleID : Value(725002),
									 .msg = data.msg,
									 .handler = {owner, data.handler},
									 .cancelHandler = {owner, data.cancelHandler}});
	} else if (data.handler && canPay(cost)) {
		data.handler();
	}
}

void ZadaDBuyLimitConfirm(const Owner &owner, const Value &costTab, std::function<void()> callBack, const Value &options)
{
	Cost cost = Cost::from(costTab), large = Cost::from(publicVariableRead::getPurchasePopUp());
	if (!canPay(cost))
		return;
	// An id of 0 in the setting turns the question off. With a limit of 500, a cost of 500 asks
	// and 499 goes straight on.
	if (large.id && cost.type == large.type && cost.id == large.id && cost.count >= large.count) {
		auto question = CommonMsgTip::Question::from(options);
		question.costTab = costTab;
		question.callBack = std::move(callBack);
		showCommonMsgTip(owner, std::move(question));
	} else if (callBack) {
		callBack();
	}
}

Value JudgeItemType(int64_t id)
{
	// Both ends belong to a range, and the first range that fits decides.
	for (const IDRange &range : ID_RANGE())
		if (range.START <= id && id <= range.END)
			return int(range.IDTYPE);
	return {};
}

bool ZadaDJudgeResOrItem(int64_t id)
{
	return !membersOf<ResourceIDEnum>().has(int(id));
}

std::vector<IdNum> ZadaDArrary2Table(std::string_view text)
{
	Value numbers = Value::list();
	// The end of the text counts as a last comma: "101,5" is cut at 3 and at 5, its size.
	for (size_t at = 0; at <= text.size();) {
		size_t comma = std::min(text.find(',', at), text.size());
		numbers.push(Value(text.substr(at, comma - at)).toWhole());
		at = comma + 1;
	}
	return ZadaDIntArr2FormatTable(numbers);
}

std::vector<IdNum> ZadaDIntArr2FormatTable(const Value &list, bool threePerHit)
{
	std::vector<IdNum> all;
	int64_t count = int64_t(list.size());
	// Positions count from 1. Of five numbers, pairs drop the fifth; in threes, the last two make
	// an entry without weight.
	for (int64_t i = 1; i + 1 <= count; i += threePerHit ? 3 : 2) {
		all.push_back({list.at(i).toWhole(), list.at(i + 1).toWhole(), {}});
		if (threePerHit && i + 2 <= count)
			all.back().weight = list.at(i + 2).toWhole();
	}
	return all;
}

} // namespace game
