/*
 * Gives picture tests a director, a window without a screen and helpers that make coloured boxes
 * and read pixels back. A test puts nodes into the scene, calls show() to fetch the window's
 * picture and then asks at() for colours. What at() reads is the picture last fetched, so a change
 * to the scene is seen only after another show().
 */
#pragma once

#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/window/Window.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace engine;

inline Pixels plain(int width, int height, Color color)
{
	Pixels pixels(width, height);
	std::fill(pixels.rgba.begin(), pixels.rgba.end(),
			  uint32_t(color.r) | uint32_t(color.g) << 8 | uint32_t(color.b) << 16 | uint32_t(color.a) << 24);
	return pixels;
}

inline const Color red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white, black{0, 0, 0}, none{0, 0, 0, 0};

// A window without a screen whose pixels are points. SHOW=folder keeps the pictures.
struct DrawTest : testing::Test {
	test::TempFolder folder;
	Director all;
	Node &scene = all.scene();
	Window window{{.title = "test", .width = 640, .height = 1136, .offscreen = true}};
	Pixels picture;

	Ref<Sprite> box(Color color, Point at, Size size = {100, 100})
	{
		auto sprite = make<Sprite>(all.pictures().atlas().add("box", plain(10, 10, color)));
		sprite->setContentSize(size);
		sprite->setPosition(at);
		return sprite;
	}
	void show()
	{
		picture = window.picture();
		static int count = 0;
		if (const char *shown = getenv("SHOW"))
			savePng(std::string(shown) + "/" + testing::UnitTest::GetInstance()->current_test_info()->name() +
						std::to_string(++count) + ".png",
					picture);
	}
	// Points count upwards and picture rows downwards: in a picture 1136 high, y = 0 reads row
	// 1135.
	Color at(double x, double y) { return picture.colorAt(int(x), picture.height - 1 - int(y)); }
};
