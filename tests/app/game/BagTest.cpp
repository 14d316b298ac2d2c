/*
 * Plays the bag through taps against a server and compares what the screens show with what the
 * server's player owns. A test enters the bag, taps an item in the grid, works in the box that
 * opens and closes whatever is shown as a reward. The waits between taps give screens and answers
 * their time. Where a test changes the player behind the client's back and the open screen has to
 * know, it also pushes the message that tells of it. Counts in such messages are new totals, not
 * differences.
 */
#include "server/bag.h"
#include "app/game/bag/BagView.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/widget/EditBox.h"
#include "support/Game.h"

using engine::Value;
using namespace game;

namespace {

// The bag as a player meets it.
struct BagTest : test::Game {
	void enter()
	{
		logIn();
		tap("tabBag/btnTab");
		wait(1);
		ASSERT_TRUE(isShown("BagView"));
	}
	// Asked of the server, so it shows what really happened and not what the client believes.
	int64_t owned(int64_t itemID) { return server().player("player")->count({99, itemID}); }
	void tapItem(int64_t itemID) // in the grid, which may have to move
	{
		// Goes through the grid by index, from 1, and jumps to each place first, because an item
		// out of view may have no cell. After a match it waits before the tap, so that the list
		// has come to rest and the cell's position holds. An item that isn't found is a failure,
		// but the test goes on.
		auto list = actor().find("BagView/scrollView")->as<commonAutoScrollList>();
		for (int i = 1; i <= int(list->size()); i++) {
			list->_jumpIndexToContent(i);
			auto cell = list->getChildByIndex(i);
			if (cell && cell->find("CommonItemView")->as<CommonItemView>()->getItemInfo().id == itemID) {
				wait(0.5);
				actor().tap(cell->toWorld({53, 58}));
				wait(0.5);
				return;
			}
		}
		ADD_FAILURE() << itemID << " isn't in the bag";
	}
	void closeBox() // with all that lies over it
	{
		// Repeats the tap, since each one may close just the topmost screen and not yet the box.
		ASSERT_TRUE(test::until([&] { return !isShown("BagPopUpView"); }, [&] { tapBeside(); }));
	}
	void celebrated(const char *count, const std::string &popup = "GetItemViewNew") // closes it
	{
		// The number is read after a pause and compared as shown, with its separators, so "25,000"
		// and not 25000.
		wait(1.5);
		EXPECT_EQ(text(popup + "/labNum"), count);
		tapBeside();
		wait(0.5);
		EXPECT_FALSE(isShown(popup));
	}
};

constexpr int64_t purse = 221010001, choice = 221050002, cake = 227020001, shard = 223010014, otherShard = 223010010,
				  ore = 225010001, ingot = 225020001, mask = 243010002, chest = 221050001, herb = 225010003, bread = 227040002,
				  draught = 227050002;

} // namespace

