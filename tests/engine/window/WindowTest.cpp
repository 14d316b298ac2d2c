#include "../draw/DrawTest.h"
#include "engine/node/Touch.h"

#include <SDL.h>

namespace {

struct WindowTest : DrawTest {};

} // namespace

TEST_F(WindowTest, WhoLeavesForAnotherWindowLetsGoOfWhatHeHolds)
{
	std::string heard;
	auto hear = [&](const char *what) { return [&heard, what](const Touch &) { heard += what; }; };
	TouchDispatcher::Listener listener;
	listener.began = [](const Touch &) { return true; };
	listener.moved = hear("moved ");
	listener.ended = hear("ended ");
	listener.cancelled = hear("cancelled ");
	all.touches().listen(scene, listener);
	auto happens = [&](Uint32 type, Uint8 what = 0) {
		SDL_Event event{};
		event.type = type;
		if (type == SDL_WINDOWEVENT)
			event.window.event = what;
		else if (type != SDL_MOUSEMOTION)
			event.button.button = SDL_BUTTON_LEFT;
		SDL_PushEvent(&event);
		window.poll();
	};
	happens(SDL_MOUSEBUTTONDOWN);
	happens(SDL_MOUSEMOTION);
	happens(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
	happens(SDL_MOUSEMOTION); // back again, the button lifted meanwhile
	EXPECT_EQ(heard, "moved cancelled ");
}
