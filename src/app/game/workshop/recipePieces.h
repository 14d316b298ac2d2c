#pragma once

#include "app/common/Cost.h"
#include "engine/node/View.h"

// What the screens of the workshop and the training camp show of a recipe.
namespace game::workshop {

// One thing that is needed: "1/2", how many the player has of a material and how many it takes, or a price alone. It is red where
// it runs short, and explains itself where the layout has a "btnExplain" for it.
class Ingredient : public View {
public:
	using View::View;
	void init(const Value &cost);
};

std::vector<Value> costsOf(const Value &cost, int64_t pieces);                       // of a table's column
void showIngredients(const Ref<Node> &first, const Value &cost, int64_t pieces = 1); // in the row of that "recipeIngredient"
int64_t countAffordable(const Value &cost);                                          // how many pieces he can pay
bool canPay(const Value &cost, int64_t pieces = 1);                                  // false: he has been shown where to get more

} // namespace game::workshop
