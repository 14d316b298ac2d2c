#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/node/View.h"

namespace game {

class BattleChar;
class BattleView;

// What leads a newcomer through a battle: a finger that taps or drags, and gems and units that shine while the rest is dark.
//
// While a main guide leads through the first battle, it teaches his first moves by itself, and hints follow them. What guides
// point to on this screen by a word (see GuideView) is found here, too.
class BattleGuide {
public:
	explicit BattleGuide(BattleView &view);

	bool hasLessons() const; // until he has heard them once; or the battle is an exercise, which has some each time
	void startLessons();
	void onWaitInput(); // whoever is hurt and has never used what he carries is shown how
	void onGameOver();

	// --- a finger, one at a time; places are in the content node's space
	void showFingerClick(const Rect &rect);
	void showFingerAt(const BattleChar &unit);
	void showFingerMove(Point startPos, Point endPos);
	void hideFinger();

	// --- what shines, until all of it is cancelled
	void brightenGem(int row, int col);
	void brightenHero(int index, const std::string &battleSide);
	void cancelBrightenGem(int row, int col); // it alone; the rest stays dark
	void cancelBrighten();
	void enablePromptOnTouchOutside(); // it gets dark only for a moment, when a finger lands elsewhere

	// --- what guides ask for
	int getAttackerIndexOfFirstNotHealthFull() const; // whom a thing can heal; 0: nobody
	bool checkIsCarryingBattleItem(int itemID) const;
	// "healingItem", "healingTarget", "battleItem:226...", "battleTarget:attacker:1" (who stands there, while it is chosen
	// whom to use a thing on); nothing: not now.
	Ref<Node> getTarget(const std::string &item) const;

private:
	Flow<> tabLessons(Context &c);
	Flow<> tabElements(Context &c);
	bool teachSkill();
	bool teachSwap();
	void brighten(Node &node);
	static void unlight(Node &node);
	void prompt(Point world);
	Ref<Node> newFinger();

	BattleView &view_;
	Ref<Node> maskGuide_, finger_;
	NodeList bright_;
	bool isPrompting_ = false;
};

} // namespace game
