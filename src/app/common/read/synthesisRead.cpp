/*
 * Looks up recipes and assigns them to a house by their type; both directions ask server::houseOf,
 * so a recipe listed for a house also names that house as its own.
 */
#include "app/common/read/synthesisRead.h"

#include "app/common/ConfigManager.h"
#include "server/Production.h"

namespace game::synthesisRead {

Value getRecipe(int recipeID)
{
	return gConfig->getServerTable("synthesis")[recipeID];
}

int getHouse(int recipeID)
{
	return server::houseOf(getRecipe(recipeID)["type"].toInt());
}

std::vector<int> getRecipes(int systemID)
{
	std::vector<int> all;
	for (auto [id, row] : gConfig->getServerTable("synthesis").entries())
		if (server::houseOf(row["type"].toInt()) == systemID)
			all.push_back(id.toInt());
	return all;
}

} // namespace game::synthesisRead
