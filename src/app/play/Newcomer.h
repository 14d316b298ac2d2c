#pragma once

#include "app/play/Actor.h"

namespace game {

// Plays as somebody who has never seen the game: does what the screen tells, and nothing else.
class Newcomer {
public:
	explicit Newcomer(const Actor &actor) : actor_(actor) {}

	// A story's next line, a battle to fight, a finger to follow, words to read, a box to close; or nothing yet. Tells what it
	// was.
	std::string doAsTold();
	int battles = 0;
	int idle = 0; // how often there was nothing to do, since something was done

private:
	bool isTold(const char *node) { return actor_.find(node) && actor_.tap(node); }
	std::string act();

	Actor actor_;
};

} // namespace game
