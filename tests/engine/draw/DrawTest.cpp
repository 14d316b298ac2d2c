/*
 * Draws small scenes and compares single pixels of the result, in places also the draw calls and
 * the corners written. A test hangs nodes under scene, calls show() and asks at() for a colour;
 * at() reads the picture last taken, so a changed node counts only after another show(). Points
 * run upwards from the lower left corner, while the rows of Pixels run down from the top. Where
 * time must pass or work waits for the next frame, all.frame() moves it on.
 */
#include "DrawTest.h"
#include "engine/base/Log.h"
#include "engine/draw/ClippingNode.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/GridNode.h"
#include "engine/draw/MeshNode.h"
#include "engine/draw/MotionStreak.h"
#include "engine/draw/Overdraw.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Program.h"
#include "engine/draw/RenderTexture.h"
#include "engine/node/Actions.h"
#include "engine/text/Fonts.h"
#include "engine/text/GlyphCache.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"
#include "support/Complaints.h"

TEST_F(DrawTest, VeryWideWindowsShowWhatStandsBesideTheScene)
{
	window.setSize(1500, 500);
	EXPECT_EQ(all.screen().realSize, (Size{1050, 1136}));
	scene.addChild(box(red, {0, 568}, {100, 100}));
	show();
	EXPECT_EQ(picture.width, 1500);
	// The height decides the scale: 500 / 1136 is 0.44 pixels a point, so the scene's 1050 points
	// take 462 pixels in the middle of 1500 and begin near 519. The box reaches 50 points or 22
	// pixels to each side of that edge, hence red at 20, black at 25, and black 25 pixels off its
	// middle in height.
	double perPoint = 500 / 1136.0, left = 750 - 525 * perPoint;
	EXPECT_EQ(at(left - 20, 250), red);
	EXPECT_EQ(at(left + 20, 250), red);
	EXPECT_EQ(at(left - 25, 250), black) << "squares are square";
	EXPECT_EQ(at(left, 275), black);
}

TEST_F(DrawTest, spritesShowWhereTheyStand)
{
	auto first = box(red, {100, 100}), second = box(blue, {150, 100});
	scene.addChild(first, 0);
	scene.addChild(second, 0);
	second->setOpacity(127.5);
	// Turned by 45 degrees the square of 100 reaches 70.7 along the axes: 65 to the right is still
	// inside, while 60 and 45 add up to 105 and are outside. Its opacity rounds to 128, which
	// leaves 127 of the red below.
	second->setRotation(45);
	show();
	EXPECT_EQ(at(60, 100), red);
	EXPECT_EQ(at(145, 100), Color(127, 0, 128));
	EXPECT_EQ(at(215, 100), Color(0, 0, 128));
	EXPECT_EQ(at(210, 145), black);

	// setting its z again puts a node on top of its equals
	second->setOpacity(255);
	first->setLocalZOrder(0);
	show();
	EXPECT_EQ(at(145, 100), red);
}

TEST_F(DrawTest, OverdrawIsCountedOnRequest)
{
	scene.addChild(box(red, {100, 100}));
	auto above = box(blue, {150, 100});
	above->setOpacity(1);
	scene.addChild(above);
	// The switch outlives the test's scene, so it is put back right after the one drawing that
	// needs it.
	showsOverdraw() = true;
	show();
	showsOverdraw() = false;
	Color once = at(60, 100);
	EXPECT_EQ(at(190, 100), once) << "what is hardly seen costs the same";
	EXPECT_EQ(at(125, 100).r, 2 * once.r);
	EXPECT_EQ(at(300, 300), black);
	show();
	EXPECT_EQ(at(60, 100), red);
}

TEST_F(DrawTest, picturesStretchAndTileAndFlip)
{
	// red in the middle, a border of two, the upper left corner blue
	Pixels pixels = plain(12, 12, green);
	for (int y = 2; y < 10; y++)
		for (int x = 2; x < 10; x++)
			pixels.at(x, y) = 0xff0000ff;
	// Blue marks one corner only, so that each flip and each tile can be told by where it turns
	// up.
	pixels.at(0, 0) = pixels.at(1, 0) = pixels.at(0, 1) = pixels.at(1, 1) = 0xffff0000;
	auto frame = all.pictures().atlas().add("framed", pixels);
	auto sprite = make<Sprite>(frame);
	scene.addChild(sprite, 0);
	sprite->setAnchorPoint({0, 0});
	sprite->setPosition(100, 100);
	// The middle of 8 x 8 stretches and the border of 2 doesn't. At 60 x 24 blue therefore covers
	// only 100 to 102 across and 122 to 124 upwards.
	sprite->setMiddle({2, 2, 8, 8});
	sprite->setContentSize(60, 24);
	show();
	EXPECT_EQ(at(101, 122), blue);
	EXPECT_EQ(at(110, 123), green);
	EXPECT_EQ(at(106, 110), red);
	EXPECT_EQ(at(153, 110), red);
	EXPECT_EQ(at(159, 110), green);
	EXPECT_EQ(sprite->pixelAt({1, 23}), blue);

	sprite->setContentSize(60, 4); // lower than both borders together
	show();
	EXPECT_EQ(at(130, 100), green);
	EXPECT_EQ(at(130, 103), green);
	sprite->setContentSize(60, 24);

	sprite->setFlippedX(true);
	sprite->setFlippedY(true);
	show();
	EXPECT_EQ(at(158, 101), blue);
	EXPECT_EQ(at(101, 122), green);

	sprite->setFlippedX(false);
	sprite->setFlippedY(false);
	// Tiles of 12 x 12 keep the picture's size, five across and two up. Pixel 113 is column 1 of
	// the second tile and 149 is column 1 of the fifth; row 111 is the top of the lower tiles,
	// where the blue is.
	sprite->setFill(Sprite::Fill::tiled);
	show();
	EXPECT_EQ(at(113, 111), blue); // of the second tile
	EXPECT_EQ(at(149, 111), blue);

	// with defaults a sprite takes the picture's size
	sprite->setSpriteFrame(frame, false);
	// With false the new frame leaves the size alone; without it the size set before is lost to
	// the picture's own.
	EXPECT_EQ(sprite->getContentSize(), Size(60, 24));
	sprite->setSpriteFrame(frame);
	EXPECT_EQ(sprite->getContentSize(), Size(12, 12));
	int reports = 0;
	LogSink former = setLogSink([&](std::string_view) { reports++; });
	// An empty name is reported once and takes the frame away. The show() after it makes sure that
	// a sprite without a picture can still be drawn.
	sprite->setSpriteFrame("");
	setLogSink(former);
	EXPECT_EQ(reports, 1);
	EXPECT_FALSE(sprite->getSpriteFrame());
	show();
}

