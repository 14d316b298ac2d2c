/*
 * Plays the daily check-in as a player who has its window open, and compares what the client shows
 * with what the server keeps. The fixture logs in and opens the window before each case, and its
 * helpers read tokens and check-in state from the server's side. Most cases tap or send a request,
 * wait for the answer and then look at both sides; the last one tests the rule for the confirming
 * question with given times.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/checkIn/CheckInView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/BuffCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CheckInCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

struct CheckInTest : test::Game {
	static constexpr int64_t token = 226100001;
	void SetUp() override
	{
		logIn();
		gUIMgr->show("CheckInView");
		wait(1);
	}
	server::Player &player() { return *server().player("player"); }
	int64_t tokens() { return player().count({ResourceTypeEnum::ITEM, token}); }
	Value kept() { return player().state("checkInSync"); }
	// Closes the reward window by tapping beside it. Ten taps are the limit, so a window that
	// never closes can't hold the test forever.
	void seeReward()
	{
		ASSERT_TRUE(waitFor("GetItemViewNew", 5));
		for (int i = 0; i < 10 && isShown("GetItemViewNew"); i++)
			tapBeside();
	}
};

} // namespace

TEST_F(CheckInTest, TheStarsAnswerOnceForNothingAndThenForTokens)
{
	kept().set("days", 2); // the third one brings a present as well
	tap("btnFree");
	tap("btnFree"); // twice at once is one
	wait(2);
	seeReward();
	wait(1);
	seeReward();
	EXPECT_EQ(kept()["days"], 3);
	EXPECT_TRUE(ctrl<CheckInCtrl>().isCheckInToday());
	// The last two digits of the reward's index decide what is added to 12: index 101 makes 14
	// tokens, 102 makes 13, and others leave 12.
	EXPECT_EQ(tokens(), 12 + (kept()["lastRewardIndex"].toInt() % 100 == 1   ? 2
							  : kept()["lastRewardIndex"].toInt() % 100 == 2 ? 1
																			 : 0));

	int64_t before = tokens();
	tap("btnSenior"); // the first one of the day without a question
	tap("btnSenior");
	ASSERT_TRUE(waitFor("CheckInResultView", 5));
	tapBeside(); // not before all has been seen
	EXPECT_TRUE(isShown("CheckInResultView"));
	wait(2);
	tapBeside();
	EXPECT_FALSE(isShown("CheckInResultView"));
	EXPECT_EQ(kept()["seniorCount"], 1);
	EXPECT_LT(tokens(), before + 2);

	tap("btnSenior");
	ASSERT_TRUE(waitFor("CommonCheckTip"));
	EXPECT_EQ(kept()["seniorCount"], 1);
}

TEST_F(CheckInTest, TheBuffDoesWhatItSaysUntilTheDayEnds)
{
	// 5000 stands for half as much again: a plain 1000 becomes about 1500, with a tolerance of
	// 1000 / 50 = 20.
	for (Value row : server().world().table("daily_checkin_reward").items()) { // shared: whatever comes, it is this
		row.set("buff", Value::list({Value::list({int(AttributeTypeEnum::TAX_COLLECT_EX_PRECENT), 5000})}));
	}
	auto &collect = ctrl<CollectCtrl>();
	int64_t plain = collect.getItemBaseAddByType(1).totalNum, gold = player().count({.id = ResourceIDEnum::GOLD});
	auto takeOnce = [&] { // what the server gives for one collection
		collect.updateUseTimes(1, 1, false);
		collect.reqContinualCollect();
		wait(0.5);
		// exchange stores the new count and hands back the old one. With 100 before and 130 now
		// this gives 30, and the next call measures from 130.
		return player().count({.id = ResourceIDEnum::GOLD}) - std::exchange(gold, player().count({.id = ResourceIDEnum::GOLD}));
	};
	EXPECT_EQ(takeOnce(), plain);
	ctrl<CheckInCtrl>().reqSeniorCheckUp();
	wait(0.5);
	// Counted afresh, so that gold the check-in itself may have brought isn't taken for a
	// collection's.
	gold = player().count({.id = ResourceIDEnum::GOLD});
	int64_t more = collect.getItemBaseAddByType(1).totalNum;
	EXPECT_NEAR(double(more), double(plain) * 3 / 2, double(plain) / 50); // beside what a partner's family adds
	EXPECT_EQ(takeOnce(), more);
	int index = ctrl<CheckInCtrl>().seniorIndex();
	// Slightly less than 12 hours are left until midnight, and whole division makes that 11.
	EXPECT_EQ(ctrl<BuffCtrl>().getRemainTime(AttributeSourceEnum::DAILY_CHECK_IN, index) / 3600, 11); // it was noon
	server().pass(12 * 3600 + 5);
	wait(1);
	EXPECT_LT(ctrl<BuffCtrl>().getRemainTime(AttributeSourceEnum::DAILY_CHECK_IN, index), 0);
	EXPECT_FALSE(ctrl<CheckInCtrl>().isSeniorToday());
	gold = player().count({.id = ResourceIDEnum::GOLD});
	EXPECT_EQ(takeOnce(), plain);
}

TEST_F(CheckInTest, RefusedLostOrTooPoorHoldsNobody)
{
	server().add({.request = "checkIn", .error = "NOT_ENOUGH"});
	// No answer will ever come to this one, so only the client's own time limit can free the
	// button.
	tap("btnSenior");
	wait(1);
	server().add({.request = "checkIn", .isLost = true});
	tap("btnSenior");
	wait(31); // then the veil goes, and he may try again
	EXPECT_EQ(kept()["seniorCount"], 0);
	tap("btnSenior");
	ASSERT_TRUE(waitFor("CheckInResultView", 5));
	wait(3);
	tapBeside();
	// The tokens are taken on the server, and the push that follows tells the client of it.
	player().pay({{ResourceTypeEnum::ITEM, token, tokens()}});
	server().push("itemChange", Value::table({{"itemChanges", Value::list({Value::table({{"itemCfgID", token}, {"num", 0}})})}}));
	wait(0.5);
	tap("btnSenior");
	EXPECT_TRUE(waitFor("TipsMainViews"));
	EXPECT_EQ(kept()["seniorCount"], 1);
}

TEST_F(CheckInTest, TheQuestionRestsForTheDayOnWhichItWasTickedAway)
{
	constexpr int64_t noon = 1798027200, day = 86400;
	EXPECT_TRUE(CheckInView::mustAsk({}, {}, noon));
	EXPECT_TRUE(CheckInView::mustAsk(false, noon, noon));
	EXPECT_FALSE(CheckInView::mustAsk(true, noon, noon + 3600));
	EXPECT_TRUE(CheckInView::mustAsk(true, noon, noon + day));
	// Comparing only the day within the year would take these two for the same day.
	EXPECT_TRUE(CheckInView::mustAsk(true, noon, noon + 365 * day)); // the same day of another year
}
