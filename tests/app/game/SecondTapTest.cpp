#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBoardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"
#include "server/ActivityEnum.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

// People double-click. What the first tap was meant for happens, and nothing else.
struct SecondTapTest : test::Game {
	server::Player &player() { return *server().player("player"); }
	void tapTwice(const char *button, double apart) // from lifting to landing
	{
		engine::Ref<engine::Node> node = actor().find(button);
		ASSERT_TRUE(node) << button;
		engine::Size size = node->getContentSize();
		engine::Point at = node->toWorld({size.width / 2, size.height / 2});
		actor().tap(at);
		wait(apart);
		actor().tap(at);
		wait(2);
	}
	int cardsTurned()
	{
		int count = 0;
		for (const auto &card : ctrl<ActivityBoardCtrl>().getBoardData(ActivityEnum::VAMPIRE).squareDataList)
			count += card.state == BoardStateEnum::REWARDED;
		return count;
	}
};

TEST_F(SecondTapTest, NothingIsSpentOrSentInAScreenThatHasJustOpened)
{
	logIn();
	auto stamina = [] { return ctrl<AllianceBossCtrl>().getStamina(); };
	int before = stamina(), turned = cardsTurned();
	for (double apart : {0.0, 0.1, 0.2}) {
		SCOPED_TRACE(apart);
		gUIMgr->show("AllianceBossDetailView");
		wait(1);
		tapTwice("AllianceBossDetailView/btnChallenge", apart);
		EXPECT_TRUE(isShown("AllianceBossSelectView")) << "he chooses his team";
		EXPECT_EQ(stamina(), before);
		gUIMgr->navigateBack(2);
		wait(1);

		gUIMgr->show("DiplomacyMainView");
		wait(1);
		tapTwice("diplomacyCarriageItem1/btnChooseHero", apart);
		EXPECT_TRUE(isShown("ChooseMinister")) << "he chooses who shall go";
		EXPECT_EQ(ctrl<DiplomacyCtrl>().getDiplomacyQueueStatus(1), DiplomacyCtrl::DiplomacyStatus::READY);
		gUIMgr->navigateBack(2);
		wait(1);

		tapTwice("btnSystem62", apart);
		EXPECT_TRUE(isShown("MonthlyVampireMainView/btnCard"));
		EXPECT_EQ(cardsTurned(), turned);
		gUIMgr->navigateBack();
		wait(1);
	}
}

TEST_F(SecondTapTest, OnePriceIsPaidForOneWish)
{
	logIn();
	gUIMgr->show("ActivityBattlePassView");
	wait(1);
	for (const char *track : {"btnJunior", "btnSenior"}) {
		int64_t before = player().hasDone(server::DeedEnum::GOODS_BOUGHT);
		tapTwice(track, 0.1);
		wait(4);
		EXPECT_EQ(player().hasDone(server::DeedEnum::GOODS_BOUGHT), before + 1) << track;
		tapBeside(); // what it brought
		wait(1);
	}
}