TEST_F(DrawTest, opacityReachesChildrenWhereItCascades)
{
	auto holder = make<Node>();
	scene.addChild(holder, 0);
	holder->setOpacity(100);
	auto row = box(white, {100, 100});
	auto label = box(red, {50, 50}, {20, 20});
	row->addChild(label);
	holder->addChild(row);
	show();
	EXPECT_EQ(at(60, 60), white);
	holder->setCascadeOpacityEnabledEx(true);
	holder->setCascadeOpacityEnabled(true);
	show();
	EXPECT_EQ(at(60, 60), Color(100, 100, 100));
	// Row and label each fade by 100 / 255 on their own. The row gives gray 100; the label adds
	// 100 of red and lets 155 / 255 of the gray through, which is 61.
	EXPECT_EQ(at(100, 100), Color(161, 61, 61));
	// what is added later fades, but hands nothing further down until the call is repeated
	auto later = box(white, {300, 100});
	later->addChild(box(white, {150, 50}));
	holder->addChild(later);
	show();
	EXPECT_EQ(at(300, 100), Color(100, 100, 100));
	EXPECT_EQ(at(430, 100), white);
	holder->setCascadeOpacityEnabledEx(true);
	show();
	EXPECT_EQ(at(430, 100), Color(100, 100, 100));
}

TEST_F(DrawTest, lightIsWeakerWhereLessShines)
{
	auto hall = make<Node>();
	auto lamp = box(red, {0, 0}), wall = box(blue, {200, 0});
	hall->setPosition(100, 100);
	lamp->setBlendFunc(Blend::additive());
	hall->addChild(lamp);
	hall->addChild(wall);
	scene.addChild(hall, 0);
	// Shine scales only what is added to the picture: the lamp's red equals the strength, while
	// the wall, drawn the ordinary way, stays as it is. The second 255 checks that a lamp that
	// went dark comes back.
	for (int strength : {255, 102, 0, 255}) {
		hall->setShine(uint8_t(strength));
		show();
		EXPECT_EQ(at(100, 100), Color(uint8_t(strength), 0, 0));
		EXPECT_EQ(at(300, 100), blue);
	}
}

TEST_F(DrawTest, grayAndHue)
{
	auto sprite = box({200, 100, 50}, {100, 100});
	scene.addChild(sprite, 0);
	// Gray is the lightness, half of the largest and smallest part: (200 + 50) / 2 = 125. A later
	// setHsl takes the place of this, so zeros bring the colours back although gray is still on.
	sprite->setGray(true);
	show();
	EXPECT_EQ(at(100, 100), Color(125, 125, 125));
	sprite->setHsl(0, 0, 0);
	show();
	EXPECT_EQ(at(100, 100), Color(200, 100, 50));
	sprite->setHsl(0, -100, 0);
	show();
	EXPECT_EQ(at(100, 100), Color(125, 125, 125));
	// The colour's hue is 20 degrees. 120 more make 140, where green is the largest part and red
	// the smallest, so the same three numbers change places.
	sprite->setHsl(120, 0, 0);
	show();
	EXPECT_EQ(at(100, 100), Color(50, 200, 100));
	sprite->setHsl(0, 0, 100);
	show();
	EXPECT_EQ(at(100, 100), white);
	sprite->setGray(false);
	show();
	EXPECT_EQ(at(100, 100), Color(200, 100, 50));

	// from a parent, and added to the own
	auto holder = make<Node>();
	scene.addChild(holder, 0);
	sprite->moveTo(*holder);
	holder->setGray(true);
	holder->setHsl(0, -100, 0);
	show();
	EXPECT_EQ(at(100, 100), Color(200, 100, 50));
	// Until this call the holder's gray stays with the holder. Afterwards parent and child add up:
	// -100 saturation from above and -100 lightness of the sprite's own give black.
	holder->setCascadeGrayEnabledEx(true);
	show();
	EXPECT_EQ(at(100, 100), Color(125, 125, 125));
	sprite->setGray(true);
	sprite->setHsl(0, 0, -100);
	show();
	EXPECT_EQ(at(100, 100), black);
}

