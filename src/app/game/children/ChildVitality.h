#pragma once

#include "engine/node/View.h"

namespace game {

// A child's vitality as a row of leaves. The one that grows again is seen faintly.
class ChildVitality : public View {
public:
	explicit ChildVitality(Node &row);               // holds one leaf; the others are made
	void show(int vitality, bool hasFallen = false); // the last leaf breaks first
	// One after the other, from above; last: the lowest one's turn. Gives how long that takes, in seconds.
	double playFall(int from, int to, std::function<void()> last);

private:
	Ref<Node> leafAt(int point) const; // nothing for a point that has none
	void playBroken(int leaf);
	std::vector<Scheduler::Handle> falling_;
};

} // namespace game
