/*
 * Shows five small scenes that try the engine's work in space: axes and math values, a walker
 * under a turning camera, a world drawn into a texture, lit meshes with a jointed arm, and a
 * figure with an effect on a bone. Each scene is built whole in its constructor and then runs on
 * repeating actions or model clips. Drags reach the scenes through onDrag(); the editor-like
 * camera keeps its own turn, while the ball and the eagle use the helpers of the base class. The
 * functions before the scenes make what they need by code, such as pictures, grid lines and the
 * arm's mesh.
 */
#include "app/common/helpers/effects.h"
#include "app/common/helpers/meshNodes.h"
#include "app/common/math/Color.h"
#include "app/game/developer/SpaceScreen.h"
#include "app/game/developer/panel/valueDump.h"
#include "engine/base/Log.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/space/Keyframes.h"
#include "engine/space/SceneTable.h"

// Worlds seen by cameras of their own, and single things in space. ./dev run --open testUnityExport
namespace game::developer {

namespace {

Ref<Model3D> walkingModel(const std::string &file, double scale)
{
	Ref<Model3D> model = loadModel(file);
	model->setScale3D(scale);
	// A file without a clip still gives a model, which then stands still.
	if (auto clip = modelClip(file))
		model->run(clip);
	return model;
}

// The math library's values in their written form, and the axes of space.
class testMathlib : public SpaceScreen {
public:
	explicit testMathlib(Node &layout) : SpaceScreen(layout)
	{
		VellDraw3DAxis(*child("container"));
		// All are default-constructed, so the log tells what each type starts as.
		log("v3_1 = " + math::Vec3().toString());
		log("v4_1 = " + math::Vec4().toString());
		log("m3_1 = " + math::Mat3().toString());
		log("m4_1 = " + math::Mat4().toString());
		log("c4_1 =  " + math::Color().toString());
	}
};

// A grid and a walker, seen by a camera that turns like a ball under the finger.
class testUnityExport : public SpaceScreen {
public:
	explicit testUnityExport(Node &layout) : SpaceScreen(layout)
	{
		Size screen = director().screen().realSize;
		camera_->setPerspective(60, screen.width / screen.height, 0.1, 2000);
		Ref<Node> world = child("World3D");
		world->addChild(camera_, 0, "EitorCamera");
		// 41 lines each way, one unit apart from -20 to 20.
		world->addChild(make<Model3D>(Mesh3D::of(grid(1, 20))), 0, "WorldGrid");
		auto walker = make<Node3D>();
		walker->setPosition3D({0, 3, 0});
		auto tortoise = walkingModel("3d/pet/tortoise/tortoise.c3b", 0.002);
		tortoise->setRotation3D({0, 180, 0}); // it looks to the right, and sets out to the left
		walker->addChild(tortoise, 0, "tortoise");
		world->addChild(walker, 0, "node_character");
		// A function rather than one action, so that both turns in the sequence get an action of
		// their own.
		auto turn = [] { return rotateBy(1, Vec3{0, 180, 0}); };
		// The first walk goes from the middle to -15, the later ones across 30 units in the same
		// ten seconds, so they are twice as fast.
		walker->run(forever(sequence({moveTo(10, {-15, 0}), turn(), moveTo(10, {15, 0}), turn()})));
		// Puts the camera in its place at once; otherwise it would stay at its starting position
		// until the first drag.
		updateCameraTransform();
	}

private:
	static std::vector<Mesh3D::Line> grid(double spacing, int count)
	{
		std::vector<Mesh3D::Line> lines;
		double end = spacing * count;
		for (int i = -count; i <= count; i++) {
			double at = spacing * i;
			// The two lines through the middle get colours of their own, reddish along x and
			// bluish along z; the rest are grey.
			lines.push_back({{-end, 0, at}, {end, 0, at}, i ? Color{75, 75, 75} : Color{167, 68, 83}});
			lines.push_back({{at, 0, -end}, {at, 0, end}, i ? Color{75, 75, 75} : Color{62, 96, 139}});
		}
		return lines;
	}

