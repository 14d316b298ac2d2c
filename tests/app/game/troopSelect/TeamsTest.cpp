/*
 * Puts parties together and compares them with what the server has kept. Some cases tap through
 * the troop screens, wait for the request to arrive and read the party with kept; others fill a
 * PartyDraft without any screen and ask it who may go. Beyond that they cover things from the bag
 * that come along, the place of a healer and the look-up of a friend's heroes. A party is named by
 * its type and its number: 2, 1 and 2, 2 are the first two of the customize screen.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/PlayerHeroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/bestTeam.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/troopSelect/PartyDraft.h"
#include "support/Game.h"

using namespace game;

namespace {

// The case about rules relies on Ember and Cinder being of the same element and on Willow being of
// another.
constexpr int Ember = 200100001, Rime = 200100002, Willow = 200100005, Shade = 200100009, Aurel = 200100021, Cinder = 200100045;

struct TeamsTest : test::Game {
	// Looks for the number in the index field and not by position. Without such a party the empty
	// Value comes back, which counts as false.
	Value kept(int partyType, int index) // by the server
	{
		for (const Value &party : server().player("player")->state("heroPartySync")["partys"].at(partyType)["group"].items())
			if (party["index"] == index)
				return party;
		return {};
	}
	static HeroPtr hero(int heroID) { return ctrl<heroCtrl>().getHeroInfoByID(heroID); }
};

} // namespace

TEST_F(TeamsTest, PartiesAreFilledKeptAndDropped)
{
	logIn();
	gUIMgr->show("CustomizeTroopSelectView");
	wait(1);
	tap("btnNext"); // the second party is empty
	EXPECT_EQ(text("labPartyName"), "Party 2");
	tap("btnStrongest");
	wait(0.5);
	EXPECT_EQ(kept(2, 2)["heroInfos"].size(), 5u);
	EXPECT_EQ(kept(2, 2)["troopInfos"].size(), 4u); // who has a guard of his element

	tap("place3/btnPlace"); // a change that is dropped again
	wait(0.5);
	tap("place3/btnCancel");
	tap("HeroChangeView/btnBack");
	wait(0.5);
	// The question comes because a change hasn't been saved. btnCancel drops the change, and the
	// hero of place 3 is back.
	tap("btnCancel");
	wait(1);
	EXPECT_FALSE(isShown("HeroChangeView"));
	EXPECT_TRUE(isShown("place3/labLevel"));

	tap("guard1/btnSlot"); // the first guard that fits stands first: he is there already, and leaves
	wait(0.5);
	tap("nodeAvators/btnThing");
	tap("btn_complete");
	wait(0.5);
	EXPECT_EQ(kept(2, 2)["troopInfos"].size(), 3u);
	EXPECT_EQ(kept(2, 2)["heroInfos"].size(), 5u);

	tap("btnPrevious"); // the strongest, as he has placed them
	Value own = kept(2, 1)["heroInfos"].clone();
	tap("btnStrongest");
	wait(0.5);
	EXPECT_EQ(kept(2, 1)["heroInfos"], own);
	// One that was put together by hand stays until the player says so.
	Value changed = kept(2, 1).clone(), first = changed["heroInfos"].at(1);
	// first shares its table with changed, so this alters the party that is about to be sent.
	// Without the clone it would alter the server's own record.
	first.set("heroID", Cinder);
	changed.set("troopInfos", Value::list());
	ctrl<HeroPartyCtrl>().reqHeroPartyReset(2, 1, changed);
	wait(0.5);
	own = kept(2, 1)["heroInfos"].clone();
	// btnCancel goes first and must change nothing, which the check at the head of the second
	// round proves. Only btnDefine replaces the heroes.
	for (const char *answer : {"btnCancel", "btnDefine"}) {
		EXPECT_EQ(kept(2, 1)["heroInfos"], own);
		tap("btnStrongest");
		wait(0.5);
		tap(std::string("CommonMsgTip/") + answer);
		wait(0.5);
	}
	EXPECT_NE(kept(2, 1)["heroInfos"], own);
	tap("btnStrongest");
	wait(0.5);
	EXPECT_FALSE(isShown("CommonMsgTip")) << "nobody would leave";
	tap("btnNext");

	tap("item1/btnSlot");
	wait(0.5);
	EXPECT_TRUE(isShown("item1/btnCancel"));
	tap("item1/btnCancel");
	EXPECT_FALSE(isShown("item1/btnCancel"));
	tap("btn_complete");
	wait(0.5);

	tap("place2/btnPlace"); // left by a lost link: nothing stays open, nothing is kept
	wait(0.5);
	tap("place2/btnCancel");
	server().dropAfter(0);
	wait(10);
	// The reconnect closes the view with its unsaved change but stays at the second party, whose
	// place 2 is filled as before.
	EXPECT_FALSE(isShown("HeroChangeView"));
	EXPECT_EQ(text("labPartyName"), "Party 2");
	EXPECT_TRUE(isShown("place2/labLevel"));
}

// What the bag holds comes along, unless the player has chosen something that is still there, or nothing.
TEST_F(TeamsTest, ThingsComeAlongUnlessThePlayerWantsNone)
{
	constexpr int64_t draught = 222010007, scroll = 222010008, crystal = 222010013;
	// Asks for the party as it would go into battle. That can differ from the kept one, because
	// things from the bag are added and used up ones fall away.
	auto packed = [] {
		std::vector<int64_t> things;
		for (const Value &thing : HeroPartyCtrl::getBattleParty(ctrl<HeroPartyCtrl>().getParty(2, 2))["itemInfos"].items())
			things.push_back(thing["itemID"].toWhole());
		return things;
	};
	auto some = [](int64_t itemID) { return server::Item{.type = 99, .id = itemID, .count = 10}; };
	using Things = std::vector<int64_t>;
	server::Player &lord = *server().player("player");
	// Takes the scroll and the crystal out of the bag before he logs in, so that of the three only
	// the draught is left to come along.
	lord.pay({some(scroll), some(crystal)});
	logIn();
	gUIMgr->show("CustomizeTroopSelectView");
	wait(1);
	tap("btnNext");
	tap("btnStrongest"); // he has changed heroes only
	wait(0.5);
	EXPECT_EQ(packed(), Things{draught});
	lord.give({some(scroll)});
	wait(0.5);
	EXPECT_EQ(packed(), (Things{draught, scroll}));

	// The scroll is in the bag as well, but a choice that can still be met keeps it out. When the
	// draught is gone, the choice no longer counts and the scroll comes along by itself.
	Value chosen = kept(2, 2).clone();
	chosen.set("itemInfos", Value::list({Value::table({{"posID", 2}, {"itemID", draught}, {"count", 10}})}));
	ctrl<HeroPartyCtrl>().reqHeroPartyReset(2, 2, chosen);
	wait(0.5);
	EXPECT_EQ(packed(), Things{draught});
	lord.pay({some(draught)});
	wait(0.5);
	EXPECT_EQ(packed(), Things{scroll}) << "his own choice is used up";
	chosen.set("itemInfos", Value::list({Value::table({{"posID", 1}, {"itemID", draught}, {"count", 10}}),
										 Value::table({{"posID", 2}, {"itemID", scroll}, {"count", 10}})}));
	ctrl<HeroPartyCtrl>().reqHeroPartyReset(2, 2, chosen);
	wait(0.5);
	// The draught he has chosen isn't in the bag now. Saving a change of guards must not strike it
	// from his choice, or it wouldn't return when he finds more.
	tap("guard1/btnSlot"); // he changes something else
	wait(0.5);
	tap("nodeAvators/btnThing");
	tap("btn_complete");
	wait(0.5);
	lord.give({some(draught)});
	wait(0.5);
	EXPECT_EQ(packed(), (Things{draught, scroll})) << "he has found more of it";
	lord.pay({some(draught)});
	wait(0.5);

	gUIMgr->closeByName("CustomizeTroopSelectView");
	gUIMgr->show("CustomizeTroopSelectView", Value::table({{"selectGroupID", 2}}));
	wait(1);
	tap("item2/btnSlot");
	wait(0.5);
	// From here on he has chosen nothing, which isn't the same as never having chosen: things that
	// come into the bag later stay there, even after a restart.
	tap("item2/btnCancel"); // the last one that would come along
	tap("btn_complete");
	wait(0.5);
	EXPECT_FALSE(isShown("item1/CommonItemView"));
	lord.give({some(draught)});
	wait(0.5);
	EXPECT_EQ(packed(), Things());
	end();
	start();
	logIn();
	EXPECT_EQ(packed(), Things());
}

TEST_F(TeamsTest, AProposedTeamStaysWhenNothingIsChanged)
{
	logIn();
	gUIMgr->show("TroopSelectView", Value::table({{"chapterData", Value::table()}, {"arrayLimitID", 1}}));
	wait(1);
	std::string power = text("labPower");
	tap("place2/btnPlace");
	wait(0.5);
	tap("place2/btnCancel");
	tap("HeroChangeView/btnBack");
	wait(0.5);
	tap("btnCancel");
	wait(1);
	EXPECT_TRUE(isShown("place2/labLevel"));
	EXPECT_EQ(text("labPower"), power);
	// Leaving without a change must not save the proposal. A saved party would be fixed, and
	// stronger heroes wouldn't be proposed later.
	EXPECT_TRUE(ctrl<HeroPartyCtrl>().getLimitParty(1)["heroInfos"].empty()) << "next time it is the strongest again";
}

TEST_F(TeamsTest, RulesOfAFightDecideWhoMayGo)
{
	logIn();
	PartyDraft draft;
	draft.parties = Value::table({{1, Value::table({{"index", 1}})}});
	// A -1 in heroSlots closes a place, here 3 and 5; a 0 leaves it open to anybody.
	draft.limit = Value::table({{"heroSlots", Value::list({0, 0, -1, 0, -1})},
								{"heroLimit", Value::list({Value::list({5, 4})})},
								{"guardLimit", Value::list({Value::list({1, 2})})}});
	draft.filterHeroList = Value::table({{Rime, 2}});
	draft.ruleType = 5;
	EXPECT_TRUE(draft.judge(*hero(Shade)).isRefused); // his element may not
	EXPECT_TRUE(draft.judge(*hero(Rime)).isRefused);
	EXPECT_FALSE(draft.judge(*hero(Ember)).isRefused);

	// Shade and Rime are refused. The open places 1, 2 and 4 take Ember, Willow and Aurel, the
	// closed ones stay 0, and Cinder is left over.
	draft.fill({hero(Shade), hero(Rime), hero(Ember), hero(Willow), hero(Aurel), hero(Cinder)});
	EXPECT_EQ(std::tuple(draft.hero(1), draft.hero(2), draft.hero(3), draft.hero(4), draft.hero(5)),
			  std::tuple(Ember, Willow, 0, Aurel, 0));
	EXPECT_TRUE(draft.judge(*hero(Willow)).isRefused); // stands elsewhere
	// judge answers for the place that is being filled. Willow is refused for another place but
	// not for the one where he already stands.
	draft.place = 2;
	EXPECT_FALSE(draft.judge(*hero(Willow)).isRefused);

	auto guard = [](int64_t id) { return *ctrl<GuardCtrl>().getTroopsItemByID(id); };
	draft.place = 1;
	EXPECT_FALSE(draft.judge(guard(1)).isRefused);
	EXPECT_TRUE(draft.judge(guard(3)).isRefused); // of another element, and of too many stars
	int power = HeroPartyCtrl::getPower(draft.party());
	draft.setTroop(1, 1);
	EXPECT_GT(HeroPartyCtrl::getPower(draft.party()), power);
	draft.setHero(1, Cinder); // of the same element: the guard stays
	EXPECT_EQ(draft.troop(1), 1);
	// A hero of another element can't keep the guard, so the guard's place falls back to 0.
	draft.setHero(1, Willow);
	EXPECT_EQ(draft.troop(1), 0);

	// Starts from an empty draft, since filterHeroList would still refuse Rime. Now each row of
	// array_limit is judged alone.
	draft = {};
	for (auto [limitID, row] : gConfig->getServerTable("array_limit").entries()) {
		draft.limit = row;
		for (int first : {Ember, Rime, Willow}) // whom everybody has
			EXPECT_FALSE(draft.judge(*hero(first)).isRefused) << limitID.toInt();
	}
}

// He may be a little weaker than who stays at home for him, but not far weaker.
TEST_F(TeamsTest, SomebodyWhoHealsComesAlong)
{
	logIn();
	auto isCalled = [](int healer, int level) {
		std::vector<HeroPtr> best;
		// The candidate stands fourth in a list for a team of three, so by order alone he would
		// stay at home. If he is called, he is the last of the team.
		for (auto [heroID, itsLevel] : {std::pair(Shade, 40), {Ember, 40}, {Rime, 40}, {healer, level}}) {
			Hero hero = Hero::of(heroID);
			hero.level = itsLevel;
			best.push_back(std::make_shared<const Hero>(hero));
		}
		return chooseTeam(best, 3).back()->heroID == healer;
	};
	EXPECT_TRUE(isCalled(Willow, 38));
	EXPECT_FALSE(isCalled(Willow, 20));
	EXPECT_FALSE(isCalled(Cinder, 38)) << "he doesn't heal";
}

TEST_F(TeamsTest, WhoIsLentStays)
{
	constexpr int Lumen = 200100014; // not the player's
	logIn();
	PartyDraft draft;
	// An ID in heroSlots lends that hero for the place, here place 3, and prepare puts him there.
	// Nobody else is in the draft yet, so any power it has comes from him.
	draft.parties = Value::table({{1, Value::table({{"index", 1}})}});
	draft.limit = Value::table({{"heroSlots", Value::list({0, 0, Lumen, 0, 0})}, {"lentLevel", 20}});
	draft.prepare();
	EXPECT_EQ(draft.hero(3), Lumen);
	EXPECT_GT(HeroPartyCtrl::getPower(draft.party()), 0); // he fights
	// This must have no effect: after fill, Lumen is still at place 3 and Ember stands at place 1.
	draft.setHero(3, Ember);
	draft.fill({hero(Ember), hero(Rime), hero(Willow), hero(Shade), hero(Aurel)});
	EXPECT_EQ(std::tuple(draft.hero(1), draft.hero(3), draft.hero(5)), std::tuple(Ember, Lumen, Aurel));
}

TEST_F(TeamsTest, TheServerKeepsSoundPartiesOnly)
{
	logIn();
	auto entry = [](int place, const char *id, int64_t what) { return Value::table({{"posID", place}, {id, what}}); };
	// Each entry breaks a single rule: a hero twice, a place twice, a place beyond the fifth, a
	// hero or a guard he doesn't have, and a thing that isn't for battles.
	struct {
		const char *list;
		Value entries;
	} wrong[] = {{"heroInfos", Value::list({entry(1, "heroID", Ember), entry(2, "heroID", Ember)})},
				 {"heroInfos", Value::list({entry(1, "heroID", Ember), entry(1, "heroID", Rime)})},
				 {"heroInfos", Value::list({entry(6, "heroID", Ember)})},
				 {"heroInfos", Value::list({entry(1, "heroID", 200100014)})}, // not the player's
				 {"troopInfos", Value::list({entry(1, "troopUID", 99)})},
				 {"itemInfos", Value::list({entry(1, "itemID", 226010010)})}}; // not for battles
	// Cloned, so that a party altered in place would be noticed. A wrong list has to leave the
	// whole party as it was.
	Value before = kept(2, 1).clone();
	for (auto &one : wrong) {
		ctrl<HeroPartyCtrl>().reqHeroPartyReset(2, 1, Value::table({{one.list, one.entries}}));
		wait(0.3);
		EXPECT_EQ(kept(2, 1), before) << one.entries.dump();
	}
	// The party itself is one the server has kept, so only its number can be the reason for the
	// refusal.
	ctrl<HeroPartyCtrl>().reqHeroPartyReset(2, 9, before); // there aren't so many
	wait(0.3);
	EXPECT_FALSE(kept(2, 9));
}

TEST_F(TeamsTest, FriendsHeroesCanBeLookedUp)
{
	logIn();
	int told = 0;
	auto &others = ctrl<PlayerHeroCtrl>();
	listen(others, "MESSAGE_TEAMASSIST_PLAYER_HERO", [&](const Value &) { told++; });
	// Both requests go out before any answer can come. The answer for 5 must neither be announced
	// nor fill the list, which is why told is 1 and the heroes are those of 7.
	others.requestGetPlayerHero(5);
	others.requestGetPlayerHero(7); // only the last one counts
	wait(1);
	EXPECT_EQ(told, 1);
	EXPECT_EQ(others.getHeroArray().size(), server().world().lord(7)->heroInfos.size());
	EXPECT_TRUE(others.getHeroInfo(server().world().lord(7)->heroInfos[0].heroID));
}
