/*
 * Checks that a refresh asked for while two plays are running waits until both handles are
 * released, and then shows just once.
 */
#include "app/common/ui/Presentation.h"
#include "support/Screens.h"

using PresentationTest = test::Screens;

TEST_F(PresentationTest, WhatPlaysSideBySideEndsInOneShow)
{
	auto owner = engine::make<engine::Node>();
	int shown = 0;
	game::Presentation screen{*owner, [&] { shown++; }};
	auto first = screen.play(), second = screen.play();
	screen.refresh();
	second.reset();
	wait(0.1);
	EXPECT_EQ(shown, 0) << "one plays still";
	first.reset();
	wait(0.1);
	EXPECT_EQ(shown, 1);
}
