#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/base/Value.h"
#include "engine/node/Node.h"

namespace game {

class BattleView;

// The buttons around the battle, and the layers that keep the player's touches away while it is not his turn.
class BattleControls {
public:
	explicit BattleControls(BattleView &view);

	void enableInputBlockGemBoard() { inputBlockGemBoard_->setVisible(true); }
	void disableInputBlockGemBoard() { inputBlockGemBoard_->setVisible(false); }
	void enableInputBlockAutoBattle() { inputBlockAutoBattle_->setVisible(true); }
	void disableInputBlockAutoBattle() { inputBlockAutoBattle_->setVisible(false); }
	void enableInputBlockGame() { inputBlockGame_->setVisible(true); } // the whole screen
	void disableInputBlockGame() { inputBlockGame_->setVisible(false); }
	bool isInputBlocked() const { return inputBlockGemBoard_->isVisible() || inputBlockAutoBattle_->isVisible(); }

	void setHudVisible(bool visible); // all but the battlefield, the board and the heroes
	void showStopBattleView();        // asks whether to give up
	// A feature's own help: {btnHelpVisible, iconButtonHelpSpriteFrame, onClickHelpCallback}.
	void setupButtonHelp(const Value &data);

	void showOpponentPlayerInfo(const Value &opponentInfo); // {nickname, allianceName, dress...}: a card at the top

	// A tutorial leaves out what it hasn't told of yet, and lets the button that explains the elements fly in from a place.
	void hideCloseButton();
	void hideBtnSpeedUp();
	void hideBtnAutoBattle();
	void hideUseItem();
	void hideExplainBtn();
	Tab tabShowExplainBtn(Point worldPos);

private:
	Flow<> showExplainBtn(Context &c, Point worldPos);
	BattleView &view_;
	Value onClickHelpCallback_;
	Ref<Node> inputBlockGemBoard_, inputBlockAutoBattle_, inputBlockGame_;
};

} // namespace game
