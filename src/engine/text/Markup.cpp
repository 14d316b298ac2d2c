/*
 * Turns marked-up text into characters, runs, styles, elements and click ranges in one pass from
 * left to right. Reader's constructor does all the work: it tries a tag at each "<" and an entity
 * at each "&", and adds whatever neither accepts as plain text. Open tags form a stack whose top
 * holds the complete style for new characters, so closing a tag brings back the style around it.
 * readMarkup() hands out the result, and readColor() also serves other code.
 */
#include "engine/text/Markup.h"

#include "engine/node/Director.h"

#include <charconv>
#include <map>

namespace engine {

namespace {

struct Tag {
	std::string name;
	std::map<std::string, std::string, std::less<>> attributes; // the first of a name counts, except size
	bool closing = false;
	size_t end = 0; // one past ">"

	std::string text(std::string_view attribute) const
	{
		auto found = attributes.find(attribute);
		return found == attributes.end() ? std::string() : found->second;
	}
	// A missing or unreadable value, infinity or NaN gives the fallback. Reading stops at the
	// first character that doesn't fit, so "12px" counts as 12.
	double number(std::string_view attribute, double fallback = 0) const
	{
		std::string value = text(attribute);
		double number = fallback;
		auto [stop, error] = std::from_chars(value.data(), value.data() + value.size(), number);
		return error == std::errc() && std::isfinite(number) ? std::clamp(number, -10000.0, 10000.0) : fallback;
	}
	void color(Color &into) const
	{
		if (auto read = readColor(text("color")))
			into = *read;
	}
};

bool isNameLetter(char c)
{
	return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_';
}
bool isBlank(char c)
{
	return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

// An entity's character and length, or {0, 0}.
std::pair<char32_t, size_t> readEntity(std::string_view text)
{
	// The text begins with "&", and only its first 12 characters are searched for the semicolon,
	// so a lone "&" in a long text costs little.
	size_t end = text.substr(0, 12).find(';');
	if (end == text.npos)
		return {};
	std::string_view name = text.substr(1, end - 1);
	static constexpr std::pair<std::string_view, char32_t> named[] = {{"amp", '&'},  {"lt", '<'},    {"gt", '>'},
																	  {"quot", '"'}, {"apos", '\''}, {"nbsp", 0xa0}};
	for (auto [known, character] : named)
		if (name == known)
			return {character, end + 1};
	if (name.size() < 2 || name[0] != '#')
		return {};
	bool hex = name[1] == 'x' || name[1] == 'X';
	std::string_view digits = name.substr(hex ? 2 : 1);
	uint32_t code = 0;
	auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, hex ? 16 : 10);
	// Digits must fill the whole name, and the code must be a real character: not zero, no
	// surrogate and below 0x110000. For &#x41; the digits are "41", which gives the letter A and a
	// length of 6.
	bool good = error == std::errc() && stop == digits.data() + digits.size() && code > 0 && code < 0x110000 &&
				(code < 0xd800 || code > 0xdfff);
	return good ? std::pair<char32_t, size_t>{code, end + 1} : std::pair<char32_t, size_t>{};
}

// Goes through the text once and doesn't read its own output again, so an escaped ampersand can't
// form a new entity with what follows it.
std::string withoutEntities(std::string_view text)
{
	std::string plain;
	for (size_t i = 0; i < text.size();) {
		if (text[i] == '&')
			if (auto [character, length] = readEntity(text.substr(i)); length > 0) {
				plain += toUtf8(std::u32string_view(&character, 1));
				i += length;
				continue;
			}
		plain += text[i++];
	}
	return plain;
}

// Expects "<" at the given place and returns nothing unless the whole tag is well formed, so the
// caller can show it as text. Names must match in lower case, and each attribute needs a quoted
// value. Blanks may stand around the equals sign.
std::optional<Tag> readTag(std::string_view text, size_t at)
{
	static constexpr std::string_view known[] = {"font", "strike", "outline", "stroke",  "shadow", "u",
												 "i",    "b",      "click",   "replace", "br"};
	Tag tag;
	size_t i = at + 1;
	auto skip = [&] {
		while (i < text.size() && isBlank(text[i]))
			i++;
	};
	auto name = [&] {
		size_t from = i;
		while (i < text.size() && isNameLetter(text[i]))
			i++;
		return std::string(text.substr(from, i - from));
	};
	if (i < text.size() && text[i] == '/') {
		tag.closing = true;
		i++;
	}
	tag.name = name();
	if (std::find(std::begin(known), std::end(known), tag.name) == std::end(known))
		return {};
	for (skip(); i < text.size() && text[i] != '>'; skip()) {
		std::string attribute = name();
		skip();
		if (attribute.empty() || i >= text.size() || text[i] != '=')
			return {};
		i++;
		skip();
		if (i >= text.size() || (text[i] != '"' && text[i] != '\''))
			return {};
		// Looks for the same quote that opened the value, so the other kind of quote and ">" may
		// occur inside it.
		size_t end = text.find(text[i], i + 1);
		if (end == text.npos)
			return {};
		tag.attributes[attribute] = withoutEntities(text.substr(i + 1, end - i - 1));
		i = end + 1;
	}
	if (i >= text.size())
		return {};
	tag.end = i + 1;
	return tag;
}

class Reader {
public:
	Reader(std::string_view text, const TextStyle &base) : text_(text)
	{
		// Label pixels in one point. The lower limit keeps the divisions by it away from zero.
		if (hasDirector())
			perPoint_ = std::max(0.01, director().screen().labelScaleFactor);
		// The base entry has an empty name, which no tag can have, and stays on the stack to the
		// end, so open_.back() always exists.
		open_.push_back({"", base, -1});
		for (size_t i = 0; i < text_.size();) {
			if (text_[i] == '<')
				if (auto tag = readTag(text_, i); tag && take(*tag)) {
					i = tag->end;
					continue;
				}
			if (text_[i] == '&')
				if (auto [character, length] = readEntity(text_.substr(i)); length > 0) {
					add(std::u32string(1, character));
					i += length;
					continue;
				}
			// Searches from i + 1, because a "<" or "&" that gets here was refused above and has
			// to be taken as text; otherwise the loop would stand still.
			size_t end = std::min(text_.find_first_of("<&", i + 1), text_.size());
			add(toCharacters(text_.substr(i, end - i)));
			i = end;
		}
		// Tags still open at the end are closed here, so that their click ranges reach the end of
		// the text.
		while (open_.size() > 1)
			close();
	}

