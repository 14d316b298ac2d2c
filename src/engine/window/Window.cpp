#include "engine/window/Window.h"

#include "engine/draw/Gpu.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Scenery.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Fonts.h"

#include <SDL.h>
#include <dlfcn.h>

#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <thread>

namespace engine {

// How much larger than usual the desktop wants things. X11 counts in pixels, and SDL doesn't tell; others scale windows by
// themselves.
static double desktopScale()
{
	std::string driver = SDL_GetCurrentVideoDriver();
	void *library = driver == "x11" ? dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD) : nullptr;
	if (!library)
		return 1;
	auto open = reinterpret_cast<void *(*)(const char *)>(dlsym(library, "XOpenDisplay"));
	auto read = reinterpret_cast<char *(*)(void *, const char *, const char *)>(dlsym(library, "XGetDefault"));
	auto close = reinterpret_cast<int (*)(void *)>(dlsym(library, "XCloseDisplay"));
	void *display = open(nullptr);
	if (!display)
		return 1;
	const char *dots = read(display, "Xft", "dpi"); // an inch
	double scale = dots ? std::atof(dots) / 96 : 1;
	close(display);
	return std::clamp(scale, 1.0, 4.0);
}

static bool isOnWayland()
{
	return SDL_GetCurrentVideoDriver() == std::string("wayland");
}

// Wayland never says that a window is minimised. Where SDL 3 does SDL 2's work, it knows at least when the desktop doesn't show
// the window, but one must ask SDL 3 itself: SDL 2 has a function of the same name, whose flags mean other things.
static bool isOccluded(SDL_Window *window)
{
	constexpr Uint64 occluded = 4;
	static void *const library = isOnWayland() ? dlopen("libSDL3.so.0", RTLD_LAZY | RTLD_NOLOAD) : nullptr;
	static const auto flags =
		reinterpret_cast<Uint64 (*)(SDL_Window *)>(library ? dlsym(library, "SDL_GetWindowFlags") : nullptr);
	return flags && (flags(window) & occluded);
}

struct Window::Inside {
	using Clock = std::chrono::steady_clock;
	static constexpr const char *dataName = "inside"; // by which its window leads back to it
	Clock::time_point drawn;                          // when the last picture was handed over
	SDL_Window *window = nullptr;
	SDL_GLContext context = nullptr;
	Gpu *gpu = nullptr; // the painter's
	int heldPictures = 0;
	SDL_Rect typedAt{}; // as the desktop has been told
	std::unique_ptr<Painter> painter;
	bool open = true, active = true, mouseDown = false, isShortcut = false, offscreen = false, hasDrawn = false, hasShown = false;

	Size pixels() const
	{
		int width = 0, height = 0;
		SDL_GL_GetDrawableSize(window, &width, &height);
		return {double(std::max(1, width)), double(std::max(1, height))};
	}
	// The part of the world that is seen: the scene, and in wide windows what stands beside it; of a scene whose size a tool has
	// chosen also what lies above and below.
	Rect view() const
	{
		Size scene = director().screen().realSize, now = pixels();
		constexpr double even = 1 + 1e-6;
		if (double height = scene.width * now.height / now.width; height > scene.height * even)
			return {0, (scene.height - height) / 2, scene.width, height};
		double width = std::max(scene.width, now.width * scene.height / now.height);
		return {(scene.width - width) / 2, 0, width, scene.height};
	}
	// From shares of the window, y down, to the world's points.
	Point toWorld(double x, double y) const
	{
		Rect seen = view();
		return {seen.x + x * seen.width, (1 - y) * seen.height};
	}
	Point mouseToWorld(int x, int y) const
	{
		int width = 1, height = 1;
		SDL_GetWindowSize(window, &width, &height);
		return toWorld(double(x) / width, double(y) / height);
	}
	// Another window for the same pictures, when there is one already.
	void create(const char *title, const SDL_Rect &place, Uint32 flags)
	{
		SDL_Window *former = std::exchange(window, nullptr);
		if (former && !context) // what it has loaded of OpenGL goes with it
			SDL_DestroyWindow(std::exchange(former, nullptr));
		window = SDL_CreateWindow(title, place.x, place.y, place.w, place.h, flags);
		if (window)
			SDL_SetWindowData(window, dataName, this);
		if (context)
			SDL_GL_MakeCurrent(window, context);
		if (former)
			SDL_DestroyWindow(former);
		if (window && !context)
			context = SDL_GL_CreateContext(window);
	}
	void take(const SDL_Event &event);
	static void showDraft(const char *letters);
	void waitForNext();
	void resized()
	{
		Size now = pixels();
		if (!(now == director().screen().sizeInPixels))
			director().setScreen(now);
	}
};

