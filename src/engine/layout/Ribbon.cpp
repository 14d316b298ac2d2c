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

// A new text is measured without the room that the last one was given.
struct RibbonTitle : View {
	using View::View;
	bool onSetString(const std::string &) override
	{
		static_cast<Label &>(node).setDimensions(0, 0);
		return false;
	}
};

} // namespace

void Ribbon::setContentSize(Size size)
{
	if (!fitting_)
		given_ = size;
	Node::setContentSize(size);
	if (!fitting_)
		fit();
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
		double most = line * mostLines;
		title->setDimensions(widest - ends, std::min(most, text.height) + 2); // what needs more lines gets smaller
		higher = std::min(most, text.height) - line;
	}
	Size size{std::clamp(text.width + ends, given_.width, widest), given_.height};
	Node::setContentSize(size);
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
