/*
 * Models move in 3D on two screens. In testQuat a drag turns one model and swings another around a
 * neighbour by quaternions, while a fourth flies by itself: beginFlight fills path_, flyTo
 * prepares one stretch of it, and fly moves along that stretch frame by frame until it asks flyTo
 * for the next. In testRoad walker and camera keep their places; updateWall brings the walls
 * nearer, and the button changes the speeds of walls, walk and road together.
 */
#include "app/common/helpers/meshNodes.h"
#include "app/common/math/BezierN.h"
#include "app/game/developer/SpaceScreen.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Program.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/space/Keyframes.h"
#include "engine/space/SceneTable.h"
#include "engine/widget/Button.h"

// Things that turn, circle and fly by quaternions and curves, and a street that passes by.
namespace game::developer {

namespace {

constexpr const char *walker = "3d/road/E3D-Syana.c3t";

class testQuat : public SpaceScreen {
public:
	explicit testQuat(Node &layout) : SpaceScreen(layout)
	{
		VellDraw3DAxis(*container_);
		add(pivot_, "Syana", {320, 560, 0}, 15);
		add(circling_, "Syana_Rotate", {500, 560, 0}, 15);
		circling_->setRotation3D({0, -90, 0});
		add(turned_, "node_axi_Rotate", {500, 260, 0}, 0.3);
		VellDraw3DAxis(*turned_);
		for (auto &walking : {pivot_, circling_})
			if (auto clip = modelClip(walker))
				walking->run(clip);
		beginFlight();
		child<Button>("btnToggle")->setClickCallback([this] { onTouch_btnToggle(); });
	}

private:
	void add(const Ref<Model3D> &model, const char *name, Vec3 at, double scale)
	{
		model->setPosition3D(at);
		model->setScale3D(scale);
		container_->addChild(model, 1, name);
	}

	void onTouch_btnToggle()
	{
		// The title names what the next tap brings, not what a drag does now: while drags move the
		// scene, it offers to turn the figures.
		isMoveScene_ = !isMoveScene_;
		child<Button>("btnToggle")->setTitleText(isMoveScene_ ? "点我旋转人物" : "点我移动场景");
	}

	void onDrag(const Touch &touch) override
	{
		Point delta = touch.current - touch.previous;
		if (isMoveScene_)
			container_->setPosition(container_->getPosition() + delta);
		else
			onTouch_move_quat(delta);
	}

	// One thing turns under the finger; another circles its neighbour and keeps looking the same way towards it.
	void onTouch_move_quat(Point delta)
	{
		// The axis lies across the drag, so the model rolls with the finger. A drag of (30, 40)
		// gives the axis (-40, 30), normalized to (-0.8, 0.6), and the angle 50 * 0.01 = 0.5.
		math::Vec3 axis(-delta.y, delta.x), up(0, 1, 0);
		math::Quat turn = getRotationQuat(turned_->matrix());
		setRotationQuat(*turned_, math::Quat::rotateAround_s(turn, turn.clone(), axis.normalize(), delta.length() * 0.01));

		math::Quat around;
		math::Quat::fromAxisAngle_s(around, up, delta.x * 0.01);
		math::Vec3 centre(pivot_->getPosition3D()), way(circling_->getPosition3D());
		// The rotation works about the origin, so the place is first taken relative to pivot_ and
		// moved back afterwards. At the start that is (500 - 320, 0, 0) = (180, 0, 0), and the
		// distance stays 180 however far it circles.
		way.subtract(centre);
		math::Vec3::transformQuat_s(way, way, around).add(centre);
		circling_->setPosition3D({way.x, way.y, way.z});
		math::Quat facing = getRotationQuat(circling_->matrix());
		// The same angle about the same axis as the circling, so the side turned to pivot_ stays
		// turned to it. The rotation is read back from the model at each drag; normalizing keeps
		// rounding errors from adding up.
		setRotationQuat(*circling_, math::Quat::rotateAround_s(facing, facing.clone(), up, delta.x * 0.01).normalize());
	}

	// --- along two curves, for ever

	void beginFlight()
	{
		// The second curve starts at (0, 5, -10), where the first ends, and ends at (-1, 0, 0),
		// where the first starts. The loop is closed, so going back to the beginning is no visible
		// leap.
		for (const std::vector<math::Vec3> &curve :
			 {std::vector<math::Vec3>{{-1, 0, 0}, {-5, 2, -5}, {0, 5, -10}}, {{0, 5, -10}, {5, 2, -5}, {-1, 0, 0}}})
			for (const math::Vec3 &point : math::BezierN(curve).getPointList(20))
				path_.push_back(point);
		std::vector<Vec3> places;
		for (const math::Vec3 &at : path_) {
			log(format("%d: Vec3 {x:%f, y:%f, z:%f}", {places.size(), at.x, at.y, at.z}));
			places.push_back({at.x, at.y, at.z});
		}
		auto sky = make<Node3D>(); // a unit of the path is many points there
		sky->setPosition3D({320, 780, 0});
		sky->setScale3D(40);
		container_->addChild(sky, 1);
		VellDraw3DLineList(*sky, places);
		flying_->setScale3D(0.2);
		sky->addChild(flying_, 1, "Syana_Bezier");
		VellDraw3DAxis(*flying_);
		// Needs path_ filled with at least two points, and must come before the first fly, which
		// reads what it sets.
		flyTo(1);
		node.schedule([this](double seconds) { fly(seconds); });
	}

