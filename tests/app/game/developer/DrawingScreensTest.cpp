/*
 * Opens the screens that try out drawing, masks, fonts, touches and messages, uses their buttons,
 * and checks that they close again. The large table drives one common round of opening, tapping
 * and going back; the tests after it look at single behaviours, such as closing by a tap outside
 * or a second finger. Names of screens and buttons are the link to the game, so a renamed node has
 * to be renamed here too.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "support/Game.h"
#include "support/PanelButtons.h"

using namespace game;

struct DrawingScreensTest : test::Game {};

// (btn_Miracle2 stands where the window of testGray was.)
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
				   {"testMiracle", {"btn_Miracle2", "btnReward"}},
				   {"testShake", {}},
				   {"testSpriteTiled", {}},
				   {"testFontBatch", {}},
				   {"testGroupBug", {}},
				   {"testBezier", {}},
				   {"testParticle", {}},
				   {"testParallax", {}},
				   {"testLayeredScene", {}},
				   {"testSceneAnchor", {"btnTop", "btnBottom"}},
				   {"testBattleground", {}},
				   {"testItemPieces", {"btnStars", "btnMore"}},
				   {"testOlderControls", {"btnTools"}},
				   {"testCreatorMask", {}},
				   {"testCreatorSpine", {}},
				   {"testCreatorWidget", {}}};
	for (auto &[screen, taps] : screens) {
		SCOPED_TRACE(screen);
		gUIMgr->show(screen);
		wait(0.5);
		ASSERT_TRUE(isShown(screen));
		// The entry "control" is passed over, so test9GridMask is opened and closed without a tap
		// in between.
		for (const char *button : taps)
			if (std::string(button) != "control")
				tap(button);
		wait(0.3);
		// The path begins with the screen's name because the button has the same name on each of
		// these screens.
		tap(std::string(screen) + "/btnBack");
		wait(0.5);
		EXPECT_FALSE(isShown(screen));
	}
}

TEST_F(DrawingScreensTest, SomeCloseByATapBesideAll)
{
	logIn();
	for (const char *screen : {"testShaderView", "testBlankView", "testMiracle"}) {
		gUIMgr->show(screen);
		wait(0.5);
		// This point has to lie outside the contents of all three windows; a layout that grows
		// over it would break the test.
		actor().tap({320, 110});
		wait(0.5);
		EXPECT_FALSE(isShown(screen)) << screen;
	}
}

TEST_F(DrawingScreensTest, ASecondFingerDrawsNoRope)
{
	using engine::TouchPhase;
	logIn();
	gUIMgr->show("TestTinyRopeCut");
	wait(0.5);
	// Finger 1 goes down while finger 0 is still drawing and moves after finger 0 has been lifted.
	// Both move 50 to the right, so a stroke by finger 1 would be as long as the one that counts.
	const struct {
		int finger;
		TouchPhase phase;
		Point at;
	} touches[] = {{0, TouchPhase::began, {200, 500}}, {1, TouchPhase::began, {400, 500}}, {0, TouchPhase::moved, {250, 500}},
				   {0, TouchPhase::ended, {250, 500}}, {1, TouchPhase::moved, {450, 500}}, {1, TouchPhase::ended, {450, 500}}};
	for (auto &touch : touches) {
		engine::director().touches().touch(touch.finger, touch.phase, touch.at);
		wait(0.1);
	}
	int ropes = 0;
	// Looks at the direct children of the stage; each one named "rope" adds 1.
	for (auto &child : actor().find("nodeStageRoot")->getChildren())
		ropes += child->getName() == "rope";
	EXPECT_EQ(ropes, 1);
}

// It lies over the game until it is closed, and takes fonts that it doesn't know.
TEST_F(DrawingScreensTest, FontsAreShownAndAdded)
{
	logIn();
	test::pressPanelButton(developer::CheatGroup::programmers, "Fonts of the device");
	wait(0.2);
	tap("Chalkduster");
	ASSERT_TRUE(isShown("fontTestCanvas_popMsgBox"));
	tap("字号");
	tap("内容");
	actor().tap({30, 300}); // beside its texts
	EXPECT_FALSE(isShown("fontTestCanvas_popMsgBox"));
	// Kept as a string of its own before the language changes, to show first that the text differs
	// and later that it has come back.
	const std::string english = i18n(610034);
	tap("中文"); // which nobody has translated the game into yet
	EXPECT_EQ(gConfig->getLanguage(), "zh-CN");
	EXPECT_NE(i18n(610034), english);
	tap("英文");
	EXPECT_EQ(i18n(610034), english);
	static_cast<engine::EditBox &>(*actor().find("inputFont")).setString("Mine");
	tap("insert");
	EXPECT_TRUE(engine::director().scene().find("Mine"));
	tap("close");
	EXPECT_FALSE(isShown("fontTestCanvas"));
	EXPECT_TRUE(isShown("MainCityView"));
}

TEST_F(DrawingScreensTest, ScreensTalkOverTheBus)
{
	logIn();
	gUIMgr->show("testkT001");
	wait(0.5);
	// The second round shows that the word still arrives after testkT002 has been closed and
	// opened anew, and that it replaces the first.
	for (const char *word : {"first", "second"}) {
		tap("testkT001/btn_star");
		wait(0.5);
		// With an empty field the button must leave the screen open; with a word typed in, the
		// same button sends it and closes the screen.
		tap("testkT002/btn_star"); // nothing is typed yet
		ASSERT_TRUE(isShown("testkT002"));
		static_cast<engine::EditBox &>(*actor().find("edi_txt")).setString(word);
		tap("testkT002/btn_star");
		EXPECT_EQ(text("lab_txt"), word);
		wait(0.5);
		EXPECT_FALSE(isShown("testkT002"));
	}
}