Window::Window(const Options &options) : inside_(std::make_unique<Inside>())
{
	Inside &in = *inside_;
	in.offscreen = options.offscreen;
	auto fail = [](const std::string &what) {
		std::string reason = SDL_GetError();
		throw std::runtime_error(what + (reason.empty() ? "." : " (" + reason + ")."));
	};
	constexpr const char *noScreen = "There is no screen to open a window on; start the game on a desktop";
	SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
	SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
	SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the click that comes back from another window counts
	// Pinyin is seen while it is typed: on X11 in the input method's own window, on Wayland in the field.
	SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");
	SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // a long draft comes whole
	if (options.offscreen) {
		SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
		SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // Ctrl+C would only close a window, and nobody asks this one
	}
	// A window's size is meant in the desktop's points. On Wayland SDL 2 would count in pixels where SDL 3 does its work, and no
	// weaker wish keeps it from that.
	SDL_SetHintWithPriority("SDL_VIDEO_WAYLAND_SCALE_TO_DISPLAY", "0", SDL_HINT_OVERRIDE);
	if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
		fail(noScreen);
	if (!options.offscreen && !SDL_GetHint(SDL_HINT_VIDEODRIVER)) // nobody has asked for a window that nobody sees
		if (std::string driver = SDL_GetCurrentVideoDriver(); driver == "offscreen" || driver == "dummy") {
			SDL_QuitSubSystem(SDL_INIT_VIDEO);
			SDL_ClearError();
			fail(noScreen);
		}
	SDL_EnableScreenSaver(); // keepScreenOn() keeps it away
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
	SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
	SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
	SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
	Uint32 flags =
		SDL_WINDOW_OPENGL | (options.offscreen ? 0 : SDL_WINDOW_ALLOW_HIGHDPI) | (options.resizable ? SDL_WINDOW_RESIZABLE : 0);
	SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height};
	if (SDL_Rect free; !options.offscreen && SDL_GetDisplayUsableBounds(0, &free) == 0 && free.w > 0) {
		// In the middle of what the desktop's bars leave, and smaller where that is, with room for a title bar.
		double scale = desktopScale(), title = 40 * scale;
		if (isOnWayland()) // where nobody is told what the bars take
			title += 48;
		scale = std::min({scale, double(free.w) / options.width, (free.h - title) / options.height});
		place.w = int(options.width * scale);
		place.h = int(options.height * scale);
		place.x = free.x + (free.w - place.w) / 2;
		place.y = free.y + (free.h - int(title) - place.h) / 2;
	}
	for (const char *isForced : {"0", "1"}) { // X11's older way draws faster without a graphics chip, but some drivers lack it
		SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, isForced);
		in.create(options.title.c_str(), place, flags);
		if (in.context)
			break;
	}
	if (!in.window)
		fail("The desktop opens no window for the game");
	if (!in.context)
		fail("The graphics driver lacks OpenGL ES 2, which the game draws with");
	SDL_GL_SetSwapInterval(1);
	auto gpu = makeGlGpu();
	in.gpu = gpu.get();
	in.painter = std::make_unique<Painter>(std::move(gpu));
	if (hasDirector())
		show();
}

void Window::show()
{
	director().setPainter(inside_->painter.get());
	inside_->resized();
}

