/*
 * Feeds made-up SDL events to a real window and checks what comes out at the touch dispatcher.
 * Each test pushes events into SDL's queue and polls the window, which turns them into touches,
 * keys or drafts for the listeners on the scene. The listeners write what they hear into one
 * string, so both kind and order are compared. The window, the scene and the dispatcher come from
 * the drawing fixture.
 */
#include "../draw/DrawTest.h"
#include "engine/node/Touch.h"
#include "support/isSdl3Behind.h"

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
	// The loss of focus cancels the press, so the second motion belongs to no touch and isn't
	// heard.
	EXPECT_EQ(heard, "moved cancelled ");
}

TEST_F(WindowTest, WhoIsTypedIntoHearsOfAnInputMethodsDraft)
{
	if (test::isSdl3Behind())
		GTEST_SKIP() << "SDL 3 ends the program when it is given typed text";
	std::string heard;
	auto hear = [&](const KeyEvent &key) {
		heard += key.draft ? "<" + *key.draft + ">" : "key ";
		return true;
	};
	auto happens = [&](SDL_Event event) {
		SDL_PushEvent(&event);
		window.poll();
	};
	SDL_Event brief{}, lengthy{}, leaving{};
	brief.type = SDL_TEXTEDITING;
	SDL_strlcpy(brief.edit.text, "ni", sizeof brief.edit.text);
	lengthy.type = SDL_TEXTEDITING_EXT;
	// The long form carries a pointer that the receiver has to free with SDL_free, hence a copy
	// from SDL's own allocator.
	lengthy.editExt.text = SDL_strdup("ni'hao");
	leaving.type = SDL_WINDOWEVENT;
	leaving.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
	all.touches().listenKeys(scene, hear);
	happens(brief); // nobody is typed into
	all.touches().takeKeys(scene, hear, [] {});
	happens(brief);
	happens(lengthy);
	happens(leaving);
	// The first "ni" is missing, since a mere listener gets no drafts. The empty one at the end
	// comes from the lost focus and clears what was begun.
	EXPECT_EQ(heard, "<ni><ni'hao><>");
}

// Who writes Russian holds Ctrl and the key on which others have the letter; some systems send its own letter behind that.
TEST_F(WindowTest, ShortcutsWorkOnKeyboardsWithoutLatinLetters)
{
	if (test::isSdl3Behind())
		GTEST_SKIP() << "SDL 3 ends the program when it is given typed text";
	std::string heard;
	all.touches().takeKeys(
		scene,
		[&heard](const KeyEvent &key) {
			if (!key.text.empty())
				heard += key.text;
			else if (key.pressed)
				heard += key.control ? "Ctrl+" + std::string(1, char(key.code)) : "key ";
			return true;
		},
		[] {});
	auto press = [&](SDL_Keycode letter, SDL_Scancode place, Uint16 held, const char *text) {
		SDL_Event event{};
		event.type = SDL_KEYDOWN;
		event.key.keysym = {place, letter, held, 0};
		SDL_PushEvent(&event);
		if (*text) {
			event = {};
			event.type = SDL_TEXTINPUT;
			SDL_strlcpy(event.text.text, text, sizeof event.text.text);
			// Both events are queued before the one poll, so the text comes right behind its key.
			SDL_PushEvent(&event);
		}
		window.poll();
	};
	press(0x444, SDL_SCANCODE_A, KMOD_LCTRL, "ф");
	press(0x444, SDL_SCANCODE_A, 0, "ф");
	press(SDLK_a, SDL_SCANCODE_Q, KMOD_LCTRL, ""); // a French one has its A there
	// With Ctrl the Russian key counts as the A of its place, and the letter sent behind it is
	// dropped. Without Ctrl key and text both arrive. The French key goes by its letter, not by
	// its place.
	EXPECT_EQ(heard, "Ctrl+akey фCtrl+a");
}
