#pragma once

#include "engine/node/Node.h"

#include <span>
#include <vector>

namespace game::developer {

// What developers can read and change of any node while the game runs, each as numbers: a place is two of them.
struct NodeProperty {
	const char *name;
	std::vector<double> (*get)(Node &node);
	void (*set)(Node &node, const std::vector<double> &values);
};
std::span<const NodeProperty> nodeProperties();

} // namespace game::developer
