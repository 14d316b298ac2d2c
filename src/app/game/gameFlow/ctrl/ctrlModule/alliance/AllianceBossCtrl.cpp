/*
 * Follows the alliance's boss through server pushes: a schedule brings his state, its end and
 * whether a reward waits, and that sets off the requests for details and for the reward. Stamina
 * is counted by the resource controller; this code keeps the time of the next point and drives the
 * countdown that restores it. A reward is looked for in memory first and then in the player's
 * settings, and a flow can wait for it with a time limit.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/constdef/CdDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "server/AllianceEnum.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Controller<AllianceBossCtrl> allianceBossCtrlEntry{"AllianceBossCtrl", Stage::EARLY};

// The boss can be struck, and strength for it would be wasted.
const Hint intrusion{gHintType::ALLIANCE_INTRUSION,
					 [](const Value &) {
						 return int(ctrl<AllianceBossCtrl>().getBossCanChallenge() && ctrl<AllianceBossCtrl>().getIsStaminaMax());
					 },
					 {"MESSAGE_ALLIANCE_UPDATE_INTRUSION", "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_ALLIANCE_BOSS_UPDATE_STATE"}};

constexpr const char *keptReward = "System:AllianceBossCtrl:rewardInfo-table"; // where older versions kept it

// --- asking

bool AllianceBossCtrl::getBossCanChallenge() const
{
	// An empty state_ equals no number, so an unknown state answers false.
	return state_ == int(AllianceBossStateEnum::ATTACK);
}
int64_t AllianceBossCtrl::getBossLeftTime() const
{
	// An endTime_ of 0 means that no end is known and gives 0, not a huge negative number.
	return endTime_ ? endTime_ - ctrl<TimeCtrl>().getServerTime() : 0;
}

int64_t AllianceBossCtrl::maxHpOf(int bossID)
{
	// At least 1, so that a share of health can be divided by it even for an unknown boss.
	return std::max<int64_t>(1,
							 monsterStateRead::getCfg(allianceBossRead::boss_get_monsterIDOfBoss(bossID))["healthMax"].toWhole());
}
bool AllianceBossCtrl::check_isRareBoss(int bossID)
{
	return allianceBossRead::boss_getCfg(bossID)["type"] == AllianceBossTypeEnum::RARE;
}

Value AllianceBossCtrl::getBossInfo_rewardRareShow() const
{
	return allianceBossRead::boss_get_rewardRareShow(bossInfo_.bossID);
}
bool AllianceBossCtrl::getBossInfo_isEscaped() const
{
	return bossInfo_.bossStatus == AllianceBossStatusEnum::FLEE;
}
bool AllianceBossCtrl::getBossInfo_isDefeated() const
{
	return bossInfo_.bossStatus == AllianceBossStatusEnum::DOWN;
}

// Looks only at the records held here, so it is as fresh as the last answer to a request with
// recordReq set.
bool AllianceBossCtrl::getBossInfo_hasBeenAttackedByMyself() const
{
	return std::any_of(bossInfo_.recordInfo.begin(), bossInfo_.recordInfo.end(),
					   [](auto &one) { return ctrl<PlayerBaseCtr>().isOwn(one.uid); });
}

// --- stamina

int AllianceBossCtrl::getStamina() const
{
	return int(ctrl<PlayerResourceCtr>().getResource(ResourceIDEnum::BOSS_STA));
}
void AllianceBossCtrl::restoreStamina()
{
	ctrl<PlayerResourceCtr>().restore(ResourceIDEnum::BOSS_STA);
	send("MESSAGE_ALLIANCE_BOSS_UPDATE_STAMINA");
}

bool AllianceBossCtrl::getIsStaminaMax() const
{
	// A count above the maximum is full as well.
	return getStamina() >= allianceBossRead::variable_get_allianceBossMaxTimes();
}
int AllianceBossCtrl::getStaminaRecoveryInterval() const
{
	return allianceBossRead::variable_get_allianceBossRecover();
}

int64_t AllianceBossCtrl::getLeftTimeForFullStamina() const
{
	if (getIsStaminaMax() || nextStaEndTime_ <= 0)
		return 0;
	// The next point has its own end time, hence the - 1. With 2 of 5 points, an interval of 600
	// and the next point due in 100 seconds, 2 more follow: 100 + 2 * 600 = 1300.
	int64_t more = std::max(0, allianceBossRead::variable_get_allianceBossMaxTimes() - getStamina() - 1);
	return std::max<int64_t>(0, nextStaEndTime_ - ctrl<TimeCtrl>().getServerTime() + more * getStaminaRecoveryInterval());
}

void AllianceBossCtrl::initData()
{
	resetData(false);
	gCdMgr->setStaminaRule(*this, CdDef::BOSS_STA,
						   {.restore =
								[this] {
									restoreStamina();
									nextStaEndTime_ += getStaminaRecoveryInterval(); // of the point after it
								},
							.isMax = [this] { return getIsStaminaMax(); },
							.interval = [this] { return double(getStaminaRecoveryInterval()); }});
}

void AllianceBossCtrl::updateStaminaInfo(const Value &content)
{
	nextStaEndTime_ = content["nextStaEndTime"].toWhole();
	// The running countdown is stopped before one with the new end starts; an end of 0 or less
	// starts none.
	if (content["nextStaEndTime"])
		gCdMgr->stopCd(CdDef::BOSS_STA);
	if (nextStaEndTime_ > 0)
		gCdMgr->startCd(CdDef::BOSS_STA, double(nextStaEndTime_));
	// The number in the content only triggers the message; getStamina reads the resource
	// controller.
	if (content["stamina"])
		send("MESSAGE_ALLIANCE_BOSS_UPDATE_STAMINA");
}

// --- what the server tells

void AllianceBossCtrl::onMessageRegister()
{
	push("allianceBossScheduleSync", [this](const Value &content) {
		// Remembered before takeSchedule overwrites both, or there would be nothing to compare
		// with.
		auto was = std::pair(state_, endTime_);
		takeSchedule(content);
		send("MESSAGE_ALLIANCE_BOSS_UPDATE_STATE");
		send("MESSAGE_ALLIANCE_UPDATE_INTRUSION");
		if (std::pair(state_, endTime_) != was) // a later end: another one has come in his place
			req_allianceBossInfoReq(true, true);
		// Asked again at each sync until takeReward lowers the flag.
		if (haveReward_)
			req_allianceBossRewardReq();
	});
	push("allianceBossLoginSync", [this](const Value &content) {
		takeSchedule(content);
		updateStaminaInfo(content);
		send("MESSAGE_ALLIANCE_UPDATE_INTRUSION");
		if (getIsValidState())
			req_allianceBossInfoReq(true, true);
		if (haveReward_)
			req_allianceBossRewardReq();
		else if (getClientRewardInfo()) // he left before he had opened the chests
			showWhenIdle(*this, "AllianceBossSettleView", {}, [this] { return bool(getClientRewardInfo()); });
	});
	push("allianceBossRewardSync", [this](const Value &content) { takeReward(content); });
	push("allianceBossStamtainSyn", [this](const Value &content) { updateStaminaInfo(content); });
	listen("MESSAGE_ALLIANCE_EXIT_SUCCEED", [this](const Value &) { markInValidState(); });
	listen("MESSAGE_ALLIANCE_KICKEDOUT", [this](const Value &) {
		// The message alone does not prove that he is without an alliance, so the present
		// membership decides.
		if (!ctrl<AllianceCtrl>().isJoinAlliance())
			markInValidState();
	});
}

void AllianceBossCtrl::takeSchedule(const Value &content)
{
	// A missing state is kept apart from a state numbered 0: the first makes getIsValidState
	// false.
	state_ = content["state"] ? std::optional(content["state"].toInt()) : std::nullopt;
	endTime_ = content["endTime"].toWhole();
	haveReward_ = content["haveReward"].toBool();
}

// Forgets the boss but leaves haveReward_ and rewardInfo_ alone, so a reward already brought can
// still be opened after leaving the alliance.
void AllianceBossCtrl::markInValidState()
{
	state_.reset();
	bossInfo_ = {};
	send("MESSAGE_ALLIANCE_BOSS_UPDATE_STATE");
}

void AllianceBossCtrl::resetData(bool)
{
	state_.reset();
	endTime_ = nextStaEndTime_ = 0;
	haveReward_ = false;
	bossInfo_ = {};
	rankInfo_.clear();
	// Only memory is emptied; a reward in the player's settings stays and is found again at the
	// next login.
	rewardInfo_ = {};
}

// --- requests

void AllianceBossCtrl::req_allianceBossInfoReq(bool topReq, bool recordReq)
{
	request("allianceBossInfoReq", Value::table({{"topReq", topReq}, {"recordReq", recordReq}}),
			[this, topReq, recordReq](const Value &content) {
				auto now = fromRecord<BossInfo>(content);
				// A list that was not asked for is carried over from the present info, otherwise
				// asking for the records alone would empty the top list. The flags are captured by
				// value because the answer comes after this method has returned.
				if (!topReq)
					now.topInfo = bossInfo_.topInfo;
				if (!recordReq)
					now.recordInfo = bossInfo_.recordInfo;
				bossInfo_ = now;
				send("MESSAGE_ALLIANCE_BOSS_UPDATE_BOSSINFO");
			});
}

void AllianceBossCtrl::req_allianceBossRankReq()
{
	request("allianceBossRankReq", Value::table(), [this](const Value &content) {
		rankInfo_ = fromRecord<std::vector<Damage>>(content["rankInfo"]);
		send("MESSAGE_ALLIANCE_BOSS_RANK");
	});
}

// --- what the last one has brought

void AllianceBossCtrl::req_allianceBossRewardReq()
{
	request("allianceBossRewardReq", Value::table(), [this](const Value &content) {
		takeReward(content);
		send("MESSAGE_ALLIANCE_BOSS_REWARD_RET");
	});
}

void AllianceBossCtrl::takeReward(const Value &content)
{
	// Lowered even if the answer holds no boss, so that an empty answer ends the asking.
	haveReward_ = false;
	if (!content["bossID"])
		return;
	rewardInfo_ = content;
	showWhenIdle(*this, "AllianceBossSettleView", {}, [this] { return bool(getClientRewardInfo()); });
}

Value AllianceBossCtrl::getClientRewardInfo() const
{
	if (rewardInfo_["bossID"])
		return rewardInfo_;
	Value kept = ZadaDConfigGet(keptReward, {.byUID = true});
	// A record without bossID becomes an empty value, so callers can simply test the result.
	return kept["bossID"] ? kept : Value();
}

void AllianceBossCtrl::clearStoredRewarInfo()
{
	// The server is told only if memory held a reward; the stored one is overwritten in either
	// case.
	if (std::exchange(rewardInfo_, {}))
		request("allianceBossRewardSeen", Value::table());
	ZadaDConfigSet(keptReward, Value::table(), {.byUID = true});
}

TabOf<bool> AllianceBossCtrl::tabCheckReward()
{
	return flow(this, &AllianceBossCtrl::checkReward);
}

Flow<bool> AllianceBossCtrl::checkReward(Context &c)
{
	constexpr double longest = 10; // a refused or lost request ends in no message
	if (!getClientRewardInfo() && haveReward_) {
		// The wait is set up before the request goes out, so that even a quick answer is caught.
		Tab answer = g_t::waitMessage("MESSAGE_ALLIANCE_BOSS_REWARD_RET");
		auto waiting = c.call("answer", g_t::select(answer, longest));
		req_allianceBossRewardReq();
		co_await waiting;
	}
	// Looks at the reward itself and not at how the wait ended, as a push may have brought it too.
	co_return bool(getClientRewardInfo());
}

} // namespace game
