/*
 * Keeps the client's copy of the alliance duel and tells the screens by messages when it changes.
 * Whole states, pushed or answered, pass through take, which swaps the record first and then
 * announces the differences, so listeners read new values from the getters. Rankings, members and
 * the settlement are stored apart and replaced whole. The red dots at the end are worked out from
 * the same getters whenever one of three messages comes.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/ActivityAllianceDuelCtrl.h"

#include "app/common/read/AllianceDuelRead.h"
#include "app/common/read/DuelRead.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/ActivityEnum.h"

#include <algorithm>

namespace game {

const Controller<ActivityAllianceDuelCtrl> activityAllianceDuelCtrlEntry{"ActivityAllianceDuelCtrl", Stage::EARLY};

battle::DuelPower AllianceDuelInfo::getPowerInfos() const
{
	battle::DuelPower power;
	// The record holds just a position, powerIdx and leftPower; the rival's power itself is
	// configuration, found by duelID.
	power.place(DuelRead::rival_get_duelPower(duelID), powerIdx, leftPower);
	return power;
}

Activity ActivityAllianceDuelCtrl::getAnyActivityInfo() const
{
	return getActivityByType(ActivityTypeEnum::ALLIANCE_DUEL);
}
bool ActivityAllianceDuelCtrl::isInOpenStage() const
{
	return getAnyActivityInfo().isOpen(gActivityAllianceDuelStage::OPEN);
}
bool ActivityAllianceDuelCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::ALLIANCE_DUEL;
}

bool ActivityAllianceDuelCtrl::hasHpBoxReward() const
{
	// powerIdx counts from 1, so the segments before it are empty, and a beaten rival adds the
	// present one. At powerIdx 4 that makes 3, or 4 once he is beaten; with 2 chests taken, 3 > 2
	// and one waits.
	int64_t emptied = info_.powerIdx - 1 + info_.getPowerInfos().isBeaten();
	return getCurrentAllianceDuelID() && ctrl<AllianceCtrl>().isJoinAlliance() &&
		   emptied > int64_t(info_.rewardHaveGetList.size());
}

ActivityAllianceDuelCtrl::Progress ActivityAllianceDuelCtrl::getCurrentDailyChestProgressInfo() const
{
	return {info_.activeValue, AllianceDuelRead::rival_getCfgByID(getCurrentAllianceDuelID())["allianceActiveRequire"].toWhole()};
}

bool ActivityAllianceDuelCtrl::canGetDailyBox() const
{
	// A requirement of 20 is met by 20 blows, a ratio of exactly 1. A requirement of 0 gives no
	// chest.
	auto progress = getCurrentDailyChestProgressInfo();
	return ctrl<AllianceCtrl>().isJoinAlliance() && !info_.isActiveReward && progress.require > 0 && progress.ratio() >= 1;
}

// --- what the server tells

void ActivityAllianceDuelCtrl::onMessageRegister()
{
	ActivityBaseCtrl::onMessageRegister();
	push("allianceDuelSync", [this](const Value &content) { take(content["info"]); });
	push("allianceDuelReward", [this](const Value &content) {
		// A content without activityID wipes the stored settlement. The condition handed to
		// showWhenIdle reads reward_ when it is called, so a settlement cleared in the meantime
		// answers false.
		reward_ = content["activityID"] ? content : Value();
		if (reward_)
			showWhenIdle(*this, "AllianceDuelSettleView", {}, [this] { return bool(reward_); });
	});
}

void ActivityAllianceDuelCtrl::take(const Value &info)
{
	// The new record must be in place before the first message, as handlers ask the getters; the
	// old one is kept only for comparing.
	AllianceDuelInfo was = std::exchange(info_, fromRecord<AllianceDuelInfo>(info));
	if (info_.inspireValue != was.inspireValue)
		send("MESSAGE_ALLIANCE_DUEL_INSPIREVALUESYNC");
	if (info_.activeValue != was.activeValue)
		send("MESSAGE_ALLIANCE_DUEL_ACTIVECHANGESYNC");
	if (info_.powerIdx != was.powerIdx || info_.rewardHaveGetList != was.rewardHaveGetList)
		send("MESSAGE_ALLIANCE_DUEL_BOSSREWARDSYNC");
	// Sent even if nothing differs: whoever asked waits for it, and the red dots are recounted on
	// it.
	send("MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO");
}

void ActivityAllianceDuelCtrl::onInitActivityInfo(const std::vector<Activity> &)
{
	// The list is not needed, since tellStage looks the activity up by its type.
	tellStage();
}

void ActivityAllianceDuelCtrl::tellStage()
{
	send("MESSAGE_ALLIANCE_DUEL_ACTIVITY_STAGE_CHANGED");
	if (!isAnyActivityExist())
		send("MESSAGE_ALLIANCE_DUEL_NO_ACTIVITY");
}

void ActivityAllianceDuelCtrl::onActivityChange(const Activity &activity, std::string_view)
{
	lastRanking_ = {}; // there may be another one
	if (!activity.isOpen(gActivityAllianceDuelStage::OPEN))
		send("MESSAGE_DUEL_ACTIVITY_CLOSE", {{"duelID", info_.duelID}}); // a running duel ends
	tellStage();
}

void ActivityAllianceDuelCtrl::resetData(bool backToLogin)
{
	ActivityBaseCtrl::resetData(backToLogin);
	info_ = {};
	ranking_ = lastRanking_ = {};
	members_.clear();
	reward_ = {};
}

// --- requests

void ActivityAllianceDuelCtrl::req_allianceDuelQueryAllianceInfo()
{
	request("allianceDuelInfo", Value::table(), [this](const Value &content) { take(content["info"]); });
}

void ActivityAllianceDuelCtrl::req_allianceDuelRankingReq(bool isLast)
{
	request("allianceDuelRanking", Value::table({{"isLast", isLast}}), [this, isLast](const Value &content) {
		(isLast ? lastRanking_ : ranking_) = fromRecord<Ranking>(content);
		send(isLast ? "MESSAGE_ALLIANCE_DUEL_LAST_RANK" : "MESSAGE_ALLIANCE_DUEL_RANK_ALL");
	});
}

void ActivityAllianceDuelCtrl::req_allianceDuelQueryMembers()
{
	request("allianceDuelMembers", Value::table(), [this](const Value &content) {
		members_ = fromRecord<std::vector<Member>>(content["list"]);
		send("MESSAGE_ALLIANCE_DUEL_RESP_QUERYTOPATTACKER");
	});
}

void ActivityAllianceDuelCtrl::req_allianceDuelInspire(bool isFree)
{
	Value asked = Value::table({{"isFree", isFree}, {"payInspireTimes", info_.payInspireTimes}});
	request("allianceDuelInspire", asked, [this](const Value &content) {
		// Taken before the answer is announced, so the screen finds the new inspireValue and
		// counts.
		take(content["info"]);
		send("MESSAGE_ALLIANCE_DUEL_RESP_INSPIRE", {{"success", true}});
	});
}

void ActivityAllianceDuelCtrl::req_allianceDuelGetActiveReward()
{
	request("allianceDuelActiveReward", Value::table(), [this](const Value &content) {
		take(content["info"]);
		gameUtil::commonShowReward({.rewards = content["reward"]});
		send("MESSAGE_ALLIANCE_DUEL_ACTIVE_BOX");
	});
}

// The answer is shown but not written to info_. The chests count as taken once a state with a
// changed rewardHaveGetList passes through take, which then sends the BOSSREWARDSYNC message.
void ActivityAllianceDuelCtrl::req_duelRewardReq()
{
	request("duelReward", Value::table({{"duelID", getCurrentAllianceDuelID()}}),
			[](const Value &content) { gameUtil::commonShowReward({.rewards = content["reward"]}); });
}

void ActivityAllianceDuelCtrl::clearStoredRewarInfo()
{
	// Emptied at once, without waiting for the server, so a settlement view still waiting for its
	// turn finds its condition false.
	reward_ = {};
	request("allianceDuelRewardSeen", Value::table());
}

void ActivityAllianceDuelCtrl::toActivityView() const
{
	// Stages after the open one also lead to the activity view; only those up to PREPARE show the
	// forewarning.
	bool isToCome = getAnyActivityInfo().getStageCurrent() <= gActivityAllianceDuelStage::PREPARE;
	if (isAnyActivityExist())
		gUIMgr->showBox(isToCome ? "AllianceForewarningView" : "AllianceDuelActivityView");
}

// --- red dots

namespace {

constexpr std::initializer_list<const char *> changes = {"MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO",
														 "MESSAGE_ALLIANCE_DUEL_ACTIVITY_STAGE_CHANGED", "MESSAGE_ALLIANCE_DATA"};
ActivityAllianceDuelCtrl &data()
{
	return ctrl<ActivityAllianceDuelCtrl>();
}
// The two chests do not ask this, so their dots can stay lit after the open stage, while the dots
// for fighting and inspiring go out.
bool mayAct()
{
	return data().isInOpenStage() && ctrl<AllianceCtrl>().isJoinAlliance();
}

const Hint powerChest{gHintType::ALLIANCE_DUEL_HP_BOX, [](const Value &) { return int(data().hasHpBoxReward()); }, changes};
const Hint dailyChest{gHintType::ALLIANCE_DUEL_DAILY_BOX, [](const Value &) { return int(data().canGetDailyBox()); }, changes};
const Hint heroes{
	gHintType::ALLIANCE_DUEL_BATTLE,
	[](const Value &) { return mayAct() ? ctrl<DuelCtrl>().getDuelCanFightHeroCount(data().getCurrentAllianceDuelID()) : 0; },
	changes};
const Hint inspiring{gHintType::ALLIANCE_DUEL_BUFF_FREE,
					 [](const Value &) {
						 const auto &info = data().getInfo();
						 // Both limits must leave room: with 1 of 3 personal inspirations used but
						 // 10 of 10 of the alliance's, the dot stays off.
						 return int(mayAct() &&
									info.freeInspireTimes < AllianceDuelRead::config("freeInspirePersonalMax").toInt() &&
									info.alliaceFreeInspireTimes < AllianceDuelRead::config("freeInspireAllianceMax").toInt());
					 },
					 changes};
const HintSum buff{gHintType::ALLIANCE_DUEL_BUFF, [] { return std::vector<int>{gHintType::ALLIANCE_DUEL_BUFF_FREE}; }};
// The dots form a tree: the entrance looks at this one, this one at four below it, and the buff at
// the free inspiration. A new dot has to be listed in a parent to show at the entrance.
const HintSum check{gHintType::ALLIANCE_DUEL_CHECK, [] {
						return std::vector<int>{gHintType::ALLIANCE_DUEL_HP_BOX, gHintType::ALLIANCE_DUEL_DAILY_BOX,
												gHintType::ALLIANCE_DUEL_BATTLE, gHintType::ALLIANCE_DUEL_BUFF};
					}};
const HintSum entrance{gHintType::ALLIANCE_DUEL_ENTRANCE, [] { return std::vector<int>{gHintType::ALLIANCE_DUEL_CHECK}; }};

} // namespace

} // namespace game
