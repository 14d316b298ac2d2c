#pragma once

#include "app/game/battleView/result/RewardDefeat.h"
#include "app/game/battleView/result/SettlementPanel.h"
#include "app/game/commonView/items/purchase.h"
#include "engine/widget/Button.h"

namespace game {

// What follows the battle of a stage: what a victory has brought, or how to do better after a defeat, and where to go next.
//
// It is also the offer to revive the heroes when all have fallen. Whoever opens it waits for tabWaitSelectJump(); it stays
// open until the battle is left, or until it is closed from outside.
class RewardView : public SettlementPanel {
public:
	struct Args {
		bool isWin = false;
		int resultTag = 0, battleType = 0;
		Value battleData = {};      // {battleType, chapterID, sectionID; title: of the stage, where the campaign doesn't know it}
		Value rewards = {};         // everything that was won, in one list
		Value firstPassReward = {}; // what is shown apart, before the player goes on
		// --- the offer
		bool isRebirth = false;
		int leftRebirthCount = 0;
		int leftRounds = 0; // 0: they aren't limited
		Cost cost = {};
		std::function<void()> rebirthConfirmHandler = {}; // the player can pay
		std::function<void()> rebirthCancelHandler = {};  // once: declined, or gone elsewhere
		static Args from(const Value &data);
	};
	explicit RewardView(Node &layout);
	void onInit(const Args &args);
	static int mapOf(int battleType); // the JumpDef::JumpID that leads back to where such a stage was chosen

	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "next": the button that goes on, and costs nothing

private:
	void onMessageListener() override;
	void onJumpSelected() override { cancelRebirth(); }
	void showTitle();
	void showVictory();
	void showDefeat();
	void showRebirthOffer();
	void showWhatIsLeft();
	void updatePrice();
	void doSelectJump_ToBattleMap(int sectionID, bool enterTroop);
	void goOn();
	void tellLevelThen(std::function<void()> leave);
	void cancelRebirth();
	void onBtnConfirmRebirth();

	Args data_;
	Ref<Node> nodeState = child("nodeState"), btnMaskView = child("btnMaskView"), btnLayout = child("btnLayout");
	Ref<Button> btnRetry = child<Button>("btnRetry"), btnNext = child<Button>("btnNext"), btnRevive = child<Button>("btnRevive");
};

} // namespace game
