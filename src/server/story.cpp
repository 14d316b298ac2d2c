/*
 * Gives the reward of a story once, if its teller has come far enough. characterPlotReward() finds
 * the story, looks whether it was rewarded already, asks isTold(), then notes it and gives.
 */
#include "server/Feature.h"
#include "server/PlayerEnum.h"

// The stories that heroes and partners tell: each brings something once.
namespace server {

namespace {

// Heroes speak with their level, partners with those who are close to them.
bool isTold(Player &player, const Value &plot)
{
	if (plot["type"] == int(PlotRoleTypeEnum::HERO)) {
		Hero *hero = player.lord().hero(plot["roleID"].toInt());
		return hero && hero->level >= plot["need"].toInt();
	}
	// A partner must have been won as well as be close enough; one who isn't in the list tells
	// nothing.
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["partnerID"] == plot["roleID"])
			return partner["isGet"].toBool() && partner["intimateLv"].toInt() >= plot["need"].toInt();
	return false;
}

Answer characterPlotReward(Player &player, const Value &asked)
{
	for (const Value &plot : player.world().table("character_plot").items()) {
		if (plot["roleID"] != asked["roleID"] || plot["order"] != asked["plotOrder"])
			continue;
		// Shared with the player's state, so the push below is what bars a second reward. It comes
		// after isTold(): a story still closed isn't noted and can be asked for again later.
		Value rewarded = listIn(player.state("characterPlotSync"), "plotIDs");
		for (const Value &id : rewarded.items())
			if (id == plot["plotID"])
				return Answer::refused("WRONG_PARAMETER");
		if (!isTold(player, plot))
			return Answer::refused("STORY_CLOSED");
		rewarded.push(plot["plotID"]);
		std::vector<Item> reward = costs(plot["reward"]);
		player.give(reward);
		return Value::table({{"reward", engine::toRecord(reward)}});
	}
	return Answer::refused("WRONG_PARAMETER");
}

const Register story{{.name = "story", .requests = {{"characterPlotReward", characterPlotReward}}}};

} // namespace

} // namespace server
