#pragma once

#include "app/game/activityChapter/challengePages.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The ranked challenge: three levels, and for each its stages, who stands where, and what the places bring. Once it has closed,
// only the last two are left.
class ActivityChallengeView : public topBarPanel, public JumpTarget {
public:
	enum Tab { STAGE = 1, RANKING, REWARD };
	struct Args {
		int chapterID = 0, sectionID = 0; // 0: the one that is on; from a battle its stage's level is shown
		bool enterTroopSelectView = false;
		static Args from(const Value &data)
		{
			return {data["chapterID"].toInt(), data["sectionID"].toInt(), data["enterTroopSelectView"].toBool()};
		}
	};
	explicit ActivityChallengeView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { onInit(Args::from(param)); }
	void startChallenge(const ActivityChallengeCtrl::Section &section);

private:
	void onMessageListener() override;
	void onRestore() override;
	Activity event() const { return ctrl<ActivityChallengeCtrl>().getActivityChapterByID(chapterID_); }
	void build();
	void showStage(); // of the event
	void updateContent(bool force = false);
	void showMyInfo();
	void showRecommended();
	void onChallengeSync();
	void onPassReward(const Value &rewards);
	void tellEnd();

	int chapterID_ = 0, level_ = 1, tab_ = STAGE;
	std::map<int, Value> selfRanks_; // by level {rank, score}
	commonTableUI tabs_, levels_;
	ActivityChallengeSectionPage *stages_ = nullptr;
	ActivityChallengeRankingPage *ranking_ = nullptr;
	ActivityChallengeRewardNode *rewards_ = nullptr;
	bool isPaid_ = false; // the story follows the box of a level's reward
};

} // namespace game
