#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/uiDeque.h"
#include "engine/files/Json.h"

namespace game {

// Opens a box by itself as soon as the player idles in the city, one after another: news that wait for him.
// isStill: asked when its turn has come; without it there is always something to tell.
inline void showWhenIdle(vandoContext &owner, const std::string &screen, const Value &args = {},
						 std::function<bool()> isStill = {})
{
	gUiDeque->addNews(owner, screen + engine::Json::encode(args), [&owner, screen, args, isStill = std::move(isStill)](int id) {
		if (isStill && !isStill())
			return gUiDeque->closeDeque(id);
		owner.call(screen, flow([screen, args, id](Context &c) -> Flow<> {
					   UIMgr::ViewPtr view;
					   try {
						   view = gUIMgr->showBox(screen, args);
					   } catch (...) { // the others are to open all the same
						   gUiDeque->closeDeque(id);
						   throw;
					   }
					   if (view)
						   co_await c.call("view", view->closed());
					   gUiDeque->closeDeque(id);
				   }));
	});
}

} // namespace game
