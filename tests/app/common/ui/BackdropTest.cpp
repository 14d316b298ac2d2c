#include "app/common/ui/BlurBackground.h"
#include "app/common/ui/basePanel.h"
#include "support/Screens.h"

using namespace game;

struct BackdropTest : test::Screens {};

const Screen<basePanel> plain{"ProbePlain", "panelFull"};

TEST_F(BackdropTest, PicturesOfTheScreenCoverIt)
{
	engine::Size screen = engine::director().screen().realSize;
	for (auto [downScale, width] : {std::pair{4.0, screen.width / 4}, {0.5, screen.width}}) {
		auto picture = RenderTextureUtil::createBlurScreenshot(downScale);
		EXPECT_EQ(picture->getTexture()->width(), width);
		EXPECT_EQ(picture->box().width, screen.width);
		EXPECT_EQ(picture->box().height, screen.height);
	}
}

TEST_F(BackdropTest, OnlyThePictureOfAScreenReachesAcrossNotches)
{
	engine::director().setScreen({640, 1200}, {0, 0, 88, 68});
	auto screen = gUIMgr->show("ProbePlain");
	wait(0.5);
	auto ground = screen->child("Image_bg"), bar = screen->child("titleBar");
	EXPECT_EQ(ground->toWorld({0, 0}), engine::Point(0, 0));
	EXPECT_EQ(ground->getContentSize(), engine::Size(640, 1200));
	EXPECT_EQ(bar->toWorld({0, bar->getContentSize().height}).y, 1200 - 88);
}
