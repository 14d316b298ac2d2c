/*
 * Passes the text on unchanged to the window layer's clipboard.
 */
#include "app/common/helpers/clipboard.h"

#include "engine/window/Window.h"

namespace game {

void ZadaDCopyText(const std::string &text)
{
	copyToClipboard(text);
}

} // namespace game
