/*
 * Plays the collecting screen against a test server that can be told to answer late, refuse, lose
 * an answer or cut the link. Taps change the client's numbers at once and reach the server later
 * in batches, so the two differ for a while. The tests therefore tap, wait until things have
 * settled, and then call expectAgreement, which compares the labels, the client's controllers and
 * the server's state. That check reads the labels of CollectView, so the view must be open when it
 * runs.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/collect/CollectView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "battle/NRand.h"
#include "server/ResourceEnum.h"
#include "server/subscription.h"
#include "support/Game.h"

using namespace game;

namespace {

struct CollectTest : test::Game {
	static constexpr int types[] = {1, 2, 3};
	// Stands in the order of types, so the resource of a type is at type - 1: FOOD for type 2.
	static constexpr int64_t resources[] = {ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT};

	void SetUp() override
	{
		logIn();
		gUIMgr->show("CollectView");
		wait(1);
	}
	server::Player &player() { return *server().player("player"); }
	// Gives the path by which a banner's part is found, such as "imgPaper01/btnPaper" for type 1.
	static std::string banner(int type, const char *node) { return "imgPaper0" + std::to_string(type) + "/" + node; }

	// On the cloth, which is a picture.
	static std::string written(int type, const char *label)
	{
		return gUIMgr->getByName("CollectView")->node.find("imgPaper0" + std::to_string(type))->find<Label>(label)->getString();
	}

	// What is shown, what the client knows and what the server has.
	void expectAgreement()
	{
		auto kept = player().state("collectSync")["collects"];
		for (int type : types) {
			int64_t server = kept.at(type)["times"].toWhole(), gold = player().resources().at(resources[type - 1]);
			EXPECT_EQ(ctrl<CollectCtrl>().getHasTimes(type), server) << type;
			// With 8 of 10 left the label must contain ">8</font>/10". The leading ">" keeps 18
			// from passing for 8.
			EXPECT_NE(
				written(type, "labTimes").find(">" + std::to_string(server) + "</font>/" + kept.at(type)["maxTimes"].toText()),
				std::string::npos)
				<< type;
			// Gold stands here for whichever resource the type pays, both in the client's store
			// and, written with separators, in the bar above.
			EXPECT_EQ(ctrl<PlayerResourceCtr>().getResource(resources[type - 1]), gold) << type;
			const char *shown[] = {"resGOLD", "resFOOD", "resFEAT"};
			EXPECT_EQ(text(shown[type - 1]), ZadaDConvertNumberWithIndentation(double(gold))) << type;
		}
		// Equal numbers aren't enough: nothing may be left that still waits for the server.
		EXPECT_TRUE(ctrl<CollectCtrl>().isSettled());
	}
};

} // namespace

TEST_F(CollectTest, TappingAsFastAsOneCanWhileAnswersAreLateRefusedAndLost)
{
	Value kept = player().state("collectSync");
	// The loop below makes about 160 taps, some 53 for each type, so no type runs out of its 500
	// and each tap is a real collection.
	constexpr int64_t many = 500;
	for (int type : types) {
		Value one = kept["collects"].at(type);
		one.set("times", many);
	}
	server().push("collectSync", kept.clone());
	wait(0.2);
	int64_t before = player().resources().at(ResourceIDEnum::GOLD);
	server().add({.request = "collectContinual", .late = 2});
	server().add({.request = "collectContinual", .error = "NOT_ENOUGH"});
	server().add({.request = "collectContinual", .isLost = true});
	server().add({.request = "collectContinual", .late = 1, .error = "NOT_ENOUGH"});
	int taps = 0;
	// Only the planned pauses are added up here: 23 taps and a breath make 23 * 0.05 + 0.35 = 1.5
	// seconds.
	for (double seconds = 0; seconds < 10; seconds += 0.05, taps++) {
		tap(banner(types[taps % 3], "btnPaper"));
		if (taps % 23 == 22) { // a breath, in which what was tapped is sent
			wait(0.35);
			seconds += 0.35;
		}
	}
	// Long enough for the late answers to arrive and for the lost one to be given up and asked for
	// again.
	wait(15);
	expectAgreement();
	EXPECT_GT(player().resources().at(ResourceIDEnum::GOLD), before);
	EXPECT_LT(ctrl<CollectCtrl>().getHasTimes(1), many);
}

// Wherever the link is cut, each collection is paid once or not at all.
TEST_F(CollectTest, NothingIsPaidTwiceWhenTheLinkIsCutInTheMidstOfIt)
{
	int64_t yield = ctrl<CollectCtrl>().getItemBaseAddByType(1).totalNum;
	auto gold = [this] { return player().resources().at(ResourceIDEnum::GOLD); };
	auto times = [this] { return player().state("collectSync")["collects"].at(1)["times"].toWhole(); };
	// The cut moves on by one package in each round, so that it falls at different points between
	// the request and its answer.
	for (int packages = 0; packages < 4; packages++) {
		int64_t goldBefore = gold(), timesBefore = times();
		tap(banner(1, "btnPaper"));
		wait(0.25);
		server().dropAfter(packages);
		wait(12);
		// The gold that came in, counted in whole yields, must match the times that went: 0 and 0
		// if the tap was lost with the link, 1 and 1 if it arrived.
		EXPECT_EQ((gold() - goldBefore) / yield, timesBefore - times()) << packages;
		expectAgreement();
	}
	EXPECT_EQ(times(), 8) << "two have arrived";
}

TEST_F(CollectTest, TapsOutliveARefusalAndTheScreen)
{
	auto &collect = ctrl<CollectCtrl>();
	int64_t times = collect.getHasTimes(1), yield = collect.getItemBaseAddByType(1).totalNum;
	int64_t gold = player().resources().at(ResourceIDEnum::GOLD);
	server().add({.request = "collectContinual", .late = 1, .error = "NOT_ENOUGH"});
	tap(banner(1, "btnPaper"));
	wait(0.5); // sent
	tap(banner(1, "btnPaper"));
	wait(1); // refused: this one isn't
	// Both taps had been taken off at once. The refusal gives back the first, which was in the
	// refused batch, and the second stays taken.
	EXPECT_EQ(collect.getHasTimes(1), times - 1);
	wait(4);
	EXPECT_EQ(player().resources().at(ResourceIDEnum::GOLD), gold + yield);
	expectAgreement();

	tap(banner(1, "btnPaper"));
	wait(0.1);
	tap("MainTopView/btnBack");
	wait(0.1);
	EXPECT_FALSE(isShown("CollectView"));
	// The gold is there 0.2 seconds after the tap, before the usual pause for gathering taps is
	// over, so leaving the screen must send what is waiting.
	EXPECT_EQ(player().resources().at(ResourceIDEnum::GOLD), gold + 2 * yield);
}

TEST_F(CollectTest, AllAtOneTouchCountsDownAndIsFreeAgainAfterARefusalOrNoAnswer)
{
	server::subscribe(player(), 3);
	wait(0.5);
	int64_t times = ctrl<CollectCtrl>().getHasTimes(1);
	server().add({.request = "collectQuick", .error = "NOT_ENOUGH"});
	tap("btnQuickCollect");
	wait(1.5);
	server().add({.request = "collectQuick", .isLost = true});
	tap("btnQuickCollect");
	wait(35); // also until the veil goes
	// Neither the refused request nor the one without an answer may cost a time, and the single
	// tap that follows shows that the screen takes input again.
	EXPECT_EQ(ctrl<CollectCtrl>().getHasTimes(1), times);
	tap(banner(1, "btnPaper"));
	wait(2);
	EXPECT_EQ(ctrl<CollectCtrl>().getHasTimes(1), --times);

	server().add({.request = "collectQuick", .late = 1});
	tap("btnQuickCollect");
	std::vector<std::string> shown;
	for (int i = 0; i < 200; i++) {
		std::string label = written(1, "labTimes");
		// Cuts the number out from between the first ">" and the first "</", so a label that ends
		// in ">9</font>/10" gives "9".
		std::string count = label.substr(label.find('>') + 1, label.find("</") - label.find('>') - 1);
		if (shown.empty() || shown.back() != count)
			shown.push_back(count);
		wait(0.02);
	}
	std::vector<std::string> expected;
	// Every number must have been seen once and in order: with 9 left that is 9, 8 and so on down
	// to 0. A jump or a step back while the answer is late would show up here.
	for (int64_t left = times; left >= 0; left--)
		expected.push_back(std::to_string(left));
	EXPECT_EQ(shown, expected);
	expectAgreement();
}

// A player in a hurry on a bad line: he taps, collects all at once, leaves and comes back, while everything goes wrong.
TEST_F(CollectTest, WhateverHappensAllAgreeAtTheEnd)
{
	server::subscribe(player(), 3);
	wait(0.5);
	// The fixed seed gives the same course of events in each run, so a failure can be repeated.
	battle::NRand random(7);
	for (int round = 0; round < 2; round++) {
		Value kept = player().state("collectSync");
		for (int type : types)
			Value(kept["collects"].at(type)).set("times", 40);
		server().push("collectSync", kept.clone());
		for (int i = 0; i < 150; i++) {
			int what = random.RandomInt(1, 100);
			const char *request = random.RandomInt(1, 4) == 1 ? "collectQuick" : "collectContinual";
			// A draw whose condition isn't met falls through to the later branches. A 9 without
			// the quick button on screen, for example, may open the view again or end as a tap on
			// a banner.
			if (what <= 3)
				server().add({.request = request, .late = double(random.RandomInt(1, 70)) / 10});
			else if (what <= 5)
				server().add({.request = request, .error = "NOT_ENOUGH"});
			else if (what <= 6)
				server().add({.request = request, .isLost = true});
			else if (what <= 7)
				server().dropAfter(random.RandomInt(0, 4));
			else if (what <= 9 && isShown("btnQuickCollect"))
				actor().tap("btnQuickCollect");
			else if (what <= 10 && isShown("CollectView") && isShown("MainTopView/btnBack"))
				actor().tap("MainTopView/btnBack");
			else if (!isShown("CollectView") && isShown("MainCityView"))
				gUIMgr->show("CollectView");
			else if (isShown("CommonItemUseView"))
				tapBeside();
			else
				actor().tap(banner(random.RandomInt(1, 3), "btnPaper"));
			wait(double(random.RandomInt(1, 12)) / 100);
		}
		// Faults that haven't struck yet are taken away first, or they could hit the requests that
		// are to settle everything during the wait.
		server().clearFaults();
		wait(45);
		if (isShown("CommonItemUseView"))
			tapBeside();
		// He may have left the screen with his last steps, and its labels are needed for the
		// comparison.
		if (!isShown("CollectView"))
			gUIMgr->show("CollectView");
		wait(2);
		expectAgreement();
	}
}

TEST_F(CollectTest, ALostLinkGivesBackWhatWasntSent)
{
	int64_t times = ctrl<CollectCtrl>().getHasTimes(1);
	for (int i = 0; i < 2; i++)
		tap(banner(1, "btnPaper"));
	wait(0.5); // sent
	tap(banner(1, "btnPaper"));
	server().dropAfter(0);
	wait(12);
	// The first two taps had been sent and stay taken; the third was cut off before it was sent
	// and comes back.
	EXPECT_EQ(ctrl<CollectCtrl>().getHasTimes(1), times - 2);
	expectAgreement();
}

TEST_F(CollectTest, AllAtOneTouchForSubscribersAndMoreForWarrants)
{
	EXPECT_FALSE(isShown("btnQuickCollect"));
	server::subscribe(player(), 3);
	wait(0.5);
	ASSERT_TRUE(isShown("btnQuickCollect"));
	tap("btnQuickCollect");
	wait(5);
	for (int type : types)
		EXPECT_EQ(ctrl<CollectCtrl>().getHasTimes(type), 0) << type;
	expectAgreement();
	tap("btnQuickCollect"); // nothing is left
	wait(1);
	expectAgreement();

	tap(banner(2, "btnPaper")); // nothing to collect: warrants bring more
	ASSERT_TRUE(waitFor("CommonItemUseView"));
	wait(0.5);
	tap("btnUse");
	wait(1);
	EXPECT_EQ(ctrl<CollectCtrl>().getHasTimes(2), 10);
	expectAgreement();
}

TEST_F(CollectTest, AHeroInOfficeMakesEachCollectionLarger)
{
	constexpr int ember = 200100001, taxes = 31;
	auto &collect = ctrl<CollectCtrl>();
	int64_t before = collect.getItemBaseAddByType(1).totalNum, gold = player().resources().at(ResourceIDEnum::GOLD);
	ctrl<DispatchCtrl>().reqDispatch(ember, taxes);
	wait(1);
	int64_t now = collect.getItemBaseAddByType(1).totalNum;
	EXPECT_GT(now, before);
	// The banner must show the larger yield too, before anything is collected with it.
	EXPECT_NE(written(1, "txtReward").find(std::to_string(now)), std::string::npos);
	tap(banner(1, "btnPaper"));
	wait(4);
	EXPECT_EQ(player().resources().at(ResourceIDEnum::GOLD), gold + now);
	expectAgreement();
}

// For a screen that shows the strip's swipe area and arrows; the income's own leaves them hidden.
TEST_F(CollectTest, ASwipeOfTheHeroTurnsToAnOpenNeighbour)
{
	auto view = gUIMgr->get<CollectView>();
	for (const char *part : {"btnReplaceHero", "btnLeft"})
		view->node.find(part)->setVisible(true);
	auto swipe = [&](double by) {
		actor().drag({320, 700}, {320 + by, 700});
		wait(1);
		EXPECT_EQ(view->node.find("nodeHero")->getPositionX(), 0);
		// The view has no number to ask for, so the current button is compared with that of each
		// type; 0 means that none matched.
		for (int type : types)
			if (view->getBtnPaper() == view->getBtnPaper(type))
				return type;
		return 0;
	};
	// The view opens on type 1. A drag of 149 points springs back and one of 150 turns the page,
	// and past type 3 there is nothing to turn to.
	EXPECT_EQ(swipe(-149), 1);
	EXPECT_EQ(swipe(-150), 2);
	EXPECT_EQ(swipe(-200), 3);
	EXPECT_EQ(swipe(-200), 3) << "there is none";
	tap("CollectView/btnLeft");
	wait(1);
	EXPECT_EQ(swipe(10), 2);
}

TEST_F(CollectTest, KindsOfIncomeThatOnlyANewerServerKnowsAreLeftOut)
{
	Value unknown = Value::table({{"collectType", 4}, {"times", 3}, {"maxTimes", 5}});
	// The unknown type 4 comes both as a change and as a failure, and the three known ones must
	// come through it unharmed.
	server().push("collectChange", Value::table({{"collects", Value::list({unknown})}, {"failTypes", Value::list({4})}}));
	wait(1);
	expectAgreement();
}
