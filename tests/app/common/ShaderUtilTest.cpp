/*
 * Draws small made-up pictures through the shader helpers and reads single pixels back to see what
 * each program did. Most tests build a sprite with picture, change a setting, and call seen, which
 * draws the node alone at the middle of the window. Others look at the values handed to a program,
 * the points of a generated mesh or the blending of nodes. Sampling points are chosen on both
 * sides of an edge, so black there means that nothing was drawn.
 */
#include "app/common/ShaderUtil.h"

#include "../../engine/draw/DrawTest.h"
#include "app/common/helpers/drawing.h"
#include "app/common/helpers/meshNodes.h"
#include "app/common/helpers/olderTools.h"
#include "engine/base/Log.h"
#include "engine/draw/Particles.h"
#include "engine/widget/ImageView.h"

using namespace game;

// Pictures drawn by programs of their own, at the middle of the window, 100 points wide.
struct ShaderUtilTest : DrawTest {
	// Both coordinates of the window's middle; a picture 100 wide covers 250 to 350.
	static constexpr double middle = 300;

	// Red, but for a clear edge of 20 pixels and a blue right half when that is asked for.
	Ref<Sprite> picture(const std::string &name, bool edge = false, bool half = false)
	{
		Pixels pixels = plain(100, 100, none);
		// The highest byte of a pixel is its opacity, followed by blue, green and red, so
		// 0xff0000ff is opaque red. With an edge, the square reaches 30 points from the middle.
		for (int y = edge ? 20 : 0; y < (edge ? 80 : 100); y++)
			for (int x = edge ? 20 : 0; x < (edge ? 80 : 100); x++)
				pixels.at(x, y) = half && x >= 50 ? 0xffff0000 : 0xff0000ff;
		auto texture = make<Texture>(pixels, name);
		// Registered under its name as well, so helpers that take a picture's name can find it.
		all.pictures().addTexture(name, texture);
		return make<Sprite>(texture);
	}
	// Moves the node to the middle and empties the scene on each call, so a node can be looked at
	// repeatedly, but a position set before is lost.
	Color seen(const Ref<Node> &node, double x, double y) // in the node, from its middle
	{
		node->setPosition(middle, middle);
		scene.removeAllChildren();
		scene.addChild(node, 0);
		show();
		return at(middle + x, middle + y);
	}
};

TEST_F(ShaderUtilTest, eachProgramDoesWhatItIsNamedFor)
{
	auto stroke = ZadaDCreateStrokeSprite(picture("stroke", true), {0, 255, 0}, 0.01, 0.05);
	// The square ends at 30: 32 lies in the outline, and 40 is beyond it.
	EXPECT_EQ(seen(stroke, 32, 0), green);
	EXPECT_EQ(seen(stroke, 0, 0), red);
	EXPECT_EQ(seen(stroke, 40, 0), black);

	auto hue = ZadaDCreateHueSprite(picture("hue"));
	EXPECT_EQ(seen(hue, 0, 0), red);
	// A third of the colour circle turns red into green.
	hue->as<ShaderSprite>()->setHue(120);
	EXPECT_GT(seen(hue, 0, 0).g, 200);

	auto light = ZadaDCreateLightSprite(picture("light"));
	light->as<ShaderSprite>()->setLightPos({middle - 50, middle});
	EXPECT_GT(seen(light, -45, 0).r, seen(light, 45, 0).r + 100);

	auto moving = VellDcreateUVSprite(picture("uv", false, true), 0.5, 0);
	double now = ProgramState::seconds();
	// At 0.5 pictures a second the pattern repeats every 2 seconds, so it must stand 1 second past
	// an even time. From 3.4 the step is 4 + 1 - 3.4 = 1.6, which ends at 5, where the halves have
	// changed places.
	all.frame(std::ceil(now / 2) * 2 + 1 - now); // half a picture further on than at the beginning
	EXPECT_EQ(seen(moving, -25, 0), blue);
	EXPECT_EQ(seen(moving, 25, 0), red);

	auto dark = ZadaDCreateIntensitySprite(picture("dark"));
	dark->as<ShaderSprite>()->setIntensity(0.2);
	// 0.2 of 255 is 51.
	EXPECT_EQ(seen(dark, 0, 0), Color(51, 0, 0));

	auto gone = ZadaDCreateDissolveSprite(picture("gone", false, true)); // its own dark parts go first
	EXPECT_EQ(seen(gone, 25, 0), blue);
	gone->as<ShaderSprite>()->setAmount(0.5);
	EXPECT_EQ(seen(gone, 25, 0), black);
	EXPECT_EQ(seen(gone, -25, 0), red);
	// Back on the normal program, the dissolved half shows again.
	EXPECT_EQ(seen(ZadaDNormalSprite(gone), 25, 0), blue);

	auto rays = ZadaDCreateGodRaySprite(picture("rays", true));
	// The light is converted to a place within the picture, so the sprite must be in position
	// first. 25 below the middle of 100 gives 0.75, as the height is counted from the top.
	rays->setPosition(middle, middle);
	rays->as<ShaderSprite>()->setLightPos({middle, middle - 25});
	auto from = std::get<std::array<float, 2>>(rays->getProgramState()->uniforms().at("u_lightPos"));
	EXPECT_FLOAT_EQ(from[0], 0.5f);
	EXPECT_FLOAT_EQ(from[1], 0.75f);
	EXPECT_EQ(seen(rays, 0, 0).r, 255);
}

