#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/gamePlay/battle/ClientGemBoard.h"

namespace game {

class GemBoardView;
struct GemInput;

// The controller of a gem board, of a battle or the small game: turns what the player does on it into operations, and carries out
// on the board and its view what the rules answer.
//
// An elimination is told by an ELIMINATE_ATTACK, whose action waits here for its turn: until the gems that were swapped
// stand, and the step before has been refilled. It says on the bus how far a step is: MESSAGE_BATTLE_NEW_BOOMFILL,
// _GEM_BOOM_STAGE_1 {actParam} after the special gems, _GEM_BOOM after the others.
class gemClient : public vandoContext {
public:
	STEPS(gemClient, event)

	ClientGemBoard gemBoard;
	GemBoardView *gemBoardView = nullptr;
	std::function<void(int opType, const Value &opParam)> sendOperation; // to the rules, which answer with a step

	// --- input: two gems to swap, or one that is tapped. By cells, for the auto battle and the replay.
	void notifyUserInput(const GemInput &input);
	void notifyUserInput(const Value &opParam); // {curGem, targetGem?}

	// --- what actions ask for
	Tab tabLoadBoard(const Value &allGemList, const Value &gem, const Value &gem2, double chessBoardOpacity = 255);
	Tab tabWaitEliminateAttackExecute(const Value &actParam);
	void updateCombo(int combo) { gemBoard.combo = combo; }
	void updateHintGemData(const Value &gem, const Value &gem2) { gemBoard.setHintGemData(gem, gem2); }
	Tab tabChangeGemAttribute(const Value &changeList, const Value &allGemList);
	// newGemList: the board afterwards, on which the rules may have made a gem special so that there is a move
	Tab tabShuffle(double delay, const Value &shuffleMoveList, const Value &newGemList);
	Tab tabFillAfterDestruct(const Value &allGemList);
	Tab tabGemChangeKindType(const Value &gem); // {row, col, gemKindType}
	Tab tabChangeGemRoundPoints(const Value &gems);
	Tab tabGemSelfDestruct(const Value &gem);                // {row, col}
	void msg_ContinueEliminate() { isAutoContinue_ = true; } // the board will match by itself: nobody's input follows yet
	bool isBusy() const { return hasSub("move") || hasSub("eliminate"); } // gems still move after the last input

private:
	Flow<> swap(Context &c, GemPtr gem, GemPtr gem2);
	Flow<> eliminate(Context &c, Value actParam);
	Flow<> refuse(Context &c);
	Tab tabRefill(const Value &allGemList);
	void showAgain(const std::vector<GemPtr> &gems);

	GemPtr swapped_[2];    // by the player, until the rules have answered
	bool isInput_ = false; // the next elimination is the player's
	bool isAutoContinue_ = false;
};

} // namespace game
