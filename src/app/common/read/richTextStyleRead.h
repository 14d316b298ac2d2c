#pragma once

#include "engine/base/Value.h"

// The styles that texts name in their marks, from the table rich_text_style.
namespace game::richTextStyleRead {

engine::Value getStyle(std::string_view name); // nothing when there is none
// See i18n_rich_html.
std::string i18nParseRichText(const engine::Value &id, const engine::Value &arguments, const engine::Value &coverStyles);

} // namespace game::richTextStyleRead
