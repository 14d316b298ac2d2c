/*
 * Walks the campaign's map and the roads around it: chapters, sections, boxes, strongholds, events
 * and jumps between pages. The fixture prepares progress instead of playing for it. It changes the
 * player's record on the server and pushes it to the client, after which goTo() opens a chapter
 * and win() plays a section in it. A change made to the record alone stays unknown to the client
 * until the next push. Checks then read the views, the client's controllers or the server's
 * record.
 */
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"

using engine::Value;

namespace {

// The roads that lead off the campaign's map, and back to it.
struct CampaignRoadsTest : test::Battle {
	// The player's record on the server, not what the client knows of it.
	server::Player &own() { return *server().player("player"); }
	// The chapter is open, and that stage comes next in it.
	void reach(int chapter, int section)
	{
		// Lists count from one, so at(size()) is the latest chapter, and there must be at least
		// one. It shares the stored record, so setting its status changes the record in place.
		Value chapters = own().state("pveSync")["chapters"], former = chapters.at(chapters.size());
		former.set("status", 2); // won, so the map lies at the new one
		chapters.push(Value::table({{"chapterID", chapter}, {"sectionID", section}, {"status", 1}}));
		// The client gets a clone, which keeps its data apart from the record that tests go on
		// changing.
		server().push("pveSync", own().state("pveSync").clone());
		wait(0.5);
	}
	void goTo(int chapter)
	{
		tap("tabBattle/btnTab");
		wait(1);
		game::gUIMgr->getByName("ChapterMapView");
		tap("btnChapter" + std::to_string(chapter) + "/btnChapter");
		wait(3);
	}
	// Needs the map of the chapter to be open and ends there again, so calls can follow one
	// another. With isHard it switches to the hard form of the section, whose troop page shows a
	// limit that the plain one must not show.
	void win(int section, bool isHard = false)
	{
		tap("nodeSectionItem" + std::to_string(section) + "/btnSection");
		wait(0.5);
		if (isHard)
			tap("nodeHardSection/btnDifficult");
		wait(0.3);
		tap("btnChallenge");
		wait(1);
		EXPECT_EQ(isShown("ChapterTroopSelectView/nodeLimit"), isHard);
		tap("ChapterTroopSelectView/btnChallenge");
		// The section is added to the failure, since the calls come from a loop as well.
		ASSERT_TRUE(waitFor("BattleView", 20)) << section;
		player().playOn();
		ASSERT_TRUE(waitFor("RewardView/btnNext", 20)) << section;
		wait(1);
		tap("RewardView/btnNext");
		wait(4);
	}
};

} // namespace

TEST_F(CampaignRoadsTest, AChapterIsPlayedWhole)
{
	constexpr int wood = 901000002, first = 902020001, last = 902020006, hard = 903020003;
	logIn();
	weaken(1);
	reach(wood, first);
	goTo(wood);
	// The ids run on without a gap, from 902020001 to 902020006, so this wins six sections in
	// order.
	for (int section = first; section <= last; section++)
		win(section);
	EXPECT_TRUE(game::ctrl<game::ChapterBattleCtrl>().isFinishChapter(wood));
	EXPECT_TRUE(waitFor("PrisonerCustodyView/btnNext")) << "who held the last stage";
	tap("PrisonerCustodyView/btnNext");
	wait(1);
	for (int box = 1; box <= 2; box++) {
		tap("nodeBox" + std::to_string(box) + "/btnBox");
		wait(3);
		tapBeside();
		EXPECT_TRUE(isShown("nodeBox" + std::to_string(box) + "/iconBoxOpen"));
	}
	reach(901000004, 902040005); // hard stages open later
	// reach() leaves its new chapter open with status 1. Here that one is marked as won too, and
	// has to be pushed once more for the client to learn of it.
	own().state("pveSync")["chapters"].at(own().state("pveSync")["chapters"].size()).set("status", 2);
	server().push("pveSync", own().state("pveSync").clone());
	wait(0.5);
	// The button is that of the plain section, 902020003, but the win counts for the hard one,
	// 903020003.
	win(902020003, true); // not everybody may fight here
	EXPECT_TRUE(game::ctrl<game::ChapterBattleCtrl>().isFinishSection(wood, hard));
}

TEST_F(CampaignRoadsTest, AWonChapterPutsGoodsOnSaleOnce)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	EXPECT_FALSE(isShown("btnPackage"));
	// Winning the first chapter is what brings the offer: the button was missing just before.
	own().state("pveSync")["chapters"].at(1).set("status", 2);
	server().push("pveSync", own().state("pveSync").clone());
	wait(1);
	tap("btnPackage");
	wait(1);
	EXPECT_EQ(text("PackageListMainCityView/labName"), "The Meadow Cart");
	int64_t crystals = own().count({.id = game::ResourceIDEnum::CRYSTAL});
	tap("PackageListMainCityView/btnBuy");
	wait(5);
	EXPECT_EQ(own().count({.id = game::ResourceIDEnum::CRYSTAL}), crystals + 150);
	tapBeside();
	tapBeside();
	EXPECT_FALSE(isShown("btnPackage"));
}

