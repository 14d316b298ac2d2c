#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattlePlayer.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/workshop/BattleCheatUtils.h"
#include "app/game/developer/workshop/BattleEmulatorView.h"
#include "app/game/developer/workshop/BattleTestData.h"
#include "app/game/developer/workshop/GemQueue.h"
#include "app/game/developer/workshop/Playback.h"
#include "app/game/developer/workshop/Rope.h"
#include "app/game/developer/workshop/coinPacks.h"
#include "app/game/developer/workshop/debugWidgets.h"
#include "app/game/developer/workshop/guideLines.h"
#include "app/game/developer/workshop/vertexPath.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "battle/BattleTables.h"
#include "engine/base/TableText.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "server/BattleEnum.h"
#include "support/BattlePlayer.h"

using namespace game;
using namespace game::developer;

namespace {

struct WorkshopTest : test::Battle {
	~WorkshopTest() override { BattleTestData::current() = {}; }
	void type(const char *box, const std::string &text)
	{
		auto field = actor().find(box);
		ASSERT_TRUE(field) << box;
		static_cast<engine::EditBox &>(*field).setString(text);
	}
	void press(const engine::Ref<engine::Node> &button)
	{
		ASSERT_TRUE(button);
		static_cast<engine::Button &>(*button).simulateClick();
		wait(0.1);
	}
};

} // namespace

TEST_F(WorkshopTest, TheEmulatorFightsBesideAGameThatGoesOn)
{
	constexpr int times = 4; // they only get what the machine has to spare
	logIn();
	auto emulator = gUIMgr->showTip<BattleEmulatorView>();
	ASSERT_TRUE(emulator);
	wait(0.5);
	for (const char *team : {"nodeTeamAttacker", "nodeTeamDefender"}) {
		press(emulator->node.find(team)->find("slot1")->find("btnHero"));
		auto heroes = emulator->node.find("scrollHeros")->find("templateNodeHero")->getParent();
		for (int i = 0; i < 5; i++)
			press(heroes->getChildren()[size_t(i)]->find("btnHero"));
		tap("btnFinishEditArmy");
	}
	Value battleData;
	engine::Scope heard;
	listen(heard, "MESSAGE_TEST_BATTLE_AI_TEST", [&](const Value &message) { battleData = message["battleData"]; });
	type("editboxTestTimes", "no number");
	Value request = emulator->makeRequest(times);
	tap("BattleEmulatorView/btnTest"); // one battle
	EXPECT_EQ(static_cast<engine::EditBox &>(*actor().find("editboxTestTimes")).getString(), "1");
	ctrl<PlayerCheatCtr>().reqBattleAITest(request);
	ASSERT_TRUE(waitUntil([&] { return battleData["battleTimes"] == times; }));
	EXPECT_TRUE(isShown("BattleEmulatorStatisticsView"));

	// the same as ./dev battle fights them, with the same heroes
	auto read = [&](const char *field) { return Json::fromStored(Json::decode(request[field].text()).value); };
	auto usual = battle::makeTrial(BattleTrials::units(), read("attacker"), read("defender"));
	auto config = std::make_shared<const battle::BattleConfig>(
		battle::readBattleTables([](const char *name) { return gConfig->getServerTable(name); }));
	EXPECT_EQ(Json::encode(battle::BattleBatch(config, {.record = usual, .times = times}).figures().record()),
			  Json::encode(battleData));

	ctrl<PlayerCheatCtr>().reqBattleAIActionCheat();
	EXPECT_EQ(ctrl<PlayerCheatCtr>().battleAITestProgress().times, 0);
}

