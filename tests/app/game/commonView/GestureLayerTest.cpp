/*
 * Drives a gesture layer with strokes of one finger and checks which of four handlers answers. One
 * layout holds a button, a passable button, two lists and two touchable panels, and the layer is
 * created for its root. Each row of a table gives the start, the end, the direction listened to
 * and the handler expected. The layer gets its config anew before each stroke.
 */
#include "app/game/commonView/lists/GestureLayer.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/widget/Button.h"
#include "support/Screens.h"

using namespace game;
using engine::Point;
using engine::TouchPhase;

struct GestureLayerTest : test::Screens {};

TEST_F(GestureLayerTest, SwipesComeAfterWhatLiesUnderTheFinger)
{
	engine::layouts().define("Swipes",
							 "Swipes\n  Button button 100,100 80x80\n  Button open 300,100 80x80\n"
							 "  ScrollView upright 100,300 100x100\n  ScrollView lying 300,300 100x100 direction=horizontal\n"
							 "  Widget panel 100,500 100x100 touch\n  Widget ignored 300,500 100x100 touch\n");
	engine::Ref<engine::Node> root = engine::loadLayout("Swipes");
	engine::director().scene().addChild(root, 1000);
	root->find("open")->as<GestureLayer::Passable>();
	std::string heard;
	GestureLayer::Config config;
	config.ignoreNodes = {root->find("ignored")};
	config.swipLeftHandler = [&] { heard = "left"; };
	config.swipRightHandler = [&] { heard = "right"; };
	config.swipUpHandler = [&] { heard = "up"; };
	config.swipDownHandler = [&] { heard = "down"; };
	auto layer = createGestureLayer(*root, config);

	struct Case {
		const char *what;
		Point from, to;
		std::string expected;
		GestureLayer::Direction direction = GestureLayer::HORIZONTAL;
	};
	const Point free{200, 800}, button{100, 100}, open{270, 100}, upright{100, 300}, lying{300, 300}, panel{100, 500},
		ignored{300, 500};
	// The handlers are named against the finger's way: 100 to the right is heard as left, 150 up
	// as down. A stroke counts from 100 on, so 99.9 is too little, and so is the 70 from 260 to
	// 330 on the passable button. From the upright list it must also be straight: 19.9 aslant
	// passes and 20 doesn't, while from free ground even 300 does no harm.
	for (auto &each : std::vector<Case>{
			 {"just far enough", free, free + Point{100, 0}, "left"},
			 {"not quite", free, free + Point{99.9, 0}, ""},
			 {"the other way, and aslant", free, free + Point{-100, 300}, "right"},
			 {"off a button", button, free, "left"},
			 {"on a button that may be passed", open - Point{10, 0}, open + Point{60, 0}, ""},
			 {"off one that may be passed", open, open + Point{150, 0}, "left"},
			 {"from a list of the other way, straight", upright, upright + Point{150, 19.9}, "left"},
			 {"and not so straight", upright, upright + Point{150, 20}, ""},
			 {"from a list of this way", lying, lying + Point{150, 0}, ""},
			 {"from another widget", panel, panel + Point{150, 0}, ""},
			 {"from one that doesn't count", ignored, ignored + Point{150, 0}, "left"},
			 {"up", free, free + Point{0, 150}, "down", GestureLayer::VERTICAL},
			 {"down", free, free - Point{0, 150}, "up", GestureLayer::VERTICAL},
			 {"along an upright list", upright, upright + Point{0, 150}, "", GestureLayer::VERTICAL},
		 }) {
		// Stays empty when no handler answers, which is what the rows without a name expect.
		heard = {};
		config.direction = each.direction;
		config.searchParent = root;
		layer->set(config);
		auto &touches = engine::director().touches();
		touches.touch(0, TouchPhase::began, each.from);
		touches.touch(0, TouchPhase::moved, each.to);
		touches.touch(0, TouchPhase::ended, each.to);
		EXPECT_EQ(heard, each.expected) << each.what;
	}
}
