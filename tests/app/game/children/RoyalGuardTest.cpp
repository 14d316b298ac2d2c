/*
 * Follows children from the nursery to the troops they captain, and those troops through merging,
 * training and battle. Most cases tap through the windows and compare the labels with the state
 * the server keeps, often reading a preview first and checking that the result equals it. Refused
 * requests and answers lost with the link are mixed in, after which the windows must show what the
 * server knows. Rule tables and player state are changed before the steps that depend on them, as
 * the client reads them at login or when a window opens.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/children/GearItem.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/play/BattleActor.h"
#include "engine/widget/EditBox.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

// Children and the guard, as a player meets them: Alma has just been born, Hugo has grown up.
struct RoyalGuardTest : test::Game {
	server::Player &player() { return *server().player("player"); }
	// Lists of Value count from 1, so this is the first child.
	Value alma() { return player().state("childSync")["childs"].at(1); }
	Value troops() { return player().state("guardSync")["troops"]; }
	// Looks a troop up by its uniqueID, since positions shift when one is annexed. An id that is
	// gone gives an empty Value.
	Value troop(int64_t id)
	{
		for (const Value &one : troops().items())
			if (one["uniqueID"] == id)
				return one;
		return {};
	}
	void enter(const char *house)
	{
		logIn();
		tap(house);
		wait(1);
	}
	void shortenChildhood()
	{
		// The server and the client each have a table of their own, and both must hold the same
		// rules or they would disagree on when a level is full. A lesson gives 10, so two of them
		// fill a level; without miracles nothing else interferes.
		for (Value rules : {server().world().table("child")[1], gConfig->getServerTable("child")[1]}) { // shared
			rules.set("phaseLevels", Value::list({2, 3, 4, 5}));
			rules.set("expNeed", Value::list({20, 20, 20, 20}));
			rules.set("miracles", Value::list());
		}
	}
	// The point is returned in world coordinates, so that the finger stays where it is even when a
	// window opens over the button.
	engine::Point placeOfTeach(double height = 0.5) // as a share of the button's
	{
		engine::Ref<engine::Node> teach = actor().find("btnCulture");
		return teach->toWorld({teach->getContentSize().width / 2, teach->getContentSize().height * height});
	}
	void tapOn(engine::Point finger, int times, double apart) // from lifting to landing
	{
		// The wait is part of the loop's step, so it also follows the last tap.
		for (int i = 0; i < times; i++, wait(apart))
			actor().tap(finger);
	}
	// The request is carried out, but its answer would come after 60 seconds and the link is cut
	// after half a second. The client can learn the outcome only from the new login, for which the
	// last wait leaves time.
	void loseAnswer(const char *request, const char *button) // heard, but never answered
	{
		server().add({.request = request, .late = 60});
		tap(button);
		wait(0.5);
		server().dropAfter(0);
		wait(10);
	}
	// Trains a troop to its highest level. Each level is as it was shown before.
	void trainToTheTop(int64_t id)
	{
		Value kind = gConfig->getServerTable("guard_base")[troop(id)["troopsID"]];
		auto needOf = [&](int level) {
			// The row is found by growth * 100 + level: growth 3 at level 7 is row 307.
			return gConfig->getServerTable("guard_level")[kind["growth"].toInt() * 100 + level]["expNeed"];
		};
		int level = troop(id)["level"].toInt(), before = level;
		// A level that needs no experience is the highest one and ends the loop. The label already
		// names the next level, so its own need decides whether "(max)" is expected.
		for (; needOf(level) != 0; level++) {
			std::string number = std::to_string(level + 1), need = needOf(level + 1).toText(),
						full = groupThousands(needOf(level).toText());
			EXPECT_EQ(text("GuardResourceView/labGuardLevel"), "Level " + number + (need == "0" ? " (max)" : ""));
			EXPECT_EQ(text("GuardResourceView/numExp"), full + "/" + full) << "just full";
			// The second level of the run loses its answer, and the window that celebrates it must
			// still appear after the reconnection.
			if (level == before + 1)
				loseAnswer("guardTrain", "btnGuardTrain"); // it is told once the link is back
			else
				tap("btnGuardTrain");
			ASSERT_TRUE(waitFor("GuardGrowUp"));
			wait(0.5);
			tapBeside();
			ASSERT_EQ(troop(id)["level"], level + 1);
			// The offered amount just fills the level, so nothing is carried over.
			ASSERT_EQ(troop(id)["levelExp"], 0);
		}
		tap("btnGuardTrain");
		EXPECT_FALSE(isShown("GuardGrowUp"));
	}
};

} // namespace

// The finger is high on the button, near to the one that gives it; and no window is lower than this one.
TEST_F(RoyalGuardTest, WhoTeachesOnGivesNoPresentUnchosen)
{
	shortenChildhood();
	enter("btnPrince");
	engine::Point finger = placeOfTeach(0.9);
	// From hurried to slow tapping: none of these rhythms may confirm a gift by accident, so the
	// phase stays 1 until the button is tapped on purpose.
	for (double apart : {0.1, 0.4, 0.85}) {
		tapOn(finger, 12, apart);
		EXPECT_EQ(alma()["phase"], 1) << apart;
	}
	tap("ChildChooseGiftView/btnGo");
	wait(0.5);
	EXPECT_EQ(alma()["phase"], 2);
}

TEST_F(RoyalGuardTest, WhoTeachesOnLosesNoTapAndSpendsNoTonic)
{
	enter("btnPrince");
	const server::Item tonic{.type = ResourceTypeEnum::ITEM, .id = ChildCtrl::getVitalityRecoverItem()};
	int64_t tonics = player().count(tonic);
	engine::Point finger = placeOfTeach();
	// Answers take 0.2 seconds and taps come every 0.1, so some land while one is still on its
	// way. They have to be remembered, or some vitality would be left after the ten.
	server().add({.request = "childTrain", .late = 0.2, .times = 0});
	tapOn(finger, 10, 0.1); // every other one meets a button that waits for its answer
	EXPECT_EQ(alma()["vitality"], 0);
	tapOn(finger, 1, 0.6);
	EXPECT_FALSE(isShown("CommonItemUseView")) << "he hasn't seen yet that she is tired";
	tapOn(finger, 1, 0.6);
	EXPECT_TRUE(isShown("CommonItemUseView")) << "who keeps trying is answered";
	// The offer of a tonic now lies open, and tapping on in the same place must not accept it.
	tapOn(finger, 30, 0.2);
	EXPECT_EQ(player().count(tonic), tonics);
}

TEST_F(RoyalGuardTest, AMiraclesBannerGoesAlsoForWhoLeaves)
{
	enter("btnPrince");
	GlobalAniMgr::showMiracleAni(1);
	wait(0.5);
	tap("btnBack");
	ASSERT_TRUE(isShown("MiracleShowView"));
	// The banner has to end by its own time, as the window over which it appeared has been left.
	wait(2.5);
	EXPECT_FALSE(isShown("MiracleShowView"));
}

TEST_F(RoyalGuardTest, AChildIsRaisedAndThenItsTroop)
{
	shortenChildhood();
	enter("btnPrince");
	EXPECT_EQ(text("labChildName"), "Alma");
	tap("btnRule");
	ASSERT_TRUE(waitFor("DescriptionView"));
	wait(0.3); // until it is seen, it doesn't close
	tapBeside();
	tap("btnCulture");
	wait(1);
	// One lesson brings 10 of the 20 that the shortened childhood asks for.
	EXPECT_EQ(text("labchildExpProgressBar"), "10/20");
	EXPECT_TRUE(isShown("nodeTimeCD"));

	server().add({.request = "childTrain", .error = "CHILD_TIRED"});
	tap("btnCulture");
	wait(0.5);
	EXPECT_EQ(text("PromptStationTip"), "This child is too tired to learn.");
	EXPECT_EQ(text("labchildExpProgressBar"), "10/20");

	// The lesson counts on the server though its answer is lost: 10 + 10 fills the level, so a
	// gift is due after the new login.
	loseAnswer("childTrain", "btnCulture");
	EXPECT_TRUE(isShown("btnGetGift")) << "the nursery shows what the server knows";

	// Each round chooses a gift and then learns one level. The first round has its gift refused
	// once, and the window must stay open for another try; the second loses the answer.
	for (int phase = 1; phase <= 3; phase++) {
		tap("btnGetGift");
		wait(1.5);
		if (phase == 1) {
			server().add({.request = "childPhaseGift", .error = "WRONG_PARAMETER"});
			tap("btnGo");
			wait(1);
			EXPECT_TRUE(isShown("ChildChooseGiftView"));
		}
		int before = alma()["talent"].at(1).toInt();
		tap("gear1/btnTouch");
		if (phase == 2)
			loseAnswer("childPhaseGift", "btnGo");
		else
			tap("btnGo");
		wait(2);
		EXPECT_FALSE(isShown("ChildChooseGiftView"));
		// The gift grows with the phase: 6, 9 and 12 points in the three rounds.
		EXPECT_EQ(alma()["talent"].at(1).toInt(), before + 3 * (phase + 1));
		// Tapped in the first round only, because it stays switched on for the later ones.
		if (phase == 1)
			tap("btnOneTouch");
		tap("btnCulture"); // a whole level, for tonics
		wait(0.5);
		tap("btnDefine");
		wait(1.5);
	}
	EXPECT_EQ(alma()["level"], 5);

	// Kept for later: the troop that joins first stands at before + 1, the next at before + 2.
	size_t before = troops().size();
	tap("btnGuardRandom");
	wait(1);
	tap("TroopRandomView/btnGo");
	wait(1);
	tap("btnSkip");
	ASSERT_TRUE(waitFor("HeroShowView"));
	wait(1);
	tap("btnNext");
	wait(3);
	tapBeside();
	wait(1);
	ASSERT_EQ(troops().size(), before + 1);
	EXPECT_EQ(troops().at(int64_t(before) + 1)["sirName"], "Alma");
	EXPECT_EQ(text("labChildName"), "Hugo") << "she has left the nursery";

	tap("btnGuardRandom"); // he knows his troop already
	ASSERT_TRUE(waitFor("HeroShowView"));
	wait(1);
	tap("btnNext");
	wait(3);
	tapBeside();
	EXPECT_EQ(troops().size(), before + 2);
	EXPECT_TRUE(isShown("nodeGetChild"));

	// her troop annexes another, and is trained to its highest level
	player().give({{.type = ResourceTypeEnum::FEAT, .id = ResourceIDEnum::FEAT, .count = 400000}});
	int64_t hers = troops().at(int64_t(before) + 1)["uniqueID"].toWhole();
	tap("btnBack");
	wait(1);
	tap("btnGuard");
	wait(1);
	tap("camp3/btn");
	wait(0.5);
	tap("GuardMainView/btnDetail");
	wait(0.5);
	EXPECT_EQ(text("GuardAttributeView/labChildName"), "Captain: Alma");
	tap("GuardAttributeView/btnMerge");
	wait(0.5);
	tap("GuardMergeView/btnDetail");
	wait(0.5);
	// The number shown before merging is a preview, and after the lost answer the window must show
	// the same one as the result.
	std::string exp = text("GuardMergeView/numExp");
	loseAnswer("guardMerge", "GuardMergeView/btnMerge");
	// Two troops had joined and one has now been annexed, which leaves one more than at the start.
	EXPECT_EQ(troops().size(), before + 1);
	EXPECT_EQ(text("GuardMergeView/numExp"), exp) << "it shows what has become of the troop";
	tapBeside();
	tap("GuardMainView/btnDetail");
	wait(0.5);
	tap("btnResourceUpgrade");
	wait(0.5);
	trainToTheTop(hers);
}

TEST_F(RoyalGuardTest, NewbornsGetANameAndAPlace)
{
	logIn();
	// The change is made in the server's state alone. Cutting the link makes the client log in
	// again and meet the birth there.
	player().state("birth").set("next", 1);
	server().dropAfter(0);
	ASSERT_TRUE(waitFor("ChildBornView", 20));
	wait(1);
	// The first attempt is refused; the window must stay with its name, so that a second tap is
	// enough.
	server().add({.request = "childName", .error = "WRONG_PARAMETER"});
	std::string born = player().state("childSync")["childs"].at(3)["name"].toText(), name;
	// A random name may happen to be the one she was born with, and then the last check would
	// prove nothing. So it is drawn until it differs.
	do {
		tap("btnRandomName");
		name = actor().find("inputName")->as<engine::EditBox>()->getString();
	} while (name == born);
	tap("btnGo");
	wait(0.5);
	EXPECT_TRUE(isShown("ChildBornView"));
	tap("btnGo");
	wait(1.5);
	EXPECT_FALSE(isShown("ChildBornView"));
	EXPECT_EQ(text("ChildMainView/labChildName"), name);
	EXPECT_EQ(player().state("childSync")["childs"].at(3)["name"], name);
}

// What is shown before is what comes.
TEST_F(RoyalGuardTest, TroopsAnnexOthersAndAreTrained)
{
	enter("btnGuard");
	tap("camp1/btn"); // two of fire, the stronger one first
	wait(0.5);
	tap("GuardMainView/btnDetail");
	wait(0.5);
	tap("GuardAttributeView/btnMerge");
	wait(0.5);
	tap("GuardMergeView/btnDetail");
	wait(0.5);
	std::string level = text("GuardMergeView/labGuardLevel"), exp = text("GuardMergeView/numExp");
	EXPECT_EQ(text("GuardMergeView/labAddExp"), "+100");
	server().add({.request = "guardMerge", .error = "GUARD_IN_PARTY"});
	tap("GuardMergeView/btnMerge");
	wait(0.5);
	EXPECT_EQ(troops().size(), 5u);
	tap("GuardMergeView/btnMerge");
	wait(2);
	EXPECT_EQ(troops().size(), 4u);
	EXPECT_EQ(text("GuardMergeView/numExp"), exp);
	EXPECT_EQ(troop(1)["levelExp"], 100);
	tapBeside();

	tap("GuardMainView/btnDetail");
	wait(0.5);
	server::Item merit{.type = 9, .id = 10009, .count = 100000};
	// Taken away before the box opens and given back while it is open, so the box has to notice
	// the change and offer the full amount.
	ASSERT_TRUE(player().pay({merit}));
	wait(0.5);
	tap("btnResourceUpgrade");
	wait(0.5);
	player().give({merit}); // won while the box stands open
	wait(0.5);
	exp = text("GuardResourceView/numExp"); // as much as the next level takes
	level = text("GuardResourceView/labGuardLevel");
	// The merge left 100 of the 400 experience. The missing 300 cost 10 merit each, which makes
	// 3000 and leaves 97000 of 100000.
	EXPECT_EQ(actor().find("GuardResourceView/editBox")->as<engine::EditBox>()->getString(), "3000") << "merit, not experience";
	tap("btnGuardTrain");
	ASSERT_TRUE(waitFor("GuardGrowUp"));
	EXPECT_EQ(troop(1)["level"], 3);
	EXPECT_EQ(level, "Level 3");
	EXPECT_EQ(exp, "400/400");
	EXPECT_EQ(player().count({.type = 9, .id = 10009}), 97000);

	auto &guard = ctrl<GuardCtrl>(); // who wants no question about a small troop is still asked about a dear one
	guard.setShowCheckTipTimeForCallIn(troops().at(2)["uniqueID"].toWhole());
	EXPECT_TRUE(guard.canShowCheckTipForCallIn(1));
	guard.setShowCheckTipTimeForCallIn(1);
	EXPECT_FALSE(guard.canShowCheckTipForCallIn(1));
}

// "Train" tells what a tap on it takes, also while somebody writes, and merit that comes from elsewhere changes no number.
TEST_F(RoyalGuardTest, OnlyThePlayerChangesWhatHeTrainsFor)
{
	logIn();
	const server::Item merit{.type = 9, .id = 10009, .count = 40};
	auto earn = [&] { player().give({merit}), wait(0.5); };
	gUIMgr->showBox("GuardResourceView", troop(1));
	wait(0.5);
	earn();
	// Here nothing was merged before, so all 400 experience are missing, at 10 merit each.
	EXPECT_EQ(text("GuardResourceView/labCost"), "4,000") << "whoever has chosen nothing reaches the next level";
	tap("GuardResourceView/editBox");
	// The number is typed in two halves with merit arriving in between. If that refreshed the
	// field, "00" would not complete "15" to 1500.
	engine::director().touches().key({.text = "15"});
	earn();
	engine::director().touches().key({.text = "00"});
	EXPECT_EQ(actor().find("GuardResourceView/editBox")->as<engine::EditBox>()->getString(), "1500");
	EXPECT_EQ(text("GuardResourceView/labCost"), "1,500");
	engine::director().touches().key({.code = engine::KeyEvent::enter, .pressed = true});
	earn();
	EXPECT_EQ(text("GuardResourceView/labCost"), "1,500");
	// Counted after the last gift, so the difference is the price of the training alone.
	int64_t before = player().count(merit);
	tap("btnGuardTrain");
	wait(1);
	EXPECT_EQ(player().count(merit), before - 1500);
}

TEST_F(RoyalGuardTest, WhoIsTrainedKeepsHisPlaceUntilAnotherOrderIsChosen)
{
	enter("btnGuard");
	tap("camp1/btn");
	wait(0.5);
	std::string first = text("GuardMainView/labGuardLevel");
	// A clone, so that only the client hears of level 9 and the server's own troop stays as it is.
	Value other = troop(5).clone();
	other.set("level", 9);
	server().push("guardChange", Value::table({{"troops", Value::list({other})}}));
	wait(0.5);
	EXPECT_EQ(text("GuardMainView/labGuardLevel"), first);
	// Leaving the camp and coming back sorts its troops anew, and only then does the stronger one
	// take the first place.
	tap("camp2/btn");
	tap("camp1/btn");
	wait(0.5);
	EXPECT_NE(text("GuardMainView/labGuardLevel"), first);
}

// Those who stand beside the heroes fly with the gems of their element.
TEST_F(RoyalGuardTest, TroopsAreSeenInBattle)
{
	Value troops = Value::list();
	for (int place = 1; place <= 4; place++)
		troops.push(Value::table({{"posID", place}, {"troopUID", place}}));
	// Written into each party before the login, which brings the parties to the client.
	for (Value party : player().state("heroPartySync")["partys"].items())
		Value(party["group"].at(1)).set("troopInfos", troops);
	logIn();
	BattleActor fight(actor());
	ASSERT_TRUE(fight.begin(902010005));
	ASSERT_TRUE(fight.waitForTurn());
	fight.move();
	EXPECT_TRUE(waitFor("addtionNode"));
}

TEST(GearItem, ThresholdsStandAtEqualDistances)
{
	// Three thresholds stand at 0, 0.5 and 1 of the bar, whatever lies between them. 20 is halfway
	// from 10 to 30, so 0.5 + 0.25 = 0.75. Below the first it is 0 and beyond the last 1; a single
	// threshold has no stretch to measure and gives 0.
	EXPECT_DOUBLE_EQ(GearItem::progress({0, 10, 30}, 20), 0.75);
	EXPECT_DOUBLE_EQ(GearItem::progress({5, 10}, 3), 0);
	EXPECT_DOUBLE_EQ(GearItem::progress({5, 10}, 12), 1);
	EXPECT_DOUBLE_EQ(GearItem::progress({5}, 12), 0);
}

TEST_F(RoyalGuardTest, AChildWhoseTalentsNobodyTellsHasNone)
{
	// Emptied before the login, so the nursery is built from a child without a single talent and
	// must still open.
	server().player("player")->state("childSync")["childs"].at(1).set("talent", Value::list());
	logIn();
	gUIMgr->show("ChildMainView");
	wait(1);
	EXPECT_TRUE(isShown("labChildName"));
}
