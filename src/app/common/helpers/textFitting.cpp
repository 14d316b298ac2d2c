/*
 * Fits texts into limited room by measuring them in a label's own look and then cutting, wrapping,
 * shrinking or changing the font; it also types texts out, makes small effects and reads map
 * places from texts. Measuring works on a copy of the label's definition, so the label itself
 * changes only when a result is set. What must outlast a call, a running typewriter or the size
 * before a shrink, is kept in views on the label's node. The reader of places needs no label: it
 * tries one written form after another on the plain text.
 */
#include "app/common/helpers/textFitting.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/util/util_utf8.h"
#include "engine/node/Actions.h"
#include "engine/text/Fonts.h"

#include <algorithm>

namespace game {

// --- cut short

static Size sizeWith(const Label &label, const std::string &text, double width)
{
	// Without a height or an overflow rule the result is what the text needs, not what the label
	// has now. A width of 0 means a single line.
	TextDefinition definition = label.getDefinition();
	definition.dimensions = {width, 0};
	definition.overflow = Overflow::none;
	return measure(text, definition);
}

// Adds characters as long as the text so far, together with the probe, is over the limit by no
// more than the deviation. With a limit of 200 and a deviation of -20 another one is added while
// that measures at most 180. A text that measures 0 also gets the dots and counts as cut.
template <class Measure>
static Omission omit(Label &label, const std::string &text, double limit, double deviation, const char *probe, Measure measure)
{
	Omission result{text};
	double whole = measure(text);
	if (whole == 0 || whole > limit) {
		result = {"", true};
		for (const std::string &character : SplitStringUTF8ToCharList(text)) {
			if (measure(result.text + probe) - limit > deviation)
				break;
			result.text += character;
		}
		result.text += "...";
	}
	label.setString(result.text);
	return result;
}

Omission ZadaDConvertOmissionText(Label &label, double width, const std::string &text, double deviation)
{
	auto measure = [&](const std::string &part) { return sizeWith(label, part, 0).width; };
	// Where the dots alone fill the width, a deviation above 0 would still let characters in, so
	// they are shown by themselves.
	if (!text.empty() && measure(text) > width && measure("...") >= width)
		return label.setString("..."), Omission{"...", true};
	return omit(label, text, width, deviation, "...", measure);
}

Omission ZadaDConvertOmissionTextHeight(Label &label, double height, const std::string &text, double deviation)
{
	double width = label.getDimensions().width; // 0: it doesn't wrap
	// longer than what is shown in the end, so that the last line has room for it
	return omit(label, text, height, deviation, "......",
				[&, width](const std::string &part) { return sizeWith(label, part, width).height; });
}

std::string ZadaDConvertOmissionHtmlText(const Label &label, const std::string &text, double width)
{
	TextDefinition look = label.getDefinition();
	look.dimensions = {};
	look.overflow = Overflow::none;
	look.html = true; // whatever the label shows now
	auto fits = [&](const std::string &part) { return measure(part, look).width < width; };
	auto parts = ZadaDGetPrintRichTextList(text, TagKind::html);
	if (parts.empty() || fits(text))
		return text;
	// The binary search needs the parts in growing order, those that fit before those that don't.
	// The dots come on top of the last one that fits; if none does, they are all that is left.
	auto cut = std::partition_point(parts.begin(), parts.end(), fits);
	return (cut == parts.begin() ? "" : *(cut - 1)) + "...";
}

// --- room

double ZadaDGetTextLen(const Label &label)
{
	return sizeWith(label, label.getString(), 0).width;
}

double ZadaDGetAutoHeightLabel(Label &label, std::optional<double> width)
{
	// The label's own width has to be read before the dimensions change.
	double room = width.value_or(label.getContentSize().width), height = sizeWith(label, label.getString(), room).height;
	label.setOverflow(Overflow::none);
	label.setDimensions(room, height);
	return height;
}

Size ZadaDGetAutoHeightLabelNew(Label &label, std::optional<double> width)
{
	Size size = sizeWith(label, label.getString(), width.value_or(label.getContentSize().width));
	// Rounded up, because a box even a fraction narrower than the line would make it wrap: 120.3
	// becomes 121.
	size.width = std::min(size.width, std::ceil(ZadaDGetTextLen(label)));
	label.setDimensions(size);
	return size;
}

void ZadaDSetTextWidthHeight(Label &label, Size size)
{
	label.setOverflow(Overflow::shrink);
	label.setDimensions(size);
}

// The longest piece that no line may break, in the label's look.
static double longestWord(const Label &label)
{
	std::u32string characters = toCharacters(label.getString());
	// Each character becomes exactly one 16-bit unit, even if it is too large for one, so that the
	// offsets that come back count characters. Surrogate pairs would shift all offsets after them.
	auto breaks = fonts().lineBreaks(std::u16string(characters.begin(), characters.end()));
	// The end closes the last piece: with a break at 6 in a text of 11, the pieces are 0 to 6 and
	// 6 to 11.
	breaks.push_back(static_cast<int>(characters.size()));
	double longest = 0;
	size_t from = 0;
	for (int to : breaks) {
		auto end = static_cast<size_t>(to);
		if (end > from)
			longest = std::max(longest, sizeWith(label, toUtf8(characters.substr(from, end - from)), 0).width);
		from = end;
	}
	return longest;
}

namespace {

// The size of a label's text before a long word has made it smaller: only font models bring one back.
struct SizeBefore : View {
	using View::View;
	double usual = 0, smaller = 0;
};

} // namespace

double ZadaDGetLabelWithFont(Label &label, const std::vector<std::string> &fontModels, double maxWidth)
{
	// Without this, each call would shrink the already smaller size further. A size that somebody
	// else has set since then is left alone.
	if (auto before = label.has<SizeBefore>(); before && label.getFontSize() == before->smaller)
		label.setFontSize(before->usual);
	for (const std::string &model : fontModels) {
		label.setFontModelName(model);
		label.setOverflow(Overflow::none);
		label.setDimensions(0, 0);
		// Without dimensions the content is one line, so its width tells whether the model fits.
		// The last model is told by its address, so a name that occurs twice does no harm.
		if (label.getContentSize().width <= maxWidth || &model == &fontModels.back()) {
			if (double word = longestWord(label); word > maxWidth) { // rather smaller than torn apart
				auto before = label.as<SizeBefore>();
				before->usual = label.getFontSize();
				// Size 30 with a word of 240 in a room of 200 gives 30 * 200 / 240 = 25; rounding
				// down keeps the word within the room.
				before->smaller = std::floor(before->usual * maxWidth / word);
				label.setFontSize(before->smaller);
			}
			label.setOverflow(Overflow::resizeHeight);
			label.setDimensions(maxWidth, 0);
			break;
		}
	}
	// Without any models the label isn't wrapped, and the result is the length of its text in one
	// line.
	return fontModels.empty() ? ZadaDGetTextLen(label) : label.getContentSize().width;
}

void ZadaDAutoSizeButtonText(Button &button, std::optional<Size> size)
{
	auto &title = button.getTitleRenderer();
	title->setAlignment(HAlign::centre, VAlign::centre);
	title->setDimensions(size.value_or(button.getContentSize()));
}

void ZadaDAutoSizeButtonTextByContent(Button &button)
{
	ZadaDAutoSizeButtonText(button, Size{button.getContentSize().width - 20, button.getContentSize().height});
}

// --- special ways

namespace {

class TypedText : public View {
public:
	using View::View;

