/*
 * Walks down the tree of nodes from a screen and carries along the rectangle that can still be
 * seen, which every clipping node makes smaller. Skeletons are measured against that rectangle,
 * and yellow buttons are searched for a digit. Each finding becomes one line in faults, under the
 * name of the nearest named node.
 */
#include "app/play/LookCheck.h"

#include "app/play/worldRect.h"
#include "engine/draw/Sprite.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>
#include <cctype>

namespace game {

namespace {

constexpr double overlap = 8; // points that a shadow or a feather may reach over

// A visible label answers for itself; any other node asks its parts and its children, so a price
// may sit at any depth. What is hidden counts as not said.
bool saysNumber(const Node &node)
{
	if (!node.isVisible())
		return false;
	// Taken as unsigned char because std::isdigit is undefined for negative values, which the
	// bytes of UTF-8 text can have.
	if (auto label = dynamic_cast<const Label *>(&node))
		return std::ranges::any_of(label->getString(), [](unsigned char c) { return std::isdigit(c); });
	auto says = [](const Ref<Node> &child) { return saysNumber(*child); };
	return std::ranges::any_of(node.getParts(), says) || std::ranges::any_of(node.getChildren(), says);
}

// Goes by the name of the picture's frame, not by its pixels, and looks only at the button's own
// visible parts.
bool isYellow(const Button &button)
{
	return std::ranges::any_of(button.getParts(), [](const Ref<Node> &part) {
		auto picture = dynamic_cast<const Sprite *>(part.get());
		return picture && picture->isVisible() && picture->getSpriteFrame() &&
			   picture->getSpriteFrame()->name.starts_with("btn_yellow");
	});
}

class LookSearch {
public:
	std::vector<std::string> faults;

	void look(const Node &node, Rect seen, const std::string &path)
	{
		// What is hidden or almost transparent is left out with all below it.
		if (!node.isVisible() || node.getOpacity() < 10)
			return;
		// Must come before the children are looked at: they can be seen only where all clipping
		// nodes above them overlap.
		if (node.isClippingEnabled())
			seen = seen.intersect(worldRect(node));
		if (seen.width <= 0 || seen.height <= 0)
			return;
		if (auto figure = dynamic_cast<const Skeleton *>(&node))
			askWhole(*const_cast<Skeleton *>(figure), seen, path);
		if (auto button = dynamic_cast<const Button *>(&node); button && isYellow(*button) && !saysNumber(*button))
			faults.push_back(path + " \"" + button->getTitleText() + "\" is yellow, but names no price");
		for (auto &child : node.getChildren())
			look(*child, seen, child->getName().empty() ? path : child->getName());
	}

private:
	void askWhole(Skeleton &figure, const Rect &seen, const std::string &path)
	{
		// getDrawnBox() is measured in the parent's space, so without a parent it can't be brought
		// into the world's.
		if (!figure.hasBones() || !figure.getParent())
			return;
		Point feet = figure.toWorld({0, 0});
		// The feet may be up to 8 points below the visible part; further down the figure counts as
		// a portrait and isn't judged.
		bool isStanding = feet.x > seen.x && feet.x < seen.right() && feet.y > seen.y - overlap && feet.y < seen.top();
		if (!isStanding)
			return;
		Rect box = worldRect(*figure.getParent(), figure.getDrawnBox());
		// Measures how far the box reaches over each side. If the visible part starts at 0 and the
		// box at -12, the left is cut by 12 points; 8 or less is let pass. The lower edge isn't
		// asked, and one figure can give up to three lines.
		for (auto [side, over] :
			 {std::pair("left", seen.x - box.x), {"right", box.right() - seen.right()}, {"top", box.top() - seen.top()}})
			if (over > overlap)
				faults.push_back("the figure in " + path + " is cut at its " + side + " by " + std::to_string(std::lround(over)) +
								 " points");
	}
};

} // namespace

std::vector<std::string> findLookFaults(const Node &screen)
{
	LookSearch search;
	Size size = director().screen().realSize;
	search.look(screen, {0, 0, size.width, size.height}, screen.getName());
	return search.faults;
}

} // namespace game
