#pragma once

#include "engine/base/Value.h"
#include "engine/node/Node.h"

namespace game {

// Makes nodes from a description in code or data: {classname = "Button", options = {x = 20, buttonText = "Go"}, children =
// {...}}. Screens have layouts for that (docs/layouts.md); this is for small trees that data brings along.
class CCSUICreator {
public:
	// With all below it. Without a classname nothing comes of it; an unknown one throws. Its options get x and y where they lack
	// them.
	Ref<Node> generateUINode(Value description) const;
	Ref<Node> createUINode(const std::string &classname, const Value &options) const;
	void applyCommonAttr(Node &node, const Value &options) const;
	void applyPanelAttr(Node &node, const Value &options) const;
	// "HT_Center", "VT_Top"...: how many steps from left or top. Numbers stay, all else is nothing.
	static std::optional<int> transTextAlign(const Value &alignment);
};

} // namespace game
