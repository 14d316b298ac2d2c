#pragma once

#include "app/game/children/ChildVitality.h"
#include "app/game/commonView/boxes/QuickUnlockTip.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The nursery: one child at a time, with its talents, experience and vitality, and what can be done with it next: a lesson, a
// present at the end of a phase, or the call for a troop. The row of heads chooses, and sells further places.
class ChildMainView : public topBarPanel {
public:
	struct Args {
		int64_t childID = 0; // shown first; 0: whoever comes first
		static Args from(const Value &data) { return {data["child"]["uniqueID"].toWhole()}; }
	};
	explicit ChildMainView(Node &layout);
	void onInit(const Args &args);
	void select(int64_t childID);                // also while it is open
	Ref<Node> getChildHeadNode(int index) const; // of the row, from 1; null: there are fewer

private:
	class Head;
	enum class Way { none, right, left };

	void onMessageListener() override;
	void onShow(bool first) override;
	void onHide() override { stopTalk(); }
	void onDisconnect() override;
	void onExitPanel() override;
	void onRestore() override;

	void playEntry();

	// --- showing
	ChildPtr selected() const { return ctrl<ChildCtrl>().getChildByIdx(curSelect); }
	bool isSelected(const Value &child) const { return selected() && child["uniqueID"] == selected()->uniqueID; }
	void refresh(int index, Way way = Way::none);
	void refreshHeads();
	void refreshTalent();
	void refreshInteract();
	void refreshVitality(bool hasFallen = false);
	void refreshTime();
	void refreshExp();
	void refreshFigure(Way way);
	void updateQuickUnlock();

	// --- what the figure says
	void resumeTalk();
	void stopTalk();
	void say(const char *kind);
	std::pair<int64_t, int> speaker() const; // the child and its phase, by which its lines go

	// --- taps
	void turn(int by);
	void unlockPlace();
	void act();
	void openGift();
	void train();
	void trainAll();
	bool offerVitality(); // when the child is too tired
	void setTrainEnabled(bool enabled);

	// --- what has happened
	Flow<> playTraining(Context &c, Value message);
	void playGrowth(const Value &message);
	void growExp(int fromLevel);
	void showLessons(const Value &message);

	ChildVitality &vitality_ = *child("nodeChildEnergyLayout")->as<ChildVitality>();
	double fallSeconds_ = 0; // until its leaves have fallen
	QuickUnlockTip &quickTip_ = *child("nodeQuickUnlockTip")->as<QuickUnlockTip>();
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
	std::pair<int64_t, int> speaker_; // whose lines the figure has
	int curSelect = 1;
	std::pair<int, int64_t> shownExp_; // level and experience as the bar shows them
	bool onAnimation = false;          // the choice stands still meanwhile
};

} // namespace game
