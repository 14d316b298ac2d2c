/*
 * Answers the duel requests and pushes "duelSync" with the duels, the heroes' strengths, the
 * partners' bonuses and the rival of the day. A request works on a copy: open() builds it from the
 * stored record, the alliance's count or the rival's table row, isOpen() decides whether it may be
 * fought, strike() changes it, and keep() stores it and tells the client. The state "duel" holds
 * the begun duels with dailyDuelID and lastDuelID, which newDay() hands on from one day to the
 * next.
 */
#include "battle/DuelPower.h"
#include "server/Feature.h"
#include "server/allianceDuel.h"
#include "server/campaign.h"

#include <algorithm>

// Duels: the player's heroes strike a rival one after another, each once a day, until his last segment is empty.
namespace server {

namespace {

using battle::DuelPower;

const Value &rules(World &world)
{
	return world.table("duel_variable")[1];
}
const Value &rivalRow(World &world, int duelID)
{
	return world.table("duel_rival")[duelID];
}
std::vector<int64_t> segmentsOf(const Value &row)
{
	return engine::fromRecord<std::vector<int64_t>>(row["duelPower"]);
}

struct Fighter {
	// canFightState is 1 while the hero may strike and 0 once he has struck; reviveCount picks the
	// price of his next revival.
	int heroID = 0, canFightState = 1, reviveCount = 0;
	FIELDS(heroID, canFightState, reviveCount)
};

// One rival as he stands for one player; the protocol's Duel.
struct Duel {
	int duelID = 0;
	// powerIdx counts the segments from 1, as strike() takes chest powerIdx - 1 for it. A
	// leftPower of 0 or less means that the duel is won.
	int64_t powerIdx = 0, leftPower = 0;
	std::vector<Fighter> heros;
	FIELDS(duelID, powerIdx, leftPower, heros)

