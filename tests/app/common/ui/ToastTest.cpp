/*
 * Checks the short messages that appear over the screen: their size, how one replaces another, how
 * several follow each other, and how won items are shown. The tests call the global functions, let
 * time pass and look for the tips by node name. A tip handles one message after another with the
 * same nodes, so size and icon have to be right again after each change.
 */
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/commonPromptTip.h"
#include "app/common/ui/msgTip.h"
#include "support/Screens.h"

using namespace game;

struct ToastTest : test::Screens {};

TEST_F(ToastTest, GrowsWithItsMessageUpToAPoint)
{
	auto tip = commonPromptTip::create();
	tip->addToCurrentScene();
	auto height = [&] { return tip->node.find("Image_1")->getContentSize().height; };
	auto message = tip->child<engine::Label>("Text_message");
	auto words = [](int count) {
		std::string text;
		while (count-- > 0)
			text += "word ";
		return text;
	};

	tip->showTip("Done");
	EXPECT_EQ(height(), 49);
	tip->showTip(words(20));
	EXPECT_EQ(message->getContentSize().width, 450);
	// The frame adds 23 to the text. It stops at 123, or at 83 with an icon, however many words
	// there are.
	EXPECT_EQ(height(), message->getContentSize().height + 23);
	tip->showTip(words(200));
	EXPECT_EQ(height(), 123);
	tip->showTip(words(200), {.icon = "icon_crystal"});
	EXPECT_EQ(height(), 83);
	EXPECT_EQ(tip->child("Image_IconBg")->getChildren().size(), 1u);
	tip->showTip("Done");
	EXPECT_EQ(height(), 49);
	EXPECT_FALSE(isShown("Image_IconBg"));
}

TEST_F(ToastTest, TheNextMessageTakesTheLastOnesPlace)
{
	ZadaDShowMsgTip("One");
	wait(0.5);
	engine::Ref<engine::Node> first = actor().find("PromptStationTip");
	ZadaDShowMsgTip("Two");
	EXPECT_EQ(text("PromptStationTip"), "Two");
	EXPECT_EQ(actor().find("PromptStationTip"), first);
	wait(1.5);
	// Two seconds have passed since "One" and 1.5 since "Two". The tip is gone 1.8 seconds after a
	// message, so without a new start it would be missing here.
	EXPECT_TRUE(isShown("PromptStationTip")) << "its time begins anew";
	wait(0.3);
	EXPECT_FALSE(isShown("PromptStationTip"));

	ZadaDSwitchMsgTipOff();
	ZadaDShowMsgTip("Three");
	ZadaDShowFloatTip("Three");
	EXPECT_FALSE(isShown("Text_message"));
	ZadaDSwitchMsgTipOn();
}

TEST_F(ToastTest, SeveralRiseOneAfterAnother)
{
	// Joins the texts of the tips in the order of the scene's children. Each message is one
	// character long, so the length is also the number of tips.
	auto shown = [] {
		std::string all;
		for (auto &node : engine::director().scene().getChildren())
			if (auto tip = node->has<commonPromptTip>())
				all += tip->child<engine::Label>("Text_message")->getString();
		return all;
	};
	for (const char *message : {"1", "2", "3", "4", "5", "6", "7"})
		ZadaDShowFloatTip(message);
	EXPECT_EQ(shown(), "1");
	std::string seen;
	for (int i = 0; i < 40; i++) {
		wait(0.05);
		// Notes the newest tip whenever it changes. An older one that leaves doesn't alter the
		// last character.
		if (std::string now = shown(); !now.empty() && (seen.empty() || seen.back() != now.back()))
			seen += now.back();
		EXPECT_LE(shown().size(), 6u);
	}
	EXPECT_EQ(seen, "1234567");
	EXPECT_EQ(shown(), "");
}

TEST_F(ToastTest, WhatIsWonShowsInItsParentOrInTheMiddle)
{
	auto parent = engine::make<engine::Node>();
	engine::director().scene().addChild(parent);
	std::vector<ItemInfo> won;
	// Different counts, so that the text tells which of the three is being shown.
	for (int64_t count : {5, 6, 7})
		won.push_back(ItemInfo::from(Value::list({2, 10002, count})));
	ZadaDShowCustomMsgTip(won, {.parent = parent});
	EXPECT_EQ(parent->getChildren().size(), 1u);
	EXPECT_EQ(text("labAddVal"), "+5");
	parent->removeFromParent();
	wait(0.2);
	EXPECT_EQ(text("ShowTipParent"), "+6") << "its parent has gone";
	ZadaDRemoveCustomMsgTip();
	wait(0.5);
	EXPECT_EQ(text("ShowTipParent"), "") << "the third never comes";
}
