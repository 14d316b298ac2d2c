/*
 * Checks when scenery is painted, on which thread, and when it is dropped again. Sprites know
 * their size as soon as they have a picture name, but the picture itself is asked for by drawing
 * them. The first test holds back the painting with a mutex to show that a drawing goes on without
 * it; the second counts drawings to find the moment at which a picture out of sight is given up.
 */
#include "engine/draw/Scenery.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"
#include "support/until.h"

#include <gtest/gtest.h>

#include <atomic>
#include <mutex>

using namespace engine;

TEST(SceneryTest, IsPaintedElsewhereWhenItIsSeen)
{
	test::TempFolder folder;
	Director director;
	std::mutex brush; // whoever has it can paint
	std::atomic<int> painted = 0;
	auto here = std::this_thread::get_id();
	director.pictures().setRecipe([&](const std::string &) {
		std::lock_guard lock(brush);
		EXPECT_NE(std::this_thread::get_id(), here);
		painted++;
		return Art{Pixels(64, 64), 1, {}};
	});
	std::vector<Ref<ScenerySprite>> walls;
	// Two sprites share city_wall_2 and city_wall_1 is also wanted ahead, so with the mill there
	// are three different pictures to paint.
	for (const char *name : {"city_wall_1", "city_wall_2", "city_wall_2"}) {
		walls.push_back(make<ScenerySprite>());
		walls.back()->setPicture(name);
		EXPECT_GT(walls.back()->getContentSize().width, 0) << "before it is painted";
		director.scene().addChild(walls.back());
	}
	director.pictures().scenery().paintAhead({"city_mill", "city_wall_1"});
	auto draw = [&](double seconds) {
		director.painter().begin(director.screen().realSize, director.screen().sizeInPixels);
		director.draw(director.painter(), seconds);
		director.painter().end();
	};
	director.frame(1);
	// Nobody holds the brush yet, so 0 means that a frame without a drawing starts no painting.
	EXPECT_EQ(painted, 0);
	std::unique_lock lock(brush);
	draw(0.001);
	draw(0.001);
	EXPECT_FALSE(walls[0]->getSpriteFrame()) << "a frame waits for nobody";
	lock.unlock();
	draw(Scenery::untilPainted);
	for (auto &wall : walls)
		EXPECT_TRUE(wall->getSpriteFrame());
	// The drawing waited for the walls in sight; the mill belongs to no sprite and may be finished
	// later.
	EXPECT_TRUE(test::until([&] { return painted == 3; }, [] {}));
	draw(1);
	draw(1);
	EXPECT_EQ(painted, 3) << "once for all";
}

TEST(SceneryTest, LandThatIsLeftIsForgotten)
{
	Director director;
	std::atomic<int> painted = 0;
	director.pictures().setRecipe([&](const std::string &) {
		painted++;
		return Art{Pixels(64, 64), 1, {}};
	});
	auto land = make<ScenerySprite>(), city = make<ScenerySprite>();
	land->setPicture("kingdom_land_1");
	land->setForgotten(true);
	city->setPicture("city_mill");
	for (auto &sprite : {land, city})
		director.scene().addChild(sprite);
	auto draw = [&](int times) {
		for (int i = 0; i < times; i++) {
			director.painter().begin(director.screen().realSize, director.screen().sizeInPixels);
			director.draw(director.painter());
			director.painter().end();
		}
	};
	draw(ScenerySprite::drawingsKept + 5);
	EXPECT_TRUE(land->getSpriteFrame()) << "in sight";
	// Both leave the view, but only land was told to be forgotten.
	for (auto &sprite : {land, city})
		sprite->setPosition({-5000, 0});
	// Exactly drawingsKept drawings out of sight still keep the picture; the next one drops it.
	draw(ScenerySprite::drawingsKept);
	EXPECT_TRUE(land->getSpriteFrame()) << "who comes back soon finds it";
	draw(1);
	EXPECT_FALSE(land->getSpriteFrame());
	EXPECT_TRUE(city->getSpriteFrame());
	land->setPosition({0, 0});
	draw(1);
	EXPECT_TRUE(land->getSpriteFrame());
	// Land, city, and land once more after its return.
	EXPECT_EQ(painted, 3);
}
