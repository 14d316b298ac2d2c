#pragma once

#include "engine/node/Node.h"

#include <set>
#include <string>

namespace game {

// Writes on the log whatever the player comes to read, each text once: for who looks after the words of a language.
class Reader {
public:
	void begin();

private:
	void read(const Node &in, const std::string &screen);
	std::set<std::string> read_;
	Scope scope_;
};

} // namespace game
