#pragma once

#include <thread>

namespace engine {

// Memory for what a player will see next.
//
// Where a program writes for the first time, the system has to find memory first, piece by piece. For a large picture, which a
// driver without a graphics chip clears as well, that can take longer than a frame. So another thread has it found while the game
// starts, in large pieces, and what is free again stays with the game.
class MemoryAhead {
public:
	MemoryAhead(); // before all that needs much
	~MemoryAhead();
	void finish(); // waits for it

private:
	std::thread thread_;
};

} // namespace engine
