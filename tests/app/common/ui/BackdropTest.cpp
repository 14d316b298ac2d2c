#include "app/common/ui/BlurBackground.h"
#include "support/Screens.h"

using namespace game;

struct BackdropTest : test::Screens {};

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
