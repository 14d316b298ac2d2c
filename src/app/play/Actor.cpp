#include "app/play/Actor.h"

#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/Client.h"
#include "app/play/coveredTaps.h"
#include "engine/base/Log.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"

#include <chrono>
#include <thread>

namespace game {

std::vector<std::string> coveredTaps;

namespace {

constexpr double frameSeconds = 1 / 30.0;

// The last of that name in drawing order, so the one on top.
Ref<Node> topmost(const Node &root, std::string_view name)
{
	auto &children = root.getChildren();
	for (auto child = children.rbegin(); child != children.rend(); ++child) {
		if (!(*child)->isVisible())
			continue;
		if (Ref<Node> found = topmost(**child, name))
			return found;
		if ((*child)->getName() == name)
			return *child;
	}
	return {};
}

void collect(const Node &node, std::string &text)
{
	if (!node.isVisible())
		return;
	if (auto label = dynamic_cast<const Label *>(&node); label && !label->getString().empty())
		text += (text.empty() ? "" : " ") + label->getString();
	for (auto &child : node.getChildren())
		collect(*child, text);
}

} // namespace

void Actor::wait(double seconds)
{
	for (double left = seconds; left > 1e-9; left -= frameSeconds) {
		client_.settle();
		client_.frame(std::min(left, frameSeconds));
		if (client_.isRemote())
			std::this_thread::sleep_for(std::chrono::duration<double>(frameSeconds));
	}
	client_.settle();
}

bool Actor::waitFor(std::string_view node, double seconds)
{
	for (double left = seconds; left > 0 && !find(node); left -= frameSeconds)
		wait(frameSeconds);
	return bool(find(node));
}

Ref<Node> Actor::find(std::string_view node)
{
	const Node *root = &director().scene();
	Ref<Node> screen;
	if (size_t slash = node.find('/'); slash != std::string_view::npos) {
		screen = topmost(*root, node.substr(0, slash));
		if (!screen)
			return {};
		root = screen.get();
		node = node.substr(slash + 1);
	}
	return topmost(*root, node);
}

// "BountyChestMainView/btnChest": the nodes from the screen down that have a name.
static std::string pathOf(const Node &node)
{
	std::string path;
	for (const Node *at = &node; at && at != &director().scene(); at = at->getParent())
		if (!at->getName().empty())
			path = at->getName() + (path.empty() ? "" : "/") + path;
	return path;
}

// A tap that another node takes does nothing to the one that was meant, and what is missing shows much later.
static void sayWhoCovers(const Node &meant)
{
	std::vector<Node *> takers = director().touches().takersOf(0);
	for (Node *taker : takers)
		if (taker->isInside(meant) || meant.isInside(*taker))
			return;
	if (takers.empty())
		return;
	coveredTaps.push_back("tap: " + meant.getName() + " is covered by " + pathOf(*takers.front()));
	log(coveredTaps.back());
}

bool Actor::tap(std::string_view name)
{
	Ref<Node> node = find(name);
	if (!node)
		return false;
	while (!hasSeen(*node))
		wait(frameSeconds);
	tap(middleOf(*node), node.get());
	return true;
}

Point Actor::middleOf(const Node &node)
{
	Size size = node.getContentSize();
	return node.toWorld({size.width / 2, size.height / 2});
}

bool Actor::hasSeen(const Node &node)
{
	auto guard = gUIMgr && gUIMgr->getRoot() ? gUIMgr->getRoot()->has<TapGuard>() : nullptr;
	return !guard || !guard->holdsBack(middleOf(node));
}

void Actor::tap(Point world, const Node *meant)
{
	director().touches().touch(0, TouchPhase::began, world);
	if (meant)
		sayWhoCovers(*meant);
	wait(frameSeconds * 2);
	director().touches().touch(0, TouchPhase::ended, world);
	wait(frameSeconds);
}

void Actor::drag(Point from, Point to, double seconds)
{
	auto &touches = director().touches();
	touches.touch(0, TouchPhase::began, from);
	int steps = std::max(1, static_cast<int>(seconds / frameSeconds));
	for (int i = 1; i <= steps; i++) {
		touches.touch(0, TouchPhase::moved, from + (to - from) * (static_cast<double>(i) / steps));
		wait(frameSeconds);
	}
	touches.touch(0, TouchPhase::ended, to);
	wait(frameSeconds);
}

std::string Actor::text(std::string_view name)
{
	std::string all;
	if (Ref<Node> node = find(name))
		collect(*node, all);
	return all;
}

} // namespace game
