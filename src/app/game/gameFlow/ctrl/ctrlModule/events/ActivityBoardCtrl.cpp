/*
 * Keeps one board for each event and opens its squares through the server. A push replaces all
 * boards. A claim goes out only for a known board, and take() enters its answer, which may also
 * swap in the next board, before listeners are told.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBoardCtrl.h"

#include "server/ActivityEnum.h"

namespace game {

const Controller<ActivityBoardCtrl> activityBoardCtrlEntry{"ActivityBoardCtrl", Stage::EARLY};

void ActivityBoardCtrl::onMessageRegister()
{
	push("activityBoardDataSync", [this](const Value &content) {
		boardData_.clear();
		for (const Value &board : content["boardData"].items())
			boardData_[board["activityID"].toInt()] = engine::fromRecord<Board>(board);
	});
}

ActivityBoardCtrl::Board ActivityBoardCtrl::getBoardData(int activityID) const
{
	// An unknown event gives an empty board, so the lookups of squares below find nothing and
	// return nullopt.
	auto found = boardData_.find(activityID);
	return found == boardData_.end() ? Board() : found->second;
}

std::optional<ActivityBoardCtrl::Square> ActivityBoardCtrl::getBoardPieceData(int activityID, int index) const
{
	for (const Square &square : getBoardData(activityID).squareDataList)
		if (square.index == index)
			return square;
	return {};
}

std::optional<int> ActivityBoardCtrl::getBoardPieceState(int activityID, int index) const
{
	auto square = getBoardPieceData(activityID, index);
	return square ? std::optional(square->state) : std::nullopt;
}

void ActivityBoardCtrl::requestGetSquareReward(int activityID, int boardID, int index)
{
	// Only a square whose state is above DEFAULT is refused as open; one that isn't known counts
	// as state 0. The boardID is passed on without being compared to the stored one.
	if (!boardData_.contains(activityID) || getBoardPieceState(activityID, index).value_or(0) > BoardStateEnum::DEFAULT)
		return;
	request("reqGetSquareReward", Value::table({{"activityID", activityID}, {"boardID", boardID}, {"index", index}}),
			[this, activityID](const Value &content) { take(activityID, content); });
}

// The board may have gone before its answer came.
void ActivityBoardCtrl::take(int activityID, const Value &content)
{
	auto board = boardData_.find(activityID);
	if (board == boardData_.end())
		return;
	// The claimed squares belong to the old board, so they are entered before it may be replaced.
	for (const Value &claimed : content["squareDatas"].items())
		for (Square &square : board->second.squareDataList)
			if (claimed["index"] == square.index)
				square.state = claimed["state"].toInt(), square.reward = claimed["reward"].clone();
	// Both parts must be there; with only one of them the old board stays.
	bool isChangeBoard = content["newBoardID"] && content["newSquareDatas"];
	if (isChangeBoard)
		board->second = {content["newBoardRound"].toInt(), content["newBoardID"].toInt(),
						 engine::fromRecord<std::vector<Square>>(content["newSquareDatas"])};
	// The squares are sent along from the answer, because boardData_ may already have the next
	// board.
	send("MESSAGE_ACTIVITY_GET_SQUARE_REWARD", {{"reward", Value::table({{"squareDatas", content["squareDatas"]},
																		 {"isChangeBoard", isChangeBoard},
																		 {"finalReward", content["finalReward"]}})}});
}

} // namespace game
