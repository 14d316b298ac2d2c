/*
 * Plays a new lord's first three days by looking at what is on the screen and tapping it, without
 * a fixed script. beLed() makes one move, settle() repeats such moves until the wanted screen lies
 * on top, and the hub's helpers build on it: claimAll() takes rewards, follow() goes where a task
 * points and act() does what is asked there. The test is led to level 3 first, then claims,
 * follows tasks and claims again on each day. Listeners tally the rewards as they are told, and
 * the tallies are judged at the end.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "support/BattlePlayer.h"

using engine::Value;

namespace {

// A new lord's first three days. After his first battles he only does what the task hub says.
struct FirstDaysTest : test::Battle {
	FirstDaysTest()
	{
		end();
		kingdom.clear();
		for (const char *part : {"server", "localSetting.json"}) // the fixture has a kingdom already
			std::filesystem::remove_all(folder.path + part);
		start();
	}
	server::Player &lord() { return *server().player("player"); }
	std::string top() { return game::gUIMgr->getStackTop() ? game::gUIMgr->getStackTop()->_name : ""; }
	// Asks and acts at once: a node that is shown is tapped. In a chain of || the first one shown
	// is therefore tapped and the rest are not tried.
	bool isOn(const std::string &node) { return isShown(node) && (tap(node), wait(1), true); }

	void beLed() // by the story and its guides
	{
		// Counts calls that find nothing to do. The first five return at once, the sixth taps
		// beside a box if one lies on top, and then the count starts again from 0. Any move in
		// between resets it too.
		constexpr int patience = 6; // a guide shows itself to who hesitates
		bool isFighting = top() == "BattleView" && !game::BattleActor::isOver();
		auto finger = actor().find("GuideView/animationFinger");
		if (isFighting)
			player().playOn();
		else if (finger)
			actor().tap(finger->toWorld({0, 0}));
		else if (!isOn("gamePlotView/labGoOn") && !isOn("GuideView/labGoOn") && !isOn("NamingView/btnTake") &&
				 !isOn("ImageSelectView/btnChoose") && ++hesitates < patience)
			return;
		else if (hesitates == patience && game::gUIMgr->getStackTop()->_uiType == game::UIType::Box)
			tapBeside();
		hesitates = 0;
	}
	int hesitates = 0;

	// Follows guides, reads and closes whatever else lies over the screen.
	void settle(const std::string &screen)
	{
		// Goes on while a finger points somewhere, even if the wanted screen is already on top.
		// After 100 rounds it returns without a word, so callers check for themselves where they
		// are.
		for (int i = 0; i < 100 && (top() != screen || actor().find("GuideView/animationFinger")); i++) {
			// beLed() is called only where it has a move to make, so its patience isn't used up
			// here.
			bool isGuided = actor().find("GuideView/animationFinger") || (top() == "BattleView" && !game::BattleActor::isOver());
			if (isGuided || isShown("gamePlotView/labGoOn") || isShown("GuideView/labGoOn"))
				beLed();
			else if (isOn("RewardView/btnNext") || isOn("RewardView/btnRetry")) // the heroes rest rather than rise for crystals
				continue;
			else if (game::gUIMgr->getStackTop()->_uiType == game::UIType::Box)
				tapBeside();
			else if (!isOn("tabCastle/btnTab") && !isOn("btnBack"))
				tapBeside(); // what closes with a tap anywhere
			wait(0.5);
		}
	}
	void openHub(size_t tab) // from the left, beginning with 0
	{
		if (top() != "MultipleTaskView") {
			settle("MainCityView");
			isOn("btnSystem19");
		}
		auto tabs = actor().find("nodeTagAll");
		// This leaves only openHub(); whoever called it goes on.
		ASSERT_TRUE(tabs) << "no hub, but " << top();
		std::vector<engine::Ref<engine::Node>> buttons;
		for (auto &tag : tabs->getChildren())
			if (auto button = tag->find("btnTagNormal"))
				buttons.push_back(button);
		ASSERT_LT(tab, buttons.size());
		actor().tap(buttons[tab]->toWorld({30, 20}));
		wait(1);
	}
	void claimAll()
	{
		for (size_t tab = 0; tab < 4; tab++) {
			openHub(tab);
			for (const char *button :
				 {"btnAllReceive", "MultipleTaskView/btnReceive", "nodeBox1/iconBoxFull", "btnGet", "btnNext"})
				for (int i = 0; i < 15 && isShown(button); i++) {
					auto asButton = dynamic_cast<engine::Button *>(actor().find(button).get());
					if (asButton && !asButton->isBright())
						break;
					tap(button);
					wait(2);
					settle("MultipleTaskView");
				}
		}
	}
	// What he finds where a task has led him.
	void act()
	{
		places[top()]++;
		// The later land is tried first. top() is asked again for the other one, which is skipped
		// once a tap has led away from the map.
		for (int chapterID : {901000003, 901000002}) // the next land lies open
			if (top() == "ChapterMapView" && isOn("btnChapter" + std::to_string(chapterID) + "/btnChapter")) {
				settle("ChapterMapView");
				wait(3);
				isOn("nodeSectionItem" + std::to_string(game::ctrl<game::ChapterBattleCtrl>().getCurPrgSection(chapterID)) +
					 "/btnSection");
			}
		// Reached straight from a task or through the map just above.
		if (top().starts_with("SectionInfo") && isOn("btnChallenge")) {
			isOn("ChapterTroopSelectView/btnChallenge");
			if (waitFor("BattleView")) {
				player().playOn();
				waitFor("RewardView/btnNext", 20);
			}
		} else if (isOn("HeroListView/btnHero")) {
			for (int i = 0; i < 5 && isShown("HeroHandbookDetail/btnLevelUp"); i++)
				isOn("btnLevelUp");
		} else if (isOn("AcademyNodeSeat1/btnAdd") || isOn("AcademyNodeSeat2/btnAdd")) {
			isOn("btnConfirm");
		} else if (isOn("AcademyMainView/btnTour")) {
			isOn("btnConfirm");
		}
	}
	void follow(size_t tab, size_t row)
	{
		openHub(tab);
		std::vector<engine::Point> ways;
		// Only buttons whose tapping point lies inside the visible part of the list are gathered,
		// since a cell scrolled out of it can't be tapped.
		for (const char *list : {"scrollViewDailyTask", "nodeScrollView"})
			if (auto scroll = actor().find(list))
				for (auto &cell : scroll->getChildren().front()->getChildren())
					if (auto go = cell->find("btnGo");
						go && cell->isVisible() && go->isVisible() && scroll->hits(go->toWorld({60, 25})))
						ways.push_back(go->toWorld({60, 25}));
		if (ways.empty())
			return;
		std::sort(ways.begin(), ways.end(), [](auto &one, auto &other) { return one.y > other.y; });
		// The row wraps round: row 3 with two ways left takes the one at index 1.
		actor().tap(ways[row % ways.size()]);
		wait(3);
		act();
	}
	std::map<std::string, int> places, taken;
};

} // namespace

TEST_F(FirstDaysTest, FollowTheTaskHub)
{
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	for (int step = 0; step < 400 && lord().lord().playerLev < 3; step++) {
		beLed();
		wait(1);
	}
	ASSERT_GE(lord().lord().playerLev, 3) << top();
	// The listener reads the day when a reward comes, so a daily task may pay once on each day,
	// while a mission, entered without a day, may pay once in all.
	int day = 1, active = 0; // of the days' bars
	engine::Scope scope;
	game::listen(scope, "MESSAGE_TASK_DAILT_ALL_RECEIVE", [&](const Value &message) {
		for (auto [questID, is] : message["flagMap"].entries())
			taken["day " + std::to_string(day) + ": " + questID.toText()]++;
	});
	game::listen(scope, "MESSAGE_MAINCHAPTERMISSION_GETAWARD",
				 [&](const Value &message) { taken["mission " + message["questID"].toText()]++; });
	for (; day <= 3; day++) {
		claimAll();
		for (size_t task : {3, 0, 1})
			follow(2, task);
		for (size_t mission : {0, 1})
			follow(0, mission);
		claimAll();
		// Read before the clock moves on, as the sum is made of each day's own bar.
		active += lord().state("cycleQuestSync")["activeVal"].toInt();
		settle("MainCityView");
		server().pass(86400);
		wait(5);
	}
	for (auto &[what, times] : taken)
		EXPECT_EQ(times, 1) << what;
	// Keeps the loop above from passing on an empty tally.
	EXPECT_GE(taken.size(), 12u);
	EXPECT_GE(active, 100);
	EXPECT_GE(places.size(), 2u) << testing::PrintToString(places);
	EXPECT_GE(lord().state("missionChapterSync")["chapterIndex"].toInt(), 2);
}