TEST_F(CampaignRoadsTest, OutsideTheWallsThereIsMoreToDo)
{
	logIn();
	tap("tabOutside/btnTab");
	ASSERT_TRUE(waitFor("OuterCityView"));
	wait(1);
	tap("btnMaze/btn");
	wait(0.5);
	EXPECT_FALSE(isShown("PromptStationTip")) << "it leads nowhere";
	tap("btnTrophy/btn");
	ASSERT_TRUE(waitFor("CompetitionTrophyMainView"));
	wait(1);
	tap("MainTopView/btnBack");
	wait(1);
	EXPECT_TRUE(isShown("OuterCityView"));
	tap("tabCastle/btnTab");
	wait(1);
	EXPECT_TRUE(isShown("MainCityView"));
}

TEST_F(CampaignRoadsTest, AStrongholdFallsWithItsLordsTeam)
{
	constexpr int chapter = 901000005, section = 902050004;
	logIn();
	reach(chapter, section);
	// Opened through the controller, without walking over the map.
	game::ctrl<game::ChapterBattleCtrl>().showSectionInfoView(section);
	wait(1);
	std::string lord = text("SectionStrongholdInfoView/labName");
	EXPECT_FALSE(lord.empty());
	server().dropAfter(0);
	wait(12);
	EXPECT_EQ(text("SectionStrongholdInfoView/labName"), lord) << "asked again when the link was back";
	tapBeside();
	// The server's answer to this request gets lost once. The view can only show the lord if the
	// client notices the silence and asks again, hence the long wait.
	server().add({.request = "outpostOpponent", .isLost = true});
	game::ctrl<game::ChapterBattleCtrl>().showSectionInfoView(section);
	wait(30); // no answer comes: it asks again
	EXPECT_EQ(text("SectionStrongholdInfoView/labName"), lord);
	// Cuts the defender's team down to its first hero, at the lowest level given here, so that the
	// battle can be won. All this is done on the server's record, before the challenge is made.
	Value holder = own().state("outpost")["holders"][std::to_string(section)], hero = holder["defender"]["heroInfos"].at(1);
	hero.set("level", 1);
	hero.set("quality", 1);
	// The temporary value still refers to the stored defender, so setting the list on it reaches
	// the record.
	Value(holder["defender"]).set("heroInfos", Value::list({hero}));
	tap("SectionStrongholdInfoView/btnChallenge");
	ASSERT_TRUE(waitFor("CompetitionMatchInfoView"));
	wait(1);
	tap("CompetitionMatchInfoView/btnChallenge");
	ASSERT_TRUE(waitFor("BattleView", 20));
	// The first fight is given up on purpose, to come to the settlement page and its retry button.
	ASSERT_TRUE(player().waitForTurn());
	tap("BattleView/Button_close");
	wait(0.5);
	tap("StopBattleView/btnGiveUp");
	ASSERT_TRUE(waitFor("OutPostSettlementView", 20));
	wait(2);
	tap("OutPostSettlementView/btnRetry");
	wait(3);
	EXPECT_FALSE(isShown("OutPostSettlementView"));
	ASSERT_TRUE(waitFor("BattleView", 20)) << "into the next fight, without further questions";
	playUntil("OutPostSettlementView");
	wait(2);
	tapBeside(); // another rank on the ladder
	tap("OutPostSettlementView/btnConfirm");
	ASSERT_TRUE(waitFor("ChapterMapView", 20));
	wait(3);
	EXPECT_EQ(text("lblChapterName"), "The Ashen Fells") << "back in its chapter";
	EXPECT_TRUE(game::ctrl<game::ChapterBattleCtrl>().isFinishSection(chapter, section));
	EXPECT_EQ(game::ctrl<game::ChapterBattleCtrl>().getPosts().taxAdd, 10);
}

