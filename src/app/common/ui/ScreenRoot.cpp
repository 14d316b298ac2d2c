#include "app/common/ui/ScreenRoot.h"

#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"

namespace game {

bool ScreenRoot::isPainting()
{
	Pictures &pictures = director().pictures();
	return !pictures.isPainted(pictures.lastPainting());
}

void ScreenRoot::showWhenPainted(bool keepsWindow)
{
	keepsWindow_ = keepsWindow;
	awaited_ = director().pictures().lastPainting();
	until_ = director().scheduler().now() + longest;
}

void ScreenRoot::awaitPictures()
{
	if (std::exchange(awaited_, 0))
		director().pictures().takePainted(longest);
}

void ScreenRoot::drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last)
{
	if (awaited_ && !director().pictures().isPainted(awaited_) && director().scheduler().now() < until_) {
		if (keepsWindow_)
			painter.setUnfinished();
		return;
	}
	awaited_ = 0;
	Node::drawChildren(painter, state, first, last);
}

} // namespace game
