/*
 * Keeps one Hunt for the world, with damage by uid, and Deeds for each player, with the strikes of
 * his teams; both carry the event's number, by which old Deeds are told from new. A strike goes
 * through mayStrike(), beginStrike() and endStrike(), which records the team, raises the total,
 * pays grades and copies the total into the Hunt, from which all ranks are worked out. Generated
 * lords have no Deeds and write to the Hunt alone. stageBegan() starts hunts and settles them.
 * read() and deedsOf() return copies, so a change lasts only after keep().
 */
#include "server/mythBoss.h"

#include "battle/NRand.h"
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/battles.h"
#include "server/rank.h"
#include "server/team.h"

#include <algorithm>

// The titan event: a titan comes for some days, and every lord strikes him with up to five teams. What the teams do together
// decides his grade, which pays at once and opens more teams; at the end the places of lords and of alliances pay.
namespace server {

namespace {

enum Stage { NOTICE = 1, BEGIN, SETTLE, END };
enum RankType { PERSONAL = 1, ALLIANCE };

// --- what is kept

struct Deed { // of a team
	// Those who made the strike, so that stands() can tell later whether they are still together.
	std::vector<int> heroes;
	int64_t damage = 0;
	FIELDS(heroes, damage)
};
struct Deeds {      // of a person in one event
	int number = 0; // of the event
	std::map<int, Deed> teams;
	int64_t total = 0, bestOnce = 0; // total: the most that all teams had done together at any time
	int grading = 0;                 // paid up to here
	FIELDS(number, teams, total, bestOnce, grading)
};
struct Outcome { // of the last event in which somebody took part
	int titanID = 0, grading = 0, rank = 0;
	FIELDS(titanID, grading, rank)
};
struct Hunt { // the world's
	int number = 0, titanID = 0;
	bool isSettled = true;
	std::map<int64_t, int64_t> damage; // by uid
	FIELDS(number, titanID, isSettled, damage)
};

Hunt read(World &world)
{
	return engine::fromRecord<Hunt>(std::as_const(world).state("mythBoss"));
}
void keep(World &world, const Hunt &hunt)
{
	engine::writeRecord(world.state("mythBoss"), hunt);
}

// Deeds of an earlier event aren't deleted, but their number no longer fits, and empty ones take
// their place: with hunt 5 running, Deeds numbered 4 count as none.
Deeds deedsOf(Player &player, const Hunt &hunt)
{
	auto deeds = engine::fromRecord<Deeds>(std::as_const(player).state("mythBoss")["deeds"]);
	return deeds.number == hunt.number ? deeds : Deeds{.number = hunt.number};
}
void keep(Player &player, const Deeds &deeds)
{
	player.state("mythBoss").set("deeds", engine::toRecord(deeds));
}

const Activity *eventOf(World &world)
{
	return world.calendar().activityOf(ActivityTypeEnum::MYTH_BOSS);
}
int stageOf(World &world)
{
	const Activity *event = eventOf(world);
	return event ? event->stageCurrent : 0;
}

// --- grades

const Value &gradeRow(World &world, int titanID, int grading)
{
	// Titan 3 at grade 7 is row 307, which leaves room for 99 grades before the next titan's rows.
	return world.table("titan_grading")[titanID * 100 + grading];
}

// Climbs until a row is missing or asks for more than the damage, so grades must be numbered
// without gaps and their damage must rise. With 100 and 300 asked, 299 gives grade 1 and 300 gives
// grade 2.
int gradeOf(World &world, int titanID, int64_t damage)
{
	int grading = 0;
	while (const Value &next = gradeRow(world, titanID, grading + 1)) {
		if (next["damage"].toWhole() > damage)
			break;
		grading++;
	}
	return grading;
}

// The first team is everybody's.
int teamsOf(World &world, int titanID, int grading)
{
	// The highest unlockTeam up to the grade counts, as a row may unlock nothing: 0, 2, 0 still
	// gives two teams at grade 3.
	int teams = 1;
	for (int one = 1; one <= grading; one++)
		teams = std::max(teams, gradeRow(world, titanID, one)["unlockTeam"].toInt());
	return teams;
}

// Who has come far enough to have a place.
int64_t damageForRank(World &world, int titanID)
{
	for (int one = 1;; one++) {
		const Value &row = gradeRow(world, titanID, one);
		if (!row || row["rankingList"].toInt())
			return row["damage"].toWhole();
	}
}

// --- teams

bool stands(Player &player, int index, const Deed &deed)
{
	// Heroes are looked for by id wherever they stand, so changing places or adding somebody keeps
	// the deed, while taking one of them out loses it. A deed without heroes passes.
	Value party = partyOf(player, titanParties, index);
	return std::all_of(deed.heroes.begin(), deed.heroes.end(), [&](int heroID) {
		for (const Value &place : party["heroInfos"].items())
			if (place["heroID"] == heroID)
				return true;
		return false;
	});
}

// Passes over deeds whose heroes have been parted. They remain in Deeds, so putting the same
// heroes together again brings the damage back, unless another strike has replaced it.
Value teamRecords(Player &player, const Deeds &deeds)
{
	Value teams = Value::list();
	for (auto &[index, deed] : deeds.teams)
		if (stands(player, index, deed))
			teams.push(Value::table({{"teamIdx", index}, {"damage", deed.damage}}));
	return teams;
}

int64_t damageOf(const Value &teams)
{
	int64_t sum = 0;
	for (const Value &team : teams.items())
		sum += team["damage"].toWhole();
	return sum;
}

// Reads both states afresh, so callers have to keep() their changes first.
void tellTeams(Player &player)
{
	Hunt hunt = read(player.world());
	Deeds deeds = deedsOf(player, hunt);
	player.push("mythBossTeamSync",
				Value::table({{"teams", teamRecords(player, deeds)}, {"grading", deeds.grading}, {"totalDamage", deeds.total}}));
}

// --- ranks

std::vector<Rank> lordRanks(World &world, const Hunt &hunt)
{
	int64_t least = damageForRank(world, hunt.titanID);
	std::vector<Rank> all;
	for (auto [uid, damage] : hunt.damage)
		if (damage >= least)
			all.push_back({.uid = uid, .value = damage});
	return ranked(std::move(all));
}

// Somebody who changes his alliance takes all his damage along. Lords without one are left out,
// and unlike in lordRanks() no least damage is asked.
std::vector<Rank> allianceRanks(World &world, const Hunt &hunt) // by where everybody is now
{
	std::map<int64_t, int64_t> sums;
	for (const Lord *lord : world.lords())
		if (auto found = hunt.damage.find(lord->uid); found != hunt.damage.end() && lord->allianceID)
			sums[lord->allianceID] += found->second;
	std::vector<Rank> all;
	for (auto [aid, damage] : sums)
		all.push_back({.uid = aid, .value = damage});
	return ranked(std::move(all));
}

Rank placeOf(const std::vector<Rank> &ranks, int64_t id)
{
	for (const Rank &one : ranks)
		if (one.uid == id)
			return one;
	return {.uid = id};
}

// Walks the ranges from the top; titan 2, alliances, third range is row 2203. With upper bounds 1,
// 10 and -1, rank 7 falls into the second and rank 50 into the third, as a negative bound is open.
// Rank 0, or a rank beyond the last bound, gets nothing.
std::vector<Item> rewardOf(World &world, int titanID, int rankType, int rank)
{
	const Value &table = world.table("titan_rank_reward");
	for (int range = 1; rank > 0; range++) {
		const Value &row = table[titanID * 1000 + rankType * 100 + range];
		if (!row)
			break;
		if (int64_t up = row["rangeUpperBound"].toWhole(); up < 0 || rank <= up)
			return costs(row["rankReward"]);
	}
	return {};
}

// --- the event's course

void settle(World &world, Hunt &hunt)
{
	std::vector<Rank> lords = lordRanks(world, hunt), alliances = allianceRanks(world, hunt);
	for (auto [uid, damage] : hunt.damage) {
		Player *player = world.player(uid);
		if (!player || damage <= 0)
			continue;
		Rank own = placeOf(lords, uid), ofAll = placeOf(alliances, player->lord().allianceID);
		Deeds deeds = deedsOf(*player, hunt);
		std::vector<Item> rankReward = rewardOf(world, hunt.titanID, PERSONAL, own.rank),
						  allianceReward = rewardOf(world, hunt.titanID, ALLIANCE, ofAll.rank);
		// The order matters: the rank's reward is given first and only then joined with the grade
		// rewards, which payGrades() has given already and which are merely told here.
		player->give(rankReward);
		player->give(allianceReward);
		Value untold = player->state("untold"); // what his last grades have paid: nobody else tells it now
		addTo(rankReward, engine::fromRecord<std::vector<Item>>(untold["titanGrades"]));
		untold.set("titanGrades", {});
		player->state("mythBoss").set("last", engine::toRecord(Outcome{hunt.titanID, deeds.grading, own.rank}));
		// Stays in the state as well as being pushed, until mythBossSettleSeen() clears it.
		Value told = player->state("mythBossSettle");
		for (const auto &[key, value] : {std::pair<const char *, Value>{"titanID", hunt.titanID},
										 {"grading", deeds.grading},
										 {"rank", own.rank},
										 {"totalDamage", damage},
										 {"rankReward", engine::toRecord(rankReward)},
										 {"aRank", ofAll.rank},
										 {"aDamage", ofAll.value},
										 {"allianceReward", engine::toRecord(allianceReward)}})
			told.set(key, value);
		player->push("mythBossSettle", told.clone());
	}
	hunt.isSettled = true;
}

// Without a titan nobody can change his teams. So guards are free again, and so are the heroes of all teams but the first, which
// have to be earned anew.
void disband(Player &player)
{
	bool isChanged = false;
	// Takes the party by value and yet means to change the player's state: this relies on a copied
	// Value sharing its contents. Only a list with something in it counts as a change, so an
	// unaffected player gets no push.
	auto sendHome = [&](Value party, const char *list) {
		if (party[list].empty())
			return;
		party.set(list, Value::list());
		isChanged = true;
	};
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		for (const Value &party : kind["group"].items())
			if (kind["partyType"] == titanParties) {
				sendHome(party, "troopInfos");
				if (party["index"] != 1)
					sendHome(party, "heroInfos");
			}
	if (isChanged)
		player.push("heroPartySync", player.state("heroPartySync").clone());
}

void load(Player &player) // he may have teams of a time when they stayed
{
	if (!eventOf(player.world()))
		disband(player);
}

void stageBegan(World &world, Activity &event)
{
	if (event.activityType != ActivityTypeEnum::MYTH_BOSS)
		return;
	Hunt hunt = read(world);
	bool isLastOne = event.stageCurrent == NOTICE; // whose end nobody has seen, or END of this one
	// Has to run before the hunt is replaced below, which empties the damage. isSettled keeps an
	// event paid at END from being paid again at the next NOTICE.
	if ((isLastOne || event.stageCurrent >= END) && !hunt.isSettled)
		settle(world, hunt);
	if (event.stageCurrent == NOTICE)
		hunt = {.number = hunt.number + 1, .titanID = event.chapterID.value_or(1), .isSettled = false};
	keep(world, hunt);
	if (event.isOver())
		for (auto &player : world.people())
			disband(*player);
}

// A generated lord's teams, the strongest first; a hero goes with one of them, as with everybody.
std::vector<Team> titanTeams(const Lord &lord, int count)
{
	// A copy, as sorting must not disturb the lord's own list. The stable sort leaves equals in
	// his order, so the same heroes yield the same teams whenever they are asked for.
	std::vector<Hero> heroes = lord.heroInfos;
	std::stable_sort(heroes.begin(), heroes.end(), [](auto &a, auto &b) { return a.combat() > b.combat(); });
	constexpr size_t places = 5;
	std::vector<Team> teams;
	for (size_t i = 0; i < heroes.size() && i < size_t(count) * places; i++) {
		if (i % places == 0)
			teams.emplace_back();
		teams.back().heroInfos.push_back({heroes[i], int(i % places) + 1});
	}
	return teams;
}

// Stronger heroes also last longer.
int64_t attackOf(World &world, const Team &team)
{
	int64_t power = team.combat();
	// The square makes damage grow faster than power: with lordStrength 1000, a power of 1000 does
	// 1000 and one of 2000 does 4000. The floor of 1 keeps the divisor above zero.
	return power * power / std::max<int64_t>(1, world.table("titan_variable")[1]["lordStrength"].toWhole());
}

// He strikes with all that he has by now, so he climbs from day to day.
void lordActs(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int striking = 7500;
	if (stageOf(world) != BEGIN || lord.playerLev < world.table("titan_variable")[1]["lordLevel"].toInt() ||
		!random.chance(striking))
		return;
	Hunt hunt = read(world);
	// Only total is a reference into the map; sum is a plain number. His own earlier total decides
	// his grade and thus the number of his teams, as he has no Deeds.
	int64_t &total = hunt.damage[lord.uid], sum = 0;
	// Each team does 60 to 110 percent of its attack: 2000 at a roll of 85 is 1700. A poor day
	// leaves the total as it was.
	for (const Team &team : titanTeams(lord, teamsOf(world, hunt.titanID, gradeOf(world, hunt.titanID, total))))
		sum += attackOf(world, team) * random.RandomInt(60, 110) / 100;
	total = std::max(total, sum);
	keep(world, hunt);
}

// --- battles

std::map<int, int> heroesIn(const Value &party) // by place
{
	std::map<int, int> heroes;
	for (const Value &place : party["heroInfos"].items())
		heroes[place["posID"].toInt()] = place["heroID"].toInt();
	return heroes;
}

std::string mayStrike(Player &player, const Value &asked)
{
	World &world = player.world();
	Hunt hunt = read(world);
	int index = asked["teamIdx"].toInt();
	if (stageOf(world) != BEGIN || asked["titanID"] != hunt.titanID)
		return "TITAN_GONE";
	if (!world.table("titan_boss")[hunt.titanID * 100 + asked["hard"].toInt()] || index < 1 ||
		index > teamsOf(world, hunt.titanID, deedsOf(player, hunt).grading))
		return "WRONG_PARAMETER";
	const Value own = partyOf(player, titanParties, index), sent = asked["party"];
	// Places are compared, not the order in the lists. The sizes are compared too, because two
	// entries for one place would melt into one in the map.
	bool isSame = own["heroInfos"].size() == sent["heroInfos"].size() && heroesIn(own) == heroesIn(sent);
	return isSame ? "" : "TITAN_TEAM_CHANGED";
}

Answer beginStrike(Player &player, const Value &asked)
{
	const Value &row = player.world().table("titan_boss")[asked["titanID"].toInt() * 100 + asked["hard"].toInt()];
	Value begin = Value::table({{"fieldIDs", Value::list({row["fieldID"]})}, {"elimWeightID", row["elimWeight"]}});
	for (const char *field : {"sectionID", "heroCorrection", "titanCorrection"})
		begin.set(field, row[field]);
	// endStrike() compares this with the hunt's number then, so a strike carried over into another
	// event counts for nothing there.
	player.state("mythBoss").set("begun", read(player.world()).number);
	return begin;
}

// Pays each grade between the one last paid and the one reached: from 2 to 5 it pays 3, 4 and 5.
// It changes deeds, and the caller has to keep them, or the same grades would be paid again. What
// is paid also gathers in untold for the settlement's message.
void payGrades(Player &player, const Hunt &hunt, Deeds &deeds)
{
	auto untold = engine::fromRecord<std::vector<Item>>(std::as_const(player).state("untold")["titanGrades"]);
	for (int reached = gradeOf(player.world(), hunt.titanID, deeds.total); deeds.grading < reached;) {
		std::vector<Item> reward = costs(gradeRow(player.world(), hunt.titanID, ++deeds.grading)["reward"]);
		player.give(reward);
		addTo(untold, reward);
	}
	player.state("untold").set("titanGrades", untold.empty() ? Value() : engine::toRecord(untold));
}

// Who has begun in time is heard until the places are settled.
Value endStrike(Player &player, const Value &battle, const Value &btResult)
{
	World &world = player.world();
	Hunt hunt = read(world);
	Deeds deeds = deedsOf(player, hunt);
	const Value &row = world.table("titan_boss")[battle["titanID"].toInt() * 100 + battle["hard"].toInt()];
	int64_t most = world.table("monster_state")[row["groupID"]]["healthMax"].toWhole();
	int64_t damage = std::clamp<int64_t>(btResult["totalDamage"].toWhole(), 0, most);
	Value info = Value::table({{"currDamage", damage}, {"totalDamage", deeds.total}});
	// Told before the check below, so a strike that comes too late for the ranks is still heard of
	// as a deed.
	player.happened({.what = DeedEnum::TITAN_FOUGHT, .which = battle["titanID"].toWhole()});
	if (player.state("mythBoss")["begun"] != hunt.number || hunt.isSettled)
		return Value::table({{"mythBossInfo", info}});
	info.set("newOnceHigh", damage > deeds.bestOnce);
	deeds.bestOnce = std::max(deeds.bestOnce, damage);
	int index = battle["teamIdx"].toInt();
	// If the recorded heroes have been parted, the new strike replaces theirs even when weaker;
	// otherwise only a better one does. With teams at 500 and 200, a changed first team striking
	// 300 brings the sum to 500, but the total remains 700.
	if (Deed &team = deeds.teams[index]; !stands(player, index, team) || damage > team.damage) {
		team = {.damage = damage};
		for (const Value &hero : battle["fight"]["team"]["heroInfos"].items())
			team.heroes.push_back(hero["heroID"].toInt());
	}
	int64_t sum = damageOf(teamRecords(player, deeds));
	info.set("newTotalHigh", sum > deeds.total);
	deeds.total = std::max(deeds.total, sum);
	info.set("totalDamage", deeds.total);
	payGrades(player, hunt, deeds);
	keep(player, deeds);
	// The ranks read the Hunt and the grades read the Deeds, so both must hold the same total, and
	// both are stored before tellTeams() reads them.
	hunt.damage[player.uid()] = deeds.total;
	keep(world, hunt);
	tellTeams(player);
	return Value::table({{"mythBossInfo", info}});
}

const HostedBattles strikes{
	{.battleType = BattleTypeEnum::MYTH_BOSS, .mayBegin = mayStrike, .begin = beginStrike, .end = endStrike}};

// --- requests

Answer mythBossActivityInfo(Player &player, const Value &)
{
	World &world = player.world();
	Hunt hunt = read(world);
	auto outcome = engine::fromRecord<Outcome>(std::as_const(player).state("mythBoss")["last"]);
	// Until BEGIN the last event's outcome is shown, from then on the present standing. Who has no
	// outcome yet sees the hunt's titan.
	if (stageOf(world) > NOTICE)
		outcome = {hunt.titanID, deedsOf(player, hunt).grading, placeOf(lordRanks(world, hunt), player.uid()).rank};
	return Value::table({{"lastTitanID", outcome.titanID ? outcome.titanID : hunt.titanID},
						 {"grading", outcome.grading},
						 {"rank", outcome.rank}});
}

Answer mythBossMainInfo(Player &player, const Value &)
{
	World &world = player.world();
	const Activity *event = eventOf(world);
	if (!event)
		return Answer::refused("TITAN_GONE");
	Hunt hunt = read(world);
	Deeds deeds = deedsOf(player, hunt);
	std::vector<Rank> lords = lordRanks(world, hunt), alliances = allianceRanks(world, hunt);
	Rank ofAll = placeOf(alliances, player.lord().allianceID);
	const Lord *best = nullptr;
	int64_t bestDamage = 0;
	if (const Alliance *alliance = world.alliance(player.lord().allianceID))
		for (int64_t uid : alliance->members)
			if (auto found = hunt.damage.find(uid); found != hunt.damage.end() && found->second > bestDamage)
				best = world.lord(uid), bestDamage = found->second;
	Value answer = Value::table({{"titanID", hunt.titanID},
								 {"activityID", event->id},
								 {"grading", deeds.grading},
								 {"rank", placeOf(lords, player.uid()).rank},
								 {"totalCount", lords.size()},
								 {"aRank", ofAll.rank},
								 {"aTotalCount", alliances.size()},
								 {"totalDamage", deeds.total},
								 {"aDamage", ofAll.value},
								 {"bestDamage", bestDamage},
								 {"teams", teamRecords(player, deeds)}});
	if (best)
		answer.set("bestName", best->nickname);
	return answer;
}

Answer mythBossRanking(Player &player, const Value &asked)
{
	World &world = player.world();
	Hunt hunt = read(world);
	bool isPersonal = asked["rankType"] == int(PERSONAL);
	if (!isPersonal && asked["rankType"] != int(ALLIANCE))
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Rank> ranks = isPersonal ? lordRanks(world, hunt) : allianceRanks(world, hunt);
	Rank own = placeOf(ranks, isPersonal ? player.uid() : player.lord().allianceID);
	// For persons, value comes from the Deeds, since somebody below the least damage has no entry
	// in the ranks but still a total to see.
	return Value::table(
		{{isPersonal ? "rankList" : "allianceList", isPersonal ? rankEntries(world, ranks) : allianceEntries(world, ranks)},
		 {"rank", own.rank},
		 {"value", isPersonal ? deedsOf(player, hunt).total : own.value},
		 {"count", ranks.size()}});
}

Answer mythBossMemberInfo(Player &player, const Value &asked)
{
	World &world = player.world();
	const Alliance *alliance = world.alliance(asked["aid"].toWhole());
	if (!alliance)
		return Answer::refused("WRONG_PARAMETER");
	Hunt hunt = read(world);
	Value list = Value::list();
	for (int64_t uid : alliance->members)
		if (const Lord *lord = world.lord(uid)) {
			Value member = engine::toRecord(static_cast<const Dress &>(*lord));
			member.set("uid", uid);
			member.set("nickname", lord->nickname);
			member.set("damage", hunt.damage[uid]);
			list.push(member);
		}
	return Value::table({{"list", list}});
}

Value teamOfLord(const Team &team, int index, int64_t damage)
{
	return Value::table({{"teamIdx", index}, {"damage", damage}, {"heroInfos", engine::toRecord(team.heroInfos)}});
}

Answer mythBossTeamInfo(Player &player, const Value &asked)
{
	World &world = player.world();
	int64_t uid = asked["uid"].toWhole();
	const Lord *lord = world.lord(uid);
	if (!lord)
		return Answer::refused("WRONG_PARAMETER");
	Hunt hunt = read(world);
	Value teams = Value::list();
	// A player's teams are read from his parties and Deeds; a generated lord has only a total, so
	// his teams are built anew and the total is divided among them.
	if (Player *person = world.player(uid)) {
		for (const Value &team : teamRecords(*person, deedsOf(*person, hunt)).items())
			teams.push(teamOfLord(teamOf(world, uid, titanParties, team["teamIdx"].toInt()), team["teamIdx"].toInt(),
								  team["damage"].toWhole()));
	} else if (int64_t total = hunt.damage[uid]) {
		std::vector<Team> all = titanTeams(*lord, teamsOf(world, hunt.titanID, gradeOf(world, hunt.titanID, total)));
		int64_t sum = 0;
		for (const Team &team : all)
			sum += attackOf(world, team);
		// In proportion to attack: a total of 450 over attacks of 600 and 300 gives 300 and 150.
		// Rounding down can leave the sum a little short.
		for (const Team &team : all) // each has its share of what he has told
			teams.push(teamOfLord(team, int(teams.size()) + 1, sum ? total * attackOf(world, team) / sum : 0));
	}
	return Value::table({{"teamInfo", teams}});
}

Answer mythBossResetAllTeam(Player &player, const Value &)
{
	if (stageOf(player.world()) != BEGIN)
		return Answer::refused("TITAN_GONE");
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		for (Value party : kind["group"].items())
			if (kind["partyType"] == titanParties) {
				party.set("heroInfos", Value::list());
				party.set("troopInfos", Value::list());
			}
	// Only the teams' deeds go; total, bestOnce and grading stay, so neither place nor paid grades
	// are lost.
	Deeds deeds = deedsOf(player, read(player.world()));
	deeds.teams.clear();
	keep(player, deeds);
	player.push("heroPartySync", player.state("heroPartySync").clone());
	return Value::table({{"teams", Value::list()}});
}

Answer mythBossSettleSeen(Player &player, const Value &)
{
	player.state("mythBossSettle").clear();
	return {};
}

// --- for developers

// All that the player has struck since this titan came.
Answer setDamage(Player &player, const Value &args)
{
	World &world = player.world();
	Hunt hunt = read(world);
	if (!hunt.titanID || hunt.isSettled)
		return Answer::refused("EVENT_OVER");
	Deeds deeds = deedsOf(player, hunt);
	// Unlike a strike, this can also lower the total; grading stays where it was, so no grade is
	// paid twice.
	deeds.total = std::max<int64_t>(0, argument(args, 1, "damage").toWhole());
	payGrades(player, hunt, deeds);
	keep(player, deeds);
	hunt.damage[player.uid()] = deeds.total;
	keep(world, hunt);
	tellTeams(player);
	return {};
}
const Command damageCommand{"setMythBossDamage", "{damage = N}", setDamage};

const Register titans{{.name = "mythBoss",
					   .requests = {{"mythBossActivityInfo", mythBossActivityInfo},
									{"mythBossMainInfo", mythBossMainInfo},
									{"mythBossRanking", mythBossRanking},
									{"mythBossMemberInfo", mythBossMemberInfo},
									{"mythBossTeamInfo", mythBossTeamInfo},
									{"mythBossResetAllTeam", mythBossResetAllTeam},
									{"mythBossSettleSeen", mythBossSettleSeen}},
					   .load = load,
					   .stageBegan = stageBegan,
					   .lordActs = lordActs}};

} // namespace

void titanPartyChanged(Player &player)
{
	// Which deeds count depends on who stands in the party, so a change there can alter the teams'
	// damage without a strike.
	if (stageOf(player.world()) > 0)
		tellTeams(player);
}

} // namespace server
