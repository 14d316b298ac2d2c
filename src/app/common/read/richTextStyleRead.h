#pragma once

#include "engine/base/Value.h"

// The styles that texts name in their marks, from the table rich_text_style.
namespace game::richTextStyleRead {

Value getStyle(std::string_view name); // nothing when there is none
// See i18n_rich_html.
std::string i18nParseRichText(const Value &id, const Value &arguments, const Value &coverStyles);

} // namespace game::richTextStyleRead