	void flyTo(size_t next)
	{
		next_ = next < path_.size() ? next : 1; // from the last point it jumps back to the first
		// The stretch runs from next_ - 1 to next_, so next_ must not be 0. The clone keeps the
		// point in path_ unchanged.
		math::Vec3 way = path_[next_].clone().subtract(path_[next_ - 1]);
		wayTime_ = math::Vec3::distance_s(path_[next_], path_[next_ - 1]);
		flown_ = 0;
		from_ = getRotationQuat(flying_->matrix());
		math::Quat::fromViewUp_s(to_, way.normalize());
	}

	void fly(double seconds)
	{
		flown_ += seconds;
		// A stretch of 0.5 units is at ratio 0.4 after 0.2 seconds. Between two equal points
		// wayTime_ is 0: the ratio is then 1, without a division by zero, and flyTo follows in the
		// same call.
		double ratio = wayTime_ > 0 ? std::min(1.0, flown_ / wayTime_) : 1;
		math::Vec3 at = path_[next_ - 1].clone().lerp(path_[next_], ratio);
		flying_->setPosition3D({at.x, at.y, at.z});
		setRotationQuat(*flying_, from_.clone().slerp(to_, ratio));
		if (flown_ >= wayTime_)
			flyTo(next_ + 1);
	}

	Ref<Node> container_ = child("container");
	Ref<Model3D> pivot_ = loadModel(walker), circling_ = loadModel(walker), flying_ = loadModel(walker);
	Ref<Model3D> turned_ = loadModel("3d/pet/tortoise/tortoise.c3b");
	bool isMoveScene_ = false;
	std::vector<math::Vec3> path_;
	size_t next_ = 1;
	double wayTime_ = 0, flown_ = 0; // a unit a second
	math::Quat from_, to_;
};

// Somebody walks down a street, but it is the street that moves.
class testRoad : public SpaceScreen {
public:
	explicit testRoad(Node &layout) : SpaceScreen(layout)
	{
		setBlurBGEnable(false);
		VellDraw3DAxis(*container_);
		Size screen = director().screen().realSize;
		auto camera = make<Camera3D>();
		camera->setPerspective(60, screen.width / screen.height, 1, 10000);
		camera->setPosition3D({0, 2, 0});
		camera->lookAt({0, 0, -8});
		street_->addChild(camera, 0, "_camera");
		addSign("mesh_bg", "far_battle_meadow", {0, -8.8, -100}, {0.5, 0}, 0.12);
		road_ = ZadaDCreateMeshNodeByCfg("shaderCfgRoad", street_).programState;
		Ref<Model3D> person = loadModel(walker);
		person->setScale3D(0.05);
		person->setRotation3D({0, 180, 0});
		person->setPosition3D({0, 0, -3});
		street_->addChild(person, 1, "Syana");
		if (walk_)
			person->run(walk_);
		constexpr int walls = 6;
		for (int i = 0; i < walls; i++)
			for (int side : {-1, 1}) {
				// Six pairs, 100 / 6 apart: z is -3, then about -19.7, and about -86.3 for the
				// last. The anchor puts the inner edge of each picture at x = -1 or 1, so the
				// walls extend outwards and leave the street free.
				Vec3 at{side * 1.0, -2.5, -3 - i * far / walls};
				walls_.push_back(addSign((side < 0 ? "left_wall_" : "right_wall_") + std::to_string(i + 1), "street_old", at,
										 {side < 0 ? 1.0 : 0.0, 0}, 0.01, side < 0));
			}
		node.schedule([this](double) { updateWall(); });
		child<Button>("btnToggle")->setClickCallback([this] { onTouch_btnToggle(); });
	}

private:
	static constexpr double kBaseWalkSpeed = 0.1, kHighWalkSpeed = 6 * kBaseWalkSpeed, far = 100; // a frame

	Ref<Billboard> addSign(const std::string &name, const char *picture, Vec3 at, Point anchor, double scale,
						   bool isFlipped = false)
	{
		auto sign = make<Billboard>();
		auto sprite = make<Sprite>(picture);
		sprite->setAnchorPoint(anchor);
		sprite->setFlippedX(isFlipped);
		sign->addChild(sprite, 0);
		sign->setPosition3D(at);
		sign->setScale3D(scale);
		street_->addChild(sign, 0, name);
		return sign;
	}

	// Who has reached the eye stands far away again.
	void updateWall()
	{
		for (auto &wall : walls_) {
			double z = wall->getPositionZ();
			// The way from -100 to 0 takes about 1000 calls at 0.1 and about 167 at 0.6.
			wall->setPositionZ(z > 0 ? -far : z + wallSpeed_);
		}
	}

	void onTouch_btnToggle()
	{
		// Comparing doubles exactly works here, since wallSpeed_ is only ever given one of the two
		// constants. isFast tells of the speed after this tap.
		bool isFast = wallSpeed_ == kBaseWalkSpeed;
		wallSpeed_ = isFast ? kHighWalkSpeed : kBaseWalkSpeed;
		child<Button>("btnToggle")->setTitleText(isFast ? "点我正常速度" : "点我加速速度");
		if (walk_)
			walk_->setSpeed(wallSpeed_ / kBaseWalkSpeed);
		if (road_)
			road_->set("u_speedY", isFast ? 10.f : 0.5f);
	}

	void onDrag(const Touch &touch) override
	{
		container_->setPosition(container_->getPosition() + touch.current - touch.previous);
	}

	Ref<Node> container_ = child("container"), street_ = child("World3D");
	Ref<ProgramState> road_;
	Ref<KeyframeAction> walk_ = modelClip(walker);
	std::vector<Ref<Billboard>> walls_;
	double wallSpeed_ = kBaseWalkSpeed;
};

const Screen<testQuat> quat{"testQuat"};
const Screen<testRoad> road{"testRoad"};

} // namespace

} // namespace game::developer
