/*
 * Keeps the player's side of the titan event in data_ and announces what has changed. Pushes and
 * answers from the server are written into data_ first and then end in a message, so a screen that
 * reads the getters on that message finds the new values. Which titan it is and how far the event
 * has got isn't kept here but looked up in the activity each time. The grade the player has been
 * told of lives on the device, and the team that fought last lives outside data_, so both outlast
 * a clearing of it.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/constdef/MythTitanDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"

namespace game {

const Controller<MythTitanCtrl> mythTitanCtrlEntry{"MythTitanCtrl", Stage::EARLY};

using MythTitanDef::ActivityStage, MythTitanDef::RankType;

// --- the event

bool MythTitanCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::MYTH_BOSS;
}
Activity MythTitanCtrl::getTitanActivity() const
{
	return getActivityByType(ActivityTypeEnum::MYTH_BOSS);
}
int MythTitanCtrl::getTitanActivityID() const
{
	return getTitanActivity().id;
}
int MythTitanCtrl::getTitanID() const
{
	return getTitanActivity().chapterID;
}

void MythTitanCtrl::onInitActivityInfo(const std::vector<Activity> &)
{
	send("MESSAGE_ACTIVITY_MYTH_BOSS_SYNC");
}
void MythTitanCtrl::onActivityChange(const Activity &activity, std::string_view)
{
	// All that was known belongs to the titan before, so grades, ranks and teams start from
	// nothing. Only the settlement is carried over: it tells of the event that has ended and must
	// stay until it has been looked at.
	if (activity.stageCurrent == ActivityStage::NOTICE) { // another titan
		Value settlement = data_.settlement;
		data_ = {.settlement = settlement};
	}
	send("MESSAGE_ACTIVITY_MYTH_BOSS_SYNC");
}

const char *MythTitanCtrl::getEventView() const
{
	return getTitanActivity().stageCurrent > ActivityStage::NOTICE ? "MythTitanMainView" : "MythTitanNoticeView";
}
void MythTitanCtrl::openEvent() const
{
	if (!getTitanActivity().isEnd())
		gUIMgr->show(getEventView());
}

// --- the player's grade. What he has been told of belongs to one event, and to this device.

static const char *const toldGrading = "Game:MythTitan:toldGrading-table";

int MythTitanCtrl::getRecordGrading() const
{
	// The record bears the time at which its event was announced, so one from an earlier event
	// counts as nothing. With {begin: 1000, grading: 3} stored, an event announced at 2000 gives
	// 0, the one announced at 1000 gives 3.
	Value told = ZadaDConfigGet(toldGrading, {.byUID = true});
	return told["begin"] == getTitanActivity().getTimestamp(ActivityStage::NOTICE).value_or(0) ? told["grading"].toInt() : 0;
}

void MythTitanCtrl::updateRecordGrading()
{
	// The key must be worked out just as getRecordGrading does it, or the stored grade is never
	// found again. A grade that isn't known yet is stored as 0.
	ZadaDConfigSet(toldGrading,
				   Value::table({{"begin", getTitanActivity().getTimestamp(ActivityStage::NOTICE).value_or(0)},
								 {"grading", data_.grading.value_or(0)}}),
				   {.byUID = true});
	request("newsSeen", Value::table({{"what", "titanGrades"}})); // or the event's end tells what they have paid
}

int64_t MythTitanCtrl::getTeamDamage() const
{
	int64_t sum = 0;
	for (const TeamInfo &team : data_.teams)
		sum += team.damage;
	return sum;
}

MythTitanCtrl::TeamInfo MythTitanCtrl::getTeamInfo(int index) const
{
	for (const TeamInfo &team : data_.teams)
		if (team.teamIdx == index)
			return team;
	// A team without an entry still gets an answer: its own index and no damage.
	return {.teamIdx = index};
}

void MythTitanCtrl::takeTeams(const Value &teams)
{
	data_.teams = fromRecord<std::vector<TeamInfo>>(teams);
}

Value MythTitanCtrl::genBattleData_PVE_MythBoss(int titanID, int team, int difficulty)
{
	// Making the data also marks the team as the one in battle, until resetBattleTeamIdx or a
	// return to the login.
	battleTeamIdx_ = team;
	return Value::table({{"battleType", int(BattleTypeEnum::MYTH_BOSS)},
						 {"titanID", titanID},
						 {"teamIdx", team},
						 {"hard", difficulty},
						 {"party", ctrl<HeroPartyCtrl>().getParty(HeroPartyCtrl::PartyType::TITAN, team)}});
}

// --- what the server tells

void MythTitanCtrl::onMessageRegister()
{
	ActivityBaseCtrl::onMessageRegister();
	push("mythBossTeamSync", [this](const Value &content) {
		takeTeams(content["teams"]);
		data_.grading = content["grading"].toInt();
		// Of the main figures only the total damage comes with this push; ranks and counts stay as
		// the last request left them.
		data_.main.totalDamage = content["totalDamage"].toWhole();
		send("MESSAGE_MYTHTITAN_ATTACK_TEAM_DATA");
	});
	push("mythBossSettle", [this](const Value &content) {
		// A titanID of 0 says that there is nothing to settle: an older settlement is dropped, and
		// neither message nor screen follows.
		data_.settlement = content["titanID"].toInt() ? content : Value();
		if (!data_.settlement)
			return;
		send("MESSAGE_MYTH_BOSS_SETTLE_REWARD");
		showWhenIdle(*this, "MythTitanSettleView");
	});
	// Parties of other kinds are reset through the same message, so those are passed over.
	listen("MESSAGE_HERO_PARTY_RESET", [](const Value &message) {
		if (message["partyType"] == int(HeroPartyCtrl::PartyType::TITAN))
			send("MESSAGE_MYTHTITAN_ATTACK_TEAM");
	});
}

void MythTitanCtrl::setSettlementSeen()
{
	// The settlement is emptied before the server is told, so a second call finds nothing and
	// sends no second request.
	if (std::exchange(data_.settlement, {}))
		request("mythBossSettleSeen", Value::table());
}

void MythTitanCtrl::resetData(bool backToLogin)
{
	ActivityBaseCtrl::resetData(backToLogin);
	data_ = {};
	// On a reset that doesn't lead back to the login the team is kept, as its battle may still be
	// running.
	if (backToLogin)
		battleTeamIdx_.reset();
}

// --- requests

void MythTitanCtrl::requestMythBossGetActivityInfo()
{
	request("mythBossActivityInfo", Value::table(), [this](const Value &content) {
		data_.lastTitanID = content["lastTitanID"].toInt();
		data_.grading = content["grading"].toInt();
		data_.main.rank = content["rank"].toInt();
		send("MESSAGE_MYTHTITAN_ACTIVITY_INFO");
	});
}

void MythTitanCtrl::requestMythBossGetMainInfo()
{
	request("mythBossMainInfo", Value::table(), [this](const Value &content) {
		// The whole of main is replaced, including what a ranking request had put there.
		data_.main = fromRecord<MainInfo>(content);
		data_.grading = content["grading"].toInt();
		takeTeams(content["teams"]);
		send("MESSAGE_MYTHTITAN_MAIN_INFO");
	});
}

void MythTitanCtrl::requestMythBossRankingInfo(int rankType)
{
	request("mythBossRanking", Value::table({{"rankType", rankType}}), [this, rankType](const Value &content) {
		// Any type but PERSONAL is treated as the alliance ranking. Each kind has its own list,
		// rank, damage and count, so loading one leaves the other as it was.
		bool isPersonal = rankType == RankType::PERSONAL;
		// An answer without a list leaves an empty list, not an empty value, for those who walk
		// through it.
		Value list = content[isPersonal ? "rankList" : "allianceList"];
		(isPersonal ? data_.lords : data_.alliances) = list ? list : Value::list();
		(isPersonal ? data_.main.rank : data_.main.aRank) = content["rank"].toInt();
		(isPersonal ? data_.main.totalDamage : data_.main.aDamage) = content["value"].toWhole();
		(isPersonal ? data_.main.totalCount : data_.main.aTotalCount) = content["count"].toInt();
		send(isPersonal ? "MESSAGE_MYTHTITAN_PERSONAL_INFO" : "MESSAGE_MYTHTITAN_ALLIANCE_INFO");
	});
}

void MythTitanCtrl::requestMythBossMemberInfo(int64_t aid)
{
	request("mythBossMemberInfo", Value::table({{"aid", aid}}), [this](const Value &content) {
		// There is room for one alliance only: the members asked for last replace those before.
		data_.members = content["list"] ? content["list"] : Value::list();
		send("MESSAGE_MYTHTITAN_ALLIANCE_MEMBER_INFO");
	});
}

void MythTitanCtrl::requestMythBossTeamInfo(int64_t uid, const Value &extraData)
{
	// Nothing of this is stored. The extraData goes back untouched in the message, so the asker
	// can tell which question was answered.
	request("mythBossTeamInfo", Value::table({{"uid", uid}}), [extraData](const Value &content) {
		send("MESSAGE_MYTHTITAN_TEAM_INFO", {{"teamInfo", content["teamInfo"]}, {"extraData", extraData}});
	});
}

void MythTitanCtrl::requestMythBossResetAllTeam()
{
	request("mythBossResetAllTeam", Value::table(), [this](const Value &content) {
		takeTeams(content["teams"]);
		send("MESSAGE_MYTHTITAN_ATTACK_TEAM");
	});
}

} // namespace game
