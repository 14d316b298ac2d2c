/*
 * Offers small helpers for colours, texts, lists, nodes and timers, many of which hand straight
 * over to serviceFunctions, the node or the scheduler. The timer functions meet in
 * ZadaDCreateTimerCustomEx, and the functions that set a node's timing meet in
 * ZadaDSetNodeSchedulerAndManager. ZadaDCreatAnimation is started only after a new node has been
 * given its scheduler and action manager.
 */
#include "app/common/helpers/olderNames.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/serviceTools.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/ColorLayer.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

#include <filesystem>

namespace game {

bool ZadaDIsEqualColors(Color a, Color b)
{
	return a.r == b.r && a.g == b.g && a.b == b.b;
}

math::Color ZadaDHtmlColor2RGB(std::string_view text)
{
	math::Color color = math::htmlColor2RGB(text, {255, 255, 255});
	// Reads the text again with another fallback: if the red parts differ, the fallback was used.
	// One reading couldn't tell, since a valid white equals the first fallback.
	if (color.r != math::htmlColor2RGB(text, {0, 0, 0}).r) // it tells none
		log("VellDRGB2HtmlColor error: " + std::string(text));
	return color;
}

Size ZadaDGetWinSize()
{
	return director().screen().sizeInPixels;
}

// Derived from the clock's number at a fixed 1/60 each, not from measured time: 120 gives 2.
double ZadaDGetCurrentTime()
{
	constexpr double frame = 1.0 / 60;
	return double(director().clock()->number) * frame;
}

bool ZadaDGetIsWindows()
{
	return std::filesystem::path::preferred_separator == '\\';
}

// --- texts and lists

std::vector<std::string> ZadaDStringSplit(std::string_view text, std::string_view pattern)
{
	return serviceFunctions::split(Value(text), pattern);
}

// Empty fields are kept: "a,,b" gives "a", "" and "b", and an empty text gives one empty field. An
// empty delimiter gives no list at all, as it would be found at the same place for ever.
std::optional<std::vector<std::string>> ZadaDStringsSplit(std::string_view text, std::string_view delimiter)
{
	if (delimiter.empty())
		return {};
	std::vector<std::string> fields;
	size_t from = 0;
	for (size_t at; (at = text.find(delimiter, from)) != text.npos; from = at + delimiter.size())
		fields.emplace_back(text.substr(from, at - from));
	fields.emplace_back(text.substr(from));
	return fields;
}

std::vector<std::string> ZadaDConvertStringToArray(std::string_view text)
{
	return serviceFunctions::convertStringToArray(text);
}

// Goes through the entries one by one and gives the key of the first equal value, or an empty
// Value when there is none.
Value ZadaDValToKey(const Value &table, const Value &value)
{
	for (auto [key, held] : table.entries())
		if (held == value)
			return key;
	return {};
}

size_t ZadaDRandomItem(const std::vector<double> &weights)
{
	return serviceFunctions::randomItem(weights);
}

std::vector<double> ZadaDGetRandNum(int count, double low, std::optional<double> high, bool withFraction)
{
	// Drawn once before the loop, so all numbers of one call share the same fraction. With high
	// the rest is a whole number between both bounds; without it, low is the factor for a random
	// real.
	double fraction = withFraction ? randomReal() : 0;
	std::vector<double> numbers;
	for (int i = 0; i < count; i++)
		numbers.push_back((high ? randomWhole(int(low), int(*high)) : randomReal() * low) + fraction);
	return numbers;
}

// --- nodes

void ZadaDSetOpacityCascadeEnable(Node &node, bool enable, bool cascaded)
{
	node.setCascadeOpacityEnabled(enable);
	if (cascaded)
		node.setCascadeOpacityEnabledEx(enable);
}

void ZadaDSetColorCascadeEnable(Node &node, bool enable, bool cascaded)
{
	node.setCascadeColorEnabled(enable);
	if (cascaded)
		node.setCascadeColorEnabledEx(enable);
}

void ZadaDSetMaskCascadeEnable(Node &node, bool enable, bool cascaded)
{
	// The flag for the nodes below counts only while enabling; switching off passes false for
	// both.
	node.setMaskCascadeEx(enable, enable && cascaded);
}

void ZadaDSetNodeArrayVisible(const NodeList &nodes, bool visible)
{
	for (auto &node : nodes)
		node->setVisible(visible);
}

// Reaches the whole tree below the node, not just its direct children.
void ZadaDSetGroupID(Node &node, int groupID)
{
	node.setGroupID(groupID);
	for (auto &child : node.getChildren())
		ZadaDSetGroupID(*child, groupID);
}

void VellChangeButtonImage(Button &button, std::string_view frame)
{
	button.loadTexture(Button::State::normal, frame);
}

// The outer widget takes touches and lets them through to others, even when no colour is given and
// nothing is visible. The coloured layer is only decoration: it takes no touches, and its anchor
// at 0,0 makes it cover the area from its corner.
Ref<Node> ZadaDCreateColorLayer(Size size, std::optional<Color> color)
{
	auto area = make<Widget>();
	area->setContentSize(size);
	area->setTouchEnabled(true);
	area->setSwallowTouches(false);
	if (color) {
		auto layer = make<ColorLayer>(*color, size);
		layer->setAnchorPoint({0, 0});
		layer->setTouchEnabled(false);
		area->addChild(layer);
	}
	return area;
}

void ZadaDCloseCommonTips()
{
	if (Ref<Node> tips = director().scene().childByName("common_item_tips"))
		tips->removeFromParent();
}

Ref<Node> ZadaDCreatAnimationParam(const CreatAnimationParam &params)
{
	Ref<Node> node = params.animationNode ? params.animationNode : ZadaDCreateCreatorNode(params.cssFileName);
	// A node that was passed in keeps its timing unless bForceResetScheduler is set; a newly made
	// one always gets it. The call may come before the null test below because it checks the node
	// itself.
	if (!params.animationNode || params.bForceResetScheduler)
		ZadaDSetNodeSchedulerAndManager(node, params.scheduler, params.actionManager);
	if (!node)
		return node;
	return ZadaDCreatAnimation(
		params.cssFileName, node,
		{.loop = params.loop, .speed = params.speed, .startIndex = params.startIndex, .endIndex = params.endIndex});
}

// --- timers

uint64_t ZadaDCreateTimerCustom(Scheduler &scheduler, const Owner &target, Scheduler::Tick fn, bool perFrame)
{
	return ZadaDCreateTimerCustomEx(scheduler, target, std::move(fn), perFrame ? 0 : 1);
}

uint64_t ZadaDCreateTimerCustomEx(Scheduler &scheduler, const Owner &target, Scheduler::Tick fn, std::optional<double> time)
{
	// No time or a negative one starts no timer and gives 0. An interval of 0 is valid and is what
	// perFrame asks for.
	return time && *time >= 0 ? scheduler.schedule(target, std::move(fn), *time) : 0;
}

TimeText &ZadaDCreateTimerLabel(Label &label)
{
	return *label.as<TimeText>();
}

void ZadaDSetNodeSchedulerAndManager(const Ref<Node> &node, const Ref<Scheduler> &scheduler, const Ref<ActionManager> &actions)
{
	// setTiming takes both parts together, so whichever is not given is filled in with what the
	// node uses now. Passing neither therefore keeps both.
	if (node)
		node->setTiming(scheduler ? scheduler : Ref(&node->getScheduler()), actions ? actions : Ref(&node->getActionManager()));
}

void ZadaDSetNodesSchedulerAndManager(const NodeList &nodes, const Ref<Scheduler> &scheduler, const Ref<ActionManager> &actions)
{
	for (auto &node : nodes)
		ZadaDSetNodeSchedulerAndManager(node, scheduler, actions);
}

} // namespace game
