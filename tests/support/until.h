#pragma once

#include <chrono>
#include <thread>

namespace test {

// Takes steps until something holds that comes from a thread, the disk or a socket. How many steps that needs is up to the
// machine, so it counts none of them and gives up after a minute; false then. Game::waitUntil lets the game go on meanwhile.
template <class Holds, class Step> [[nodiscard]] bool until(Holds holds, Step step)
{
	auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
	while (!holds()) {
		if (std::chrono::steady_clock::now() > end)
			return false;
		step();
		std::this_thread::sleep_for(std::chrono::milliseconds(1)); // who is awaited needs the core, too
	}
	return true;
}

} // namespace test
