#include "app/play/TouchCheck.h"

#include "engine/draw/Sprite.h"
#include "engine/media/Skeleton.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

#include <algorithm>
#include <set>

namespace game {

namespace {

double areaOf(const Node &node)
{
	return node.getContentSize().width * node.getContentSize().height;
}

// Walks in drawing order, so that a list covers what has been met before it.
struct TouchSearch {
	struct Met {
		const Button *button;
		const Node *hidden; // the outermost part of the screen that hides it; null: it is seen
	};
	std::vector<Met> buttons;
	std::vector<std::string> faults;

	void walk(const Node &node, const Node *hidden)
	{
		if (!hidden && !node.isVisible())
			hidden = &node;
		if (auto list = dynamic_cast<const ScrollView *>(&node); list && !hidden && list->isTouchEnabled())
			for (auto &[button, by] : buttons) // another page, which is hidden, never shows together with the list
				if ((!by || by->getParent() == list->getParent()) && covers(*list, *button))
					faults.push_back(button->getName() + " lies under " + list->getName() + ", which takes its touches");
		if (auto button = dynamic_cast<const Button *>(&node);
			button && button->isVisible()) // what it stands in may be shown later
			buttons.push_back({button, hidden});
		for (auto &child : node.getChildren())
			walk(*child, hidden);
	}
	static bool covers(const ScrollView &list, const Button &button)
	{
		Size size = button.getContentSize();
		return list.hits(button.toWorld({size.width / 2, size.height / 2})) && !list.isInside(button) &&
			   areaOf(button) < areaOf(list); // larger ones are grounds that may be tapped beside the list
	}
};

bool isSeen(const Node &node)
{
	if (!node.isVisible() || node.getOpacity() < 10)
		return false;
	if (auto label = dynamic_cast<const Label *>(&node); label && !label->getString().empty())
		return true;
	if (auto picture = dynamic_cast<const Sprite *>(&node);
		picture && picture->getSpriteFrame() && !picture->getSpriteFrame()->name.starts_with("bg_transparent"))
		return true;
	auto seen = [](const Ref<Node> &part) { return isSeen(*part); };
	return dynamic_cast<const Skeleton *>(&node) || std::ranges::any_of(node.getParts(), seen) ||
		   std::ranges::any_of(node.getChildren(), seen);
}

void findSilent(const Node &node, const std::string &path, std::set<std::string> &faults)
{
	if (!node.isVisible())
		return;
	if (auto button = dynamic_cast<const Button *>(&node)) {
		if (button->hidesPress())
			faults.insert(path + " has a target for its press look, which is off");
		if (button->isEnabled() && button->isTouchEnabled() && !button->isHeard() && isSeen(*button))
			faults.insert(path + " is seen, but nobody listens to it");
	}
	for (auto &child : node.getChildren())
		findSilent(*child, child->getName().empty() ? path : node.getName() + "/" + child->getName(), faults);
}

} // namespace

std::vector<std::string> findCoveredButtons(Node &screen)
{
	TouchSearch search;
	search.walk(screen, nullptr);
	return search.faults;
}

std::vector<std::string> findSilentButtons(const Node &screen)
{
	std::set<std::string> faults;
	findSilent(screen, screen.getName(), faults);
	return {faults.begin(), faults.end()};
}

} // namespace game
