#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/uiDeque.h"
#include "engine/files/Json.h"

namespace game {

// Opens a box by itself as soon as the player idles in the city, one after another: news that wait for him.
inline void showWhenIdle(vandoContext &owner, const std::string &screen, const Value &args = {})
{
	gUiDeque->addNews(owner, screen + engine::Json::encode(args), [&owner, screen, args](int id) {
		owner.call(screen, flow([screen, args, id](Context &c) -> Flow<> {
					   if (auto view = gUIMgr->showBox(screen, args))
						   co_await c.call("view", view->closed());
					   gUiDeque->closeDeque(id);
				   }));
	});
}

} // namespace game