TEST_F(WorkshopTest, ABattleThatWasPlayedByHandEndsTheSameWhenItIsPlayedBack)
{
	constexpr int stage = 902010002;
	ZadaDConfigSet(BattleLogs::setting, true);
	logIn();
	std::vector<std::string> ends;
	engine::Scope heard;
	listen(heard, "MESSAGE_BATTLE_PLAY_ACTION", [&](const Value &message) {
		if (message["actionData"]["actType"] == int(battle::ActionEnum::GAME_OVER))
			ends.push_back(Json::encode(message["actionData"]["actParam"]));
	});
	ASSERT_TRUE(player().begin(stage, {}));
	ASSERT_TRUE(player().waitForTurn());
	constexpr int frostStone = 222010013;
	Value target = Value::table({{"uniqueID", 1}, {"targetParam", 1}});
	GameBattle::current()->sendOperation(battle::OpType::USE_ITEM, Value::table({{"itemID", frostStone}, {"target", target}}));
	for (int i = 0; i < 60 && ends.empty(); i++)
		player().playOn(1);
	ASSERT_EQ(ends.size(), 1u);
	ASSERT_TRUE(waitFor("RewardView", 60));
	gGamePlay->stopBattle();
	wait(1);

	std::string file;
	for (auto &entry : engine::files().list("logs"))
		if (entry.name.starts_with("BattleOpLog_"))
			file = engine::files().writablePath() + "logs/" + entry.name;
	ZadaDConfigSet(BattleLogs::setting, false);
	ASSERT_TRUE(playback::PVP_MakeBattleDataWithBattlePlaybackFile(file)) << file << engine::files().read(file).substr(0, 2000);
	gUIMgr->showTip("TestBattlePlaybackView");
	wait(0.3);
	type("回放文件路径", "/nowhere.log");
	tap("加载并回放");
	EXPECT_TRUE(isShown("加载并回放")); // it waits for a better one
	type("回放文件路径", file);
	tap("加载并回放");
	ASSERT_TRUE(waitFor("BattleView"));
	wait(2);
	ASSERT_TRUE(isShown("战斗回放步骤"));
	Value commands = playback::current()["commandList"];
	ASSERT_FALSE(commands.empty());
	auto steps = actor().find("战斗回放步骤")->find("scrollView")->as<commonAutoScrollList>();
	for (int i = 1; i <= int(commands.size()); i++) {
		ASSERT_TRUE(player().waitForTurn(60));
		steps->_jumpIndexToTop(i);
		press(steps->getChildByIndex(i));
		wait(0.3);
	}
	for (int i = 0; i < 60 && ends.size() < 2; i++)
		wait(0.5);
	ASSERT_EQ(ends.size(), 2u);
	EXPECT_EQ(ends[0], ends[1]);
	EXPECT_NE(ends[0].find("\"opType\":" + std::to_string(battle::OpType::USE_ITEM)), std::string::npos)
		<< "the thing was refused";
}

// Their price has been paid the first time.
TEST_F(WorkshopTest, ABattleThatIsPlayedBackHasItsRevivals)
{
	logIn();
	weaken(400000);
	int risen = 0;
	engine::Scope heard;
	listen(heard, "MESSAGE_BATTLE_PLAY_ACTION",
		   [&](const Value &message) { risen += message["actionData"]["actType"] == int(battle::ActionEnum::REBIRTH); });
	gBattleMgr->StartPVEBattle(Value::table({{"battleType", BattleTypeEnum::PVE_CHAPTER},
											 {"sectionID", 902010002},
											 {"party", ctrl<HeroPartyCtrl>().getParty()},
											 {"isLocal", true},
											 {"revivals", 1}}));
	ASSERT_TRUE(waitFor("BattleView"));
	for (int i = 0; i < 40 && !BattleActor::isOver(); i++)
		player().playOn(3), wait(1);
	EXPECT_TRUE(BattleActor::isOver());
	EXPECT_EQ(risen, 1);
}

