#include "app/common/read/characterPlotRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/characterPlotCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/text/Label.h"
#include "support/Game.h"
#include "support/Stages.h"

#include <algorithm>
#include <cctype>

using namespace game;

namespace {

// Screens that stay open while the link breaks say the same when it is back.
struct HealedLinkTest : test::Game {
	static void collect(const Node &on, std::vector<std::string> &texts)
	{
		for (const auto &child : on.getChildren()) {
			if (!child->isVisible() || child->getName() == "labTalk" ||
				child->getName() == "lblStorage") // they change by themselves
				continue;
			auto label = dynamic_cast<const engine::Label *>(child.get());
			std::string text = label ? label->getString() : "";
			bool isClock = text.find(':') != std::string::npos || text.ends_with('s') || text.ends_with(" ago") ||
						   (text.size() > 1 && text.ends_with('m') && std::isdigit(text[text.size() - 2]));
			if (!text.empty() && !isClock)
				texts.push_back(child->getName() + " " + text);
			if (child->getName() == "nodeHint")
				texts.push_back("a dot on " + on.getName());
			collect(*child, texts);
		}
	}
	static std::vector<std::string> says(const basePanel &view)
	{
		std::vector<std::string> texts;
		collect(view.node, texts);
		std::sort(texts.begin(), texts.end());
		return texts;
	}
	void cutLink()
	{
		server().dropAfter(0);
		wait(12);
	}
	void saysTheSame(const char *name, const UIMgr::ViewPtr &view)
	{
		ASSERT_TRUE(view) << name;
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
							 "MultipleTaskView"})
		saysTheSame(page, gUIMgr->show(page));
	for (const char *box : {"AllianceDuelActivityView",
							"AllianceDuelInspireView",
							"AllianceDuelAttackDetailView",
							"AllianceDuelPowerChestView",
							"AllianceDuelDailyChestView",
							"AllianceBossInfoView",
							"AllianceMemberView",
							"AllianceGiftView",
							"FriendApplyView",
							"CompetitionDairyView",
							"CompetitionReportView",
							"CompetitionRankRewardView",
							"SettingMainView",
							"VisitMailView",
							"CouncilRewardView",
							"AcademyBuildPreView",
							"RoleView",
							"ActivitySchedule",
							"MythTitanNoticeView",
							"SubscribeNewMainView"})
		saysTheSame(box, gUIMgr->showBox(box));
	saysTheSame("HeroHandbookDetail", gUIMgr->showBox("HeroHandbookDetail", Value::table({{"heroID", ember}})));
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
	wait(7);
	EXPECT_FALSE(isShown("DuelBattleDefeatView")) << "five heroes are rested";
	EXPECT_TRUE(duels.getPower(duelID) == power);
	server().clearFaults();
	wait(15);
	EXPECT_TRUE(duels.getPower(duelID) == power);
	tap("btnFight");
	wait(6);
	EXPECT_FALSE(duels.getPower(duelID) == power);
	gGamePlay->stopBattle_Duel({});
}
