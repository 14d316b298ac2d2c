#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/TinyGame/TinyGemMatch.h"
#include "app/game/TinyGame/TinyGemMatchLimitNode.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// The screen of the gem game: the board, the score to which gems fly, what is left of time and moves, and somebody who watches.
//
// It counts the gems that arrive, and tells the game when enough have, or when time or moves are over.
class TinyGemMatchView : public basePanel {
public:
	struct Args {
		Ref<TinyGemMatch> game = {};
		Ref<gemClient> gems = {};
	};
	explicit TinyGemMatchView(Node &layout);
	void onInit(const Args &args);

	Tab tabEnterShow();
	void beginPlay();
	void onGameplay_BeginRound(int round);
	void onGameplay_EndRound(int round);
	void boomScoreGems(const std::vector<GemPtr> &gems); // as they stand on the board
	void setBattleHintEnable(bool enable);
	Tab tabEndPlayShow(bool isWin);

	std::unique_ptr<GemBoardView> gemBoardView;

private:
	void onMessageListener() override;
	void onDestroy(bool cleanup, bool byExit) override;
	void onResize() override;
	Flow<> enterShow(Context &c);
	void fitLand();
	void growLand(double share); // from a small picture to the whole window
	Flow<> endPlayShow(Context &c, bool isWin);
	Flow<> hintLoop(Context &c);
	void stopHint();
	void fly(const GemPtr &gem);
	void addOneScore();
	void updateScore(bool isAnimated);
	void updateTimeLimit();
	void lose();
	void setMusic(double share); // of the player's own volume, which stays
	int section() const { return args_.game->sectionID(); }
	int64_t sceneID() const; // the section's landscape; 0: none

	Args args_;
	int currScore_ = 0; // those that have arrived
	bool isInWaitInputState_ = false, isFailTimeOut_ = false;
	double battleHintInterval_ = 0;
	Scheduler::Handle timer_ = 0;
	std::vector<ViewRef<GemNode>> hinted_;
	ViewRef<gameUnitBaseView> avatar_ = gameUnitViewsUtils::createAvatarPalaceView();
	Ref<Node> nodeScoreIconContainer_ = child("nodeScoreIconContainer"), inputBlock_ = child("inputBlockGame");
	Ref<ProgressBar> scoreProgressBar_ = child<ProgressBar>("scoreProgressBar");
	TinyGemMatchLimitNode &limits_ = *child("TinyGemMatchLimitNode")->as<TinyGemMatchLimitNode>();
};

} // namespace game
