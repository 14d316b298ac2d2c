#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The boards of themed months: squares that are opened one at a time, each with a reward. The last one may bring another board.
// MESSAGE_ACTIVITY_GET_SQUARE_REWARD {reward {squareDatas, isChangeBoard, finalReward}} follows each.
class ActivityBoardCtrl : public CtrlBase {
public:
	struct Square {
		int index = 0, state = 0; // BoardStateEnum
		Value reward;
		FIELDS(index, state, reward)
	};
	struct Board {
		int boardRound = 0, boardID = 0; // 0: there is none
		std::vector<Square> squareDataList;
		FIELDS(boardRound, boardID, squareDataList)
	};
	Board getBoardData(int activityID) const;
	int getBoardRound(int activityID) const { return getBoardData(activityID).boardRound; }
	int getBoardID(int activityID) const { return getBoardData(activityID).boardID; }
	std::optional<Square> getBoardPieceData(int activityID, int index) const;
	std::optional<int> getBoardPieceState(int activityID, int index) const;
	void requestGetSquareReward(int activityID, int boardID, int index); // nothing for one that is open

	void onMessageRegister() override;
	void resetData(bool) override { boardData_.clear(); }

private:
	void take(int activityID, const Value &content);
	std::map<int, Board> boardData_; // by event
};

} // namespace game
