/*
 * Turns texts with marks such as %{name} into markup. A mark with a matching end has its inside
 * wrapped in a style, while a lone one is replaced by an argument, a filled-in value or a picture.
 * i18nParseRichText is the way in: Reader handles plain ids at once, and deferred texts go through
 * i18nt_parse.
 */
#include "app/common/read/richTextStyleRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/i18n.h"
#include "app/common/localized/textMarks.h"
#include "engine/base/Log.h"

namespace game::richTextStyleRead {

Value getStyle(std::string_view name)
{
	return gConfig->getCustomConfigByKey("rich_text_style", "name", name, true);
}

namespace {

// Holds only references, so the arguments and styles must outlive it.
struct Reader {
	const Value &arguments, &coverStyles;

	std::string read(std::string_view text) const
	{
		std::string result;
		while (!text.empty()) {
			// Without an opening mark, open is the text's length and no closing brace is found
			// from there, so the whole rest is copied as it stands. The same happens to a mark
			// whose brace is missing.
			size_t open = std::min(text.find("%{"), text.size()), close = text.find('}', open);
			result += text.substr(0, close == text.npos ? text.size() : open);
			if (close == text.npos)
				break;
			std::string_view name = text.substr(open + 2, close - open - 2);
			std::string_view rest = text.substr(close + 1);
			std::string end = "%{/" + std::string(name) + "}";
			// The nearest end of the same name closes the pair. The inside is read by the same
			// method, so marks of other names may stand in it.
			if (size_t to = rest.find(end); to != rest.npos) {
				result += ZadaDWrapHtmlTagByStyle(read(rest.substr(0, to)), style(name));
				rest.remove_prefix(to + end.size());
			} else {
				result += mark(name);
			}
			text = rest;
		}
		return result;
	}

	// A style handed in by the caller wins over the table's row of that name. A missing one is
	// reported and returned as nothing.
	Value style(std::string_view name) const
	{
		Value found = coverStyles.has(name) ? coverStyles[name] : getStyle(name);
		if (found.isNothing())
			reportOnce("rich text style " + std::string(name), "missing rich text style " + std::string(name));
		return found;
	}

	// Arguments come first, then names with a bar, then styles that have a picture. A name that is
	// none of these is put back as it stood.
	std::string mark(std::string_view name) const
	{
		if (arguments.has(name))
			return markupOf(arguments[name]);
		if (name.find('|') != name.npos)
			return escapeMarkup(fillMark(name, arguments).value_or(""));
		Value look = style(name);
		if (!look.has("img"))
			return "%{" + std::string(name) + "}";
		// Cloned, so that param is not written into the style itself.
		Value picture = look.clone();
		picture.set("param", look["img"]);
		return ZadaDWrapReplaceTag(picture);
	}
};

} // namespace

std::string i18nParseRichText(const Value &id, const Value &arguments, const Value &coverStyles)
{
	if (!id.isTable())
		return Reader{arguments, coverStyles}.read(i18n(id));
	// Texts with a format are parsed as they are; the arguments and styles passed in have no part
	// in them.
	if (id.has("format"))
		return i18nt_parse(id).toText();
	Value all = Value::table(); // a deferred text is read the same way, with its own arguments
	// The caller's arguments are set last and so replace the text's own ones of the same name.
	for (const Value &some : {id["args"], arguments})
		for (auto [name, value] : some.entries())
			all.set(name, value);
	return i18nt_parse(i18nt_rich_html(id["i18n"], all, coverStyles)).toText();
}

} // namespace game::richTextStyleRead
