#include "server/competition.h"

#include "battle/NRand.h"
#include "server/BattleEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"
#include "server/campaign.h"
#include "server/leftRewards.h"
#include "server/mail.h"
#include "server/recovery.h"

#include <algorithm>

// The trophy ladder and the sentry tower: lords fight each other's stored teams for trophies and goods.
namespace server {

namespace {

enum PartyKind { CUSTOMIZE = 2, PVP = 3 };

constexpr int trophyReach = 60;  // opponents of an attempt are no further away
constexpr size_t nearest = 8;    // one of so many is chosen
constexpr size_t remembered = 4; // who was met lately stays away
constexpr size_t mostReports = 30;
constexpr const char *towerReports = "towerReports";
constexpr int attacksADay = 2;                         // of generated lords against each person
constexpr int64_t awayAfter = 3 * World::secondsOfDay; // nobody plunders who has gone for good
const Item stamina{.type = ResourceTypeEnum::PVP_STA, .id = ResourceIDEnum::PVP_STA};

const Value &variable(World &world, const char *name)
{
	return world.table("competition_variable")[1][name];
}

const Value &rankOf(World &world, int64_t trophyNum)
{
	const Value &ranks = world.table("competition_rank");
	for (auto [id, row] : ranks.entries())
		if (trophyNum <= row["cupRange"].at(2).toWhole())
			return ranks[id];
	return ranks.at(static_cast<int64_t>(ranks.size()));
}

// What all its fights have, also those of strongholds: for an attacker with so many trophies.
Value fightRules(World &world, int64_t trophyNum)
{
	return Value::table({{"fieldIDs", variable(world, "battleField")},
						 {"elimWeightID", variable(world, "elimWeightID")},
						 {"roundLimit", rankOf(world, trophyNum)["roundLimit"]}});
}

// It is open from Monday on and closes on Sunday evening, when the season is counted.
struct Season {
	bool isOpen = false;
	int64_t changes = 0;
};
Season seasonAt(World &world)
{
	constexpr int64_t week = 7 * World::secondsOfDay, firstMonday = 4 * World::secondsOfDay;
	int64_t second = (world.now() - firstMonday) % week, begin = world.now() - second;
	int64_t open = secondsOf(variable(world, "openTime")), close = secondsOf(variable(world, "closeTime"));
	if (second < open)
		return {false, begin + open};
	return second < close ? Season{true, begin + close} : Season{false, begin + week + open};
}

// What the server keeps of a player's ladder, opened for one answer. keep() writes it back.
struct Ladder {
	int progressNum = 0;      // fights of today
	std::vector<int> boxes;   // opened today
	int64_t nextStamina = 0;  // when the next point comes back; 0: it is full
	std::vector<int64_t> met; // the last opponents
	Value match;              // who stands against him now: {uid, defender, trophyUp, trophyDown, grab, fights, reportID?}
	Value revenge;            // on whom he strikes back, beside that one: the same with isRevenge
	Value seasonReward;       // not told yet
	bool isNewSeason = false; // nor that
	int64_t paidFights = 0;   // all that he had fought when the last season ended
	FIELDS(progressNum, boxes, nextStamina, met, match, revenge, seasonReward, isNewSeason, paidFights)

	explicit Ladder(Player &of) : player(&of)
	{
		engine::readRecord(of.state("competition"), *this);
		if (match["isRevenge"].toBool()) // of the time when both stood in one place
			revenge = std::exchange(match, {});
		if (!match) // and he who stood there before a revenge, or in the last season, may be in a fight that broke off
			match = openVersus(of, BattleTypeEnum::COMPETITION).clone();
	}
	void keep() const { engine::writeRecord(player->state("competition"), *this); }
	void restoreStamina()
	{
		const Value &rules = player->world().table("public_variable")[1];
		nextStamina =
			recover(*player, stamina, rules["PVPStaMax"].toWhole(), rules["PVPStaRecoverInterval"].toWhole(), nextStamina);
	}
	QuestStateEnum::Number boxState(const Value &box) const
	{
		if (std::find(boxes.begin(), boxes.end(), box["boxID"].toInt()) != boxes.end())
			return QuestStateEnum::REWARDED;
		return progressNum >= box["gameNeedNum"].toInt() ? QuestStateEnum::COMPLETE : QuestStateEnum::PROGRESS;
	}

