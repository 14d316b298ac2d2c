/*
 * Checks how won things are celebrated and how a single cell draws them. The celebration tests
 * hand rewards to commonShowReward and collect the names of finished requests in called, so one
 * string shows both their order and that none was told twice. Requests queue up: a popup has to be
 * closed before the next one appears and its own callback runs. Waits let a popup become ready for
 * taps, so their lengths matter.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using engine::Value;
using namespace game;

namespace {

struct RewardTest : test::Game {
	static Value thing(int type, int64_t id, int64_t count = 1) { return Value::list({type, id, count}); }
	static Value gold(int64_t count) { return thing(ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, count); }
	static Value hero(int64_t id) { return thing(ResourceTypeEnum::HERO, id); }
	// The callback is bound to the scope in screen, and the name is added only when the
	// celebration has ended.
	void show(const Value &rewards, const std::string &name)
	{
		gameUtil::commonShowReward(*screen, {.rewards = rewards}, [this, name] { called += name; });
		wait(0.1);
	}
	std::string called;
	// Held by pointer so that a test can end the scope early and put a new one in its place.
	std::unique_ptr<engine::Scope> screen = std::make_unique<engine::Scope>(); // who asks
};

} // namespace

TEST_F(RewardTest, WhatWasWonIsCelebratedOnceAndThenTheGameGoesOn)
{
	logIn();
	show(Value::list({thing(ResourceTypeEnum::ITEM, 226080001, 3), gold(100), gold(50)}), "a");
	tapBeside(); // too hasty
	ASSERT_TRUE(isShown("GetItemViewNew"));
	wait(1.5);
	EXPECT_EQ(text("GetItemViewNew/labNum"), "150"); // both in one cell

	tap("GetItemViewNew/btnTouch");
	wait(0.3);
	EXPECT_TRUE(isShown("ResourceTips"));
	// Unlike a tap beside, the key stops at the topmost box.
	engine::director().touches().key({.code = engine::KeyEvent::escape, .pressed = true}); // closes the tip alone
	wait(0.3);
	EXPECT_FALSE(isShown("ResourceTips"));
	EXPECT_TRUE(isShown("GetItemViewNew"));
	tap("GetItemViewNew/btnTouch");
	wait(0.3);
	EXPECT_EQ(called, "");
	tapBeside(); // closes the tip, and what is behind it as well
	wait(0.5);
	EXPECT_FALSE(isShown("GetItemViewNew"));
	EXPECT_EQ(called, "a");

	// heroes have their own popup, and a second celebration waits for the end of the first
	show(Value::list({hero(200100014), hero(200100033)}), "b");
	EXPECT_TRUE(isShown("GetHeroView"));
	// A hero together with gold goes to the common popup, not to that of the heroes.
	show(Value::list({hero(200100014), gold(5)}), "c");
	wait(1.5);
	EXPECT_TRUE(isShown("GetHeroView"));
	EXPECT_FALSE(isShown("GetItemViewNew"));
	tapBeside();
	wait(1.5);
	EXPECT_FALSE(isShown("GetHeroView"));
	EXPECT_TRUE(isShown("GetItemViewNew"));
	// The first callback runs when its own popup closes, though the next one is already showing.
	EXPECT_EQ(called, "ab");
	tapBeside();
	wait(0.5);
	EXPECT_EQ(called, "abc");

	// who has gone meanwhile isn't called
	show(Value::list({gold(5)}), "d");
	// The old scope ends here with the callback bound to it. The popup still appears and can be
	// closed.
	screen = std::make_unique<engine::Scope>();
	wait(1.5);
	tapBeside();
	wait(0.5);
	EXPECT_FALSE(isShown("GetItemViewNew"));
	EXPECT_EQ(called, "abc");

	// of many heroes the rest can be skipped
	Value many = Value::list();
	for (int i = 0; i < 12; i++)
		many.push(hero(200100014));
	// Nobody is waiting for this one: it has neither a scope nor a callback.
	gameUtil::commonShowReward({.rewards = many, .integration = false});
	wait(0.8);
	tapBeside();
	tap("btnSkip");
	tapBeside();
	wait(0.5);
	EXPECT_FALSE(isShown("GetHeroView"));
}

// A page that waits for the end of a celebration would be shut in else.
TEST_F(RewardTest, ItsEndIsToldAlsoWhereNobodySeesIt)
{
	logIn();
	show(Value::list({gold(5)}), "a");
	wait(1);
	gUIMgr->show("BagView"); // covers it
	wait(1);
	show(Value::list({gold(5)}), "b");
	wait(1.5);
	// The covered popup counts as ended once the second request comes, so the first callback isn't
	// lost under the bag.
	EXPECT_EQ(called, "a");
	EXPECT_TRUE(isShown("GetItemViewNew"));
	tapBeside();
	EXPECT_EQ(called, "ab");

	gUIMgr->show("ChatView");
	wait(1);
	show(Value::list({gold(5)}), "c");
	// Over the chat nothing is shown, and the callback comes without any tap.
	EXPECT_FALSE(isShown("GetItemViewNew"));
	EXPECT_EQ(called, "abc");
	gUIMgr->show("CollectView"); // the chat stays open below
	wait(1);
	show(Value::list({gold(5)}), "d");
	// The page on top decides, not the chat that is still open below it.
	EXPECT_TRUE(isShown("GetItemViewNew"));
}

TEST_F(RewardTest, WhatIsNewToWearIsPresentedOneAfterTheOther)
{
	logIn();
	auto skin = [](int64_t id) { return thing(ResourceTypeEnum::SKIN, id); };
	constexpr int64_t suit = 870100001, head = 870400002, scene = 870200001;
	// Three skins and some gold share one request. The suit and the scene get a popup of their own
	// after the common one, and the callback waits for the last of them.
	show(Value::list({skin(suit), skin(head), gold(5), skin(scene)}), "a");
	wait(1.5);
	tapBeside();
	ASSERT_TRUE(waitFor("PlayerDressGet"));
	EXPECT_EQ(text("PlayerDressGet/labText"), "Hunting Coat");
	EXPECT_FALSE(isShown("PlayerSceneGet"));
	wait(1);
	tapBeside();
	ASSERT_TRUE(waitFor("PlayerSceneGet")) << "a head is no look of its own";
	EXPECT_TRUE(isShown("PlayerSceneGet/imgThing"));
	EXPECT_EQ(called, "");
	wait(1);
	tapBeside();
	wait(0.5);
	EXPECT_EQ(called, "a");
}

TEST_F(RewardTest, EveryKindOfThingHasItsLook)
{
	logIn();
	// Counts are written by kind: gold is shortened from some size on, 250000 to 250K, while the
	// same number of items is written out. A pair of counts becomes a range, and a single prisoner
	// shows no number.
	struct {
		Value thing;
		const char *prefab, *count;
	} cases[] = {{gold(99999), "nodeResBase", "99,999"},
				 {gold(250000), "nodeResBase", "250K"},
				 {thing(ResourceTypeEnum::CRIMINAL, 7, 5), "nodeResBase", "x5"},
				 {thing(ResourceTypeEnum::ITEM, 226080001, 250000), "nodeItemBase", "250,000"},
				 {Value::list({99, 226080001, Value::list({1, 3})}), "nodeItemBase", "1~3"},
				 {thing(ResourceTypeEnum::ITEM, 1, 1), "", ""}, // nobody knows it
				 {hero(200100014), "nodeHeroBase", ""},
				 {thing(ResourceTypeEnum::PARTNER, 860100001), "nodePartnerBase", ""},
				 {thing(ResourceTypeEnum::PRISONER, 1, 2), "nodePrisonerBase", "x2"},
				 {thing(ResourceTypeEnum::DEATH_ROW, 1, 1), "nodePrisonerBase", ""},
				 {thing(ResourceTypeEnum::ROYALGUARD, 4101, 2), "nodeGuardBase", "2"},
				 {thing(ResourceTypeEnum::SKIN, 870100001), "nodeDressBase", ""},
				 {thing(ResourceTypeEnum::SKIN, 870300001), "nodeHeadFrameBase", ""},
				 {thing(ResourceTypeEnum::SKIN, 870400001), "nodeHeadBase", ""}};
	// Each refresh must clear away what the one before has drawn; the unknown item, coming after a
	// filled cell, would show it otherwise.
	auto cell = CommonItemBase::create(); // one cell for all, as lists use them
	for (auto &c : cases) {
		SCOPED_TRACE(c.thing.dump());
		cell->refreshData({.tItemInfo = ItemInfo::from(c.thing)});
		auto &shown = cell->child("nodeItemParent")->getChildren();
		// An empty prefab name in the table means that nothing may be drawn.
		ASSERT_EQ(shown.empty(), !*c.prefab);
		if (shown.empty())
			continue;
		EXPECT_EQ(shown.front()->getName(), c.prefab);
		auto number = shown.front()->find<engine::Label>("labNum");
		// A look without a number label is treated like one with an empty text.
		EXPECT_EQ(number ? number->getString() : "", c.count);
	}
}
