/*
 * Keeps one Duel in the world's state, with a Side for each alliance that has taken part, and in
 * each player's state an Own of what he has taken. Blows of players and lords meet in strike,
 * which adds them to the side and the member. How much the rival has left isn't stored: powerAfter
 * works it out from the side's damage whenever it is needed. The event's stages lead the way:
 * begin clears the sides for a new rival, blows and inspiration belong to the open stage, and
 * settle pays by rank. Changes are made on copies from read or ownOf and count once keep has
 * written them.
 */
#include "server/allianceDuel.h"

#include "battle/NRand.h"
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/alliance.h"
#include "server/leftRewards.h"
#include "server/rank.h"

#include <algorithm>

// The alliance duel: for some days all alliances fight the same rival, each its own. What their members strike together makes the
// ranks, and everybody gets what his alliance has earned.
namespace server {

namespace {

using battle::DuelPower;
// Starts at 1, so that the 0 which stageOf gives without an event matches no stage.
enum Stage { prepare = 1, open, calculating, calculated, finish };

// newDay clears todayDamage and freeInspireTimes; the other counts run through the whole duel.
// inspireValue is what this member has added to his side's.
struct Member {
	int64_t uid = 0, todayDamage = 0, totalDamage = 0, inspireValue = 0;
	int inspireTimes = 0, payInspireTimes = 0, freeInspireTimes = 0; // the last one today
	FIELDS(uid, todayDamage, totalDamage, inspireValue, inspireTimes, payInspireTimes, freeInspireTimes)
};
// inspireValue makes the blows of the whole alliance harder, not just those of the members who
// raised it.
struct Side {                                              // an alliance in the duel
	int64_t damage = 0, inspireValue = 0, activeValue = 0; // activeValue: blows today
	int freeInspireTimes = 0;                              // today
	std::vector<Member> members;
	FIELDS(damage, inspireValue, activeValue, freeInspireTimes, members)

