/*
 * Turns description tables into node trees. generateUINode() goes down the tree: it fills in the
 * options, has createUINode() build one node by its classname, names it and adds the children made
 * in the same way. createUINode() picks a builder for the kind and, except for Label and
 * LabelBMFont, has applyCommonAttr() set the shared options; panels and views get applyPanelAttr()
 * after that. The small readers at the top turn option values into colours, sizes and alignments,
 * with a fallback where one is missing.
 */
#include "app/common/helpers/CCSUICreator.h"

#include "app/common/helpers/animations.h"
#include "engine/base/Log.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/PageView.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/Slider.h"

#include <filesystem>
#include <stdexcept>

namespace game {

namespace {

// Channels are clamped to 0..255 and a missing one counts as 255, so {r = 300, g = 0} gives (255,
// 0, 255). Opacity isn't read from the table, and usual serves only when there is no colour at
// all.
Color colorOf(const Value &color, Color usual = {})
{
	if (!color)
		return usual;
	auto part = [&color](const char *name) { return uint8_t(std::clamp(color[name].toInt(255), 0, 255)); };
	return {part("r"), part("g"), part("b"), 255};
}

std::string path(const Value &options, const char *texture)
{
	return options[texture]["path"].toText();
}

Size sizeOf(const Value &options, const char *width = "width", const char *height = "height")
{
	return {options[width].toReal(), options[height].toReal()};
}

HAlign horizontal(const Value &alignment)
{
	// Unknown or missing alignments count as 1, and numbers other than 0 and 2 end up centred too.
	int side = CCSUICreator::transTextAlign(alignment).value_or(1);
	return side == 0 ? HAlign::left : side == 2 ? HAlign::right : HAlign::centre;
}

VAlign vertical(const Value &alignment)
{
	int side = CCSUICreator::transTextAlign(alignment).value_or(1);
	return side == 0 ? VAlign::top : side == 2 ? VAlign::bottom : VAlign::centre;
}

ScrollView::Direction directionOf(const Value &options)
{
	// Clamped before the cast, so that a number from data can't fall outside the enum's range;
	// without one the direction is vertical.
	return ScrollView::Direction(std::clamp(options["scrollDirection"].toInt(ScrollView::vertical), 0, int(ScrollView::both)));
}

// Each picture that a node shows of its own, for flips and nine-slices.
std::vector<Ref<Sprite>> picturesOf(Node &node)
{
	if (auto *sprite = dynamic_cast<Sprite *>(&node))
		return {Ref<Sprite>(sprite)};
	std::vector<Ref<Sprite>> pictures;
	for (const Ref<Node> &part : node.getParts())
		if (auto *sprite = dynamic_cast<Sprite *>(part.get()))
			pictures.emplace_back(sprite);
	return pictures;
}

Rect middleOf(const Value &options) // what stretches of a picture in nine parts
{
	return {options["capInsetsX"].toReal(), options["capInsetsY"].toReal(), options["capInsetsWidth"].toReal(),
			options["capInsetsHeight"].toReal()};
}

void placeLabel(Node &label, const Value &options)
{
	// Without an anchor a label is centred on its position, whereas applyCommonAttr() would keep
	// the anchor that the node already has.
	label.setAnchorPoint({options["anchorPointX"].toReal(0.5), options["anchorPointY"].toReal(0.5)});
	label.setPosition(options["x"].toReal(), options["y"].toReal());
}

Ref<Node> labelAtlas(const Value &options) // characters from the cells of a picture
{
	auto node = make<Node>();
	std::string file = path(options, "charMapFileData");
	auto texture = file.empty() ? nullptr : director().pictures().ownTexture(file);
	Size cell = sizeOf(options, "itemWidth", "itemHeight");
	std::string first = options["startCharMap"].toText(), text = options["stringValue"].toText();
	// Without a usable picture, first character or cell size the node stays empty. The check also
	// keeps the division below from a zero width.
	if (!texture || first.empty() || cell.width <= 0 || cell.height <= 0)
		return node;
	auto whole = make<Sprite>(texture);
	int columns = std::max(1, int(whole->getContentSize().width / cell.width));
	for (size_t i = 0; i < text.size(); i++) {
		// Cells are counted by byte from the first character of startCharMap, row by row. With "0"
		// as the first, 5 columns and cells of 20 x 30, '7' is place 7: column 2, row 1, so its
		// rect begins at (40, 30).
		int place = uint8_t(text[i]) - uint8_t(first[0]);
		// A character before the first one has no cell and is skipped, but its width stays free,
		// because positions go by i.
		if (place < 0)
			continue;
		auto character = make<Sprite>(texture);
		character->setTextureRect({place % columns * cell.width, place / columns * cell.height, cell.width, cell.height});
		character->setAnchorPoint({0, 0});
		character->setPosition(cell.width * double(i), 0);
		node->addChild(character);
	}
	node->setContentSize(cell.width * double(text.size()), cell.height);
	return node;
}

Ref<Node> button(const Value &o, const CCSUICreator &creator)
{
	auto made = make<Button>(path(o, "normalData"), path(o, "pressedData"), path(o, "disabledData"));
	creator.applyCommonAttr(*made, o);
	if (o["textColor"])
		made->getTitleRenderer()->setTextColor(colorOf(o["textColor"]));
	else if (o["textColorR"] && o["textColorG"] && o["textColorB"])
		made->getTitleRenderer()->setTextColor(
			colorOf(Value::table({{"r", o["textColorR"]}, {"g", o["textColorG"]}, {"b", o["textColorB"]}})));
	if (o["fontSize"])
		made->getTitleRenderer()->setFontSize(o["fontSize"].toReal());
	if (o["buttonText"])
		made->setTitleText(o["buttonText"].toText());
	return made;
}

Ref<Node> slider(const Value &o)
{
	auto made = make<Slider>();
	made->loadTexture(Slider::bar, path(o, "backGroundData"));
	made->loadTexture(Slider::progress, path(o, "progressBarData"));
	if (o["ballNormalData"]) {
		made->loadTexture(Slider::ball, path(o, "ballNormalData"));
		made->loadTexture(Slider::ballPressed, path(o, "ballPressedData"));
		made->loadTexture(Slider::ballDisabled, path(o, "ballDisabledData"));
	}
	made->setPercent(o["percentInfo"].toReal());
	return made;
}

Ref<Node> checkBox(const Value &o)
{
	auto made = make<CheckBox>("", "");
	const std::pair<CheckBox::Part, const char *> parts[] = {{CheckBox::background, "normalBackFileData"},
															 {CheckBox::backgroundPressed, "pressedBackFileData"},
															 {CheckBox::backgroundDisabled, "disableBackFileData"},
															 {CheckBox::cross, "nodeNormalFileData"},
															 {CheckBox::crossDisabled, "nodeDisableFileData"}};
	for (auto [part, key] : parts)
		if (o[key])
			made->loadTexture(part, path(o, key));
	return made;
}

void fillField(TextField &field, const Value &o)
{
	if (o["maxLength"])
		field.setMaxLength(o["maxLength"].toInt());
	if (o["placeHolder"])
		field.setPlaceHolder(o["placeHolder"].toText());
	if (o["placeHolderColor"])
		field.setPlaceHolderColor(colorOf(o["placeHolderColor"]));
	if (o["fontColor"])
		field.setFontColor(colorOf(o["fontColor"]));
	// Only switches hiding on, so it can't undo a password mode that inputFlag has set.
	if (o["passwordEnable"])
		field.setPassword(true);
	if (o["text"])
		field.setString(o["text"].toText());
}

Ref<Node> text(const Value &o, const CCSUICreator &creator)
{
	auto made = make<Label>(o["text"].toText(), o["fontSize"].toReal(20));
	// Passes on a chosen few options. The colour is left out because it becomes the text colour
	// below, and width and height because they count only with isCustomSize, as the dimensions of
	// the text.
	creator.applyCommonAttr(*made, Value::table({{"x", o["x"]},
												 {"y", o["y"]},
												 {"anchorPointX", o["anchorPointX"]},
												 {"anchorPointY", o["anchorPointY"]},
												 {"ZOrder", o["ZOrder"]},
												 {"tag", o["tag"]},
												 {"rotation", o["rotation"]},
												 {"opacity", o["opacity"]},
												 {"ignoreSize", true}}));
	made->setTextColor(colorOf(o["color"]));
	if (o["isCustomSize"])
		made->setDimensions(sizeOf(o));
	made->setAlignment(horizontal(o["textAlign"]), vertical(o["textVAlign"]));
	return made;
}

Ref<Node> label(const Value &o)
{
	auto made = make<Label>(o["text"].toText(), o["fontSize"].toReal(20), o["fontName"].toText());
	made->setTextColor(colorOf(Value::table({{"r", o["colorR"]}, {"g", o["colorG"]}, {"b", o["colorB"]}})));
	made->setAlignment(horizontal(o["hAlignment"]), vertical(o["vAlignment"]));
	made->setDimensions(sizeOf(o, "areaWidth", "areaHeight"));
	// Placed on its own instead of by applyCommonAttr(), so ZOrder, tag, rotation and opacity have
	// no effect on this kind.
	placeLabel(*made, o);
	return made;
}

Ref<Label> bitmapLabel(const Value &o, const char *font)
{
	auto made = make<Label>(o["text"].toText(), 20.0);
	if (o[font])
		made->setFontName(path(o, font));
	return made;
}

} // namespace

std::optional<int> CCSUICreator::transTextAlign(const Value &alignment)
{
	static const std::map<std::string, int> textAlignIndex{{"HT_Left", 0}, {"HT_Center", 1}, {"HT_Right", 2},
														   {"VT_Top", 0},  {"VT_Center", 1}, {"VT_Bottom", 2}};
	// Numbers pass through unchecked, so callers must expect values other than 0 to 2.
	if (alignment.isNumber())
		return alignment.toInt();
	auto found = textAlignIndex.find(alignment.toText());
	return found == textAlignIndex.end() ? std::nullopt : std::optional(found->second);
}

Ref<Node> CCSUICreator::generateUINode(Value description) const
{
	// Ends here for a missing classname, because createUINode() would return nothing that could be
	// named or given children.
	if (description["classname"].toText().empty())
		return {};
	Value options = description["options"];
	if (!options)
		description.set("options", options = Value::table());
	for (const char *key : {"x", "y"})
		if (!options.has(key))
			options.set(key, 0);
	auto made = createUINode(description["classname"].toText(), options);
	made->setName(options["name"].toText("unknow node"));
	// A child without a classname is passed over with all below it, while an unknown kind further
	// down throws and gives up the whole tree.
	for (const Value &child : description["children"].items())
		if (auto below = generateUINode(child))
			made->addChild(below);
	return made;
}

Ref<Node> CCSUICreator::createUINode(const std::string &kind, const Value &o) const
{
	auto common = [&](Ref<Node> made) {
		applyCommonAttr(*made, o);
		return made;
	};
	// The common step must come first, because applyPanelAttr() builds a slanted gradient to the
	// size that the panel has by then.
	auto panel = [&](Ref<Node> made) {
		applyCommonAttr(*made, o);
		applyPanelAttr(*made, o);
		return made;
	};
	if (kind.empty())
		return {};
	if (kind == "Node" || kind == "Layer")
		return common(make<Node>());
	if (kind == "Sprite" || kind == "Scale9Sprite")
		return common(o["fileData"] ? make<Sprite>(path(o, "fileData")) : make<Sprite>());
	if (kind == "ImageView")
		return common(make<ImageView>(path(o, "fileData")));
	if (kind == "Button")
		return button(o, *this);
	if (kind == "LoadingBar") {
		auto bar = make<ProgressBar>(path(o, "fileData"), o["pregressInfo"].toReal());
		bar->setDirection(o["loadingBarDirection"].toInt() == 1 ? ProgressBar::fromRight : ProgressBar::fromLeft);
		return common(bar);
	}
	if (kind == "Slider")
		return common(slider(o));
	if (kind == "CheckBox")
		return common(checkBox(o));
	if (kind == "LabelBMFont") {
		auto made = bitmapLabel(o, "fileNameData");
		made->setHAlign(HAlign::centre);
		placeLabel(*made, o);
		return made;
	}
	if (kind == "Label")
		return label(o);
	if (kind == "LabelAtlas")
		return common(labelAtlas(o));
	if (kind == "TextField" || kind == "editbox") {
		Ref<TextField> field =
			kind == "editbox" ? Ref<TextField>(make<EditBox>(sizeOf(o), path(o, "fileData"))) : make<TextField>();
		applyCommonAttr(*field, o);
		// With inputFlag given, 0 hides the text and other numbers show it; fillField() comes
		// after, so passwordEnable can still hide it.
		if (o["inputFlag"])
			field->setPassword(o["inputFlag"].toInt(-1) == 0);
		fillField(*field, o);
		return field;
	}
	if (kind == "Panel")
		return panel(make<Panel>());
	if (kind == "ScrollView") {
		auto view = make<ScrollView>();
		panel(view);
		if (o["innerNodeSize"])
			view->setInnerContainerSize(sizeOf(o["innerNodeSize"]));
		view->setBounceEnabled(bool(o["bounceEnabled"]));
		view->setDirection(directionOf(o));
		return view;
	}
	if (kind == "ListView") {
		auto view = make<ListView>(sizeOf(o), directionOf(o));
		panel(view);
		view->setItemsMargin(o["itemMargin"].toReal());
		return view;
	}
	if (kind == "PageView")
		return panel(make<PageView>(sizeOf(o)));
	if (kind == "Text")
		return text(o, *this);
	if (kind == "TextBMFont")
		return common(bitmapLabel(o, "bmFontFileData"));
	if (kind == "Particle") {
		// Without a particle system an empty node takes its place, so that name, position and
		// children still have somewhere to go.
		auto particles = o["fileData"] ? ParticleSystem::named(path(o, "fileData")) : nullptr;
		return common(particles ? Ref<Node>(particles) : make<Node>());
	}
	if (kind == "ProjectNode") {
		// Only the bare file name counts: "ui/Bag.csd" is looked up as "Bag" through getCCSPath().
		auto inner = loadLayout(getCCSPath(std::filesystem::path(path(o, "fileData")).stem().string()));
		return common(inner ? inner : make<Node>());
	}
	log("CCSUICreator not support node:" + kind);
	throw std::runtime_error("CCSUICreator Not implemented " + kind);
}

void CCSUICreator::applyCommonAttr(Node &node, const Value &o) const
{
	node.setPosition(o["x"].toReal(), o["y"].toReal());
	// Where an anchor coordinate is missing, the node keeps the one it was made with.
	node.setAnchorPoint({o["anchorPointX"].toReal(node.getAnchorPoint().x), o["anchorPointY"].toReal(node.getAnchorPoint().y)});
	if (o["ZOrder"])
		node.setLocalZOrder(o["ZOrder"].toInt());
	if (o["tag"])
		node.setTag(o["tag"].toInt());
	if (o["rotation"])
		node.setRotation(o["rotation"].toReal());
	if (o["opacity"])
		node.setOpacity(o["opacity"].toReal());
	for (auto &picture : picturesOf(node)) {
		if (o["flipX"])
			picture->setFlippedX(true);
		if (o["flipY"])
			picture->setFlippedY(true);
		if (o["scale9Enable"])
			picture->setMiddle(middleOf(o));
	}
	// Only widgets can be made touchable here; for other nodes the option is ignored. A widget
	// that takes touches also swallows them, so they don't go on to what lies beneath.
	if (auto *widget = dynamic_cast<Widget *>(&node); widget && o["touchAble"]) {
		widget->setTouchEnabled(true);
		widget->setSwallowTouches(true);
	}
	// A size needs both values; with one alone the node keeps the size it has.
	if (!o["ignoreSize"] && o["width"] && o["height"])
		node.setContentSize(sizeOf(o));
	if (o["color"])
		node.setColor(colorOf(o["color"]));
}

void CCSUICreator::applyPanelAttr(Node &node, const Value &o) const
{
	auto *panel = dynamic_cast<Panel *>(&node);
	if (!panel)
		return;
	// 1 is a plain colour, 2 a gradient, and other numbers leave the panel's ground transparent.
	int colors = o["colorType"].toInt();
	double opacity = o["bgColorOpacity"].toReal(100);
	Point vector{o["vectorX"].toReal(), o["vectorY"].toReal(-0.5)};
	panel->setBackGroundColor(Color{0, 0, 0, 0});
	if (colors == 1) {
		panel->setBackGroundColor(colorOf(o["bgColor"]));
	} else if (colors == 2 && vector.x == 0) {
		Color from = colorOf(o["bgStartColor"]), to = colorOf(o["bgEndColor"]);
		// With the usual vector (0, -0.5) the colours go in as start, end; one pointing the other
		// way, such as (0, 1), swaps them.
		vector.y > 0 ? panel->setBackGroundColor(to, from) : panel->setBackGroundColor(from, to);
	} else if (colors == 2) { // a panel's own ground only goes up or down
		// Lies at order -1, beneath children with the usual order. It gets its own opacity, since
		// it is a child and not the ground that setBackGroundOpacity() below deals with.
		auto ground = make<ColorLayer>(Color{}, panel->getContentSize());
		ground->setGradient(colorOf(o["bgStartColor"]), colorOf(o["bgEndColor"]), vector);
		ground->setOpacity(opacity);
		panel->addChild(ground, -1);
	}
	panel->setBackGroundOpacity(opacity);
	if (o["fileData"])
		panel->setBackGroundPicture(path(o, "fileData"));
	// createUINode() runs applyCommonAttr() before this picture is loaded, so its middle has to be
	// set here.
	if (auto &ground = panel->getBackGroundPicture(); ground && o["scale9Enable"])
		ground->setMiddle(middleOf(o));
}

} // namespace game
