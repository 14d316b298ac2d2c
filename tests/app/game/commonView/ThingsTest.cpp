/*
 * Checks what the game says about items, skins, heroes and resources: the boxes for spending,
 * replacing and previewing them, the tips about progress, and the ways that lead to more of them.
 * Most tests log in, change what the player owns on the server, open a box through the UI manager
 * and read its texts. Server and client run side by side here, so a test can compare what is shown
 * with what the player really has. Waits stand wherever an answer or an animation has to come
 * first.
 */
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/items/CommonItemListView.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/items/thingsPanel.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ShopCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/play/BattleActor.h"
#include "app/play/Samples.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;
using engine::Value;

namespace {

// What things say of themselves, and what is said of them.
struct ThingsTest : test::Game {
	std::shared_ptr<server::Player> lord() { return server().player("player"); }
	// Puts the gift into the answer to a request, then sends that request, so that the goods reach
	// the client along with an ordinary answer. The handler copies its values and doesn't lean on
	// this call's arguments. The wait lets the client take them in before the test goes on.
	void give(int type, int64_t id, int64_t count)
	{
		server().answerWith("academyBuyPos", [=](server::Player &player, const Value &) {
			player.give({{type, id, count}});
			return server::Answer(Value::table({{"posNum", 2}}));
		});
		gGameServer->request("academyBuyPos", Value::table());
		wait(0.5);
	}
	engine::Scope opener;
};

constexpr int64_t summons = 226010010, cloak = 870100001, wardrobe = 221060001, head = 870400001, tome = 226080001,
				  ticket = 227010001, ingots = 225020001, roses = 226060001, phoenix = 222010031,
				  shard = 223010004; // Saffi's

} // namespace

TEST_F(ThingsTest, WhoRunsShortIsShownWhereThereIsMore)
{
	logIn();
	auto &tips = ctrl<InsufficientTipsCtrl>();
	EXPECT_TRUE(tips.checkCount(tips.getTipsID(ResourceIDEnum::GOLD), 1));
	int64_t gold = lord()->count({ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD});
	// The cost is set far above what the player owns, so that the box has something to offer.
	tips.showInsufficientTips({.nTipsID = tips.getTipsID(ResourceIDEnum::GOLD), .minCost = 99999999});
	wait(0.5);
	EXPECT_EQ(text("TipsMainViews/txtName"), "Gold");
	tap("TipsMainViews/btnUse"); // a purse
	wait(0.5);
	tap("BagPopUpView/btnUse");
	wait(1.5);
	EXPECT_TRUE(isShown("GetItemViewNew"));
	// The box about the shortage goes by itself once the purse has been opened.
	EXPECT_FALSE(isShown("TipsMainViews"));
	EXPECT_GT(lord()->count({ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD}), gold);
}

TEST_F(ThingsTest, SoManyOfAnItemAreSpent)
{
	logIn();
	give(ResourceTypeEnum::ITEM, summons, 20);
	int64_t used = 0;
	// Begins with 2 chosen. One more by the button makes 3, and the gift in between must not
	// change that. The second tap on the use button must not count either, or the sum would be 6.
	// The handle turns false when the box is gone.
	auto box = showItemUse(opener, {.itemCfgID = summons,
									.btnUseCallback = [&](int64_t count) { used += count; },
									.initSelectMaxNum = 9,
									.initSelectNum = 2});
	wait(0.5);
	give(ResourceTypeEnum::ITEM, summons, 1); // the choice stays
	tap("CommonItemUseView/btnAdd");
	tap("CommonItemUseView/btnUse");
	tap("CommonItemUseView/btnUse");
	wait(0.5);
	EXPECT_EQ(used, 3);
	EXPECT_FALSE(box);

	used = 0;
	// Without a first number the box chooses all there are, and follows the stock until the player
	// changes the choice.
	box = showItemUse(opener, {.itemCfgID = summons, .btnUseCallback = [&](int64_t count) { used += count; }});
	wait(0.5);
	give(ResourceTypeEnum::ITEM, summons, 1); // who has changed nothing gets all
	// Read after the first gift and before the one of five. The choice is lowered to all - 1 in
	// between and must stay there, through the later gift and also through the new login, during
	// which the stock is briefly empty.
	int64_t all = server().player("player")->count({.type = ResourceTypeEnum::ITEM, .id = summons});
	tap("CommonItemUseView/btnReduce");
	give(ResourceTypeEnum::ITEM, summons, 5);
	client->sleep(301);
	server().dropAfter(0);
	wait(12); // in the middle of the login he has none
	tap("CommonItemUseView/btnUse");
	EXPECT_EQ(used, all - 1);

	used = 0;
	box = showItemUse(opener, {.itemCfgID = summons, .btnUseCallback = [&](int64_t count) { used += count; }});
	wait(0.5);
	tap("CommonItemUseView/editBox");
	engine::director().touches().key({.text = "3"});
	// The new stock must not write over the number that is being typed.
	give(ResourceTypeEnum::ITEM, summons, 1); // while he writes
	tap("CommonItemUseView/btnUse");
	EXPECT_EQ(used, 3);
}

