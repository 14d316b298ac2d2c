#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

namespace {

constexpr int Rime = 200100002;
constexpr int64_t book = 226080001;

struct CouncilTest : test::Game {
	server::Player &lord() { return *server().player("player"); }
	void open()
	{
		logIn();
		game::gUIMgr->show("CouncilMainView");
		wait(0.5);
		tap("btnOverview");
		wait(1.5); // it goes to who can be promoted: Rime knows enough for a first post
	}
};

} // namespace

TEST_F(CouncilTest, HeroesGainKnowledgeAndPostsAndGrowStrongerByThem)
{
	open();
	tap("CouncilOverviewView/bgUpgrade"); // lies under the whole cell
	wait(0.5);
	tap("btnPromote");
	wait(1);
	EXPECT_EQ(lord().lord().hero(Rime)->positionLv, 1);
	EXPECT_EQ(text("postReached/labPost"), "Ensign");
	EXPECT_EQ(text("postReached/labValue1"), "+1%");
	auto words = actor().find("CouncilUpView/bgTalk");
	ASSERT_TRUE(words);
	EXPECT_LE(words->toWorld({words->getContentSize().width, 0}).x, 600); // inside the box
	tap("btnReturn");
	wait(0.3);
	EXPECT_EQ(text("CouncilUpView/labKnowledge"), "10/100");

	tap("CouncilUpView/btnAdd"); // as many books as the next post wants
	wait(0.5);
	tap("CommonItemUseView/btnUse");
	wait(1);
	EXPECT_EQ(lord().count({.type = game::ResourceTypeEnum::ITEM, .id = book}), 9);
	tap("btnPromote");
	wait(1);
	EXPECT_EQ(text("postReached/labPost"), "Captain");
	tapBeside(); // back to the posts
	tapBeside();
	wait(1);

	tap("btnRewards");
	wait(0.5);
	int64_t crystals = lord().count({.type = game::ResourceTypeEnum::CRYSTAL});
	tap("CouncilRewardView/btnReceive");
	wait(1);
	EXPECT_GT(lord().count({.type = game::ResourceTypeEnum::CRYSTAL}), crystals);
}

TEST_F(CouncilTest, WhatIsRefusedChangesNothing)
{
	open();
	server().add({.request = "councilPositionLvUp", .error = "NOT_ENOUGH"});
	tap("CouncilOverviewView/bgUpgrade");
	wait(0.5);
	tap("btnPromote");
	wait(1);
	EXPECT_EQ(lord().lord().hero(Rime)->positionLv, 0);
	EXPECT_TRUE(isShown("btnPromote"));
	server().dropAfter(0); // the link heals, and the screen shows what the server knows
	wait(5);
	tap("btnPromote");
	wait(1);
	EXPECT_EQ(text("postReached/labPost"), "Ensign");
}

TEST_F(CouncilTest, TheHouseTellsOfFreePlaces)
{
	using game::gHintType;
	logIn();
	auto &dots = game::ctrl<game::HintCtrl>();
	int free = dots.getCount(gHintType::COUNCIL_DISPATCH);
	ASSERT_GT(free, 0);
	EXPECT_EQ(dots.getCount(gHintType::COUNCIL), dots.getCount(gHintType::COUNCIL_MINISTERS) + free);
	EXPECT_EQ(dots.getCount(gHintType::ACADEMY_COUNCIL), free);
}
