/*
 * Registers the words that layouts may use for widgets, from plain touch settings to scrolling
 * lists and containers that arrange their children. Each constant gives a kind its name, the kind
 * it builds on and a setter for every word; registration happens while the constants are
 * initialised, from top to bottom. The setters hand the value that was read to the widget, or, for
 * the lettering of a button, to its title. Row, Column and Grid make the same class as Container
 * and differ only in the flow they are made with.
 */
#include "engine/layout/Container.h"
#include "engine/layout/Kinds.h"
#include "engine/layout/TextSettings.h"
#include "engine/text/Fonts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ListView.h"
#include "engine/widget/PageView.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/Slider.h"
#include "engine/widget/TitleLook.h"

// What can be touched, and what holds others, in layouts.
namespace engine {

namespace {

// The words for touch that the kinds below build on by naming Widget, directly or through another
// kind such as Panel. It stands first because constants in one file are initialised in the order
// they are written.
const auto widget = layoutKind<Widget>("Widget")
						.set("touch", [](Widget &w, bool on) { w.setTouchEnabled(on); })
						.set("swallow", [](Widget &w, bool on) { w.setSwallowTouches(on); })
						.set("enabled", [](Widget &w, bool on) { w.setEnabled(on); });

// The ground takes a pair of colours; a picture is a separate word and leaves them as they are.
const auto panel = layoutKind<Panel>("Panel", "Widget")
					   .set("ground",
							[](Panel &p, std::pair<Color, Color> colors) {
								// The opacity is set to full along with the colours, so a lower
								// one set before doesn't outlast this word.
								p.setBackGroundColor(colors.first, colors.second), p.setBackGroundOpacity(255);
							})
					   .set("picture", [](Panel &p, const std::string &name) { p.setBackGroundPicture(name); });

// A button's title takes what a text takes, so that the styles of texts serve both.
const auto button =
	layoutKind<Button>("Button", "Widget")
		.set("picture", [](Button &b, const std::string &name) { b.loadTexture(Button::normal, name); })
		.set("turnedPicture", // one that points somewhere: turned where a text begins at the right
			 [](Button &b, const std::string &name) {
				 // The picture is loaded before its renderer is asked for. The flip is set both
				 // ways, true or false, from the direction of the fonts at the moment the word is
				 // applied; nothing here turns it again when that direction changes later.
				 b.loadTexture(Button::normal, name), b.getRenderer(Button::normal)->setFlippedX(fonts().isRightToLeft());
			 })
		.set("pressed", [](Button &b, const std::string &name) { b.loadTexture(Button::pressed, name); })
		.set("disabled", [](Button &b, const std::string &name) { b.loadTexture(Button::disabled, name); })
		.set("model", [](Button &b, const std::string &name) { b.getTitleRenderer()->setFontModelName(name); })
		.set("font", [](Button &b, const std::string &name) { b.getTitleRenderer()->setFontName(name); })
		.set("size", [](Button &b, double size) { b.getTitleRenderer()->setFontSize(size); })
		.set("color", [](Button &b, Color color) { b.getTitleRenderer()->setTextColor(color); })
		.pick("valign", {{"top", VAlign::top}, {"middle", VAlign::centre}, {"bottom", VAlign::bottom}},
			  [](Button &b, VAlign align) { b.getTitleRenderer()->setVAlign(align); })
		.set("bold", [](Button &b, bool bold) { b.getTitleRenderer()->setBold(bold); })
		.set("outline", [](Button &b, TextStyle::Line line) { b.getTitleRenderer()->enableOutline(line.color, line.width); })
		.set("shadow",
			 [](Button &b, TextStyle::Shadow shadow) {
				 // Colour, offset and blur come from the same reading as a label's shadow, so
				 // "ink" alone means an offset of 0,-2 here too.
				 b.getTitleRenderer()->enableShadow(shadow.color, shadow.offset, shadow.blur);
			 })
		.set("text", [](Button &b,
						const LabelText &text) { text.plain.empty() ? b.setTitleText("") : text.showOn(*b.getTitleRenderer()); })
		.set("disabledColor",
			 [](Button &b, Color color) { b.as<TitleLook>()->disabled = color, b.setBright(b.isBright()); }) // of its title
		.set("sound",
			 [](Button &b, const std::string &cue) { b.enableClickSound(!cue.empty() && cue != "no"), b.setSoundName(cue); })
		.set("pressLook", [](Button &b, bool on) { b.enableClickAction(on); });

// The word "picture" recurs in many kinds, but each has its own setter: here it loads the view's
// single texture, while for a button it loads the normal state.
const auto imageView = layoutKind<ImageView>("ImageView", "Widget").set("picture", [](ImageView &v, const std::string &name) {
	v.loadTexture(name);
});

// Builds on ImageView and adds a separate word for what lies behind. The direction is chosen by
// name: four straight ones, called after the side that the bar starts from, and two round ones.
const auto bar = layoutKind<ProgressBar>("ProgressBar", "ImageView")
					 .set("back", [](ProgressBar &b, const std::string &name) { b.setBackground(name); })
					 .pick("from",
						   {{"left", ProgressBar::fromLeft},
							{"right", ProgressBar::fromRight},
							{"bottom", ProgressBar::fromBottom},
							{"top", ProgressBar::fromTop},
							{"clock", ProgressBar::clockwise},
							{"counterClock", ProgressBar::counterClockwise}},
						   [](ProgressBar &b, ProgressBar::Direction direction) { b.setDirection(direction); })
					 .set("cut", [](ProgressBar &b, bool cut) { b.setCut(cut); })
					 .set("percent", [](ProgressBar &b, double percent) { b.setPercent(percent); });

// Two pictures make up the box: "picture" is the background and "tick" the cross on it.
const auto checkBox = layoutKind<CheckBox>("CheckBox", "Widget")
						  .set("picture", [](CheckBox &b, const std::string &name) { b.loadTexture(CheckBox::background, name); })
						  .set("tick", [](CheckBox &b, const std::string &name) { b.loadTexture(CheckBox::cross, name); })
						  .set("selected", [](CheckBox &b, bool selected) { b.setSelected(selected); });

// Three pictures, each loaded into a part of its own: the bar, the progress and the ball. The
// words are independent, so a layout may replace one and leave the others.
const auto slider = layoutKind<Slider>("Slider", "Widget")
						.set("picture", [](Slider &s, const std::string &name) { s.loadTexture(Slider::bar, name); })
						.set("progress", [](Slider &s, const std::string &name) { s.loadTexture(Slider::progress, name); })
						.set("ball", [](Slider &s, const std::string &name) { s.loadTexture(Slider::ball, name); })
						.set("percent", [](Slider &s, double percent) { s.setPercent(percent); });

using Mode = TextField::Mode;
// The hint is read as a LabelText and shown on a label of its own, whereas "text" is a plain
// string that becomes the content of the field. The side is passed as a number, -1 for left, 0 for
// center and 1 for right, not as the HAlign that labels take. "size" is the size of the letters,
// not of the field.
const auto field =
	layoutKind<TextField>("TextField", "Widget")
		.set("size", [](TextField &f, double size) { f.setFontSize(size); })
		.set("color", [](TextField &f, Color color) { f.setFontColor(color); })
		.set("hint", [](TextField &f, const LabelText &text) { text.showOn(*f.getHint()); })
		.set("hintColor", [](TextField &f, Color color) { f.setPlaceHolderColor(color); })
		.set("most", [](TextField &f, int characters) { f.setMaxLength(characters); })
		.pick("align", {{"left", -1}, {"center", 0}, {"right", 1}}, [](TextField &f, int side) { f.setHAlign(side); })
		.pick("mode", {{"any", Mode::any}, {"numeric", Mode::numeric}, {"sentences", Mode::sentences}, {"name", Mode::name}},
			  [](TextField &f, Mode mode) { f.setInputMode(mode); })
		.set("password", [](TextField &f, bool password) { f.setPassword(password); })
		.set("text", [](TextField &f, const std::string &text) { f.setString(text); });
// Takes the words of a text field and adds a picture, which is set as the background.
const auto editBox = layoutKind<EditBox>("EditBox", "TextField").set("picture", [](EditBox &b, const std::string &name) {
	b.setBackground(name);
});

// Builds on Panel, so a ground or picture can be given as well. "inner" is the size of the
// container that is scrolled, apart from the size of the view itself.
const auto scroll = layoutKind<ScrollView>("ScrollView", "Panel")
						.pick("direction",
							  {{"none", ScrollView::none},
							   {"vertical", ScrollView::vertical},
							   {"horizontal", ScrollView::horizontal},
							   {"both", ScrollView::both}},
							  [](ScrollView &v, ScrollView::Direction direction) { v.setDirection(direction); })
						.set("bounce", [](ScrollView &v, bool on) { v.setBounceEnabled(on); })
						.set("inertia", [](ScrollView &v, bool on) { v.setInertiaEnabled(on); })
						.set("inner", [](ScrollView &v, Size size) { v.setInnerContainerSize(size); });
// The gap is one number, since it is the margin between items; a container takes two for the same
// word.
const auto list =
	layoutKind<ListView>("ListView", "ScrollView").set("gap", [](ListView &v, double gap) { v.setItemsMargin(gap); });
// Adds no words of its own; it has those of ListView and, through it, of ScrollView and Panel.
const auto pages = layoutKind<PageView>("PageView", "ListView");

using Align = Container::Align;

// Returns a plain node reference, so that the makers of the four kinds below have the same result
// type. Each of them wraps this call in a function without arguments that fixes the flow.
Ref<Node> flowing(Container::Flow flow)
{
	return make<Container>(flow);
}

// The third argument replaces the usual way of making the node, because a container needs its flow
// when it is constructed. A gap has two parts, across x and along y. "fixed" is passed on the
// other way round: fixed=true means that the container doesn't follow its children.
const auto container = layoutKind<Container>("Container", "Panel", [] { return flowing(Container::Flow::none); })
						   .set("gap", [](Container &c, Point gap) { c.setSpacing(gap.x, gap.y); })
						   .set("pad", [](Container &c, Insets pad) { c.setPadding(pad); })
						   .set("columns", [](Container &c, int columns) { c.setColumns(columns); })
						   .pick("align", {{"start", Align::start}, {"center", Align::centre}, {"end", Align::end}},
								 [](Container &c, Align align) { c.setAlign(align); })
						   .pick("across", {{"start", Align::start}, {"center", Align::centre}, {"end", Align::end}},
								 [](Container &c, Align align) { c.setAcross(align); })
						   .set("reversed", [](Container &c, bool reversed) { c.setReversed(reversed); })
						   .set("fixed", [](Container &c, bool fixed) { c.setFollowsChildren(!fixed); });
// Row, Column and Grid name Container as their base, so the words above needn't be repeated. A new
// flow would need only a line like these.
const auto row = layoutKind<Container>("Row", "Container", [] { return flowing(Container::Flow::row); });
const auto column = layoutKind<Container>("Column", "Container", [] { return flowing(Container::Flow::column); });
// The same class again, so "columns" is a word of the base kind and not of the grid alone.
const auto grid = layoutKind<Container>("Grid", "Container", [] { return flowing(Container::Flow::grid); });

} // namespace

} // namespace engine