	Member &member(int64_t uid)
	{
		// Adds the member if he isn't there yet. That may move the others in the vector, so a
		// reference from an earlier call mustn't be used after a call for somebody new.
		for (Member &one : members)
			if (one.uid == uid)
				return one;
		return members.emplace_back(Member{.uid = uid});
	}
};
// An activityID of 0 means that no duel has ever begun, which stageBegan relies on. lastRanks
// holds finished records, so the last ranking can still be shown after the sides have been
// cleared.
struct Duel {
	int activityID = 0, duelID = 0;
	std::map<int64_t, Side> sides; // by alliance
	Value lastRanks = Value::list();
	int lastActivityID = 0;
	FIELDS(activityID, duelID, sides, lastRanks, lastActivityID)
};

Duel read(World &world)
{
	return engine::fromRecord<Duel>(std::as_const(world).state("allianceDuel"));
}
void keep(World &world, const Duel &duel)
{
	engine::writeRecord(world.state("allianceDuel"), duel);
}

// begin resets it for each duel, and playerNewDay resets the daily mark.
struct Own {                                // what a player has taken of it
	std::vector<int64_t> rewardHaveGetList; // segments
	bool isActiveReward = false;            // today
	FIELDS(rewardHaveGetList, isActiveReward)
};
Own ownOf(Player &player)
{
	return engine::fromRecord<Own>(std::as_const(player).state("allianceDuel"));
}
void keep(Player &player, const Own &own)
{
	engine::writeRecord(player.state("allianceDuel"), own);
}

const Value &rules(World &world)
{
	return world.table("alliance_duel_config")[1];
}
const Value &rowOf(World &world, int duelID)
{
	return world.table("alliance_duel_rival")[duelID];
}
// The health of each segment. It comes from duel_rival, while rowOf reads the row with the same id
// in alliance_duel_rival.
std::vector<int64_t> segmentsOf(World &world, int duelID)
{
	return engine::fromRecord<std::vector<int64_t>>(world.table("duel_rival")[duelID]["duelPower"]);
}

int stageOf(World &world)
{
	const Activity *event = world.calendar().activityOf(ActivityTypeEnum::ALLIANCE_DUEL);
	return event ? event->stageCurrent : 0;
}

// Starts with an untouched rival and strikes him once with all the damage so far. Without damage
// there is no blow, and he stays fresh.
DuelPower powerAfter(World &world, int duelID, int64_t damage)
{
	auto segments = segmentsOf(world, duelID);
	DuelPower power = DuelPower::fresh(segments);
	if (damage > 0)
		power.hit(segments, world.table("duel_rival")[duelID]["isEndless"].toInt() == 1, damage);
	return power;
}

// Here uid holds an alliance's id. Sides whose alliance no longer exists are left out, and settle
// depends on that when it looks up each ranked alliance without a check.
std::vector<Rank> ranksOf(World &world, const Duel &duel)
{
	std::vector<Rank> all;
	for (auto &[aid, side] : duel.sides)
		if (world.alliance(aid))
			all.push_back({.uid = aid, .value = side.damage});
	return ranked(std::move(all));
}

// Gives 0 for an alliance that isn't ranked.
int rankOf(const std::vector<Rank> &ranks, int64_t aid)
{
	auto found = std::find_if(ranks.begin(), ranks.end(), [&](auto &one) { return one.uid == aid; });
	return found == ranks.end() ? 0 : found->rank;
}

Value rankRecords(World &world, const Duel &duel)
{
	constexpr size_t most = 50;
	Value records = allianceEntries(world, ranksOf(world, duel), most);
	for (const Value &record : records.items())
		Value(record).set("inspireValue", duel.sides.at(record["aid"].toWhole()).inspireValue);
	return records;
}

Value infoOf(Player &player) // how the duel of his alliance stands
{
	World &world = player.world();
	Duel duel = read(world);
	int64_t aid = player.lord().allianceID;
	// Side and member are copies. Somebody whose alliance hasn't struck yet sees zeros, and
	// looking at the duel adds neither a side nor a member to it.
	Side side = duel.sides.contains(aid) ? duel.sides[aid] : Side();
	Member own = side.member(player.uid());
	DuelPower power = powerAfter(world, duel.duelID, side.damage);
	Own taken = ownOf(player);
	return Value::table({{"activityID", duel.activityID},
						 {"duelID", duel.duelID},
						 {"powerIdx", power.powerIdx},
						 {"leftPower", power.leftPower},
						 {"inspireValue", side.inspireValue},
						 {"selfDamage", own.totalDamage},
						 {"allianceDamage", side.damage},
						 {"allianceRank", rankOf(ranksOf(world, duel), aid)},
						 {"activeValue", side.activeValue},
						 {"isActiveReward", taken.isActiveReward},
						 {"payInspireTimes", own.payInspireTimes},
						 {"freeInspireTimes", own.freeInspireTimes},
						 {"alliaceFreeInspireTimes", side.freeInspireTimes},
						 {"rewardHaveGetList", engine::toRecord(taken.rewardHaveGetList)}});
}

void tell(Player &player)
{
	player.push("allianceDuelSync", Value::table({{"info", infoOf(player)}}));
}

// The one in except is left out because he learns of the change another way, from the answer to
// his request or a message of his own.
void tellSide(World &world, int64_t aid, int64_t except = 0)
{
	if (const Alliance *alliance = world.alliance(aid))
		for (Player *member : peopleOf(world, *alliance))
			if (member->isOnline() && member->uid() != except)
				tell(*member), tellDuels(*member);
}

int64_t bonusOf(const Duel &duel, int64_t aid) // by what inspired members strike harder, in ten-thousandths
{
	auto side = duel.sides.find(aid);
	return side == duel.sides.end() ? 0 : side->second.inspireValue;
}

// The lord must be in an alliance, and the damage is taken as final: a bonus has to be in it
// already. Each blow adds one to activeValue, however weak it is. Saving is left to the caller.
void strike(Duel &duel, const Lord &lord, int64_t damage)
{
	Side &side = duel.sides[lord.allianceID];
	Member &member = side.member(lord.uid);
	side.damage += damage;
	side.activeValue++;
	member.todayDamage += damage;
	member.totalDamage += damage;
}

// --- requests

Answer allianceDuelInfo(Player &player, const Value &)
{
	return Value::table({{"info", infoOf(player)}});
}

Answer allianceDuelRanking(Player &player, const Value &asked)
{
	World &world = player.world();
	Duel duel = read(world);
	int64_t aid = player.lord().allianceID;
	if (!asked["isLast"].toBool())
		return Value::table({{"activityID", duel.activityID}, {"list", rankRecords(world, duel)}});
	Value answer = Value::table({{"activityID", duel.lastActivityID}, {"list", duel.lastRanks}});
	// The last ranking carries the player's own place as well, if his present alliance is in it.
	// Without the check of aid, somebody in no alliance would be compared by 0.
	for (const Value &one : duel.lastRanks.items())
		if (one["aid"] == aid && aid) {
			answer.set("selfRank", one["rank"]);
			answer.set("selfScore", one["value"]);
		}
	return answer;
}

Answer allianceDuelMembers(Player &player, const Value &)
{
	World &world = player.world();
	Value list = Value::list();
	Duel duel = read(world);
	if (auto side = duel.sides.find(player.lord().allianceID); side != duel.sides.end())
		for (const Member &member : side->second.members) {
			Value record = Value::table({{"uid", member.uid},
										 {"todayDamage", member.todayDamage},
										 {"totalDamage", member.totalDamage},
										 {"inspireTimes", member.inspireTimes},
										 {"inspireValue", member.inspireValue}});
			if (const Lord *lord = world.lord(member.uid)) {
				// Seen as a Dress, the lord gives just those fields to the record and not all that
				// he has.
				Value dress = engine::toRecord(static_cast<const Dress &>(*lord));
				for (auto [field, value] : dress.entries())
					record.set(field, value);
				record.set("nickname", lord->nickname);
			}
			list.push(record);
		}
	return Value::table({{"list", list}});
}

Answer allianceDuelInspire(Player &player, const Value &asked)
{
	World &world = player.world();
	int64_t aid = player.lord().allianceID;
	bool isFree = asked["isFree"].toBool();
	if (!world.alliance(aid) || stageOf(world) != open)
		return Answer::refused("ALLIANCE_DUEL_CLOSED");
	Duel duel = read(world);
	Side &side = duel.sides[aid];
	Member &own = side.member(player.uid());
	// The client sends how many paid inspirations it knows of. If it says 1 and 2 are recorded,
	// the earlier request has gone through, so it gets the present state and nothing is paid
	// twice.
	if (!isFree && asked["payInspireTimes"] && asked["payInspireTimes"].toInt() < own.payInspireTimes) // paid already
		return allianceDuelInfo(player, {});
	const Value &steps = world.table("alliance_duel_inspire");
	// The price and effect of the next paid step: the first is step 1, and whoever has gone beyond
	// the table stays at its last row. With 10 rows and 12 paid, min(13, 10) gives row 10.
	const Value &step = steps.at(std::min<int64_t>(own.payInspireTimes + 1, static_cast<int64_t>(steps.size())));
	// Free ones are limited for the member and for the alliance together, paid ones for the member
	// alone.
	bool isOver = isFree ? own.freeInspireTimes >= rules(world)["freeInspirePersonalMax"].toInt() ||
							   side.freeInspireTimes >= rules(world)["freeInspireAllianceMax"].toInt()
						 : own.payInspireTimes >= rules(world)["payInspirePersonalMax"].toInt();
	if (isOver)
		return Answer::refused("ALLIANCE_DUEL_INSPIRED");
	// Paying comes after all other refusals, so nobody loses the price without being inspired.
	if (!isFree && !player.pay(costs(step["inspireCost"])))
		return Answer::refused("NOT_ENOUGH");
	int64_t effect = isFree ? rules(world)["freeInspireEffect"].toWhole() : step["inspireEffect"].toWhole();
	own.inspireTimes++;
	own.inspireValue += effect;
	(isFree ? own.freeInspireTimes : own.payInspireTimes)++;
	side.freeInspireTimes += isFree;
	side.inspireValue += effect;
	// own and side refer into this duel, so their changes are saved with it. It has to happen
	// before the others are told, because infoOf reads the world again.
	keep(world, duel);
	tellSide(world, aid, player.uid());
	return allianceDuelInfo(player, {});
}

// The chest of the day, when its members have struck often enough.
std::vector<Item> takeDailyChest(Player &player)
{
	// Marks the chest as taken and saves that before returning it, so the caller must give the
	// things or keep them for later. The result is empty if it was taken today, the alliance has
	// no side, or its blows are too few.
	Duel duel = read(player.world());
	Own own = ownOf(player);
	const Value &row = rowOf(player.world(), duel.duelID);
	auto side = duel.sides.find(player.lord().allianceID);
	if (own.isActiveReward || side == duel.sides.end() || side->second.activeValue < row["allianceActiveRequire"].toWhole())
		return {};
	own.isActiveReward = true;
	keep(player, own);
	return costs(row["allianceActiveRewardShow"]);
}

Answer allianceDuelActiveReward(Player &player, const Value &)
{
	std::vector<Item> reward = takeDailyChest(player);
	if (reward.empty())
		return Answer::refused("TASK_NOT_READY");
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}, {"info", infoOf(player)}});
}

