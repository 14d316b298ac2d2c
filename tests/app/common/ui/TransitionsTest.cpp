/*
 * Runs each background transition named in the shader from a red picture to a blue one, and
 * measures how much blue is seen. The names are read from the shader's TURN_ switches, so a new
 * one is tested without a change here, except for the count at the end.
 */
#include "../../../engine/draw/DrawTest.h"
#include "app/common/ui/backgrounds.h"
#include "engine/files/FileUtils.h"

#include <regex>

using namespace game;

// A red picture becomes a blue one.
TEST_F(DrawTest, EveryTransitionLeadsFromOneBackgroundToTheNext)
{
	for (auto [name, color] : {std::pair("from", red), {"to", blue}})
		all.pictures().addFrame(name, frameOf(make<Texture>(plain(100, 100, color), name)));
	Pixels shades = plain(100, 100, Color{60, 60, 60});
	std::fill(shades.rgba.begin() + 5000, shades.rgba.end(), 0xffc8c8c8);
	all.pictures().addFrame("map", frameOf(make<Texture>(shades, "map")));
	std::string text = files().read("Shaders/bgTransitions.fsh");
	std::regex way("#ifdef TURN_(\\w+)");
	int count = 0;
	for (std::sregex_iterator at(text.begin(), text.end(), way), end; at != end; ++at, ++count) {
		std::string name = (*at)[1];
		SCOPED_TRACE(name);
		scene.removeAllChildren();
		auto sprite = make<Sprite>(frameNamed("from"));
		sprite->setPosition(300, 300);
		scene.addChild(sprite, 0);
		UIUtil::bgTransitions(sprite, "to", name, 1, "map");
		auto look = [&] {
			show();
			double mixed = 0; // how much of the next picture is seen
			// Averages 11 x 11 points: pure red gives (255 - 255 + 0) / 510 = 0, pure blue (255 -
			// 0 + 255) / 510 = 1.
			for (int x = -45; x <= 45; x += 9)
				for (int y = -45; y <= 45; y += 9)
					mixed += (255 - this->at(300 + x, 300 + y).r + this->at(300 + x, 300 + y).b) / 510.0 / 121;
			return mixed;
		};
		EXPECT_LT(look(), 0.03);
		all.frame(0.5);
		double mixed = look();
		bool isLate = mixed < 0.05; // some begin slowly
		all.frame(isLate ? 0.15 : 0);
		if (isLate)
			mixed = look();
		EXPECT_GT(mixed, 0.05);
		EXPECT_LT(mixed, 0.95);
		// Both ways add up to 0.999 seconds, just short of the full one.
		all.frame(isLate ? 0.349 : 0.499);
		EXPECT_GT(look(), 0.95);
	}
	EXPECT_EQ(count, 50);
}
