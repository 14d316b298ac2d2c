/*
 * Keeps the power record and the player's level up to date, and reports what has been reached as
 * happenings. Power is recounted from its parts on load and whenever tellPower runs, which also
 * pushes it to the client. Experience comes in through giveExp, which may raise several levels at
 * once. On load, things the kingdom already has are reported as well, if they haven't been counted
 * before.
 */
#include "server/kingdom.h"

#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/beauty.h"
#include "server/child.h"
#include "server/government.h"
#include "server/guard.h"
#include "server/rank.h"
#include "server/synthesis.h"
#include "server/visit.h"

// The kingdom as a whole: its power, and its level, which grows with the player's experience.
namespace server {

namespace {

// The count is a level attained, not an amount to add. Nothing is reported unless it exceeds what
// is on record, so load can ask again each time.
void reached(Player &player, DeedEnum::Number what, int64_t count, int64_t which = 0)
{
	if (count > player.hasDone(what, which))
		player.happened({.what = what, .count = count, .which = which, .isLevel = true});
}

void countPower(Player &player)
{
	Value power = player.state("kingdomPowerSync"), all = Value::list();
	int64_t combat = player.lord().combat(), heroes = 0;
	for (Hero hero : player.lord().heroInfos) {
		// The loop variable is a copy, so the lord's own hero keeps his post. If combat is 1000
		// and the heroes make 900 without posts, COUNCIL gets the other 100.
		hero.positionLv = 0; // what it owes to its post is the council's
		heroes += hero.combat();
	}
	int64_t sum = 0;
	for (auto [type, value] : {std::pair<int, int64_t>(KingdomPowerEnum::HERO, heroes),
							   {KingdomPowerEnum::COUNCIL, combat - heroes},
							   {KingdomPowerEnum::GUARD, guardPower(player)},
							   {KingdomPowerEnum::HAREM, partnersPower(player)},
							   {KingdomPowerEnum::VISIT, visitPower(player)},
							   {KingdomPowerEnum::CHILD, childPower(player)},
							   {KingdomPowerEnum::REPORT, governmentPower(player)},
							   {KingdomPowerEnum::SYNTHESIS, recipesPower(player)}}) {
		all.push(Value::table({{"type", type}, {"value", value}}));
		sum += value;
	}
	power.set("powers", all);
	// The highest never sinks, even when the present sum does.
	power.set("highest", std::max(sum, power["highest"].toWhole()));
}

void giveExp(Player &player, const Item &item)
{
	Lord &lord = player.lord();
	lord.exp += std::max<int64_t>(item.count, 0);
	// One round for each level, with the happening sent after that level's reward. With 250 exp
	// and needs of 100 and 120, he rises twice and keeps 30. A need of zero or less ends the
	// climb, and the exp stays.
	for (;; reached(player, DeedEnum::PLAYER_LEVEL, lord.playerLev)) {
		int64_t need = player.world().table("player_level")[lord.playerLev]["levelUpExp"].toWhole();
		if (need <= 0 || lord.exp < need)
			break;
		lord.exp -= need;
		// Set only while empty, so after several rises it still holds the level before the first
		// of them.
		if (Value untold = player.state("untold"); !untold["level"])
			untold.set("level", lord.playerLev);
		lord.playerLev++;
		player.give(costs(player.world().table("player_level")[lord.playerLev]["reward"]));
	}
	player.push("playerLevelSync", Value::table({{"level", lord.playerLev}, {"exp", lord.exp}}));
}

void greet(Player &player) // on each day that sees him
{
	Value login = player.state("login");
	// Both load and the new day come here, and the stored day lets only one of them count. Whoever
	// is offline leaves no mark, so a later call on the same day can still count.
	if (!player.isOnline() || login["day"] == player.world().today())
		return;
	login.set("day", player.world().today());
	player.happened({.what = DeedEnum::LOGGED_IN});
}

// Heroes, partners and friends with whom a kingdom begins.
void countCompany(Player &player)
{
	auto came = [&](DeedEnum::Number what, int64_t who) {
		if (!player.hasDone(what, who))
			player.happened({.what = what, .which = who});
	};
	// Goes over a copy, so that the loop stays valid even if a happening changes heroInfos.
	for (const Hero &hero : std::vector(player.lord().heroInfos))
		came(DeedEnum::HERO_GOT, hero.heroID);
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["isGet"].toBool()) {
			came(DeedEnum::PARTNER_GOT, partner["partnerID"].toWhole());
			reached(player, DeedEnum::PARTNER_LEVEL, partner["intimateLv"].toWhole(1), partner["partnerID"].toWhole());
		}
	for (const Value &one : player.state("friends")["friends"].items())
		came(DeedEnum::FRIEND_MADE, one["uid"].toWhole());
}

// What has been reached without a deed, such as the level with which a kingdom begins, counts too.
void load(Player &player)
{
	countPower(player);
	countCompany(player);
	reached(player, DeedEnum::PLAYER_LEVEL, player.lord().playerLev);
	reached(player, DeedEnum::KINGDOM_POWER, powerOf(player.world(), player.lord()));
	for (const Hero &hero : std::vector(player.lord().heroInfos))
		player.tellHero(hero);
	greet(player);
	if (const Value &before =
			std::as_const(player).state("untold")["level"]) // what he has reached since hasn't been celebrated yet
		player.push("playerLevelSync",
					Value::table({{"level", player.lord().playerLev}, {"exp", player.lord().exp}, {"before", before}}));
}

const Register kingdom{{.name = "kingdom",
						.load = load,
						.heroesChanged = tellPower,
						.gives = {{ResourceTypeEnum::PLAYER_EXP, giveExp}},
						.playerNewDay = greet}};

} // namespace

void tellPower(Player &player)
{
	countPower(player);
	player.push("kingdomPowerSync", player.state("kingdomPowerSync").clone());
	reached(player, DeedEnum::KINGDOM_POWER, powerOf(player.world(), player.lord()));
}

} // namespace server