TEST_F(WorkshopTest, TheOverlayEditsUnitsAndTheNextBattle)
{
	logIn();
	BattleTestData &data = BattleTestData::current();
	auto [row, col] = GemQueue::cellOf(2);
	EXPECT_EQ(std::pair(row, col), std::pair(4, 1));
	data.randSeed = 42;
	data.gemSpawnList = Value::list({Value::list({10100, 20100})});
	BattleTestData::setTimeScale(0.75);
	ASSERT_TRUE(player().begin(902010002, {}));
	ASSERT_TRUE(player().waitForTurn());
	EXPECT_EQ(gBattleMgr->bdb_GetRandSeed(), 42);
	EXPECT_EQ(GameBattle::current()->getScheduler()->getTimeScale(), 0.75);
	BattleTestData::setTimeScale(1);
	gUIMgr->showTip("BattleCheatView");
	wait(0.3);
	auto unit = BattleCheatUtils::GM_GetBattleUnitByIndex("defender", 1);
	ASSERT_TRUE(unit);
	int64_t before = unit->getAttr_healthCurrent();
	BattleCheatUtils::GM_AddHealthOfTeam("defender", 100000);
	type("属性值", "77");
	press(actor().find("BattleCheatView")->find("修改属性")); // the first attribute, of the enemy at the first place
	wait(0.5);
	EXPECT_EQ(unit->getAttr_healthCurrent(), 77);
	BattleCheatUtils::GM_AddHealthOfTeam("defender", 100000);
	wait(0.5);
	EXPECT_EQ(unit->getAttr_healthCurrent(), 100077);
	EXPECT_GT(before, 0);
	BattleCheatUtils::GM_AddManaToFullOfTeam("attacker");
	wait(0.5);
	auto hero = BattleCheatUtils::GM_GetBattleUnitByIndex("attacker", 1);
	EXPECT_EQ(hero->getAttr_manaCurrent(), hero->getProperty("manaMax"));
}

TEST(Workshop, TeamsArePutTogetherByTaps)
{
	TeamChoice choice;
	auto hero = [](int id) { return HeroData{.heroID = id}; };
	auto team = [&] {
		std::string ids;
		for (auto &slot : choice.teams.attacker.armyInfos)
			ids += slot.heroData ? std::to_string(slot.heroData->heroID) : "-";
		return ids + ":" + std::to_string(choice.slot);
	};
	choice.tapHero(hero(1)); // no place is chosen
	choice.side = attacker;
	choice.slot = 5;
	choice.tapHero(hero(1));
	EXPECT_EQ(team(), "----1:1");
	choice.tapHero(hero(1)); // he stands there already
	EXPECT_EQ(team(), "----1:1");
	choice.tapHero(hero(2));
	choice.slot = 5;
	choice.tapHero(hero(1));
	EXPECT_EQ(team(), "2----:5");
	for (int id : {3, 4, 5, 6})
		choice.tapHero(hero(id));
	EXPECT_EQ(team(), "24563:4"); // all are taken: it stays
}

TEST(Workshop, ResultsAreSortedAsTheirHeadersSay)
{
	Value data = Json::decode(R"({"winTimes": 3, "colDataMap": {"1": {"damage": 5}, "3": {"damage": 9}, "2": {"damage": 5}},
		"gemDataMap": {"2": {"countData": {"3": 7}}}, "comboData": {"2": 4}})")
					 .value;
	BatchTables tables(data);
	EXPECT_EQ(tables.winRate(), 300); // so many battles weren't told
	auto order = [&](std::vector<BatchTables::SortBy> by) {
		BatchTables::sort(tables.tables[0], by);
		std::string keys;
		for (const Value &row : tables.tables[0].rows)
			keys += row["col"].toText();
		return keys;
	};
	EXPECT_EQ(order({{0, false}}), "123");
	EXPECT_EQ(order({{3, true}}), "321");
	EXPECT_EQ(order({{3, false}, {0, false}}), "123");
	EXPECT_EQ(tables.tables[1].rows[0]["count3"], 7);
	EXPECT_TRUE(tables.tables[2].rows.empty()); // without shares of a battle
	EXPECT_FALSE(data.has("battleTimes"));

	BatchResult result{.battleData = data};
	result.teams.defender.armyInfos[3].heroData = HeroData{.heroID = 7, .level = 9, .name = "Mira"};
	std::string saved = Json::encode(Json::toStored(toRecord(result)), true);
	EXPECT_EQ(toRecord(fromRecord<BatchResult>(Json::fromStored(Json::decode(saved).value))), toRecord(result));
}

