/*
 * Keeps the player's standing on the trophy ladder and in the sentry tower as the server last told
 * it, and turns what the player does into requests. Answers and pushes are stored in members first
 * and announced by a message afterwards, so whoever listens can read the getters at once. Searches
 * and fight starts go through askOnce(), which lets an answer count only while its question is the
 * latest. A finished fight is handed to report_, which can send it again while somebody waits or
 * at the next login. Tower stocks and remaining times are worked out on demand from the stored
 * moments and the server's clock.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/CompetitionConfig.h"
#include "app/constdef/CompetitionDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/MsgCenter.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/base/AtEnd.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"

namespace game {

const Controller<competitionCtrl> competitionCtrlEntry{"competitionCtrl", Stage::EARLY};

namespace {

// How long tabReportFight() waits for one answer before it sends the report again; with
// mostReports the whole wait is at most 3 * 30 = 90.
constexpr double longestReport = 30;
constexpr int mostReports = 3; // while somebody waits for the answer

double variable(const char *name)
{
	return gConfig->getServerConfig("public_variable", 1, true)[name].toReal();
}

} // namespace

void competitionCtrl::onMessageRegister()
{
	push("competitionSync", [this](const Value &content) { takeInfo(content); });
	// Before the tower has been asked for there is no list to add to: then just the dot is set,
	// and the report comes with getSentryTowerInfo(). Lists count from 1, so the newest report
	// goes to the front.
	push("competitionReportNew", [this](const Value &content) {
		hasNewReport_ = true;
		if (Value reports = tower_["reports"])
			reports.insert(1, content["report"]);
		send("MESSAGE_COMPETITION_BT_REDDOT");
		send("MESSAGE_COMPETITION_TOWER_DATA");
	});
	gCdMgr->setStaminaRule(*this, CdDef::PVP_STA,
						   {.restore = [this] { restoreStamina(); },
							.isMax = [this] { return getPvpStamina() >= int64_t(variable("PVPStaMax")); },
							.interval = [] { return variable("PVPStaRecoverInterval"); },
							.message = "MESSAGE_PVP_STAMTAIN_SYNC"});
}

void competitionCtrl::takeInfo(const Value &info)
{
	info_ = info;
	// While the server hasn't confirmed competitionSeasonSeen, a sync may still carry the reward
	// that was just shown. Taking it again would open the same boxes twice.
	if (!isTelling_) { // else it is what is shown already
		// An empty reward becomes nothing, because showSeason() tests just whether there is one.
		seasonReward_ = info["seasonReward"].empty() ? Value() : info["seasonReward"];
		isNewSeason_ = info["isNewSeason"].toBool();
	}
	hasNewReport_ = info["hasNewReport"].toBool();
	send("MESSAGE_COMPETITION_BT_REDDOT");
	// The countdown that runs may aim at an older moment, so it is stopped before the one to the
	// new nextStaEndTime starts.
	gCdMgr->stopCd(CdDef::PVP_STA);
	gCdMgr->startCd(CdDef::PVP_STA, info["nextStaEndTime"].toReal());
	send("MESSAGE_PVP_STAMTAIN_SYNC");
	send("MESSAGE_COMPETITION_ON_GET_SHOW_INFO");
}

// Takes the news out of the members before showing it, so a second call finds nothing and returns
// without a request. The reward box is queued ahead of the one for the new season.
void competitionCtrl::showSeason()
{
	bool isNew = std::exchange(isNewSeason_, false);
	Value reward = std::exchange(seasonReward_, {});
	if (!isNew && !reward)
		return;
	if (reward)
		gUIMgr->showOneByOne("CompetitionMainRewardView", UIType::Box, true, reward);
	if (isNew)
		gUIMgr->showOneByOne("CompetitionTrophyUpView", UIType::Box); // from where he sets out again
	// Set before the request goes out and cleared by its answer as well as by its failure. After a
	// failure the next sync is taken in full again, and what it still carries can be shown once
	// more.
	isTelling_ = true;
	auto told = [this] { isTelling_ = false; };
	request("competitionSeasonSeen", Value::table(), [told](const Value &) { told(); }, [told](int) { told(); });
}

void competitionCtrl::competitionGetShowInfo()
{
	request("competitionShowInfo", Value::table(), [this](const Value &content) { takeInfo(content); });
}

// Asks once for each dieTime that has passed. With dieTime 1000 the call at 1001 asks and stores
// 1000; at 1002 the exchange gives 1000 back, and nothing is sent. Once an answer brings dieTime
// 2000, the first call after that moment asks again. The exchange stands last in the condition, so
// a moment that is still ahead isn't marked as asked.
void competitionCtrl::followSeason()
{
	auto time = getCompetitionTime();
	if (time && time->dieTime < ctrl<TimeCtrl>().getServerTime() && std::exchange(followed_, time->dieTime) != time->dieTime)
		competitionGetShowInfo();
}

// --- searches

std::function<bool()> competitionCtrl::askOnce(Question &question)
{
	// The new number makes the checks given out for earlier questions fail from here on.
	question.number++;
	question.isOut = true;
	// True just once, and just for the latest question. The number is compared first, so a stale
	// answer doesn't close the newer question: if 5 is asked while 4 is out, the answer to 4 gives
	// false and leaves isOut set, and the answer to 5 then gives true. The check holds a
	// reference, so the question has to outlive it, as the controller's members do.
	return [&question, number = question.number] { return number == question.number && std::exchange(question.isOut, false); };
}

// One that costs something isn't asked twice; who holds a stronghold may be asked for at any time.
void competitionCtrl::search(Question &question, const char *name, const Value &asked, bool isChange, int matchTimes,
							 const char *found)
{
	// A ladder search is dropped while another is out. For holder_ just a change is dropped; a
	// plain question goes on and replaces the one that is out.
	if (question.isOut && (&question == &search_ || isChange))
		return;
	auto isFirst = askOnce(question);
	// sectionID is kept from the question, since it decides below whether the opponent holds an
	// outpost. Ladder searches don't set it.
	auto answered = [=, this, sectionID = asked["sectionID"]](const Value &content) {
		if (!isFirst())
			return;
		if (!content["matchInfo"]) {
			// The opponent found earlier stays in place. The message carries the number for the
			// next attempt: a search made with 0 sends 1, which can be passed to
			// competitionMatchOpponent() as it is.
			send("MESSAGE_COMPETITION_MATCH_RETRY", {{"matchTimes", matchTimes + 1}, {"isChangeOpponent", isChange}});
			return;
		}
		// The ladder and the outposts share these three members, so they have to change together:
		// getCurCompetitionType(), getGrabRes() and the trophy getters describe whoever was found
		// last.
		opponent_ = Opponent::from(content["matchInfo"]);
		isHolder_ = bool(sectionID);
		stakes_ = content;
		send(found, {{"isChangeOpponent", isChange}, {"content", content}, {"sectionID", sectionID}});
	};
	auto failed = [isFirst, isRematch = asked.has("reportID")](int code) {
		// A request that wasn't sent or lost its link says nothing about the report. Just another
		// code on a rematch means that the server turned it down, and gets the message of its own.
		bool isRefused = code != MsgCenter::notSent && code != MsgCenter::linkLost;
		if (isFirst())
			send(isRematch && isRefused ? "MESSAGE_COMPETITION_NOMATCHDATA" : "MESSAGE_COMPETITION_MATCH_FAIL");
	};
	request(name, asked, answered, failed);
}

void competitionCtrl::competitionGetOpponentInfo()
{
	search("competitionOpponent", Value::table(), false, 0);
}

void competitionCtrl::competitionMatchOpponent(int matchTimes)
{
	search("competitionMatch", Value::table({{"matchTimes", matchTimes}}), false, matchTimes);
}

void competitionCtrl::competitionChangeOpponent(int matchTimes)
{
	// Sends the uid of the opponent who stands there now, so this has to be read before an answer
	// replaces him.
	search("competitionMatch",
		   Value::table({{"matchTimes", matchTimes}, {"isChangeOpponent", true}, {"uid", opponent_.info["uid"]}}), true,
		   matchTimes);
}

void competitionCtrl::competitionRemainOpponent(int64_t reportID, bool isRevenge)
{
	search("competitionRematch", Value::table({{"reportID", reportID}, {"isRevenge", isRevenge}}), true, 0);
}

void competitionCtrl::outpostMatchOpponent(int sectionID, bool isChange)
{
	Value asked = Value::table({{"sectionID", sectionID}, {"isChangeOpponent", isChange}});
	if (isChange)
		asked.set("uid", opponent_.info["uid"]);
	search(holder_, "outpostOpponent", asked, isChange, 0, "MESSAGE_CHAPTER_PVP_GET_SHOW_INFO");
}

void competitionCtrl::competitionRevenge(int64_t reportID)
{
	// Doesn't go through search(): it is sent even while a ladder search is out, and it ends in
	// its own message. It fills the same members as a search does, and clears isHolder_ because
	// the opponent comes from a report and not from an outpost.
	request("competitionRematch", Value::table({{"reportID", reportID}, {"isRevenge", true}}),
			[this, reportID](const Value &content) {
				opponent_ = Opponent::from(content["matchInfo"]);
				isHolder_ = false;
				stakes_ = content;
				send("MESSAGE_COMPETITION_REVENGE", {{"content", content}, {"reportID", reportID}});
			});
}

void competitionCtrl::getRobotInfo(int64_t uid)
{
	request("competitionRobotInfo", Value::table({{"uid", uid}}),
			[](const Value &content) { send("MESSAGE_COMPETITION_ROBOT_DATA", {{"content", content}}); });
}

// --- fights

const int competitionCtrl::ladderFight = BattleTypeEnum::COMPETITION;

void competitionCtrl::startFight(Told told, int battleType, const char *name, const Value &asked)
{
	// Read once and used both for the request and for the battle, so that choosing another party
	// while the answer is on its way can't make the two differ.
	int index = getSelectedFormationIndex();
	// Starts of every battle type share fight_: a newer start makes the older one's answer void,
	// and the older told isn't called then.
	auto isFirst = askOnce(fight_); // an answer that comes too late begins nothing
	auto failed = [told, isFirst](int) {
		if (isFirst())
			told(false);
	};
	auto begin = [this, told, isFirst, index, battleType](const Value &content) {
		if (!isFirst())
			return;
		Value battle = Value::table({{"battleType", battleType},
									 {"party", ctrl<HeroPartyCtrl>().getParty(HeroPartyCtrl::PartyType::CUSTOMIZE, index)},
									 {"begin", content["begin"]}});
		// told(true) gives the flow that leaves the current view. The battle starts after that has
		// ended, with the table built when the answer came.
		call("fight", flow([told, battle](Context &) -> Flow<> {
				 Tab leaving = told(true);
				 co_await leaving;
				 gBattleMgr->StartPVEBattle(battle);
			 }));
	};
	// The index goes into a clone, so the caller's table stays as it was.
	Value with = asked.clone();
	with.set("index", index);
	request(name, with, begin, failed);
}

// Opens the report, then sends it until it is closed or mostReports is reached. The message just
// ends the wait; the result is read from reportAnswer_, which was emptied at the start and so is
// nothing if no answer came.
Flow<Value> competitionCtrl::tabReportFight(Context &c, std::string request, Value btResult)
{
	report_.open(request, Value::table({{"btResult", btResult}}));
	reportAnswer_ = {};
	isAwaited_ = true;
	// Runs however this flow ends, also when it is broken off, so that a later answer is known to
	// have nobody waiting for it.
	AtEnd left{[this] { isAwaited_ = false; }};
	for (int i = 0; i < mostReports && report_.isOpen(); i++) {
		// The wait has to be running before sendReport(), or an answer that comes at once would be
		// missed and the full time waited out.
		Tab answered = g_t::waitMessage("MESSAGE_COMPETITION_ON_END_PVPBATTLE");
		auto waiting = c.call("answer", g_t::select(answered, longestReport));
		sendReport();
		co_await waiting;
	}
	co_return reportAnswer_;
}

std::function<TabOf<Value>(const Value &btResult)> reportFight(std::string request)
{
	return [request = std::move(request)](const Value &btResult) {
		return flow(&ctrl<competitionCtrl>(), &competitionCtrl::tabReportFight, request, btResult);
	};
}

void competitionCtrl::sendReport()
{
	auto answered = [this](const Value &content) {
		if (content["isTooLate"].toBool()) // he may have won: a defeat needs its reason
			ZadaDShowMsgTip(i18nt("fight_after_season"));
		reportAnswer_ = content;
		// Has to be read before the send: the waiting flow may end on that message and clear
		// isAwaited_, and the reward would then be shown a second time as a late one.
		bool isAwaited = isAwaited_; // who waits goes on with the message
		send("MESSAGE_COMPETITION_ON_END_PVPBATTLE", {{"content", content}});
		// An answer may carry the reward in either of two places; the first is preferred where
		// both are filled.
		const Value &spoils = content["competitionPKEnd"]["sportsReward"], &season = content["groupPKInfo"]["resultReward"];
		if (const Value &reward = spoils ? spoils : season; !isAwaited && !reward.empty())
			gameUtil::showLateReward(*this, reward);
	};
	report_.send([this](auto &&...asked) { request(asked...); }, answered);
}

// Binds the report to this player before looking for one left open. An answer to it finds
// isAwaited_ false unless a flow waits, so its reward is shown through showLateReward().
void competitionCtrl::onEnterGame()
{
	report_.enter(ctrl<PlayerBaseCtr>().getPlayerID());
	if (report_.isOpen())
		sendReport();
}

int competitionCtrl::getCurRankId() const
{
	return competitionRead::rank_getCurrentStage(getTrophyNum());
}
Value competitionCtrl::getCurLevelCfg() const
{
	return competitionRead::rank_getCfg(getCurRankId());
}

int competitionCtrl::getCurCompetitionType() const
{
	return isHolder_ ? CompetitionConfig::competitionOutPost : CompetitionConfig::competitionTrophy;
}
int competitionCtrl::getElimWeightID()
{
	return competitionRead::variable("elimWeightID").toInt();
}

// The amount of the first entry with that type, or 0 when the stakes have none or no opponent has
// been found yet.
int64_t competitionCtrl::getGrabRes(int resourceType) const
{
	for (const Value &item : stakes_["grabRes"].items())
		if (item["type"] == resourceType)
			return item["count"].toWhole();
	return 0;
}

// The choice is stored under COMPETITION in HeroPartyCtrl. startFight() uses it for other battle
// types too, so setting it here changes the party for those fights as well.
int competitionCtrl::getSelectedFormationIndex() const
{
	return ctrl<HeroPartyCtrl>().getUseBattlePartyGroupID(BattleTypeEnum::COMPETITION);
}
void competitionCtrl::setSelectedFormationIndex(int index) const
{
	ctrl<HeroPartyCtrl>().setUseBattlePartyGroupID(index, BattleTypeEnum::COMPETITION);
}

// --- boxes and times

void competitionCtrl::competitionGetBox(int boxID)
{
	request("competitionGetBox", Value::table({{"boxID", boxID}}), [this, boxID](const Value &content) {
		// Marks the box in the stored info, so getProgressBoxState() is right for listeners of the
		// message without waiting for another sync.
		for (Value box : info_["boxStates"].items())
			if (box["boxID"] == boxID)
				box.set("state", QuestStateEnum::REWARDED);
		gameUtil::commonShowReward({.rewards = content["reward"]});
		send("MESSAGE_COMPETITION_ON_GET_BOX", {{"boxID", boxID}});
	});
}

int competitionCtrl::getProgressBoxState(int boxID) const
{
	for (const Value &box : info_["boxStates"].items())
		if (box["boxID"] == boxID)
			return box["state"].toInt();
	return 0;
}

// Nothing until the first sync and again after resetData(), which keeps followSeason() from asking
// on an empty state.
std::optional<competitionCtrl::Time> competitionCtrl::getCompetitionTime() const
{
	if (!info_["state"])
		return {};
	return Time{info_["state"].toInt(), info_["dieTime"].toWhole()};
}

bool competitionCtrl::canFight() const
{
	// Reads hasBegun from the sync and not from the stakes, so it holds before any opponent has
	// been looked up.
	return info_["state"] == int(CompetitionTimeStateEnum::MATCH_CLOSE) || info_["hasBegun"].toBool();
}

// An own group is first turned into its battle party; another's is already in the form {heroInfos,
// troopInfos}. A troop without a level counts as level 1.
TeamData competitionCtrl::parseTeamData(int teamType, const Value &group)
{
	TeamData data;
	bool isOwn = teamType == CompetitionDef::TeamType::TeamSelf;
	Value team = isOwn ? HeroPartyCtrl::getBattleParty(group) : group;
	for (const Value &record : team["heroInfos"].items()) {
		auto hero = fromRecord<Hero>(record);
		if (!isOwn)
			hero.id = 0; // the player's own may have the same
		data.heroObjList[record["posID"].toInt()] = std::make_shared<const Hero>(hero);
	}
	for (const Value &troop : team["troopInfos"].items())
		data.troopObjList[troop["posID"].toInt()] = {troop["troopsID"].toInt(), troop["level"].toInt(1)};
	data.power = HeroPartyCtrl::getTeamPower(team);
	return data;
}

// --- the tower

void competitionCtrl::takeTower(const Value &tower)
{
	tower_ = tower;
	// With an empty list getWarReportList() can tell a tower without reports from one that hasn't
	// been asked for.
	if (!tower_["reports"])
		tower_.set("reports", Value::list());
}

void competitionCtrl::getSentryTowerInfo()
{
	request("sentryTowerInfo", Value::table(), [this](const Value &content) {
		takeTower(content);
		// The answer has brought the reports, so the dot goes out.
		hasNewReport_ = false;
		send("MESSAGE_COMPETITION_BT_REDDOT");
		send("MESSAGE_COMPETITION_TOWER_DATA");
	});
}

void competitionCtrl::competitionCollectTower()
{
	request("sentryTowerCollect", Value::table(), [this](const Value &content) {
		// The tower may be emptied before it was ever asked for. The fresh table gets no reports,
		// so getWarReportList() still says that they aren't known.
		Value tower = tower_ ? tower_ : Value::table();
		tower.set("storage", Value::list());
		for (const char *time : {"storageTime", "collectTime"})
			tower.set(time, content[time]);
		tower_ = tower;
		send("MESSAGE_COMPETITION_TOWER_COLLECT", {{"reward", content["reward"]}});
		send("MESSAGE_COMPETITION_SENTRYTOWER_RES_UPDATE");
	});
}

std::vector<competitionCtrl::TowerRow> competitionCtrl::getTowerData()
{
	Value row = gConfig->getServerConfig("sentrytower_config", ctrl<PlayerBaseCtr>().getLevel(), true);
	if (!row)
		return {};
	auto at = [&](int64_t id, int place, int percent) {
		// Only the hourly yield gets the bonus, not the room. Whole numbers cut the fraction off:
		// 250 with 15 percent gives 250 * 115 / 100 = 287.
		return TowerRow{id, row["produce"].at(place).toWhole() * (100 + percent) / 100, row["storage"].at(place).toWhole()};
	};
	auto posts = ctrl<ChapterBattleCtrl>().getPosts();
	return {at(ResourceIDEnum::GOLD, 1, posts.taxAdd), at(ResourceIDEnum::FOOD, 2, posts.harvestAdd)};
}

double competitionCtrl::getCurStorageByIndex(int index) const
{
	auto rows = getTowerData();
	if (index < 1 || size_t(index) > rows.size() || !tower_)
		return 0;
	const TowerRow &row = rows[size_t(index) - 1];
	// The stored count was true at storageTime; what has grown since is added below.
	double stored = 0, seconds = double(ctrl<TimeCtrl>().getServerTime() - tower_["storageTime"].toWhole());
	for (const Value &one : tower_["storage"].items())
		if (one["id"] == row.id)
			stored = one["count"].toReal();
	// Growth stops at the room, but stock already above it isn't cut. With 100 stored, 360 an hour
	// and 1000 seconds it is 200, or 150 if there is room for 150; 180 stored with room for 150
	// stays 180. A clock behind storageTime counts as no time passed.
	return std::max(stored, std::min(double(row.storage), stored + double(row.produce) * std::max(seconds, 0.0) / 3600));
}

double competitionCtrl::getCollectRemainTime() const
{
	return double(std::max<int64_t>(tower_["collectTime"].toWhole() - ctrl<TimeCtrl>().getServerTime(), 0));
}

double competitionCtrl::getResFullTime() const
{
	// The slowest resource decides. One with room for 180 more at 360 an hour takes 1800 seconds.
	// Those that yield nothing are left out, which also avoids dividing by 0, and stock above the
	// room can't push the result below 0.
	double seconds = 0;
	auto rows = getTowerData();
	for (size_t i = 0; i < rows.size(); i++)
		if (rows[i].produce > 0)
			seconds =
				std::max(seconds, (double(rows[i].storage) - getCurStorageByIndex(int(i) + 1)) / double(rows[i].produce) * 3600);
	return seconds;
}

std::optional<std::vector<Value>> competitionCtrl::getWarReportList() const
{
	if (!tower_["reports"])
		return {};
	std::vector<Value> reports;
	for (const Value &report : tower_["reports"].items())
		reports.push_back(report);
	return reports;
}

// --- spirit

int64_t competitionCtrl::getPvpStamina() const
{
	return ctrl<PlayerResourceCtr>().getResource(ResourceIDEnum::PVP_STA);
}
void competitionCtrl::restoreStamina()
{
	ctrl<PlayerResourceCtr>().restore(ResourceIDEnum::PVP_STA);
}

double competitionCtrl::getRestoreMaxTime() const
{
	double missing = variable("PVPStaMax") - double(getPvpStamina());
	// The running countdown brings the first missing point, and the others take a full interval
	// each. With 3 missing, 200 seconds left and an interval of 600 it is 200 + 2 * 600 = 1400.
	return missing <= 0 ? 0 : gCdMgr->getCdTime(CdDef::PVP_STA) + (missing - 1) * variable("PVPStaRecoverInterval");
}

// report_ is left alone, because onEnterGame() has to find a report that is still open.
void competitionCtrl::resetData(bool backToLogin)
{
	info_ = stakes_ = seasonReward_ = tower_ = {};
	if (backToLogin) // else he still stands there, or a fight against him goes on
		opponent_ = {};
	hasNewReport_ = isNewSeason_ = false; // isTelling_ ends with its answer, also over a broken link
}

} // namespace game
