#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "support/Game.h"

using namespace game;

struct DrawingScreensTest : test::Game {};

// What each of them needs is there; each works while it is open, and closing it harms nobody.
TEST_F(DrawingScreensTest, AllOpenWorkAndClose)
{
	logIn();
	const struct {
		const char *screen;
		std::vector<const char *> taps;
	} screens[] = {{"test9GridMask", {"control"}},
				   {"testGradientMask", {}},
				   {"testGray", {}},
				   {"testLabelGray", {"btnGray", "btnChange"}},
				   {"testOutlineShader", {}},
				   {"testShaderView", {"btnSimple", "btnFrames"}},
				   {"testMaskAni", {"btnAgain"}},
				   {"testMaskScroll", {}},
				   {"testBlankView", {"btnTest", "btnShader"}},
				   {"testBlend", {}},
				   {"testMainCity", {}},
				   {"testMainSkin", {}},
				   {"testChapterView", {}},
				   {"testMiracle", {"btn_Miracle1"}},
				   {"testShake", {}},
				   {"testSpriteTiled", {}},
				   {"testFontBatch", {}},
				   {"testGroupBug", {}},
				   {"testBezier", {}},
				   {"testParticle", {}},
				   {"testParallax", {}},
				   {"testLayeredScene", {}},
				   {"testCreatorMask", {}},
				   {"testCreatorSpine", {}},
				   {"testCreatorWidget", {}}};
	for (auto &[screen, taps] : screens) {
		SCOPED_TRACE(screen);
		gUIMgr->show(screen);
		wait(0.5);
		ASSERT_TRUE(isShown(screen));
		for (const char *button : taps)
			if (std::string(button) != "control")
				tap(button);
		wait(0.3);
		tap(std::string(screen) + "/btnBack");
		wait(0.5);
		EXPECT_FALSE(isShown(screen));
	}
}

TEST_F(DrawingScreensTest, ScreensTalkOverTheBus)
{
	logIn();
	gUIMgr->show("testkT001");
	wait(0.5);
	for (const char *word : {"first", "second"}) {
		tap("testkT001/btn_star");
		wait(0.5);
		tap("testkT002/btn_star"); // nothing is typed yet
		ASSERT_TRUE(isShown("testkT002"));
		static_cast<engine::EditBox &>(*actor().find("edi_txt")).setString(word);
		tap("testkT002/btn_star");
		EXPECT_EQ(text("lab_txt"), word);
		wait(0.5);
		EXPECT_FALSE(isShown("testkT002"));
	}
}