	// How high a point of the screen lies on the ball, or on the sheet that goes on from it.
	static double projectToSphere(double radius, double x, double y)
	{
		// The ball and the sheet meet at radius / √2, where both are equally high: for radius 1
		// that is 0.707. A corner of the screen, at (1, 1), is 1.414 away and gets 0.5 / 1.414 =
		// 0.354, so the height falls off smoothly and is defined beyond the ball too.
		double away = std::hypot(x, y), edge = radius * M_SQRT1_2;
		return away < edge ? std::sqrt(radius * radius - away * away) : edge * edge / away;
	}

	void onDrag(const Touch &touch) override
	{
		constexpr double radius = 1;
		Size screen = director().screen().realSize;
		auto onBall = [&](Point at) {
			// Screen places become -1 to 1 in both directions, with 0 in the middle.
			double x = 2 * at.x / screen.width - 1, y = 2 * at.y / screen.height - 1;
			math::Vec3 place(x, y, projectToSphere(radius, x, y));
			// Turned along with the camera, so that the axis found from these points is one of the
			// world and not of the screen.
			return math::Vec3::transformQuat_s(place, place, turn_);
		};
		math::Vec3 from = onBall(touch.previous), to = onBall(touch.current), axis;
		// From the new place back to the old one: the camera turns against the finger, so the
		// world seems to follow it.
		math::Vec3::cross_s(axis, to, from).normalize();
		// The chord over twice the radius is the sine of half the arc between the points. Places
		// on the sheet can lie further apart than the ball is wide: opposite corners are 2.83
		// apart, which gives 1.41, and min keeps asin within its range.
		double way = math::Vec3::distance_s(to, from), angle = std::asin(std::min(1.0, way / (2 * radius)));
		math::Quat more;
		math::Quat::fromAxisAngle_s(more, axis, angle);
		// The new turn goes on the left because its axis is one of the world. The clone keeps the
		// old turn readable while turn_ is being written.
		math::Quat::multiply_s(turn_, more, turn_.clone());
		updateCameraTransform();
	}

	void updateCameraTransform() // it turns about the world's middle
	{
		constexpr double orbitDistance = 20;
		setRotationQuat(*camera_, turn_);
		// The camera's place and its own rotation follow the same turn, so it keeps facing the
		// same way relative to the middle, and its distance stays √(10² + 20²), about 22.4.
		math::Vec3 place(0, 10, orbitDistance);
		math::Vec3::transformQuat_s(place, place, turn_);
		camera_->setPosition3D({place.x, place.y, place.z});
	}

