/*
 * Checks when a purchase asks for confirmation and whether the confirm button matches what the
 * player owns. Both tests share the counter that pay raises.
 */
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using engine::Value;
using namespace game;

namespace {

struct PurchaseTest : test::Game {
	engine::Scope screen;
	int paid = 0;
	std::function<void()> pay = [this] { paid++; };
};

} // namespace

TEST_F(PurchaseTest, OnlyLargeSpendingsAreAskedAboutAndAllAreMade)
{
	logIn();
	for (int64_t crystals : {99, 100}) {
		ZadaDBuyLimitConfirm(screen, Value::list({3, ResourceIDEnum::CRYSTAL, crystals}), pay, Value::table({{"msg", "Sure?"}}));
		wait(0.5);
		if (crystals == 100) {
			// The 99 crystals were paid without a question, and the 100 still wait for the button.
			EXPECT_EQ(paid, 1);
			tap("CommonMsgTip/btnDefine");
			wait(0.5);
		}
	}
	EXPECT_EQ(paid, 2);
}

TEST_F(PurchaseTest, EveryKindOfThingCanBeAPrice)
{
	logIn();
	for (int64_t thing : {int64_t(ResourceIDEnum::CRYSTAL), int64_t(ResourceIDEnum::GOLD), int64_t(221010001)})
		for (bool isEnough : {true, false}) {
			// One more than he owns is just too dear, so the button must be grey.
			int64_t count = getResourceOrItemNum(thing) + (isEnough ? 0 : 1);
			ASSERT_GT(count, 1);
			auto box = showCommonMsgTip(screen, {.msg = "Buy?", .callBack = pay, .costTab = Value::list({0, thing, count})});
			EXPECT_EQ(box->child<engine::Button>("btnDefine")->isBright(), isEnough) << thing;
			tapBeside();
		}
}
