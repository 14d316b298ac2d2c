#pragma once

#include "app/game/battleView/skills/SkillGroupAction.h"
#include "engine/base/Claim.h"

// The scripts of skill effects, by effect resource id. A script is a Tab that shows the effect and pops its targets; it
// enters itself in its .cpp:
//
//	const skillActionConfig::Script<SkillAction> flameLance{"flame_lance", [](SkillAction &player) { return Tab{...}; }};
//
// Most sub-skills need no script: their effects are rows of the table skill_show (see EffectScript). An effect with
// neither gets a plain one, so that a skill always plays.
namespace game::skillActionConfig {

template <class Player> using Make = std::function<Tab(Player &player)>;

template <class Player> std::map<std::string, Make<Player>, std::less<>> &scripts() // filled before main(), never changed after
{
	static std::map<std::string, Make<Player>, std::less<>> all;
	return all;
}

template <class Player> struct Script {
	Script(std::string efxResID, Make<Player> make, Place place = Place::current())
	{
		claim(std::is_same_v<Player, SkillAction> ? "skill effect" : "skill group effect", efxResID, place);
		scripts<Player>().emplace(std::move(efxResID), std::move(make));
	}
};

Tab scriptOf(SkillAction &player);
Tab scriptOf(SkillGroupAction &player);

} // namespace game::skillActionConfig
