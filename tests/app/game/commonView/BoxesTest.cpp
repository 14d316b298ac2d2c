/*
 * Opens the common boxes, presses them as a player would and checks who is told what. The
 * fixture's callbacks add a word to heard, so one string shows which answers came, in which order
 * and how often. Boxes take time to open and close, hence the waits of half a second; where a wait
 * is left out, the test is about what happens while a box is still closing or what is heard at
 * once. The callbacks are bound to a scope and are silent once it has gone.
 */
#include "app/common/localized/i18n.h"
#include "app/game/commonView/boxes/CommonCheckTip.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/CommonSysMsgBox.h"
#include "app/game/commonView/boxes/ItemBuyTip.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "engine/draw/Sprite.h"
#include "server/ResourceEnum.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct BoxesTest : test::Screens {
	CommonMsgTip::Question question()
	{
		return {.msg = "Go?",
				.callBack = [this] { heard += "yes "; },
				.cancelHandler = [this] { heard += "no "; },
				.closeHandler = [this] { heard += "closed "; }};
	}
	std::string heard;
	// Declared after heard and so destroyed before it: the callbacks bound to this scope end while
	// the string they write to still exists.
	engine::Scope screen;
	const engine::Point beside{320, 1000};
};

// A box that doesn't guard its button by itself.
struct ProbePayment : touchPanel {
	explicit ProbePayment(engine::Node &layout) : touchPanel(layout)
	{
		for (const char *button : {"btnPay", "btnPayToo"})
			child<engine::Button>(button)->setClickCallback([this] {
				paid++;
				closePanel();
			});
	}
	// Shared by all boxes of this type and not set back when a new one opens, which is why the
	// tests count on from the earlier value.
	static inline int paid = 0;
};
// Makes the panel known under this name before the tests run, so that showBox can open it by the
// name alone.
const Screen<ProbePayment> payment{"ProbePayment"};

} // namespace

TEST_F(BoxesTest, ABoxThatIsClosingCantBePressedAgain)
{
	engine::layouts().define("ProbePayment",
							 "ProbePayment\n  Button btnPay center 200x80\n  Button btnPayToo center,middle+100 200x80\n");
	for (int opened = 1; opened < 3; opened++) {
		gUIMgr->showBox("ProbePayment");
		wait(0.5);
		tap("btnPay");
		tap("btnPay");
		EXPECT_EQ(ProbePayment::paid, opened);
		wait(0.5);
	}

	// nor by another finger, on another button
	gUIMgr->showBox("ProbePayment");
	wait(0.5);
	// {100, 40} is the middle of a 200x80 button. This makes sure that the points for the raw
	// touches below really lie on the buttons.
	EXPECT_EQ(actor().find("btnPay")->toWorld({100, 40}), engine::director().screen().centre());
	int before = ProbePayment::paid;
	std::vector<engine::Point> buttons;
	for (const char *name : {"btnPay", "btnPayToo"})
		buttons.push_back(actor().find(name)->toWorld({100, 40}));
	// Both fingers are down before either is lifted. When the first one pays and closes the box,
	// the second has already begun its press on the other button and must still come to nothing.
	for (auto phase : {engine::TouchPhase::began, engine::TouchPhase::ended})
		for (int finger : {0, 1})
			engine::director().touches().touch(finger, phase, buttons[size_t(finger)]);
	EXPECT_EQ(ProbePayment::paid, before + 1);
}

TEST_F(BoxesTest, ATapBesideABoxClosesItAndOneOnItDoesnt)
{
	gUIMgr->showBox("NotAvailableView");
	wait(0.5);
	tap(engine::director().screen().centre());
	wait(0.5);
	EXPECT_TRUE(isShown("NotAvailableView"));
	tap(beside);
	wait(0.5);
	EXPECT_FALSE(isShown("NotAvailableView"));

	gUIMgr->showBox("InvitationAcceptView"); // in which one writes: the first tap only puts the keyboard away
	wait(0.5);
	tap("editboxNewName");
	engine::director().touches().key({.text = "ABC"});
	// The keyboard takes the first tap, so the box stays; the second tap finds no keyboard and
	// closes it.
	for (bool stays : {true, false}) {
		tap(beside);
		wait(0.5);
		EXPECT_EQ(isShown("InvitationAcceptView"), stays);
	}
}