TEST_F(ShaderUtilTest, imageWidgetsTurnGrayAndTakeAnotherPicture)
{
	// Stands in for picture files: the name "first" gives red and other names give blue.
	all.pictures().setRecipe([](const std::string &name) { return Art{plain(100, 100, name == "first" ? red : blue), 1, {}}; });
	auto view = make<ImageView>("first");
	EXPECT_EQ(seen(view, 0, 0), red);
	ZadaDSetGray(*view, true, false);
	Color gray = seen(view, 0, 0);
	EXPECT_TRUE(gray.r > 0 && gray.r == gray.g && gray.g == gray.b);
	ZadaDSetGray(*view, false, false);
	EXPECT_EQ(seen(view, 0, 0), red);
	VellChangeSpriteImage(*view, "second");
	EXPECT_EQ(seen(view, 0, 0), blue);
}

TEST_F(ShaderUtilTest, listsOfSettingsReachTheirProgram)
{
	auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("flashColor"));
	EXPECT_EQ(ShaderUtil::getOrCreateProgram("flashColor"), state->program);
	// Only registers the picture, for the texture entry that refers to it by name.
	picture("square");
	auto entry = [](const char *attr, const char *name, Value value) {
		return Value::table({{"attr", attr}, {"name", name}, {"value", std::move(value)}});
	};
	std::string told;
	LogSink former = setLogSink([&](std::string_view line) { told += line; });
	// A name the program lacks and an unknown kind must not stop the entries after them. The
	// function entry is called for its value, and the texture entry is looked up by name.
	ZadaDSetProgramStateParam(state,
							  Value::list({entry("vec4", "nobody", Value::list({1, 2, 3, 4})), entry("oddity", "u_lerp", 3),
										   entry("vec4", "u_flashColor", Value::list({1, 0, 0, 1})),
										   entry("function", "u_lerp", ValueFunction([](auto &) { return Value(0.5); })),
										   entry("texture", "u_texture", "square")}));
	// Without a state the call only logs its complaint.
	ZadaDSetProgramStateParam({}, {});
	// The sink refers to a local string, so the former one is put back before the test ends.
	setLogSink(former);
	EXPECT_NE(told.find("Error!  vec4 set failed!nobody"), told.npos);
	EXPECT_NE(told.find("invalid program"), told.npos);
	EXPECT_EQ(std::get<float>(state->uniforms().at("u_lerp")), 0.5f);
	EXPECT_EQ((std::get<std::array<float, 4>>(state->uniforms().at("u_flashColor"))), (std::array{1.f, 0.f, 0.f, 1.f}));
	EXPECT_TRUE(std::get<Ref<Texture>>(state->uniforms().at("u_texture")));
}

