#pragma once

#include "engine/base/Geometry.h"

#include <memory>
#include <optional>
#include <string>

namespace engine {

class Painter;
struct Pixels;

// The window that a person plays in, with its input: the mouse is finger 0, keys and wheel go to the director's
// touches too. Without a screen (offscreen) it draws the same pictures into memory, for scripts and tests.
//
// Makes the OpenGL ES 2 context and the painter that draws with it. It shows the director that stands when it is
// made; one that comes later, after a restart of the game, is given to it with show().
class Window {
public:
	struct Options {
		std::string title;
		int width = 640, height = 1136; // in points of the desktop
		bool offscreen = false, resizable = true;
	};
	explicit Window(const Options &options); // throws std::runtime_error with the reason
	~Window();
	Window(const Window &) = delete;
	Window &operator=(const Window &) = delete;

	void show(); // the present director
	Painter &painter();
	bool poll();            // hands what has happened to the director; false once the person has closed the window
	void draw();            // the running scene
	bool isHeld() const;    // the last picture is still seen, since what is new on the screen takes several drawings
	Pixels picture();       // of the running scene as it stands now
	bool isActive() const;  // false while it is minimised: draw nothing then
	Point position() const; // on the desktop, in its points, y up
	void setSize(int width, int height);

private:
	friend std::optional<Point> cursor();
	friend void showTypingAt(const Rect &caret);
	struct Inside;
	std::unique_ptr<Inside> inside_;
};

std::optional<Point> cursor();        // where the mouse rests in the scene; nothing while it is over no window of ours
void showTypingAt(const Rect &caret); // in the scene; the desktop's lists of Chinese letters open there
void dropDraft();                     // an input method forgets what it hasn't typed yet
void tellPerson(const std::string &title, const std::string &text); // in a box of the desktop's own; needs no window
void askToQuit();                                                   // as if the person had closed the window
void keepScreenOn(bool on); // where nobody touches anything for long; else the desktop's screen saver comes when it likes
void copyToClipboard(const std::string &text); // nothing happens without a window

} // namespace engine
