#pragma once

#include "engine/node/View.h"

#include <optional>

namespace game {

class basePanel;

// A screen that takes touches at some places without a widget there tells where.
class TakesSomeTouches {
public:
	virtual ~TakesSomeTouches() = default;
	virtual bool takesTouch(Point world) const = 0;
};

// People double-click, and phones are slow: the second of two taps at one place isn't meant for what the first one has brought
// to the front, a screen that it has opened or one that it has uncovered. It does nothing there.
//
// Quick taps on one and the same screen all count, unless it says that it has changed, and so does a tap elsewhere. Stands on the
// node that holds all screens.
class TapGuard : public View {
public:
	static constexpr double tooSoon = 0.35; // seconds: nobody has seen something new and answered it by then

	explicit TapGuard(Node &screens);
	bool holdsBack(Point tap); // it would do nothing now

	// A screen says so when a tap has opened or closed a part of it, or has switched what the next one would switch back.
	static void screenHasChanged();

private:
	using Screens = std::vector<std::weak_ptr<View>>;
	Screens reachedAt(Point tap) const; // the screen that it lands on, and those that it reaches through a tip or a bar
	void look();

	std::optional<Point> lastTap_;
	Screens reached_; // by the last tap
	Screens new_;     // what another tap at its place would reach now, and the last one didn't
	double newSince_ = 0;
	std::optional<double> changedSince_; // the screen itself, after the last tap
};

} // namespace game
