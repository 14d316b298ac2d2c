#pragma once

#include "engine/base/Value.h"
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

// Stands on each row of a list and says whom it shows: the nodes of rows serve one record after another.
struct ShownRecord : View {
	using View::View;
	Value id;
};

// Stands on a button that is wanted as soon as it comes under the finger: "Collect", by which somebody goes down a list, or
// "Teach", which is off until its answer is here.
//
//	btnReceive->as<EachTapCounts>();
struct EachTapCounts : View {
	using View::View;
};

// Stands on a button that pays, or gives something up, without a question. Who taps on at or near one place, quicker than one
// looks, may not have seen it yet. So he presses it only if his first tap there could reach it or just missed it, if he has
// pressed it within the last ten seconds, or once it has lain under his finger for five. His other taps on it do nothing.
//
//	btnRevive->as<Pays>();
struct Pays : View {
	using View::View;
};

// People double-click, and phones are slow: the second of two taps at one place isn't meant for what has come under the finger
// since the first one, a screen, another button, or the same one of another row. It does nothing there.
//
// Quick taps on one and the same button all count, unless its screen says that it has changed, and so does a tap elsewhere.
// Stands on the node that holds all screens.
class TapGuard : public View {
public:
	static constexpr double tooSoon = 0.35; // seconds: nobody has seen something new and answered it by then

	explicit TapGuard(Node &screens);
	bool holdsBack(Point tap); // it would do nothing now

	// A screen says so when the button under the finger stays and does something else now: it would undo what has just been done.
	static void screenHasChanged();
	// The tap that is just being answered is one of many at its place, less than a second apart: who taps on and on hasn't seen
	// that they have begun to mean something that he should decide on. Who keeps trying has: the button answers him within a
	// second and a half after it has come under his finger.
	static bool isOneOfMany();
	// The same for what he would pay for: it answers him after a pause, or once it has lain under his finger for five seconds.
	static bool isTappingAway();
	static double pauseBeforeTap(); // seconds from the landing of the touch before it, wherever that was

private:
	using Things = std::vector<Value>; // by what tells one from another
	// What a tap at the last one's place would reach that the last one hasn't reached.
	struct News {
		Things before, now;
		double since = 0;
		void look(Things reached);
		bool isFresh(double seconds) const;
	};
	// The screen that it lands on, and those that it reaches through a tip or a bar; the widgets on them, and which of these pay.
	struct Reached {
		Things screens, widgets, paying;
		bool isButton = false; // one of them, so none has been missed
	};
	Reached reachedAt(Point tap) const;
	Reached lookAt(Point tap);
	Things payingAround(Point tap) const;
	void look();
	bool isTappingOn(Point tap) const;
	bool isMeant(const Things &paying) const;
	bool isAtLastTap(Point tap) const;
	bool isScreenNew() const;
	bool isWidgetNew() const;

	std::optional<Point> lastTap_; // that counted, as long as another may follow it
	double tappedAt_ = 0;
	int finger_ = 0; // that is down, or was
	News screens_, widgets_;
	News underFinger_;                   // the widgets there, over all taps: it knows none from before
	std::optional<double> changedSince_; // the screen itself, after the last tap
	std::optional<Point> lastTouch_;     // also one that did nothing
	double touchedAt_ = 0, pause_ = 0;
	bool isOneOfMany_ = false;
	bool isTappingAway_ = false;
	Things firstOfMany_, lastPaid_; // the paying widgets that the first of these taps meant, and those pressed last
	double paidAt_ = 0;
};

} // namespace game
