#pragma once

#include "app/common/ui/baseView.h"

#include <map>

namespace game {

// What dresses the buttons of offers and events: pictures, letters and particles that move for ever. Each dressing is a row of
// the table entry_effect, whose head tells how to write one.
//
//	EntryEffect::dress(button, "lordEquip");            // behind the button
//	Ref<Node> sign = EntryEffect::make("goldPackage"); // one that stands by itself; some are buttons
//
// It lives as long as its nodes. Taps, and what leads where, are the caller's.
class EntryEffect : public View {
public:
	static Ref<Node> dress(const Ref<Node> &target, const std::string &name); // null without a target or a row
	static Ref<Node> make(const std::string &name);                           // likewise
	// The time left on a dressing that has a place for it, as breakIceGift; below 0 the label stays as it is.
	static void setTime(const Ref<Node> &dressing, double seconds);

	static bool isAround(const std::string &name); // it plays around a picture, which stays

	using View::View;

private:
	void build(Node &on, const Value &layers);
	Ref<Node> makeLayer(const Value &row);
	void play(const Ref<Node> &layer, const Value &row);
	Ref<Action> steps(const Value &rows);
	Ref<Action> step(const Value &row);
	void trigger(const Value &row);

	std::map<std::string, Value> late_,
		once_; // layers that come with their first burst; steps that are played when others say so
};

} // namespace game