	Fighter &fighter(int heroID)
	{
		// A hero without an entry is rested and gets one with the defaults. The reference holds
		// only until another entry is added, since the vector may then move.
		for (Fighter &one : heros)
			if (one.heroID == heroID)
				return one;
		return heros.emplace_back(Fighter{heroID});
	}
};

// What a partner adds to the duel power of her element's heroes, in ten-thousandths.
int64_t partnerBonus(Player &player, int64_t partnerID, bool &isUnlock)
{
	// A partner whom the player doesn't have counts as level 1, so that tell() can show what she
	// would add; isUnlock tells the caller whether she counts.
	int level = 1;
	isUnlock = false;
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["partnerID"] == partnerID && partner["isGet"].toBool())
			isUnlock = true, level = std::max(partner["intimateLv"].toInt(), 1);
	const Value &row = player.world().table("partner")[partnerID];
	// Rarity 3 at 100 each and level 5 at 20 each make 300 + 100 = 400, or 4 percent.
	return row["rarity"].toWhole() * rules(player.world())["partnerRarity"].toWhole() +
		   level * rules(player.world())["partnerLevel"].toWhole();
}

int64_t strengthOf(Player &player, const Hero &hero)
{
	int faction = player.world().table("hero_template")[hero.heroID]["faction"].toInt();
	int64_t bonus = 0;
	for (auto [partnerID, row] : player.world().table("partner").entries()) {
		bool isUnlock = false;
		int64_t more = row["faction"] == faction ? partnerBonus(player, partnerID.toWhole(), isUnlock) : 0;
		bonus += isUnlock ? more : 0;
	}
	// Combat 2000 with bonuses of 400 and 100 gives 2000 * 10500 / 10000 = 2100. The division
	// comes last, or the bonus would be rounded away.
	return hero.combat() * (10000 + bonus) / 10000;
}

std::vector<Duel> duelsOf(Player &player)
{
	// These are copies: a change lasts only once keep() or newDay() has stored the list.
	return engine::fromRecord<std::vector<Duel>>(std::as_const(player).state("duel")["duels"]);
}

Duel shared(Player &player, Duel duel) // the rival of his alliance, as its members have left him
{
	DuelPower power = allianceRivalPower(player, duel.duelID);
	// Only the power is the alliance's; heros stays the player's own, so each member's heroes rest
	// for themselves.
	duel.powerIdx = power.powerIdx;
	duel.leftPower = power.leftPower;
	return duel;
}

Duel open(Player &player, int duelID)
{
	for (Duel duel : duelsOf(player))
		if (duel.duelID == duelID)
			return isAllianceRival(player.world(), duelID) ? shared(player, duel) : duel;
	if (isAllianceRival(player.world(), duelID))
		return shared(player, {.duelID = duelID});
	auto fresh = DuelPower::fresh(segmentsOf(rivalRow(player.world(), duelID)));
	return {.duelID = duelID, .powerIdx = fresh.powerIdx, .leftPower = fresh.leftPower};
}

// The rival of the day: one whom the player's heroes can just beat together, and not the one of yesterday.
int dailyDuel(Player &player)
{
	const Value yesterday = player.state("duel")["lastDuelID"];
	int64_t strength = 0;
	for (const Hero &hero : player.lord().heroInfos)
		strength += strengthOf(player, hero);
	int chosen = 0;
	for (auto [id, row] : player.world().table("duel_rival").entries()) {
		int64_t sum = 0;
		for (int64_t segment : segmentsOf(row))
			sum += segment;
		// The first candidate is taken whatever his power, so that a weak player has a rival too;
		// a later one replaces him only if his segments together don't exceed the strength. The
		// last who fits in table order stays: for strength 500 and sums of 300, 450 and 900 it is
		// the one with 450. Without a candidate it is 0.
		if (row["isDaily"].toInt() && yesterday != id && (!chosen || sum <= strength))
			chosen = id.toInt();
	}
	return chosen;
}

void tell(Player &player)
{
	Value strengths = Value::list(), partners = Value::list(), own = player.state("duel");
	for (const Hero &hero : player.lord().heroInfos)
		strengths.push(Value::table({{"heroID", hero.heroID}, {"power", strengthOf(player, hero)}}));
	for (auto [partnerID, row] : player.world().table("partner").entries()) {
		bool isUnlock = false;
		int64_t value = partnerBonus(player, partnerID.toWhole(), isUnlock);
		partners.push(Value::table({{"partnerID", partnerID}, {"powerValue", value}, {"isUnlock", isUnlock}}));
	}
	// A choice already made stays, even when the heroes grow during the day.
	if (!own["dailyDuelID"])
		own.set("dailyDuelID", dailyDuel(player));
	std::vector<Duel> duels = duelsOf(player);
	// Stored power of alliance rivals may be out of date, as other members strike them too. open()
	// puts them all back with the present power, also those whom this player hasn't struck.
	std::erase_if(duels, [&](const Duel &duel) { return isAllianceRival(player.world(), duel.duelID); });
	for (auto [id, row] : player.world().table("alliance_duel_rival").entries())
		duels.push_back(open(player, id.toInt()));
	player.push("duelSync", Value::table({{"duels", engine::toRecord(duels)},
										  {"strengths", strengths},
										  {"partners", partners},
										  {"dailyDuelID", own["dailyDuelID"]}}));
}

void keep(Player &player, const Duel &duel)
{
	std::vector<Duel> all = duelsOf(player);
	// The old entry goes first, so that a rival has no more than one.
	std::erase_if(all, [&](const Duel &one) { return one.duelID == duel.duelID; });
	all.push_back(duel);
	player.state("duel").set("duels", engine::toRecord(all));
	tell(player);
}

// One blow. What the segments that it has emptied held is the player's.
void strike(Player &player, Duel &duel, const Hero &hero, std::vector<Item> &reward)
{
	const Value &row = rivalRow(player.world(), duel.duelID);
	std::vector<int64_t> segments = segmentsOf(row);
	DuelPower power;
	power.place(segments, duel.powerIdx, duel.leftPower);
	// The alliance's bonus multiplies the strength that already holds the partners': 2100 with
	// 1000 more gives 2310.
	int64_t damage = strengthOf(player, hero) * (10000 + allianceDuelBonus(player, duel.duelID)) / 10000;
	power.hit(segments, row["isEndless"].toInt() == 1, damage);
	duel.fighter(hero.heroID).canFightState = 0;
	// The alliance keeps the count for its rivals, and open() reads it from there, so the blow has
	// to be passed on.
	if (isAllianceRival(player.world(), duel.duelID))
		hitAllianceRival(player, duel.duelID, damage);
	std::vector<Item> chests = costs(row["duelReward"]);
	// While the rival stands, segment powerIdx isn't empty yet. A blow from segment 2 into segment
	// 4 empties 2 and 3, and chest 3 comes before chest 2 in reward. Segments beyond the list of
	// chests give nothing.
	int64_t emptied = power.isBeaten() ? power.powerIdx : power.powerIdx - 1;
	for (int64_t i = duel.powerIdx; i <= emptied; i++)
		if (i <= static_cast<int64_t>(chests.size()))
			reward.insert(reward.begin(),
						  chests[static_cast<size_t>(i) - 1]); // the last one first, as the client opens them from the end
	// Only now, as the loop above needs the segment in which the blow began.
	duel.powerIdx = power.powerIdx;
	duel.leftPower = power.leftPower;
}

// An outpost of the campaign falls with its rival.
void takeOutposts(Player &player, int duelID, std::vector<Item> &reward)
{
	for (auto [id, row] : player.world().table("section_post").entries()) {
		int sectionID = id.toInt();
		// passSection() stands last so that it is called only for an open outpost of this rival;
		// if it says no, there is neither reward nor deed.
		if (row["duelID"] != duelID || !isSectionOpen(player, sectionID) || !passSection(player, sectionID))
			continue;
		addTo(reward, rewardOf(player, sectionID, true));
		for (auto what : {DeedEnum::OUTPOST_TAKEN, DeedEnum::BATTLE_FOUGHT, DeedEnum::BATTLE_WON})
			player.happened({.what = what, .which = sectionID, .kind = BattleTypeEnum::OUTPOST});
	}
}

Answer finish(Player &player, const Duel &duel, std::vector<Item> reward)
{
	player.happened({.what = DeedEnum::DUEL_FOUGHT, .which = duel.duelID});
	if (duel.leftPower <= 0) {
		player.happened({.what = DeedEnum::DUEL_WON, .which = duel.duelID});
		// The outposts add to this function's own copy of reward before give(), so the answer
		// lists just what is given.
		takeOutposts(player, duel.duelID, reward);
	}
	player.give(reward);
	keep(player, duel);
	return Value::table({{"powerIdx", duel.powerIdx}, {"leftPower", duel.leftPower}, {"duelReward", engine::toRecord(reward)}});
}

// Who holds an outpost can't be fought before the player stands at its gate: it would fall unseen.
bool isAtOutpost(Player &player, int duelID)
{
	// The first outpost with this rival decides; a rival without one can be fought anywhere.
	for (auto [id, row] : player.world().table("section_post").entries())
		if (row["duelID"] == duelID)
			return isSectionOpen(player, id.toInt());
	return true;
}

bool isOpen(Player &player, const Duel &duel)
{
	const Value &row = rivalRow(player.world(), duel.duelID);
	bool isOfAnotherDay = row["isDaily"].toInt() == 1 && player.state("duel")["dailyDuelID"] != duel.duelID;
	// Refuses a rival without a table row, a daily one who isn't today's, and one already beaten.
	return row && !isOfAnotherDay && duel.leftPower > 0 && isAtOutpost(player, duel.duelID);
}

Answer duelBattle(Player &player, const Value &asked)
{
	Duel duel = open(player, asked["duelID"].toInt());
	const Hero *hero = player.lord().hero(asked["heroID"].toInt());
	// All checks come before strike(), which passes damage on to the alliance at once.
	if (!isOpen(player, duel))
		return Answer::refused("WRONG_PARAMETER");
	if (!hero)
		return Answer::refused("DUEL_HERO_ERROR");
	if (duel.fighter(hero->heroID).canFightState != 1)
		return Answer::refused("DUEL_HERO_USED");
	std::vector<Item> reward;
	strike(player, duel, *hero, reward);
	return finish(player, duel, reward);
}

// All who can still fight strike at once, the strongest first.
Answer duelSkip(Player &player, const Value &asked)
{
	Duel duel = open(player, asked["duelID"].toInt());
	if (!isOpen(player, duel))
		return Answer::refused("WRONG_PARAMETER");
	// A copy is sorted, so the lord's own order stays; heroes of equal strength keep theirs.
	std::vector<Hero> heroes = player.lord().heroInfos;
	std::stable_sort(heroes.begin(), heroes.end(),
					 [&](auto &a, auto &b) { return strengthOf(player, a) > strengthOf(player, b); });
	std::vector<Item> reward;
	// leftPower is looked at before each blow, so heroes who aren't needed any more stay rested.
	for (const Hero &hero : heroes)
		if (duel.leftPower > 0 && duel.fighter(hero.heroID).canFightState == 1)
			strike(player, duel, hero, reward);
	return finish(player, duel, reward);
}

Answer duelRevive(Player &player, const Value &asked)
{
	Duel duel = open(player, asked["duelID"].toInt());
	int heroID = asked["heroID"].toInt();
	if (!isOpen(player, duel) || !player.lord().hero(heroID))
		return Answer::refused("DUEL_HERO_ERROR");
	Fighter &fighter = duel.fighter(heroID);
	std::vector<Item> prices = costs(rules(player.world())["duelReviveCost"]);
	auto times = static_cast<size_t>(fighter.reviveCount);
	if (fighter.canFightState == 1) // he is rested already
		return {};
	// The first revival costs prices[0]. Both limits hold: with three prices and a duelReviveCount
	// of 2 the third revival is refused.
	if (times >= prices.size() || fighter.reviveCount >= rules(player.world())["duelReviveCount"].toInt())
		return Answer::refused("DUEL_HERO_ERROR");
	// Paying is the last check, so that no refusal follows once the price is taken.
	if (!player.pay({prices[times]}))
		return Answer::refused("NOT_ENOUGH");
	fighter.canFightState = 1;
	fighter.reviveCount++;
	keep(player, duel);
	return {};
}

// Everybody is rested; the rivals of the day go, the others stay as they stand.
void newDay(Player &player)
{
	std::vector<Duel> all = duelsOf(player);
	std::erase_if(all, [&](const Duel &duel) { return rivalRow(player.world(), duel.duelID)["isDaily"].toInt() == 1; });
	// With the entries the revival counts go too, so prices start from the first again.
	for (Duel &duel : all)
		duel.heros.clear();
	player.state("duel").set("duels", engine::toRecord(all));
	// Has to be noted before dailyDuelID is cleared: tell() then calls dailyDuel(), which passes
	// over lastDuelID.
	player.state("duel").set("lastDuelID", player.state("duel")["dailyDuelID"]);
	player.state("duel").set("dailyDuelID", {});
	tell(player);
}

const Register duels{{.name = "duel",
					  .requests = {{"duelBattle", duelBattle}, {"duelSkip", duelSkip}, {"duelRevive", duelRevive}},
					  .load = tell,
					  .heroesChanged = tell,
					  .playerNewDay = newDay}};

} // namespace

void tellDuels(Player &player)
{
	tell(player);
}

} // namespace server
