#include "app/common/ui/BlurBackground.h"
#include "app/common/ui/ScreenRoot.h"
#include "app/common/ui/touchPanel.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "support/Screens.h"

using namespace game;

struct BackdropTest : test::Screens {};

const Screen<basePanel> plain{"ProbePlain", "panelFull"};
const Screen<touchPanel> cover{"ProbeCover", "panelFull"};

namespace {

struct Witness : engine::Sprite { // of how it was drawn last
	using Sprite::Sprite;
	void draw(engine::Painter &painter, const engine::DrawState &state, bool changed) override
	{
		wasPainted = bool(getTexture());
		Sprite::draw(painter, state, changed);
	}
	bool wasPainted = false;
};

struct Greeting : basePanel { // a box comes with it
	explicit Greeting(engine::Node &layout) : basePanel(layout) { layout.addChild(witness); }
	void onShow(bool) override { gUIMgr->showBox("ProbeCover"); }
	engine::Ref<Witness> witness = engine::make<Witness>("icon_item_1.png");
};
const Screen<Greeting> greeting{"ProbeGreeting", "panelFull"};

} // namespace

TEST_F(BackdropTest, ABoxStandsOnThePageThatHasJustCome)
{
	engine::director().pictures().setPaintedBeside(true);  // as in a window
	double usual = std::exchange(ScreenRoot::longest, 60); // a busy machine paints slowly
	auto page = gUIMgr->show("ProbeGreeting");
	ScreenRoot::longest = usual;
	EXPECT_TRUE(static_cast<Greeting &>(*page).witness->wasPainted);
}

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