TEST_F(ThingsTest, WhoOwnsASkinLearnsWhatComesInstead)
{
	logIn();
	give(ResourceTypeEnum::SKIN, cloak, 1);
	EXPECT_TRUE(ctrl<SkinCtrl>().haveSkin(cloak));
	gUIMgr->showBox<CommonRewardPreview>({.rewards = {{{ResourceTypeEnum::SKIN, cloak, 1}}}});
	wait(0.5);
	EXPECT_FALSE(isShown("CommonRewardPreview/btnReplace")); // it says what the reward is
	gUIMgr->closeByName("CommonRewardPreview", true);

	int64_t crystals = lord()->count({ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL});
	// The second gift of the same skin is turned into other goods: the crystals rise by 100, and
	// the tip names both parts of the replacement.
	give(ResourceTypeEnum::SKIN, cloak, 1);
	EXPECT_EQ(lord()->count({ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL}), crystals + 100);
	EXPECT_NE(text("PromptStationTip").find("is yours already. Instead: 100 Crystals, 20,000 Gold"), std::string::npos)
		<< text("PromptStationTip");
}

TEST_F(ThingsTest, AStageThatBringsAHeroWhoIsThereSaysWhatComesInstead)
{
	logIn();
	// Nothing is given first: the hero whom this stage brings is one that a new player has
	// already.
	gUIMgr->showBox("SectionInfoView", Value::table({{"sectionID", 902010004}}));
	wait(0.5);
	tap("SectionInfoView/btnReplace");
	wait(0.5);
	EXPECT_TRUE(isShown("ResourceReplace"));
	EXPECT_EQ(text("ResourceReplace/labNum"), "3,000");
}

TEST_F(ThingsTest, AWardrobeIsOpenedTwice)
{
	logIn();
	// The first round brings the dress, the second one finds it owned. What differs between them
	// hangs on the value of time, so the rounds can't be swapped or run alone.
	for (int time = 0; time < 2; time++) {
		gUIMgr->showBox("BagPopUpView", Value::table({{"itemCfgID", wardrobe}}));
		wait(0.5);
		tap("BagPopUpView/btnUse");
		wait(0.5);
		EXPECT_EQ(isShown("ItemChooseView/btnReplace"), time == 1) << "who owns the dress is told what it would bring";
		EXPECT_EQ(text("ItemChooseView/txtName").find("\nYours already") != std::string::npos, time == 1);
		if (time == 1) {
			tap("ItemChooseView/btnReplace");
			wait(0.5);
			EXPECT_TRUE(isShown("ResourceReplace"));
			tapBeside();
		}
		tap("ItemChooseView/btnCheck");
		tap("ItemChooseView/btnUse");
		wait(2);
		// A new dress shows no number; the second time its replacement does.
		EXPECT_EQ(text("GetItemViewNew/labNum"), time ? "20,000" : "");
		// Taps until the box has gone, since one tap need not be enough.
		ASSERT_TRUE(test::until([&] { return !isShown("GetItemViewNew"); }, [&] { tapBeside(); }));
		// Only a dress that is new gets a screen of its own, and it has to be closed before the
		// wardrobe is opened again.
		if (time == 0) {
			ASSERT_TRUE(waitFor("PlayerDressGet"));
			wait(1);
			tapBeside();
			wait(0.5);
		}
	}
	EXPECT_TRUE(ctrl<SkinCtrl>().haveSkin(cloak));
}