TEST_F(ShaderUtilTest, flashesAreCutByASecondPicture)
{
	constexpr std::array<float, 16> asItIs{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
	// With the blend at 1 the flash covers the red fully, so green means that the flash was
	// applied and red that it was not.
	auto flashing = [&](const char *shader) {
		auto sprite = picture(std::string("of ") + shader);
		auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram(shader));
		state->set("u_flashColor", std::array{0.f, 1.f, 0.f, 1.f});
		state->set("u_lerp", 1.f);
		sprite->setProgramState(state);
		return sprite;
	};
	Pixels half = plain(100, 100, none); // opaque red on the left
	for (int y = 0; y < 100; y++)
		for (int x = 0; x < 50; x++)
			half.at(x, y) = 0xff0000ff;
	auto mask = make<Texture>(half, "half");

	auto apart = flashing("flashColorPkm");
	apart->getProgramState()->set("mask_texture", mask);
	EXPECT_EQ(seen(apart, -25, 0), green);
	EXPECT_EQ(seen(apart, 25, 0), black);

	auto boxed = flashing("flashColor_Mask"); // the mask is laid over the right half alone
	boxed->getProgramState()->set("_Mask", mask);
	boxed->getProgramState()->set("_MaskMatrix", asItIs);
	// The box is x, y, width and height in window points. The mask is squeezed into 50, so its
	// opaque half ends 25 right of the middle: 15 is kept and 35 is cut.
	boxed->getProgramState()->set("_maskBox", std::array{float(middle), float(middle - 50), 50.f, 100.f});
	EXPECT_EQ(seen(boxed, 15, 0), green);
	EXPECT_EQ(seen(boxed, 35, 0), black);

	for (const char *shader : {"spriteWGM", "spineWGM"}) {
		auto masked = flashing(shader);
		masked->getProgramState()->set("_Mask", mask);
		masked->getProgramState()->set("_maskBox", std::array{float(middle), float(middle - 50), 50.f, 100.f});
		// These two programs cut by the mask but ignore the flash, and outside the box nothing is
		// drawn.
		EXPECT_EQ(seen(masked, 15, 0), red) << shader;
		EXPECT_EQ(seen(masked, 35, 0), black) << shader;
		EXPECT_EQ(seen(masked, -15, 0), black) << shader;
	}
}

