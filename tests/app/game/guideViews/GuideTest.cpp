#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/play/Newcomer.h"
#include "support/Game.h"

struct GuideTest : test::Game {};

// Two seats, the first of which is taken: she is led to the other one, and told the next time that there is none.
TEST_F(GuideTest, TheAcademysGuideEndsWhateverSeatsAreTaken)
{
	logIn();
	game::ctrl<game::AcademyCtrl>().reqAcademyStartReadBook(1, 200100045);
	wait(1);
	for (int free : {1, 0}) {
		ASSERT_EQ(game::ctrl<game::AcademyCtrl>().getEmptySeatCount(), free);
		ASSERT_TRUE(game::gGameGuide->startTriggerGuide(2039));
		game::Newcomer newcomer(actor());
		std::string last;
		for (int step = 0; step < 12 && game::gGameGuide->hasGuide(); step++) {
			last = newcomer.doAsTold();
			wait(1);
		}
		EXPECT_FALSE(game::gGameGuide->hasGuide());
		EXPECT_EQ(last, free ? "follows" : "listens");
	}
}