TEST_F(BagTest, ThingsAreUsedSoldChosenAndMadeIntoOthers)
{
	enter();
	tapItem(purse); // all six are proposed
	EXPECT_EQ(text("BagPopUpView/txtQuantityNum"), "Owned: 6");
	// Six less one: five purses pay 25,000, or 5,000 apiece, and one purse is left.
	tap("BagPopUpView/btnReduce");
	tap("BagPopUpView/btnUse");
	celebrated("25,000");
	EXPECT_EQ(owned(purse), 1);
	EXPECT_EQ(text("resGOLD"), "125K");

	tapItem(cake);
	tap("BagPopUpView/btnSell");
	wait(0.5);
	// One of the eight cakes is sold, for 400, and seven stay.
	EXPECT_EQ(text("ItemSellView/labPays"), "x400");
	tap("ItemSellView/btnConfirm");
	celebrated("400");
	EXPECT_EQ(owned(cake), 7);

	int64_t shards = owned(otherShard);
	tapItem(choice);
	tap("BagPopUpView/btnUse");
	wait(0.5);
	// Without a choice the button must leave the view open and spend nothing.
	tap("ItemChooseView/btnUse"); // nothing is chosen
	wait(0.5);
	ASSERT_TRUE(isShown("ItemChooseView"));
	auto options = actor().find("ItemChooseView/scrollView")->as<commonAutoScrollList>();
	for (int option : {2, 3}) { // one may be had: the last counts
		actor().tap(options->getChildByIndex(option)->toWorld({400, 60}));
		wait(0.2);
	}
	tap("ItemChooseView/btnUse");
	celebrated("5");
	EXPECT_FALSE(isShown("BagPopUpView"));
	EXPECT_EQ(owned(otherShard), shards + 5);

	tapItem(shard);
	tap("BagPopUpView/btnUse");
	wait(1.5);
	EXPECT_EQ(text("GetHeroView/labName"), "Lumen");
	tapBeside();
	wait(0.5);
	EXPECT_EQ(owned(shard), 4);

	tapItem(ore); // five make an ingot
	// There are 26 ores. The box proposes 25, the largest multiple of five, which makes 5 ingots
	// and leaves one ore.
	EXPECT_EQ(text("BagPopUpView/labSynthesis"), "Makes 5 x Iron Ingots");
	tap("BagPopUpView/btnExplain");
	wait(0.3);
	EXPECT_EQ(text("itemSimpleTip/txtName"), "Iron Ingots");
	tap("BagPopUpView/btnSynthesis");
	celebrated("5", "GetItemView");
	EXPECT_EQ(owned(ore), 1);
	EXPECT_EQ(owned(ingot), 11);

	// the same on the workbench, with two of four possible
	actor().find("BagView/nodeTag")->as<commonTagNode>()->changeCurrentTag(ItemDef::BagCategory::Synthesis);
	wait(0.5);
	tap("nodeStep2/btnTouch");
	wait(0.5);
	EXPECT_EQ(text("BagSynthesisView/labName"), "Herb Essence");
	// A tap on this raises the number from one to the two that are celebrated below.
	tap("BagSynthesisView/btnAdd");
	tap("BagSynthesisView/btnUse");
	wait(1);
	celebrated("2", "GetItemView");
	EXPECT_EQ(owned(herb), 10);
}

TEST_F(BagTest, WhatGoesWrongCostsNothing)
{
	enter();
	tapItem(cake);
	tap("BagPopUpView/btnSell");
	wait(0.5);
	gUIMgr->closeByName("BagPopUpView"); // a late answer may do that
	wait(0.5);
	// The sale has lost the box it was opened from; its button can still be tapped but must not
	// sell, so all eight cakes stay.
	tap("ItemSellView/btnConfirm");
	wait(0.5);
	EXPECT_EQ(owned(cake), 8);

	server().player("player")->give({{5, 10005, 1000}}); // no bread on a full stomach
	// give changes the player on the server and this tells the client. 1060 is the whole amount
	// after the gift of 1000.
	server().push("resourceChange", Value::table({{"resources", Value::list({Value::table({{"id", 10005}, {"count", 1060}})})}}));
	wait(0.2);
	tapItem(bread);
	tap("BagPopUpView/btnUse");
	wait(0.5);
	// The box stays open because the bread wasn't eaten.
	EXPECT_TRUE(isShown("BagPopUpView"));
	tapBeside();

	auto spirit = [this] { return server().player("player")->count({6, 10006}); };
	// Pays away all but 2, so that the draught's effect shows as 2 + 5 = 7.
	server().player("player")->pay({{6, 10006, spirit() - 2}});
	server().push("resourceChange", Value::table({{"resources", Value::list({Value::table({{"id", 10006}, {"count", 2}})})}}));
	wait(0.2);
	tapItem(draught);
	tap("BagPopUpView/btnUse");
	wait(1);
	EXPECT_EQ(spirit(), 7);
	tapBeside();
	wait(0.5);

	// The next itemUse is answered with this error, so nothing may be celebrated and the six
	// purses must stay.
	server().add({.request = "itemUse", .error = "ITEM_EXPIRED"});
	tapItem(purse);
	tap("BagPopUpView/btnUse");
	wait(1);
	EXPECT_FALSE(isShown("GetItemViewNew"));
	EXPECT_EQ(owned(purse), 6);
}

