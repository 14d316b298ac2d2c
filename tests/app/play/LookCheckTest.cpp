/*
 * Feeds small layouts written as text to findLookFaults() and findSilentButtons() and checks what
 * they report about prices, clipped figures and buttons without a callback.
 */
#include "app/play/LookCheck.h"
#include "app/play/TouchCheck.h"
#include "engine/widget/Button.h"
#include "support/Screens.h"

using namespace game;

struct LookCheckTest : test::Screens {
	static engine::Ref<engine::Node> screenOf(const std::string &lines)
	{
		// The count gives every layout a name of its own, so one definition can't stand in for
		// another.
		static int number = 0;
		std::string name = "LookedAt" + std::to_string(++number);
		engine::layouts().define(name, name + "\n" + lines);
		return engine::loadLayout(name);
	}
	static std::vector<std::string> faultsOf(const std::string &lines) { return findLookFaults(*screenOf(lines)); }
};

TEST_F(LookCheckTest, YellowButtonsNameTheirPrice)
{
	EXPECT_EQ(faultsOf("  Button btnTake 100,100 style=yellow text=Take\n").size(), 1u);
	EXPECT_TRUE(faultsOf("  Button btnBuy 100,100 style=yellow text=$4.99\n").empty());
	EXPECT_TRUE(faultsOf("  btnBuy : priceButton 100,100 text=Buy\n    labPrice text=50\n").empty());
}

TEST_F(LookCheckTest, WhoStandsInABoxIsSeenWholeOrIsAPortrait)
{
	// A positive offset lifts the feet into the box: a height of 500 then holds the whole figure,
	// while 80 cuts the head off. At -60 the feet sink until only the head shows.
	auto inBox = [](const std::string &size, int feet) {
		return "  Panel box 320,500 " + size + " clip\n    Skeleton figure center,bottom+" + std::to_string(feet) +
			   " file=spine/action_hero_lord_holy_21 scale=0.3\n";
	};
	EXPECT_TRUE(faultsOf(inBox("500x500", 20)).empty());
	EXPECT_FALSE(faultsOf(inBox("500x80", 20)).empty()) << "without its head";
	EXPECT_TRUE(faultsOf(inBox("500x80", -60)).empty()) << "its head alone";
}

TEST_F(LookCheckTest, WhatOneSeesAsAButtonAnswers)
{
	auto screen = screenOf("  Button btnClose 100,100 style=close\n  Button btnMask fill picture=bg_transparent\n");
	// Only btnClose is reported; the transparent mask has no callback either, but nobody can see
	// it.
	EXPECT_EQ(findSilentButtons(*screen).size(), 1u);
	screen->find<engine::Button>("btnClose")->setClickCallback([] {});
	EXPECT_TRUE(findSilentButtons(*screen).empty());
}
