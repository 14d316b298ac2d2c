/*
 * Runs the themed months on two records for each player, Tasks and Board, joined by activityID.
 * follow() compares them with the calendar: it drops what has ended and sets up what has begun, at
 * load and whenever such a stage begins. After that, deeds move the quests through count(), and
 * requests pay for finished quests, uncover squares for a price and open the box. Each of them
 * works on a Months, and a change to it lasts only after keep(); reqOpenMonthBox changes nothing
 * there and so doesn't call it.
 */
#include "battle/NRand.h"
#include "server/ActivityEnum.h"
#include "server/Feature.h"
#include "server/TaskEnum.h"
#include "server/leftRewards.h"
#include "server/tasks.h"

#include <algorithm>

// The themed months: tasks in chains that bring keys, a board whose squares the keys uncover, and a box that takes many of them
// at once.
namespace server {

namespace {

enum Stage { NOTICE = 1, BEGIN, SETTLE }; // in the last one deeds don't count any more, but rewards are still given

// A month under way for this player. The round tells one run of an activity from the next, and
// endTimestamp also feeds the shuffle in rewardUnder().
struct Tasks {
	int activityID = 0, round = 0;
	int64_t endTimestamp = 0;
	std::vector<Quest> questData;
	FIELDS(activityID, round, endTimestamp, questData)
};

struct Square {
	int index = 0, state = BoardStateEnum::DEFAULT;
	std::vector<Item> reward;
	FIELDS(index, state, reward)
};
struct Board {
	int activityID = 0, boardRound = 0, boardID = 0;
	std::vector<Square> squareDataList;
	FIELDS(activityID, boardRound, boardID, squareDataList)
};

// What a player has of the months that are on, opened for one answer. keep() writes it back.
struct Months {
	std::vector<Tasks> tasks;
	std::vector<Board> boards;

	explicit Months(Player &of) : player(of)
	{
		engine::readRecord(std::as_const(of).state("activityTaskDataSync")["activityData"], tasks);
		engine::readRecord(std::as_const(of).state("activityBoardDataSync")["boardData"], boards);
	}
	void keep() const
	{
		player.state("activityTaskDataSync").set("activityData", engine::toRecord(tasks));
		player.state("activityBoardDataSync").set("boardData", engine::toRecord(boards));
	}
	const Value &table(const char *name) const { return player.world().table(name); }

