/*
 * Keeps one Raid for each alliance in the world's "allianceBoss" state, and each player's stamina
 * time and last reward in his own state of the same name. Damage comes from players' battles
 * through endRaid and from lords through lordActs, and both end in hit, which lowers the health
 * and settles the raid when none is left. newDay settles the raids still being fought and puts the
 * next boss in place. Whoever changes a raid works on a copy from read and must hand it to keep,
 * before clients are told of it, because scheduleOf reads the world again.
 */
#include "battle/NRand.h"
#include "server/AllianceEnum.h"
#include "server/BattleEnum.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/alliance.h"
#include "server/battles.h"
#include "server/rank.h"
#include "server/recovery.h"

#include <algorithm>

// The raid boss: each day one comes to every alliance. Its members strike him in battles until he falls or the day ends; then
// everybody who has struck gets chests, by what he has done and by how hard the boss was. One who falls is followed by a harder
// one.
namespace server {

namespace {

// Limits the strikes that a raid remembers, and also the lines of the ranking in a reward and in
// allianceBossRankReq.
constexpr size_t keptRecords = 50;

struct Strike {
	int64_t uid = 0, damage = 0, time = 0;
	FIELDS(uid, damage, time)
};
// A bossID of 0 means that no boss is there, which stateOf reports as WAIT. The star is what one
// day hands on to the next; the rest starts afresh with each boss.
struct Raid { // of one alliance
	int bossID = 0, star = 1, bossStatus = AllianceBossStatusEnum::FIGHT;
	int64_t leftHp = 0;
	std::map<int64_t, int64_t> damage; // by uid
	std::vector<Strike> records;       // the newest last
	FIELDS(bossID, star, bossStatus, leftHp, damage, records)
};
using Raids = std::map<int64_t, Raid>; // by alliance

// Gives a copy of all raids, so a change to it is lost unless keep writes the whole map back.
Raids read(World &world)
{
	return engine::fromRecord<Raids>(std::as_const(world).state("allianceBoss")["raids"]);
}
void keep(World &world, const Raids &raids)
{
	world.state("allianceBoss").set("raids", engine::toRecord(raids));
}

const Value &rules(World &world)
{
	return world.table("alliance_boss_variable")[1];
}
const Value &bossRow(World &world, int bossID)
{
	return world.table("alliance_boss")[bossID];
}
const Value &monsterOf(World &world, int bossID)
{
	return world.table("monster_state")[bossRow(world, bossID)["monsterID"]];
}

// The first second of tomorrow, which is when today's boss goes: on day 10 it is 11 *
// secondsOfDay.
int64_t midnight(World &world)
{
	return (world.today() + 1) * World::secondsOfDay;
}

// --- stamina

const Item stamina{.type = ResourceTypeEnum::BOSS_STA, .id = ResourceIDEnum::BOSS_STA, .count = 1};

// recover takes the time stored last and returns the next one, which has to be stored again for
// the following call to count from.
void restore(Player &player) // what has come back since anybody looked
{
	const Value &row = rules(player.world());
	Value state = player.state("allianceBoss");
	state.set("nextStaEndTime", recover(player, stamina, row["allianceBossMaxTimes"].toWhole(),
										row["allianceBossRecover"].toWhole(), state["nextStaEndTime"].toWhole()));
}

// Sends the count as it stands. Where time may have brought some back, restore has to run first.
void tellStamina(Player &player)
{
	player.push("allianceBossStamtainSyn", Value::table({{"stamina", player.count(stamina)},
														 {"nextStaEndTime", player.state("allianceBoss")["nextStaEndTime"]}}));
}

const Recovering recovering{stamina.type, [](Player &player) {
								restore(player);
								tellStamina(player);
							}};

// --- what the clients hear

int stateOf(World &world, int64_t aid)
{
	// A missing raid and one without a boss both count as WAIT; a boss who has fallen and one who
	// has fled both count as BREAK.
	Raids raids = read(world);
	auto raid = raids.find(aid);
	return raid == raids.end() || !raid->second.bossID                ? int(AllianceBossStateEnum::WAIT)
		   : raid->second.bossStatus == AllianceBossStatusEnum::FIGHT ? int(AllianceBossStateEnum::ATTACK)
																	  : int(AllianceBossStateEnum::BREAK);
}

// Somebody without an alliance still hears of his reward, since it stays in his own state when he
// leaves.
Value scheduleOf(Player &player)
{
	bool hasReward = bool(player.state("allianceBoss")["reward"]);
	if (!player.lord().allianceID)
		return Value::table({{"haveReward", hasReward}});
	return Value::table({{"state", stateOf(player.world(), player.lord().allianceID)},
						 {"endTime", midnight(player.world())},
						 {"haveReward", hasReward}});
}

// The message is made anew for each member, because haveReward differs between them.
void tellSchedule(World &world, int64_t aid)
{
	if (const Alliance *alliance = world.alliance(aid))
		for (Player *member : peopleOf(world, *alliance))
			member->push("allianceBossScheduleSync", scheduleOf(*member));
}

// A boss of that many stars, another one each day.
int bossOf(World &world, int64_t aid, int star)
{
	// The day and the alliance's id choose among the rows with this star. With three of them, day
	// 10 and alliance 4 give 14 % 3 = 2, the third row, and the next day 15 % 3 = 0, the first. If
	// no row has the star the result is 0, no boss.
	std::vector<int> fitting;
	for (auto [id, row] : world.table("alliance_boss").entries())
		if (row["star"] == star)
			fitting.push_back(id.toInt());
	return fitting.empty() ? 0 : fitting[static_cast<size_t>(world.today() + aid) % fitting.size()];
}

void come(World &world, int64_t aid, Raid &raid)
{
	// The new Raid is built from the old star before it replaces the old one, so the star survives
	// while status, damage and records go back to their defaults.
	raid = {.bossID = bossOf(world, aid, raid.star), .star = raid.star};
	raid.leftHp = monsterOf(world, raid.bossID)["healthMax"].toWhole();
}

// An alliance's first monster comes when somebody looks.
void meetFirst(World &world, int64_t aid)
{
	// Does nothing for somebody without an alliance, or when a raid is there already, even a
	// finished one: the next boss is for newDay to bring. A first raid starts with the default
	// star of 1.
	Raids raids = read(world);
	if (!aid || raids.contains(aid))
		return;
	come(world, aid, raids[aid]);
	keep(world, raids);
}

void load(Player &player)
{
	// Stamina and boss are brought up to date first, so that the one message sent at the end shows
	// both as they are now.
	restore(player);
	meetFirst(player.world(), player.lord().allianceID);
	Value told = scheduleOf(player);
	told.set("stamina", player.count(stamina));
	told.set("nextStaEndTime", player.state("allianceBoss")["nextStaEndTime"]);
	player.push("allianceBossLoginSync", told);
}

void heard(Player &player, const Happening &deed) // who has just joined meets the alliance's boss at once
{
	if (deed.what != DeedEnum::ALLIANCE_JOINED)
		return;
	meetFirst(player.world(), player.lord().allianceID);
	player.push("allianceBossScheduleSync", scheduleOf(player));
}

// Whoever has struck is in the list, even with a damage of 0, since hit makes an entry for him in
// any case.
std::vector<Rank> ranksOf(const Raid &raid)
{
	std::vector<Rank> all;
	for (auto [uid, damage] : raid.damage)
		all.push_back({.uid = uid, .value = damage});
	return ranked(std::move(all));
}

// Takes the general rank entries and passes on the listed fields, with the value under the name
// damage.
Value rankRecords(World &world, const Raid &raid, size_t most)
{
	Value records = Value::list();
	for (const Value &entry : rankEntries(world, ranksOf(raid), most).items()) {
		Value record = Value::table({{"damage", entry["value"]}});
		for (const char *field : {"rank", "uid", "nickname", "headID", "suitID", "imageHeadID", "headFrameID"})
			record.set(field, entry[field]);
		records.push(record);
	}
	return records;
}

// --- it comes and goes

Value chestsOf(const Value &things) // each holds one kind of thing
{
	Value chests = Value::list();
	for (const Item &thing : costs(things))
		chests.push(Value::table({{"resource", Value::list({engine::toRecord(thing)})}}));
	return chests;
}

// What each who has struck gets, which waits for him until he has opened it.
void settle(World &world, int64_t aid, const Raid &raid)
{
	// The caller must have set bossStatus to DOWN or FLEE before, as it decides between the
	// rewards. The raid itself isn't saved here; that is left to the caller too.
	const Value &row = bossRow(world, raid.bossID), &star = world.table("alliance_boss_star")[raid.star];
	bool isDown = raid.bossStatus == AllianceBossStatusEnum::DOWN;
	int64_t most = monsterOf(world, raid.bossID)["healthMax"].toWhole();
	for (const Rank &rank : ranksOf(raid)) {
		Player *member = world.player(rank.uid);
		if (!member)
			continue;
		// Grade 1 is the best, and each share that he falls short of makes it one worse. The
		// shares are ten-thousandths: with shares of 5000 and 1000 and a health of 1000, a damage
		// of 300 misses the first (3000000 < 5000000) but not the second, which makes grade 2.
		int grade = 1; // by the share of his health
		for (const Value &share : rules(world)["gradeShares"].items())
			grade += rank.value * 10000 < share.toWhole() * most;
		const Value &grades = row["rewards"];
		// A grade beyond the last row of rewards gets the last row.
		const Value &own = grades.at(std::min<int64_t>(grade, static_cast<int64_t>(grades.size()))),
					&ofStar = star[isDown ? "reward" : "rewardLose"];
		Value reward = Value::table({{"bossID", raid.bossID},
									 {"bossStatus", raid.bossStatus},
									 {"leftHp", raid.leftHp},
									 {"resultRank", grade},
									 {"totalDamage", rank.value},
									 {"topInfo", rankRecords(world, raid, keptRecords)},
									 {"bossReward", chestsOf(own)},
									 {"starReward", chestsOf(ofStar)}});
		std::vector<Item> all = costs(own), more = costs(ofStar);
		all.insert(all.end(), more.begin(), more.end());
		if (isDown && row["rareReward"]) {
			std::vector<Item> rare = costs(row["rareReward"]);
			reward.set("spReward", engine::toRecord(rare));
			all.insert(all.end(), rare.begin(), rare.end());
		}
		// The things are his from here on, and the record below just shows them. A later raid may
		// therefore replace a record he hasn't opened without his losing anything.
		member->give(all);
		member->state("allianceBoss").set("reward", reward);
		if (member->lord().allianceID != aid) // he has left them since, and hears nothing of what they are told
			member->push("allianceBossScheduleSync", scheduleOf(*member));
	}
}

void newDay(World &world)
{
	// The new map is filled from the alliances that the world has now, so raids of others drop
	// out.
	Raids raids = read(world), next;
	for (const Alliance *alliance : world.alliances()) {
		Raid raid = raids.contains(alliance->aid) ? raids[alliance->aid] : Raid();
		constexpr int hardest = 5;
		// A boss who got away makes the next one easier by a star, a beaten one harder, within 1
		// to 5: from star 3 it goes to 2 or to 4. Without a boss the star stays as it was.
		if (raid.bossID && raid.bossStatus == AllianceBossStatusEnum::FIGHT) {
			raid.bossStatus = AllianceBossStatusEnum::FLEE;
			settle(world, alliance->aid, raid);
			raid.star = std::max(1, raid.star - 1);
		} else if (raid.bossID) {
			raid.star = std::min(hardest, raid.star + 1);
		}
		come(world, alliance->aid, raid);
		next[alliance->aid] = raid;
	}
	// Saved before anybody is told, since tellSchedule reads the state from the world.
	keep(world, next);
	for (auto &[aid, raid] : next)
		tellSchedule(world, aid);
}

// How much of it counts: he has no more than that.
int64_t hit(World &world, int64_t uid, int64_t damage)
{
	// The callers check first that the boss is being fought. On a raid with no health left, even a
	// blow of 0 would count as his fall and settle it once more.
	int64_t aid = world.lord(uid)->allianceID;
	Raids raids = read(world);
	Raid &raid = raids[aid];
	// With 300 health left, a blow of 500 counts as 300, so all damages together never exceed his
	// full health.
	damage = std::clamp<int64_t>(damage, 0, raid.leftHp);
	raid.leftHp -= damage;
	raid.damage[uid] += damage;
	raid.records.push_back({.uid = uid, .damage = damage, .time = world.now()});
	if (raid.records.size() > keptRecords)
		raid.records.erase(raid.records.begin());
	bool isDown = raid.leftHp == 0;
	if (isDown) {
		raid.bossStatus = AllianceBossStatusEnum::DOWN;
		settle(world, aid, raid);
	}
	keep(world, raids);
	if (isDown)
		tellSchedule(world, aid);
	return damage;
}

void lordActs(World &world, Lord &lord, battle::NRand &random)
{
	// The chance is asked last, so no random number is drawn for a lord who has nothing to strike.
	constexpr int striking = 6000;
	if (!lord.allianceID || stateOf(world, lord.allianceID) != AllianceBossStateEnum::ATTACK || !random.chance(striking))
		return;
	// Whole numbers, worked from left to right: a combat of 1000 with lordDamage 150 gives 1500,
	// and a draw of 80 leaves 1200.
	hit(world, lord.uid, lord.combat() * rules(world)["lordDamage"].toWhole() / 100 * random.RandomInt(50, 100) / 100);
}

// --- battles

std::string mayRaid(Player &player, const Value &asked)
{
	// An empty answer means yes. The boss's id is compared too, so a battle begun against one boss
	// doesn't count against a different one who has come since. It serves before a battle and,
	// with the battle's own record, after it.
	Raids raids = read(player.world());
	auto raid = raids.find(player.lord().allianceID);
	bool isOn = raid != raids.end() && raid->second.bossID == asked["bossID"].toInt() &&
				stateOf(player.world(), raid->first) == AllianceBossStateEnum::ATTACK;
	return isOn ? "" : "ALLIANCE_BOSS_GONE";
}

Answer beginRaid(Player &player, const Value &)
{
	restore(player);
	// The strength is taken at the start, and giveBackIfGone returns it if the boss is no longer
	// there at the end.
	if (!player.pay({stamina}))
		return Answer::refused("NOT_ENOUGH");
	restore(player); // it may have been full: now it comes back
	tellStamina(player);
	Raid raid = read(player.world())[player.lord().allianceID];
	return Value::table(
		{{"sectionID", bossRow(player.world(), raid.bossID)["sectionID"]}, {"leftHp", Value::list({raid.leftHp})}});
}

// Who comes too late, because others have struck him down or the day is over, has his strength back.
void giveBackIfGone(Player &player, const Value &battle)
{
	// Also runs when a player gives up: while the boss is still being fought he gets nothing back.
	if (mayRaid(player, battle).empty())
		return;
	player.give({stamina});
	tellStamina(player);
}

Value endRaid(Player &player, const Value &battle, const Value &btResult)
{
	World &world = player.world();
	player.happened({.what = DeedEnum::ALLIANCE_BOSS_FOUGHT, .which = battle["bossID"].toWhole()});
	// Asked before hit, as is the giving back: his own blow may fell the boss, and afterwards it
	// would look as if he had come too late.
	bool isOn = mayRaid(player, battle).empty();
	giveBackIfGone(player, battle);
	int64_t damage = isOn ? hit(world, player.uid(), btResult["totalDamage"].toWhole()) : 0;
	// Read again because hit has saved its own copy. If the boss was gone, these are the numbers
	// of the raid as it is now, and goneBossID names the one he fought. A rank of 0 means that he
	// hasn't struck in it.
	Raid raid = read(world)[player.lord().allianceID];
	int rank = 0;
	for (const Rank &one : ranksOf(raid))
		if (one.uid == player.uid())
			rank = one.rank;
	return Value::table({{"allianceBossInfo", Value::table({{"currDamage", damage},
															{"totalDamage", raid.damage[player.uid()]},
															{"damageRank", rank},
															{"leftHp", raid.leftHp},
															{"goneBossID", isOn ? Value() : battle["bossID"]}})}});
}

const HostedBattles raids{{.battleType = BattleTypeEnum::ALLIANCE_BOSS,
						   .mayBegin = mayRaid,
						   .begin = beginRaid,
						   .end = endRaid,
						   .giveUp = giveBackIfGone}};

// --- requests

Answer allianceBossInfoReq(Player &player, const Value &asked)
{
	constexpr size_t best = 5;
	World &world = player.world();
	Raids all = read(world);
	if (!all.contains(player.lord().allianceID))
		return Value::table();
	const Raid &raid = all[player.lord().allianceID];
	Value answer = Value::table({{"bossID", raid.bossID}, {"bossStatus", raid.bossStatus}, {"leftHp", raid.leftHp}});
	// Ranking and strikes are added just when asked for; the strikes go out with the oldest first.
	if (asked["topReq"].toBool())
		answer.set("topInfo", rankRecords(world, raid, best));
	if (asked["recordReq"].toBool()) {
		Value records = Value::list();
		for (const Strike &strike : raid.records) {
			Value record = engine::toRecord(strike);
			const Lord *lord = world.lord(strike.uid);
			record.set("nickname", lord ? lord->nickname : "");
			records.push(record);
		}
		answer.set("recordInfo", records);
	}
	return answer;
}

Answer allianceBossRankReq(Player &player, const Value &)
{
	return Value::table({{"rankInfo", rankRecords(player.world(), read(player.world())[player.lord().allianceID], keptRecords)}});
}

Answer allianceBossRewardReq(Player &player, const Value &) // it has been given: this is what the chests show
{
	const Value &reward = std::as_const(player).state("allianceBoss")["reward"];
	return reward ? reward : Value::table();
}

Answer allianceBossRewardSeen(Player &player, const Value &)
{
	// With the record gone, scheduleOf stops announcing a reward.
	player.state("allianceBoss").set("reward", {});
	return {};
}

const Register boss{{.name = "allianceBoss",
					 .requests = {{"allianceBossInfoReq", allianceBossInfoReq},
								  {"allianceBossRankReq", allianceBossRankReq},
								  {"allianceBossRewardReq", allianceBossRewardReq},
								  {"allianceBossRewardSeen", allianceBossRewardSeen}},
					 .load = load,
					 .heard = heard,
					 .newDay = newDay,
					 .dissolved =
						 [](World &world, int64_t aid) {
							 // extract takes the raid out of the map, so it is gone after keep,
							 // whether or not it still had to be settled.
							 Raids all = read(world);
							 if (auto left = all.extract(aid);
								 left && left.mapped().bossStatus == AllianceBossStatusEnum::FIGHT) { // else it has been paid
								 left.mapped().bossStatus = AllianceBossStatusEnum::FLEE;
								 settle(world, aid, left.mapped());
							 }
							 keep(world, all);
						 },
					 .lordActs = lordActs}};

} // namespace

} // namespace server
