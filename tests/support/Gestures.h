#pragma once

#include "engine/node/Director.h"

#include <random>

namespace test {

// Seeded storms of real touches by one or two fingers: taps, drags, flicks, pinches, also of fingers that land on one
// place, leave in any order or are taken away. After each event and frame `check` looks at what they did.
class Gestures {
public:
	Gestures(uint32_t seed, double fps, engine::Size screen, std::function<void()> check)
		: random_(seed), frame_(1 / fps), screen_(screen), check_(std::move(check))
	{
	}

	double between(double from, double to) { return std::uniform_real_distribution<double>(from, to)(random_); }
	bool chance(double share) { return between(0, 1) < share; }

	void pass(double seconds)
	{
		for (double passed = 0; passed < seconds; passed += frame_) {
			engine::director().frame(frame_);
			check_();
		}
	}

	void gesture()
	{
		std::vector<std::pair<int, engine::Point>> down;
		for (int id = 0, fingers = chance(0.6) ? 2 : 1; id < fingers; id++) {
			engine::Point at{between(0, screen_.width), between(0, screen_.height)};
			down.emplace_back(id, id == 1 && chance(0.1) ? down[0].second : at);
			touch(down.back().first, engine::TouchPhase::began, down.back().second);
		}
		for (int moves = int(between(0, 25)); moves > 0; moves--) {
			for (auto &[id, at] : down) {
				at = at + engine::Point{between(-90, 90), between(-90, 90)};
				touch(id, engine::TouchPhase::moved, at);
			}
			if (chance(0.5))
				pass(frame_);
		}
		while (!down.empty()) {
			auto lifted = down.begin() + (chance(0.5) ? 0 : long(down.size()) - 1);
			touch(lifted->first, chance(0.8) ? engine::TouchPhase::ended : engine::TouchPhase::cancelled, lifted->second);
			down.erase(lifted);
			if (chance(0.5))
				pass(between(0, 0.3));
		}
	}

private:
	void touch(int id, engine::TouchPhase phase, engine::Point at)
	{
		engine::director().touches().touch(id, phase, at);
		check_();
	}

	std::mt19937 random_;
	double frame_;
	engine::Size screen_;
	std::function<void()> check_;
};

} // namespace test
