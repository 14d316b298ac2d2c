/*
 * Keeps the register of layout kinds and turns the text of settings into typed values. A kind
 * names its parent, and property() climbs these names, so that a kind also takes the settings of
 * those above it. The readSetting() functions share numbers() for lists and refuse() for errors,
 * which reach the caller as std::invalid_argument. At the end the Node kind is registered with the
 * settings that other kinds can build on.
 */
#include "engine/layout/Kinds.h"

#include "engine/draw/DrawState.h"
#include "engine/draw/Groups.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/text/Fonts.h"
#include "engine/text/Label.h"

#include <charconv>

namespace engine {

namespace {

// A static inside the function is made on first use, so kinds can register from any file,
// whichever is initialised first.
std::map<std::string, LayoutKind, std::less<>> &kinds()
{
	static std::map<std::string, LayoutKind, std::less<>> all; // filled before main() and then only read
	return all;
}

[[noreturn]] void refuse(const std::string &value, const char *wanted)
{
	throw std::invalid_argument("\"" + value + "\" is no " + wanted);
}

// Reads numbers with single commas between them and no spaces. Empty text gives an empty list,
// which passes only if least is 0.
std::vector<double> numbers(const std::string &value, const char *wanted, size_t least, size_t most)
{
	std::vector<double> list;
	const char *at = value.data(), *end = at + value.size();
	while (at < end) {
		double number = 0;
		// from_chars takes no leading plus, so it is skipped here.
		auto [next, error] = std::from_chars(at + (*at == '+'), end, number);
		// The last test refuses a comma at the end, as in "1,2,", which the loop would otherwise
		// accept.
		if (error != std::errc() || (next < end && *next != ',') || next + 1 == end)
			refuse(value, wanted);
		list.push_back(number);
		at = next + 1;
	}
	if (list.size() < least || list.size() > most)
		refuse(value, wanted);
	return list;
}

} // namespace

const LayoutKind *LayoutKind::find(std::string_view name)
{
	auto at = kinds().find(name);
	return at == kinds().end() ? nullptr : &at->second;
}

std::vector<std::string> LayoutKind::names()
{
	std::vector<std::string> all;
	for (auto &entry : kinds())
		all.push_back(entry.first);
	return all;
}

LayoutKind &LayoutKind::add(std::string name, std::string_view parent, std::function<Ref<Node>()> make)
{
	// Adding a name again finds the same entry: its properties stay, while parent and make are
	// replaced.
	LayoutKind &kind = kinds()[name];
	kind.name = name;
	// A kind that names itself as parent becomes a root, since the climb in property() and depth()
	// would otherwise never end.
	kind.parent = parent == name ? "" : parent;
	kind.make = std::move(make);
	return kind;
}

void LayoutKind::addProperty(std::string property, Read read)
{
	properties.push_back({std::move(property), static_cast<int>(properties.size()), std::move(read)});
}

// Searches the kind's own properties before those of its parents, so a kind can replace an
// inherited setting by using its name again.
const LayoutKind::Property *LayoutKind::property(std::string_view wanted) const
{
	for (const LayoutKind *kind = this; kind; kind = find(kind->parent))
		for (auto &own : kind->properties)
			if (own.name == wanted)
				return &own;
	return nullptr;
}

// Worked out anew on each call, so a parent may be registered after its children. A parent that
// isn't found counts as none.
int LayoutKind::depth() const
{
	const LayoutKind *above = find(parent);
	return above ? above->depth() + 1 : 0;
}

// Ranks settings so that those of a parent come before those of its children, and within one kind
// in the order they were added. The property with order 3 at depth 2 gets 2003; this holds for up
// to 1000 properties a kind. The owner is found by address, so the property must be the registered
// one and not a copy.
int LayoutKind::place(const Property &property) const
{
	for (const LayoutKind *kind = this; kind; kind = find(kind->parent))
		if (!kind->properties.empty() && &property >= &kind->properties.front() && &property <= &kind->properties.back())
			return kind->depth() * 1000 + property.order;
	return 0;
}

template <> bool readSetting<bool>(const std::string &value)
{
	if (value == "yes" || value == "true" || value == "on" || value == "1")
		return true;
	if (value == "no" || value == "false" || value == "off" || value == "0")
		return false;
	refuse(value, "yes or no");
}

template <> double readSetting<double>(const std::string &value)
{
	return numbers(value, "number", 1, 1)[0];
}

template <> int readSetting<int>(const std::string &value)
{
	double number = numbers(value, "whole number", 1, 1)[0];
	// "3.0" passes and "2.5" doesn't. The limit keeps the cast within the range of int, and
	// infinity and NaN fail here too.
	if (number != std::floor(number) || std::abs(number) > 1e9)
		refuse(value, "whole number");
	return static_cast<int>(number);
}

template <> Color readSetting<Color>(const std::string &value)
{
	// The palette goes first, so a name in it wins over reading the text as hex.
	if (const Color *named = layouts().color(value))
		return *named;
	uint32_t hex = 0;
	auto end = value.data() + value.size();
	if ((value.size() != 7 && value.size() != 9) || value[0] != '#' || std::from_chars(value.data() + 1, end, hex, 16).ptr != end)
		refuse(value, "colour of the palette, #rrggbb or #rrggbbaa");
	if (value.size() == 7)
		return Color::of(hex);
	// "#ff800080" splits into ff8000 for the colour and 80, which is 128, for alpha.
	Color color = Color::of(hex >> 8);
	color.a = static_cast<uint8_t>(hex);
	return color;
}

template <> std::pair<Color, Color> readSetting<std::pair<Color, Color>>(const std::string &value)
{
	auto comma = value.find(',');
	Color top = readSetting<Color>(value.substr(0, comma));
	return {top, comma == value.npos ? top : readSetting<Color>(value.substr(comma + 1))};
}

template <> Point readSetting<Point>(const std::string &value)
{
	auto list = numbers(value, "point x,y", 1, 2);
	// One number serves for both: "2" gives 2,2.
	return {list[0], list.back()};
}

template <> Size readSetting<Size>(const std::string &value)
{
	std::string list = value;
	std::replace(list.begin(), list.end(), 'x', ',');
	auto sides = numbers(list, "size 200x80", 2, 2);
	return {sides[0], sides[1]};
}

template <> Insets readSetting<Insets>(const std::string &value)
{
	auto list = numbers(value, "margin: all or left,right,top,bottom", 1, 4);
	if (list.size() == 1)
		return {list[0], list[0], list[0], list[0]};
	// "10,4" means 10 at left and right and 4 at top and bottom.
	if (list.size() == 2)
		return {list[0], list[0], list[1], list[1]};
	if (list.size() == 3)
		refuse(value, "margin: all, sides,ends or left,right,top,bottom");
	return {list[0], list[1], list[2], list[3]};
}

template <> Rect readSetting<Rect>(const std::string &value)
{
	auto list = numbers(value, "rectangle x,y,width,height", 4, 4);
	return {list[0], list[1], list[2], list[3]};
}

template <> std::vector<double> readSetting<std::vector<double>>(const std::string &value)
{
	return numbers(value, "list of numbers", 0, 10000);
}

// "@12" asks for text number 12, "@title" for the one with that name, and "@^title" also sets
// isUpper. Anything without the @, or an @ alone, is shown as it stands.
template <> LabelText readSetting<LabelText>(const std::string &value)
{
	if (value.size() < 2 || value[0] != '@')
		return {value};
	bool isUpper = value[1] == '^';
	std::string id = value.substr(isUpper ? 2 : 1);
	if (id.empty() || id.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") != id.npos)
		refuse(value, "text's number or name");
	bool isNumber = id.find_first_not_of("0123456789") == id.npos;
	return {value, isNumber ? Value(Value(id).toWhole()) : Value(id), isUpper};
}

// Empty until it is assigned elsewhere; showOn() checks for that and then sets a plain string.
std::function<void(Label &label, const Value &id, bool isUpper)> sayInLanguage;

void LabelText::showOn(Label &label) const
{
	if (id && layouts().texts && sayInLanguage)
		sayInLanguage(label, id, isUpper);
	else
		label.setString(id && layouts().texts ? layouts().texts(id) : plain);
}

// Looks the text up on each call and not now, so the result follows a later change of
// layouts().texts.
std::function<std::string()> readText(const std::string &value)
{
	auto text = readSetting<LabelText>(value);
	return [text] { return text.id && layouts().texts ? layouts().texts(text.id) : text.plain; };
}

namespace {

// Words may come in any order, and a direction not named stays in the middle: "top" gives 0.5,1.
// At the first unknown word the whole text is read as numbers instead, so "left,0.3" is refused.
Point namedAnchor(const std::string &value)
{
	Point anchor{0.5, 0.5};
	std::string_view rest = value;
	while (!rest.empty()) {
		auto end = std::min(rest.find(','), rest.size());
		auto word = rest.substr(0, end);
		if (word == "left")
			anchor.x = 0;
		else if (word == "right")
			anchor.x = 1;
		else if (word == "bottom")
			anchor.y = 0;
		else if (word == "top")
			anchor.y = 1;
		else if (word != "center" && word != "middle")
			return readSetting<Point>(value);
		rest.remove_prefix(std::min(end + 1, rest.size()));
	}
	return anchor;
}

// A type of its own, so that anchors are read with words while other points take numbers only.
struct Anchor : Point {};
struct Group { // a number or a name
	std::string key;
	int id() const
	{
		// Needs a key that isn't empty, which readSetting<Group>() makes sure of. A name is looked
		// up only when the setting is applied.
		return std::isdigit(static_cast<unsigned char>(key[0])) ? readSetting<int>(key) : director().groups().named(key);
	}
};

} // namespace

template <> Anchor readSetting<Anchor>(const std::string &value)
{
	return {namedAnchor(value)};
}
template <> Group readSetting<Group>(const std::string &value)
{
	if (value.empty())
		refuse(value, "the number or name of a render group");
	return {value};
}
template <> Hsl readSetting<Hsl>(const std::string &value)
{
	auto list = readSetting<std::vector<double>>(value);
	if (list.size() != 3)
		refuse(value, "shift hue,saturation,lightness");
	// Fractions are cut off: 20.7 becomes 20.
	return {int(list[0]), int(list[1]), int(list[2])};
}

namespace {

// The order of these settings counts, as place() ranks by it. "turns" negates the horizontal scale
// that is already there, so it has to follow "scale". "gray" sets hue, saturation and lightness
// itself, so "hsl" comes after it to have the last word.
const auto node =
	layoutKind<Node>("Node", "")
		.set("anchor", [](Node &n, Anchor a) { n.setAnchorPoint(a); })
		.set("z", [](Node &n, int z) { n.setLocalZOrder(z); })
		.set("tag", [](Node &n, int tag) { n.setTag(tag); })
		.set("scale", [](Node &n, Point scale) { n.setScale(scale.x, scale.y); })
		.set("turns", [](Node &n, bool turns) { n.setScaleX(turns && fonts().isRightToLeft() ? -n.getScaleX() : n.getScaleX()); })
		.set("rotation", [](Node &n, double degrees) { n.setRotation(degrees); })
		.set("skew", [](Node &n, Point degrees) { n.setSkew(degrees); })
		.set("opacity", [](Node &n, double opacity) { n.setOpacity(opacity); })
		.set("color", [](Node &n, Color color) { n.setColor(color); })
		.set("hidden", [](Node &n, bool hidden) { n.setVisible(!hidden); })
		.set("fades", [](Node &n, bool with) { n.setCascadeOpacityEnabled(with); })
		.set("tints", [](Node &n, bool with) { n.setCascadeColorEnabled(with); })
		.set("gray", [](Node &n, bool gray) { n.setHsl(0, -100, 0), n.setGray(gray), n.setCascadeGrayEnabled(gray); })
		.set("hsl", [](Node &n, Hsl hsl) { n.setHsl(hsl.hue, hsl.saturation, hsl.lightness), n.setGray(true); })
		.set("additive", [](Node &n, bool on) { n.setBlendFunc(on ? Blend::additive() : Blend()); })
		.set("clip", [](Node &n, bool on) { n.setClippingEnabled(on); })
		.set("group", [](Node &n, Group group) { n.setGroupID(group.id()); })
		.set("groupAnchor", [](Node &n, Group group) { n.setGroupID(group.id(), true); })
		.set("groupAll", [](Node &n, Group group) { n.setGroupID(group.id()), n.setGroupPassedOn(true); });

} // namespace

} // namespace engine