TEST_F(DrawTest, masksStayWhereTheyAre)
{
	Pixels soft(4, 4);
	for (int y = 0; y < 4; y++)
		for (int x = 0; x < 4; x++)
			soft.at(x, y) = x < 2 ? 0xffffffff : 0x80808080;
	auto mask = make<Sprite>(all.pictures().atlas().add("soft", soft));
	mask->setContentSize(200, 100);
	mask->setPosition(200, 200);
	// A hidden mask still masks; it only isn't drawn itself.
	mask->setVisible(false);
	scene.addChild(mask, 0);
	auto holder = make<Node>();
	scene.addChild(holder, 0);
	holder->setMask(mask);
	holder->setMaskCascadeEx(true, true);
	// With 400 points the content covers the mask's 100 to 300 even when the holder has moved by
	// 50. Whatever changes between the two rounds would thus come from the mask moving along,
	// which it must not.
	auto content = box(red, {200, 200}, {400, 400});
	holder->addChild(content);
	scene.addChild(box(blue, {200, 400}, {20, 20}), 0);
	for (double moved : {0, 50}) {
		holder->setPosition(moved, moved);
		show();
		EXPECT_EQ(at(120, 200), red);
		EXPECT_EQ(at(280, 200), Color(128, 0, 0));
		EXPECT_EQ(at(200, 260), black);
		EXPECT_EQ(at(90, 200), black);
		EXPECT_EQ(at(200, 400), blue);
	}
	// its corners keep their size: one point on each side
	mask->setMiddle({1, 0, 2, 4});
	mask->setContentSize(202, 100);
	show();
	EXPECT_EQ(at(260, 200), Color(128, 0, 0));
	EXPECT_EQ(at(140, 200), red);
	mask->setRotation(90); // what was right is below
	show();
	EXPECT_EQ(at(200, 260), red);
	EXPECT_EQ(at(200, 140), Color(128, 0, 0));
	EXPECT_EQ(at(280, 200), black);
	mask->setRotation(0);
	// masks in one another multiply
	auto inner = box(white, {200, 200}, {400, 20});
	inner->setVisible(false);
	scene.addChild(inner, 0);
	content->setMask(inner);
	// The inner mask is a strip from 190 to 210. At 200 both let something through, 128 times 1;
	// at 230 the outer one would still show the content, but the inner one lets nothing by.
	show();
	EXPECT_EQ(at(280, 200), Color(128, 0, 0));
	EXPECT_EQ(at(280, 230), black);
	// Taken back from the holder's children, the outer mask no longer cuts at 300, so 380 shows
	// the content through the inner strip alone.
	holder->setMaskCascadeEx(false, false);
	show();
	EXPECT_EQ(at(380, 200), red);
}

TEST_F(DrawTest, groupMembersAreDrawnAtTheirAnchor)
{
	// two lists with an anchor each, on top of their cells and clipped by the list
	for (double y : {100, 300}) {
		auto list = make<Node>();
		list->setContentSize(200, 100);
		list->setPosition(100, y);
		list->setClippingEnabled(true);
		auto cell = make<Node>(), anchor = make<Node>();
		auto member = box(red, {100, 50}, {60, 300});
		member->setGroupID(7);
		cell->addChild(member);
		cell->addChild(box(blue, {100, 50}, {100, 100}));
		list->addChild(cell);
		list->addChild(anchor);
		// Both lists use the same number, and each member has to find the anchor in its own list.
		// Drawn at the other list's anchor it would be clipped by that list and missing here.
		anchor->setGroupID(7, true);
		scene.addChild(list, 0);
	}
	show();
	for (double y : {100, 300}) {
		EXPECT_EQ(at(200, y + 50), red) << "above its neighbour";
		EXPECT_EQ(at(155, y + 50), blue);
		EXPECT_EQ(at(200, y + 110), black) << "clipped";
	}
	// without an anchor it is drawn where it stands
	for (auto &list : scene.getChildren())
		list->getChildren().back()->removeFromParent();
	show();
	EXPECT_EQ(at(200, 150), blue);
}

