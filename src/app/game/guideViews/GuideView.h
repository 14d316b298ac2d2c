#pragma once

#include "app/common/ui/TapGuard.h"
#include "app/common/ui/basePanel.h"

#include <set>

namespace game {

// Shows a guide to the player: a finger on what he should tap, and the chancellor's words to it.
//
// A guide is a list of rules, each for one screen: {on: the screen that lies on top, "*": whichever, tap: a node of it or
// "Screen/node" of a bar beside it, text, hint: only while that red dot stands (gHintType, or [gHintType, its parameter]), ends:
// its tap ends the guide, at: where its words stand, a share of the screen's height, when they would hide what they speak of,
// after: seconds without a touch until a mild one shows it}. The first that fits counts, so a guide finds its way again
// whatever the player has done meanwhile, and goes on after a lost link. A rule with a text and nothing to tap says it once,
// until a tap; with byTheWay, a message, until that has been sent, and meanwhile they keep no touch from the screen.
//
// The rules stand in order from the aim back to the start. Targets that are gray or disabled are passed over.
//
// While a strict guide points somewhere, its list or map moves there, and the rest of the screen takes no touches; whoever taps
// beside it often enough lets it go, and it comes back as a mild one. That waits until the player hesitates, moves the list or
// map only for who hesitates long, and blocks nothing but while it has words alone to say.
class GuideView : public basePanel, public TakesSomeTouches {
public:
	struct Args {
		Value rules;
		bool isMild = false;
		bool endsInVain = false; // when the player taps on and on without getting nearer to its aim
		int64_t id = 0;          // 0: a feature's own, which has no row
	};
	explicit GuideView(Node &layout);
	void onInit(const Args &args);
	bool isDone() const { return isDone_; } // a rule that ends the guide has been followed

	bool takesTouch(Point world) const override; // it is kept from the screen below
	bool customNavigateBackHandler() override;   // so is the back key, which is a tap beside the target

	static Ref<Node> findTarget(const Value &rule); // what is to be tapped, when the rule fits now

private:
	bool fits(const Value &rule) const;
	bool isByTheWay() const;
	void look();
	void follow(int index);
	void point();
	void showTalk(const Value &rule);
	void placeTalk();
	void countTap();
	void onStray();
	void onLifted(Point world);
	void hideAll();

	Args guide_;
	int current_ = 0; // the rule that is shown, from 1
	int nearest_ = 0; // to the aim, of those that have been shown
	int pressed_ = 0; // the rule whose target is touched: a mild one shows nothing meanwhile
	std::set<int> said_;
	Ref<Node> target_, pressedTarget_, finger_ = nullptr, nodeTalk = child("nodeTalk");
	Rect place_; // of the target, in this screen
	double idle_ = 0;
	int strayTaps_ = 0, vainTaps_ = 0;
	bool isDone_ = false;
};

} // namespace game
