/*
 * Keeps the bounty chests by place, together with the countdowns that end their rests and the
 * freeze of the alliance's chest. A sync replaces all data and restarts the countdowns; updates,
 * claims, shortened rests and finished countdowns meet in change(), which stores one chest, renews
 * its countdown and sends the update. The states for display are worked out on request from the
 * stored chest, the alliance and the server's time.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/BountyChestCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/read/bountyChestRead.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/TargetTipDef.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "server/TaskEnum.h"

#include <algorithm>

namespace game {

const Controller<BountyChestCtrl> bountyChestCtrlEntry{"BountyChestCtrl", Stage::EARLY};

constexpr const char *alliancesSleep = "bountyChestFreeze"; // a countdown

std::vector<BountyChestCtrl::BountyChestInfo> BountyChestCtrl::getChestInfos() const
{
	std::vector<BountyChestInfo> shown = data_.chests;
	// Only the returned copy loses the alliance's chest while alliances are locked. data_ keeps
	// it, so it appears without a new sync once they open.
	if (!ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::ALLIANCE))
		std::erase_if(shown, [](auto &chest) { return chest.index == bountyChestRead::getTitanBoxID(); });
	std::sort(shown.begin(), shown.end(), [](auto &one, auto &other) { return one.index < other.index; });
	return shown;
}

int BountyChestCtrl::getItemState(int index) const
{
	auto chest = getChestInfoByIndex(index);
	bool isAsleep = index == bountyChestRead::getTitanBoxID() &&
					(!ctrl<AllianceCtrl>().isJoinAlliance() || data_.freezeEndTime > ctrl<TimeCtrl>().getServerTime());
	if (!chest)
		return 0;
	// The order of the cases matters: a complete chest stays claimable even while the alliance's
	// place is frozen, and the freeze in turn hides a running rest. A place without a chest gives
	// 0, which is no ItemState.
	if (chest->state == BountyChestEnun::COMPLETE)
		return ItemState::Complete;
	return isAsleep ? ItemState::Freeze : chest->cooldownTimestamp ? ItemState::CalmDown : ItemState::Progress;
}

std::optional<BountyChestCtrl::BountyChestInfo> BountyChestCtrl::getChestInfoByIndex(int index) const
{
	for (const BountyChestInfo &chest : data_.chests)
		if (chest.index == index)
			return chest;
	return std::nullopt;
}

int BountyChestCtrl::getCompleteCount() const
{
	return int(std::count_if(data_.chests.begin(), data_.chests.end(),
							 [](auto &chest) { return chest.state == BountyChestEnun::COMPLETE; }));
}

int64_t BountyChestCtrl::getQuickCost(int index) const
{
	constexpr int64_t hour = 3600;
	auto chest = getChestInfoByIndex(index);
	int64_t left = chest ? std::max<int64_t>(0, chest->cooldownTimestamp - ctrl<TimeCtrl>().getServerTime()) : 0;
	// The price per hour is charged by the second and rounded up. At 20 an hour, 5400 seconds cost
	// 30, while 90 seconds cost 1 instead of 0.5; with no time left the result is 0.
	return (left * bountyChestRead::getCost() + hour - 1) / hour;
}

int BountyChestCtrl::getBattleStage() const
{
	// The stage is the one after the furthest passed chapter: with chapter 4 passed it is 5.
	return mainChapterRead::getChapterNumber(ctrl<ChapterBattleCtrl>().getFurthestPassChapter(ChapterDef::WorldType::s1)) + 1;
}

// --- what the server tells

void BountyChestCtrl::onMessageRegister()
{
	push("bountyChestSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content);
		// The loop goes over a copy, so that a countdown which ends in change() can't disturb it
		// by writing to data_.chests.
		for (const BountyChestInfo &chest : std::vector(data_.chests))
			waitFor(chest);
		// The old freeze is stopped in any case, because the new data may have none to replace it.
		gCdMgr->stopCd(alliancesSleep);
		if (data_.freezeEndTime)
			gCdMgr->startCd(*this, alliancesSleep, double(data_.freezeEndTime), [] { send("MESSAGE_BOUNTYCHEST_DATA"); });
		send("MESSAGE_BOUNTYCHEST_DATA");
	});
	push("bountyChestUpdate", [this](const Value &content) {
		for (const auto &told : fromRecord<std::vector<BountyChestInfo>>(content["chests"])) {
			// The kept chest is read before change() overwrites it, so that the tip appears only
			// on the step to complete and not when a complete chest is told again.
			auto known = getChestInfoByIndex(told.index);
			if (told.state == BountyChestEnun::COMPLETE && (!known || known->state != told.state))
				ZadaDShowTaskTip(gTargetTipDef::TaskType::BountyChest, told.chestID,
								 {.isComplete = true, .curProgress = told.progress});
			change(told);
		}
	});
	listen("MESSAGE_CHAPTER_DATA_SYNC", [this](const Value &) {
		// The campaign's data may sync without a new stage, so the last one told is remembered and
		// only a difference is sent.
		if (int now = getBattleStage(); std::exchange(toldStage_, now) != now)
			send("MESSAGE_BOUNTYCHEST_BATTLESTAGE_DATAUP");
	});
	listen("MESSAGE_SYSTEM_UNLOCK", [this](const Value &message) {
		if (message["systemID"] == SystemDef::SystemID::BOUNTYCHEST)
			showWhenIdle(*this, "BountyChestUnlockView"); // the first chests have come to the city
	});
}

void BountyChestCtrl::change(const BountyChestInfo &told)
{
	// The place identifies the entry, not chestID: another chest in the same place replaces the
	// one before.
	auto known = std::find_if(data_.chests.begin(), data_.chests.end(), [&](auto &one) { return one.index == told.index; });
	bool isNew = known == data_.chests.end();
	if (isNew)
		data_.chests.push_back(told);
	else
		*known = told;
	waitFor(told);
	send("MESSAGE_BOUNTYCHEST_DATAUPDATE", {{"chestData", toRecord(told)}, {"isNew", isNew}});
}

// When its rest is over the chest is there, whether or not the server has said so yet.
void BountyChestCtrl::waitFor(const BountyChestInfo &chest)
{
	Value key = "bountyChest" + std::to_string(chest.index);
	// Stopping first keeps an old countdown from ending a rest that has since been changed or cut
	// short.
	gCdMgr->stopCd(key);
	if (chest.cooldownTimestamp)
		gCdMgr->startCd(*this, key, double(chest.cooldownTimestamp), [this, rested = chest]() mutable {
			// With the timestamp cleared the chest takes the same way as an update from the
			// server, and waitFor() then starts no further countdown.
			rested.cooldownTimestamp = 0;
			change(rested);
		});
}

// --- requests

void BountyChestCtrl::reqGetChestReward(int index)
{
	request(
		"bountyChestReward", Value::table({{"index", index}}),
		[this, index](const Value &content) {
			data_.nextElementId = content["nextElementId"].toInt();
			data_.nextElementNum = content["nextElementNum"].toInt();
			if (gUIMgr->getByName("MultipleTaskView")) // it unpacks the chest by itself
				send("MESSAGE_BOUNTYCHEST_GET_CHEST_REWARD", {{"chestIndex", index}, {"rewards", content["reward"]}});
			else
				send("MESSAGE_BOUNTYCHEST_GETAWARD", {{"reward", content["reward"]}});
			change(fromRecord<BountyChestInfo>(content["chest"]));
		},
		[](int) { send("MESSAGE_BOUNTYCHEST_DATA"); });
}

void BountyChestCtrl::reqQuickCooldown(int index)
{
	request("bountyChestCooldown", Value::table({{"index", index}}), [this](const Value &content) {
		data_.refreshTimes = content["refreshTimes"].toInt();
		change(fromRecord<BountyChestInfo>(content["chest"]));
	});
}

void BountyChestCtrl::resetData(bool)
{
	// The countdowns must go before the data does: one that ended later would put its old chest
	// back into the emptied list through change().
	for (const BountyChestInfo &chest : data_.chests)
		gCdMgr->stopCd("bountyChest" + std::to_string(chest.index));
	gCdMgr->stopCd(alliancesSleep);
	data_ = {};
}

} // namespace game
