/*
 * Looks up texts by id, fills their marks, and builds and resolves deferred records. i18nt() and
 * its kin only store id, arguments and format in a table; i18nt_parse() later turns that into
 * text, resolving nested records first. The plain format ends in TextTable::get(), which reads the
 * table gTexts points to and calls fillMark() for each mark, so gTexts must be set before a text
 * is resolved.
 */
#include "app/common/localized/i18n.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/textMarks.h"
#include "engine/base/Log.h"

#include <stdexcept>

namespace game {

TextTable *gTexts = nullptr;

// Also where the number is marked up: <b>1</b>.
static bool isOne(std::string_view shown)
{
	std::string plain;
	for (bool isTag = false; char letter : shown)
		if (letter == '<' || isTag)
			isTag = letter != '>';
		else
			plain += letter;
	return plain == "1";
}

std::optional<std::string> fillMark(std::string_view mark, const Value &arguments)
{
	// For "num|day|days" forms is 3 and many is 7: a shown "1" gives "day", anything else "days".
	// With one form only, as in "num|day", that form serves for every number.
	size_t forms = std::min(mark.find('|'), mark.size());
	const Value &argument = arguments[mark.substr(0, forms)];
	if (argument.isNothing())
		return {};
	std::string shown = argument.isNumber() ? groupThousands(argument.toText()) : argument.toText();
	if (forms == mark.size())
		return shown;
	size_t many = std::min(mark.find('|', forms + 1), mark.size());
	return std::string(isOne(shown) || many == mark.size() ? mark.substr(forms + 1, many - forms - 1) : mark.substr(many + 1));
}

std::string TextTable::get(const Value &id, const Value &arguments,
						   const std::function<std::string(std::string_view)> &escape) const
{
	const Value *found = &texts_[id];
	// Text that is no number gives back the two different defaults, so the comparison fails;
	// "450052" gives the same value twice and is looked up again as a number.
	if (found->isNothing() && id.isText() && !id.text().empty() && id.toReal(1) == id.toReal(2)) // a number as text
		found = &texts_[Value(id.toWhole())];
	if (found->isNothing() && id.isNumber())
		reportOnce("text " + id.toText(), "missing text " + id.toText());
	std::string text = found->isNothing() ? id.toText() : found->toText();
	if (escape)
		text = escape(text);
	if (arguments.empty())
		return text;
	std::string result;
	size_t at = 0;
	for (size_t open; (open = text.find("%{", at)) != text.npos;) {
		size_t close = text.find('}', open);
		// A mark that is never closed ends the search, and the rest is copied as it stands.
		if (close == text.npos)
			break;
		result.append(text, at, open - at);
		if (auto filled = fillMark(std::string_view(text).substr(open + 2, close - open - 2), arguments))
			result += *filled;
		else
			result.append(text, open, close + 1 - open); // a style's mark, or nothing given
		// The search goes on in text, not in result, so a "%{" inside an argument isn't filled in
		// turn.
		at = close + 1;
	}
	return result.append(text, at);
}

Value i18ntOf(const Value &id, const Value &arguments)
{
	Value record = Value::table({{"i18n", id}});
	record.set("args", arguments);
	return record;
}

Value i18nt(const Value &id, TextArguments arguments)
{
	return i18ntOf(id, arguments.size() ? Value::table(arguments) : Value());
}

static Value withStyles(int format, const Value &id, const Value &arguments, const Value &styles)
{
	Value record = i18ntOf(id, arguments);
	record.set("format", format);
	record.set("styles", styles);
	return record;
}

Value i18nt_html(const Value &id, const Value &arguments, const Value &styles)
{
	return withStyles(2, id, arguments, styles);
}
Value i18nt_rich_html(const Value &id, const Value &arguments, const Value &styles)
{
	return withStyles(3, id, arguments, styles);
}

Value i18nt_parse(const Value &record)
{
	if (!record.isTable() && !record.isList())
		throw std::runtime_error("[args] type error");
	if (record.empty())
		return "";
	const Value &id = record["i18n"];
	if (id.isNothing())
		return record;
	// withStyles() is given these as bare 2 and 3, so the order must stay. A record without a
	// format counts as plain, and an unknown format gives an empty text.
	enum { plain = 1, html, richHtml };
	int format = record["format"].toInt(plain);
	Value arguments = Value::table(); // the record itself is resolved again in another language
	for (auto [name, value] : record["args"].entries()) {
		bool isDeferred = value.isTable() || value.isList();
		Value text = isDeferred ? i18nt_parse(value) : value;
		// Only a nested record with a format of its own, inside an outer one that isn't plain,
		// goes in as markup.
		arguments.set(name,
					  isDeferred && format != plain && value["format"].toInt(plain) != plain ? markup(text.toText()) : text);
	}
	return format == plain      ? i18n(id, arguments)
		   : format == html     ? i18n_html(id, arguments, record["styles"])
		   : format == richHtml ? i18n_rich_html(id, arguments, record["styles"])
								: "";
}

} // namespace game
