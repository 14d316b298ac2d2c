/*
 * Checks the queue that opens popups one after another once the player is logged in and no screen
 * is open. The popups here mostly just note their names, so the queue takes them as open until
 * closeDeque is called with their number. The order of the calls therefore matters: each part of
 * the first test builds on what the former one left waiting or open.
 */
#include "app/common/ui/uiDeque.h"
#include "support/Game.h"

#include "app/common/ui/UIMgr.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/game/gameFlow/UIContext.h"
#include "engine/base/Errors.h"
#include "support/Complaints.h"

using namespace game;

struct UiDequeTest : test::Game {};

TEST_F(UiDequeTest, PopupsWaitForTheIdleCityAndForOneAnother)
{
	engine::Scope feature;
	std::vector<std::string> opened;
	auto popup = [&](const char *name) { return [&opened, name](int) { opened.push_back(name); }; };
	int offer = gUiDeque->addPopup(feature, popup("offer"), uiDequeTypeTab::LIMITGIFT);
	EXPECT_FALSE(gUiDeque->addPopup(feature, popup("another offer"))) << "its band holds one";
	int level = gUiDeque->addPopup(feature, popup("level"), uiDequeTypeTab::LORDLVUP);
	EXPECT_TRUE(gUiDeque->addPopup(feature, popup("gift"), uiDequeTypeTab::SEVENGIFT));
	EXPECT_FALSE(gUiDeque->addPopup(feature, popup("level again"), uiDequeTypeTab::LORDLVUP));
	{
		// The scope ends before the login, and its popup goes with it: "level" is the first to
		// open later.
		engine::Scope gone;
		gUiDeque->addPopup(gone, popup("of a closed screen"), uiDequeTypeTab::AGREEMENT);
	}
	wait(3);
	EXPECT_TRUE(opened.empty()) << "at the login screen";

	logIn();
	wait(3);
	EXPECT_EQ(opened, (std::vector<std::string>{"level"})) << "the others wait until it closes";
	gUIMgr->showBox("NotAvailableView");
	gUiDeque->closeDeque(level);
	wait(3);
	EXPECT_EQ(opened.size(), 1u) << "a screen is open";
	gUIMgr->closeByName("NotAvailableView", true);
	wait(3);
	EXPECT_EQ(opened.back(), "gift");
	// The offer is still waiting here, so closing it takes it out of the queue, and its band is
	// free for the offer added below.
	gUiDeque->closeDeque(offer);
	gUiDeque->closeDeque(gUiDeque->lastOpened());
	wait(3);
	EXPECT_EQ(opened.size(), 2u);

	gUiDeque->addPopup(feature, popup("offer"));
	// The repeated name adds nothing: after the two news the offer is next, though it was added
	// before them.
	for (const char *name : {"a child", "another child", "a child"})
		gUiDeque->addNews(feature, name, popup(name));
	for (const char *name : {"a child", "another child", "offer"}) {
		wait(2);
		EXPECT_EQ(opened.back(), name);
		gUiDeque->closeDeque(gUiDeque->lastOpened());
	}
}

namespace {

// Fails while the screen is being opened, later than a callback that throws by itself.
struct BrokenNews : basePanel {
	using basePanel::basePanel;
	void onInit() { throw std::runtime_error("no such hero"); }
};
const Screen<BrokenNews> brokenNews{"ProbeBrokenNews", "NotAvailableView"};

} // namespace

TEST_F(UiDequeTest, APopupThatFailsLetsTheOthersOpen)
{
	test::expectComplaint("uncaught exception: no such hero");
	logIn();
	bool isOpened = false;
	engine::setErrorHandler([] {}); // as a player has it: the game goes on
	gUiDeque->addNews(*gUIContext, "broken", [](int) { throw std::runtime_error("no such event"); });
	showWhenIdle(*gUIContext, "ProbeBrokenNews");
	gUiDeque->addNews(*gUIContext, "good", [&](int) { isOpened = true; });
	wait(5);
	// The handler is set outside the fixture, so the test has to take it back itself.
	engine::setErrorHandler({});
	EXPECT_TRUE(isOpened);
}
