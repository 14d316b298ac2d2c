#pragma once

#include <SDL_version.h>

namespace test {

// Whether SDL 2 only passes everything on to SDL 3, as on newer desktops: such versions are 2.32.50 and later, while SDL 2's own
// have stayed below 2.x.50. Typed text that a program gives it ends the program there.
inline bool isSdl3Behind()
{
	SDL_version library;
	SDL_GetVersion(&library);
	return library.patch >= 50;
}

} // namespace test