TEST_F(DrawTest, stencilsAndRectanglesClip)
{
	auto turned = make<Node>();
	turned->setContentSize(100, 100);
	turned->setAnchorPoint({0.5, 0.5});
	turned->setPosition(200, 200);
	// The clip has to follow the turn. The corner of the turned square reaches 70.7 up, so 65 is
	// inside, while 45 across and 45 up lie outside although an upright square of 100 would hold
	// them.
	turned->setRotation(45);
	turned->setClippingEnabled(true);
	turned->addChild(box(red, {50, 50}, {400, 400}));
	scene.addChild(turned, 0);

	auto shape = make<DrawNode>();
	// A round stencil of radius 50 is told from its bounding square by the point 40 across and 40
	// up, which is 56.6 away from the middle.
	shape->dot({0, 0}, 50, white);
	shape->setPosition(200, 500);
	auto clip = make<ClippingNode>(shape);
	clip->addChild(box(green, {200, 500}, {400, 200}));
	scene.addChild(clip, 0);
	show();
	EXPECT_EQ(at(200, 265), red);
	EXPECT_EQ(at(245, 245), black);
	EXPECT_EQ(at(200, 545), green);
	EXPECT_EQ(at(240, 540), black);

	clip->setInverted(true);
	show();
	EXPECT_EQ(at(200, 545), black);
	EXPECT_EQ(at(240, 540), green);

	// a picture whose alpha decides, in place of the old stencil
	Pixels half = plain(4, 4, white);
	for (int y = 0; y < 4; y++)
		half.at(0, y) = half.at(1, y) = 0x20202020;
	auto stencil = make<Sprite>(all.pictures().atlas().add("half", half));
	stencil->setContentSize(100, 100);
	stencil->setPosition(200, 500);
	clip->setStencil(stencil);
	clip->setInverted(false);
	// The left half has an alpha of 0x20, about 0.13, and falls below the threshold; the right
	// half is full. A threshold that was not applied would let green through on both sides.
	clip->setAlphaThreshold(0.5);
	show();
	EXPECT_EQ(at(160, 500), black);
	EXPECT_EQ(at(240, 500), green);
}

TEST_F(DrawTest, listsFadeWhereMoreFollows)
{
	auto list = make<ScrollView>(Size{100, 200});
	list->setPosition(100, 300);
	list->setInnerContainerSize({100, 400});
	list->addChild(box(white, {50, 200}, {100, 400}));
	scene.addChild(list, 0);
	// The list spans 300 to 500 upwards and shows half of its content. Only the edge that hides
	// something fades, and 30 points further in the fade must be over.
	list->jumpToTop();
	show();
	EXPECT_EQ(at(150, 498), white) << "its beginning";
	EXPECT_LT(at(150, 302).r, 40) << "it goes on below";
	EXPECT_EQ(at(150, 330), white);
	list->jumpToBottom();
	show();
	EXPECT_LT(at(150, 498).r, 40);
	EXPECT_EQ(at(150, 302), white);

	list->setContentSize(640, 1136); // a map that fills the picture is cut by nothing
	list->setPosition(0, 0);
	list->setInnerContainerSize({640, 1500});
	list->addChild(box(white, {320, 750}, {640, 1500}));
	show();
	EXPECT_EQ(at(320, 2), white);
	EXPECT_EQ(at(320, 1133), white);
}

TEST_F(DrawTest, programsReachWhatTheyAreSetOn)
{
	auto program = all.pictures().programNamed("flashColor");
	ASSERT_TRUE(program);
	EXPECT_TRUE(program->hasUniform("u_lerp"));
	// A name has to match as a whole; the beginning of one that exists isn't enough.
	EXPECT_FALSE(program->hasUniform("u_ler"));
	auto sprite = box({0, 100, 200}, {100, 100}), other = box({0, 100, 200}, {300, 100});
	scene.addChild(sprite, 0);
	scene.addChild(other, 0);
	auto state = make<ProgramState>(program);
	state->set("u_flashColor", std::array{1.f, 0.f, 0.f, 1.f});
	state->set("u_lerp", 0.f);
	sprite->setProgramState(state);
	show();
	EXPECT_EQ(at(100, 100), Color(0, 100, 200));
	// The state is shared with the sprite, so a value set later reaches the next drawing without
	// handing the state over again.
	state->set("u_lerp", 1.f);
	sprite->setOpacity(51);
	show();
	EXPECT_EQ(at(100, 100), Color(51, 0, 0));
	EXPECT_EQ(at(300, 100), Color(0, 100, 200));
	// gray comes after the program
	sprite->setOpacity(255);
	sprite->setHsl(0, -100, 0);
	sprite->setGray(true);
	show();
	EXPECT_EQ(at(100, 100), Color(128, 128, 128));
	// one that does not build draws like the plain one
	sprite->setGray(false);
	sprite->setProgramState(make<ProgramState>(make<Program>("", "void main() { oops")));
	LogSink former = setLogSink([](std::string_view) {});
	show();
	setLogSink(former);
	EXPECT_EQ(at(100, 100), Color(0, 100, 200));
}

TEST_F(DrawTest, texturesAreDrawnInTheCall)
{
	auto source = make<Node>();
	source->setVisible(false);
	source->addChild(box(red, {10, 10}, {20, 20}));
	source->addChild(box(blue, {10, 40}, {20, 40}));
	auto target = make<RenderTexture>(20, 60);
	// A hidden source is drawn all the same and stays hidden. The result can be read at once,
	// without a frame in between.
	target->drawOnce(source);
	EXPECT_FALSE(source->isVisible());
	Pixels pixels = target->read();
	// Rows count from the top: of 60 rows, row 10 lies about 50 points up in the blue box and row
	// 50 about 10 points up in the red one.
	EXPECT_EQ(pixels.colorAt(10, 10), blue);
	EXPECT_EQ(pixels.colorAt(10, 50), red);
	target->setPosition(100, 100);
	scene.addChild(target, 0);
	show();
	EXPECT_EQ(at(100, 120), blue);
	EXPECT_EQ(at(100, 75), red);
	EXPECT_EQ(at(115, 100), black);

	Ref<Texture> captured;
	captureScreen(scene, "screen", [&](bool ok, Ref<Texture> texture) {
		EXPECT_TRUE(ok);
		captured = texture;
	});
	// Other than drawOnce, a capture waits for the next frame. The callback keeps the texture in
	// captured, whose rows again run downwards, hence 1135 - 75.
	EXPECT_FALSE(captured);
	all.frame(0);
	ASSERT_TRUE(captured);
	EXPECT_EQ(captured->pixels().colorAt(100, 1135 - 75), red);

	target->blur(6);
	// Red and blue meet at row 40. After the blur each should have about half there, with room
	// left for the exact shape of the blur.
	pixels = target->read();
	EXPECT_NEAR(pixels.colorAt(10, 40).r, 128, 40);
	EXPECT_NEAR(pixels.colorAt(10, 40).b, 128, 40);
}