	void show(const std::string &text, int speed, std::function<void()> callback)
	{
		stop();
		characters_ = SplitStringUTF8ToCharList(text);
		auto &label = static_cast<Label &>(node);
		// One character appears every `speed` ticks, and the end is noticed a tick after the last
		// one: "abc" at speed 1 calls back on the fourth. An empty text calls back on the first.
		timer_ =
			node.schedule([this, &label, speed, callback, shown = std::string(), next = size_t(0), frames = 0](double) mutable {
				if (next == characters_.size()) {
					// Stops before calling back, since the callback may show another text on this
					// label, which a later stop would end.
					stop();
					if (callback)
						callback();
				} else if (++frames >= speed) {
					frames = 0;
					shown += characters_[next++];
					label.setString(shown);
				}
			});
		label.setString("");
	}
	void stop() { node.unschedule(std::exchange(timer_, 0)); }

private:
	// A label that leaves the scene keeps what it shows by then, and its callback isn't called.
	void onExit() override { stop(); }
	std::vector<std::string> characters_;
	Scheduler::Handle timer_ = 0;
};

} // namespace

void ZadaDTalkModelShowText(Label &label, const std::string &text, int speed, std::function<void()> callback)
{
	label.as<TypedText>()->show(text, speed, std::move(callback));
}

void ZadaDStandardRatioLabel(Label &label, const RatioText &params)
{
	// A font name wins; the colour counts only where there is none.
	auto styleOf = [](const std::string &font, const Value &color) {
		Value style = Value::table();
		if (!font.empty())
			style.set("fontName", font);
		else if (!color.isNothing())
			style.set("color", color);
		return style;
	};
	Value first = styleOf(params.fontName1, params.color1), second = styleOf(params.fontName2, params.color2);
	auto judge = [&](bool asked, bool isShort, const char *field, const Value &bad, const Value &good) {
		if (asked)
			first.set(field, isShort ? bad : good);
	};
	bool isLess = params.num1 < params.num2, isZero = params.num1 == 0;
	// Later judgements replace earlier ones of the same field. For 5 of 10 with both colours asked
	// for, the comparison sets 13780550, then the test for zero puts 7721100 in its place.
	judge(params.defaultCompareFont, isLess, "fontName", "45_JIGNGSHI", "42_ZENGYI");
	judge(params.defaultZeroFont, isZero, "fontName", "45_JIGNGSHI", "42_ZENGYI");
	judge(params.defaultCompareColor, isLess, "color", 13780550, 7721100);
	judge(params.defaultZeroColor, isZero, "color", 13780550, 7721100);
	ZadaDChangeTextToHtml(label);
	setLocalString(label, i18nt_html(params.i18nText, Value::table({{"num1", params.num1}, {"num2", params.num2}}),
									 Value::table({{"num1", first}, {"num2", second}})));
}

Ref<Label> ZadaDCreateWaveLabel(const std::string &text, Node &parent, const WaveLabel &params)
{
	auto label = make<Label>(text, params.fontSize);
	label->setTextColor(params.color);
	label->setPosition(params.pos);
	parent.addChild(label, params.zOrder);
	label->run(sequence({moveBy(params.duration, {0, params.moveH}), removeSelf()}));
	return label;
}

void ShadowOpacity(Node &node, bool blinks, double startOpacity)
{
	// This ends all actions of the node, not just the blinking, and doesn't bring the opacity
	// back.
	if (!blinks)
		return node.stopAllActions();
	node.setOpacity(startOpacity);
	node.run(forever(sequence({fadeOut(0.5), fadeIn(0.5)})));
}

Ref<EditBox> ZadaDChangeToEditBox(TextField &field, TextField::Mode inputMode, std::function<void(EditBox &, EditBoxEvent)> func)
{
	auto box = make<EditBox>(field.getContentSize(), "bg_transparent.png");
	box->setName(field.getName());
	box->setAnchorPoint(field.getAnchorPoint());
	box->setPosition(field.getPosition());
	box->setFontColor({0, 0, 0});
	box->setMaxLength(field.getMaxLength());
	box->setInputMode(inputMode);
	box->setString(field.getString());
	box->addEditBoxEventListener(std::move(func));
	box->setTouchEnabled(true);
	// The field goes last, because its parent and order can be asked for only while it is still in
	// place.
	if (field.getParent())
		field.getParent()->addChild(box, field.getLocalZOrder());
	field.removeFromParent();
	return box;
}

// --- places on the map

namespace {

struct Scanner {
	std::string_view text;
	size_t at = 0;

