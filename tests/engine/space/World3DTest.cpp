#include "../draw/DrawTest.h"
#include "engine/draw/Mesh3D.h"
#include "engine/draw/Program.h"
#include "engine/space/Keyframes.h"
#include "engine/space/SceneTable.h"

// A window of 640 x 1136 points. The camera stands at the origin and sees 10 units of height 5 units away: 113.6 points a unit.
struct World3DTest : DrawTest {
	Ref<World3D> world = make<World3D>();
	Ref<Camera3D> camera = make<Camera3D>();
	static constexpr double unit = 113.6, middleX = 320, middleY = 568;

	World3DTest()
	{
		camera->setPerspective(90, 640.0 / 1136, 0.1, 100);
		world->addChild(camera, 0, "camera");
		scene.addChild(world, 0);
	}
	Ref<Model3D> plane(Color color, Vec3 at, double size = 1)
	{
		auto model = make<Model3D>(Mesh3D::plane());
		model->setPosition3D(at);
		model->setScale3D(size);
		model->setColor(color);
		world->addChild(model, 0);
		return model;
	}
	Color seen(double x, double y) { return at(middleX + x * unit, middleY + y * unit); }
};

TEST_F(World3DTest, thingsAreSmallerFarAwayAndHideWhatIsBehindThem)
{
	plane(red, {0, 0, -5});
	auto far = plane(blue, {0, 0, -10}, 4); // seen as if 2 units large
	plane(green, {0.5, 0.5, -5}, 0.2)->setOpacity(127.5);
	show();
	EXPECT_EQ(seen(-0.45, 0), red);
	EXPECT_EQ(seen(-0.55, 0), blue);
	EXPECT_EQ(seen(-0.95, 0.95), blue);
	EXPECT_EQ(seen(-1.05, 0), black);

	// light shines through: drawn last, whatever the order of the tree
	auto glass = plane(green, {0, 0, -4}, 0.4);
	glass->setLocalZOrder(-1);
	glass->setTransparent(true);
	glass->setOpacity(127.5);
	show();
	EXPECT_EQ(seen(0, 0), Color(127, 128, 0));

	// without a depth test the order of the tree counts
	far->setDepthTest(false);
	show();
	EXPECT_EQ(seen(-0.45, 0), blue);

	// turned away from the viewer a plane gets narrow
	far->setVisible(false);
	glass->setVisible(false);
	auto ground = plane(white, {0, -1, -5}, 2);
	ground->setRotation3D({-90, 0, 0});
	show();
	EXPECT_EQ(seen(0, -0.9), white);
	EXPECT_EQ(seen(1.1, -1.2), white); // nearer, so wider
	EXPECT_EQ(seen(1.1, -0.9), black);
	EXPECT_EQ(seen(0, -0.8), black);
}

// The upper edge of a plane goes with a joint, the lower one stays; what weighs nothing has no say.
TEST_F(World3DTest, cornersFollowTheirJoints)
{
	auto model = plane(red, {0, 0, -5}, 2);
	auto mesh = model->getMesh();
	mesh->skins = {{{0}}, {{0, 1, 1}, {255, 0, 255}}, {{1}}, {{1}}};
	std::vector<Ref<Node3D>> joints{make<Node3D>(), make<Node3D>()};
	for (auto &joint : joints)
		model->addChild(joint, 0);
	joints[1]->setPosition3D({0, 0.5, 0});
	model->setJoints(joints);
	show();
	EXPECT_EQ(seen(-0.9, 0.9), red); // as it stands it is a plain plane
	EXPECT_EQ(seen(1.5, 0.9), black);

	joints[1]->setPosition3D({0.5, 0.5, 0});
	show();
	EXPECT_EQ(seen(-0.9, 0.9), black);
	EXPECT_EQ(seen(1.8, 0.9), red);
	EXPECT_EQ(seen(-0.9, -0.95), red);
	EXPECT_EQ(seen(1.2, -0.95), black);
}

TEST_F(World3DTest, theWorldStandsInTheOrderOfFlatNodes)
{
	plane(red, {0, 0, -5}, 4);
	scene.addChild(box(blue, {middleX, middleY}), -1);
	scene.addChild(box(green, {middleX + 100, middleY}), 1);
	auto sign = make<Billboard>();
	sign->setPosition3D({0, 1, -2.5});
	sign->setScale3D(0.01);
	sign->addChild(box(white, {0, 0}, {50, 50}), 0); // half a unit, seen twice as large
	world->addChild(sign, 0);
	show();
	EXPECT_EQ(seen(0, 0), red);
	EXPECT_EQ(at(middleX + 100, middleY), green);
	EXPECT_EQ(seen(0.48, 2.48), white);
	EXPECT_EQ(seen(0.52, 2), black);
	EXPECT_EQ(camera->project({0, 1, -2.5}), Point(middleX, middleY + 2 * unit));

	// the camera moves on, and all follow
	camera->setPosition3D({0, 0, -1});
	show();
	EXPECT_EQ(seen(0, 1.5), red); // the plane's edge is at 2 x 5 / 4
	EXPECT_EQ(seen(0, 5 / 1.5 + 0.8), white);

	// all that holds for flat things reaches them
	world->setPosition(100, 0);
	world->setCascadeOpacityEnabled(true);
	world->setOpacity(127.5);
	world->setContentSize(scene.getContentSize());
	world->setClippingEnabled(true);
	show();
	EXPECT_EQ(at(99, middleY), black);
	EXPECT_EQ(at(middleX, middleY + 100), Color(128, 0, 0));
}