Window::~Window()
{
	if (hasDirector())
		director().setPainter(nullptr);
	inside_->painter.reset();
	if (inside_->context)
		SDL_GL_DeleteContext(inside_->context);
	if (inside_->window)
		SDL_DestroyWindow(inside_->window);
	SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Painter &Window::painter()
{
	return *inside_->painter;
}
bool Window::isActive() const
{
	return inside_->active && !isOccluded(inside_->window);
}

bool Window::poll()
{
	for (SDL_Event event; SDL_PollEvent(&event);)
		inside_->take(event);
	return inside_->open;
}

void Window::Inside::take(const SDL_Event &event)
{
	TouchDispatcher &touches = director().touches();
	switch (event.type) {
	case SDL_QUIT: open = false; break;
	case SDL_WINDOWEVENT:
		if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
			resized();
		else if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN)
			active = false;
		else if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_SHOWN ||
				 event.window.event == SDL_WINDOWEVENT_EXPOSED)
			active = true;
		else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
			showDraft("");
			const Touch *held = touches.running(0);
			if (std::exchange(mouseDown, false) && held) // it is lifted elsewhere
				touches.touch(0, TouchPhase::cancelled, Point(held->current));
		}
		break;
	case SDL_MOUSEBUTTONDOWN:
	case SDL_MOUSEBUTTONUP:
		if (event.button.button != SDL_BUTTON_LEFT)
			break;
		mouseDown = event.type == SDL_MOUSEBUTTONDOWN;
		SDL_CaptureMouse(mouseDown ? SDL_TRUE : SDL_FALSE); // a drag goes on outside the window
		touches.touch(0, mouseDown ? TouchPhase::began : TouchPhase::ended, mouseToWorld(event.button.x, event.button.y));
		break;
	case SDL_MOUSEMOTION:
		if (mouseDown)
			touches.touch(0, TouchPhase::moved, mouseToWorld(event.motion.x, event.motion.y));
		break;
	case SDL_FINGERDOWN:
	case SDL_FINGERMOTION:
	case SDL_FINGERUP: {
		auto phase = event.type == SDL_FINGERDOWN ? TouchPhase::began
					 : event.type == SDL_FINGERUP ? TouchPhase::ended
												  : TouchPhase::moved;
		touches.touch(int(event.tfinger.fingerId) + 1, phase, toWorld(event.tfinger.x, event.tfinger.y));
		break;
	}
	case SDL_MOUSEWHEEL: {
		int x = 0, y = 0;
		SDL_GetMouseState(&x, &y);
		double sign = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
		touches.wheel(mouseToWorld(x, y), {event.wheel.preciseX * sign, event.wheel.preciseY * sign});
		break;
	}
	case SDL_KEYDOWN:
	case SDL_KEYUP: {
		if (event.key.repeat && event.key.keysym.sym == SDLK_ESCAPE) // held, it would close what nobody has seen yet
			break;
		KeyEvent key;
		key.code = event.key.keysym.sym == SDLK_KP_ENTER ? KeyEvent::enter : event.key.keysym.sym;
		key.pressed = event.type == SDL_KEYDOWN;
		key.shift = event.key.keysym.mod & KMOD_SHIFT;
		key.control = event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
		// Russian, Greek and Arabic layouts have no A, C, V and X: there a shortcut is the key that bears the letter elsewhere.
		isShortcut = key.pressed && key.control && key.code >= 0x80 && !(key.code & SDLK_SCANCODE_MASK);
		if (int place = event.key.keysym.scancode - SDL_SCANCODE_A; isShortcut && place >= 0 && place < 26)
			key.code = 'a' + place;
		if (key.pressed && key.control && key.code == SDLK_v && touches.keysNode()) { // paste
			char *copied = SDL_GetClipboardText();
			key.text = copied ? copied : "";
			SDL_free(copied);
		}
		touches.key(key);
		break;
	}
	case SDL_TEXTINPUT: {
		if (std::exchange(isShortcut, false)) // its letter isn't meant
			break;
		KeyEvent typed;
		typed.text = event.text.text;
		touches.key(typed);
		break;
	}
	case SDL_TEXTEDITING: showDraft(event.edit.text); break;
	case SDL_TEXTEDITING_EXT:
		showDraft(event.editExt.text);
		SDL_free(event.editExt.text);
		break;
	default: break;
	}
}

void Window::Inside::showDraft(const char *letters)
{
	if (TouchDispatcher &touches = director().touches(); touches.keysNode())
		touches.key({.draft = letters});
}