	Ref<Camera3D> camera_ = make<Camera3D>();
	// No turn at all, the start that later drags multiply onto.
	math::Quat turn_{0, 0, 0, 1};
};

// A world that is seen only in a picture, which turns on the screen.
class testCameraFrameBuffer : public SpaceScreen {
public:
	explicit testCameraFrameBuffer(Node &layout) : SpaceScreen(layout)
	{
		constexpr int width = 1050, height = 1500;
		auto buffer = make<Texture>(width, height, "FrameBuffer");
		auto picture = child<Sprite>("FrameBufferSprite");
		picture->setTexture(buffer);
		// The picture drawn by the camera would otherwise stand on its head in the sprite.
		picture->setFlippedY(true);
		// A quarter turn in five seconds, so a full one takes 20.
		picture->run(forever(rotateBy(5, 90)));
		bob(*child("ef_1009_dark"), 200);

		Ref<Node> world = child("World3D");
		auto sign = make<Billboard>();
		// Pixels are far too large as units of this world: at 0.01 a picture 100 pixels wide
		// measures one unit.
		sign->setScale3D(0.01);
		sign->addChild(make<Sprite>("ef_1009_fire.png"), 0);
		// The height is in units of the parent, so the sign's own small scale doesn't shrink it;
		// on the screen above, the same movement needs 200.
		bob(*sign, 2);
		world->addChild(sign, 0, "ImageFinger");
		world->addChild(walkingModel("3d/pet/tortoise/tortoise.c3b", 0.005), 0, "tortoise");
		auto camera = make<Camera3D>();
		// The same proportions as the texture, 1050 to 1500, so that nothing in the picture is
		// stretched.
		camera->setPerspective(60, double(width) / height, 0.3, 1000);
		camera->setPosition3D({0, 0, 20});
		// With this target the camera draws into the texture that the sprite shows, on a white
		// ground.
		camera->setTarget(buffer, {255, 255, 255, 255});
		camera->setDepth(-1);
		world->addChild(camera, 0, "Camera");
	}

private:
	// Up and down cancel out, so the node doesn't drift however long it runs.
	static void bob(Node &node, double height) { node.run(forever(sequence({moveBy(1, {0, height}), moveBy(1, {0, -height})}))); }
};

// A square picture of code's own.
Ref<Texture> painted(const char *name, const std::function<Color(double x, double y)> &colorAt) // places from -1 to 1
{
	constexpr int side = 64;
	Pixels pixels(side, side);
	for (int y = 0; y < side; y++)
		for (int x = 0; x < side; x++) {
			// The first and last pixel hit -1 and 1 exactly, since the division is by side - 1.
			// Rows run downwards while y grows upwards, so row 0 is y = 1.
			Color color = colorAt(2.0 * x / (side - 1) - 1, 1 - 2.0 * y / (side - 1));
			// Red takes the lowest byte, then green and blue; the top byte makes every pixel
			// opaque.
			pixels.at(x, y) = 0xff000000u | uint32_t(color.b) << 16 | uint32_t(color.g) << 8 | color.r;
		}
	return make<Texture>(pixels, name);
}

Color colorOf(math::Vec3 direction)
{
	// Maps -1 to 0, 0 to 127 and 1 to 255, as a normal map stores directions. Each part must lie
	// within -1 to 1 to fit the byte.
	auto part = [](double way) { return uint8_t(127.5 + 127.5 * way); };
	return {part(direction.x), part(direction.y), part(direction.z)};
}

// An arm along x, two units long, whose corners follow three joints that stand one below the other.
struct Arm {
	static constexpr int rings = 24, around = 12;
	// The arm's length of 2 shared among three joints.
	static constexpr double joint = 2.0 / 3;

	static Ref<Mesh3D> mesh()
	{
		auto arm = make<Mesh3D>();
		for (int ring = 0; ring <= rings; ring++)
			for (int i = 0; i <= around; i++) {
				// The loops include both ends: 25 rings of 13 corners. The last corner of a ring
				// lies on the first but has v = 1, so the texture closes without running backwards
				// over the seam.
				double share = double(ring) / rings, turn = 2 * M_PI * i / around, y = std::cos(turn), z = std::sin(turn);
				constexpr double thick = 0.16;
				arm->corners.push_back({.x = float(2 * share - 1),
										.y = float(y * thick),
										.z = float(z * thick),
										.u = float(share),
										.v = float(i) / around,
										.ny = float(y),
										.nz = float(z)});
				// Ring 8 has share 1/3 and place 0.5, so it hangs about half each on joints 0 and
				// 1. Ring 12 gives 1 and follows joint 1 alone; the last ring is held at 2 and
				// follows joint 2 alone.
				double place = std::clamp(share * 3 - 0.5, 0.0, 2.0); // from one joint's middle to the next one's
				// Held at 1 so that first + 1 stays within the three joints; at place 2 the second
				// one then carries the full 255.
				auto first = uint8_t(std::min(place, 1.0));
				auto second = uint8_t(std::lround((place - first) * 255));
				// The two weights add up to 255 for every corner.
				arm->skins.push_back({{first, uint8_t(first + 1)}, {uint8_t(255 - second), second}});
			}
		// Two triangles for each square between a ring and the next. The last corner of a ring is
		// left out, as at + 1 would already belong to the next ring. The highest index is 324,
		// which fits 16 bits.
		for (int at = 0; at < rings * (around + 1); at++)
			if (at % (around + 1) != around)
				for (int index : {at, at + around + 1, at + 1, at + 1, at + around + 1, at + around + 2})
					arm->indices.push_back(uint16_t(index));
		return arm;
	}

