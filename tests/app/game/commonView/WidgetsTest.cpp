#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/commonSpeedUpBox.h"
#include "app/game/commonView/nodeTips.h"
#include "app/game/gameFlow/ctrl/ctrlModule/TimeCtrl.h"
#include "engine/text/Label.h"
#include "server/ServerEnum.h"
#include "support/Game.h"

using namespace game;
using engine::Value;

namespace {

struct WidgetsTest : test::Game {
	void setCrystals(int64_t count)
	{
		Value crystals = Value::table({{"id", int(ResourceIDEnum::CRYSTAL)}, {"count", count}});
		server().push("resourceChange", Value::table({{"resources", Value::list({crystals})}}));
		wait(0.5);
	}
	engine::Scope opener;
};

} // namespace

TEST_F(WidgetsTest, WhoCanPayNeedntWait)
{
	logIn();
	int ended = 0;
	auto open = [&](int64_t seconds) {
		ZadaDShowSpeedUpBox(opener, ctrl<TimeCtrl>().getServerTime() + seconds, [&] { ended++; });
		wait(0.5);
	};
	setCrystals(1);
	open(3600);
	EXPECT_EQ(text("commonSpeedUpBox/labCostNum"), "150");
	tap("commonSpeedUpBox/btnConfirm");
	wait(0.5);
	EXPECT_TRUE(isShown("TipsMainViews")); // where there is more
	tapBeside();
	EXPECT_EQ(ended, 0);
	setCrystals(500);
	tap("commonSpeedUpBox/btnConfirm");
	wait(0.5);
	EXPECT_EQ(ended, 1);
	EXPECT_FALSE(isShown("commonSpeedUpBox"));
	open(3);
	wait(4);
	EXPECT_FALSE(isShown("commonSpeedUpBox")); // there is nothing left to speed up
	EXPECT_EQ(ended, 1);
}

TEST_F(WidgetsTest, PurchasesCountOnlyWhileSpendingIsRewarded)
{
	logIn();
	auto button = engine::make<engine::Node>();
	button->setContentSize(100, 50);
	UIUtil::updateTotalPayPoint(*button, 770001);
	EXPECT_TRUE(button->getChildren().empty());
	server().push("payTotalSync", Value::table({{"circle", ctrl<TimeCtrl>().getServerTime() + 60}}));
	wait(0.5);
	for (int i = 0; i < 2; i++)
		UIUtil::updateTotalPayPoint(*button, 770001);
	ASSERT_EQ(button->getChildren().size(), 1u);
	EXPECT_EQ(button->find<engine::Label>("labNum")->getString(), "+10");
	wait(61);
	UIUtil::updateTotalPayPoint(*button, 770001);
	EXPECT_FALSE(button->getChildren()[0]->isVisible());
	button->dispose();
}

TEST_F(WidgetsTest, SeveralLinesStandBesideAControlUntilTheNextTouch)
{
	logIn();
	UIUtil::showDesListTip({"First line", "Second line"}, *actor().find("btnAcademy"));
	wait(0.3);
	EXPECT_EQ(text("commonDesListTip/labDesc"), "Second line"); // the last one lies on top
	EXPECT_EQ(actor().find("commonDesListTip/nodeTips")->getChildren().size(), 3u); // with the one they are copies of
	tapBeside();
	EXPECT_FALSE(isShown("commonDesListTip"));
}
