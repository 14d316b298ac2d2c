/*
 * Fits a band to its title. A new size, a change of children and entering all lead to fit(), which
 * measures the words, sets the width and places both children. RibbonTitle sits on the label and
 * drops the old room through forgetTitle() when the string differs. The flag fitting_ is shared by
 * these paths, so that sizes set during the work start no second fit.
 */
#include "engine/layout/Ribbon.h"

#include "engine/draw/Sprite.h"
#include "engine/layout/Kinds.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace engine {

namespace {

const auto ribbon = layoutKind<Ribbon>("Ribbon");

constexpr double ends = 90;   // of the band, beside the words
constexpr double margin = 80; // of the parent, beside the band
constexpr double raised = 5;  // the middle of the band's face, above the picture's
constexpr int mostLines = 2;

struct RibbonTitle : View {
	using View::View;
	bool onSetString(const std::string &text) override
	{
		auto &title = static_cast<Label &>(node);
		if (auto band = dynamic_cast<Ribbon *>(node.getParent()); band && text != title.getString())
			band->forgetTitle(title);
		return false;
	}
};

} // namespace

void Ribbon::setContentSize(Size size)
{
	// Only a size from outside counts as the given one; a size set while fitting would otherwise
	// become the new minimum.
	if (!fitting_)
		given_ = size;
	Node::setContentSize(size);
	if (!fitting_)
		fit();
}

void Ribbon::forgetTitle(Label &title)
{
	bool before = std::exchange(fitting_, true);
	title.setDimensions(0, 0);
	fitting_ = before;
}

void Ribbon::onChildrenChanged()
{
	fit();
}

void Ribbon::fit()
{
	Ref<Label> title;
	Ref<Sprite> band;
	for (auto &child : getChildren()) {
		if (auto label = dynamic_cast<Label *>(child.get()); label && !title)
			title = Ref<Label>(label);
		else if (auto sprite = dynamic_cast<Sprite *>(child.get()); sprite && !band)
			band = Ref<Sprite>(sprite);
	}
	if (fitting_ || !title || !band || !alive())
		return;
	fitting_ = true;
	title->as<RibbonTitle>();
	// Given 380 in a parent of 640, this is max(380, 560) = 560, which leaves 470 for the words.
	double widest = getParent() ? std::max(given_.width, getParent()->getContentSize().width - margin) : given_.width;
	TextDefinition definition = title->getDefinition();
	definition.dimensions = {};
	definition.overflow = Overflow::none;
	Size text = measure(title->getString(), definition);
	double line = text.height, higher = 0;
	if (text.width <= widest - ends) {
		title->setDimensions(0, 0);
	} else {
		definition.dimensions = {widest - ends, 0};
		text = measure(title->getString(), definition);
		// The half line allows for rounding: with lines of 40 the limit is 100, so two lines (80)
		// pass and three (120) are held to 80.
		bool fits = text.height < line * (mostLines + 0.5);
		double height = fits ? text.height : line * mostLines; // what needs more lines gets smaller
		title->setDimensions(widest - ends, fits ? 0 : height);
		higher = height - line;
	}
	Size size{std::clamp(text.width + ends, given_.width, widest), given_.height};
	Node::setContentSize(size);
	// Only the band gets the extra height; the node keeps its given height.
	band->setContentSize(size.width, size.height + higher);
	band->setAnchorPoint({0.5, 0});
	band->setPosition(size.width / 2, 0);
	title->setAnchorPoint({0.5, 0.5});
	title->setPosition(size.width / 2, (size.height + higher) / 2 + raised);
	fitting_ = false;
}

void Ribbon::copyTo(Node &copy) const
{
	Node::copyTo(copy);
	static_cast<Ribbon &>(copy).given_ = given_;
}

} // namespace engine
