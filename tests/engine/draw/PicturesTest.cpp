/*
 * Checks when a sprite's picture is painted: at once on request, or beside the drawing once
 * setPaintedBeside is on. The test holds the mutex that the recipe needs, so it decides when a
 * painting can finish and can look at the sprites before and after.
 */
#include "engine/draw/Pictures.h"
#include "engine/draw/ListedFrame.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Scenery.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <mutex>

using namespace engine;

TEST(PicturesTest, OtherThreadsPaintWhatIsShown)
{
	test::TempFolder folder;
	Director director;
	Pictures &pictures = director.pictures();
	std::mutex brush; // whoever has it can paint
	std::atomic<int> painted = 0;
	pictures.setRecipe([&](const std::string &) {
		std::lock_guard lock(brush);
		painted++;
		return Art{Pixels(30, 30), 1, {}};
	});
	auto draw = [&](double seconds) {
		director.painter().begin(director.screen().realSize, director.screen().sizeInPixels);
		director.draw(director.painter(), seconds);
		director.painter().end();
		return director.painter().drawCalls();
	};
	auto first = make<Sprite>("icon_item_1.png");
	director.scene().addChild(first);
	EXPECT_EQ(painted, 1) << "at once, while no window is played in";
	EXPECT_EQ(draw(0), 1);

	pictures.setPaintedBeside(true);
	std::unique_lock lock(brush);
	// The brush is held from here on, so the size has to be known without the recipe having run.
	Size size = pictures.sizeOf("icon_item_2.png");
	auto second = make<Sprite>("icon_item_2.png"), third = make<Sprite>("icon_item_2.png");
	director.scene().addChild(second);
	EXPECT_GT(size.width, 0);
	EXPECT_EQ(second->getContentSize(), size) << "before it is painted";
	// Taken before icon_item_3 is asked for, so it stands for the painting of icon_item_2.
	uint64_t asked = pictures.lastPainting();
	first->setSpriteFrame("icon_item_3.png");
	EXPECT_EQ(draw(0.001), 1) << "the former picture stays until the new one is there";
	EXPECT_FALSE(pictures.isPainted(asked));
	// Must come before the drawing that waits for the pictures, which couldn't end while the brush
	// is held.
	lock.unlock();

	draw(Scenery::untilPainted);
	EXPECT_TRUE(pictures.isPainted(asked));
	for (auto &sprite : {first, second, third})
		EXPECT_TRUE(sprite->getTexture());
	// One each for items 1, 2 and 3; the two sprites of item 2 share theirs.
	EXPECT_EQ(painted, 3) << "once for all";
	EXPECT_TRUE(frameNamed("icon_item_4.png")->texture) << "who needs its pixels doesn't wait for a drawing";
	make<Sprite>("icon_item_5.png"); // what nobody waits for doesn't outlive the director
}