	Player &player;
};

// The pointer goes into the vector, so it holds only until something is added or removed there. It
// is null when the player has nothing of that activity.
template <class T> T *of(std::vector<T> &all, const Value &activityID)
{
	auto found = std::find_if(all.begin(), all.end(), [&](const T &one) { return activityID == one.activityID; });
	return found == all.end() ? nullptr : &*found;
}

Quest questOf(Months &months, int questID)
{
	return beginQuest(months.player, questID, months.table("activity_month_quest")[questID]["taskID"].toInt());
}

// Squares are numbered from 1, as rewardUnder() expects.
Board boardOf(Months &months, int activityID, int round, int boardID)
{
	Board board{.activityID = activityID, .boardRound = round, .boardID = boardID};
	for (int i = 1; i <= int(months.table("activity_board")[boardID]["squares"].size()); i++)
		board.squareDataList.push_back({.index = i});
	return board;
}

// What is over goes; a month that has begun brings its first tasks and its first board. True: something has changed.
bool follow(Months &months)
{
	Calendar &calendar = months.player.world().calendar();
	// A new round counts as an end too: tasks of round 1 go once the event says 2, and the loop
	// further down can then begin round 2 in the same call. Quests completed but not collected
	// hand their reward to keepForLater() on the way out.
	size_t gone = std::erase_if(months.tasks, [&](const Tasks &one) {
		const Activity *event = calendar.activity(one.activityID);
		if (event && !event->isOver() && event->round == one.round)
			return false;
		for (const Quest &quest : one.questData)
			if (quest.state == QuestStateEnum::COMPLETE)
				keepForLater(months.player, costs(months.table("activity_month_quest")[quest.questID]["reward"]));
		return true;
	});
	// Has to come between the two steps: after the old tasks have gone, to see which boards are
	// left alone, and before new ones are added, or a board of the old round would stay for the
	// new.
	std::erase_if(months.boards, [&](const Board &one) { return !of(months.tasks, one.activityID); });
	bool hasChanged = gone > 0;
	for (const Value &row : months.table("activity_monthly").items()) {
		const Activity *event = calendar.activity(row["activityID"].toInt());
		if (!event || event->isOver() || event->stageCurrent < BEGIN || of(months.tasks, event->id))
			continue;
		Tasks &tasks =
			months.tasks.emplace_back(Tasks{.activityID = event->id, .round = event->round, .endTimestamp = event->endTimestamp});
		for (const Value &questID : row["quests"].items()) {
			int taskID = months.table("activity_month_quest")[questID]["taskID"].toInt();
			if (hasDaysFor(months.player, *event, taskID))
				countToday(months.player, tasks.questData.emplace_back(questOf(months, questID.toInt())), taskID);
		}
		if (int boardID = row["board"].toInt())
			months.boards.push_back(boardOf(months, event->id, 1, boardID));
		hasChanged = true;
	}
	return hasChanged;
}

void load(Player &player)
{
	Months months(player);
	if (follow(months))
		months.keep();
}

void stageBegan(World &world, Activity &event)
{
	if (event.activityType != ActivityTypeEnum::TOPIC_MONTH && event.activityType != ActivityTypeEnum::TOPIC_MONTH_BOARD)
		return;
	for (auto &player : world.people()) {
		Months months(*player);
		if (!follow(months))
			continue;
		months.keep();
		for (const char *state : {"activityBoardDataSync", "activityTaskDataSync"}) // screens hear of the second
			player->push(state, player->state(state).clone());
	}
}

void count(Player &player, const Happening &deed)
{
	Months months(player);
	bool hasChanged = false;
	for (Tasks &tasks : months.tasks) {
		const Activity *event = player.world().calendar().activity(tasks.activityID);
		// Stricter than follow(): in SETTLE the tasks are still there to be collected, but they
		// stand still.
		if (!event || event->stageCurrent != BEGIN)
			continue;
		for (Quest &quest : tasks.questData) {
			if (!countQuest(player, quest, months.table("activity_month_quest")[quest.questID]["taskID"].toInt(), deed))
				continue;
			player.push("updateActivityQuestData",
						Value::table({{"activityID", tasks.activityID}, {"questData", engine::toRecord(quest)}}));
			hasChanged = true;
		}
	}
	if (hasChanged)
		months.keep();
}

// --- answers

Answer reqGetActivityTaskReward(Player &player, const Value &asked)
{
	Months months(player);
	Tasks *tasks = of(months.tasks, asked["activityID"]);
	if (!tasks)
		return Answer::refused("EVENT_OVER");
	auto quest = std::find_if(tasks->questData.begin(), tasks->questData.end(),
							  [&](const Quest &one) { return asked["questID"] == one.questID; });
	if (quest == tasks->questData.end() || quest->state != QuestStateEnum::COMPLETE)
		return Answer::refused("TASK_NOT_READY");
	quest->state = QuestStateEnum::REWARDED;
	const Value &row = months.table("activity_month_quest")[quest->questID];
	std::vector<Item> reward = costs(row["reward"]);
	// Copied before the append below, which may move the vector's elements and leave quest
	// pointing nowhere. The rewarded quest stays in the list and its successor goes behind it, but
	// the answer names only the newer: with A rewarded and B next, it tells B.
	Tasks told{.activityID = tasks->activityID, .questData = {*quest}};
	if (int next = row["nextID"].toInt())
		told.questData = {tasks->questData.emplace_back(questOf(months, next))};
	months.keep();
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}, {"activityData", engine::toRecord(told)}});
}