	StyledText made;

private:
	struct Open {
		std::string name;
		TextStyle style;
		int click; // its place in made.clicks
	};

	bool take(const Tag &tag)
	{
		if (tag.name == "br") { // stands alone
			add(U"\n");
			return true;
		}
		if (!tag.closing) {
			open(tag);
			return true;
		}
		// Only the innermost open tag can be closed. With b and then i open, a closing b is
		// refused and shows up as text.
		if (tag.name == open_.back().name && open_.size() > 1) {
			close();
			return true;
		}
		return false;
	}

	void open(const Tag &tag)
	{
		TextStyle style = open_.back().style;
		int click = -1;
		if (tag.name == "font") {
			tag.color(style.color);
			if (tag.attributes.contains("color"))
				style.gradient.reset();
			// The fallback is turned into label pixels first, so a tag without a size keeps the
			// present one. With 2 pixels to a point, size 40 gives 20 points.
			style.size = std::clamp(tag.number("size", style.size * perPoint_) / perPoint_, 1.0, 500.0);
			if (tag.attributes.contains("face"))
				style.font = tag.number("face") > 0 ? "title" : "";
			style.lineHeight = tag.number("line-height", style.lineHeight * perPoint_) / perPoint_;
		} else if (tag.name == "strike") {
			style.strike = true;
			line(tag, style.strikeLine);
		} else if (tag.name == "outline") {
			line(tag, style.outline);
		} else if (tag.name == "stroke") {
			line(tag, style.hollow);
		} else if (tag.name == "shadow") {
			TextStyle::Shadow shadow;
			tag.color(shadow.color);
			shadow.offset = {tag.number("x"), tag.number("y")};
			shadow.blur = tag.number("size");
			style.shadow = shadow;
		} else if (tag.name == "u") {
			style.underline = true;
		} else if (tag.name == "i") {
			style.italic = true;
		} else if (tag.name == "b") {
			style.bold = true;
		} else {
			TextElement element;
			element.name = tag.text("name");
			element.custom = tag.text("custom");
			element.param = tag.text("param");
			if (tag.name == "click") {
				click = int(made.clicks.size());
				// Both ends start at the present position, and close() moves the second. The
				// element's number is read before it is appended below, so it is the place the
				// element will get.
				made.clicks.push_back({made.characters.size(), made.characters.size(), made.elements.size()});
			} else {
				element.kind = TextElement::Kind::replace;
				element.width = std::max(0.0, tag.number("width")) / perPoint_;
				element.height = std::max(0.0, tag.number("height")) / perPoint_;
				element.offsetY = tag.number("offsety");
				element.scale = tag.number("scale");
				element.offsetCx = tag.number("offsetcx");
				element.offsetCy = tag.number("offsetcy");
				// One placeholder character gives the picture a place among the letters, with a
				// run of its own that names the element.
				add(U"\ufffc", int(made.elements.size()));
			}
			made.elements.push_back(std::move(element));
		}
		open_.push_back({tag.name, std::move(style), click});
	}

	static void line(const Tag &tag, TextStyle::Line &into)
	{
		tag.color(into.color);
		into.width = std::max(0.0, tag.number("size", 1));
	}

	void close()
	{
		// Closing tags add no characters, so the range ends right after the last character inside
		// the click.
		if (int click = open_.back().click; click >= 0)
			made.clicks[size_t(click)].to = made.characters.size();
		open_.pop_back();
	}

	// Extends the last run if the style is the same and neither side is a picture. Only the last
	// style is compared: "ab" plain, "c" bold and "d" plain give runs ending at 2, 3 and 4 with
	// styles 0, 1 and 2.
	void add(const std::u32string &characters, int element = -1)
	{
		made.characters += characters;
		auto &style = open_.back().style;
		if (made.styles.empty() || !(made.styles.back() == style))
			made.styles.push_back(style);
		size_t number = made.styles.size() - 1;
		if (element < 0 && !made.runs.empty() && made.runs.back().style == number && made.runs.back().element < 0)
			made.runs.back().end = made.characters.size();
		else
			made.runs.push_back({made.characters.size(), number, element});
	}

	std::string_view text_;
	double perPoint_ = 1;
	std::vector<Open> open_;
};

} // namespace

// Takes exactly six hexadecimal digits after an optional "#" or "0x"; shorter forms such as "#fff"
// give nothing.
std::optional<Color> readColor(std::string_view text)
{
	if (text.starts_with('#'))
		text.remove_prefix(1);
	else if (text.starts_with("0x") || text.starts_with("0X"))
		text.remove_prefix(2);
	uint32_t value = 0;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
	if (text.size() != 6 || error != std::errc() || end != text.data() + text.size())
		return {};
	return Color::of(value);
}

StyledText readMarkup(std::string_view text, const TextStyle &base)
{
	StyledText read = std::move(Reader(text, base).made);
	// A text that added no characters has no style yet, and the base then stands in, so the result
	// has at least one.
	if (read.styles.empty())
		read.styles.push_back(base);
	return read;
}

} // namespace engine