TEST_F(CampaignRoadsTest, RaidersAreCaughtWhileTheirEventIsOn)
{
	constexpr int event = 920100010, chapter = 901000051, section = 902510002;
	logIn();
	reach(901000002, 902020006);
	// Nothing is pushed here. The reach() that follows sends the whole record, and these marks go
	// with it.
	for (Value chapterWon : own().state("pveSync")["chapters"].items()) // shared
		chapterWon.set("status", 2);
	reach(chapter, section);
	server().world().calendar().start(event);
	// Starting an event only announces it; the next stage opens it.
	server().world().calendar().nextStage(event);
	wait(1);
	tap("tabBattle/btnTab");
	wait(1);
	EXPECT_FALSE(isShown("nodeBattleAct")) << "not in this world";
	tap("nodeViking/btnTouch"); // but the way there is
	wait(0.5);
	tap("VikingNavigationView/btnRecruit"); // and to more heroes
	ASSERT_TRUE(waitFor("RecruitMainView"));
	wait(1);
	game::gUIMgr->navigateBack();
	wait(1);
	tap("nodeViking/btnTouch");
	wait(0.5);
	tap("VikingNavigationView/btnMap");
	wait(2);
	EXPECT_FALSE(isShown("nodeViking"));
	EXPECT_EQ(text("labKillMonsterNum"), "0/5");
	// Reports forty victories at once without fighting any, far more than the daily limit of 5.
	own().happened(
		{.what = server::DeedEnum::BATTLE_WON, .count = 40, .which = 902510001, .kind = game::BattleTypeEnum::PVE_CHAPTER});
	wait(1);
	EXPECT_EQ(text("labKillMonsterNum"), "5/5") << "so many a day, however often one wins";
	// The catches are the stored list, while the earlier one is cloned from it. Its date and
	// number can thus change without touching today's entry.
	Value catches = own().state("rareMonster")["records"], earlier = catches.at(1).clone(); // shared
	// 365 days of 86400 seconds make 31536000, which counted from the start of 1970 is the first
	// day of 1971.
	earlier.set("recordTime", int64_t(86400 * 365));
	earlier.set("rareNum", 2);
	own().state("rareMonster").set("records", Value::list({earlier, catches.at(1)}));
	tap("btnActLog");
	wait(1);
	EXPECT_EQ(text("ChapterMonsterLogView/labDay"), "1971-01-01") << "each day by itself";
	EXPECT_EQ(text("ChapterMonsterLogView/labKillNum"), "x2");
	tapBeside();
	tap("btnChapter" + std::to_string(chapter) + "/btnChapter");
	wait(3);
	tap("nodeSectionItem" + std::to_string(section) + "/btnSection");
	wait(0.5);
	EXPECT_EQ(text("SectionInfoView/labPrice"), "5") << "a battle costs less there meanwhile";
	tap("btnChallenge");
	wait(1);
	tap("ChapterTroopSelectView/btnChallenge");
	ASSERT_TRUE(waitFor("BattleView", 20));
	// The battle took 5, the price shown above, so he had 60 before it.
	EXPECT_EQ(own().count({.type = game::ResourceTypeEnum::PVE_STA, .id = game::ResourceIDEnum::PVE_STA}), 55);
}

TEST_F(CampaignRoadsTest, TheRaidBossOfTheAllianceIsFoundOnTheMap)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	// Moves the map up by 700 points to bring the boss's button into view.
	actor().drag({320, 900}, {320, 200});
	wait(1);
	tap("btnAllianceBoss");
	wait(1.5);
	EXPECT_FALSE(isShown("AllianceBossDetailView")) << "he is shown first";
	// Once he is shown, either the figure itself or the same button again leads to his page.
	for (const char *way : {"AllianceBossEnteranceNode/btnAllianceBossContent", "btnAllianceBoss"}) {
		tap(way);
		ASSERT_TRUE(waitFor("AllianceBossDetailView")) << way;
		wait(0.5);
		tap("MainTopView/btnBack");
		wait(1);
	}
	tap("btnChapter901000001/btnChapter");
	wait(2);
	EXPECT_FALSE(isShown("AllianceBossEnteranceNode"));
	game::ctrl<game::SystemJumpCtrl>().JumpTo(game::JumpDef::JumpID::BATTLE, Value::table({{"focusAllianceBoss", true}}));
	wait(1);
	EXPECT_TRUE(isShown("AllianceBossEnteranceNode")) << "from a chapter, too";
}

