/*
 * Tries out single controls and boxes that many screens share: the box for speeding up, the mark
 * for points on a purchase, the list of lines beside a control, and the drop-down box. Some are
 * opened through the logged-in game and one is loaded straight into the scene. The tests then tap
 * or drag and check the callbacks as well as what is shown.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/commonSpeedUpBox.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/commonDropDownBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;
using engine::Value;

namespace {

struct WidgetsTest : test::Game {
	// Tells the client a new count by a push. The server's own record of the player isn't touched,
	// so this holds only for what the client believes it has. The wait lets the message arrive.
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
	// One crystal against a price of 150: confirming leads to the box about the shortage, and the
	// callback isn't called. The first box stays open below, so that it can be confirmed again
	// once there are 500.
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
	// Three seconds run out while the box is open. It closes by itself and doesn't call the
	// callback, which is for paying only.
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
	// No period has been announced yet, so the button gets no mark.
	UIUtil::updateTotalPayPoint(*button, 770001);
	EXPECT_TRUE(button->getChildren().empty());
	server().push("payTotalSync", Value::table({{"circle", ctrl<TimeCtrl>().getServerTime() + 60}}));
	wait(0.5);
	// Updating twice must reuse the mark and not add a second one.
	for (int i = 0; i < 2; i++)
		UIUtil::updateTotalPayPoint(*button, 770001);
	ASSERT_EQ(button->getChildren().size(), 1u);
	EXPECT_EQ(button->find<engine::Label>("labNum")->getString(), "+10");
	wait(61);
	UIUtil::updateTotalPayPoint(*button, 770001);
	// After the period of 60 seconds the mark is hidden, not removed, so it is still the first
	// child.
	EXPECT_FALSE(button->getChildren()[0]->isVisible());
	// The button was never put into a scene, so the test gets rid of it itself.
	button->dispose();
}

TEST_F(WidgetsTest, SeveralLinesStandBesideAControlUntilTheNextTouch)
{
	logIn();
	UIUtil::showDesListTip({"First line", "Second line"}, *actor().find("btnAcademy"));
	wait(0.3);
	EXPECT_EQ(text("commonDesListTip/labDesc"), "Second line");                     // the last one lies on top
	EXPECT_EQ(actor().find("commonDesListTip/nodeTips")->getChildren().size(), 3u); // with the one they are copies of
	tapBeside();
	EXPECT_FALSE(isShown("commonDesListTip"));
}

TEST_F(WidgetsTest, ALongDropDownListIsDraggedAndATapBesideItClosesIt)
{
	Ref<engine::Node> layout = engine::loadLayout("commonDropDownBox");
	layout->setPosition(150, 700);
	engine::director().scene().addChild(layout, 1000);
	auto box = layout->as<commonDropDownBox>();
	std::vector<commonDropDownBox::Entry> entries;
	for (int tag = 1; tag <= 12; tag++)
		entries.push_back({"entry " + std::to_string(tag), tag});
	int chosen = 0;
	box->initData(entries, [&](const Value &tag) { chosen = tag.toInt(); });
	std::string heard;
	box->setDropDownCallback([&] { heard += "open "; });
	box->setDropUpCallback([&] { heard += "closed "; });
	box->setUpdateItemCallback([&](Node &, bool isChosen) { heard += isChosen ? "chosen " : ""; });
	wait(0.2);
	tap("commonDropDownBox/btnChoose");
	wait(0.2);
	ASSERT_TRUE(box->isOpen());
	engine::Point middle = layout->toWorld({100, -150});
	// The drag moves the list under the finger. It must neither choose an entry nor close the box,
	// and the tap at the same place then meets a later entry.
	actor().drag(middle, middle + engine::Point{0, 120});
	wait(1);
	EXPECT_TRUE(box->isOpen());
	EXPECT_EQ(chosen, 0);
	actor().tap(middle);
	wait(0.2);
	EXPECT_GT(chosen, 4); // the list has moved
	EXPECT_EQ(box->getSelectTag(), Value(chosen));
	EXPECT_EQ(text("commonDropDownBox/Text_choose"), "entry " + std::to_string(chosen));
	EXPECT_FALSE(box->isOpen());
	// The order counts: the entry chosen at the start is reported before the list opens, and
	// closing comes last.
	EXPECT_EQ(heard, "chosen open closed ");
	box->openBox();
	actor().tap({600, 900});
	wait(0.2);
	EXPECT_FALSE(box->isOpen());
	// Empty settings for border and scrolling must leave a list that still opens and can be
	// tapped.
	box->setBorderInfo({});
	box->setScrollInfo({});
	box->openBox();
	wait(0.2);
	actor().tap(layout->toWorld({100, -30})); // the first one still lies right below the field
	EXPECT_EQ(chosen, 1);
	layout->removeFromParent();
}
