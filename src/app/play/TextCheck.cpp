#include "app/play/TextCheck.h"

#include "app/common/ui/labelDecorations.h"
#include "app/game/commonView/lists/ScrollRect.h"
#include "app/play/worldRect.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

#include <bit>
#include <optional>

namespace game {

namespace {

constexpr double slack = 3;          // points that edges and shadows may reach over
constexpr double tooSmall = 0.6;     // of the size that was meant
constexpr double tooMuchCover = 0.2; // of the smaller text
// How much lighter or darker than their ground letters are, as a quotient: plain ones, and those with an edge around them.
// Large letters with a thick edge are read by that edge.
constexpr double leastContrast = 4, leastContrastWithEdge = 1.6, largeSize = 36, thickEdge = 4;

struct ShownText {
	const Label *node;
	std::string name, text;
	Rect place;          // in the world
	uint32_t hidden = 0; // of the points that are looked at, a bit each
	std::string hiddenBy = {};
	bool isFading = false;     // at the end of a list
	const Node *map = nullptr; // that it is on: a drag brings it out from under what stands before the map
};
constexpr int lookedAt[] = {8, 3}; // points in a row, and rows

double area(const Rect &rect)
{
	return rect.width * rect.height;
}

// The text's block in its label, which may be larger or smaller.
Rect textIn(const Label &label)
{
	Size size = label.getContentSize(), room = label.getDimensions();
	TextDefinition definition = label.getDefinition();
	definition.dimensions = {};
	definition.overflow = Overflow::none;
	Size text = measure(label.getString(), definition);
	if (room.width > 0 && definition.wrap && text.width > room.width) {
		definition.dimensions = {room.width, 0};
		text = measure(label.getString(), definition);
	}
	if (label.getOverflow() == Overflow::shrink && room.width > 0 && room.height > 0)
		text = {std::min(text.width, room.width), std::min(text.height, room.height)};
	double x = definition.hAlign == HAlign::left ? 0 : definition.hAlign == HAlign::right ? 1 : 0.5;
	double y = definition.vAlign == VAlign::bottom ? 0 : definition.vAlign == VAlign::top ? 1 : 0.5;
	return {(size.width - text.width) * x, (size.height - text.height) * y, text.width, text.height};
}

// From 0, black, to 1, white, as an eye sees it.
double lightOf(Color color)
{
	auto part = [](double value) {
		return value <= 0.04045 * 255 ? value / 255 / 12.92 : std::pow((value / 255 + 0.055) / 1.055, 2.4);
	};
	return 0.2126 * part(color.r) + 0.7152 * part(color.g) + 0.0722 * part(color.b);
}

double contrast(double a, double b)
{
	return (std::max(a, b) + 0.05) / (std::min(a, b) + 0.05);
}

// Everything on the screen but its texts, for as long as it lives.
class WithoutTexts {
public:
	explicit WithoutTexts(Node &screen) { hide(screen); }
	~WithoutTexts()
	{
		for (auto &[label, opacity] : hidden_)
			label->setOpacity(opacity);
	}

private:
	void hide(Node &node)
	{
		if (!node.isVisible())
			return;
		if (dynamic_cast<Label *>(&node)) {
			hidden_.emplace_back(Ref<Node>(&node), node.getOpacity());
			node.setOpacity(0);
		}
		for (auto &part : node.getParts())
			hide(*part);
		for (auto &child : node.getChildren())
			hide(*child);
	}
	std::vector<std::pair<Ref<Node>, double>> hidden_;
};

class TextSearch {
public:
	explicit TextSearch(const TextNeeds &needs) : needs_(needs) {}

	std::vector<std::string> faults;

