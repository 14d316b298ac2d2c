#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

#include <deque>

namespace game {

// One who fights at a unit's side: its icon, which hops, and its health. Stands on the layout "BattleFollowerNode".
class BattleFollowerNode : public View {
public:
	using View::View;
	void init(const Value &follower, bool showsHealth = false); // {followerID, hp, hpMax}
	void playFollowerShow();
	void playAttackAnim(); // towards the other side
};

// A unit's followers in a row, the one in front first: it takes the blows.
class BattleFollowerQueue : public View {
public:
	using View::View;
	void enqueueFollowers(const Value &newFollowers);
	void dequeueFollowers(int removeNum); // from the front
	void followerTopHPSync(int64_t hp);
	void followerAttack(int index); // from 1
	Value getFollowerList() const;  // their records

private:
	struct Item {
		Value data;
		ViewRef<BattleFollowerNode> node;
	};
	void updateFollowerViews();
	std::deque<Item> followers_;
};

} // namespace game
