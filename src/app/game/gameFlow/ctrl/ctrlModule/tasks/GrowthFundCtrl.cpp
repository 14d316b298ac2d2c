/*
 * Joins the funds told by the server with the goals and classes in the configuration, to find what
 * can be claimed, bought or shown. A goal has a free and a paid side, each with its own list of
 * taken ids, and the paid side also needs the fund to be unlocked. Syncs, updates and claims
 * change funds_ and then send one of the messages in fundChanges, on which both hints and the
 * entrance check depend.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/GrowthFundCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/skinRead.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainBars/mainBtn.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Controller<GrowthFundCtrl> growthFundCtrlEntry{"GrowthFundCtrl", Stage::EARLY};

// This must stay above the hints that use it, since objects in one source file are built in the
// order of their definition.
const std::vector<const char *> fundChanges{"MESSAGE_GROWTH_FUND_DATA_SYNC", "MESSAGE_GROWTH_FUND_DATA_UPDATE",
											"MESSAGE_GROWTH_FUND_GET_REWARD", "MESSAGE_GROWTH_FUND_GET_ALL_REWARD"};
const Hint allFunds{gHintType::GROWTHFUND, [](const Value &) { return ctrl<GrowthFundCtrl>().getWaitingCount(0); }, fundChanges};
const Hint tab{gHintType::GROWTHFUND_TAB,
			   [](const Value &mainId) { return ctrl<GrowthFundCtrl>().getWaitingCount(mainId.toInt()); }, fundChanges};

// The city's button: to the goals when a reward waits there, else to what the funds are.
const MainBtnWay button{SystemDef::SystemID::GROWTH_FUND,
						{.enter =
							 [] {
								 gSDKMgr->logEvent(ZVKLogEventEnum::Pay::GrowthFundEntranceClick);
								 if (ctrl<GrowthFundCtrl>().getWaitingCount(0) || !hasStore())
									 ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::GROWTHFUND);
								 else
									 ctrl<SystemJumpCtrl>().enterSystem(SystemDef::SystemID::GROWTH_FUND);
							 },
						 .isOver = [] { return !ctrl<GrowthFundCtrl>().canShowEntrance(); }}};

static bool isIn(const std::vector<int> &ids, int id)
{
	return std::find(ids.begin(), ids.end(), id) != ids.end();
}

GrowthFundCtrl::Fund GrowthFundCtrl::fund(int mainId) const
{
	// The caller gets a copy, or a default Fund if the id is unknown, so the queries below need no
	// test of their own for a missing fund.
	auto found = std::find_if(funds_.begin(), funds_.end(), [mainId](auto &one) { return one.mainId == mainId; });
	return found == funds_.end() ? Fund() : *found;
}

bool GrowthFundCtrl::getFreeItemIsReceived(int mainId, int id) const
{
	return isIn(fund(mainId).freeIDs, id);
}
bool GrowthFundCtrl::getPayItemIsReceived(int mainId, int id) const
{
	return isIn(fund(mainId).payIDs, id);
}

std::vector<GrowthFundCtrl::Goal> GrowthFundCtrl::getGoals(int mainId) const
{
	std::vector<Goal> goals;
	// Goals are collected from the table on each call; the player's progress isn't part of them
	// and comes from the fund.
	for (auto [id, row] : gConfig->getServerTable("growth_fund").entries())
		if (row["mainClass"] == mainId)
			goals.push_back({id.toInt(), mainId, row["aim"].toWhole(), row["reward1"], row["reward2"],
							 fromRecord<std::vector<int64_t>>(row["chooseSexLookIDs"])});
	return goals;
}

Value GrowthFundCtrl::getPayReward(const Goal &goal) const
{
	if (!hasGift(goal.mainId)) // nobody could ever take it
		return Value::list();
	// Once the paid side is taken, the first of the goal's looks that the player owns is shown in
	// place of the configured reward. If none is owned, that reward is shown after all.
	if (getPayItemIsReceived(goal.mainId, goal.id))
		for (int64_t lookID : goal.lookIDs)
			if (ctrl<SkinCtrl>().haveSkin(skinRead::getLookID(lookID)))
				return Value::list({Value::list({int(ResourceTypeEnum::SKIN), lookID, 1})});
	return goal.pay;
}

static Value classRow(int mainId)
{
	return gConfig->getServerConfig("growth_fund_class", mainId, true);
}
std::vector<GrowthFundCtrl::Fund> GrowthFundCtrl::getFundList() const
{
	std::vector<Fund> funds = funds_;
	// The copy is sorted, not funds_. Funds with the same order stay as the server listed them.
	std::ranges::stable_sort(funds, {}, [](const Fund &one) { return classRow(one.mainId)["order"].toInt(); });
	return funds;
}
bool GrowthFundCtrl::hasGift(int mainId) const
{
	// A class needs a goods id to have a gift at all. A fund already unlocked keeps its gift even
	// where there is no store to buy it in.
	return classRow(mainId)["giftConfigNewID"].toWhole() > 0 && (isSubUnlock(mainId) || hasStore());
}

std::vector<ItemInfo> GrowthFundCtrl::getPreview(int mainId) const
{
	Value things = Value::list();
	for (const Goal &goal : getGoals(mainId))
		for (const Value &thing : goal.pay.items())
			things.push(thing);
	return gameUtil::IntegrationItems(things);
}

bool GrowthFundCtrl::getIsNeedChooseSex(const Goal &goal) const
{
	Fund of = fund(goal.mainId);
	// A choice is due only while the paid side could be claimed right now: unlocked, aim reached
	// and not yet taken.
	return !goal.lookIDs.empty() && of.isUnlock && of.progress >= goal.aim && !isIn(of.payIDs, goal.id);
}

bool GrowthFundCtrl::canReceive(const Goal &goal) const
{
	Fund of = fund(goal.mainId);
	// With progress 12 and an aim of 10, a locked fund's goal can be claimed for its free side
	// only. Once that is taken it waits no more, until the unlock opens the paid side.
	bool isFree = goal.free && !isIn(of.freeIDs, goal.id), isPaid = goal.pay && of.isUnlock && !isIn(of.payIDs, goal.id);
	return of.progress >= goal.aim && (isFree || isPaid);
}

int GrowthFundCtrl::getWaitingCount(int mainId) const
{
	// Goals are counted, not rewards: one with both sides waiting adds 1. A mainId of 0 counts
	// over all funds.
	int count = 0;
	for (const Fund &one : funds_)
		for (const Goal &goal : getGoals(one.mainId))
			count += (!mainId || one.mainId == mainId) && canReceive(goal);
	return count;
}

bool GrowthFundCtrl::canShowEntrance() const
{
	for (const Fund &one : funds_) {
		// The entrance stays as long as something can still be bought or taken. The aims play no
		// part here, so a goal far out of reach keeps it open too.
		if (!one.isUnlock && hasGift(one.mainId))
			return true;
		for (const Goal &goal : getGoals(one.mainId))
			if ((goal.free && !isIn(one.freeIDs, goal.id)) || (goal.pay && one.isUnlock && !isIn(one.payIDs, goal.id)))
				return true;
	}
	return false;
}

void GrowthFundCtrl::onMessageRegister()
{
	for (const char *changed : fundChanges)
		listen(changed, [this](const Value &) {
			bool hasEntrance = canShowEntrance();
			// The new answer is stored and compared in one step, so the buttons are told only when
			// the entrance appears or disappears, not at each change of a fund.
			if (std::exchange(hasEntrance_, hasEntrance) != hasEntrance)
				send("MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE");
		});
	push("growthFundSync", [this](const Value &content) {
		funds_ = fromRecord<std::vector<Fund>>(content["funds"]);
		send("MESSAGE_GROWTH_FUND_DATA_SYNC");
	});
	push("growthFundUpdate", [this](const Value &content) {
		for (const Fund &told : fromRecord<std::vector<Fund>>(content["funds"])) {
			// The fund is stored before its delivery is announced, so listeners already find it in
			// its new state.
			change(told);
			if (content["isDeliver"].toBool())
				send("MESSAGE_GROWTH_FUND_GOOD_DELIVER", {{"mainId", told.mainId}});
		}
		send("MESSAGE_GROWTH_FUND_DATA_UPDATE");
	});
}

void GrowthFundCtrl::change(const Fund &told)
{
	// A fund that isn't in the list is ignored; only a sync can add one.
	for (Fund &one : funds_)
		if (one.mainId == told.mainId)
			one = told;
}

void GrowthFundCtrl::reqGetGrowthFundReward(int mainId, int id, int chooseIndex)
{
	request(
		"growthFundReward", Value::table({{"mainId", mainId}, {"id", id}, {"chooseIndex", chooseIndex}}),
		[this, mainId, id](const Value &content) {
			// The fund must be replaced before the message goes out, because the hints and the
			// entrance check count from funds_ when they hear it.
			change(fromRecord<Fund>(content["fund"]));
			// An id of 0 asks for all waiting rewards, and so chooses the other message.
			send(id ? "MESSAGE_GROWTH_FUND_GET_REWARD" : "MESSAGE_GROWTH_FUND_GET_ALL_REWARD",
				 {{"mainId", mainId}, {"id", id}, {"reward", content["reward"]}});
		},
		[](int) { send("MESSAGE_GROWTH_FUND_DATA_UPDATE"); });
}

void GrowthFundCtrl::buy(int mainId)
{
	// A class whose goods id is 0 has nothing to sell, and no purchase is started.
	if (int64_t goodsId = classRow(mainId)["giftConfigNewID"].toWhole())
		ctrl<DiamondCtrl>().buy(goodsId, "reqBuyGrowthFundGift");
}

} // namespace game