	// The first holds the second, and so on, so that a bend goes on to the end.
	static std::vector<Ref<Node3D>> joints(Node &model)
	{
		std::vector<Ref<Node3D>> joints;
		Node *parent = &model;
		// Each place is relative to the joint before, so along the model they stand at -1, -1/3
		// and 1/3, where the thirds of the arm begin.
		for (double x : {-1.0, joint, joint}) {
			joints.push_back(make<Node3D>());
			joints.back()->setPositionX(x);
			parent->addChild(joints.back(), 0);
			parent = joints.back().get();
		}
		return joints;
	}
};

// A textured ball in the light, which drags turn. Below it three that are lit in other ways: by the picture of a lit ball, with
// bumps, and by sun, lamp and spotlight. Above it an arm that bends.
class testSphereView : public SpaceScreen {
public:
	explicit testSphereView(Node &layout) : SpaceScreen(layout)
	{
		auto vec3 = [](const char *name, double x, double y, double z) {
			return Value::table({{"attr", "vec3"}, {"name", name}, {"value", Value::list({x, y, z})}});
		};
		Value picture = Value::table({{"attr", "texture"}, {"name", "_Noise"}, {"value", "loginInitBg_qx"}});
		picture.set("texParam", Value::list({"linear", "linear", "repeat", "repeat"}));
		Value param = Value::list({picture, vec3("lightPos", 10000, 10000, 6000), vec3("lightAmbient", 0.76, 0.76, 0.76),
								   vec3("lightDiffuse", 0.8, 0.8, 0.8),
								   Value::table({{"attr", "float"}, {"name", "u_alpha"}, {"value", 0.05}})});
		ball_ = ZadaDCreateMeshNode(sphere_meshData(), {1, 1}, "lightpbr", param).node;
		// The cast isn't checked: it relies on the mesh node being one in space. The casts to
		// Model3D further down rely on the same.
		static_cast<Node3D &>(*ball_).setScale3D(200);
		child("centre")->addChild(ball_, 0);

		auto texture = [](const char *name, const Ref<Texture> &shown) {
			// Hands over the texture itself, where the picture above is given by name.
			return Value::table({{"attr", "#texture"}, {"name", name}, {"value", Value::handle(shown)}});
		};
		// One list for all the shaders below, the arm's included, so a change here shows on each
		// of them.
		Value lights = Value::list({vec3("lightPos", 10000, 10000, 6000), vec3("lightAmbient", 0.3, 0.3, 0.3),
									vec3("lightDiffuse", 0.8, 0.8, 0.7), vec3("sunDirection", -1, -1, -1),
									vec3("sunColor", 0.7, 0.6, 0.4), vec3("lampColor", 0.2, 0.4, 1)});
		lights.push(texture("_LightMap", painted("litBall", [](double x, double y) {
								// Brightest at the upper right: the middle gets 0.6, the lower
								// left corner is held at 0.1 and the upper right at 1.
								double bright = std::clamp(0.6 + 0.5 * (x + y), 0.1, 1.0) * 255;
								return Color{uint8_t(bright), uint8_t(bright * 0.9), uint8_t(bright * 0.7)};
							})));
		lights.push(texture("_NormalMap", painted("bumps", [](double x, double y) {
								double up = std::sin(x * 25) * 0.6, side = std::sin(y * 25) * 0.6;
								// Both waves reach 0.6 at most, so the value under the root stays
								// at 0.64 or more and the root is defined.
								return colorOf({up, side, std::sqrt(1 - up * up / 2 - side * side / 2)});
							})));
		double x = -200;
		for (const char *shader : {"lightMap3d", "lightMapNormal3d", "lightNormalMesh"}) {
			Ref<Node> small = ZadaDCreateMeshNode(sphere_meshData(), {1, 1}, shader, lights).node;
			static_cast<Model3D &>(*small).setTexture(director().pictures().ownTexture("loginInitBg_qx"));
			static_cast<Node3D &>(*small).setScale3D(80);
			small->setPosition(x, -340);
			child("centre")->addChild(small, 0);
			x += 200;
		}

		Ref<Node> arm = ZadaDCreateMeshNode(sphere_meshData(), {1, 1}, "lightNormalMesh", lights).node;
		auto &model = static_cast<Model3D &>(*arm);
		// The node is made with the ball's mesh to get shader and lights set up; the arm's corners
		// then take its place.
		model.setMesh(Arm::mesh());
		model.setTexture(director().pictures().ownTexture("loginInitBg_qx"));
		model.setScale3D(150);
		model.setPosition(-60, 390);
		child("centre")->addChild(arm, 0);
		auto joints = Arm::joints(model);
		// The order of this list must match the joint numbers in the mesh's skins: 0 at the root,
		// 2 at the end.
		model.setJoints(joints);
		// The first joint stays still and holds the arm in place. The others swing by 50, -100 and
		// 50 degrees, which adds up to 0, so the bend returns to its start every four seconds.
		for (size_t i = 1; i < joints.size(); i++)
			joints[i]->run(forever(sequence({rotateBy(1, 50), rotateBy(2, -100), rotateBy(1, 50)})));
	}

private:
	void onDrag(const Touch &touch) override { turnByDrag(touch, *ball_); }
	void onDragEnd() override { keepTurn(*ball_); }

