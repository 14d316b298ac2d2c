#pragma once

#include "engine/node/View.h"

namespace game::workshop {

// What a house is doing: nothing, something that takes its time, or something that waits to be fetched.
class ProduceBench : public View {
public:
	explicit ProduceBench(Node &bench);
	void init(int house); // its system
	void refresh();

private:
	void showTime();
	void finish();
	void cancel();
	void makeAgain();

	int house_ = 0;
};

} // namespace game::workshop
