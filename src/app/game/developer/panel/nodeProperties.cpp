/*
 * Holds a fixed table of node properties, each with a function that reads it as a list of numbers
 * and one that writes such a list back. Code that shows or edits them can treat all alike, without
 * knowing what the numbers mean. A setter indexes its list without checking the length, so callers
 * must pass as many numbers as the getter returns, in the same order.
 */
#include "app/game/developer/panel/nodeProperties.h"

#include <algorithm>

namespace game::developer {

namespace {

uint8_t shareOf255(double value)
{
	// Clamps before the cast, because converting a double outside the range of uint8_t is
	// undefined. 300 gives 255, -5 gives 0, and 127.9 is cut to 127.
	return uint8_t(std::clamp(value, 0.0, 255.0));
}

const NodeProperty properties[] = {
	{"Visible", [](Node &node) { return std::vector<double>{double(node.isVisible())}; },
	 [](Node &node, const std::vector<double> &v) { node.setVisible(v[0] != 0); }},
	{"Position", [](Node &node) { return std::vector<double>{node.getPositionX(), node.getPositionY()}; },
	 [](Node &node, const std::vector<double> &v) { node.setPosition(v[0], v[1]); }},
	{"Rotation",
	 [](Node &node) {
		 Vec3 turn = node.getRotation3D();
		 return std::vector<double>{turn.x, turn.y, turn.z};
	 },
	 [](Node &node, const std::vector<double> &v) { node.setRotation3D({v[0], v[1], v[2]}); }},
	{"Scale", [](Node &node) { return std::vector<double>{node.getScaleX(), node.getScaleY()}; },
	 [](Node &node, const std::vector<double> &v) { node.setScale(v[0], v[1]); }},
	{"Anchor", [](Node &node) { return std::vector<double>{node.getAnchorPoint().x, node.getAnchorPoint().y}; },
	 [](Node &node, const std::vector<double> &v) { node.setAnchorPoint({v[0], v[1]}); }},
	{"Size", [](Node &node) { return std::vector<double>{node.getContentSize().width, node.getContentSize().height}; },
	 [](Node &node, const std::vector<double> &v) { node.setContentSize(std::max(v[0], 0.0), std::max(v[1], 0.0)); }},
	{"Color",
	 [](Node &node) {
		 Color color = node.getColor();
		 // Opacity travels as the fourth number, though the node keeps it apart from its colour.
		 return std::vector<double>{double(color.r), double(color.g), double(color.b), node.getOpacity()};
	 },
	 [](Node &node, const std::vector<double> &v) {
		 node.setColor({shareOf255(v[0]), shareOf255(v[1]), shareOf255(v[2])});
		 // Opacity is clamped but not cast, so it keeps its fraction where the colours lose
		 // theirs.
		 node.setOpacity(std::clamp(v[3], 0.0, 255.0));
	 }}};

} // namespace

// The span points into the static table, so it stays valid after the call and nothing is copied.
std::span<const NodeProperty> nodeProperties()
{
	return properties;
}

} // namespace game::developer