	Ref<Node> ball_;
};

// A figure that carries a flame on one of its bones, whatever it does.
class EffekseerTestView : public SpaceScreen {
public:
	explicit EffekseerTestView(Node &layout) : SpaceScreen(layout)
	{
		constexpr const char *file = "3d/pet/eagle/et_eagle04.c3b";
		eagle_->setScale3D(4);
		// The clip is looked up by the same file that eagle_ is loaded from, so both names have to
		// change together.
		if (auto clip = modelClip(file)) {
			clip->setSpeed(0.8);
			// These frames only go into the log; they don't cut the clip that runs.
			Value idle = Value::table({{"startFrame", 0}, {"endFrame", clip->lastFrame()}});
			log("老鹰配置\n" + dumpString(Value::table({{"idle", idle}}), 10));
			log("idle: start = " + idle["startFrame"].toText() + ", end = " + idle["endFrame"].toText());
			// Counts 60 frames to the second, without regard to the speed set above.
			log("动画时长: = " + Value(clip->lastFrame() / 60).toText());
			eagle_->run(clip);
		}
		child("node_pet")->addChild(eagle_, 0, "sprite_animal");
		for (double above : {0, 60}) { // where the figure stands, and a point above
			auto marker = make<Sprite>("chat_icon_red_white_grid.png");
			marker->setPosition(0, above);
			child("node_pet")->addChild(marker, 10);
		}
		log("bone Bip001 Spine");
		// The key is the name of a bone in the model, so another figure needs the name of one of
		// its own. Place and scale belong to the flame alone.
		ZadaDCreatePuEffect(*eagle_,
							{{"Bip001 Spine", {{.plist = "et_flame1_display.plist", .pos = {0, 6}, .scale = {0.3, 0.3}}}}});
	}

private:
	void onDrag(const Touch &touch) override { turnByDrag(touch, *eagle_); }
	void onDragEnd() override { keepTurn(*eagle_); }

	// Loaded before the constructor's body runs, which already scales it and starts its clip.
	Ref<Model3D> eagle_ = loadModel("3d/pet/eagle/et_eagle04.c3b");
};

// The quoted names are those under which the scenes are opened.
const Screen<testMathlib> mathlib{"testMathlib"};
const Screen<testUnityExport> unityExport{"testUnityExport"};
const Screen<testCameraFrameBuffer> frameBuffer{"testCameraFrameBuffer"};
const Screen<testSphereView> sphere{"testSphereView"};
const Screen<EffekseerTestView> effekseer{"EffekseerTestView"};

} // namespace

} // namespace game::developer
