#pragma once

#include "app/game/developer/workshop/teams.h"

// How the player's side is played in battles of the workshop: rows of ai_eliminate for the gems, of ai_hero for each hero.
namespace game::developer::aiPresets {

std::vector<Value> eliminate();        // in the table's order
std::vector<Value> ofHero(int heroID); // his own, else those that all have
std::vector<std::string> namesOf(const std::vector<Value> &rows);
Value makeAIParam(const Value &row, int AIType); // {index, aiName, AIType, AILogic}: what the row has for such a hero, as a copy

} // namespace game::developer::aiPresets