// What lies under a square: the board's rewards, in an order that is the player's own.
std::vector<Item> rewardUnder(Months &months, const Board &board, int index)
{
	std::vector<Value> rewards;
	for (const Value &reward : months.table("activity_board")[board.boardID]["squares"].items())
		rewards.push_back(reward);
	int64_t end = of(months.tasks, board.activityID)->endTimestamp;
	// The same player, end and round give the same seed, so every call shuffles alike and no
	// layout has to be stored. Another seed or another order of draws would, halfway through a
	// board, put rewards already given under squares still covered.
	battle::NRand random(uint64_t(months.player.uid() + end + board.boardRound));
	// Swaps the last open slot with one at or before it, then moves down: for four rewards slots
	// 3, 2 and 1 in turn. So each reward keeps exactly one place.
	for (size_t left = rewards.size(); left > 1; left--)
		std::swap(rewards[left - 1], rewards[size_t(random.RandomInt(1, int(left))) - 1]);
	return costs(rewards[size_t(index) - 1]);
}

Answer reqGetSquareReward(Player &player, const Value &asked)
{
	Months months(player);
	Board *board = of(months.boards, asked["activityID"]);
	if (!board || asked["boardID"] != board->boardID)
		return Answer::refused("EVENT_OVER");
	auto &squares = board->squareDataList;
	auto isCovered = [](const Square &one) { return one.state == BoardStateEnum::DEFAULT; };
	auto square = std::find_if(squares.begin(), squares.end(), [&](const Square &one) { return asked["index"] == one.index; });
	if (square == squares.end() || !isCovered(*square))
		return Answer::refused("WRONG_PARAMETER");
	const Value &row = months.table("activity_board")[board->boardID];
	// Comes after the other checks, so that a square refused by them costs nothing.
	if (!player.pay(costs(row["price"])))
		return Answer::refused("NOT_ENOUGH");
	square->state = BoardStateEnum::REWARDED;
	square->reward = rewardUnder(months, *board, square->index);
	// Written before the board may be replaced below, which ends the life of square.
	Value answer = Value::table({{"squareDatas", engine::toRecord(std::vector{*square})}});
	player.give(square->reward);
	if (std::none_of(squares.begin(), squares.end(), isCovered)) {
		std::vector<Item> last = costs(row["finalReward"]);
		player.give(last);
		answer.set("finalReward", engine::toRecord(last));
		// The new round changes the seed, and with it the order under the squares. Without a
		// nextID the uncovered board stays, and further requests for its squares are refused.
		if (int next = row["nextID"].toInt()) {
			*board = boardOf(months, board->activityID, board->boardRound + 1, next);
			answer.set("newBoardID", board->boardID);
			answer.set("newBoardRound", board->boardRound);
			answer.set("newSquareDatas", engine::toRecord(board->squareDataList));
		}
	}
	months.keep();
	return answer;
}

Answer reqOpenMonthBox(Player &player, const Value &asked)
{
	enum BoxType { BY_TASKS = 1, BY_BOARD };
	Months months(player);
	const Value &row = months.table("activity_monthly")[asked["monthType"]];
	const Board *board = of(months.boards, asked["activityID"]);
	if (!row || row["activityID"] != asked["activityID"] || !of(months.tasks, asked["activityID"]))
		return Answer::refused("EVENT_OVER");
	// A box by tasks has a fixed price; otherwise it costs what the player's present board says,
	// so the price can change from board to board. Without a board, id 0 is looked up, and an
	// empty result is refused.
	const Value &keys =
		row["boxType"] == int(BY_TASKS) ? row["keyNum"] : months.table("activity_board")[board ? board->boardID : 0]["keyNum"];
	if (!keys || !player.pay(costs(Value::list({keys}))))
		return Answer::refused("NOT_ENOUGH");
	std::vector<Item> reward = costs(row["box"]);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

const Register monthEvent{{.name = "monthEvent",
						   .requests = {{"reqGetActivityTaskReward", reqGetActivityTaskReward},
										{"reqGetSquareReward", reqGetSquareReward},
										{"reqOpenMonthBox", reqOpenMonthBox}},
						   .load = load,
						   .heard = count,
						   .stageBegan = stageBegan}};

} // namespace

} // namespace server
