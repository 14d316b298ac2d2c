#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MiniGameDogCtrl.h"
#include "engine/node/View.h"

#include <functional>
#include <optional>
#include <vector>

namespace game {

// A stage's sign on its chapter's land: ahead, the next one, or won with so many stars.
//
// When a stage becomes the next one, that is shown once for each player: the way there lights up, then the sign. The layout
// is nodeSectionItem; one serves the stages at its place in all chapters.
class SectionItem : public View {
public:
	explicit SectionItem(Node &layout);
	void setInfo(int chapterID, int sectionID, std::function<void()> clicked);
	void setNodeLine(const NodeList &dots) { dots_ = dots; } // the way that leads here
	// ChapterBattleCtrl::SectionStatus. Forced, it is shown again how the stage comes open, though the player has seen it.
	void updateStatus(int status, bool forcePlayAnimation = false);
	void updateFirstReward();
	void setGuideFirstRewardNum(int num) { guideFirstRewardNum_ = num; } // stars that it has while the main guide runs
	void showWarningNode();                                              // the enemy there calls out
	void stopWarning();
	void showBeeTipNode(const MiniGameDogCtrl::Place &place); // winning here opens a stage of the line game
	void stopBeeTip();
	void stopAnimation();
	bool isPlayingUnlockAnimation() const { return isPlaying_; }
	int sectionID() const { return sectionID_; }

private:
	void show(int status);
	void playUnlock();
	void colorLine(bool isPassed, double seconds = 0);

	int chapterID_ = 0, sectionID_ = 0, type_ = 0, status_ = 0;
	bool isPlaying_ = false;
	std::optional<int> guideFirstRewardNum_;
	std::optional<MiniGameDogCtrl::Place> beeTip_;
	NodeList dots_;
};

void showStars(Node &row, int current, int maximum); // the row has as many as a stage may bring

} // namespace game
