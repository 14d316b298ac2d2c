#include "app/play/LookCheck.h"

#include "engine/draw/Sprite.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>
#include <cctype>

namespace game {

namespace {

constexpr double slack = 8; // points that a shadow or a feather may reach over

Rect worldBox(const Node &space, const Rect &in)
{
	Point a = space.toWorld({in.x, in.y}), b = space.toWorld({in.right(), in.top()});
	return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

Rect common(const Rect &a, const Rect &b)
{
	double left = std::max(a.x, b.x), low = std::max(a.y, b.y);
	return {left, low, std::max(0.0, std::min(a.right(), b.right()) - left), std::max(0.0, std::min(a.top(), b.top()) - low)};
}

bool saysNumber(const Node &node)
{
	if (!node.isVisible())
		return false;
	if (auto label = dynamic_cast<const Label *>(&node))
		return std::ranges::any_of(label->getString(), [](unsigned char c) { return std::isdigit(c); });
	auto says = [](const Ref<Node> &child) { return saysNumber(*child); };
	return std::ranges::any_of(node.getParts(), says) || std::ranges::any_of(node.getChildren(), says);
}

bool isYellow(const Button &button)
{
	return std::ranges::any_of(button.getParts(), [](const Ref<Node> &part) {
		auto picture = dynamic_cast<const Sprite *>(part.get());
		return picture && picture->isVisible() && picture->getSpriteFrame() &&
			   picture->getSpriteFrame()->name.starts_with("btn_yellow");
	});
}

class Search {
public:
	std::vector<std::string> faults;

	void look(const Node &node, Rect seen, const std::string &path)
	{
		if (!node.isVisible() || node.getOpacity() < 10)
			return;
		if (node.isClippingEnabled())
			seen = common(seen, worldBox(node, {0, 0, node.getContentSize().width, node.getContentSize().height}));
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
		if (!figure.hasBones() || !figure.getParent())
			return;
		Point feet = figure.toWorld({0, 0});
		bool isStanding = feet.x > seen.x && feet.x < seen.right() && feet.y > seen.y - slack && feet.y < seen.top();
		if (!isStanding)
			return;
		Rect box = worldBox(*figure.getParent(), figure.getDrawnBox());
		for (auto [side, over] :
			 {std::pair("left", seen.x - box.x), {"right", box.right() - seen.right()}, {"top", box.top() - seen.top()}})
			if (over > slack)
				faults.push_back("the figure in " + path + " is cut at its " + side + " by " + std::to_string(std::lround(over)) +
								 " points");
	}
};

} // namespace

std::vector<std::string> findLookFaults(const Node &screen)
{
	Search search;
	Size size = director().screen().realSize;
	search.look(screen, {0, 0, size.width, size.height}, screen.getName());
	return search.faults;
}

} // namespace game