TEST_F(BoxesTest, AQuestionIsAnsweredOnce)
{
	struct Way {
		std::string name;
		std::function<void()> go;
		std::string heard;
	};
	// The extra taps land on a box that is already closing and must add nothing. In the last way
	// the tap on the text has no effect, and it is going back that closes the box.
	for (auto &way : std::vector<Way>{{"confirm", [&] { tap("btnDefine"), tap("btnDefine"); }, "yes closed "},
									  {"cancel", [&] { tap("btnCancel"), tap("btnDefine"); }, "no closed "},
									  {"cross", [&] { tap("btnClose"); }, "closed "},
									  {"beside", [&] { tap(beside); }, "closed "},
									  {"the box itself", [&] { tap("labDescribe"), gUIMgr->navigateBack(); }, "closed "}}) {
		heard = {};
		showCommonMsgTip(screen, question());
		wait(0.5);
		way.go();
		wait(0.5);
		// An answer comes before the word that the box has closed, and a box closed without an
		// answer gives just that word.
		EXPECT_EQ(heard, way.heard) << way.name;
		EXPECT_FALSE(isShown("CommonMsgTip")) << way.name;
	}
}

TEST_F(BoxesTest, NobodyIsToldWhoHasGone)
{
	auto asker = std::make_unique<engine::Scope>();
	showCommonMsgTip(*asker, question());
	wait(0.5);
	// The box outlives the one who asked; its button still works, but neither "yes" nor "closed"
	// may be heard.
	asker.reset();
	tap("btnDefine");
	wait(0.5);
	EXPECT_EQ(heard, "");
}

TEST_F(BoxesTest, WhoCantPayIsSentForMore)
{
	auto options = question();
	options.costTab = Value::list({3, 10003, 5});
	auto box = showCommonMsgTip(screen, options);
	wait(0.5);
	// The button is only greyed, not switched off: pressing it closes the box without a "yes".
	EXPECT_FALSE(box->child<engine::Button>("btnDefine")->isBright());
	tap("btnDefine");
	wait(0.5);
	EXPECT_EQ(heard, "closed ");
	// The same price as a table with names instead of a list of type, id and count; with a count
	// of 0 it can be paid.
	options.costTab = Value::table({{"type", 3}, {"id", 10003}, {"count", 0}});
	box = showCommonMsgTip(screen, options);
	wait(0.5);
	for (int count : {5, 0}) { // the price has changed
		box->updateCostNum(Value::list({3, 10003, count}));
		EXPECT_EQ(box->child<engine::Button>("btnDefine")->isBright(), count == 0);
	}
	tap("btnDefine");
	// Read without a wait, so the second "closed" hasn't come yet: the consent is told at once,
	// the closing later.
	EXPECT_EQ(heard, "closed yes ");
}

TEST_F(BoxesTest, TheBoxGrowsWithItsTextAndOnlyAsItMust)
{
	auto box = showCommonMsgTip(screen, {.msg = "short", .showBtnMask = true});
	EXPECT_EQ(box->child("nodeWindow")->getContentSize().height, 352);
	std::string text;
	for (int i = 0; i < 60; i++)
		text += "many words ";
	// The open box is used again, so box stays good for all three calls and nothing of an earlier
	// question may remain in it.
	showCommonMsgTip(screen, {.msg = text, .tipType = CommonDef::CommonTipType::Ok, .okRes = {"btn_red"}, .showBtnMask = true});
	auto picture = [&] {
		return box->child<engine::Button>("btnDefine")->getRenderer(engine::Button::normal)->getSpriteFrame()->name;
	};
	EXPECT_EQ(picture(), "btn_red");
	double content = box->child("nodeContent")->getContentSize().height;
	// The content's height and 184 points around it: content of 200 would give a window of 384.
	// Short texts stay at the least height of 352.
	EXPECT_EQ(box->child("nodeWindow")->getContentSize().height, 76 + content + 68 + 40);
	wait(0.5);
	EXPECT_FALSE(isShown("btnCancel"));
	// With showBtnMask a tap beside doesn't close the box, so the player has to use its button.
	tap(beside);
	wait(0.5);
	EXPECT_TRUE(isShown("CommonMsgTip"));
	showCommonMsgTip(screen, {.msg = "short again"});
	EXPECT_EQ(box->child("nodeWindow")->getContentSize().height, 352);
	EXPECT_EQ(picture(), "btn_green");
}

TEST_F(BoxesTest, WhoHasPaidMayBeAskedForMore)
{
	const Cost nothing{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, 0};
	auto askAgain = [&] { gUIMgr->showBox<ItemBuyTip>({.cost = nothing, .msg = "And another?"}); };
	// The handler opens a box of the same kind while the first is on its way out; the closing of
	// the first mustn't take the new one with it.
	gUIMgr->showBox<ItemBuyTip>({.cost = nothing, .msg = "One?", .handler = {screen, askAgain}});
	wait(0.5);
	tap("ItemBuyTip/btnDefine");
	wait(0.5);
	EXPECT_EQ(text("ItemBuyTip/labDescribe"), "And another?");
}

