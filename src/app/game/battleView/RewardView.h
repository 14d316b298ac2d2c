#pragma once

#include "app/game/commonView/purchase.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"
#include "app/game/battleView/RewardDefeat.h"
#include "engine/widget/Button.h"

namespace game {

// What follows the battle of a stage: what a victory has brought, or how to do better after a defeat, and where to go next.
//
// It is also the offer to revive the heroes when all have fallen. Whoever opens it waits for tabWaitSelectJump(); it stays
// open until the battle is left, or until it is closed from outside.
class RewardView : public basePanel {
public:
	struct Args {
		bool isWin = false;
		int resultTag = 0, battleType = 0;
		Value battleData = {}; // {battleType, chapterID, sectionID}
		Value rewards = {};    // everything that was won, in one list
		// --- the offer
		bool isRebirth = false;
		int leftRebirthCount = 0;
		Cost cost = {};
		std::function<void()> rebirthConfirmHandler = {}; // the player can pay
		std::function<void()> rebirthCancelHandler = {};  // once: declined, or gone elsewhere
		static Args from(const Value &data);
	};
	explicit RewardView(Node &layout);
	void onInit(const Args &args);

	// Ends when the player has chosen where to go; by then gBattleMgr knows it (setBattleEndJumpData).
	Tab tabWaitSelectJump();
	void selectJump(int jumpID, const Value &param = {});
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "next": the button that goes on, and costs nothing

private:
	void onMessageListener() override;
	void showTitle();
	void showVictory();
	void showDefeat();
	void showRebirthOffer();
	void updateCostColor();
	void doSelectJump_ToBattleMap(int sectionID, bool enterTroop);
	void cancelRebirth();
	void onBtnConfirmRebirth();

	Args data_;
	Ref<Node> nodeState = child("nodeState"), btnMaskView = child("btnMaskView"), btnLayout = child("btnLayout");
	Ref<Button> btnRetry = child<Button>("btnRetry"), btnNext = child<Button>("btnNext");
	bool isChosen_ = false;
};

} // namespace game
