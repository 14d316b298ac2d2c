/*
 * Connects a text and its definition with the layout made from them and the picture that draws it.
 * Setters pass through change() or straight to layOutAgain(), which tells the listener, fills
 * layout_, resets the picture, adjusts the node's size and tells the listener again. Subclasses
 * step in through virtual methods: compose() decides what is laid out, sizeChanged() whether the
 * node takes the text's size, and textOrigin() where the block stands in the node. Drawing and hit
 * tests read the stored layout_, so anything that affects the text must lay it out again.
 */
#include "engine/text/Label.h"

#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/text/FontModelMgr.h"
#include "engine/text/Fonts.h"
#include "engine/text/NumberFont.h"
#include "engine/text/StyledText.h"

namespace engine {

Label::Label()
{
	setAnchorPoint({0.5, 0.5});
}

Label::~Label() = default;

Label::Label(std::string_view text, double size, std::string_view font) : text_(text)
{
	definition_.style.size = size;
	definition_.style.font = font;
	if (Fonts::isDrawn(font))
		fonts().applyDrawn(font, definition_.style);
	setAnchorPoint({0.5, 0.5});
	// Virtual calls made while this constructor runs end at Label's own versions, even when a Text
	// or RichText is being built.
	layOutAgain();
}

// Uses asked_ as the place in the list of views, so a nested call carries on where the outer one
// stands. With views A and B, a setString from inside A finds asked_ at 1, asks B and then writes
// the label. Restore puts asked_ back on every way out, so the outer call goes on correctly. A
// view that returns true has dealt with the text, and the label stays as it is.
void Label::setString(const std::string &text)
{
	size_t before = asked_;
	struct Restore {
		size_t &asked, before;
		~Restore() { asked = before; }
	} restore{asked_, before};
	while (asked_ < getViews().size()) {
		auto view = getViews()[asked_++];
		if (view->onSetString(text))
			return;
	}
	change(text_, text);
}

template <class T> void Label::change(T &field, const T &value)
{
	if (field == value)
		return;
	field = value;
	layOutAgain();
}

// The listener runs foreign code in the middle of this method, so self holds the label until the
// end even if that code lets go of it.
void Label::layOutAgain()
{
	Ref<Node> self(this);
	auto tell = [this](RichEvent event) {
		if (!listener_.second)
			return;
		// A copy, because the listener may set another one while it runs, which would destroy the
		// function being executed.
		auto listener = listener_;
		if (!listener.first.expired())
			listener.second(*this, event);
	};
	tell(RichEvent::before);
	// A refused number may leave layout_ half written, which does no harm because compose() then
	// replaces it as a whole.
	if (!NumberFont::layOutNumber(text_, definition_, layout_)) // in place: most texts that change while one plays are numbers
		layout_ = compose();
	picture_.textChanged();
	sizeChanged();
	moved();
	tell(RichEvent::after);
}

TextLayout Label::compose() const
{
	return layOut(text_, definition_);
}

void Label::setDebugBounds(bool on)
{
	bounds_ = on;
	picture_.textChanged();
	moved();
}

void Label::setFont(std::string_view name, double size)
{
	auto &style = definition_.style;
	if (style.font == name && style.size == size)
		return;
	style.font = name;
	style.size = std::clamp(size, 1.0, 500.0);
	// After name and size are set, since a drawn font overwrites the size asked for with its own.
	if (Fonts::isDrawn(name))
		fonts().applyDrawn(name, style);
	layOutAgain();
}

// How a label looked before its first font model: as its layout gave it. What a model leaves out is taken from here.
struct StyleBeforeModels : View {
	using View::View;
	// Empty until setFontModelName() first needs it, then kept for the label's further models.
	std::optional<TextStyle> style;
};

void Label::setFontModelName(std::string_view name)
{
	auto *model = FontModelMgr::getInstance().find(name);
	model_ = model ? name : "NONE";
	if (!model && !has<StyleBeforeModels>())
		return;
	// The five fields start from the remembered style and not from the last model, so models don't
	// pile up: if the first sets size 30 on a label of 20 and the second sets no size, the label
	// is back at 20. Bold, shadow and the other fields keep their present values. All of it goes
	// through one change(), hence one layout at most.
	auto &before = as<StyleBeforeModels>()->style;
	if (!before)
		before = definition_.style;
	TextStyle style = definition_.style;
	style.font = before->font;
	style.color = before->color;
	style.size = before->size;
	style.lineHeight = before->lineHeight;
	style.outline = before->outline;
	if (model)
		model->applyTo(style);
	change(definition_.style, style);
}

void Label::setTextColor(Color color)
{
	change(definition_.style.color, color);
}
void Label::setBold(bool bold)
{
	change(definition_.style.bold, bold);
}

void Label::setAlignment(HAlign horizontal, VAlign vertical)
{
	if (definition_.hAlign == horizontal && definition_.vAlign == vertical)
		return;
	definition_.hAlign = horizontal;
	definition_.vAlign = vertical;
	layOutAgain();
}

void Label::setDimensions(Size dimensions)
{
	// Negative sizes become 0, which means that this side is free.
	change(definition_.dimensions, {std::max(0.0, dimensions.width), std::max(0.0, dimensions.height)});
}
void Label::setOverflow(Overflow overflow)
{
	change(definition_.overflow, overflow);
}
void Label::setWrap(bool wrap)
{
	change(definition_.wrap, wrap);
}
void Label::setLineSpacing(double points)
{
	change(definition_.lineSpacing, points);
}
void Label::setLetterSpacing(double points)
{
	change(definition_.letterSpacing, points);
}
void Label::setHtml(bool html)
{
	change(definition_.html, html);
}
void Label::setDefinition(const TextDefinition &definition)
{
	change(definition_, definition);
}

void Label::enableOutline(Color color, double width)
{
	change(definition_.style.outline, {color, std::max(0.0, width)});
}
void Label::enableShadow(Color color, Point offset, double blur)
{
	change(definition_.style.shadow, {TextStyle::Shadow{color, offset, std::max(0.0, blur)}});
}
void Label::enableGlow(Color color, double width)
{
	change(definition_.style.glow, {color, std::max(0.0, width)});
}
void Label::enableGradient(Color top, Color bottom)
{
	change(definition_.style.gradient, {{top, bottom}});
}
void Label::enableUnderline(bool on)
{
	change(definition_.style.underline, on);
}
void Label::enableStrike(bool on)
{
	change(definition_.style.strike, on);
}

void Label::disableEffect()
{
	// Changes a copy, so that all the resets cost one layout, or none if no effect was on.
	TextStyle style = definition_.style;
	style.outline = style.hollow = style.glow = {};
	style.shadow.reset();
	style.gradient.reset();
	style.underline = style.strike = false;
	change(definition_.style, style);
}

void Label::setRichListener(const Owner &owner, std::function<void(Label &, RichEvent)> listener)
{
	listener_ = {owner.life(), std::move(listener)};
}

std::vector<Label::MetaInfo> Label::getMetaInfos() const
{
	double f = hasDirector() ? director().screen().labelScaleFactor : 1;
	std::vector<MetaInfo> infos;
	Point at = textOrigin();
	// Boxes are relative to the text's block, so its origin is added before scaling: with a factor
	// of 2, x 10 in a block at 5 gives 30.
	for (auto &box : layout_.boxes)
		infos.push_back({layout_.elements[box.element],
						 {(box.area.x + at.x) * f, (box.area.y + at.y) * f, box.area.width * f, box.area.height * f}});
	return infos;
}

// The first box that holds the point wins. The pointer leads into layout_ and is good only until
// the next layout.
const TextElement *Label::elementAt(Point inNode) const
{
	for (auto &box : layout_.boxes)
		if (box.area.contains(inNode - textOrigin()))
			return &layout_.elements[box.element];
	return nullptr;
}

void Label::draw(Painter &painter, const DrawState &state, bool changed)
{
	picture_.draw(painter, state, changed, layout_, textOrigin());
	if (!bounds_)
		return;
	Size size = getContentSize();
	Rect sides[] = {
		{0, 0, size.width, 1}, {0, size.height - 1, size.width, 1}, {0, 0, 1, size.height}, {size.width - 1, 0, 1, size.height}};
	for (auto &side : sides) {
		Vertex *to = painter.quads(state.material(nullptr), 1);
		for (Point corner : {Point{side.x, side.y}, {side.right(), side.y}, {side.x, side.top()}, {side.right(), side.top()}}) {
			Point at = state.world(corner);
			*to++ = {float(at.x), float(at.y), Vertex::plain, 0, state.tintOf({0, 255, 0, 255})};
		}
	}
}

void Label::copyTo(Node &copy) const
{
	Widget::copyTo(copy);
	auto &label = static_cast<Label &>(copy);
	label.text_ = text_;
	label.model_ = model_;
	label.definition_ = definition_;
	if (auto before = has<StyleBeforeModels>())
		label.as<StyleBeforeModels>()->style = before->style;
	// Last, as the layout reads the fields copied above.
	label.layOutAgain();
}

void Label::onDispose()
{
	listener_ = {};
	Widget::onDispose();
}

// --- Text

void Text::setAdapted(bool adapted)
{
	adapted_ = adapted;
	sizeChanged();
}

void Text::setContentSize(Size size)
{
	if (adapted_ || size == getContentSize())
		return;
	Node::setContentSize(size);
	layOutAgain(); // pictures in the text go with it
}

void Text::sizeChanged()
{
	if (adapted_)
		Label::sizeChanged();
}

// Shares out the space left around the text. With 120 units free, the horizontal places 0, 1 and 2
// give 0, 60 and 120; the vertical ones run the other way because y points up. A text larger than
// the node gives negative space and sticks out.
Point Text::textOrigin() const
{
	if (adapted_)
		return {};
	auto &definition = getDefinition();
	auto share = [](int place) { return place / 2.0; };
	Size free{getContentSize().width - layout().size.width, getContentSize().height - layout().size.height};
	return {free.width * share(int(definition.hAlign)), free.height * (1 - share(int(definition.vAlign)))};
}

void Text::copyTo(Node &copy) const
{
	auto &text = static_cast<Text &>(copy);
	// Before Label::copyTo(), whose layout calls sizeChanged() and reads this flag there.
	text.adapted_ = adapted_;
	Label::copyTo(copy);
	if (!adapted_)
		text.Node::setContentSize(getContentSize());
}

// --- RichText

void RichText::pushBackElement(Element element)
{
	elements_.push_back(std::move(element));
	layOutAgain();
}

void RichText::removeAllElements()
{
	elements_.clear();
	layOutAgain();
}

void RichText::setContentSize(Size size)
{
	Text::setContentSize(size);
	// Only the width limits the text; height 0 lets it grow downwards by as many lines as it
	// needs.
	if (!isAdapted())
		setDimensions(size.width, 0);
}

TextLayout RichText::compose() const
{
	StyledText text;
	for (auto &element : elements_) {
		text.characters += toCharacters(element.text);
		TextStyle style = getDefinition().style;
		style.font = element.font;
		style.size = std::clamp(element.size, 1.0, 500.0);
		style.color = element.color;
		style.color.a = element.opacity;
		// A run stores where it ends, so the characters must be appended first: "ab" and "cde"
		// give the ends 2 and 5 with styles 0 and 1.
		text.runs.push_back({text.characters.size(), text.styles.size()});
		text.styles.push_back(std::move(style));
	}
	return layOut(text, getDefinition());
}

void RichText::copyTo(Node &copy) const
{
	// Before Text::copyTo(), because the layout made in there composes the copy from its elements.
	static_cast<RichText &>(copy).elements_ = elements_;
	Text::copyTo(copy);
}

} // namespace engine
