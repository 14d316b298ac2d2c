#include "app/MyApp/MyApp.h"
#include "support/Game.h"

namespace {

struct ClientTest : test::Game {};

} // namespace

TEST_F(ClientTest, FromTheFirstScreenToABoughtSeatAndAgainAfterARestart)
{
	for (int run = 0; run < 2; run++) {
		logIn();
		std::string price = run == 0 ? "100" : "200"; // the third seat, then the fourth
		EXPECT_EQ(text("resCRYSTAL"), run == 0 ? "5000" : "4900");
		tap("btnAcademy");
		wait(0.5);
		EXPECT_EQ(text("AcademyExpansionView/labConsumeNum"), price);
		tap("AcademyExpansionView/btnConfirm");
		wait(0.5);
		EXPECT_FALSE(isShown("AcademyExpansionView"));
		EXPECT_EQ(text("resCRYSTAL"), run == 0 ? "4900" : "4700");
		end();
		start();
	}
}

TEST_F(ClientTest, TheMainSceneIsBuiltAgain)
{
	wait(1);
	game::gApp->returnToMainScene4Dev();
	wait(1);
	logIn();
}
