#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"

namespace game {

// The choice of how hard the titan is to be: three panels with what the blows of either side come to.
class MythTitanDifficulty : public touchPanel {
public:
	explicit MythTitanDifficulty(Node &layout);
	void onInit(const Args &args);
	void setClickCallback(const Owner &owner, std::function<void(int difficulty)> start)
	{
		start_ = owned(owner, std::move(start));
	}

private:
	std::function<void(int)> start_;
};

} // namespace game