	Player *player;
};

// The fight of the ladder against that opponent that broke off, or nothing.
Value openFight(Player &player, const Value &match)
{
	Value open = openVersus(player, BattleTypeEnum::COMPETITION, match["isRevenge"].toBool() ? match["reportID"].toWhole() : 0);
	return match && open["uid"] == match["uid"] ? open : Value();
}

Value ladderInfo(Player &player)
{
	Ladder ladder(player);
	ladder.restoreStamina();
	World &world = player.world();
	Season season = seasonAt(world);
	Value boxes = Value::list();
	for (auto [id, box] : world.table("competition_progress").entries())
		boxes.push(Value::table({{"boxID", id}, {"state", ladder.boxState(box)}}));
	Value info = Value::table(
		{{"trophyNum", player.lord().trophyNum},
		 {"hasNewReport", player.state("sentryTower")["hasNewReport"].toBool()},
		 {"seasonReward", ladder.seasonReward.clone()},
		 {"isNewSeason", ladder.isNewSeason},
		 {"rank", world.rank(player.lord())},
		 {"progressNum", ladder.progressNum},
		 {"boxStates", boxes},
		 {"stamina", player.count(stamina)},
		 {"nextStaEndTime", ladder.nextStamina},
		 {"state", int(season.isOpen ? CompetitionTimeStateEnum::MATCH_CLOSE : CompetitionTimeStateEnum::MATCH_NEXT)},
		 {"dieTime", season.changes},
		 {"battleCount", variable(world, "battleCount")},
		 {"revengeCount", variable(world, "revengeCount")},
		 {"hasBegun", bool(openFight(player, ladder.match))}});
	ladder.keep();
	return info;
}

Answer competitionSeasonSeen(Player &player, const Value &)
{
	Ladder ladder(player);
	ladder.seasonReward = {};
	ladder.isNewSeason = false;
	ladder.keep();
	return {};
}

// A person's trophies are shown among his resources, so his client hears of them like that.
void setTrophies(World &world, int64_t uid, int64_t count)
{
	Lord &lord = *world.lord(uid);
	lord.trophyNum = static_cast<int>(std::max<int64_t>(count, 0));
	if (Player *player = world.player(uid)) {
		Value trophies = Value::table({{"id", ResourceIDEnum::TROPHY}, {"count", lord.trophyNum}});
		player->push("resourceChange", Value::table({{"resources", Value::list({trophies})}}));
	}
}

// --- the tower

// Gold and food that its keepers gather by the hour; what lies there can be robbed.
struct Tower {
	int64_t gold = 0, food = 0, storageTime = 0; // so much lay there then
	int64_t collectTime = 0;                     // from when on it may be emptied
	bool hasNewReport = false;
	FIELDS(gold, food, storageTime, collectTime, hasNewReport)

	explicit Tower(Player &of) : player(&of)
	{
		engine::readRecord(std::as_const(of).state("sentryTower"), *this);
		const Value &row = of.world().table("sentrytower_config")[of.lord().playerLev];
		int64_t since = storageTime ? std::max<int64_t>(of.now() - storageTime, 0) : 0;
		auto fill = [&](int64_t &stored, int at, int64_t percent) {
			int64_t most = row["storage"].at(at).toWhole(), anHour = row["produce"].at(at).toWhole() * (100 + percent) / 100;
			stored = std::max(stored, std::min(most, stored + anHour * since / 3600));
		};
		PostBonus posts = postBonus(of);
		fill(gold, 1, posts.taxAdd);
		fill(food, 2, posts.harvestAdd);
		storageTime = of.now();
	}
	void keep() const { engine::writeRecord(player->state("sentryTower"), *this); }
	Value report(int64_t id) const // nothing: it's gone
	{
		const auto &all = player->entries(towerReports);
		auto found = all.find(id);
		Value report = found == all.end() ? Value() : found->second.clone();
		if (report)
			report.set("id", id);
		return report;
	}
	Value addReport(Value report)
	{
		report.set("warTime", player->now());
		return this->report(player->add(towerReports, report, mostReports));
	}

