#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/TinyGame/TinySaveDog.h"
#include "app/game/TinyGame/TinySaveDogStage.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

#include <set>

namespace game {

// The screen of the line game. It shows the stage, lets a finger draw the one line, shows what of length and time is left, and
// tells the game what has happened. Who waits for long is shown by a hand where to draw.
class TinySaveDogView : public basePanel {
public:
	struct Args {
		Ref<TinySaveDog> mainContext = {};
		int sectionID = 0, mapID = 0;
		Value mapData = {}, physicsConfigs = {}; // tables of TinySaveDogMapUtils
	};
	explicit TinySaveDogView(Node &layout);
	void onInit(const Args &args);

	void resetGameplay(); // a new attempt
	Tab tabEnterShow();
	void beginPlay();       // the hand may come
	void startGameplay();   // the line is drawn: the wasps come
	void stopGameplaySFX(); // the result is shown: the wasps go on without a sound

	// For the editor of guide lines: what the hand traces, and the hand itself.
	bool updateGuideDrawLineCfg(); // whether there is such a line
	void setGameplayHintEnable(bool enable, bool hintImmediately = false);
	int mapID() const { return args_.mapID; }

	const Ref<Node> nodeScore = child("nodeScore");

private:
	void onDestroy(bool cleanup, bool byExit) override;

	// --- play
	void update(double seconds);
	void onDanger(const Ref<Node> &doge, const PhysicsBody &danger, const PhysicsContact &contact);
	void onBite(const Ref<Node> &doge, const PhysicsBody &wasp, const PhysicsContact &contact);
	void updateTimeLimit();
	void showRemainTime(int seconds);
	void onClick_btnBack();
	void onClick_btnReset();
	void inner_testGameSettlementView();

	// --- the line
	bool onTouchBegan(const Touch &touch);
	void onTouchMoved(const Touch &touch);
	void commitDrawLineEnd();
	void updateDrawLineBars();
	void setDrawLineCountAniEnabled(bool enable); // the hourglass turns while the time to draw runs
	void updateDrawSound();

	// --- the hand
	Flow<> tabGameplayHintLoop(Context &c, bool hintImmediately);
	void showGuideDrawLine();
	void hideGuideDrawLine();

	void stopSound(SoundAux::Id &id);

	Args args_;
	std::optional<PhysicsLoan> physics_; // while it is open
	Ref<Node> nodeMain_ = child("nodeMain"), nodeStageRoot_;
	TinySaveDogStage *stage_ = nullptr;      // on nodeStageRoot_
	std::set<const Node *> hurted_, bitten_; // at all; just now
	std::optional<int> touch_;               // the finger that draws
	Scheduler::Handle gameplayTimer_ = 0, survivalTimer_ = 0;
	int shownSeconds_ = -1;
	bool hasWarned_ = false;
	SoundAux::Id sfxBeeFly_ = 0, sfxDrawLine_ = 0;
	size_t heardPoints_ = 0;
	Value guideDrawLineCfg_;
	Ref<DrawNode> pathDrawNode_;

	Ref<Node> barLength_ = child("nodeDrawLineRemainLength"), barTime_ = child("nodeDrawLineRemainTime"),
			  nodeLastTime_ = child("nodeLastTime"), nodeMissionGoal_ = child("nodeMissionGoal"),
			  nodeGuideDrawLine_ = child("nodeGuideDrawLine"), guideHand_ = child("nodeGuideDrawLine_Hand"),
			  fade_ = child("spriteFadeTransition"), mask_ = child("btnMaskBlockAll");
	Ref<Label> labelLastTime_ = child<Label>("labelLastTime"), labelLastTimeUE_ = child<Label>("labelLastTimeUE"),
			   labScore_ = child<Label>("labScore");
};

} // namespace game
