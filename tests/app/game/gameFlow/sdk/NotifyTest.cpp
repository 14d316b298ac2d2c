/*
 * Checks which reminders the game leaves with the phone and when it renews them. The device's
 * native calls are caught and kept by id, so a test acts through the controllers or by leaving the
 * game and then compares the seconds that the phone was told. The last test catches the calls by
 * their names instead, because there their order matters.
 */
#include "app/MyApp/MyApp.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ProduceCtrl.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "engine/media/DeviceFacts.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

struct NotifyTest : test::Game {
	std::map<int, int> reminders; // what the phone has been told, by their ids: in how many seconds
	// Counts the calls and not the ids: a reminder that is set again with the same time leaves the
	// map as it was, but shows here.
	int told = 0;

	void takeAlongOnAPhone()
	{
		engine::device().platform = "android";
		engine::device().native = [this](auto &, auto &method, const Value &arguments) {
			if (method == "addNotify")
				reminders[arguments.at(4).toInt()] = std::stoi(arguments.at(3).toText()), told++;
			else if (method == "removeNotify")
				reminders.erase(arguments.at(1).toInt());
			return engine::DeviceFacts::Native{true, {}};
		};
	}
	void leaveAndComeBack()
	{
		gApp->setGround(MyApp::Ground::background);
		wait(1);
		gApp->setGround(MyApp::Ground::foreground);
		wait(1);
	}
	~NotifyTest() override { engine::device().platform = "desktop"; }
};

TEST_F(NotifyTest, APhoneLearnsWhatIsToComeAndWhenItChanges)
{
	constexpr int partners = 1, academy = 9, day = 86400;
	logIn();
	// The phone begins after the login, so what was told during the login is in neither the map
	// nor the count.
	takeAlongOnAPhone();
	ctrl<AcademyCtrl>().reqAcademyStartReadBook(1, 200100001);
	wait(1);
	ASSERT_TRUE(reminders.contains(academy));
	EXPECT_FALSE(reminders.contains(partners));

	leaveAndComeBack();
	EXPECT_EQ(reminders[partners], day); // who stays away is missed
	int before = told;
	leaveAndComeBack();
	// The academy's book is still due at the same moment, so it isn't told again. The partners'
	// day counts from the time of leaving and has to be.
	EXPECT_EQ(told, before + 1) << "only the partners' day has moved";
}

TEST_F(NotifyTest, AFeatureSaysItselfWhenItsReminderIsDue)
{
	constexpr int training = 11, making = 12, workshop = 14, camp = 47;
	logIn();
	takeAlongOnAPhone();
	server().player("player")->give({{ResourceTypeEnum::ITEM, 225010001, 50}});
	ctrl<ProduceCtrl>().requestProduceAdd(workshop, 242010011, 1);
	wait(1);
	// The seconds run from the moment of telling, hence the small tolerance around an hour.
	EXPECT_NEAR(reminders[making], 3600, 2);
	ctrl<ProduceCtrl>().requestProduceAdd(camp, 10018, 2);
	wait(1);
	EXPECT_NEAR(reminders[training], 3600, 2) << "when both are done";
}

TEST_F(NotifyTest, WhatEarlierRunsHaveLeftGoesBeforeTheLogin)
{
	std::vector<std::string> asked;
	engine::device().platform = "ios";
	engine::device().native = [&asked](auto &className, auto &method, const Value &) {
		if (className == "NotificationHelper")
			asked.push_back(method);
		return engine::DeviceFacts::Native{true, {}};
	};
	// The handler is in place before the restart, since the calls under test are made while the
	// client starts.
	client->restart();
	wait(3);
	const std::vector<std::string> cleared{"registerNotificationByPex", "removeAllNotificationByPex"};
	EXPECT_EQ(asked, cleared);
	ctrl<NotifyMgr>().fireAll(true);
	EXPECT_EQ(asked, cleared) << "nobody plays yet";
}
