#include "engine/text/Label.h"

#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/text/FontModelMgr.h"

namespace engine {

Label::Label(std::string_view text, double size, std::string_view font) : text_(text)
{
	definition_.style.size = size;
	definition_.style.font = font;
	setAnchorPoint({0.5, 0.5});
	layOutAgain();
}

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

void Label::layOutAgain()
{
	Ref<Node> self(this);
	auto tell = [this](RichEvent event) {
		auto listener = listener_;
		if (listener.second && !listener.first.expired())
			listener.second(*this, event);
	};
	tell(RichEvent::before);
	layout_ = layOut(text_, definition_);
	picture_.textChanged();
	sizeChanged();
	moved();
	tell(RichEvent::after);
}

void Label::setFont(std::string_view name, double size)
{
	auto &style = definition_.style;
	if (style.font == name && style.size == size)
		return;
	style.font = name;
	style.size = std::clamp(size, 1.0, 500.0);
	layOutAgain();
}

void Label::setFontModelName(std::string_view name)
{
	auto *model = FontModelMgr::getInstance().find(name);
	model_ = model ? name : "NONE";
	if (!model)
		return;
	TextStyle style = definition_.style;
	model->applyTo(style);
	change(definition_.style, style);
}

void Label::setTextColor(Color color) { change(definition_.style.color, color); }
void Label::setBold(bool bold) { change(definition_.style.bold, bold); }

void Label::setAlignment(HAlign horizontal, VAlign vertical)
{
	if (definition_.hAlign == horizontal && definition_.vAlign == vertical)
		return;
	definition_.hAlign = horizontal;
	definition_.vAlign = vertical;
	layOutAgain();
}

void Label::setDimensions(Size dimensions) { change(definition_.dimensions, {std::max(0.0, dimensions.width), std::max(0.0, dimensions.height)}); }
void Label::setOverflow(Overflow overflow) { change(definition_.overflow, overflow); }
void Label::setWrap(bool wrap) { change(definition_.wrap, wrap); }
void Label::setLineSpacing(double points) { change(definition_.lineSpacing, points); }
void Label::setLetterSpacing(double points) { change(definition_.letterSpacing, points); }
void Label::setHtml(bool html) { change(definition_.html, html); }
void Label::setDefinition(const TextDefinition &definition) { change(definition_, definition); }

void Label::enableOutline(Color color, double width) { change(definition_.style.outline, {color, std::max(0.0, width)}); }
void Label::enableShadow(Color color, Point offset, double blur) { change(definition_.style.shadow, {TextStyle::Shadow{color, offset, std::max(0.0, blur)}}); }
void Label::enableGlow(Color color, double width) { change(definition_.style.glow, {color, std::max(0.0, width)}); }
void Label::enableGradient(Color top, Color bottom) { change(definition_.style.gradient, {{top, bottom}}); }
void Label::enableUnderline(bool on) { change(definition_.style.underline, on); }
void Label::enableStrike(bool on) { change(definition_.style.strike, on); }

void Label::disableEffect()
{
	TextStyle style = definition_.style;
	style.outline = style.hollow = style.glow = {};
	style.shadow.reset();
	style.gradient.reset();
	style.underline = style.strike = false;
	change(definition_.style, style);
}

void Label::setRichListener(const Owner &owner, std::function<void(Label &, RichEvent)> listener) { listener_ = {owner.life(), std::move(listener)}; }

std::vector<Label::MetaInfo> Label::getMetaInfos() const
{
	double f = hasDirector() ? director().screen().labelScaleFactor : 1;
	std::vector<MetaInfo> infos;
	Point at = textOrigin();
	for (auto &box : layout_.boxes)
		infos.push_back({layout_.elements[box.element], {(box.area.x + at.x) * f, (box.area.y + at.y) * f, box.area.width * f, box.area.height * f}});
	return infos;
}

const TextElement *Label::elementAt(Point inNode) const
{
	for (auto &box : layout_.boxes)
		if (box.area.contains(inNode - textOrigin()))
			return &layout_.elements[box.element];
	return nullptr;
}

void Label::draw(Painter &painter, const DrawState &state, bool changed) { picture_.draw(painter, state, changed, layout_, textOrigin()); }

void Label::copyTo(Node &copy) const
{
	Widget::copyTo(copy);
	auto &label = static_cast<Label &>(copy);
	label.text_ = text_;
	label.model_ = model_;
	label.definition_ = definition_;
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
	if (!adapted_)
		Node::setContentSize(size);
}

void Text::sizeChanged()
{
	if (adapted_)
		Label::sizeChanged();
}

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
	text.adapted_ = adapted_;
	Label::copyTo(copy);
	if (!adapted_)
		text.Node::setContentSize(getContentSize());
}

} // namespace engine
