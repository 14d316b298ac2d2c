/*
 * Sends the academy's requests straight to its controller and checks the messages that follow. The
 * listeners append what they hear to one string, so the order of the messages is tested as well.
 * In an entry such as "2:3" the seat comes first and its new state second. Each test alternates
 * requests with news(), which hands over what has been heard since the last call.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/common/helpers/settings.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "support/Game.h"

using namespace game;

namespace {

constexpr int Ember = 200100001, Rime = 200100002, Willow = 200100005;

// Requests and their messages, without screens.
struct AcademyCtrlTest : test::Game {
	void SetUp() override
	{
		logIn();
		Value rules = server().world().table("academy_variable")[1]; // shared
		// A minute is short enough to wait out; the tests count on this length.
		rules.set("academyTime", 60);
		hear();
	}
	void hear()
	{
		listen(scope, "MESSAGE_ACADEMY_SEAT_STATE_CHANGE",
			   [this](const Value &m) { heard += m["pos"].toText() + ":" + m["state"].toText() + " "; });
		for (const char *name : {"SET_HERO", "QUICK_SET", "GET_AWARD", "TOUR", "TOUR_OVER"})
			listen(scope, "MESSAGE_ACADEMY_" + std::string(name),
				   [this, name](const Value &) { heard += std::string(name) + " "; });
	}
	std::string news()
	{
		wait(0.2);
		// The string is emptied as it is returned; otherwise old messages would turn up in the
		// next check.
		return std::exchange(heard, {});
	}
	AcademyCtrl &academy() { return ctrl<AcademyCtrl>(); }

	engine::Scope scope;
	std::string heard;
};

} // namespace

TEST_F(AcademyCtrlTest, AHeroReadsAndBringsKnowledge)
{
	EXPECT_EQ(academy().getEmptyPos(), (std::vector{1, 2}));
	int64_t before = ctrl<CouncilCtrl>().getMinisterLevel(Willow);
	academy().reqAcademyStartReadBook(2, Willow);
	EXPECT_EQ(news(), "2:3 SET_HERO ");
	EXPECT_EQ(academy().getHeroStudyState(Willow), AcademyCtrl::studyState::reading);
	academy().reqAcademyStartReadBook(2, Rime);   // taken
	academy().reqAcademyStartReadBook(1, Willow); // busy
	academy().reqAcademyStartReadBook(3, Rime);   // not bought yet
	EXPECT_EQ(news(), "");

	wait(61);
	EXPECT_EQ(news(), "2:4 ");
	// A finished book still holds its seat until it is collected, so one of the two is empty.
	EXPECT_EQ(academy().getEmptySeatCount(), 1);
	academy().reqAcademyQuickEndReadBook();
	EXPECT_EQ(news(), "2:0 GET_AWARD ");
	EXPECT_EQ(ctrl<CouncilCtrl>().getMinisterLevel(Willow), before + 1); // a minute's
}

TEST_F(AcademyCtrlTest, FinishedAtOnceForCrystalsOrGivenUp)
{
	academy().reqAcademyQuickStartReadBook({{1, Ember}, {2, Rime}});
	EXPECT_EQ(news(), "1:3 2:3 QUICK_SET ");
	academy().reqAcademyPromptlyOver(1);
	EXPECT_EQ(news(), "1:4 ");
	EXPECT_EQ(academy().getSeatState(1), AcademyCtrl::seatState::complete);
	// Asked by hero, the same seat is not complete even though it was paid for, so the two queries
	// can't replace each other.
	EXPECT_EQ(academy().getSeatStateByHeroID(Ember), AcademyCtrl::seatState::patched); // by the time alone
	academy().requestAcademyCancelRead(2);
	EXPECT_EQ(news(), "2:0 ");
	academy().reqAcademyEndReadBook(1);
	EXPECT_EQ(news(), "1:0 GET_AWARD ");
}
