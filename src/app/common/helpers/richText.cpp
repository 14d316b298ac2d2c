/*
 * Builds markup by nesting: the text goes in first, and each step wraps the string it gets in one
 * more element. Arguments are made into markup by markupOf() before ZadaDWrapHtmlTagByStyle()
 * wraps them; that function takes its text as finished markup and escapes attribute values only.
 * Font sizes, line heights and picture sizes are given in points and multiplied by perPoint() on
 * the way. The later functions take strings apart again, into tags and characters for gradual
 * display, or byte by byte to test for UTF-8.
 */
#include "app/common/helpers/richText.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/textPieces.h"
#include "app/common/localized/i18n.h"
#include "app/common/math/Color.h"
#include "app/common/read/richTextStyleRead.h"
#include "app/common/util/util_utf8.h"
#include "app/common/widgets/HtmlRichText.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"
#include "engine/text/FontModelMgr.h"

namespace game {

// --- elements

// How many of the label's pixels a point has: its lengths are counted in them.
static double perPoint()
{
	return director().screen().labelScaleFactor;
}

static std::string colorText(const Value &color)
{
	// What is neither a number nor a text is read as a table of r, g and b.
	return color.isNumber() ? VellDgetHexColorStrFromInt(color.toWhole())
		   : color.isText() ? escapeMarkup(color.text())
							: math::RGB2HtmlColor({color["r"].toReal(), color["g"].toReal(), color["b"].toReal()});
}

static std::string attribute(const char *name, const std::string &value)
{
	return std::string(name) + "=\"" + value + "\" ";
}

static std::string attribute(const char *name, const Value &number, double factor = 1)
{
	// Numbers are multiplied and then cut to whole ones: 15 with a factor of 1.5 gives 22. A text
	// goes in without the factor.
	return attribute(name, number.isText() ? escapeMarkup(number.text()) : std::to_string(int64_t(number.toReal() * factor)));
}

static std::string element(const std::string &name, const std::string &attributes, const std::string &text)
{
	return "<" + name + (attributes.empty() ? "" : " " + attributes) + ">" + text + "</" + name + ">";
}

static std::string fontElement(const std::string &text, const Value &style)
{
	std::string attributes;
	if (style.has("color"))
		attributes += attribute("color", colorText(style["color"]));
	for (const char *size : {"size", "fontSize"})
		if (style.has(size))
			attributes += attribute("size", style[size], perPoint());
	if (style.has("face"))
		attributes += attribute("face", style["face"]);
	if (style.has("lineHeight"))
		attributes += attribute("line-height", style["lineHeight"], perPoint());
	// A style without font fields adds no element at all.
	return attributes.empty() ? text : element("font", attributes, text);
}

static Value styleOfModel(std::string_view name)
{
	Value style = Value::table();
	auto *model = FontModelMgr::getInstance().find(name);
	// An unknown model gives an empty style, which leaves the text as it was. Below, a field is
	// set only when the model has it, because fontElement() goes by which fields exist.
	if (!model)
		return style;
	if (model->color)
		style.set("color", math::RGB2HtmlColor(*model->color));
	if (model->fontSize > 0)
		style.set("fontSize", model->fontSize);
	if (model->lineHeight > 0)
		style.set("lineHeight", model->lineHeight);
	if (model->outline)
		style.set("outline",
				  Value::table({{"color", math::RGB2HtmlColor(model->outline->color)}, {"size", model->outline->width}}));
	return style;
}

std::string ZadaDWrapHtmlTagByStyle(const std::string &text, const Value &style)
{
	// The order decides the nesting: font innermost, then the edges, then u, i and b, then the
	// tap, and the font model's look around them all.
	std::string result = fontElement(text, style);
	for (const char *edge : {"strike", "outline", "stroke", "shadow"}) {
		const Value &look = style[edge];
		if (look.isNothing())
			continue;
		std::string attributes = attribute("color", colorText(look["color"])) + attribute("size", look["size"]);
		// The edge is a plain char pointer; as a string_view, its characters are compared and not
		// its address.
		if (edge == std::string_view("shadow"))
			attributes += attribute("x", look["x"]) + attribute("y", look["y"]);
		result = element(edge, attributes, result);
	}
	for (auto [name, word] : {std::pair{"u", "underline"}, {"i", "italic"}, {"b", "bold"}})
		if (style[name] || style[word])
			result = element(name, "", result);
	if (style["c"] || style["click"]) {
		std::string attributes;
		for (const char *name : {"name", "custom"})
			if (style.has(name))
				attributes += attribute(name, escapeMarkup(style[name].toText()));
		result = "<click " + attributes + ">" + result + "</click>";
	}
	// The style's own font fields stay nearer to the text than the model's. styleOfModel() sets no
	// fontName, so this goes just one level deeper.
	return style.has("fontName") ? ZadaDWrapHtmlTagByStyle(result, styleOfModel(style["fontName"].text())) : result;
}

std::string ZadaDWrapReplaceTag(const Value &data)
{
	std::string param = data["param"].toText(), custom = data["custom"].toText("Sprite");
	double width = data["width"].toReal(20), height = data["height"].toReal(20);
	// The picture's own size counts only when both lengths are missing. With a width of 30 alone,
	// the height stays 20, and so do both when no frame is found.
	if (!data.has("width") && !data.has("height") && (custom == "Sprite" || custom == "Image"))
		if (auto frame = director().pictures().frameSoon(param)) {
			width = frame->size.width;
			height = frame->size.height;
		}
	return format("<replace param=\"%s\" name=\"%s\" width=\"%d\" height=\"%d\" custom=\"%s\" offsety=\"%d\" scale=\"%f\" "
				  "offsetcx = \"%d\" offsetcy = \"%d\"></replace>",
				  {escapeMarkup(param), escapeMarkup(data["name"].toText("img1")), width * perPoint(), height * perPoint(),
				   escapeMarkup(custom), data["offsety"].toReal(), data["scale"].toReal(), data["offsetcx"].toReal(),
				   data["offsetcy"].toReal()});
}

std::string VellDgetHexColorStrFromInt(int64_t color)
{
	// The mask keeps the low 24 bits, so there are six digits whatever stands above them; 255
	// gives "#0000ff".
	return format("#%06x", {color & 0xffffff});
}

// --- texts of ids

std::string escapeMarkup(std::string_view text)
{
	std::string out;
	// One pass over the input, so the ampersands that are put in aren't escaped again. A second
	// call on the result would escape them.
	for (char c : text)
		switch (c) {
		case '&': out += "&amp;"; break;
		case '<': out += "&lt;"; break;
		case '>': out += "&gt;"; break;
		case '"': out += "&quot;"; break;
		case '\'': out += "&#39;"; break;
		default: out += c;
		}
	return out;
}

Value markup(const std::string &text)
{
	return Value::table({{"markup", text}});
}

std::string markupOf(const Value &argument)
{
	// Ready markup is looked for first, as it must pass unchanged. A text of digits is no number
	// here: it is escaped and gets no grouping.
	return argument.has("markup") ? argument["markup"].toText()
		   : argument.isNumber()  ? groupThousands(argument.toText())
								  : escapeMarkup(argument.toText());
}

std::string i18n_html(const Value &id, const Value &arguments, const Value &styles)
{
	Value wrapped = Value::table();
	// Each argument is complete markup before it enters the sentence, so its style ends where the
	// argument does.
	for (auto [name, value] : arguments.entries())
		wrapped.set(name, ZadaDWrapHtmlTagByStyle(markupOf(value), styles[name]));
	std::string text = styles.isNothing() ? i18n(id, wrapped) : i18n(id, wrapped, escapeMarkup);
	return ZadaDWrapHtmlTagByStyle(text, styles["__default"]);
}

std::string i18n_rich_html(const Value &id, const Value &arguments, const Value &coverStyles)
{
	return richTextStyleRead::i18nParseRichText(id, arguments.isNothing() ? Value::table() : arguments, coverStyles);
}

// --- labels

void ZadaDChangeTextToHtml(Label &label)
{
	label.as<HtmlRichText>()->setIsHtml(true);
}

Ref<Text> ZadaDCreateHtmlRichText(const HtmlTextParams &params, const std::string &text)
{
	auto label = HtmlRichText::create("", "", params.fontSize);
	label->setAlignment(params.hAlign.value_or(VellDFLabelR()), params.vAlign);
	label->setAnchorPoint(params.anchor);
	label->setPosition(params.pos);
	label->setHtml(true);
	label->setString(text);
	return label;
}

void ZadaDFormatLabelHtmlDisplay(Label &label, const std::string &text)
{
	// Markup is switched on before the string arrives, as in ZadaDCreateHtmlRichText().
	label.setHtml(true);
	label.setString(ZadaDFormatHtml(text, "<font color=\"" + math::RGB2HtmlColor(label.getTextColor()) + "\">", "</font>"));
}

std::string ZadaDFormatHtml(const std::string &text, const std::string &opening, const std::string &closing)
{
	// All three parts are needed: when one is empty, so is the result, even if there is a text.
	return text.empty() || opening.empty() || closing.empty() ? "" : opening + text + closing;
}

// --- letter by letter

// The length of the tag that begins there, or 0.
static size_t tagLength(std::string_view text, TagKind kind)
{
	// An opening bracket with no closing one after it is an ordinary character.
	if (kind == TagKind::html)
		return text.starts_with('<') && text.find('>') != text.npos ? text.find('>') + 1 : 0;
	if (!text.starts_with("%{"))
		return 0;
	// Marks may hold braces, so the end is the brace that brings the depth back to 0. The count
	// starts at the opening brace, index 1: "%{a{b}c}d" gives 8. A mark that is never closed gives
	// 0, and its percent sign is then a character.
	int depth = 0;
	for (size_t i = 1; i < text.size(); i++)
		if (depth += text[i] == '{' ? 1 : text[i] == '}' ? -1 : 0; depth == 0)
			return i + 1;
	return 0;
}

std::vector<TextPiece> ZadaDHtmlTextSplit(std::string_view text, TagKind tags)
{
	std::vector<TextPiece> pieces;
	while (!text.empty()) {
		// An entity counts as one character, so that it never appears in halves. Its semicolon
		// must be among the first eight bytes; on a miss find() gives npos, and adding 1 wraps
		// that to 0, no entity.
		size_t tag = tagLength(text, tags),
			   entity = tags == TagKind::html && text[0] == '&' ? text.substr(0, 8).find(';') + 1 : 0;
		// The minimum keeps a character that is cut off at the end from reaching past the text.
		size_t length = std::min(text.size(), tag ? tag : entity ? entity : size_t(SubStringGetByteCount(text, 1)));
		pieces.push_back({std::string(text.substr(0, length)), tag > 0});
		text.remove_prefix(length);
	}
	return pieces;
}

std::vector<std::string> ZadaDGetPrintRichTextList(std::string_view text, TagKind tags)
{
	auto pieces = ZadaDHtmlTextSplit(text, tags);
	// There is one entry for each character, so a text of tags alone gives an empty list.
	auto characters = std::count_if(pieces.begin(), pieces.end(), [](const TextPiece &piece) { return !piece.isTag; });
	std::vector<std::string> list(static_cast<size_t>(characters));
	for (size_t shown = 1; shown <= list.size(); shown++) {
		size_t met = 0;
		// Tags are taken before the count is touched, so met counts characters only. "%{s}ab%{/s}"
		// gives "%{s}a%{/s}" and then the whole; keeping the later tags means that what was opened
		// is closed in every entry.
		for (const TextPiece &piece : pieces)
			if (piece.isTag || met++ < shown)
				list[shown - 1] += piece.txt;
	}
	return list;
}

// --- texts from outside

// The length of the well-formed character at the beginning, or 0.
static size_t characterLength(std::string_view text)
{
	// Past the end this reads 0, which no range for a following byte allows, so a character that
	// is cut off fails below.
	auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
	unsigned first = byte(0);
	if (first < 0x80)
		return 1;
	// Bytes 0x80 to 0xbf only continue a character, 0xc0 and 0xc1 could begin only overlong forms,
	// and from 0xf5 on nothing is valid: all these give 0.
	size_t length = first >= 0xc2 && first < 0xe0 ? 2 : first >= 0xe0 && first < 0xf0 ? 3 : first >= 0xf0 && first < 0xf5 ? 4 : 0;
	// no overlong forms, surrogates, or values above the last one
	unsigned low = first == 0xe0 ? 0xa0 : first == 0xf0 ? 0x90 : 0x80, high = first == 0xed ? 0x9f : first == 0xf4 ? 0x8f : 0xbf;
	if (length && (byte(1) < low || byte(1) > high))
		return 0;
	for (size_t i = 2; i < length; i++)
		if (byte(i) < 0x80 || byte(i) > 0xbf)
			return 0;
	return length;
}

bool ZadaDIsUtf8String(std::string_view text, size_t *position)
{
	for (size_t at = 0; at < text.size();) {
		size_t length = characterLength(text.substr(at));
		if (length == 0) {
			// The place is counted in bytes: after one two-byte character, a bad byte is at 3. It
			// isn't written when the text is good, and an empty text is good.
			if (position)
				*position = at + 1;
			return false;
		}
		at += length;
	}
	return true;
}

void (*reportBadText)(const std::string &error, const std::string &stack) = nullptr;

std::string VellCheckUtf8String(const std::string &text)
{
	if (ZadaDIsUtf8String(text))
		return text;
	std::string error = "error_notUtf8:str: = " + text;
	reportOnce("utf8 " + text, error);
	// The hook is null until it is set; then only reportOnce() hears of the text.
	if (reportBadText)
		reportBadText(error, stackTrace(1)); // who has let it in
	return "???";
}

std::string ZadaDCheckHtmlUtf8Str(const std::string &name)
{
	// Escaping changes ASCII characters only, so a text is as well-formed after it as before.
	return VellCheckUtf8String(escapeMarkup(name));
}

} // namespace game
