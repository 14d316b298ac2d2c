/*
 * Runs a small physics game: the player draws a line, then two dogs must go ten seconds without
 * touching a wasp or the red squares. initStage builds the scene with the dogs' bodies switched
 * off, strokeDone turns the stroke into a body, and gameplayBegan wakes the dogs and releases the
 * wasp. From then on the wasp steers itself by a repeating action, while count runs the clock
 * down. A contact or the end of the time leads to end(), where isOver_ lets only the first result
 * through.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/TinyGame/TinySaveDogStage.h"
#include "app/game/battleView/result/BattleResultView.h"
#include "app/game/developer/workshop/PhysicsSandbox.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"

#include <cmath>
#include <numbers>

namespace game::developer {

namespace {

enum Tag { doge = 1, wasp, danger };
constexpr PhysicsMaterial lineMaterial{0.78, 0, 0}, waspMaterial{100, 0, 0};

PhysicsBody &bodyOf(Node &node)
{
	return *node.as<PhysicsBody>();
}

// A wasp that approaches the nearest dog, backs off when it is near, and strikes.
class PrototypeWasp : public View {
public:
	explicit PrototypeWasp(Node &on) : View(on) {}
	void init(std::vector<Ref<Node>> dogs)
	{
		constexpr double range = 200;
		dogs_ = std::move(dogs);
		auto axes = make<DrawNode>();
		axes->point({}, 10, {255, 0, 0, 128});
		axes->line({}, {100, 0}, {255, 0, 0, 128});
		axes->line({}, {0, 100}, {0, 255, 0, 128});
		axes->circle({}, range, 36, {255, 255, 0});
		view_->addChild(axes, 100, "waspAxisNode");
		auto picture = make<Sprite>("img_tinygame_savedog_wasp_001.png");
		picture->setRotation(38);
		picture->setPosition(-3, 16);
		view_->addChild(picture, 0, "waspSprite");
		node.addChild(view_, 0, "nodeWaspView");
		PhysicsBody &body = PhysicsBody::attach(node);
		body.addShape(PhysicsShape::circle(20, waspMaterial));
		body.setGravityEnabled(false);
		body.tag = wasp;
		body.category = 2;
		body.contactTest = 1;
		// The mask leaves out bit 2, the wasp's own category, so wasps do not push each other;
		// contactTest names bit 1, the dogs.
		body.collision = ~2u;
		double toStrike = randomWhole(10, 15) / 60.0, pause = randomWhole(30, 60) / 60.0;
		// Both pauses are drawn once, so each wasp keeps its own steady rhythm: aim, fly for about
		// a sixth to a quarter of a second, strike, then half a second to a second until the next
		// aim.
		node.run(forever(sequence({call([this] { aim(range); }), delay(toStrike), call([this] { strike(); }), delay(pause)})));
	}

private:
	static Point middleOf(const Node &dog) { return dog.getParent()->toWorld(dog.getPosition()); }
	Point turnTo(Node &target)
	{
		// The angle is measured from the node's own x axis in world space, so a rotation of the
		// node or its parents is allowed for. The remainder wraps the difference into -180 to 180
		// degrees. With the axis pointing right and the dog straight above, turn is 0 - 90 = -90.
		Point way = middleOf(target) - node.toWorld({}), ahead = node.toWorld({1, 0}) - node.toWorld({});
		double turn = std::remainder(std::atan2(ahead.y, ahead.x) - std::atan2(way.y, way.x), 2 * std::numbers::pi) * 180 /
					  std::numbers::pi;
		view_->setRotation(turn);
		// Beyond a quarter turn the picture would hang upside down, so it is mirrored across its
		// own axis.
		view_->setScaleY(turn <= -90 || turn > 90 ? -1 : 1);
		return way;
	}
	void fly(Point way, double speed)
	{
		// With the target exactly at the wasp's place there is no direction; the old velocity then
		// stays.
		if (double length = way.length(); length > 0)
			bodyOf(node).setVelocity(way * (speed / length));
	}
	void aim(double range)
	{
		Ref<Node> nearest;
		double least = 1e9;
		for (auto &dog : dogs_)
			if (double distance = (middleOf(*dog) - node.toWorld({})).length(); distance < least) {
				least = distance;
				nearest = dog;
			}
		// The target is set only when a dog is within range, so a strike after a mere approach
		// does nothing. At distance 250 the wasp flies in at 230 and skips the strike; at 150 it
		// backs off at 300 and then strikes.
		target_ = nullptr;
		if (!nearest)
			return;
		view_->setScaleX(1);
		Point way = turnTo(*nearest);
		bool isNear = way.length() < range;
		if (isNear)
			target_ = nearest;
		fly(way, isNear ? -300 : 230);
	}
	void strike()
	{
		if (!target_)
			return;
		view_->setScaleX(-1);
		fly(turnTo(*target_), 500);
	}

	std::vector<Ref<Node>> dogs_;
	Ref<Node> target_, view_ = make<Node>();
};

// Ten seconds in which lines are to shield two dogs from a wasp and from what lies below. The first idea of the line game.
class TestTinyLineShield : public PhysicsSandbox {
public:
	explicit TestTinyLineShield(Node &layout) : PhysicsSandbox(layout)
	{
		node.schedule([this](double seconds) { count(seconds); });
	}

private:
	void initStage() override
	{
		// The list is filled again below, so dogs of an earlier stage must go first.
		dogs_.clear();
		isOver_ = false;
		left_ = timeLimit;
		child("timeLabel")->setVisible(false);
		auto place = [this](const std::string &name, Point at, Ref<Node> made) {
			made->setPosition(at);
			nodeStageRoot->addChild(made, 0, name);
			return made;
		};
		auto block = [](Node &on, Size size) -> PhysicsBody & {
			PhysicsBody &body = PhysicsBody::attach(on);
			body.addShape(PhysicsShape::edgeBox(size));
			body.setDynamic(false);
			return body;
		};
		for (int i = 1; i <= 2; i++) {
			auto picture = make<Sprite>("icon_skill02_common_green_02.png");
			picture->setContentSize(100, 100);
			auto dog = place("doge_" + std::to_string(i), {i * 200.0, 550}, picture);
			PhysicsBody &body = PhysicsBody::attach(*dog);
			body.addShape(PhysicsShape::circle(45, lineMaterial));
			body.tag = doge;
			body.category = 1;
			body.contactTest = 2 | 4 | 8;
			body.setEnabled(false); // until the first stroke is done
			dogs_.push_back(dog);

			auto wood = make<Sprite>("square_combat_01.png");
			wood->setContentSize(150, 80);
			block(*place("normalBlock_" + std::to_string(i), {i * 200.0, 200 + i * 100.0}, wood), {150, 80});
		}
		// The squares stand on their corners, about 106 from centre to tip, and are set 100 apart.
		// They overlap into a toothed floor without gaps.
		for (int i = 1; i <= 7; i++) {
			auto square = make<DrawNode>();
			square->rectangle({-75, -75, 150, 150}, {255, 33, 31});
			square->setRotation(45);
			PhysicsBody &body = block(*place("dangerBlock_" + std::to_string(i), {i * 100.0, 50}, square), {150, 150});
			body.tag = danger;
			body.category = 4;
			body.contactTest = 1;
		}
		place("waspComb_1", comb, make<Sprite>("icon_skill03_hero_10016.png"));
		physicsWorld().onContactBegin(*nodeStageRoot, [this](const PhysicsContact &contact) {
			// The dog may be either body of the contact, so both orders are tried.
			for (auto [dog, other] : {std::pair(&contact.a, &contact.b), {&contact.b, &contact.a}})
				if (dog->tag == doge && (other->tag == wasp || other->tag == danger)) {
					static_cast<Sprite &>(dog->node).setSpriteFrame("icon_skill02_hero_10030.png", false);
					end(BattleResultEnum::HERO_FELL);
					break;
				}
			return true;
		});
	}

	bool mayGoOn(Point from, Point to) override // nothing may stand between
	{
		bool isFree = true;
		physicsWorld().rayCast(nodeStageRoot->toWorld(from), nodeStageRoot->toWorld(to),
							   [&](PhysicsBody &, const PhysicsShape &) {
								   // One hit of any body is enough to refuse the step.
								   isFree = false;
								   return false;
							   });
		return isFree;
	}

	void strokeDone(std::vector<Point> points) override
	{
		// The points are made relative to their mean and the node is put at that mean, so the line
		// stays where it was drawn but has its origin in its middle. For (0, 0), (100, 0) and
		// (200, 60) the mean is (100, 20) and the first point becomes (-100, -20).
		Point middle;
		for (Point point : points)
			middle = middle + point * (1.0 / double(points.size()));
		for (Point &point : points)
			point = point - middle;
		auto line = TinySaveDogStage::makePathLine(points, lineMaterial, WIDTH_LINE);
		line->setPosition(middle);
		nodeStageRoot->addChild(line, 0, "line");
	}

	void gameplayBegan() override
	{
		for (auto &dog : dogs_)
			bodyOf(*dog).setEnabled(true);
		auto one = make<Node>();
		one->setPosition(comb + Point{(randomReal() - 0.5) * 50, (randomReal() - 0.5) * 50});
		nodeStageRoot->addChild(one, 0, "wasp_1");
		one->as<PrototypeWasp>()->init(dogs_);
		child("timeLabel")->setVisible(true);
		// Puts the full time on the label at once, without waiting for the next tick.
		count(0);
	}

	void count(double seconds)
	{
		if (!isGamePlayStarted || isOver_)
			return;
		left_ = std::max(0.0, left_ - seconds);
		// Rounding up keeps 1 on show while any time is left, so 0 appears only together with the
		// win.
		child<Label>("timeLabel")->setString(std::to_string(int(std::ceil(left_))));
		if (left_ <= 0)
			end(BattleResultEnum::WIN);
	}

	void end(int resultTag)
	{
		if (std::exchange(isOver_, true))
			return;
		log(resultTag == BattleResultEnum::WIN
				? "==================== TestTinyLineShield:markLogicGameOver_Success() ===================="
				: "==================== TestTinyLineShield:markLogicGameOver_Fail() ====================");
		node.after(0, [this, resultTag] { // the world is in the middle of a step
			// A wait for an earlier banner is stopped before a new one starts under the same name.
			c().stop("tabShowBattleResult");
			if (auto banner = gUIMgr->show<BattleResultView>({.battleType = BattleTypeEnum::LOCAL_GUIDE, .resultTag = resultTag}))
				c().call("tabShowBattleResult", banner->tabWaitClose());
		});
	}

	static constexpr double timeLimit = 10;
	static constexpr Point comb{500, 1000};
	std::vector<Ref<Node>> dogs_;
	bool isOver_ = false;
	double left_ = timeLimit;
};

const Screen<TestTinyLineShield> testTinyLineShieldScreen{"TestTinyLineShield", "physicsSandbox"};

} // namespace

} // namespace game::developer
