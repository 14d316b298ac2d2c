#pragma once

#include "engine/base/Value.h"
#include "engine/text/Label.h"

namespace game {

// Texts with markup, for labels that show it: coloured and sized runs, edges, taps, pictures in the line.
//
// A style is a record, in which any field may be missing: color (a number 0xrrggbb, {r, g, b} or "#rrggbb"), size,
// lineHeight, face; strike, outline and stroke {color, size}, shadow {color, size, x, y}; u, i, b; c with name and
// custom for a run that can be tapped; fontName, a font model's.
std::string ZadaDWrapHtmlTagByStyle(const std::string &text, const Value &style);
// A picture in the line: {param = "#frame", name, width, height, custom, offsety, scale, offsetcx, offsetcy}. Without a
// size it has its own.
std::string ZadaDWrapReplaceTag(const Value &data);

// What players write must not become markup: arguments are escaped, all but those that are given as markup(). Numbers have their
// language's marks, as in other texts.
std::string escapeMarkup(std::string_view text);
Value markup(const std::string &text);
std::string markupOf(const Value &argument);

// The text of an id, each argument in the style of its name; "__default" is for the whole.
std::string i18n_html(const Value &id, const Value &arguments = {}, const Value &styles = {});
// The text of an id, or a text itself, with runs in named styles: "Pay %{sred}%{count}%{/sred} %{icon}". The styles
// stand in the table rich_text_style; one given here replaces the table's. A style with an img puts a picture there.
std::string i18n_rich_html(const Value &id, const Value &arguments = {}, const Value &coverStyles = {});

void ZadaDChangeTextToHtml(Label &label); // from now on it shows markup, with its pictures
inline void ZadaDChangeTextToHtml(const Ref<Label> &label)
{
	ZadaDChangeTextToHtml(*label);
}
struct HtmlTextParams {
	double fontSize = 20;
	std::optional<HAlign> hAlign = {}; // where reading begins
	VAlign vAlign = VAlign::centre;
	Point anchor = {0.5, 0.5}, pos = {};
};
Ref<Text> ZadaDCreateHtmlRichText(const HtmlTextParams &params = {}, const std::string &text = {});
void ZadaDFormatLabelHtmlDisplay(Label &label, const std::string &text); // in the label's own colour
std::string ZadaDFormatHtml(const std::string &text, const std::string &opening, const std::string &closing);

std::string VellDgetHexColorStrFromInt(int64_t color); // 0xd24646 gives "#d24646"

// For texts that appear letter by letter: entry i has the first i characters and every tag. A tag is a style's mark,
// "%{...}", or with html an element.
enum class TagKind { marks, html };
std::vector<std::string> ZadaDGetPrintRichTextList(std::string_view text, TagKind tags = TagKind::marks);

// Texts from outside, above all names.
bool ZadaDIsUtf8String(std::string_view text, size_t *position = nullptr); // where the first bad character begins, from 1
std::string VellCheckUtf8String(const std::string &text);                  // "???", and a report, when it isn't
std::string ZadaDCheckHtmlUtf8Str(const std::string &name);                // also escaped

// Tells the maker of a text that isn't well-formed, and who has let it in. Client sets it.
extern void (*reportBadText)(const std::string &error, const std::string &stack);

} // namespace game