TEST_F(ThingsTest, WhatHasExpiredIsAnnouncedOnce)
{
	logIn();
	give(ResourceTypeEnum::SKIN, head, 1);
	wait(0.5);
	// Lists count from 1, so this is the first skin in the list, the one just given. Its time is
	// set into the far past on the server alone; the client finds out at the next login.
	lord()->state("skinSync")["skins"].at(1).set("timestamp", 1);
	end();
	start();
	logIn();
	EXPECT_FALSE(ctrl<SkinCtrl>().haveSkin(head));
	ASSERT_TRUE(waitFor("ResourceExpired"));
	wait(0.3);
	tapBeside();
	end();
	start();
	logIn();
	// Long enough for an announcement to appear if there were one; the first login has already
	// used it up.
	wait(3);
	EXPECT_FALSE(isShown("ResourceExpired"));
}

TEST_F(ThingsTest, ProgressIsToldAndResourcesFlyHome)
{
	logIn();
	// Three tips are asked for at once. The finished task is shown first though it came second,
	// then the one at 3 of 10, and the daily one that is only on its way is left out.
	ZadaDShowTaskTip(TargetTipDef::TaskType::Achievement, 1, {.curProgress = 3, .addProgress = 1, .allProgress = 10});
	ZadaDShowTaskTip(TargetTipDef::TaskType::Achievement, 2, {.isComplete = true, .curProgress = 10});
	ZadaDShowTaskTip(TargetTipDef::TaskType::DailyTask, 3,
					 {.curProgress = 3, .addProgress = 1, .allProgress = 10}); // says nothing on the way
	wait(1.7);
	EXPECT_EQ(text("PromptTaskTip/labDesc"), "10 done: a reward is waiting.") << "what is new comes first";
	wait(2.2);
	EXPECT_EQ(text("PromptTaskTip/labNum"), "3/10");
	wait(3);
	EXPECT_FALSE(isShown("PromptTaskTip"));

	auto does = [](int task, int done, int gain) { // one deed of many
		ZadaDShowTaskTip(TargetTipDef::TaskType::Achievement, task,
						 {.curProgress = done, .addProgress = gain, .allProgress = 50});
	};
	// Twenty-five steps of one each for the same task, from 11 to 35, are gathered into a single
	// tip of +25. Three more while it is shown make +28, with the latest progress of 38. The other
	// task keeps its own tip of +9, which waits its turn.
	for (int done = 11; done <= 35; done++)
		does(1, done, 1);
	does(2, 9, 9);
	wait(1.2);
	EXPECT_EQ(text("PromptTaskTip/labExp"), "+25");
	does(1, 38, 3); // he goes on while it is shown
	wait(1);
	EXPECT_EQ(text("PromptTaskTip/labExp"), "+28");
	EXPECT_EQ(text("PromptTaskTip/labNum"), "38/50");
	wait(2.5);
	EXPECT_EQ(text("PromptTaskTip/labExp"), "+9");
	wait(3);
	EXPECT_FALSE(isShown("PromptTaskTip"));

	ZadaDShowKingdomPowerValTip(120);
	wait(0.5);
	EXPECT_EQ(text("NationalPowerUp/labGain"), "+120");

	int arrived = 0;
	GlobalAniMgr::playCollectResAni(opener, engine::director().scene(), {300, 500}, {100, 900}, ResourceIDEnum::GOLD,
									[&] { arrived++; });
	wait(1);
	EXPECT_EQ(arrived, 0);
	wait(1.5);
	// The callback comes once for the whole flight, later than one second and within two and a
	// half.
	EXPECT_EQ(arrived, 1);
}

