#include "engine/art/Solids.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// A box of 40 on the ground's middle, 40 pixels from the left and lower edge of 200 x 160.
Pixels paintBox(float turn = 0)
{
	Canvas canvas(200, 160);
	Solids solids;
	solids.enter({{}, turn, 1});
	solids.use({.kind = Solids::Kind::plain, .color = {200, 60, 60, 255}, .second = {200, 60, 60, 255}});
	solids.box({0, 0, 0}, 40, 40, 40);
	solids.paint(canvas, {80, 110}, 1, 0);
	return canvas.take();
}
int light(Color c)
{
	return c.r + c.g + c.b;
}

} // namespace

TEST(SolidsTest, LightFallsFromTheUpperLeft)
{
	Pixels box = paintBox();
	Color front = box.colorAt(80, 105), top = box.colorAt(80, 78), shade = box.colorAt(108, 100), ground = box.colorAt(20, 140);
	EXPECT_EQ(front.a, 255);
	EXPECT_GT(front.r, 2 * front.g) << "red, whatever the light";
	EXPECT_GT(light(top), light(front));
	EXPECT_GT(shade.a, 60) << "the shadow on the ground, right of it";
	EXPECT_LT(shade.a, 200);
	EXPECT_EQ(ground.a, 0) << "the ground itself isn't painted";

	Pixels turned = paintBox(45); // two of its sides are seen now, and only the left one is in the sun
	EXPECT_GT(light(turned.colorAt(68, 108)), light(turned.colorAt(92, 108)) + 60);
}