	// The letter must be given in lower case; the text may have either. The cast is needed because
	// bytes of UTF-8 can be negative as char, which tolower() doesn't allow.
	bool isNext(char lower) const { return at < text.size() && std::tolower(static_cast<unsigned char>(text[at])) == lower; }
	bool take(char lower) { return isNext(lower) && ++at; }
	void blanks()
	{
		while (at < text.size() && std::isspace(static_cast<unsigned char>(text[at])))
			at++;
	}
	bool number(int64_t &into)
	{
		size_t from = at;
		// Stays at INT32_MAX instead of overflowing, but still reads all the digits, so that the
		// rest of a long number isn't taken for another one.
		for (into = 0; at < text.size() && std::isdigit(static_cast<unsigned char>(text[at])); at++)
			into = std::min<int64_t>(into * 10 + (text[at] - '0'), INT32_MAX);
		return at > from;
	}
	bool field(char letter, int64_t &into) // "x: 12"
	{
		if (!take(letter))
			return false;
		blanks();
		take(':');
		blanks();
		return number(into);
	}
	bool secondField(char letter, int64_t &into) // after anything but its letter
	{
		// Only the first such letter is tried: in "x:1 yes y:2" the y of "yes" has no number after
		// it, and the form fails.
		while (at < text.size() && !isNext(letter))
			at++;
		return field(letter, into);
	}
};

// What a form reads; nothing counts when it turns out to be a time.
struct Found : MapPlace {
	bool isTime = false;
};

bool kingdomForm(Scanner &s, Found &f)
{
	return s.field('k', f.k.emplace()) && s.field('x', f.x) && s.secondField('y', f.y);
}
bool xyForm(Scanner &s, Found &f)
{
	return s.field('x', f.x) && s.secondField('y', f.y);
}
bool yxForm(Scanner &s, Found &f)
{
	return s.field('y', f.y) && s.secondField('x', f.x);
}
bool colonForm(Scanner &s, Found &f)
{
	if (!s.number(f.x))
		return false;
	s.blanks();
	if (!s.take(':'))
		return false;
	s.blanks();
	if (!s.number(f.y))
		return false;
	while (s.take(':'))
		;
	int64_t seconds;
	// A third number makes it a time: 12:30:45 is read to its end and reported as a match, so that
	// the caller skips all of it and doesn't find 30:45 inside.
	f.isTime = s.number(seconds);
	return true;
}

} // namespace

std::vector<MapPlace> ZadaDGetCoordinateFromText(std::string_view text, int64_t limitX, int64_t limitY)
{
	std::vector<MapPlace> found;
	// The first form that finds a place decides, and forms aren't mixed. The kingdom's comes
	// first, as xyForm() would also match such a text but lose the kingdom.
	for (auto form : {kingdomForm, colonForm, xyForm, yxForm}) {
		for (size_t at = 0; at < text.size();) {
			Scanner scanner{text, at};
			Found one;
			if (!form(scanner, one)) {
				at++;
				continue;
			}
			at = scanner.at;
			// A place beyond the limits is moved to them, not left out.
			if (!one.isTime)
				found.push_back({std::min(one.x, limitX), std::min(one.y, limitY), one.k});
		}
		if (!found.empty())
			break;
	}
	return found;
}

} // namespace game