TEST_F(BoxesTest, AFlowWaitsForTheAnswer)
{
	std::string answers;
	auto ask = [&](const std::string &name) {
		// The name is captured by value, as ask returns long before the flow gets its answer.
		gUIContext->call(name, [&answers, name](Context &c) -> Flow<> {
			auto question = tabShowCommonMsgTip({.msg = Value(name)});
			int answer = co_await c.call("ask", question);
			answers += name + std::to_string(answer) + " ";
		});
	};
	ask("a");
	wait(0.5);
	ask("b"); // takes its place
	wait(0.5);
	// Being replaced counts as an answer, 2, so the first flow goes on instead of waiting for
	// ever. Consent is 1.
	EXPECT_EQ(answers, "a2 ");
	tap("btnDefine");
	wait(0.5);
	EXPECT_EQ(answers, "a2 b1 ");
	ask("c");
	wait(0.5);
	// A stopped flow takes its question off the screen and doesn't go on to add an answer.
	gUIContext->stop("c");
	wait(0.5);
	EXPECT_EQ(answers, "a2 b1 ");
	EXPECT_FALSE(isShown("CommonMsgTip"));
}

TEST_F(BoxesTest, TheTickIsToldWithTheConsent)
{
	// No tap, one and two: the second takes the tick off again. The last round also shows that a
	// new box starts without the tick of the one before.
	for (int taps = 0; taps < 3; taps++) {
		showCommonCheckTip(screen, {.describe = "Go?", .toggleTxt = "not again", .callBack = [this](bool ticked) {
										heard += ticked ? "ticked " : "plain ";
									}});
		wait(0.5);
		for (int i = 0; i < taps; i++)
			tap("layoutCheck");
		tap("btnDefine");
		tap("btnDefine");
		wait(0.5);
	}
	EXPECT_EQ(heard, "plain ticked plain ");
}

TEST_F(BoxesTest, TheSystemBoxClosesByItsButtonsAndTheLinksReturn)
{
	CommonSysMsgBox::Args args{.btnYesData = CommonSysMsgBox::BtnData{{}, {screen, [this] { heard += "yes "; }}}};
	auto show = [&] { gUIMgr->show<CommonSysMsgBox>(args, UIType::SysBox); };
	show();
	wait(0.5);
	EXPECT_FALSE(isShown("btnCancel"));
	tap(beside);
	// Neither a tap beside nor going back closes this box; navigateBack says so with false.
	EXPECT_FALSE(gUIMgr->navigateBack());
	wait(0.5);
	tap("btnDefine");
	wait(0.5);
	EXPECT_EQ(heard, "yes ");
	EXPECT_FALSE(isShown("CommonSysMsgBox"));
	show();
	wait(0.5);
	gUIMgr->restore();
	wait(0.5);
	EXPECT_FALSE(isShown("CommonSysMsgBox"));
}

TEST_F(BoxesTest, TheVeilStaysUntilTheLastWaitHasEnded)
{
	showCommonMsgTip(screen, question());
	wait(0.5);
	// For the first 0.5 seconds the veil can't be seen but already stops touches, so the press on
	// the box below goes unheard.
	gLoadingMgr->showLoading({.tag = "Request1", .innerDelay = 0.5});
	wait(0.4);
	EXPECT_EQ(actor().find("CommonLoading")->find("nodeMain")->getOpacity(), 0);
	tap("btnDefine"); // stopped by the veil
	// This second wait begins at about 0.4 seconds and ends by itself at about 2.4. The veil is
	// looked for at 1.5, with the first wait closed, and again at 2.5.
	gLoadingMgr->showLoading({.tag = "Matching", .timeOut = 2});
	wait(0.1);
	EXPECT_EQ(actor().find("CommonLoading")->find("nodeMain")->getOpacity(), 255);
	EXPECT_FALSE(gUIMgr->navigateBack());
	gLoadingMgr->closeLoading("Request1");
	wait(1);
	EXPECT_TRUE(isShown("CommonLoading"));
	wait(1);
	EXPECT_FALSE(isShown("CommonLoading"));
	EXPECT_FALSE(gLoadingMgr->isShow());
	EXPECT_EQ(heard, "");
	tap("btnDefine");
	EXPECT_EQ(heard, "yes ");

	gLoadingMgr->showLoading();
	EXPECT_TRUE(isShown("CommonLoading")); // the same one from the cache
	gLoadingMgr->clearLoading();
}

TEST_F(BoxesTest, TheRewardSaysWhatItIs)
{
	auto options = question();
	options.rewardItem = {.icon = "icon_wheat", .num = 5, .tipTitle = 120102, .tipDesc = 120202};
	showCommonMsgTip(screen, options);
	wait(0.5);
	tap("nodeRewardTip");
	wait(0.3);
	EXPECT_EQ(text("ResourceTips/labTitle"), i18n(120102));
	// Looking at the reward's explanation is no answer to the question.
	EXPECT_EQ(heard, "");
}