TEST_F(DrawTest, aProgramWorksOnAllOfAGridAsOnePicture)
{
	auto grid = make<GridNode>();
	scene.addChild(grid, 0);
	auto anchor = make<Node>();
	anchor->setGroupID(5, true);
	grid->addChild(box(red, {100, 100}));
	grid->addChild(anchor);
	grid->addChild(box(blue, {150, 100}));
	auto member = box(green, {100, 150}); // stands elsewhere, is drawn with the page
	member->setGroupID(5);
	// The member is a child of the scene and not of the grid, yet it has to go through the grid's
	// program, because its group's anchor is in there.
	scene.addChild(member, 1);
	scene.addChild(box(red, {400, 100}), 1);
	show();
	EXPECT_EQ(at(60, 60), red);
	EXPECT_EQ(at(90, 140), green);
	EXPECT_EQ(at(120, 120), blue) << "in front of the anchor";
	// The program swaps red and green, so each pixel tells whether it went through the grid's
	// picture. The red box at 400 belongs to the scene and has to stay red.
	auto turned =
		all.pictures().addProgram("turned", "", "void main() { gl_FragColor = texture2D(u_texture, v_texCoord).grba; }");
	grid->setProgramState(make<ProgramState>(turned));
	show();
	EXPECT_EQ(at(60, 60), green);
	EXPECT_EQ(at(90, 140), red);
	EXPECT_EQ(at(400, 100), red);
	// Only the part within the rectangle is shown: 60 is inside its width of 70, and 90 is cut
	// away. An inactive grid drops both the rectangle and the program and draws its children
	// directly.
	grid->setGridRect({0, 0, 70, 1136});
	show();
	EXPECT_EQ(at(60, 60), green);
	EXPECT_EQ(at(90, 140), black);
	grid->setGridActive(false);
	show();
	EXPECT_EQ(at(90, 140), green);
}

TEST_F(DrawTest, shapesAndMeshes)
{
	auto shapes = make<DrawNode>();
	scene.addChild(shapes, 0);
	shapes->rectangle({20, 20, 100, 60}, {60, 60, 200}, white, 2);
	shapes->circle({220, 60}, 40, 6, green, 3, true);
	shapes->dot({320, 60}, 40, red);
	// The quarter left open is the upper left one, as it is with angles that start at the top and
	// run clockwise.
	shapes->sector({420, 60}, 40, 0, 270, {255, 200, 0});
	shapes->segment({490, 30}, {600, 90}, 8, {0, 200, 200});
	// The fourth point dips to 150 between two at 200. Filling the shape as if it were convex
	// would cover the notch as well.
	shapes->polygon({{20, 120}, {120, 120}, {120, 200}, {70, 150}, {20, 200}}, {200, 0, 200}, white, 1);
	shapes->bezier({150, 120}, {200, 260}, {250, 60}, {300, 200}, white, 2);
	for (int i = 0; i < 12; i++)
		shapes->line({330, 120}, {330 + 90 * std::cos(i * 0.14), 120 + 90 * std::sin(i * 0.14)}, white, 0.5 + i * 0.2);
	auto layer = make<ColorLayer>(white, Size{100, 80});
	layer->setGradient(red, blue);
	layer->setPosition(450, 120);
	scene.addChild(layer, 0);
	auto mesh = make<MeshNode>(MeshNode::Mesh{
		.positions = {{20, 230}, {120, 230}, {20, 300}, {120, 300}}, .colors = {red, green, blue, white}, .strip = true});
	scene.addChild(mesh, 0);
	show();
	EXPECT_EQ(at(60, 50), Color(60, 60, 200));
	EXPECT_EQ(at(20, 50), white);
	EXPECT_EQ(at(320, 95), red);
	EXPECT_EQ(at(400, 75), black) << "the open quarter";
	EXPECT_EQ(at(440, 75), Color(255, 200, 0));
	EXPECT_EQ(at(70, 140), Color(200, 0, 200));
	EXPECT_EQ(at(70, 180), black) << "the notch";
	// The gradient runs from red at the top to blue at the bottom over 80 points. Five points from
	// an end about 94 % of that end's colour is left, just above 240.
	EXPECT_GT(at(500, 195).r, 240);
	EXPECT_GT(at(500, 124).b, 240);
	shapes->clear();
	show();
	EXPECT_EQ(at(60, 50), black);
}

