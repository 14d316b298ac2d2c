#pragma once

#include "app/common/helpers/richText.h"

namespace game {

struct TextPiece { // a character, or a whole tag
	std::string txt;
	bool isTag = false;
};
std::vector<TextPiece> ZadaDHtmlTextSplit(std::string_view text, TagKind tags = TagKind::marks);

} // namespace game
