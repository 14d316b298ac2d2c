#pragma once

#include "engine/node/View.h"

namespace game {

// A child's vitality as a row of leaves. The one that grows again is seen faintly.
class ChildVitality : public View {
public:
	explicit ChildVitality(Node &row);               // holds one leaf; the others are made
	void show(int vitality, bool hasFallen = false); // the last leaf breaks first
	void playFall(int from, int to);                 // one after the other, from above

private:
	void playBroken(int leaf, double delay);
};

} // namespace game
