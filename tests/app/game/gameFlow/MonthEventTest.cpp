/*
 * Plays the themed month from its announcement to its end through the client's controllers and
 * checks the result against the server's player. Won battles finish a task, its reward is a key,
 * keys uncover squares, and a full board gives way to the next. The steps build on one another, so
 * their order and the count of keys must fit.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBoardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityMonthlyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityTaskCtrl.h"
#include "server/ActivityEnum.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"
#include "support/Game.h"

using namespace game;

struct MonthEventTest : test::Game {};

// The themed month: tasks follow one another in chains, their keys uncover the board's squares, and many of them open the box.
TEST_F(MonthEventTest, TasksBringKeysForTheBoardAndTheBox)
{
	constexpr int event = ActivityEnum::VAMPIRE, quest = 570101, mask = 243010002;
	logIn();
	auto &calendar = server().world().calendar();
	auto &tasks = ctrl<ActivityTaskCtrl>();
	auto &boards = ctrl<ActivityBoardCtrl>();
	server::Player &player = *server().player("player");
	const server::Item keys{.type = ResourceTypeEnum::ITEM, .id = mask, .count = 30};
	int64_t before = player.count(keys);
	// Finishing first makes the event begin at its announcement, whatever the calendar held
	// before.
	calendar.finish(event);
	calendar.start(event);
	wait(1);
	EXPECT_EQ(boards.getBoardID(event), 0) << "it is only announced";
	calendar.nextStage(event);
	wait(1);
	ASSERT_EQ(boards.getBoardID(event), 1);

	player.happened({.what = server::DeedEnum::BATTLE_WON, .count = 5});
	wait(1);
	EXPECT_TRUE(tasks.hasTaskTabComplete(event, 1));
	EXPECT_FALSE(tasks.hasTaskTabComplete(event, 2));
	tasks.requestGetActivityTaskReward(event, quest);
	wait(1);
	EXPECT_EQ(tasks.getTaskState(event, quest), QuestStateEnum::REWARDED);
	ASSERT_TRUE(tasks.getTaskQuestData(event, quest + 1)) << "the next one of its chain";
	EXPECT_EQ(player.count(keys), before + 1);

	// Takes away what he had at the start and leaves the one key just earned, enough for square 3
	// and not for square 4.
	player.pay({{.type = keys.type, .id = mask, .count = before}});
	boards.requestGetSquareReward(event, 1, 3);
	wait(1);
	EXPECT_FALSE(boards.getBoardPieceData(event, 3)->reward.empty());
	boards.requestGetSquareReward(event, 1, 4); // he has no key left
	wait(1);
	EXPECT_EQ(boards.getBoardPieceState(event, 4), BoardStateEnum::DEFAULT);
	player.give({keys});
	// With square 3 already open these five fill the board of six, and board 2 comes up with its
	// squares covered.
	for (int index : {1, 2, 4, 5, 6}) {
		boards.requestGetSquareReward(event, 1, index);
		wait(0.5);
	}
	EXPECT_EQ(boards.getBoardID(event), 2);
	EXPECT_EQ(boards.getBoardPieceState(event, 3), BoardStateEnum::DEFAULT);

	ASSERT_TRUE(tasks.isBoxComplete(event));
	ctrl<ActivityMonthlyCtrl>().requestOpenMonthBox(event, 1);
	wait(1);
	// Of the 30 keys given, five went for squares and six for the box, which leaves 19.
	EXPECT_EQ(player.count(keys), 30 - 5 - 6);

	end();
	start(); // the server keeps it
	logIn();
	EXPECT_EQ(ctrl<ActivityBoardCtrl>().getBoardID(event), 2);
	server().world().calendar().finish(event);
	wait(1);
	EXPECT_EQ(ctrl<ActivityBoardCtrl>().getBoardID(event), 0);
}
