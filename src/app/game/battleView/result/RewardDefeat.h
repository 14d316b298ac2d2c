#pragma once

#include "app/game/commonView/items/purchase.h"
#include "engine/node/View.h"

#include <functional>

namespace game {

// The other side of the reward screen: the stamina that comes back, and four ways to get stronger. When all heroes have
// fallen it may also tell what reviving them costs.
class RewardDefeat : public View {
public:
	enum class Way { adjustTeam, improveHeroes, produceItems, package };
	explicit RewardDefeat(Node &layout);
	void init(int64_t staminaBack, std::function<void(Way way)> chosen);
	void hide(const char *card); // a way that isn't open to the player yet
	void showAni();
};

} // namespace game
