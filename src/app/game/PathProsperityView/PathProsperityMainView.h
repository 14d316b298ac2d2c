#pragma once

#include "app/common/ui/Presentation.h"
#include "app/game/PathProsperityView/PathProsperityTaskItem.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

class PathProsperityRewardItem;

// The path of prosperity: the level with its bar, and on two tabs the quests that bring experience and the levels' rewards. Who
// hasn't bought the pass sees a banner that offers it, if there is a store. The screen closes with the season.
class PathProsperityMainView : public topBarPanel {
public:
	explicit PathProsperityMainView(Node &layout);
	void onInit(const Args &);

protected:
	void onResize() override;
	void onShow(bool) override { updateListPos(); } // coming into the scene, the lists have taken the layout's size again
	void onMessageListener() override;
	void onRestore() override { updateAll(); }
	void onExitPanel() override;

private:
	using Cards = std::vector<PathProsperityTaskItem *>;

	void buildCards();
	void fillCards();
	PathProsperityTaskItem *cardOf(int questID) const;
	void buildRewards();
	void updateAll();
	void updateListPos();
	static bool isOffered(); // the pass
	void updatePass();
	void updateRewards(int level = 0); // 0: all that are in view
	void updateClaimAll();
	void updateTime();
	void showTab(bool isTask);
	void scrollToWaiting();
	void followScroll();

	// --- the level
	struct Shown {
		int level = 0; // 0: none yet
		double experience = 0;
	};
	void showLevel(const Shown &shown);
	void updateLevel();
	void onFinished(int questID, const Value &nextQuest);
	void riseLevel(const Presentation::Playing &playing);
	void celebrate(int level);

	// --- how the screen comes in
	void enter();
	void shineOnOffer();

	Cards daily_, season_;
	bool isShowTask_ = true, hasSeenRewards_ = false;
	int scrolledTo_ = 0, celebrated_ = 0; // levels
	double listHeight_ = 0;               // with the banner above it
	Shown shown_;
	Presentation level_{*this, [this] { updateLevel(); }}; // sparks bring a quest's experience to the bar first
};

} // namespace game
