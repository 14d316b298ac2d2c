/*
 * Lets a player find, change and fight the lord who holds a campaign section. outpostOpponent
 * draws a holder and stores it by section, outpostFight opens a paid fight from a copy of it, and
 * outpostFightEnd passes the result to endVersus. book settles a fight: it moves trophies, and on
 * a victory passes the section, gives the loot and clears the holder.
 */
#include "battle/NRand.h"
#include "server/BattleEnum.h"
#include "server/Feature.h"
#include "server/campaign.h"
#include "server/competition.h"

#include <algorithm>

// Strongholds of the campaign: another lord holds each, and it falls when his stored team is beaten.
namespace server {

namespace {

constexpr size_t nearest = 8; // one of so many is chosen

// A section with a duelID is no stronghold, nor is one that isn't open to the player yet.
bool isStronghold(Player &player, int sectionID)
{
	const Value &post = player.world().table("section_post")[sectionID];
	return post && !post["duelID"] && isSectionOpen(player, sectionID);
}

// Who holds each, by its stage, until it is taken. Shared with the player's state.
Value holders(Player &player)
{
	Value state = player.state("outpost");
	if (!state["holders"])
		state.set("holders", Value::table());
	return state["holders"];
}

// A generated lord of about the player's standing, with a team that he can beat.
Value findHolder(Player &player, int64_t except)
{
	World &world = player.world();
	const Lord &own = player.lord();
	std::vector<const Lord *> lords = world.lords();
	std::erase_if(lords, [&](const Lord *lord) { return !lord->isRobot || lord->uid == except; });
	int64_t power = powerOf(strongestTeam(own));
	lords = matchesFor(std::move(lords), power);
	auto distance = [&](const Lord *lord) { return std::abs(lord->playerLev - own.playerLev); };
	// The sort is stable, so lords equally far from his level keep the order that matchesFor gave
	// them.
	std::stable_sort(lords.begin(), lords.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
	if (lords.empty())
		return {};
	battle::NRand random(static_cast<uint64_t>(player.now() * 113 + own.uid));
	// The draw counts from 1, hence the subtraction. With three candidates the upper bound is 3
	// and the index runs from 0 to 2.
	const Lord &lord = *lords[static_cast<size_t>(random.RandomInt(1, static_cast<int>(std::min(lords.size(), nearest)))) - 1];
	return makeMatch(player, lord, teamAgainst(lord, power, random));
}

Answer outpostOpponent(Player &player, const Value &asked)
{
	int sectionID = asked["sectionID"].toInt();
	if (!isStronghold(player, sectionID))
		return Answer::refused("WRONG_PARAMETER");
	Value all = holders(player), match = all[std::to_string(sectionID)];
	bool isChange = asked["isChangeOpponent"].toBool();
	// The client names the holder it wants to be rid of. If it names 7 and 9 is stored, the change
	// has been made already, and 9 is shown again without a second payment; if 7 is still stored,
	// he pays.
	bool isChanged = asked["uid"] && match["uid"] != asked["uid"]; // and paid for
	if (match && (!isChange || isChanged))
		return tellMatch(player, match, openVersus(player, BattleTypeEnum::OUTPOST, sectionID));
	const Value &rank = player.world().table("competition_rank")[ladderRank(player.world(), player.lord().trophyNum)];
	// Payment comes before anything is altered, so a refusal leaves the holder and an open fight
	// as they were.
	if (isChange && !player.pay(costs(Value::list({rank["rematchCost"]}))))
		return Answer::refused("NOT_ENOUGH");
	// A fight still open against the old holder is given up as lost before another takes his
	// place.
	if (openVersus(player, BattleTypeEnum::OUTPOST, sectionID)) {
		loseVersus(player, BattleTypeEnum::OUTPOST, sectionID);
		tellLadder(player);
	}
	match = findHolder(player, match["uid"].toWhole());
	all.set(std::to_string(sectionID), match);
	return tellMatch(player, match, {});
}

Answer outpostFight(Player &player, const Value &asked)
{
	int sectionID = asked["sectionID"].toInt();
	Value match = holders(player)[std::to_string(sectionID)];
	if (!match || !isStronghold(player, sectionID))
		return Answer::refused("WRONG_PARAMETER");
	// Cloned so that the battle type and section stay out of the stored holder.
	Value versus = match.clone();
	versus.set("battleType", int(BattleTypeEnum::OUTPOST));
	versus.set("sectionID", sectionID);
	return payFight(player, versus, asked["index"].toInt());
}

Value book(Player &player, const Value &versus, const Value &result, bool isWin)
{
	int sectionID = versus["sectionID"].toInt();
	Value end = Value::table({{"trophyChange", moveTrophies(player, versus, isWin)}});
	if (result) // else nobody has fought it to its end
		player.happened({.what = DeedEnum::BATTLE_FOUGHT, .which = sectionID, .kind = BattleTypeEnum::OUTPOST});
	if (isWin) {
		player.happened({.what = DeedEnum::BATTLE_WON, .which = sectionID, .kind = BattleTypeEnum::OUTPOST});
		// The grab is won with each victory; the section's own reward and the deed of taking it
		// are added only when passSection reports success.
		std::vector<Item> reward = engine::fromRecord<std::vector<Item>>(versus["grab"]);
		if (passSection(player, sectionID, BattleTypeEnum::OUTPOST)) {
			addTo(reward, rewardOf(player, sectionID, true));
			player.happened({.what = DeedEnum::OUTPOST_TAKEN, .which = sectionID});
		}
		player.give(reward);
		end.set("sportsReward", engine::toRecord(reward));
		// Otherwise the beaten lord would still be stored as the holder and could be fought again.
		holders(player).set(std::to_string(sectionID), {});
	}
	return Value::table({{"isWin", isWin}, {"sectionID", sectionID}, {"competitionPKEnd", end}});
}

const VersusKind outpostFights{BattleTypeEnum::OUTPOST, book};

Answer outpostFightEnd(Player &player, const Value &asked)
{
	Answer answer = endVersus(player, asked["btResult"]);
	if (answer.error.empty())
		tellLadder(player);
	return answer;
}

const Register outposts{
	{.name = "outpost",
	 .requests = {{"outpostOpponent", outpostOpponent}, {"outpostFight", outpostFight}, {"outpostFightEnd", outpostFightEnd}}}};

} // namespace

} // namespace server
