#pragma once

namespace month {

class Steward;

// What one feature adds to a lord's day: a few requests that a person who plays it makes each time he comes. It enters itself in
// a file of its own in src/month/errands:
//
//	void shop(Steward &lord) { lord.ask("shopBuy", ..., 15); } // the seconds that it takes him
//	const Errand entry{Errand::Time::shop, shop};
//
// Errands stand behind his first claim, in this order, and find what he has collected. What takes him long belongs into the
// Steward, where a sitting's time is shared out.
struct Errand {
	enum class Time { affairs, hunt, tavern, shop, houses, presents };
	Errand(Time time, void (*run)(Steward &lord));

	static void runAll(Steward &lord);
};

} // namespace month