TEST_F(DrawTest, unchangedThingsWriteNothingAndShareCalls)
{
	auto holder = make<Node>();
	scene.addChild(holder, 0);
	for (int i = 0; i < 50; i++) {
		holder->addChild(box(i % 2 ? red : blue, {double(i) * 10, 100}));
		holder->addChild(make<Label>("row " + std::to_string(i)));
	}
	Painter &painter = window.painter();
	show();
	// The boxes alone make 50 times 4 = 200 corners, the rest are letters. Boxes and letters can
	// share one call only while they lie in the same texture.
	EXPECT_GT(painter.cornersWritten(), 400u);
	EXPECT_EQ(painter.drawCalls(), 1);
	show();
	EXPECT_EQ(painter.cornersWritten(), 0u);
	for (auto &node : holder->getChildren()) { // the same again, as screens set it every frame
		node->setPosition(node->getPosition());
		node->setScale(1);
		node->setRotation(0);
		node->setColor(white);
		node->setOpacity(255);
		node->setVisible(true);
		if (auto sprite = dynamic_cast<Sprite *>(node.get()))
			sprite->setContentSize(sprite->getContentSize());
	}
	show();
	EXPECT_EQ(painter.cornersWritten(), 0u);
	holder->getChildren()[0]->setPosition(0, 0);
	show();
	// One box is one quad of four corners; the other boxes and the labels must not be written
	// again because of it.
	EXPECT_EQ(painter.cornersWritten(), 4u);
	// a look at a pixel between a change and its drawing takes nothing away from it
	auto &first = static_cast<Sprite &>(*holder->getChildren()[0]);
	first.setFlippedX(true);
	// Reading a pixel may have to bring the sprite up to date. If that cleared the mark that it
	// has changed, the flip would never reach the painter and no corners would be written.
	first.pixelAt({1, 1});
	show();
	EXPECT_EQ(painter.cornersWritten(), 4u);
	holder->setVisible(false);
	show();
	EXPECT_EQ(painter.drawCalls(), 0);
	EXPECT_EQ(painter.cornersWritten(), 0u);
}

TEST_F(DrawTest, whatLiesBehindACoverIsNotDrawn)
{
	Size screen = all.screen().realSize;
	auto addOwn = [&](Pixels pixels, Size size) { // with a texture of its own, so that it is a call of its own
		auto sprite = make<Sprite>(make<Texture>(std::move(pixels)));
		sprite->setContentSize(size);
		sprite->setPosition(screen.width / 2, screen.height / 2);
		scene.addChild(sprite, 0);
		return sprite;
	};
	for (int i = 0; i < 3; i++)
		addOwn(plain(10, 10, red), {screen.width - 4, screen.height});
	auto cover = addOwn(plain(10, 10, blue), screen);
	addOwn(plain(10, 10, green), {100, 100});
	auto expectCalls = [&](int count, const char *what) {
		show();
		EXPECT_EQ(window.painter().drawCalls(), count) << what;
		EXPECT_EQ(at(320, 568), green) << what;
	};
	expectCalls(2, "the cover and what is before it");
	EXPECT_EQ(at(10, 10), blue);

	Pixels hole = plain(10, 10, blue);
	// Column 0 of the last row is the lower left corner, stretched to about 64 x 113 points, so
	// 10, 10 looks through it. All five calls are back: three red ones, the cover and the green
	// one.
	hole.at(0, 9) = 0;
	cover->getTexture()->replace(hole);
	expectCalls(5, "one pixel is clear");
	EXPECT_EQ(at(10, 10), red);
	// Whether a texture is opaque has to be found out anew with each replace, in both directions.
	cover->getTexture()->replace(plain(10, 10, blue));
	expectCalls(2, "whole again");

	struct Case {
		const char *what;
		std::function<void(bool on)> change;
	} cases[] = {
		{"it fades", [&](bool on) { cover->setOpacity(on ? 250 : 255); }},
		{"it leaves a stripe", [&](bool on) { cover->setPositionX(screen.width / 2 + 200 * on); }},
		{"it is turned", [&](bool on) { cover->setRotation(on ? 10 : 0); }},
		{"it glows", [&](bool on) { cover->setBlendFunc(on ? Blend::additive() : Blend()); }},
		{"it is hidden", [&](bool on) { cover->setVisible(!on); }},
	};
	for (auto &[what, change] : cases) {
		change(true);
		show();
		EXPECT_GT(at(10, 10).r, 0) << what;
		// At least four and not five, because a hidden cover makes no call of its own: three red
		// ones and the green one remain.
		EXPECT_GE(window.painter().drawCalls(), 4) << what;
		change(false);
		expectCalls(2, what);
	}

	auto frame = make<Node>(); // in which only a part of the cover is seen
	frame->setContentSize(50, 50);
	frame->setClippingEnabled(true);
	scene.addChild(frame, 0);
	// The cover is still as large as the screen, but its clipped parent shows only 50 x 50 of it.
	// Judged by its own size alone it would wrongly swallow the red ones.
	cover->moveTo(*frame);
	show();
	EXPECT_EQ(at(10, 10), blue);
	EXPECT_EQ(at(100, 100), red);
}