// Wherever a reward stands, a tap on it says what it is.
TEST_F(ThingsTest, ATapLeadsToWhatAThingIs)
{
	logIn();
	// Each case pairs a reward, as type, id and count, with the screen that a tap on it must open.
	// The loop further down picks two of them by their index, so new cases belong at the end.
	struct {
		Value thing;
		const char *screen;
	} cases[] = {{Value::list({ResourceTypeEnum::ITEM, summons, 1}), "ItemNewQuickLookTipView"},
				 {Value::list({ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 1}), "ResourceTips"},
				 {Value::list({ResourceTypeEnum::HERO, 200100014, 1}), "HeroHandbookDetail"},
				 {Value::list({ResourceTypeEnum::PARTNER, 860100001, 1}), "PartnerHandbookDetail"},
				 {Value::list({ResourceTypeEnum::ROYALGUARD, 4101, 1}), "GuardAttributeDetail"},
				 {Value::list({ResourceTypeEnum::SKIN, cloak, 1}), "ThingDetailView"},
				 {Value::list({ResourceTypeEnum::PRISONER, 1, 1}), "ResourceTips"}};
	for (auto &c : cases) {
		SCOPED_TRACE(c.screen);
		gUIMgr->showBox<CommonRewardPreview>({.rewards = {ItemInfo::from(c.thing)}});
		wait(0.5);
		tap("CommonRewardPreview/btnTouch");
		wait(0.5);
		EXPECT_TRUE(isShown(c.screen));
		if (c.thing.at(1) == ResourceTypeEnum::ROYALGUARD) {
			// Item 1 of the list is the type. A guard who is only previewed is described at the
			// highest level, so its number must appear in the text.
			EXPECT_NE(text("GuardAttributeDetail").find(std::to_string(GuardRead::getGuardMaxLevel(4101))), std::string::npos)
				<< "as strong as it can become";
		}
		gUIMgr->closeByName(c.screen, true);
		gUIMgr->closeByName("CommonRewardPreview", true);
	}
	for (auto &c : {cases[1], cases[5]}) { // a bubble lies over all boxes, but not over what it is asked about
		gUIMgr->showTip<CommonItemListView>({.rewards = {ItemInfo::from(c.thing)}});
		wait(0.3);
		tap("CommonItemListView/btnTouch");
		wait(0.5);
		ASSERT_TRUE(isShown(c.screen));
		auto list = gUIMgr->getByName("CommonItemListView");
		// Either the bubble has closed by itself, or it lies below the screen that tells about the
		// thing.
		EXPECT_TRUE(!list || list->node.getLocalZOrder() < gUIMgr->getByName(c.screen)->node.getLocalZOrder()) << c.screen;
		gUIMgr->closeByName(c.screen, true);
		gUIMgr->closeByName("CommonItemListView", true);
	}
}

// ...also where a tap anywhere else goes on.
TEST_F(ThingsTest, ToLookAtARewardIsNotToLeaveIt)
{
	logIn();
	// These are compared letter for letter with the names of the samples, so they have to be
	// spelled just as there.
	for (const char *name : {"LevelStageView", "CoronateResultVIew", "StoryBeginView at its end", "VisitOnceRewardView"}) {
		SCOPED_TRACE(name);
		Sample sample;
		for (const Sample &one : Sample::all())
			if (one.name == name)
				sample = one;
		auto screen = sample.open();
		wait(5);
		tap(sample.screen + "/CommonItemBase");
		wait(0.5);
		EXPECT_TRUE(isShown("ResourceTips") || isShown("ItemNewQuickLookTipView"));
		// The tap on the reward may open a tip, but must not count as the tap that closes the
		// screen.
		EXPECT_TRUE(screen && screen->node.isShown());
		gUIMgr->closeByName("ResourceTips", true);
		gUIMgr->closeByName(sample.screen, true);
	}
}

