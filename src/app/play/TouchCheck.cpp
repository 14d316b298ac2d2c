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

} // namespace

std::vector<std::string> findCoveredButtons(Node &screen)
{
	Search search;
	search.walk(screen, nullptr);
	return search.faults;
}

} // namespace game