TEST_F(DrawTest, framesOutliveTheirSheets)
{
	Pictures &pictures = all.pictures();
	auto frame = pictures.atlas().add("coin.png", plain(4, 4, red));
	pictures.addFrame("coin.png", frame, "sheet 1");
	pictures.addFrame("coin.png", frame, "sheet 2");
	auto sprite = make<Sprite>("#coin.png");
	sprite->setPosition(100, 100);
	scene.addChild(sprite, 0);
	// The test lets go of its own reference, so that only the sheets and the sprite can keep the
	// picture.
	frame = nullptr;
	pictures.removeSheet("sheet 1");
	EXPECT_TRUE(pictures.loadedFrame("coin.png"));
	pictures.removeSheet("sheet 2");
	pictures.dropUnused();
	// Dropping takes away the name and not what a sprite still shows: the red has to be there
	// after the next frame as well.
	EXPECT_FALSE(pictures.loadedFrame("coin.png"));
	all.frame(0);
	show();
	EXPECT_EQ(at(100, 100), red);

	auto animation = make<Animation>();
	for (Color color : {red, green, blue})
		animation->frames.push_back(pictures.atlas().add("step", plain(4, 4, color)));
	sprite->run(animate(animation));
	all.frame(0.15);
	show();
	EXPECT_EQ(at(100, 100), green);
	// Well after its end the animation stays on its last picture and doesn't return to the first.
	all.frame(1);
	show();
	EXPECT_EQ(at(100, 100), blue);
}

TEST_F(DrawTest, sheetsOfPropertyLists)
{
	test::expectComplaint("sheet sheet.plist");
	// a picture of 4 x 2 that lies turned in its sheet, and one that leads outside
	Pixels sheet = plain(8, 8, black);
	// The turned picture takes 2 x 4 pixels of the sheet, from 2, 2 on. Red is its left end and
	// blue its right one.
	sheet.at(3, 2) = sheet.at(2, 2) = 0xff0000ff; // its left end is up there
	sheet.at(3, 5) = sheet.at(2, 5) = 0xffff0000;
	savePng("sheet.png", sheet);
	files().write("sheet.plist", R"(<?xml version="1.0"?><plist version="1.0"><dict><key>frames</key><dict>
		<key>turned.png</key><dict><key>frame</key><string>{{2,2},{4,2}}</string><key>rotated</key><true/><key>sourceSize</key><string>{8,2}</string><key>offset</key><string>{-2,0}</string></dict>
		<key>outside.png</key><dict><key>frame</key><string>{{2,2},{40,2}}</string><key>rotated</key><false/><key>sourceSize</key><string>{40,2}</string></dict>
		</dict></dict></plist>)");
	LogSink former = setLogSink([](std::string_view) {});
	// One bad frame doesn't spoil its sheet: the one 40 wide leads out of the 8 pixels and is left
	// out, while addSheet still succeeds. Only a missing file makes it fail.
	EXPECT_TRUE(all.pictures().addSheet("sheet.plist"));
	EXPECT_FALSE(all.pictures().addSheet("none.plist"));
	setLogSink(former);
	EXPECT_FALSE(all.pictures().loadedFrame("outside.png"));
	auto sprite = make<Sprite>("turned.png");
	EXPECT_EQ(sprite->getContentSize(), Size(8, 2));
	// Without smoothing, each picture pixel becomes a clean square of 10 x 10 points, so that the
	// neighbours in the sheet don't mix in.
	sprite->getTexture()->setFilter(Texture::Filter::nearest);
	sprite->setContentSize(80, 20);
	sprite->setPosition(100, 100);
	scene.addChild(sprite, 0);
	show();
	// The offset of -2 puts the 4 pixels at the left of the 8. Enlarged tenfold, the sprite begins
	// at 60: red up to 70, blue from 90 to 100, and nothing from there to 140.
	EXPECT_EQ(at(65, 100), red);
	EXPECT_EQ(at(95, 100), blue);
	EXPECT_EQ(at(120, 100), black);
	EXPECT_EQ(sprite->pixelAt({5, 10}), red);
}

TEST_F(DrawTest, particlesFlyAndEnd)
{
	test::expectComplaint("missing particles: unknown");
	const char *names[] = {"et_flame1_display.plist", "et_xingdenglizi01.plist", "et_vip_09_01.plist", "et_pobing_02.plist",
						   "et_chongzhi_01.plist",    "et_smoke.plist",          "et_snow.plist"};
	for (int i = 0; i < 7; i++) {
		auto particles = ParticleSystem::named(names[i]);
		ASSERT_TRUE(particles);
		particles->setPosition(80 + i * 80, 300);
		scene.addChild(particles, 0);
	}
	auto burst = ParticleSystem::named("particle/ef_hit_01.plist");
	burst->setPosition(300, 600);
	burst->setAutoRemoveOnFinish(true);
	scene.addChild(burst, 0);
	auto streak = make<MotionStreak>(0.6, 24, Color{120, 200, 255});
	streak->setBlendFunc(Blend::additive());
	scene.addChild(streak, 0);
	// Half a second on a circle around 300, 800. The 29 steps turn by 4.35, less than a full
	// round, so the place just below the start at 450, 800 is never passed and must stay black.
	for (int i = 0; i < 30; i++) {
		streak->setPosition(300 + 150 * std::cos(i * 0.15), 800 + 150 * std::sin(i * 0.15));
		all.frame(1 / 60.0);
	}
	EXPECT_GT(burst->getParticleCount(), 10);
	show();
	EXPECT_EQ(window.painter().drawCalls(), 1);
	EXPECT_GT(at(300 + 150 * std::cos(28 * 0.15), 800 + 150 * std::sin(28 * 0.15)).b, 200);
	EXPECT_EQ(at(450, 790), black);
	all.frame(1);
	all.frame(1);
	// Having removed itself, the burst is gone, and the handle the test still holds turns false.
	EXPECT_FALSE(burst);
	LogSink former = setLogSink([](std::string_view) {});
	EXPECT_FALSE(ParticleSystem::named("unknown.plist"));
	setLogSink(former);
}

