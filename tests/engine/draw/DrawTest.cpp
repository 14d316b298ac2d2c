#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/window/Window.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

Pixels plain(int width, int height, Color color)
{
	Pixels pixels(width, height);
	std::fill(pixels.rgba.begin(), pixels.rgba.end(), uint32_t(color.r) | uint32_t(color.g) << 8 | uint32_t(color.b) << 16 | uint32_t(color.a) << 24);
	return pixels;
}

// A window without a screen whose pixels are points. SHOW=folder keeps the pictures.
struct DrawTest : testing::Test {
	Director all;
	Window window{{.title = "test", .width = 640, .height = 1136, .offscreen = true}};

	Ref<Sprite> box(Color color, Point at, Size size = {100, 100})
	{
		auto sprite = make<Sprite>(all.pictures().atlas().add("box", plain(10, 10, color)));
		sprite->setContentSize(size);
		sprite->setPosition(at);
		return sprite;
	}
	Pixels show()
	{
		Pixels picture = window.picture();
		if (const char *folder = getenv("SHOW"))
			savePng(std::string(folder) + "/" + testing::UnitTest::GetInstance()->current_test_info()->name() + ".png", picture);
		return picture;
	}
	Color at(const Pixels &picture, Point point) { return picture.colorAt(int(point.x), picture.height - 1 - int(point.y)); }
};

} // namespace

TEST_F(DrawTest, spritesShowWhereTheyStand)
{
	auto red = box({255, 0, 0}, {100, 100}), blue = box({0, 0, 255}, {150, 100});
	all.scene().addChild(red, 0);
	all.scene().addChild(blue, 0);
	blue->setOpacity(127.5);
	blue->setRotation(45);
	Pixels picture = show();
	EXPECT_EQ(at(picture, {60, 100}), Color(255, 0, 0));
	EXPECT_EQ(at(picture, {145, 100}), Color(127, 0, 128));
	EXPECT_EQ(at(picture, {215, 100}), Color(0, 0, 128));
	EXPECT_EQ(at(picture, {210, 145}), Color(0, 0, 0));
}