TEST_F(CampaignRoadsTest, WhoGoesToTheOtherWorldFindsItWhole)
{
	// Hides the fixture's goTo() within this test: this one jumps by id and data, the way links in
	// the game do, and doesn't tap through the map.
	auto goTo = [](int jump, const Value &to) { game::ctrl<game::SystemJumpCtrl>().JumpTo(jump, to); };
	logIn();
	reach(901000002, 902020006);
	for (Value chapterWon : own().state("pveSync")["chapters"].items()) // shared
		chapterWon.set("status", 2);
	reach(901000051, 902510002);
	tap("tabBattle/btnTab");
	wait(1);
	tap("btnMap2");
	wait(2);
	tap("tabCastle/btnTab");
	wait(1);
	tap("tabBattle/btnTab");
	wait(1);
	// He left the map for the castle in between, yet it must open on the second world again, where
	// this chapter lies.
	tap("btnChapter901000051/btnChapter"); // where he was
	wait(2);
	EXPECT_TRUE(isShown("nodeSectionItem902510002"));
	goTo(game::JumpDef::JumpID::BATTLE, Value::table({{"mapType", 1}})); // out of a chapter
	wait(1);
	EXPECT_FALSE(isShown("ChapterMapView/btnBack"));
	tap("btnChapter901000001/btnChapter");
	wait(2);
	// The jump to a closed chapter must leave him on the map: a way back would mean that a chapter
	// had been entered.
	goTo(game::JumpDef::JumpID::BATTLE, Value::table({{"chapterID", 901000006}})); // still closed
	wait(1);
	tapBeside();
	EXPECT_FALSE(isShown("ChapterMapView/btnBack"));
	EXPECT_TRUE(isShown("tabCastle/btnTab"));
}

TEST_F(CampaignRoadsTest, ASweepWithAFullBagAsksFirst)
{
	constexpr int64_t ticket = 227010001;
	logIn();
	int kinds = game::ctrl<game::PlayerBagCtrl>().getKindCount();
	// Makes the bag exactly full, with room for as many kinds as he has. The server and the client
	// each have their own table, and both must agree, or one would refuse what the other allows.
	for (const Value &table : {server().world().table("bag_variable"), game::gConfig->getServerTable("bag_variable")})
		for (Value row : table.items()) // shared
			row.set("room", kinds);
	goTo(901000001);
	tap("nodeSectionItem902010001/btnSection");
	wait(0.5);
	tap("btnSweep");
	wait(0.5);
	int64_t before = own().count({.type = game::ResourceTypeEnum::ITEM, .id = ticket});
	tap("btnDefine");
	wait(0.5);
	EXPECT_EQ(own().count({.type = game::ResourceTypeEnum::ITEM, .id = ticket}), before) << "it asks before it sells";
	// Cancel here means that he doesn't sell but wants more room, so the offer to buy some
	// follows.
	tap("CommonMsgTip/btnCancel"); // more room
	wait(0.5);
	tap("ItemBuyTip/btnDefine");
	wait(1);
	EXPECT_EQ(own().state("bagRoomSync")["bought"], 1);
	// The same sweep goes through now that there is room, and only now is the ticket spent.
	tap("SectionSweepView/btnDefine");
	wait(2);
	EXPECT_EQ(own().count({.type = game::ResourceTypeEnum::ITEM, .id = ticket}), before - 1);
}

TEST_F(CampaignRoadsTest, AChapterThatWaitsForTheLordsLevelOpensWithIt)
{
	constexpr int isles = 2, waiting = 901000052;
	auto &known = game::ctrl<game::ChapterLocalCtrl>();
	logIn();
	Value chapters = Value::list();
	for (int chapter : {901000051, 901000001, 901000002, 901000006})
		chapters.push(Value::table({{"chapterID", chapter}, {"status", 2}}));
	// A list made for this test goes to the client, without changing the stored record as reach()
	// does. The waiting chapter isn't in it, so only the lord's level can open it.
	server().push("pveSync", Value::table({{"chapters", chapters}}));
	wait(0.5);
	Value data = Value::table({{"chapterID", waiting}});
	EXPECT_EQ(game::i18nt_parse(known.getUnlockDesc(data)).toText(), "Opens at kingdom level 34");
	EXPECT_FALSE(known.isUnlock(data));
	tap("tabBattle/btnTab");
	ASSERT_TRUE(waitFor("ChapterMapView"));
	wait(1);
	tap("btnMap2");
	wait(1);
	EXPECT_EQ(text("labOpens"), "Opens at kingdom level 34") << "the map says what comes next, and shows it";
	EXPECT_FALSE(isShown("btnChapter901000052/btnChapter"));
	game::gUIMgr->show("MultipleTaskView"); // the missions stand over the map
	wait(1);
	// Enough experience to pass the level asked for, given while another page covers the map.
	own().give({{.type = game::ResourceTypeEnum::PLAYER_EXP, .count = 400000}});
	wait(0.5);
	EXPECT_TRUE(known.isUnlock(data));
	// The chapter is open but still counts as new, since the map hasn't been seen. Closing the
	// missions lets the map show it, for which the five seconds are left.
	EXPECT_EQ(known.getNewUnlockChapterID(isles), waiting);
	game::gUIMgr->closeByName("MultipleTaskView");
	wait(5);
	EXPECT_TRUE(isShown("btnChapter901000052/btnChapter")) << "and the map shows it";
}