TEST_F(DrawTest, whatIsNeededMovesToTheLatestPage)
{
	Pictures &pictures = all.pictures();
	Atlas &atlas = pictures.atlas();
	pictures.addFrame("early", atlas.add("early", plain(10, 10, red)));
	pictures.addFrame("forgotten", atlas.add("forgotten", plain(10, 10, red)));
	auto shown = make<Sprite>("early");
	shown->setPosition(100, 100);
	scene.addChild(shown, 0);
	scene.addChild(make<Label>("text"), 0);
	for (int page = 1; page < 4; page++) {
		// Fillers are added until a new page is opened, so what was placed before is no longer on
		// the latest one.
		while (atlas.pageCount() == page)
			atlas.add("filler", Pixels(190, 190));
		auto again = make<Sprite>("early");
		again->setPosition(300, 100);
		// Asking for the picture by name moves it to the latest page, age 0. The new label's
		// letters have to move too, or sprite and text would lie in two textures and need two
		// calls.
		EXPECT_EQ(atlas.age(*again->getTexture()), 0);
		scene.removeAllChildren();
		scene.addChild(shown = again, 0);
		scene.addChild(make<Label>("text"), 0);
		all.frame(0);
		show();
		EXPECT_EQ(at(300, 100), red);
		EXPECT_EQ(window.painter().drawCalls(), 1);
	}
	EXPECT_FALSE(pictures.loadedFrame("forgotten"));
}

TEST_F(DrawTest, moreCornersThanAnIndexReaches)
{
	Painter &painter = window.painter();
	painter.begin(Size{640, 1136}, Size{640, 1136});
	// The loop goes one quad past what a page holds. The earlier ones are yellow at the lower
	// left; only the last is red and stands apart, so an index that wrapped around would leave its
	// place empty.
	for (size_t corner = 0; corner <= Gpu::cornersAPage; corner += 4) {
		bool isLast = corner == Gpu::cornersAPage;
		float at = isLast ? 100 : 0;
		Vertex *to = painter.quads({}, 1);
		for (int i = 0; i < 4; i++)
			to[i] = {at + float(i % 2 * 50), at + float(i / 2 * 50), Vertex::plain, 0, {255, uint8_t(isLast ? 0 : 255), 0, 255}};
	}
	painter.end();
	picture = painter.read();
	EXPECT_EQ(at(125, 125), red);
}

TEST_F(DrawTest, anEdgeFillsNarrowEyes)
{
	auto round = make<Label>("o", 24); // its edge leaves no room in its eye
	round->enableOutline(red, 7);
	round->setPosition(100, 100);
	scene.addChild(round, 0);
	show();
	int ground = 0;
	for (int x = 98; x <= 102; x++)
		for (int y = 92; y <= 100; y++)
			ground += at(x, y).r < 200;
	EXPECT_EQ(ground, 0);
}

TEST_F(DrawTest, aScaledTextThatRestsIsAsSharpAsOthers)
{
	// 40 times 0.6 is 24, so both letters have the same size on the screen and are compared pixel
	// by pixel. The second show() is needed, since only a text that has stopped changing gets
	// letters made for its scaled size.
	auto small = make<Label>("H", 24), scaled = make<Label>("H", 40);
	small->setPosition(200, 100);
	scaled->setPosition(300, 100);
	scaled->setScale(0.6);
	scene.addChild(small, 0);
	scene.addChild(scaled, 0);
	show();
	show(); // it rests
	for (int x = -12; x <= 12; x++)
		for (int y = -12; y <= 12; y++)
			EXPECT_EQ(at(200 + x, 100 + y), at(300 + x, 100 + y));
}

TEST_F(DrawTest, aNumberThatRollsWhileItShrinksAsksForNoLetters)
{
	std::string digits = "0123456789";
	auto number = make<Label>(digits, 60);
	scene.addChild(number, 0);
	double spent = 0;
	for (double scale = 1.6; scale > 1.2; scale -= 0.03) {
		// All ten digits are there from the first drawing on. Their order and scale change each
		// time, but no new digit is needed.
		std::ranges::rotate(digits, digits.begin() + 1);
		number->setString(digits);
		number->setScale(scale);
		show();
		// Keeps the time spent on letters up to the first drawing. If it is the same after the
		// loop, no letters were made while the number shrank.
		spent = spent == 0 ? fonts().glyphs.spent : spent;
	}
	EXPECT_EQ(fonts().glyphs.spent, spent);
	show();
	EXPECT_GT(fonts().glyphs.spent, spent) << "it rests, and is sharp";
}