// What emptied segments hold, for each member once.
std::vector<Item> takeChests(Player &player)
{
	World &world = player.world();
	Duel duel = read(world);
	Own own = ownOf(player);
	auto side = duel.sides.find(player.lord().allianceID);
	if (side == duel.sides.end())
		return {};
	// Like the daily chest, these are marked as taken at once, and the caller has to hand them
	// over.
	DuelPower power = powerAfter(world, duel.duelID, side->second.damage);
	std::vector<Item> chests = costs(world.table("duel_rival")[duel.duelID]["duelRewardManual"]), reward;
	// Segments count from 1, and powerIdx is the one being fought, so those before it are empty.
	// At powerIdx 3 this gives segments 1 and 2; once the rival is beaten the added 1 brings in
	// segment 3.
	for (int64_t segment = 1; segment < power.powerIdx + power.isBeaten() && !chests.empty(); segment++)
		if (std::find(own.rewardHaveGetList.begin(), own.rewardHaveGetList.end(), segment) == own.rewardHaveGetList.end()) {
			own.rewardHaveGetList.push_back(segment);
			// Segments beyond the list of chests get its last chest: with 2 chests, segment 5
			// takes the second. The loop's check for an empty list keeps the index from going
			// below 0.
			reward.push_back(chests[std::min(static_cast<size_t>(segment), chests.size()) - 1]);
		}
	keep(player, own);
	return reward;
}

