#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/battleView/result/RewardViewAni.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

struct ItemInfo;

// The happy side of the reward screen: the stage's stars, the player's experience, the resources, and two lists with things
// and heroes, whose cells appear one after another.
class RewardVictory : public View {
public:
	explicit RewardVictory(Node &layout);
	void init(const Value &battleData, const Value &rewards); // everything that was won, in one list
	void showWinAni(vandoContext &c);

private:
	void updateItemReward(const Value &rewards);
	void showStars(const Value &battleData);
	void showExp();
	void showResource();

	RewardViewAni::RewardList items_, heroes_;
	int64_t addExp_ = 0;
	struct Slot {
		int64_t type, id;
		const char *node;
		int64_t num = 0;
	};
	std::vector<Slot> slots_;
};

} // namespace game
