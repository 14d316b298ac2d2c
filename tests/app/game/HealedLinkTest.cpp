/*
 * Plays the client against a server held by the test, breaks the link between them at chosen
 * moments, and checks that the lord sees and owns what he would have had without the break. The
 * fixture reads a view as a sorted list of texts and queues faults on the server, which have to be
 * in place before the tap or call that sends the request. Whole screens are compared across a
 * break and across midnight, then a table of requests is played in two equal kingdoms, one with a
 * holding link and one with a breaking one. The remaining tests follow single answers, a login and
 * a duel through a break.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/read/characterPlotRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/characterPlotCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RewardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ShopCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/CycleQuestCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/play/Samples.h"
#include "engine/text/Label.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"
#include "support/Stages.h"

#include <algorithm>
#include <cctype>

using namespace game;

namespace {

// Screens that stay open while the link breaks say the same when it is back.
struct HealedLinkTest : test::Game {
	// Goes down the tree depth first and adds one entry, name and text, for each visible label
	// that is no clock. A hidden child is left out with all that lies below it, because the loop
	// goes on before it descends.
	static void collect(const Node &on, std::vector<std::string> &texts)
	{
		for (const auto &child : on.getChildren()) {
			if (!child->isVisible() || child->getName() == "labTalk" ||
				child->getName() == "lblStorage") // they change by themselves
				continue;
			// A node that isn't a label yields an empty text and no entry of its own, but its
			// children are still visited.
			auto label = dynamic_cast<const engine::Label *>(child.get());
			std::string text = label ? label->getString() : "";
			// Times are known by their shape alone: "12:30" by the colon, "45s" by its end, "5m"
			// by the digit before the m, while "Tom" is kept. Whatever ends in s is left out too,
			// so such a text takes no part in the comparison.
			bool isClock = text.find(':') != std::string::npos || text.ends_with('s') || text.ends_with(" ago") ||
						   text == "Just now" || (text.size() > 1 && text.ends_with('m') && std::isdigit(text[text.size() - 2]));
			if (!text.empty() && !isClock)
				texts.push_back(child->getName() + " " + text);
			// A dot has no text to compare, so it is entered under the name of the node it sits
			// on. One that appears or vanishes then makes the lists differ.
			if (child->getName() == "nodeHint")
				texts.push_back("a dot on " + on.getName());
			collect(*child, texts);
		}
	}
	static std::vector<std::string> says(const basePanel &view)
	{
		std::vector<std::string> texts;
		collect(view.node, texts);
		// Sorting makes the order of the nodes irrelevant. Equal entries are kept, so a row shown
		// twice still differs from a row shown once.
		std::sort(texts.begin(), texts.end());
		return texts;
	}
	void cutLink()
	{
		// The wait gives the client time to notice the break and to come back before a caller
		// reads the screen.
		server().dropAfter(0);
		wait(12);
	}
	// The server does what is asked, and nothing of it comes back on this link.
	void tapAndLose(const char *button, const char *request, const char *error = "")
	{
		// The fault must be queued first, since the tap is what sends the request. With an empty
		// error the server carries the request out; with one it refuses, and it is the refusal
		// that gets lost.
		server().add({.request = request, .error = error, .isCut = true});
		tap(button);
	}
	int64_t count(server::Item kind) { return server().player("player")->count(kind); }
	void saysTheSame(const char *name, const UIMgr::ViewPtr &view)
	{
		// An ASSERT leaves only this helper. A view that doesn't open is reported by name, and the
		// caller goes on with the next one.
		ASSERT_TRUE(view) << name;
		// The opening has to be over before the first reading, or the second would differ just by
		// being later.
		wait(2);
		auto before = says(*view);
		cutLink();
		EXPECT_EQ(says(*view), before) << name;
		gUIMgr->close(view, true);
		wait(0.5);
	}
};

} // namespace

TEST_F(HealedLinkTest, ScreensSayTheSameAsBefore)
{
	constexpr int duel = 920100601, ember = 200100001;
	logIn();
	for (const Value &story : characterPlotRead::getPlots(ember)) // which leaves nothing to hear
		ctrl<characterPlotCtrl>().requestGetPlotReward(Value::table({{"roleID", ember}, {"plotOrder", story["order"]}}));
	test::bringToStage(server().world().calendar(), duel, 2);
	wait(1);
	// One login serves all three lists, so a view meets the state that the ones before it have
	// left. saysTheSame() closes each of them before the next is opened.
	for (const char *page : {"AllianceDuelMainView",
							 "CompetitionMainView",
							 "CompetitionTrophyMainView",
							 "SentryTowerMainView",
							 "VisitMainView",
							 "VisitPartnerView",
							 "GuardMainView",
							 "HuntHallView",
							 "CouncilMainView",
							 "AcademyMainView",
							 "AcademyLibraryView",
							 "ChildMainView",
							 "CollectView",
							 "FriendMainView",
							 "BagView",
							 "HeroListView",
							 "CycleTimeMainView",
							 "LimitedTimeMainView",
							 "PathProsperityMainView",
							 "ActivityBattlePassView",
							 "GrowthFundMainView",
							 "TradeMainView",
							 "ShopMainView",
							 "RecruitMainView",
							 "DiplomacyMainView",
							 "GovernmentMainView",
							 "CheckInView",
							 "ActivityDungeonsView",
							 "ActivityCenterView",
							 "AllianceMainView",
							 "RankMainView",
							 "TailorMainView",
							 "PrisonMainView",
							 "BeautyListView",
							 "HaremClanMainView",
							 "MailListView",
							 "VipInfoView",
							 "MiracleView",
							 "KingdomPowerMainView",
							 "MiniGameDogMainView",
							 "InvitationMainView",
							 "ChatView",
							 "AllianceBossDetailView",
							 "ActivityChapterView",
							 "MultipleTaskView",
							 "ProduceMainView",
							 "TrainingMainView"})
		saysTheSame(page, gUIMgr->show(page));
	for (const char *box :
		 {"AllianceDuelActivityView", "AllianceDuelInspireView", "AllianceDuelAttackDetailView", "AllianceDuelPowerChestView",
		  "AllianceDuelDailyChestView", "AllianceBossInfoView", "AllianceMemberView", "AllianceGiftView", "FriendApplyView",
		  "CompetitionDairyView", "CompetitionReportView", "CompetitionRankRewardView", "SettingMainView", "VisitMailView",
		  "CouncilRewardView", "AcademyBuildPreView", "ActivitySchedule", "MythTitanNoticeView", "SubscribeNewMainView"})
		saysTheSame(box, gUIMgr->showBox(box));
	// These are opened by the first of their samples instead of by bare name; open() hands back
	// the view to compare.
	for (const char *sample : {"RoleView", "RoleNameView", "RoleSignView", "MailReadView", "SevendaysLoginView",
							   "RecruitHeroView", "TavernOddsView", "TrainingResearchView", "ExchangeCodeView",
							   "PlayerSexualChoose", "HuntTroopSelectView", "NoviceTrainMainView", "HeroHandbookDetail"})
		saysTheSame(sample, Sample::of(sample).front().open());
}

// Whoever has a screen open at midnight sees there what he would see if he opened it now.
TEST_F(HealedLinkTest, ScreensThatAreOpenAtMidnightShowTheNewDay)
{
	logIn();
	for (const char *name :
		 {"GovernmentMainView", "HuntHallView", "MailListView", "RecruitMainView", "RoleView", "SevendaysLoginView",
		  "ShopMainView", "CheckInView", "MultipleTaskView", "VisitMainView", "DiplomacyMainView"}) {
		Sample sample = Sample::of(name).front();
		auto open = sample.open();
		wait(1);
		// A whole day of 86400 seconds crosses midnight once, whatever the hour was.
		server().pass(86400);
		wait(3);
		// Read before the view is closed. The same sample is then opened anew, and what it says is
		// the measure for the view that stayed open.
		auto shown = says(*open);
		gUIMgr->closeAllExcept("MainCityView");
		wait(1);
		open = sample.open();
		wait(2);
		EXPECT_EQ(shown, says(*open)) << name;
		gUIMgr->closeAllExcept("MainCityView");
		wait(1);
	}
}

// Each request is tapped for in a kingdom whose link holds, and in the same one whose link breaks with the answer.
TEST_F(HealedLinkTest, WhatIsTappedBringsTheSameThoughTheAnswerIsLost)
{
	// The command, if not empty, prepares the kingdom before the sample is opened; the taps follow
	// in their order, and the request is the one whose answer gets lost.
	const struct {
		const char *request, *command, *sample;
		std::vector<const char *> taps;
	} cases[] = {
		{"reportDecide", "callAffair 202 0", "GovernmentMainView", {"btnChoiceB"}},
		{"reportNext", "callAffair 0 6", "GovernmentMainView", {"btnNext"}},
		{"reportRecover", "callAffair 0 1", "GovernmentMainView", {"GovernmentMainView/btnAdd", "CommonItemUseView/btnUse"}},
		{"mailReward", "", "MailListView", {"btnTake"}},
		{"mailRewardAll", "", "MailListView", {"btnAll"}},
		{"sevenDayReward", "", "SevendaysLoginView", {"btnTake"}},
		{"recruitCall", "", "RecruitMainView", {"btnCall"}},
		{"recruitCall", "openRecruitPool", "RecruitMainView", {"btnCallMore"}},
		{"huntQuick", "huntBringDown {sectionID = 906000001}", "HuntHallView", {"btnQuick"}},
		{"huntDraw", "addResource {{type=60,id=10060,count=75}}", "HuntHallView with its shelf", {"btnDrawMany"}},
		{"produceAdd", "setWork 102020001 0 5", "ProduceMainView", {"btnAgain"}},
		{"produceCollect", "setWork 102020001 3 2", "ProduceMainView", {"btnFetch"}},
		{"produceCancel", "setWork 102020001 3 2", "ProduceMainView", {"btnCancel", "btnDefine"}},
		{"producePromptlyOver", "setWork 102020001 3 0", "ProduceMainView", {"btnFinish", "btnDefine"}},
		{"produceResearch", "setWork 102020001 0 0", "TrainingResearchView unknown", {"btnConfirm"}},
		{"shopRefresh", "", "ShopMainView", {"btnRefresh", "ItemBuyTip/btnDefine"}},
	};
	// Filled in the first round and read by index in the second, so the round with the holding
	// link must come first. Both play the cases in the same order, as each case inherits what the
	// earlier ones have left.
	std::vector<std::string> brought;
	for (bool isCut : {false, true}) {
		// The stored kingdom is removed between end() and start(), so that the second round
		// doesn't begin with the gains of the first.
		end();
		std::filesystem::remove_all(folder.path + "server");
		start();
		server::Player &lord = *server().player("player");
		auto purse = [&lord] {
			auto all = lord.items();
			all.insert(lord.resources().begin(), lord.resources().end());
			all.erase(ResourceIDEnum::PVE_STA); // it grows by itself
			return all;
		};
		logIn();
		for (size_t i = 0; i < std::size(cases); i++) {
			auto &[request, command, name, taps] = cases[i];
			SCOPED_TRACE(request);
			EXPECT_EQ(*command ? server::obey(server(), command) : "", "");
			// The view's name is what stands before the first space: "HuntHallView with its shelf"
			// gives "HuntHallView". Without a space, find() returns npos and the whole name is
			// taken. The full name then picks the sample, so the table must spell it exactly as
			// the sample does.
			auto samples = Sample::of(std::string(name).substr(0, std::string_view(name).find(' ')));
			std::ranges::find(samples, name, &Sample::name)->open();
			wait(1.5);
			// Taken after the command, so that what the command gives, such as the 75 items for
			// huntDraw, isn't counted as brought by the request.
			auto before = purse();
			if (isCut)
				server().add({.request = request, .isCut = true});
			for (const char *button : taps) {
				tap(button);
				wait(1);
			}
			// With a cut link the client must first come back and then get its answer, hence the
			// longer wait.
			wait(isCut ? 8 : 2);
			// The result is one text: the view on top, then id and difference for each count that
			// changed. A gain of 500 of item 1 under RewardView reads "RewardView 1 500". An id
			// that is new counts from 0, as before[id] creates it.
			std::string what = gUIMgr->getStackTop()->_name;
			for (auto [id, count] : purse())
				if (int64_t more = count - before[id])
					what += " " + std::to_string(id) + " " + std::to_string(more);
			if (isCut)
				EXPECT_EQ(what, brought[i]);
			else
				brought.push_back(what);
			// A fault that wasn't used up must not strike the next case.
			server().clearFaults();
			gUIMgr->closeAllExcept("MainCityView");
			wait(1);
		}
	}
}

TEST_F(HealedLinkTest, WhatWasDoneBehindABrokenLinkIsDoneOnceAndTold)
{
	const server::Item pack{99, 221060002, 3}, bouquet{99, 226060001, 5};
	logIn();
	server().player("player")->give({pack, bouquet});
	wait(0.5);
	// Counted after the gift, so the checks below hold whatever the lord owned before.
	int64_t packs = count(pack), bouquets = count(bouquet);

	gUIMgr->showBox("PlayerHeadChoose", Value::table({{"itemID", pack.id}}));
	wait(0.5);
	tapAndLose("PlayerHeadChoose/btnUse", "itemUse");
	EXPECT_TRUE(waitFor("GetItemViewNew")) << "opened";
	// This is the server's own count. A client that asked a second time after the break, and was
	// served again, would leave packs - 2.
	EXPECT_EQ(count(pack), packs - 1);
	wait(3);
	EXPECT_FALSE(isShown("PlayerHeadChoose"));
	tapBeside();

	Sample::of("VisitAssignView").front().open();
	wait(1);
	tapAndLose("btnBeginVisit", "visitAssign");
	EXPECT_TRUE(waitFor("VisitOnceRewardView")) << "paid";
	EXPECT_EQ(count(bouquet), bouquets - 1);
	gUIMgr->closeAll();
	if (waitFor("PartnerTipBackgroundView", 2)) // a family that the visit has brought closer
		gUIMgr->closeAll();

	gGamePlay->startBattle_Duel(Value::table({{"duelID", ctrl<DuelCtrl>().getDailyDuelID()}}));
	ASSERT_TRUE(waitFor("DuelBattleView"));
	wait(4);
	tap("btnAutoFight");
	ASSERT_TRUE(waitFor("btnBattleSkip"));
	tapAndLose("btnBattleSkip", "duelSkip");
	ASSERT_TRUE(waitFor("DuelSettlementView", 20)) << "won";
	EXPECT_FALSE(isShown("DuelSettlementView/labelNoneReward"));
	gGamePlay->stopBattle_Duel({});
	wait(1);

	gUIMgr->showBox("PlayerHeadChoose", Value::table({{"itemID", pack.id}}));
	wait(0.5);
	// This time the refusal is what gets lost. It still has to reach the lord as a tip, the box
	// stays open for another try, and the count remains where the first use left it.
	tapAndLose("PlayerHeadChoose/btnUse", "itemUse", "NOT_ENOUGH");
	ASSERT_TRUE(waitFor("PromptStationTip")) << "refused";
	EXPECT_EQ(text("PromptStationTip"), "You don't have enough for that.");
	EXPECT_TRUE(isShown("PlayerHeadChoose"));
	EXPECT_EQ(count(pack), packs - 1);
}

// The login tells the new day, and the answer that was lost comes behind it.
TEST_F(HealedLinkTest, AnAnswerOfYesterdayTakesNothingFromToday)
{
	constexpr int64_t day = 86400;
	logIn();
	ASSERT_EQ(server::obey(server(), "finishAllCycleQuest"), "");
	wait(1);
	auto &shop = ctrl<ShopCtrl>();
	auto &tasks = ctrl<CycleQuestCtrl>();
	auto loseAtMidnight = [&](const char *request, const std::function<void()> &ask) {
		// Moves the clock to the last second of the day. At one hour past midnight that is 86400 -
		// 1 - 3600 = 82799 seconds; in the last second itself it is 0.
		server().pass(double(day - 1 - server().world().now() % day));
		server().add({.request = request, .isCut = true});
		// With one second of the day left, holding back the login puts it on the new day, while
		// the request was still made on the old one.
		server().add({.request = "loginauth", .late = 3});
		ask();
		wait(12);
	};
	// Every task is finished, so the claim empties the list of yesterday. The new day brings a
	// full one, which the late answer must leave alone.
	size_t open = tasks.getTaskList().size();
	loseAtMidnight("cycleQuestReward", [&] { tasks.reqGetAllReward(); });
	EXPECT_EQ(tasks.getTaskList().size(), open);

	int free = shop.countFree(0);
	ASSERT_GT(free, 0);
	// Only the first free goods found are bought, as the return ends the test after their check.
	// The shelf is a copy held by the loop, so that the reference to the goods stays valid while
	// the shop changes beneath it.
	for (int number = 1; number < 9; number++)
		for (const ShopCtrl::Shelf shelf = shop.getShelf(number); const ShopCtrl::Goods &goods : shelf.goods)
			if (goods.isFree() && free == shop.countFree(0)) {
				loseAtMidnight("shopBuy", [&] { shop.reqBuy(shelf, goods); });
				EXPECT_EQ(shop.countFree(0), free);
				return;
			}
}

TEST_F(HealedLinkTest, ALevelThatIsToldAgainIsCelebratedOnce)
{
	logIn();
	std::vector<size_t> things;
	// The first round tells the level once and the second tells it twice in a row; both must leave
	// the same number of things to celebrate.
	for (int times : {1, 2}) {
		for (int i = 0; i < times; i++)
			server().push("playerLevelSync", Value::table({{"level", 32}, {"exp", 0}, {"before", 30}}));
		wait(0.05);
		things.push_back(ctrl<RewardCtrl>().takeLevelReward().size());
	}
	// Without this, two empty rewards would pass as equal.
	EXPECT_GT(things[0], 0u);
	EXPECT_EQ(things[1], things[0]);
}

TEST_F(HealedLinkTest, WhoComesBackOverTheLoginHearsNothingOfWhatWasAskedBefore)
{
	logIn();
	int answers = 0, code = 0;
	server().add({.request = "academyBuyPos", .isCut = true});
	// The login that should heal the link is refused, so the request stays open: neither answered
	// nor given up.
	server().add({.request = "loginauth", .error = "12"});
	gGameServer->request(*gUIMgr, "academyBuyPos", Value::table(), [&](const Value &, int of) { answers++, code = of; });
	wait(3);
	EXPECT_EQ(answers, 0) << "it may still come";
	gApp->setGround(MyApp::Ground::background);
	client->sleep(1802); // beside the question whether to try again
	gApp->setGround(MyApp::Ground::foreground);
	wait(1);
	tap("CommonSysMsgBox/btnDefine");
	ASSERT_TRUE(waitFor("btnStart"));
	// Only now, back at the start, is the request ended, and it is told that the link was lost.
	// The count after the next login shows that the callback isn't called a second time.
	EXPECT_EQ(code, MsgCenter::linkLost);
	wait(1); // the box fades
	logIn();
	wait(2);
	EXPECT_EQ(answers, 1);
}

TEST_F(HealedLinkTest, ADuelGoesOnWhileTheLoginTakesLong)
{
	logIn();
	auto &duels = ctrl<DuelCtrl>();
	int duelID = duels.getDailyDuelID();
	gGamePlay->startBattle_Duel(Value::table({{"duelID", duelID}}));
	ASSERT_TRUE(waitFor("DuelBattleView"));
	wait(4);
	tap("btnFight");
	wait(0.3); // the blow has been booked, and is still shown
	auto power = duels.getPower(duelID);
	server().add({.request = "loginauth", .late = 8, .times = 0});
	server().dropAfter(0);
	// Shorter than the delay of 8, so the two checks below fall in the time when the login is
	// still unanswered.
	wait(7);
	EXPECT_FALSE(isShown("DuelBattleDefeatView")) << "five heroes are rested";
	EXPECT_TRUE(duels.getPower(duelID) == power);
	server().clearFaults();
	wait(15);
	// The login is through by now, and it must neither take back the blow nor book it again.
	EXPECT_TRUE(duels.getPower(duelID) == power);
	tap("btnFight");
	wait(6);
	// A further blow changes the power, which shows that the duel goes on and that the equal
	// readings before weren't just a value that never moves.
	EXPECT_FALSE(duels.getPower(duelID) == power);
	gGamePlay->stopBattle_Duel({});
}