TEST_F(ShaderUtilTest, bandsFollowPolygonsAndFlagsWave)
{
	// The strip holds its points in pairs, one on the boundary and one further in, so half its
	// size is the number of pairs.
	auto pairs = [](std::vector<Point> polygon) { return ZadaDConvertBoundaryData(nullptr, std::move(polygon), 20).size() / 2; };
	EXPECT_EQ(pairs({{0, 0}, {100, 0}, {100, 100}, {0, 100}}), 4u * 6);              // nothing but corners
	EXPECT_EQ(pairs({{0, 0}, {300, 0}, {300, 100}, {0, 100}}), 4u * 6 + 2);          // one pair on each long edge
	EXPECT_EQ(pairs({{0, 0}, {400, 0}, {400, 100}, {0, 100}}), 4u * 6 + 2 * 2 * 11); // two smooth stretches each
	auto strip = ZadaDConvertBoundaryData(nullptr, {{0, 0}, {300, 0}, {300, 100}, {0, 100}}, 20);
	// The strip begins 60 along the first edge, after the corner, and its partner lies 20 further
	// in.
	EXPECT_EQ(strip[0], Point(60, 0));
	EXPECT_EQ(strip[1], Point(60, 20));

	picture("band");
	auto band = ZadaDCreateCurveNode("band", {{-150, -150}, {150, -150}, {150, 150}, {-150, 150}}, {0, 0, 0, 0});
	// A new band draws nothing here until it is given its polygon again by the update.
	EXPECT_EQ(seen(band, 0, -100), black);
	updateCurveNode(*band, {{-150, -150}, {150, -150}, {150, 150}, {-150, 150}});
	// The band runs inward from -150 to -50, so -100 is inside it and -160 is outside the polygon.
	EXPECT_EQ(seen(band, 0, -100), red); // 100 high, as its picture is
	EXPECT_EQ(seen(band, 0, -160), black);

	// A speed of 0 keeps the wave still, so the pixels do not depend on when the test runs.
	auto flag = ZadaDCreateWaveNode("band", {.A = 40, .speed = 0});
	EXPECT_EQ(seen(flag, 2, 2), red);
	EXPECT_EQ(flag->getMesh().positions.size(), 42u);
	auto &uniforms = flag->getProgramState()->uniforms();
	// 3 pi over the width of 100 makes one and a half waves along the flag.
	EXPECT_FLOAT_EQ(std::get<float>(uniforms.at("w")), float(3 * M_PI / 100));
	// Moved up, the flag leaves 10 bare and covers 110; moved down, the reverse. Both comparisons
	// agree either way.
	EXPECT_EQ(seen(flag, 95, 10) == black, seen(flag, 95, 110) == red); // moved up or down there
}

TEST_F(ShaderUtilTest, aPictureStandsForItsFigure)
{
	auto holder = make<Node>(), figure = make<Node>();
	figure->addChild(picture("body"), 0);
	figure->setPosition(40, 0);
	holder->addChild(figure, 0);
	auto shown = ZadaDCreateSpineRTT(figure);
	// The figure itself is hidden and its picture is drawn in its place, from -10 to 90 in the
	// holder.
	EXPECT_FALSE(figure->isVisible());
	EXPECT_EQ(seen(holder, 80, 0), red);
	EXPECT_EQ(seen(holder, -20, 0), black);
	figure->setPosition(-40, 0);
	// The picture does not follow by itself; this call brings it to the figure's new place.
	updateRTT(*shown, figure);
	EXPECT_EQ(seen(holder, -80, 0), red);
}

TEST_F(ShaderUtilTest, roundPicturesAndThingsThatShine)
{
	auto shown = picture("round");
	auto holder = make<Node>();
	shown->setPosition(10, 0);
	holder->addChild(shown, 7);
	// The clipping node takes over the picture's place and order in the holder, and the picture
	// leaves its parent.
	auto [clip, copy] = ZadaDClipCircleImg(shown);
	EXPECT_FALSE(shown->getParent());
	EXPECT_EQ(clip->getLocalZOrder(), 7);
	EXPECT_EQ(seen(holder, 10, 45), red);
	// 40 across and 40 up is about 57 from the centre, beyond the radius of 50 though still within
	// the square.
	EXPECT_EQ(seen(holder, 10 + 40, 40), black);

	auto group = make<Node>(), deeper = make<Node>();
	auto shines = picture("a"), plainOne = picture("b"), below = picture("c");
	group->addChild(deeper, 0);
	deeper->addChild(shines, 0, "G_1");
	deeper->addChild(plainOne, 0, "light_G");
	plainOne->addChild(below, 0, "G_2");
	// The walk passes through the unnamed node and picks G_1. It does not take light_G, nor G_2
	// beneath it.
	ZadaDMixtureGLONEByParent(*group);
	auto isAdditive = [](const Ref<Sprite> &sprite) {
		return sprite->ownLook() && sprite->ownLook()->blend == Blend::additive();
	};
	EXPECT_TRUE(isAdditive(shines));
	EXPECT_FALSE(isAdditive(plainOne) || isAdditive(below));
	// This call goes by no names, so it also reaches the sprite that the walk above left out.
	ZadaDSetNodeArrayAdditive({group}, true);
	EXPECT_TRUE(isAdditive(below));
}