	void look(const Node &node, Rect seen, double opacity, const std::string &path)
	{
		opacity *= node.getOpacity() / 255;
		if (!node.isVisible() || opacity < 0.05)
			return;
		if (node.has<ScrollRect>())
			map_ = &node;
		// Where the rest of a text comes with the next drag: a list, or what is touched and cuts its content.
		auto list = dynamic_cast<const ScrollView *>(&node);
		auto widget = dynamic_cast<const Widget *>(&node);
		isMoving_ |= node.has<ScrollRect>() || (list ? (list->getDirection() & ScrollView::horizontal) != 0
													 : widget && widget->isTouchEnabled() && node.isClippingEnabled());
		if (list) {
			constexpr double end = 30; // a little more than what fades
			bool isWide = list->getDirection() & ScrollView::horizontal, isHigh = list->getDirection() & ScrollView::vertical;
			Rect view = worldRect(node);
			double x = isWide ? end : 0, y = isHigh ? end : 0;
			firm_ = {view.x + x, view.y + y, view.width - 2 * x, view.height - 2 * y};
		}
		if (node.isClippingEnabled())
			seen = seen.intersect(worldRect(node));
		if (auto label = dynamic_cast<const Label *>(&node); label && !label->getString().empty())
			judge(*label, seen, path);
		else if (auto picture = dynamic_cast<const Sprite *>(&node); picture && opacity > 0.8)
			cover(*picture, seen, path);
		bool wasMoving = isMoving_;
		const Node *map = map_;
		std::optional<Rect> firm = firm_;
		NodeList below = node.getParts(); // they are drawn first
		below.insert(below.end(), node.getChildren().begin(), node.getChildren().end());
		for (auto &child : below) {
			look(*child, seen, opacity, child->getName().empty() ? path : child->getName());
			isMoving_ = wasMoving;
			map_ = map;
			firm_ = firm;
		}
	}

	// Of a box: only its title's ribbon may reach out.
	void askInside(const Node &box)
	{
		constexpr double ribbon = 115, edge = 12; // of two lines at most
		Size size = box.getContentSize();
		Rect room = worldRect(box, {-edge, -edge, size.width + 2 * edge, size.height + edge + ribbon});
		for (auto &text : texts_)
			if (text.node->isInside(box) && area(text.place.intersect(room)) < area(text.place) * 0.99)
				faults.push_back(said(text) + " stands outside its box");
	}

	// On the topmost picture that has edges of its own, like a plate or a card, a text stands with all its letters or not at all.
	void askFrame(const ShownText &text)
	{
		constexpr double blank = 0.2; // of a line's height, above and below its letters
		const Rect &block = text.place;
		double margin = std::min(block.height, text.node->getFontSize() * 1.4) * blank;
		Rect letters{block.x, block.y + margin, block.width, block.height - 2 * margin};
		for (auto frame = frames_.rbegin(); frame != frames_.rend(); ++frame) {
			Rect inside = letters.intersect(frame->place);
			if (area(inside) <= 0 || frame->place.height < letters.height)
				continue;
			double over = std::max(letters.width - inside.width, letters.height - inside.height);
			if (over > slack)
				faults.push_back(said(text) + " stands over the edge of " + frame->name);
			return;
		}
	}

	void compare()
	{
		constexpr int most = lookedAt[0] * lookedAt[1] / 4;
		for (const ShownText &text : texts_)
			if (std::popcount(text.hidden) > most)
				faults.push_back(said(text) + " is hidden behind " + text.hiddenBy);
		for (size_t i = 0; i < texts_.size(); i++)
			for (size_t j = i + 1; j < texts_.size(); j++) {
				if (texts_[i].map != texts_[j].map)
					continue;
				double covered = area(texts_[i].place.intersect(texts_[j].place));
				if (covered > tooMuchCover * std::min(area(texts_[i].place), area(texts_[j].place)))
					faults.push_back(said(texts_[i]) + " and " + said(texts_[j]) + " cover one another");
			}
	}

	// Against the screen without its texts.
	void askReadable(const Pixels &ground)
	{
		auto &screen = director().screen();
		double wide = screen.sizeInPixels.width / screen.contentScaleFactor, scale = ground.width / wide;
		double left = (screen.realSize.width - wide) / 2; // wide windows show more than the scene
		for (const ShownText &text : texts_) {
			TextStyle style = text.node->getDefinition().style;
			if (text.hidden || text.isFading || text.node->isHtml() ||
				(style.size >= largeSize && style.outline.width >= thickEdge))
				continue;
			double light = 0;
			int count = 0;
			for (int i = 0; i < lookedAt[0] * lookedAt[1]; i++) {
				auto x =
					static_cast<int>((text.place.x - left + text.place.width * (i % lookedAt[0] + 0.5) / lookedAt[0]) * scale);
				auto y = static_cast<int>(ground.height -
										  (text.place.y + text.place.height * (i / lookedAt[0] + 0.5) / lookedAt[1]) * scale);
				if (x < 0 || y < 0 || x >= ground.width || y >= ground.height)
					continue;
				light += lightOf(ground.colorAt(x, y));
				count++;
			}
			Color tint = text.node->getColor();
			auto tinted = [&](Color color) {
				return lightOf(Color{uint8_t(color.r * tint.r / 255), uint8_t(color.g * tint.g / 255),
									 uint8_t(color.b * tint.b / 255), 255});
			};
			double letters =
				style.gradient ? (tinted(style.gradient->first) + tinted(style.gradient->second)) / 2 : tinted(style.color);
			if (count == 0)
				continue;
			double found = contrast(letters, light / count),
				   least = style.outline.width >= 2 ? leastContrastWithEdge : leastContrast;
			if (found < least)
				faults.push_back(said(text) + " hardly stands out: " + std::to_string(found).substr(0, 3) + " of " +
								 std::to_string(least).substr(0, 3));
		}
	}

private:
	static std::string said(const ShownText &text) { return text.name + " \"" + text.text.substr(0, 40) + "\""; }

