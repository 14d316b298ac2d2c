#include "app/common/helpers/clipboard.h"

#include "engine/window/Window.h"

namespace game {

void ZadaDCopyText(const std::string &text)
{
	engine::copyToClipboard(text);
}

} // namespace game
