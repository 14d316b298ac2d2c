#include "app/play/TouchCheck.h"

#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

namespace {

double areaOf(const Node &node)
{
	return node.getContentSize().width * node.getContentSize().height;
}

// Walks in drawing order, so that a list covers what has been met before it.
struct Search {
	std::vector<const Button *> buttons;
	std::vector<std::string> faults;

	void walk(const Node &node, bool isShown)
	{
		isShown = isShown && node.isVisible();
		if (auto list = dynamic_cast<const ScrollView *>(&node); list && isShown && list->isTouchEnabled())
			for (const Button *button : buttons)
				if (covers(*list, *button))
					faults.push_back(button->getName() + " lies under " + list->getName() + ", which takes its touches");
		if (auto button = dynamic_cast<const Button *>(&node);
			button && button->isVisible()) // what it stands in may be shown later
			buttons.push_back(button);
		for (auto &child : node.getChildren())
			walk(*child, isShown);
	}
	static bool covers(const ScrollView &list, const Button &button)
	{
		Size size = button.getContentSize();
		return list.hits(button.toWorld({size.width / 2, size.height / 2})) && !list.isInside(button) &&
			   areaOf(button) < areaOf(list); // larger ones are grounds that may be tapped beside the list
	}
};

} // namespace

std::vector<std::string> findCoveredButtons(Node &screen)
{
	Search search;
	search.walk(screen, true);
	return search.faults;
}

} // namespace game