TEST_F(World3DTest, aCameraFillsATextureThatASpriteShows)
{
	auto buffer = make<Texture>(200, 400);
	camera->setTarget(buffer, white);
	camera->setPerspective(90, 0.5, 0.1, 100);
	plane(red, {0, 2.5, -5}, 2); // 80 pixels, above the middle
	auto sprite = make<Sprite>(frameOf(buffer));
	sprite->setFlippedY(true);
	sprite->setPosition(300, 500);
	scene.addChild(sprite, 1);
	show();
	EXPECT_EQ(at(300, 600), red);
	EXPECT_EQ(at(300, 400), white);
	EXPECT_EQ(at(middleX + 150, middleY), black); // not on the screen itself

	camera->setFlag(4); // what doesn't have it isn't seen by this camera
	world->getChildren()[1]->as<Model3D>()->setCameraMask(2);
	show();
	EXPECT_EQ(at(300, 600), white);
}

TEST_F(World3DTest, modelsStandAmongFlatNodes)
{
	auto holder = make<Node>();
	holder->setPosition(100, 200);
	scene.addChild(holder, 0);
	auto model = make<Model3D>(Mesh3D::box(red));
	model->setScale3D(100); // points
	model->setPosition3D({50, 50, -50});
	holder->addChild(model, 0);
	holder->addChild(box(blue, {100, 50}, {60, 60}), 1);
	show();
	Color front = at(120, 240); // in the light
	EXPECT_GT(front.r, 150);
	EXPECT_EQ(front.g, 0);
	EXPECT_EQ(at(200, 250), blue);
	EXPECT_EQ(at(98, 250), black);
	model->setPositionZ(400); // closer to the eye, so larger and farther from the screen's middle
	show();
	EXPECT_EQ(at(120, 240), black);
	EXPECT_GT(at(40, 100).r, 150);
}

TEST_F(World3DTest, turnsAreReadBack)
{
	auto node = make<Node3D>();
	for (Vec3 turn : {Vec3{10, 20, 30}, Vec3{-170, 60, 10}, Vec3{0, -89, 0}, Vec3{0, 180, 0}}) {
		node->setRotation3D(turn);
		Matrix before = node->matrix();
		node->setMatrix(before);
		for (size_t i = 0; i < 16; i++)
			EXPECT_NEAR(node->matrix().m[i], before.m[i], 1e-9) << turn.x << " " << turn.y << " " << turn.z;
		Matrix nothing = before * before.inverse();
		for (int i = 0; i < 16; i++)
			EXPECT_NEAR(nothing.m[size_t(i)], i % 5 == 0, 1e-9);
	}
}

TEST_F(World3DTest, clipsMoveWhatTheyNameAndStopAtTheirEvents)
{
	auto scene3D = buildScene(sceneTable("battleground_0002")).root;
	world->addChild(scene3D, 0);
	auto ground = scene3D->find<Node3D>("Plane_Ground");
	ground->setProgramState(make<ProgramState>(all.pictures().programNamed("roadUVShader")));
	auto offset = [&] { return std::get<std::array<float, 4>>(ground->getProgramState()->uniforms().at("_MainTex_ST"))[3]; };

	auto walk = KeyframeAction::named("SceneMove");
	int waves = 0;
	walk->setFrameEventHandler([&](const std::string &event) {
		EXPECT_EQ(event, "Wave");
		waves++;
		walk->pause();
	});
	scene3D->run(walk);
	walk->pause();
	all.frame(1);
	EXPECT_EQ(walk->frame(), 0);
	for (int end : {72, 142, 212, 282}) { // however long a frame is, none is passed over
		walk->resume();
		all.frame(3);
		EXPECT_EQ(walk->frame(), end);
		EXPECT_EQ(ground->getPositionZ(), -14.8);
	}
	EXPECT_EQ(waves, 4);
	EXPECT_FLOAT_EQ(offset(), -2.6f);
	walk->play(30);
	EXPECT_FLOAT_EQ(offset(), -0.3f);

	// curves: half-way between two keys, as steep as both say
	auto shake = KeyframeAction::named("testShake");
	ground->run(shake);
	shake->play(3);
	EXPECT_NEAR(ground->getPositionX(), -38.84867 / 2 + 0.1 / 8 * (0 - 89.20193), 1e-6);
}

TEST_F(World3DTest, figuresAreTablesTooAndTheirBonesCarryThings)
{
	for (const char *name : {"3d/pet/eagle/et_eagle04.c3b", "3d/pet/tortoise/tortoise.c3b", "3d/road/E3D-Syana.c3t"}) {
		auto model = loadModel(name);
		world->addChild(model, 0);
		ASSERT_TRUE(modelClip(name)) << name;
		model->run(modelClip(name));
		all.frame(0.3);
	}
	auto eagle = loadModel("et_eagle04");
	auto spine = eagle->find<Node3D>("Bip001 Spine");
	ASSERT_TRUE(spine);
	auto load = make<Node3D>();
	spine->addChild(load, 0);
	Vec3 before = load->worldMatrix().origin();
	eagle->setPosition3D({1, 2, 3});
	EXPECT_NEAR(load->worldMatrix().origin().z, before.z + 3, 1e-9);
}