	// What is drawn after a text hides it where it is opaque.
	void cover(const Sprite &picture, const Rect &seen, const std::string &name)
	{
		constexpr int opaque = 200;
		Rect place = worldRect(picture).intersect(seen);
		if (picture.getMiddle().width > 0 && area(place) > 0)
			frames_.push_back({place, name});
		for (ShownText &text : texts_) {
			bool isDrawnLater = text.node->getGroupID() && !picture.getGroupID(); // with its group, before all others
			if (isDrawnLater || (text.map && text.map != map_) || area(text.place.intersect(place)) <= 0)
				continue;
			for (int i = 0; i < lookedAt[0] * lookedAt[1]; i++) {
				Point at{text.place.x + text.place.width * (i % lookedAt[0] + 0.5) / lookedAt[0],
						 text.place.y + text.place.height * (i / lookedAt[0] + 0.5) / lookedAt[1]};
				bool isInside = at.x > place.x && at.x < place.x + place.width && at.y > place.y && at.y < place.y + place.height;
				if (isInside && picture.pixelAt(picture.toNode(at)).a > opaque) {
					text.hidden |= 1u << i;
					text.hiddenBy = name;
				}
			}
		}
	}

	void judge(const Label &label, const Rect &seen, const std::string &name)
	{
		Rect block = textIn(label), place = worldRect(label, block), shown = place.intersect(seen);
		if (area(shown) <= 0)
			return;
		ShownText text{&label, name, label.getString(), shown};
		text.map = map_;
		text.isFading = firm_ && area(place.intersect(*firm_)) < area(place) * 0.99;
		Size screen = director().screen().realSize, room = label.getContentSize();
		bool goesToAndFro = label.has<scrollLabel>();
		if (!isMoving_ && !goesToAndFro && (place.x < -slack || place.x + place.width > screen.width + slack))
			faults.push_back(said(text) + " runs off the screen");
		else if (block.width > room.width + slack || block.height > room.height + slack)
			faults.push_back(said(text) + " does not fit into its room");
		askSize(label, said(text));
		if (needs_.isReadable && !isMoving_ && !text.isFading)
			askFrame(text);
		texts_.push_back(std::move(text));
	}

	void askSize(const Label &label, const std::string &said)
	{
		if (needs_.isReadable && label.getShrink() < tooSmall)
			faults.push_back(said + " got very small");
		double size = label.getFontSize() * label.getShrink() * (label.toWorld({0, 1}) - label.toWorld({0, 0})).length();
		if (size < needs_.least - 0.05)
			faults.push_back(said + " is only " + std::to_string(size).substr(0, 4) + " points high");
	}

	struct Frame {
		Rect place; // in the world
		std::string name;
	};
	TextNeeds needs_;
	std::vector<ShownText> texts_;
	std::vector<Frame> frames_; // in the order in which they are drawn
	bool isMoving_ = false;
	const Node *map_ = nullptr; // that the node stands on
	std::optional<Rect> firm_;  // where a list's content doesn't fade
};

} // namespace

std::vector<std::string> findTextFaults(Node &screen, const std::function<Pixels()> &draw, const TextNeeds &needs)
{
	TextSearch search(needs);
	Size size = director().screen().realSize;
	search.look(screen, {0, 0, size.width, size.height}, 1, screen.getName());
	if (needs.isReadable)
		search.compare();
	if (Ref<Node> box = screen.find("nodeMain");
		box && box->getContentSize().width > 0 && box->getContentSize().width < size.width)
		search.askInside(*box);
	if (needs.isReadable) {
		WithoutTexts plain(screen);
		search.askReadable(draw());
	}
	return search.faults;
}

} // namespace game