Answer duelReward(Player &player, const Value &)
{
	std::vector<Item> reward = takeChests(player);
	if (reward.empty())
		return Answer::refused("TASK_NOT_READY");
	player.give(reward);
	tell(player);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

Answer allianceDuelRewardSeen(Player &player, const Value &)
{
	// Clears the sum of rewards not yet seen, to which settle would otherwise add the next one.
	player.state("allianceDuelReward").clear();
	return {};
}

// --- the event

void begin(World &world, const Activity &event)
{
	// Chests that nobody fetched are saved for their owners first, while the old duel's damage and
	// rival can still be read.
	for (auto &player : world.people())
		keepForLater(*player, takeChests(*player));
	Duel duel = read(world);
	const Value &rivals = world.table("alliance_duel_rival");
	if (rivals.empty())
		return;
	duel.activityID = event.id;
	duel.duelID = (*rivals.entries().begin()).key.toInt();
	// The rivals take turns by the event's round. With three rivals, round 5 gives (5 - 1) % 3 =
	// 1, the second; a round below 1 counts as the first. After the match turn goes below 0, so no
	// later row matches.
	int turn = (std::max(event.round, 1) - 1) % static_cast<int>(rivals.size());
	for (auto [id, row] : rivals.entries())
		if (turn-- == 0)
			duel.duelID = id.toInt();
	duel.sides.clear();
	keep(world, duel);
	// What was taken belongs to the old duel. Cleared before the chests were collected above,
	// these marks would let old segments be taken again.
	for (auto &player : world.people())
		keep(*player, Own());
}

// Each member gets what his alliance has earned, and is told of it when he comes.
void settle(World &world)
{
	Duel duel = read(world);
	// The ranking is stored as it stands now, because the next begin empties the sides.
	duel.lastRanks = rankRecords(world, duel);
	duel.lastActivityID = duel.activityID;
	keep(world, duel);
	for (const Rank &rank : ranksOf(world, duel)) {
		std::vector<Item> reward;
		// No break, so the last range that fits wins. With lows of 1, 2 and 4, rank 3 passes the
		// first two and gets the reward of the second; a rank that fits none gets nothing.
		for (const Value &range : rowOf(world, duel.duelID)["rankReward"].items()) // the better ones first
			if (rank.rank >= range["low"].toInt())
				reward = costs(range["rankReward"]);
		for (Player *member : peopleOf(world, *world.alliance(rank.uid))) {
			member->give(reward);
			// Rewards he hasn't looked at yet are added to the message alone. What he is given
			// above is this duel's reward, as the older ones were given in their time.
			auto untold = engine::fromRecord<std::vector<Item>>(member->state("allianceDuelReward")["reward"]); // of other weeks
			addTo(untold, reward);
			Value told = Value::table({{"activityID", duel.activityID},
									   {"allianceDuelID", duel.duelID},
									   {"rank", rank.rank},
									   {"allianceDamage", rank.value},
									   {"reward", engine::toRecord(untold)}});
			Value state = member->state("allianceDuelReward");
			for (auto [field, value] : told.entries())
				state.set(field, value);
			member->push("allianceDuelReward", told);
		}
	}
}

void stageBegan(World &world, Activity &event)
{
	if (event.activityType != ActivityTypeEnum::ALLIANCE_DUEL)
		return;
	// A duel normally begins with the prepare stage. If none has ever begun, it begins at whatever
	// stage comes first, so that the later ones have a rival to work with. This stands before
	// settle, which needs one too.
	if (event.stageCurrent == prepare || !read(world).activityID)
		begin(world, event);
	if (event.stageCurrent == calculated)
		settle(world);
	for (auto &player : world.people())
		if (player->isOnline())
			tell(*player), tellDuels(*player);
}

void heard(Player &player, const Happening &deed) // who has just joined takes part
{
	if (deed.what == DeedEnum::ALLIANCE_JOINED)
		tell(player), tellDuels(player);
}

void newDay(World &world)
{
	// Daily chests that were earned but not fetched are kept for their owners before the blows
	// that earned them are set to 0 below.
	for (auto &player : world.people())
		keepForLater(*player, takeDailyChest(*player));
	Duel duel = read(world);
	for (auto &[aid, side] : duel.sides) {
		// Just the counts of the day go. Damage, inspireValue and the paid inspirations last until
		// the duel is over.
		side.activeValue = side.freeInspireTimes = 0;
		for (Member &member : side.members)
			member.todayDamage = member.freeInspireTimes = 0;
	}
	keep(world, duel);
}
void playerNewDay(Player &player)
{
	Own own = ownOf(player);
	own.isActiveReward = false;
	keep(player, own);
	tell(player);
}

void lordActs(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int striking = 7000, inspiring = 1500;
	if (stageOf(world) != open || !lord.allianceID || !random.chance(striking))
		return;
	// A lord's blow is drawn from his combat, and the side's bonus is added here: with a bonus of
	// 500, a damage of 1000 becomes 1000 * 10500 / 10000 = 1050.
	Duel duel = read(world);
	int64_t damage = lord.combat() * random.RandomInt(40, 100) / 100;
	strike(duel, lord, damage * (10000 + bonusOf(duel, lord.allianceID)) / 10000);
	if (random.chance(inspiring)) {
		// Comes after the blow, so it helps from the next one on. The free counts aren't touched,
		// so a lord uses up none of the alliance's free inspirations.
		int64_t effect = rules(world)["freeInspireEffect"].toWhole();
		Side &side = duel.sides[lord.allianceID];
		side.inspireValue += effect;
		side.member(lord.uid).inspireValue += effect;
		side.member(lord.uid).inspireTimes++;
	}
	keep(world, duel);
	tellSide(world, lord.allianceID);
}

const Register allianceDuel{{.name = "allianceDuel",
							 .requests = {{"allianceDuelInfo", allianceDuelInfo},
										  {"allianceDuelRanking", allianceDuelRanking},
										  {"allianceDuelMembers", allianceDuelMembers},
										  {"allianceDuelInspire", allianceDuelInspire},
										  {"allianceDuelActiveReward", allianceDuelActiveReward},
										  {"allianceDuelRewardSeen", allianceDuelRewardSeen},
										  {"duelReward", duelReward}},
							 .load = tell,
							 .heard = heard,
							 .newDay = newDay,
							 .playerNewDay = playerNewDay,
							 .stageBegan = stageBegan,
							 .dissolved =
								 [](World &world, int64_t aid) {
									 // The side goes with its alliance, while lastRanks still
									 // shows it as it was.
									 Duel duel = read(world);
									 duel.sides.erase(aid);
									 keep(world, duel);
								 },
							 .lordActs = lordActs}};

} // namespace