TEST(Workshop, GemsAndGuideLinesComeBackAsTheyWereWritten)
{
	std::vector<GemQueue::Cell> board{{1, 2, 10100}, {5, 7, 20101}};
	EXPECT_EQ(GemQueue::convertToBoardData(GemQueue::convertToSpawnListString(board)), board);
	EXPECT_EQ(GemQueue::convertToBoardData("0,0,0,0,0,0,0, 7")[0], (GemQueue::Cell{2, 1, 7}));

	Value line = Value::table({{"playTime", 1.5},
							   {"points", Value::list({Value::list({-180.04076719743, 2})})},
							   {"isClosed", true},
							   {"space", 2},
							   {"controlMode", 1},
							   {"autoControlLength", 0.3},
							   {"perAnchorNormalsAngle", Value::list({0, 1})},
							   {"globalNormalsAngle", 0},
							   {"flipNormals", false}});
	std::string text = guideLines::write(Value::table({{3, line}, {1, line}}));
	EXPECT_LT(text.find("[1] = {"), text.find("[3] = {"));
	EXPECT_NE(text.find("            {-180.04076719743, 2},\n"), text.npos);
	EXPECT_EQ(engine::readTableText(text)[3], line);
}

TEST(Workshop, CoinsCurvesAndRopesFollowTheirRules)
{
	EXPECT_EQ(widgets::filtered({"CalculateCoinItemCost_1", "CalculateCoinItemCost_2"}, "cost_2"), std::vector{1});
	EXPECT_EQ(widgets::filtered({"b", "a"}, ""), (std::vector{0, 1}));

	CoinPacks packs;
	packs.coinsNeed = 100000;
	for (int method : {1, 2}) {
		packs.method = method;
		packs.calculate();
		EXPECT_EQ(packs.coinsAward, 102000);
		EXPECT_EQ(packs.rows[0].Cost, 2);
		EXPECT_EQ(packs.rows[1].Cost, 5);
	}
	packs.add("empty", 0, 5); // holds nothing
	packs.calculate();
	EXPECT_EQ(packs.coinsAward, 102000);

	VertexPath path({{-200, -200}, {-150, -50}, {50, 150}, {200, 200}});
	EXPECT_EQ(path.times.front(), 0);
	EXPECT_EQ(path.times.back(), 1);
	double pace = (path.GetPointAtDistance(30) - path.GetPointAtDistance(0)).magnitude();
	for (double at = 30; at + 30 < path.length; at += 30)
		EXPECT_NEAR((path.GetPointAtDistance(at + 30) - path.GetPointAtDistance(at)).magnitude(), pace, 0.3);
	using End = VertexPath::EndOfPathInstruction;
	EXPECT_EQ(path.GetPointAtTime(1.25), path.GetPointAtTime(0.25));
	EXPECT_EQ(path.GetPointAtTime(1.25, End::Reverse), path.GetPointAtTime(0.75));
	EXPECT_EQ(path.GetPointAtTime(1.25, End::Stop), path.GetPoint(int(path.times.size())));
	EXPECT_EQ(VertexPath({{5, 5}, {5, 5}, {5, 5}, {5, 5}}).length, 0);

	Rope rope({{0, 0}, {100, 0}, {100, 0}});
	for (int i = 0; i < 600; i++)
		rope.Simulate(1 / 60.0);
	EXPECT_EQ(rope.points[0].position, (Point{0, 0}));
	EXPECT_LT(rope.points[1].position.y, 0);
}
