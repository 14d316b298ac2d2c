#pragma once

#include "engine/base/Value.h"

#include <vector>

// What the workshop and the training camp make.
namespace game::synthesisRead {

// {type, page, product, cost, seconds, optionalConsume, research {cost, seconds}}: of one piece. Without research everybody knows
// it.
Value getRecipe(int recipeID);
std::vector<int> getRecipes(int systemID); // of that house
int getHouse(int recipeID);                // its system

} // namespace game::synthesisRead
