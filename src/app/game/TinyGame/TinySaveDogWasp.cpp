/*
 * Turns a node into a wasp: a round body that flies and a picture on it that is turned separately.
 * init() has to come first, as the flight needs the body; gotoAndStartPatrol() then hides the
 * wasp, sends it off and ends in a loop of aim() and dash(). These two set only velocity and
 * picture, and the physics world does the moving. attackTarget_ links them: dash() acts only if
 * aim() has found its target in reach.
 */
#include "app/game/TinyGame/TinySaveDogWasp.h"

#include "app/game/TinyGame/TinySaveDogDefines.h"
#include "app/game/TinyGame/TinySaveDogMapUtils.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

#include <numbers>

namespace game {

namespace {

constexpr double kWaspAttackRange = 200, kWaspStartSpeed = 260, kWaspMovingSpeed = 320, kWaspAttackBackSpeed = 400,
				 kWaspAttackSpeed = 600, kWaspViewScale = 0.7;
constexpr int ActionTag_AI_Main = 1200;

PhysicsBody &bodyOf(Node &node)
{
	return *node.as<PhysicsBody>();
}

} // namespace

TinySaveDogWasp::TinySaveDogWasp(Node &on) : View(on)
{
	nodeWaspView_->setName("nodeWaspView");
	node.addChild(nodeWaspView_);
}

void TinySaveDogWasp::init(const Value &physicsConfigs)
{
	using namespace TinySaveDogDefines;
	auto picture = make<Sprite>("img_tinygame_savedog_wasp_001.png");
	picture->setName("waspSprite");
	picture->setRotation(38);
	picture->setPosition(Point{-3, 16} * kWaspViewScale);
	picture->setScale(kWaspViewScale);
	nodeWaspView_->addChild(picture);
	Size size = picture->getPictureSize();
	PhysicsBody &body = PhysicsBody::attach(node);
	body.addShape(PhysicsShape::circle(std::min(size.width, size.height) * kWaspViewScale / 2, PhysicsMaterial::Wasp));
	body.setGravityEnabled(false);
	body.tag = EPhysicsBodyTag::Wasp;
	TinySaveDogMapUtils::setBodyBitmask(body, physicsConfigs);
}

// The picture looks there and is never upside down.
Point TinySaveDogWasp::turnTo(Point world)
{
	Affine here = node.worldTransform();
	Point way = world - here({});
	// The node's own turn is taken off, as the picture turns with it. A target up on the left of
	// an upright node lies at 135 degrees, which gives -135, so the picture is flipped.
	double turn =
		std::remainder(std::atan2(here.b, here.a) - std::atan2(way.y, way.x), 2 * std::numbers::pi) * 180 / std::numbers::pi;
	nodeWaspView_->setRotation(turn);
	nodeWaspView_->setScaleY(turn <= -90 || turn > 90 ? -1 : 1);
	return way;
}

void TinySaveDogWasp::fly(Point way, double speed)
{
	// A way of no length has no direction, so the velocity stays. A negative speed flies
	// backwards.
	if (double length = way.length(); length > 0)
		bodyOf(node).setVelocity(way * (speed / length));
}

void TinySaveDogWasp::gotoAndStartPatrol(double delay, Point initPos, std::vector<Ref<Node>> dogeList)
{
	dogeList_ = std::move(dogeList);
	Point way = turnTo(node.getParent()->toWorld(initPos));
	// While it waits it is neither seen nor able to touch anything.
	bodyOf(node).setEnabled(false);
	node.setVisible(false);
	node.run(sequence({engine::delay(delay), call([this, way] {
						   node.setVisible(true);
						   // Patrol begins halfway: for 260 units at 260 a second, after half a
						   // second.
						   bodyOf(node).setEnabled(true);
						   fly(way, kWaspStartSpeed);
					   }),
					   engine::delay(way.length() / kWaspStartSpeed / 2), call([this] { startPatrol(); })}));
}

void TinySaveDogWasp::startPatrol()
{
	// getTarget() relies on this, as it takes front() without asking.
	if (dogeList_.empty())
		return;
	// Drawn once for each wasp, so each keeps its own rhythm.
	double toDash = randomWhole(10, 15) / 60.0, toAim = randomWhole(30, 60) / 60.0;
	node.run(forever(sequence({call([this] { aim(); }), delay(toDash), call([this] { dash(); }), delay(toAim)})),
			 ActionTag_AI_Main);
}

void TinySaveDogWasp::aim()
{
	attackTarget_ = {};
	Node *target = getTarget();
	if (!target)
		return;
	nodeWaspView_->setScaleX(1);
	Point way = turnTo(target->toWorld({}));
	if (way.length() < kWaspAttackRange) {
		// In reach it first backs away to take a run; dash() follows after toDash.
		attackTarget_ = Ref(target);
		fly(way, -kWaspAttackBackSpeed);
	} else {
		fly(way, kWaspMovingSpeed);
	}
}

void TinySaveDogWasp::dash()
{
	if (!attackTarget_)
		return;
	// Mirrored for the dash until the next aim() sets it back. The target is looked up again, as
	// it may have moved.
	nodeWaspView_->setScaleX(-1);
	fly(turnTo(attackTarget_->toWorld({})), kWaspAttackSpeed);
}

// One of several for a few aims, then perhaps another one.
Node *TinySaveDogWasp::getTarget()
{
	if (dogeList_.size() < 2)
		return dogeList_.front().get();
	// A draw of 2 lasts for three aims, at 2, 1 and 0.
	if (aimsLeft_ < 0) {
		aimsLeft_ = randomWhole(2, 5);
		curTarget_ = dogeList_[randomWhole(0, int(dogeList_.size()) - 1)];
	}
	aimsLeft_--;
	return curTarget_.get();
}

} // namespace game