void Window::draw()
{
	Painter &painter = *inside_->painter;
	// What is new on the screen is drawn in several steps when it would take too long; until it is whole, one sees the last
	// picture.
	constexpr double patience = 0.002;
	constexpr int mostHeld = 20; // a third of a second
	inside_->gpu->isWhole = true;
	inside_->gpu->patience = inside_->hasDrawn && inside_->heldPictures < mostHeld ? patience : 1e9;
	GlyphCache &glyphs = fonts().glyphs;
	glyphs.isWhole = true;
	glyphs.patience = inside_->gpu->patience;
	glyphs.spent = 0;
	painter.begin(inside_->view(), inside_->pixels());
	director().pictures().setPaintedBeside(true);
	director().draw(painter,
					std::exchange(inside_->hasDrawn, true) ? 0.004 : 0); // none may take long; the first has enough to do
	painter.end();
	inside_->gpu->patience = glyphs.patience = 1e9;
	bool isBegun = inside_->hasShown || !director().pictures().scenery().hasGaps(); // the first picture doesn't come in pieces
	if ((inside_->gpu->isWhole && glyphs.isWhole && isBegun) || inside_->heldPictures >= mostHeld) {
		inside_->hasShown = true;
		inside_->heldPictures = 0;
		SDL_GL_SwapWindow(inside_->window);
	} else {
		inside_->heldPictures++;
	}
	if (!inside_->offscreen)
		inside_->waitForNext();
}

bool Window::isHeld() const
{
	return inside_->heldPictures > 0;
}

// The screen sets the pace, but where nothing waits for it, frames would come as fast as all cores can make them.
void Window::Inside::waitForNext()
{
	SDL_DisplayMode mode{};
	int perSecond = SDL_GetWindowDisplayMode(window, &mode) == 0 && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
	auto least = std::chrono::duration<double>(0.9 / perSecond); // never longer than the screen would make it wait
	std::this_thread::sleep_until(drawn + std::chrono::duration_cast<Clock::duration>(least));
	drawn = Clock::now();
}

Pixels Window::picture()
{
	Painter &painter = *inside_->painter;
	painter.begin(inside_->view(), inside_->pixels());
	director().draw(painter);
	painter.end();
	return painter.read();
}

void Window::setSize(int width, int height)
{
	if (inside_->offscreen) // what it draws into keeps the size that it was made with
		inside_->create("", {0, 0, width, height}, SDL_WINDOW_OPENGL);
	else
		SDL_SetWindowSize(inside_->window, width, height);
	inside_->resized();
}

Point Window::position() const
{
	int x = 0, y = 0;
	SDL_GetWindowPosition(inside_->window, &x, &y);
	return {double(x), double(-y)};
}

std::optional<Point> cursor()
{
	SDL_Window *window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetMouseFocus() : nullptr;
	auto *inside = window ? static_cast<Window::Inside *>(SDL_GetWindowData(window, Window::Inside::dataName)) : nullptr;
	if (!inside)
		return {};
	int x = 0, y = 0;
	SDL_GetMouseState(&x, &y);
	return inside->mouseToWorld(x, y);
}

void showTypingAt(const Rect &caret)
{
	SDL_Window *window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetKeyboardFocus() : nullptr;
	auto *inside = window ? static_cast<Window::Inside *>(SDL_GetWindowData(window, Window::Inside::dataName)) : nullptr;
	if (!inside)
		return;
	Rect seen = inside->view();
	int width = 1, height = 1;
	SDL_GetWindowSize(window, &width, &height);
	double across = width / seen.width, down = height / seen.height;
	SDL_Rect at{int((caret.x - seen.x) * across), int((seen.top() - caret.top()) * down), int(caret.width * across),
				int(caret.height * down)};
	if (!SDL_RectEquals(&at, &inside->typedAt))
		SDL_SetTextInputRect(&(inside->typedAt = at));
}

void dropDraft()
{
	if (!SDL_WasInit(SDL_INIT_VIDEO) || !SDL_IsTextInputActive())
		return;
	SDL_StopTextInput();
	SDL_StartTextInput();
}

void tellPerson(const std::string &title, const std::string &text)
{
	SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}

void askToQuit()
{
	SDL_Event event{};
	event.type = SDL_QUIT;
	if (SDL_WasInit(SDL_INIT_VIDEO))
		SDL_PushEvent(&event);
}

void keepScreenOn(bool on)
{
	if (SDL_WasInit(SDL_INIT_VIDEO))
		on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void copyToClipboard(const std::string &text)
{
	if (SDL_WasInit(SDL_INIT_VIDEO))
		SDL_SetClipboardText(text.c_str());
}

} // namespace engine
