#pragma once

#include "engine/net/ThreadPool.h"

#include <cstdint>

namespace engine {

// Memory for what a player will see next.
//
// Where a program writes for the first time, the system has to find memory first, piece by piece. For a large picture, which a
// driver without a graphics chip clears as well, that can take longer than a frame. So another thread has it found while the game
// starts, in large pieces, and later whenever the heap has grown; what is free again stays with the game.
class MemoryAhead {
public:
	MemoryAhead(); // before all that needs much
	void keep();   // each frame
	void finish(); // waits for what is being found

private:
	void find(uintptr_t end);

	uintptr_t end_ = 0; // until there it has been found; 0: this heap isn't the system's
	int frames_ = 0;
	ThreadPool thread_{1};
};

} // namespace engine
