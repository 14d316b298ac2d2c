/*
 * Fights the alliance's boss from the client's pages and checks the outcome on both sides, in the
 * client's controller and in the server's world. The tests share attack(), which expects the
 * boss's detail page to be open and ends on the battlefield; player() then plays the battle out.
 * Between these steps the server is changed directly: time passes, the boss is weakened, or
 * another player acts. Values needed for comparison are read before the battle.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "server/AllianceEnum.h"
#include "server/ResourceEnum.h"
#include "server/alliance.h"
#include "support/BattlePlayer.h"
#include "support/OtherPlayer.h"

using engine::Value;
using namespace serverEnum;

namespace {

struct AllianceBossTest : test::Battle {
	game::AllianceBossCtrl &boss() { return game::ctrl<game::AllianceBossCtrl>(); }

	// The detail page must be open already. A failed ASSERT in here leaves only this helper, and
	// the calling test goes on with its next line.
	void attack() // from the boss's page to the field
	{
		tap("AllianceBossDetailView/btnChallenge");
		ASSERT_TRUE(waitFor("AllianceBossSelectView"));
		wait(1);
		tap("AllianceBossSelectView/btnChallenge");
		ASSERT_TRUE(waitFor("BattleView"));
	}
};

} // namespace

TEST_F(AllianceBossTest, EachBattleTakesHealthAndTheDaysEndBringsChests)
{
	logIn();
	wait(1);
	ASSERT_TRUE(boss().getBossCanChallenge());
	int64_t health = boss().getBossInfo().leftHp;
	int stamina = boss().getStamina();
	EXPECT_GT(health, 0);
	game::gUIMgr->show("AllianceMainView");
	wait(1);
	tap("btnIntrusion");
	ASSERT_TRUE(waitFor("AllianceBossInfoView"));
	wait(0.5);
	tap("AllianceBossInfoView/btnChallenge");
	ASSERT_TRUE(waitFor("AllianceBossDetailView"));
	wait(1);
	attack();
	player().playOn();
	ASSERT_TRUE(waitFor("AllianceBossRewardView", 60));
	wait(1);
	EXPECT_NE(text("labCurrDamage"), "0");
	EXPECT_EQ(text("labDamageRank"), "1");
	tap("AllianceBossRewardView/btnChallengeAgain");
	ASSERT_TRUE(waitFor("AllianceBossDetailView"));
	wait(1);
	EXPECT_FALSE(isShown("AllianceBossRewardView"));
	EXPECT_LT(boss().getBossInfo().leftHp, health);
	EXPECT_TRUE(boss().getBossInfo_hasBeenAttackedByMyself());
	EXPECT_EQ(boss().getStamina(), stamina - 1);

	// A whole day in seconds. It ends the fight with this boss, leaves a reward to be claimed and
	// gives stamina back.
	server().pass(86400);
	wait(1);
	EXPECT_EQ(game::ctrl<game::PlayerResourceCtr>().getResource(game::ResourceIDEnum::BOSS_STA), boss().getStamina())
		<< "the bar shows what has come back";
	ASSERT_TRUE(boss().getClientRewardInfo());
	EXPECT_FALSE(boss().getBossInfo_hasBeenAttackedByMyself()); // another one has come
	game::gUIMgr->showBox("AllianceBossSettleView");
	wait(10);
	tap("AllianceBossSettleView/btnNext"); // it can be read in peace
	ASSERT_TRUE(waitFor("AllianceBossChestViewNew"));
	wait(0.5);
	// The first tap claims the reward, after which the controller holds none; the second one
	// closes the view.
	tap("btnOpen");
	wait(1);
	EXPECT_FALSE(boss().getClientRewardInfo());
	tap("btnOpen");
	wait(0.5);
	EXPECT_FALSE(isShown("AllianceBossChestViewNew"));
}

TEST_F(AllianceBossTest, ARareOneWhoFallsBringsSomethingMore)
{
	constexpr int64_t morningStar = 10000028, coffer = 221010003;
	logIn();
	// This value shares the server's own record, so each set below changes the raid itself. With
	// one point of health left, whatever damage the battle does is enough.
	Value raid = server().world().state("allianceBoss")["raids"][Value(morningStar)];
	raid.set("bossID", 31);
	raid.set("star", 3);
	raid.set("leftHp", 1);
	int64_t before = server().player("player")->count({.type = ResourceTypeEnum::ITEM, .id = coffer});
	game::gUIMgr->show("AllianceBossDetailView");
	wait(1);
	attack();
	player().playOn();
	ASSERT_TRUE(waitFor("AllianceBossRewardView", 60));
	wait(1);
	EXPECT_FALSE(isShown("AllianceBossRewardView/btnChallengeAgain")); // there is nobody left
	tap("AllianceBossRewardView/btnBackToMap");
	ASSERT_TRUE(waitFor("ChapterMapView"));
	game::gUIMgr->show("AllianceBossDetailView");
	wait(1);
	EXPECT_FALSE(isShown("AllianceBossDetailView/btnChallenge"));
	EXPECT_TRUE(isShown("nodeNextBoss"));
	EXPECT_EQ(server().player("player")->count({.type = ResourceTypeEnum::ITEM, .id = coffer}), before + 1);
	// Lists count from one here, so this is the first special reward.
	EXPECT_EQ(boss().getClientRewardInfo()["spReward"].at(1)["id"], coffer);
	// Unlike AllianceBossChestViewNew in the first test, opening the chest in this view leaves the
	// reward unclaimed, so it must still be there at the end.
	game::gUIMgr->showBox("AllianceBossChestView", boss().getClientRewardInfo()); // looked at, not opened for good
	wait(0.5);
	tap("AllianceBossChestView/btnOpen");
	wait(1);
	EXPECT_TRUE(boss().getClientRewardInfo());
}

TEST_F(AllianceBossTest, WhoIsRemovedMeanwhileFightsHisBattleToItsEnd)
{
	constexpr int64_t morningStar = 10000028;
	logIn();
	test::OtherPlayer lena(server(), "lena");
	// Lena takes the lead first, so that her request below comes from the leader.
	server::appoint(server().world(), morningStar, server().player("lena")->uid(), AlliancePositionEnum::LEADER);
	game::gUIMgr->show("AllianceMainView");
	wait(1);
	game::gUIMgr->show("AllianceBossDetailView");
	wait(1);
	attack();
	// The battle has to be under way before the removal; otherwise the test would say nothing
	// about interrupting it.
	ASSERT_TRUE(player().waitForTurn());
	lena.ask("allianceKickOut", Value::table({{"uid", server().player("player")->uid()}}));
	wait(2);
	EXPECT_TRUE(isShown("BattleView"));
	player().playOn();
	ASSERT_TRUE(waitFor("AllianceBossRewardView", 60));
	wait(1);
	EXPECT_NE(text("labGone"), ""); // the boss is no longer his
	tap("AllianceBossRewardView/btnBackToMap");
	EXPECT_TRUE(waitFor("ChapterMapView"));
	wait(1);
	actor().tap(engine::Point{68, 54});   // the city
	EXPECT_TRUE(waitFor("CommonMsgTip")); // nobody has told him so far
}
