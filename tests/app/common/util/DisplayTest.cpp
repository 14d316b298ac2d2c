/*
 * Checks rich texts, the size of the scene for a wanted design size, and vertex arrays with and
 * without a window. Each test makes its own director, so no size or scene is carried over to the
 * next.
 */
#include "app/common/util/display.h"
#include "app/common/primitive/opengl_ext.h"
#include "engine/node/Director.h"
#include "engine/window/Window.h"

#include <gtest/gtest.h>

using namespace game;

TEST(Display, RichTextsHaveTheirParts)
{
	engine::Director director;
	auto text = util::createRichText({{"a<b>", COLOR3::RED, 20}, {" & c", COLOR3::BLUE, 40}}, 400);
	EXPECT_EQ(text->getLineCount(), 1);
	auto plain = engine::make<engine::Text>("a<b>", 20);
	EXPECT_GT(text->getTextSize().width, plain->getTextSize().width);
}

TEST(Display, AToolChoosesHowLargeTheSceneIs)
{
	using engine::DesignFit;
	engine::Director director;
	director.setScreen({640, 1136});
	struct {
		engine::Size wanted;
		DesignFit fit;
		// The screen's shape fills in the side that isn't fixed: 900 * 1136 / 640 is 1597.5, and
		// 2272 * 640 / 1136 is 1280. An empty size gives the screen's own.
		engine::Size scene;
	} const cases[] = {{{900, 900}, DesignFit::showAll, {900, 900}},
					   {{900, 900}, DesignFit::fixedWidth, {900, 1597.5}},
					   {{900, 2272}, DesignFit::fixedHeight, {1280, 2272}},
					   {{}, DesignFit::showAll, {640, 1136}}};
	for (auto [wanted, fit, scene] : cases) {
		util::setDesignResolutionSize(wanted.width, wanted.height, fit);
		EXPECT_EQ(director.scene().getContentSize(), scene);
		EXPECT_EQ(director.screen().contentScaleFactor, fit == DesignFit::fixedHeight ? 1136 / scene.height : 640 / scene.width);
	}
}

TEST(Display, VertexArraysWhereThereAreAny)
{
	EXPECT_FALSE(isVAOSupported()); // nothing to draw with yet
	EXPECT_EQ(createVAO().buffer_id, 0u);
	engine::Director director;
	engine::Window window{{.title = "test", .width = 64, .height = 64, .offscreen = true}};
	VertexArray array = createVAO();
	// An id of 0 stands for no array. The calls below must cope with it where there is no support.
	EXPECT_EQ(array.buffer_id != 0, isVAOSupported());
	bindVAO(array);
	bindVAO();
	deleteVAO(array);
}
