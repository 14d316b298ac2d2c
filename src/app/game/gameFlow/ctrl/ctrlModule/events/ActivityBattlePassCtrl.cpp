/*
 * Keeps a copy of the player's passes and answers which targets are reached, taken or waiting.
 * Pushes from the server replace the passes, their points and their bought tracks; the answers to
 * claims add target IDs to the taken lists. Most questions work on a copy of the pass, and an
 * unknown activity gives a default BattlePass without points or purchases. Each change is made
 * before its message goes out, so listeners can ask again at once.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattlePassCtrl.h"

#include "app/common/read/seasonBattlePassRead.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"

#include <algorithm>

namespace game {

const Controller<ActivityBattlePassCtrl> activityBattlePassCtrlEntry{"ActivityBattlePassCtrl", Stage::EARLY};

namespace {

using BattlePass = ActivityBattlePassCtrl::BattlePass;
using GiftType = ActivitySeasonDef::BattlePassGiftType;

// Ties a gift type to its list of taken targets and to the field of a target's row that has the
// reward, so the loops below treat the tracks alike. A new track needs a row in the table.
struct Track {
	int giftType;
	std::vector<int> BattlePass::*taken;
	const char *reward; // of a target
};
constexpr Track tracks[]{{GiftType::FREE, &BattlePass::freeTargetIDs, "reward1"},
						 {GiftType::JUNIOR, &BattlePass::lowTargetIDs, "reward2"},
						 {GiftType::SENIOR, &BattlePass::highTargetIDs, "reward3"}};

bool isIn(const std::vector<int> &ids, int id)
{
	return std::find(ids.begin(), ids.end(), id) != ids.end();
}
bool isBought(const BattlePass &pass, int giftType)
{
	// FREE counts as bought without being in giftBuy.
	return giftType == GiftType::FREE || isIn(pass.giftBuy, giftType);
}

} // namespace

// --- asking

std::optional<BattlePass> ActivityBattlePassCtrl::getBattlePassData(int activityID) const
{
	auto found = battlePassList.find(activityID);
	return found == battlePassList.end() ? std::nullopt : std::optional(found->second);
}
std::optional<int> ActivityBattlePassCtrl::getCurActivityID() const
{
	// The map is ordered by activity ID, so the lowest one is taken.
	return battlePassList.empty() ? std::nullopt : std::optional(battlePassList.begin()->first);
}

int64_t ActivityBattlePassCtrl::getCurTaskPoint(int activityID, int pointID) const
{
	// value_or returns a temporary whose life the loop extends, because pointSource is its direct
	// member. Reaching the list through a function that returns a reference wouldn't do that.
	for (const PointSource &source : getBattlePassData(activityID).value_or(BattlePass()).pointSource)
		if (source.pointID == pointID)
			return source.point;
	return 0;
}

std::vector<int> ActivityBattlePassCtrl::getIDListByType(int activityID, int giftType) const
{
	BattlePass pass = getBattlePassData(activityID).value_or(BattlePass());
	for (const Track &track : tracks)
		if (track.giftType == giftType)
			return pass.*track.taken;
	// A gift type that is in no row of tracks is answered with the free list, and isTargetReceived
	// follows that.
	return pass.freeTargetIDs;
}
bool ActivityBattlePassCtrl::isTargetReceived(int activityID, int giftType, int targetID) const
{
	return isIn(getIDListByType(activityID, giftType), targetID);
}
bool ActivityBattlePassCtrl::isGiftPayByType(int activityID, int giftType) const
{
	return isBought(getBattlePassData(activityID).value_or(BattlePass()), giftType);
}

int ActivityBattlePassCtrl::getCurTargetIndex(int activityID) const
{
	BattlePass pass = getBattlePassData(activityID).value_or(BattlePass());
	// The last row whose pointAim is reached wins: with aims 100, 200 and 300, 250 points give 2,
	// and 50 points give 0.
	int index = 0, reached = 0;
	for (const Value &target : seasonBattlePassRead::getTargetCfgs(pass.seasonClass).items()) {
		index++;
		if (target["pointAim"].toWhole() <= pass.points)
			reached = index;
	}
	return reached;
}

std::optional<int> ActivityBattlePassCtrl::getHasRewardIndex(int activityID) const
{
	BattlePass pass = getBattlePassData(activityID).value_or(BattlePass());
	Value targets = seasonBattlePassRead::getTargetCfgs(pass.seasonClass);
	// Only reached targets are searched, from the lowest. A track counts if it is bought, has a
	// reward there and the target isn't taken on it. With two targets reached, both taken on FREE,
	// and JUNIOR bought afterwards, the answer is 1 if that target has a reward2. The taken lists
	// keep the ID of a target, not its index.
	for (int index = 1; index <= getCurTargetIndex(activityID); index++)
		for (const Track &track : tracks)
			if (const Value &target = targets.at(index);
				isBought(pass, track.giftType) && !target[track.reward].empty() && !isIn(pass.*track.taken, target["ID"].toInt()))
				return index;
	return {};
}

// --- what the server tells

void ActivityBattlePassCtrl::onMessageRegister()
{
	push("syncBattlePassData", [this](const Value &content) {
		battlePassList.clear(); // one that is over isn't told any more
		for (const BattlePass &pass : fromRecord<std::vector<BattlePass>>(content["battlePass"]))
			battlePassList[pass.activityID] = pass;
		send("MESSAGE_BATTLEPASS_DATA_SYNC");
	});
	// For an unknown pass nothing is stored, but the message still goes out.
	push("syncBattlePassUpdatePoint", [this](const Value &content) {
		if (auto pass = battlePassList.find(content["activityID"].toInt()); pass != battlePassList.end()) {
			auto &sources = pass->second.pointSource;
			auto told = fromRecord<PointSource>(content["pointSource"]);
			auto known = std::find_if(sources.begin(), sources.end(), [&](auto &one) { return one.pointID == told.pointID; });
			// The new total, not what was added; the source's point is replaced in the same way.
			pass->second.points = content["points"].toWhole();
			if (known == sources.end())
				sources.push_back(told);
			else
				*known = told;
		}
		send("MESSAGE_BATTLEPASS_POINT_UPDATE");
	});
	push("syncBattlePassGoods", [this](const Value &content) {
		gameUtil::showIfAny(content["reward"]);
		// The purchase opens a track only if the pass is known and its season class has a track
		// for these goods. The reward is shown and the message sent in any case.
		if (auto pass = battlePassList.find(content["activityID"].toInt()); pass != battlePassList.end())
			if (auto type = seasonBattlePassRead::getTypeByGiftID(pass->second.seasonClass, content["goodsId"].toWhole()))
				pass->second.giftBuy.push_back(*type);
		send("MESSAGE_BATTLEPASS_GOOD_BUY_SYNC");
	});
}

// A claim takes what the target has on every track that is open.
void ActivityBattlePassCtrl::updateTargetIDList(int activityID, int targetID)
{
	auto pass = battlePassList.find(activityID);
	if (pass == battlePassList.end())
		return;
	// Tracks not bought yet are left unmarked, so their rewards for this target show up as waiting
	// once the track is bought. The isIn check keeps an ID from being entered twice.
	for (const Track &track : tracks)
		if (auto &taken = pass->second.*track.taken; isBought(pass->second, track.giftType) && !isIn(taken, targetID))
			taken.push_back(targetID);
}

// --- requests

void ActivityBattlePassCtrl::requestGetBattlePassReward(int targetID, int activityID)
{
	request("reqGetBattlePassReward", Value::table({{"targetID", targetID}, {"activityID", activityID}}),
			[this, targetID, activityID](const Value &content) {
				gameUtil::showIfAny(content["rewards"]);
				// Marked only when the answer has come, and before the message, so a listener
				// already sees the target as taken.
				updateTargetIDList(activityID, targetID);
				send("MESSAGE_BATTLEPASS_GET_SINGLE_REWARD", {{"targetID", targetID}});
			});
}

void ActivityBattlePassCtrl::requestGetBattlePassAllReward(int activityID)
{
	request("reqGetBattlePassAllReward", Value::table({{"activityID", activityID}}), [this, activityID](const Value &content) {
		gameUtil::showIfAny(content["rewards"]);
		// The server names the targets it has paid out; nothing is worked out here from the
		// points.
		for (int targetID : fromRecord<std::vector<int>>(content["targetIDs"]))
			updateTargetIDList(activityID, targetID);
		send("MESSAGE_BATTLEPASS_GET_ALL_REWARD");
	});
}

void ActivityBattlePassCtrl::requestBuyBattlePassGift(int64_t goodsId, int activityID)
{
	// giftBuy isn't touched here; it grows when syncBattlePassGoods arrives.
	ctrl<DiamondCtrl>().buy(goodsId, "reqBuyBattlePassGift", Value::table({{"activityID", activityID}}));
}

} // namespace game
