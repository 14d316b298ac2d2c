/*
 * Checks the moving ornaments of entry buttons and the banner of the bless event. Nodes are mostly
 * dressed directly on a plain node under the screen root, without a login, and then examined by
 * child names, places and the time that has passed. Only the banner needs a player, because his
 * level decides whether a tap lets him in.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/effects/EntryEffect.h"
#include "app/game/commonView/effects/LuckyBanner.h"
#include "app/game/commonView/effects/entryButtons.h"
#include "engine/draw/Sprite.h"
#include "server/Commands.h"
#include "support/Complaints.h"
#include "support/Game.h"

#include <cmath>

using namespace engine;
using game::EntryEffect;

namespace {

struct DressingsTest : test::Game {
	// The root can be used only once the start screen is there, so the wait comes first.
	DressingsTest() { waitFor("btnStart"), game::gUIMgr->getRoot()->addChild(place); }
	// This destructor runs before the fixture's base is torn down, so the node leaves the tree and
	// is let go while the game still stands.
	~DressingsTest() override { place->removeFromParent(), place = {}; }
	Ref<Node> place = make<Node>();
};

} // namespace

TEST_F(DressingsTest, EachPlaysAndTriggersWhatItNames)
{
	// Goes through the table itself, so a new row is tested without a change here. Each one gets a
	// fresh node, so ornaments can't disturb each other.
	for (auto [name, row] : game::gConfig->getClientTable("entry_effect").entries())
		EXPECT_TRUE(EntryEffect::dress(make<Node>(), name.toText())) << name.toText();
	EXPECT_FALSE(EntryEffect::dress(nullptr, "lordEquip"));

	Ref<Node> smith = EntryEffect::dress(place, "lordEquip"), mill = EntryEffect::dress(place, "pushLuckyActivity");
	// Dressing the same node a second time must not add a second box.
	for (int i = 0; i < 2; i++)
		EntryEffect::dress(place, "continueRechargeActivity");
	auto boxes = place->getChildren();
	EXPECT_EQ(std::count_if(boxes.begin(), boxes.end(), [](auto &one) { return one->getName() == "activity_box"; }), 1);
	wait(0.9);
	EXPECT_FALSE(smith->find("et_equip_node"));
	// At 60 frames a second 56 frames are 0.93 seconds, between the check at 0.9 and this one at
	// 1.0.
	wait(0.1); // the hammer strikes after 56 frames
	Ref<Node> sparks = smith->find("et_equip_node");
	ASSERT_TRUE(sparks);
	// One second has passed already, so this waits until frame 281, and the sparks must still be
	// the same node rather than a new one for each stroke.
	wait(281.0 / 60 - 1);
	EXPECT_EQ(smith->find("et_equip_node"), sparks); // always the same
	// std::remainder gives the nearest distance from a whole turn, with its sign: 1441 degrees
	// give 1 and 1439 give -1, so both pass.
	for (const Ref<Node> &part : mill->getChildren())
		EXPECT_NEAR(std::remainder(part->getRotation(), 360), 0, 3); // four whole turns
}

TEST_F(DressingsTest, AButtonLooksAsTheKindOfItsOffer)
{
	using game::gActivityType;
	using namespace game::effectEventGift;
	struct {
		int kind;
		const char *node;
		Point at;
	} cases[] = {{gActivityType::PET_COMMON, "Node_3d", {0, 80}},
				 {gActivityType::BIRTHDAY_GIFT, "gift", {-55, 30}},
				 {gActivityType::RAMADAN_ACTIVITY, "gift", {-15, 70}},
				 {10000, "gift", {0, 70}}, // an unknown kind looks like a feast
				 {10001, "Sprite_static", {0, 0}}};
	for (auto &one : cases) {
		Ref<Node> made = getGiftNode(one.kind);
		ASSERT_TRUE(made) << one.kind;
		EXPECT_EQ(made->getPosition(), one.at) << one.kind;
		EXPECT_TRUE(made->find(one.node)) << one.kind;
	}
	// Finding the node isn't enough for a pet: something has to stand in it.
	EXPECT_FALSE(getGiftNode(gActivityType::PET_COMMON)->find("Node_3d")->getChildren().empty());
	addActiveBtnTB(place, gActivityType::LUCK_GIFT); // its row has no picture
	auto picture = dynamic_cast<Sprite *>(place->getChildren().front().get());
	ASSERT_TRUE(picture);
	EXPECT_EQ(picture->getPosition(), (Point{0, -15}));
	// There is no result to check; the call only has to return when it gets no node.
	showEffectByEType(nullptr, gActivityType::LUCK_GIFT);
}

TEST_F(DressingsTest, TheBlessLetsInFromTheSixthLevelOn)
{
	using game::LuckyBanner;
	logIn();
	// The two times differ, so the label tells which one was chosen: 120 is shown as 2m 0s, while
	// 60 would be one minute.
	Ref<Node> banner = LuckyBanner::luckyBlessShow(LuckyBanner::NONE, [] { return LuckyBanner::RealTime{60, 120}; });
	banner->setPosition(320, 500);
	director().scene().addChild(banner, 10000, "bless");
	auto tapAtLevel = [&](int level) {
		server::obey(server(), "push playerLevelSync {exp=0,level=" + std::to_string(level) + "}");
		wait(1);
		actor().tap({320, 500});
		wait(0.3);
		return bool(game::gUIMgr->getByName("eventLuckyBlessView"));
	};
	// Has to be announced before the tap that brings the complaint.
	test::expectComplaint("no screen is named eventLuckyBlessView");
	EXPECT_TRUE(tapAtLevel(6));
	// Closed first, or the try at level 5 would find the view left over from level 6.
	game::gUIMgr->closeByName("eventLuckyBlessView");
	EXPECT_FALSE(tapAtLevel(5));
	EXPECT_EQ(text("PromptStationTip"), "Opens at kingdom level 6");
	EXPECT_EQ(text("bless/labTime"), "2m 0s"); // the event's time, while no buff runs
}
