#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/base/Value.h"

namespace battle {

// Tells action trees in words, a line for each thing that matters: for the battle log and for people who
// tune rows. It learns who is who from the trees themselves, so it must hear all of them.
class BattleTale {
public:
	std::function<std::string(int heroID)> nameOf; // missing: ids
	std::function<std::string(int skillID)> skillOf, buffOf;
	std::string tell(const engine::Value &root);

private:
	void node(const engine::Value &action, int depth);
	void line(int depth, const std::string &text);
	std::string who(const engine::Value &reference) const;
	struct Known {
		std::string name;
		int64_t health = 0;
	};
	std::string meet(const engine::Value &team);
	void healthChange(Known &unit, const engine::Value &effect, int depth);

	std::string text_;
	std::map<std::pair<std::string, int>, Known> units_;
	Known *known(const engine::Value &reference);
};

} // namespace battle