	Player *player;
};

Answer sentryTowerInfo(Player &player, const Value &)
{
	Tower tower(player);
	tower.hasNewReport = false;
	tower.keep();
	Value reports = Value::list(); // the newest first
	for (auto &[id, report] : player.entries(towerReports))
		reports.insert(1, tower.report(id));
	Value storage = Value::list({Value::table({{"id", ResourceIDEnum::GOLD}, {"count", tower.gold}}),
								 Value::table({{"id", ResourceIDEnum::FOOD}, {"count", tower.food}})});
	return Value::table(
		{{"storage", storage}, {"storageTime", tower.storageTime}, {"collectTime", tower.collectTime}, {"reports", reports}});
}

Answer sentryTowerCollect(Player &player, const Value &)
{
	Tower tower(player);
	if (player.now() < tower.collectTime)
		return Answer::refused("TOWER_TOO_EARLY");
	if (tower.gold + tower.food > 0) // who finds nothing may come again at once
		tower.collectTime = player.now() + variable(player.world(), "collectTime").toWhole();
	player.give(
		{{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, tower.gold}, {ResourceTypeEnum::FOOD, ResourceIDEnum::FOOD, tower.food}});
	Value reward = Value::list({Value::table({{"id", ResourceIDEnum::GOLD}, {"count", std::exchange(tower.gold, 0)}}),
								Value::table({{"id", ResourceIDEnum::FOOD}, {"count", std::exchange(tower.food, 0)}})});
	tower.keep();
	return Value::table({{"reward", reward}, {"collectTime", tower.collectTime}, {"storageTime", tower.storageTime}});
}

// --- opponents

bool isAttacked(World &world, const Lord &lord)
{
	return lord.isRobot || lord.playerLev >= variable(world, "playerLevel").toInt();
}

// How many trophies a victory over the other one brings, and a defeat costs: more against who has more.
std::pair<int, int> stakes(const Lord &own, const Lord &other)
{
	int ahead = (other.trophyNum - own.trophyNum) / 10;
	return {std::clamp(20 + ahead, 8, 40), std::min(std::clamp(12 - ahead, 4, 20), own.trophyNum)};
}

// Somebody whose team is a match for the player's, with about as many trophies: another person, for whom each attempt looks
// further, else one of the generated lords. Nothing: it has found nobody yet.
Value findMatch(Player &player, Ladder &ladder, int attempt)
{
	World &world = player.world();
	const Lord &own = player.lord();
	int64_t power = powerOf(strongestTeam(own));
	battle::NRand random(static_cast<uint64_t>(player.now() * 131 + own.uid + attempt));
	bool isLast = attempt >= variable(world, "searchCount").toInt();
	auto distance = [&](const Lord *lord) { return std::abs(lord->trophyNum - own.trophyNum); };
	std::vector<const Lord *> near;
	for (const Lord *lord : world.lords())
		if (lord->uid != own.uid && isAttacked(world, *lord) &&
			(isLast || lord->isRobot || distance(lord) <= trophyReach * (attempt + 1)) &&
			std::find(ladder.met.begin(), ladder.met.end(), lord->uid) == ladder.met.end())
			near.push_back(lord);
	std::stable_sort(near.begin(), near.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
	for (const Lord *lord : near)
		if (!lord->isRobot) {
			Team team = teamOf(world, lord->uid, PVP);
			int64_t theirs = powerOf(team);
			if (theirs * 2 > power && theirs * 2 < power * 3)
				return makeMatch(player, *lord, team);
		}
	std::erase_if(near, [](const Lord *lord) { return !lord->isRobot; });
	near = matchesFor(std::move(near), power);
	if (near.empty())
		return {};
	const Lord &lord = *near[static_cast<size_t>(random.RandomInt(1, static_cast<int>(std::min(near.size(), nearest)))) - 1];
	return makeMatch(player, lord, teamAgainst(lord, power, random));
}

Answer tell(Player &player, const Value &match)
{
	return tellMatch(player, match, openFight(player, match));
}

Answer meet(Player &player, Ladder &ladder, const Value &match)
{
	(match["isRevenge"].toBool() ? ladder.revenge : ladder.match) = match;
	ladder.met.push_back(match["uid"].toWhole());
	if (ladder.met.size() > remembered)
		ladder.met.erase(ladder.met.begin());
	ladder.keep();
	return tell(player, match);
}

// Who stands against him and hasn't been fought to the end; nothing: he has to look for somebody. Once the ladder has closed,
// only a fight that broke off can still be ended.
Value standing(Player &player, const Ladder &ladder)
{
	bool isFresh = seasonAt(player.world()).isOpen && !ladder.match["fights"].toInt();
	return isFresh || openFight(player, ladder.match) ? ladder.match : Value();
}

Answer competitionMatch(Player &player, const Value &asked)
{
	World &world = player.world();
	bool isChange = asked["isChangeOpponent"].toBool();
	Value stands = standing(player, Ladder(player));
	bool isChanged = asked["uid"] && stands["uid"] != asked["uid"]; // and paid for
	if (stands && (!isChange || isChanged))
		return tell(player, stands); // another one than him has a price
	if (!seasonAt(world).isOpen)
		return Answer::refused("LADDER_CLOSED");
	if (openVersus(player, BattleTypeEnum::COMPETITION)) {
		loseVersus(player, BattleTypeEnum::COMPETITION);
		tellLadder(player);
	}
	Ladder ladder(player);
	Value match = findMatch(player, ladder, std::max(asked["matchTimes"].toInt(), 0));
	const Value &price = rankOf(world, player.lord().trophyNum)["rematchCost"];
	if (match && isChange && !player.pay(costs(Value::list({price}))))
		return Answer::refused("NOT_ENOUGH");
	return match ? meet(player, ladder, match) : Answer(Value::table());
}

// Who stands against him already and hasn't been fought, or somebody new.
Answer competitionOpponent(Player &player, const Value &)
{
	Ladder ladder(player);
	if (Value match = standing(player, ladder))
		return tell(player, match);
	if (!seasonAt(player.world()).isOpen)
		return Answer::refused("LADDER_CLOSED");
	Value match = findMatch(player, ladder, 0);
	return match ? meet(player, ladder, match) : Answer(Value::table());
}

Answer competitionRematch(Player &player, const Value &asked)
{
	World &world = player.world();
	Ladder ladder(player);
	int64_t reportID = asked["reportID"].toWhole();
	bool isRevenge = asked["isRevenge"].toBool();
	if (!seasonAt(world).isOpen && !openVersus(player, BattleTypeEnum::COMPETITION, isRevenge ? reportID : 0))
		return Answer::refused("LADDER_CLOSED");
	if (!isRevenge) {
		if (ladder.match["reportID"] != reportID || ladder.match["fights"].toInt() >= variable(world, "battleCount").toInt())
			return Answer::refused("WRONG_PARAMETER");
		return tell(player, ladder.match);
	}
	Tower tower(player);
	Value report = tower.report(reportID);
	if (!report || report["isWin"].toBool() || report["isAttack"].toBool() || report["vengeWin"].toBool() ||
		report["vengeNum"].toInt() < 1)
		return Answer::refused("REVENGE_OVER");
	int64_t uid = report["opponentInfo"]["uid"].toWhole();
	const Lord *other = world.lord(uid);
	if (!other)
		return Answer::refused("WRONG_PARAMETER");
	if (ladder.revenge["reportID"] == reportID)
		return tell(player, ladder.revenge);
	Team team = teamOf(world, uid, PVP);
	if (other->isRobot) // as he came
		for (const Value &side : report["detail"].items())
			if (side["uid"] == uid)
				team = engine::fromRecord<Team>(side);
	Value match = makeMatch(player, *other, team);
	match.set("isRevenge", true);
	match.set("reportID", reportID);
	return meet(player, ladder, match);
}

// --- fights

Answer competitionFight(Player &player, const Value &asked)
{
	World &world = player.world();
	Ladder ladder(player);
	const Value &match = asked["isRevenge"].toBool() ? ladder.revenge : ladder.match;
	bool isAgain = bool(openFight(player, match));
	if (!match || (!isAgain && match["fights"].toInt() >= variable(world, "battleCount").toInt()))
		return Answer::refused("WRONG_PARAMETER");
	if (!isAgain && !seasonAt(world).isOpen)
		return Answer::refused("LADDER_CLOSED");
	Value versus = match.clone();
	versus.set("battleType", int(BattleTypeEnum::COMPETITION));
	return payFight(player, versus, asked["index"].toInt());
}

std::vector<Item> signedItems(std::vector<Item> items, int sign)
{
	for (Item &item : items)
		item.count *= sign;
	return items;
}

// The other side's share of a fight: its report, what it has lost, and the trophies.
void bookDefence(World &world, int64_t attackerUID, int64_t uid, const Value &detail, bool isWon, bool isRevenge,
				 std::vector<Item> robbed)
{
	const Lord &attacker = *world.lord(attackerUID);
	auto [up, down] = stakes(*world.lord(uid), attacker);
	int change = isWon ? up / 2 : -down; // he didn't seek the fight
	setTrophies(world, uid, world.lord(uid)->trophyNum + change);
	Player *player = world.player(uid);
	if (!player)
		return;
	Tower tower(*player);
	std::erase_if(robbed,
				  [](const Item &item) { return item.type != ResourceTypeEnum::GOLD && item.type != ResourceTypeEnum::FOOD; });
	for (Item &item : robbed) { // half of what lies in the tower is safe, and all that lies in the castle
		int64_t &stored = item.type == ResourceTypeEnum::GOLD ? tower.gold : tower.food;
		item.count = std::min(item.count, stored / 2);
		stored -= item.count;
	}
	Value report = Value::table({{"opponentInfo", rivalInfo(world, attacker)},
								 {"isWin", isWon},
								 {"isAttack", false},
								 {"isRevenge", isRevenge},
								 {"trophyUpNum", change},
								 {"vengeWin", false},
								 {"vengeNum", isWon || isRevenge ? 0 : variable(world, "revengeCount").toInt()},
								 {"detail", detail.clone()}});
	if (!isWon)
		report.set("robRes", engine::toRecord(signedItems(robbed, -1)));
	report = tower.addReport(report);
	tower.hasNewReport = true;
	tower.keep();
	player->push("competitionReportNew", Value::table({{"report", report.clone()}}));
	tellLadder(*player);
}

Value book(Player &player, const Value &versus, const Value &, bool isWin)
{
	World &world = player.world();
	Ladder ladder(player);
	Tower tower(player);
	int64_t uid = versus["uid"].toWhole();
	bool isRevenge = versus["isRevenge"].toBool();
	Value detail = Value::list({warSide(player.uid(), versus["attacker"]), warSide(uid, versus["defender"])});
	std::vector<Item> grab = engine::fromRecord<std::vector<Item>>(versus["grab"]);

	bookDefence(world, player.uid(), uid, detail, !isWin, isRevenge, grab);
	int change = moveTrophies(player, versus, isWin);
	player.happened({.what = DeedEnum::LADDER_FOUGHT, .which = uid});
	ladder.progressNum++;
	Value &match = isRevenge ? ladder.revenge : ladder.match;
	int fights = match["fights"].toInt() + 1;
	Value report = Value::table({{"opponentInfo", rivalInfo(world, *world.lord(uid))},
								 {"isWin", isWin},
								 {"isAttack", true},
								 {"isRevenge", isRevenge},
								 {"trophyUpNum", change},
								 {"detail", detail}});
	if (isWin) {
		player.lord().winNum++;
		player.happened({.what = DeedEnum::LADDER_WON, .which = uid});
		player.give(grab);
		report.set("robRes", engine::toRecord(grab));
	}
	report = tower.addReport(report);
	Value end = Value::table({{"warRePort", report.clone()}, {"trophyChange", change}});
	if (isWin)
		end.set("sportsReward", engine::toRecord(grab));
	int64_t vengeID = versus["reportID"].toWhole();
	if (Value avenged = isRevenge ? tower.report(vengeID) : Value()) {
		int left = avenged["vengeNum"].toInt() - 1;
		avenged.set("vengeWin", isWin);
		avenged.set("vengeNum", left);
		player.put(towerReports, vengeID, avenged);
		end.set("vengeID", vengeID);
		end.set("vengeNum", left);
	}
	end.set("remainNum", std::max(variable(world, "battleCount").toInt() - fights, 0));
	bool stands = match["uid"] == uid && (!isRevenge || match["reportID"] == vengeID); // else it is another one by now
	if (stands && isWin)
		match = {};
	else if (stands) {
		match.set("fights", fights);
		if (!isRevenge)
			match.set("reportID", report["id"]);
	}
	tower.keep();
	ladder.keep();
	return Value::table({{"isWin", isWin}, {"competitionPKEnd", end}});
}

const VersusKind ladderFights{BattleTypeEnum::COMPETITION, book};

Answer competitionFightEnd(Player &player, const Value &asked)
{
	Answer answer = endVersus(player, asked["btResult"]);
	if (answer.error.empty())
		tellLadder(player);
	return answer;
}

Answer competitionGetBox(Player &player, const Value &asked)
{
	Ladder ladder(player);
	const Value &box = player.world().table("competition_progress")[asked["boxID"]];
	if (!box || ladder.boxState(box) != QuestStateEnum::COMPLETE)
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> reward = costs(rankOf(player.world(), player.lord().trophyNum)["boxReward"]);
	ladder.boxes.push_back(box["boxID"].toInt());
	ladder.keep();
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

Answer competitionRobotInfo(Player &player, const Value &asked)
{
	const Lord *lord = player.world().lord(asked["uid"].toWhole());
	if (!lord || !lord->isRobot)
		return Answer::refused("WRONG_PARAMETER");
	return Value::table(
		{{"opponentInfo", rivalInfo(player.world(), *lord)}, {"pvpOpponetBtData", engine::toRecord(strongestTeam(*lord))}});
}

// --- as time passes

// The season has ended: each who has fought in it gets what his rank brings, and begins the next one with fewer trophies. What
// broke off in it is lost in it.
void endSeason(World &world)
{
	for (const auto &person : world.people())
		loseAllVersus(*person, BattleTypeEnum::COMPETITION);
	for (const Lord *lord : world.lords()) {
		const Value &rank = rankOf(world, lord->trophyNum);
		Player *player = world.player(lord->uid);
		int64_t fights = player ? player->hasDone(DeedEnum::LADDER_FOUGHT) : 0;
		if (fights && fights > Ladder(*player).paidFights)
			giveSeasonReward(*player, costs(rank["seasonReward"]));
		if (player && (fights || Ladder(*player).match)) { // who stood against him has other heroes by now
			Ladder ladder(*player);
			ladder.paidFights = fights;
			ladder.match = ladder.revenge = {};
			ladder.isNewSeason = fights > 0;
			ladder.keep();
		}
		if (int64_t start = rank["seasonStart"].toWhole(); lord->trophyNum > start)
			setTrophies(world, lord->uid, start);
		if (player)
			player->push("competitionSync", ladderInfo(*player));
	}
	world.state("ladder").set("isEven", true);
}

void newDay(Player &player)
{
	Ladder ladder(player);
	for (auto [id, box] : player.world().table("competition_progress").entries())
		if (ladder.boxState(box) == QuestStateEnum::COMPLETE)
			keepForLater(player, costs(rankOf(player.world(), player.lord().trophyNum)["boxReward"]));
	ladder.progressNum = 0;
	ladder.boxes.clear();
	ladder.keep();
	if (player.isOnline())
		player.push("competitionSync", ladderInfo(player));
}

// He fights for the place that his level can win among the generated lords: the strongest few are far ahead of the others, so
// that somebody holds each rank. Like people he begins each season anew, and needs all of it to come there.
void climb(const World &world, Lord &lord, battle::NRand &random)
{
	constexpr int highest = 2400, steepness = 5, days = 6, luck = 12;
	int64_t all = 0, weaker = 0, aim = highest;
	for (const Lord *other : world.lords()) {
		all += other->isRobot;
		weaker += other->isRobot && std::pair(other->playerLev, other->uid) < std::pair(lord.playerLev, lord.uid);
	}
	for (int i = 0; i < steepness; i++)
		aim = aim * weaker / all;
	int most = luck + static_cast<int>(aim) / days; // in a day
	int change = std::clamp(static_cast<int>(aim) - lord.trophyNum, -most, most) + random.RandomInt(-luck, luck);
	lord.trophyNum = std::max(0, lord.trophyNum + change);
	lord.winNum += random.RandomInt(0, 3);
}

// Who fights on the ladder is attacked by somebody who is a match for him, so that there is something to defend and to avenge.
void attackPeople(World &world, battle::NRand &random)
{
	std::vector<const Lord *> lords = world.lords();
	std::erase_if(lords, [&](const Lord *lord) { return !lord->isRobot || lord->awayUntil > world.now(); });
	for (const auto &person : world.people()) {
		const Lord &target = person->lord();
		if (!person->hasDone(DeedEnum::LADDER_FOUGHT) || (!person->isOnline() && world.now() - target.loginTime > awayAfter))
			continue;
		Team defender = teamOf(world, target.uid, PVP);
		std::vector<const Lord *> matches = matchesFor(lords, powerOf(defender));
		if (matches.empty())
			return;
		Lord &lord = *world.lord(matches[static_cast<size_t>(random.RandomInt(1, static_cast<int>(matches.size()))) - 1]->uid);
		lord.loginTime = world.now(); // who attacks is here
		Team attacker = teamAgainst(lord, powerOf(defender), random);
		bool isLost = beats(attacker, defender, fightRules(world, lord.trophyNum), random.RandomInt(1, 1'000'000));
		Value detail =
			Value::list({warSide(lord.uid, engine::toRecord(attacker)), warSide(target.uid, engine::toRecord(defender))});
		const Value &produce = world.table("sentrytower_config")[target.playerLev]["produce"];
		bookDefence(world, lord.uid, target.uid, detail, !isLost, false,
					{{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 2 * produce.at(1).toWhole()},
					 {ResourceTypeEnum::FOOD, ResourceIDEnum::FOOD, 2 * produce.at(2).toWhole()}});
	}
}

// In kingdoms of older versions the others hardly moved. Nobody climbs past their leader in the middle of his season: they begin
// with the next one, when all are even.
bool isEven(const World &world)
{
	constexpr int64_t week = 7 * World::secondsOfDay;
	return world.state("ladder")["isEven"].toBool() || world.now() - world.state("life")["born"].toWhole() < week;
}

void lordActs(World &world, Lord &lord, battle::NRand &random)
{
	if (!seasonAt(world).isOpen)
		return;
	if (isEven(world))
		climb(world, lord, random);
	if (random.chance(attacksADay * 10000 / 200))
		attackPeople(world, random);
}

void load(Player &player)
{
	Tower(player).keep(); // its keepers begin to gather
	player.push("competitionSync", ladderInfo(player));
}

// --- for developers

Answer addTrophies(Player &player, const Value &args)
{
	setTrophies(player.world(), player.uid(), player.lord().trophyNum + argument(args, 1, "trophy").toWhole());
	tellLadder(player);
	return {};
}
// Fights of today, and the strength for more.
Answer setLadder(Player &player, const Value &args)
{
	Ladder ladder(player);
	ladder.progressNum = argument(args, 1, "progressNum").toInt(ladder.progressNum);
	if (args["boxes"]) // closed again
		ladder.boxes.clear();
	ladder.keep();
	tellLadder(player);
	return {};
}
Answer chooseOpponent(Player &player, const Value &args)
{
	const Lord *lord = player.world().lord(argument(args, 1, "uid").toWhole());
	if (!lord || lord->uid == player.uid())
		return Answer::refused("WRONG_PARAMETER");
	Ladder ladder(player);
	meet(player, ladder, makeMatch(player, *lord, teamOf(player.world(), lord->uid, PVP)));
	tellLadder(player);
	return {};
}
const Command ladderCommands[] = {
	{"upPlayerCompetition", "{trophy = N}  more of them, or less", addTrophies},
	{"QAUpCompetSeriesFailOrSucess", "{progressNum = N, boxes = true}  fights of today; its boxes closed again", setLadder},
	{"QAAppointCompetOpponet", "{uid = N}", chooseOpponent}};

const Register competition{
	{.name = "competition",
	 .requests = {{"competitionShowInfo", [](Player &player, const Value &) { return Answer(ladderInfo(player)); }},
				  {"competitionSeasonSeen", competitionSeasonSeen},
				  {"competitionMatch", competitionMatch},
				  {"competitionOpponent", competitionOpponent},
				  {"competitionRematch", competitionRematch},
				  {"competitionFight", competitionFight},
				  {"competitionFightEnd", competitionFightEnd},
				  {"competitionGetBox", competitionGetBox},
				  {"competitionRobotInfo", competitionRobotInfo},
				  {"sentryTowerInfo", sentryTowerInfo},
				  {"sentryTowerCollect", sentryTowerCollect}},
	 .load = load,
	 .newWeek = endSeason,
	 .playerNewDay = newDay,
	 .lordActs = lordActs}};

} // namespace

Value rivalInfo(World &world, const Lord &lord)
{
	Value info = engine::toRecord(static_cast<const Dress &>(lord));
	for (auto [field, value] : {std::pair<const char *, Value>{"uid", lord.uid},
								{"nickname", lord.nickname},
								{"sex", lord.sex},
								{"playerLev", lord.playerLev},
								{"clothesID", lord.clothesID},
								{"trophyNum", lord.trophyNum},
								{"rank", world.rank(lord)},
								{"isRobot", lord.isRobot},
								{"battleGress", lord.battleGress},
								{"loginTime", lord.loginTime},
								{"winNum", lord.winNum}})
		info.set(field, value);
	if (const Alliance *alliance = world.alliance(lord.allianceID)) {
		info.set("allianceName", alliance->allianceName);
		info.set("flagID", alliance->flagID);
		info.set("patternID", alliance->patternID);
	}
	return info;
}

int ladderRank(World &world, int64_t trophyNum)
{
	return rankOf(world, trophyNum)["rankID"].toInt();
}

bool isLadderOpen(World &world, int64_t span)
{
	Season season = seasonAt(world);
	return season.isOpen && world.now() + span < season.changes;
}

void giveSeasonReward(Player &player, const std::vector<Item> &reward)
{
	player.give(reward);
	write(player, {.mailType = seasonLetter, .reward = reward, .isTaken = true});
	Ladder ladder(player);
	auto all = engine::fromRecord<std::vector<Item>>(ladder.seasonReward);
	addTo(all, reward);
	ladder.seasonReward = engine::toRecord(all);
	ladder.keep();
}

Value makeMatch(Player &player, const Lord &other, const Team &team)
{
	auto [up, down] = stakes(player.lord(), other);
	const Value &produce = player.world().table("sentrytower_config")[std::max(other.playerLev, 1)]["produce"];
	std::vector<Item> grab{{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 2 * produce.at(1).toWhole()},
						   {ResourceTypeEnum::FOOD, ResourceIDEnum::FOOD, 2 * produce.at(2).toWhole()},
						   {ResourceTypeEnum::FEAT, ResourceIDEnum::FEAT, 10 + 2 * other.playerLev}};
	return Value::table({{"uid", other.uid},
						 {"defender", engine::toRecord(team)},
						 {"trophyUp", up},
						 {"trophyDown", down},
						 {"grab", engine::toRecord(grab)}});
}

Value tellMatch(Player &player, const Value &match, const Value &open)
{
	if (!match)
		return Value::table();
	const Lord &other = *player.world().lord(match["uid"].toWhole());
	Value info =
		Value::table({{"opponentInfo", rivalInfo(player.world(), other)}, {"pvpOpponetBtData", match["defender"].clone()}});
	return Value::table({{"matchInfo", info},
						 {"hasBegun", open["uid"] == match["uid"]},
						 {"trophyUp", match["trophyUp"]},
						 {"trophyDown", match["trophyDown"]},
						 {"grabRes", match["grab"].clone()}});
}

int moveTrophies(Player &player, const Value &match, bool isWin)
{
	int change = isWin ? match["trophyUp"].toInt() : -std::min(match["trophyDown"].toInt(), player.lord().trophyNum);
	setTrophies(player.world(), player.uid(), player.lord().trophyNum + change);
	return change;
}

static const Recovering recovering{stamina.type, tellLadder};

Answer payFight(Player &player, const Value &versus, int index)
{
	World &world = player.world();
	Value whole = versus.clone();
	Value rules = fightRules(world, player.lord().trophyNum);
	for (auto [name, rule] : rules.entries())
		whole.set(name, rule);
	auto restore = [&] {
		Ladder ladder(player);
		ladder.restoreStamina();
		ladder.keep();
	};
	restore();
	Answer begun = beginVersus(player, teamOf(world, player.uid(), CUSTOMIZE, std::max(index, 1)),
							   costs(variable(world, "competitionNeed")), whole);
	restore(); // it may have been full: now it comes back
	return begun;
}

void tellLadder(Player &player)
{
	player.push("competitionSync", ladderInfo(player));
}

Value warSide(int64_t uid, const Value &team)
{
	return Value::table(
		{{"uid", uid}, {"heroInfos", team["heroInfos"].clone()}, {"totalPower", powerOf(engine::fromRecord<Team>(team))}});
}

} // namespace server
