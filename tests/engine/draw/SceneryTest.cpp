#include "engine/draw/Pictures.h"
#include "engine/draw/Scenery.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(SceneryTest, IsPaintedWhenItIsSeenAndAFewAtATime)
{
	test::TempFolder folder;
	Director director;
	std::vector<std::string> painted;
	director.pictures().setRecipe([&](const std::string &name) {
		painted.push_back(name);
		return Art{Pixels(64, 64), 1, {}};
	});
	for (const char *name : {"city_wall_1", "city_wall_2"}) {
		auto wall = make<ScenerySprite>();
		wall->setPicture(name);
		EXPECT_GT(wall->getContentSize().width, 0) << "before it is painted";
		director.scene().addChild(wall);
	}
	director.frame(1);
	EXPECT_TRUE(painted.empty());
	auto draw = [&](double seconds) {
		director.painter().begin(director.screen().realSize, director.screen().sizeInPixels);
		director.draw(director.painter(), seconds);
		director.painter().end();
		return painted.size();
	};
	EXPECT_EQ(draw(0), 0u);
	EXPECT_EQ(draw(1e-9), 1u);
	EXPECT_EQ(draw(1e-9), 2u);
	director.pictures().scenery().paintAhead({"city_wall_1", "city_mill"});
	for (int i = 0; i < 12; i++)
		draw(1);
	EXPECT_EQ(painted.size(), 3u) << "once for all";
}