bool isAllianceRival(World &world, int duelID)
{
	return world.table("duel_rival")[duelID]["duelType"] == DuelEnum::ALLIANCE;
}

battle::DuelPower allianceRivalPower(Player &player, int duelID)
{
	// Outside the open stage, for another rival or without an alliance, leftPower becomes 0 though
	// the segment stays as worked out, so there is nothing left to strike.
	World &world = player.world();
	Duel duel = read(world);
	int64_t aid = player.lord().allianceID;
	DuelPower power = powerAfter(world, duelID, duel.sides.contains(aid) ? duel.sides[aid].damage : 0);
	if (duel.duelID != duelID || !aid || stageOf(world) != open)
		power.leftPower = 0;
	return power;
}

int64_t allianceDuelBonus(Player &player, int duelID)
{
	// The bonus belongs to the present rival; for any other duel it is 0.
	Duel duel = read(player.world());
	return duel.duelID == duelID ? bonusOf(duel, player.lord().allianceID) : 0;
}

void keepDuelChests(Player &player)
{
	// Both look up the side by the player's present alliance, so this has to run while he is still
	// a member of the one that earned the chests.
	std::vector<Item> chests = takeDailyChest(player);
	addTo(chests, takeChests(player));
	keepForLater(player, chests);
}

void hitAllianceRival(Player &player, int, int64_t damage)
{
	// The damage is added as it comes, without the bonus, and to the present duel, as the id isn't
	// looked at. It is saved before the player and then the others are told, since both messages
	// read it from the world.
	Duel duel = read(player.world());
	strike(duel, player.lord(), damage);
	keep(player.world(), duel);
	tell(player);
	tellSide(player.world(), player.lord().allianceID, player.uid());
}

// Checks alliance, rival and stage itself, because hitAllianceRival takes them for granted.
static const Command strikeCommand{"cheatDuel", "{damage = N}", [](Player &player, const Value &args) {
									   Duel duel = read(player.world());
									   if (!player.lord().allianceID || !duel.duelID || stageOf(player.world()) != open)
										   return Answer::refused("EVENT_OVER");
									   hitAllianceRival(player, duel.duelID, argument(args, 1, "damage").toWhole(1000));
									   return Answer();
								   }};

} // namespace server
