#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChallengeCtrl.h"
#include "engine/node/View.h"

namespace game {

// The ranked challenge's three pages. Each is a view on its node of the screen, hidden until it is shown with a level.

// The level's stages. Whoever has won one fights it again for a better score.
class ActivityChallengeSectionPage : public View {
public:
	using Start = std::function<void(const ActivityChallengeCtrl::Section &)>;
	using View::View;
	void init(int chapterID, Start start);
	void activePage(int level, bool force = false); // asks for the stages; setInfo() shows them
	void disactivePage();
	void setInfo();
	void refreshStamina();

private:
	void showEffect();
	int chapterID_ = 0, level_ = 0; // 0: not shown
	Start start_;
};

// Who stands where on the level. It is asked for once while the screen is open.
class ActivityChallengeRankingPage : public View {
public:
	using View::View;
	void activePage(int level);
	void disactivePage() { node.setVisible(false); }
	void setInfo(const Value &ranking); // {level, rankList}

private:
	void show(const Value &ranks);
	std::map<int, Value> known_; // by level
	int level_ = 0;
};

// What the places bring, and the victory over a whole level.
class ActivityChallengeRewardNode : public View {
public:
	using View::View;
	void activePage(int chapterID, int level);
	void disactivePage() { node.setVisible(false); }
};

} // namespace game