TEST_F(ThingsTest, WaysToMoreAreGoneAndComeBackFrom)
{
	logIn();
	// Opens the box of an item and takes the way it offers. Where that leads depends on the item
	// and on what the player has, which is what the following steps vary.
	auto go = [this](int64_t item) {
		gUIMgr->showBox("ItemDetailView", Value::table({{"itemCfgID", item}}));
		wait(0.5);
		tap("ItemDetailView/btnJumpTo");
		wait(1);
	};
	go(roses);
	ASSERT_TRUE(isShown("VisitMainView"));
	EXPECT_FALSE(isShown("ItemDetailView"));
	gUIMgr->closeByName("VisitMainView");
	wait(0.5);
	ASSERT_TRUE(isShown("ItemDetailView")) << "as it was left";
	tapBeside();

	// This time the target is open already, below another page. The way leads back down to it, and
	// the item's box doesn't stay.
	gUIMgr->show("VisitMainView");
	wait(0.5);
	gUIMgr->show("RankMainView");
	wait(1);
	go(roses);
	EXPECT_TRUE(isShown("VisitMainView"));
	EXPECT_FALSE(isShown("ItemDetailView")) << "the page was below it";

	gUIMgr->show("BagView");
	wait(1);
	go(ingots);
	EXPECT_TRUE(isShown("BagView/nodeSynthesis")) << "another of its tabs";

	go(shard);
	EXPECT_NE(std::string("Saffi, Briar, Morwen").find(text("RecruitMainView/labName")), std::string::npos) << "her table's";
	// She joins while the recruiting page is still open. When the item's box comes back it has to
	// look again at who is owned, and offers no way any more.
	server().player("player")->give({{ResourceTypeEnum::HERO, 200100004, 1}});
	wait(1);
	gUIMgr->closeByName("RecruitMainView", true);
	wait(0.5);
	EXPECT_TRUE(isShown("ItemDetailView"));
	EXPECT_FALSE(isShown("ItemDetailView/btnJumpTo")) << "nobody needs more of hers";
	gUIMgr->closeByName("ItemDetailView", true);

	go(phoenix);
	ASSERT_TRUE(isShown("TrainingResearchView")) << "the workshop's page leads on to its recipe";
	EXPECT_EQ(text("TrainingResearchView/txtTitle"), "PHOENIX ELIXIR");
	gUIMgr->closeByName("TrainingResearchView", true);

	constexpr int freeTicket = 101;
	const ShopCtrl::Shelf shelf = ctrl<ShopCtrl>().getShelf(1);
	// Buys the free ticket first, because the shop would otherwise be offered as a way and the
	// jump would not lead to the campaign.
	ctrl<ShopCtrl>().reqBuy(shelf, *std::ranges::find(shelf.goods, freeTicket, &ShopCtrl::Goods::goodsID));
	wait(0.5); // the shop has no more of them today, so it isn't named

	go(ticket); // the campaign is another scene
	EXPECT_TRUE(isShown("ChapterMapView"));
	EXPECT_FALSE(isShown("ItemDetailView"));

	ASSERT_TRUE(BattleActor(actor()).begin(902010001, Value::list()));
	gUIMgr->showBox("ItemDetailView", Value::table({{"itemCfgID", tome}}));
	wait(0.5);
	EXPECT_FALSE(isShown("ItemDetailView/btnJumpTo")) << "nobody walks away from a battle";
	gUIMgr->closeByName("ItemDetailView", true);
	// During a battle the shortage box may still offer goods to use, but no way to another screen.
	ctrl<InsufficientTipsCtrl>().showInsufficientTips({.nTipsID = ResourceIDEnum::CRYSTAL});
	wait(0.5);
	EXPECT_TRUE(isShown("TipsMainViews/btnUse"));
	EXPECT_FALSE(isShown("TipsMainViews/btnJumpTo"));
}