TEST_F(BagTest, AChosenNumberStaysWhenMoreOfItComes)
{
	enter();
	struct {
		int64_t item;
		// Ores are chosen in steps of five: 26 give 25, one step less is 20, and 26 + 30 = 56 give
		// 55. Purses go one by one, so 6 + 30 are 36.
		std::string all, fewer, allThen; // five ores at once
	} cases[] = {{purse, "6", "5", "36"}, {ore, "25", "20", "55"}};
	for (auto &[item, all, fewer, allThen] : cases) {
		tapItem(item);
		auto chosen = [this] { return actor().find("BagPopUpView/editBox")->as<engine::EditBox>()->getString(); };
		// Tells the client of a new total while the server's own count stays as it is. count is
		// taken once, when the lambda is made, so come(0) brings the client back to the start.
		auto come = [&, count = owned(item)](int64_t more) {
			Value change = Value::table({{"itemCfgID", item}, {"num", count + more}});
			server().push("itemChange", Value::table({{"itemChanges", Value::list({change})}}));
			wait(0.3);
		};
		EXPECT_EQ(chosen(), all);
		tap("BagPopUpView/btnReduce");
		// The number was lowered by hand, so one more of the item must not change it.
		come(1);
		EXPECT_EQ(chosen(), fewer);
		closeBox();
		come(0);
		tapItem(item);
		// This time the number is untouched since the box opened, so it has to grow with the
		// stock.
		come(30);
		EXPECT_EQ(chosen(), allThen) << "who has left it at all of them gets all";
		closeBox();
	}
}

TEST_F(BagTest, TheBagTellsWhatItHolds)
{
	enter();
	server().player("player")->give({{99, mask, 3}, {99, chest, 1}});
	server().push("itemChange", Value::table({{"itemChanges", Value::list({Value::table({{"itemCfgID", mask}, {"num", 3}}),
																		   Value::table({{"itemCfgID", chest}, {"num", 1}})})}}));
	wait(0.3);
	tapItem(mask); // nobody sells such a thing by a hasty tap
	// This item starts at 0 instead of the full stock, and selling does nothing until a number is
	// chosen.
	EXPECT_EQ(actor().find("BagPopUpView/editBox")->as<engine::EditBox>()->getString(), "0");
	tap("BagPopUpView/btnSell");
	wait(0.3);
	EXPECT_FALSE(isShown("ItemSellView"));
	tap("BagPopUpView/btnAdd");
	tap("BagPopUpView/btnSell");
	wait(0.3);
	EXPECT_TRUE(isShown("ItemSellView"));
	closeBox();

	tapItem(chest);
	tap("BagPopUpView/btnHolds");
	wait(0.3);
	ASSERT_TRUE(isShown("CommonItemListView"));
	tap("CommonItemListView/btnTouch");
	wait(0.3);
	EXPECT_TRUE(isShown("CommonItemListView")) << "the things in it can be asked about";
	// Which of the two tips appears depends on the kind of thing that was touched.
	EXPECT_TRUE(isShown("ItemNewQuickLookTipView") || isShown("ResourceTips"));
	closeBox();
	EXPECT_FALSE(isShown("CommonItemListView"));

	tapItem(chest);
	server().push("itemChange", Value::table({{"itemChanges", Value::list({Value::table({{"itemCfgID", chest}, {"num", 2}})})}}));
	wait(0.3);
	// The open box has to follow the push without being opened again.
	EXPECT_EQ(text("BagPopUpView/txtQuantityNum"), "Owned: 2");
	closeBox();
	// The push above reached only the client, so the number to compare with is asked of the
	// server.
	int64_t chests = owned(chest);
	server().push("bagRoomSync", Value::table({{"bought", -6}})); // the bag is full
	wait(0.3);
	tapItem(chest);
	tap("BagPopUpView/btnUse");
	wait(1);
	EXPECT_EQ(owned(chest), chests);
	closeBox();

	tap("btnByKind");
	wait(0.5);
	ASSERT_TRUE(isShown("BagMainView/rowItems"));
	// The loop taps the same name three times: after one head is folded, the next tap finds
	// another.
	for (int kind = 0; kind < 3; kind++) { // each folded head lets the next one come up
		tap("BagMainView/btnTitleItem");
		wait(0.3);
	}
	server().push("thingsExpired",
				  Value::table({{"things", Value::list({Value::table({{"type", 99}, {"id", 243010001}, {"count", 2}})})}}));
	gUIMgr->closeByName("BagMainView");
	EXPECT_TRUE(waitFor("ResourceExpired")) << "it is told here, not only in the city";
}

TEST_F(BagTest, ThingsOfAFeastAreFreshWhenTheyComeAgain)
{
	constexpr int64_t lantern = 243010001;
	logIn();
	server::Player &lord = *server().player("player");
	lord.pay({{99, lantern, owned(lantern)}}); // all of them, before their end
	wait(0.5);
	// Five days of 86400 seconds, to get beyond the end of the lanterns that were given up. If
	// that old end were kept, the new ones would have expired on arrival.
	server().pass(5 * 86400);
	wait(1);
	lord.give({{99, lantern, 2}});
	wait(0.5);
	EXPECT_GT(server::expiryOf(lord, lantern), lord.now());
}
