/*
 * Builds the stage of one attempt under its node and runs its physics. initStage() has to come
 * first: it keeps the configs, fills the lists of characters and nests and makes the node that the
 * line is drawn on, which the later calls use. A line then goes through beginLine(), extendLine()
 * and commitLine(), which share touchPoints_, and turns from a drawing into a body.
 * startGameplay() switches gravity on and sends wasps out of the nests. Contacts that hurt a
 * character leave through onDanger.
 */
#include "app/game/TinyGame/TinySaveDogStage.h"

#include "app/game/TinyGame/TinySaveDogDefines.h"
#include "app/game/TinyGame/TinySaveDogMapUtils.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

using TinySaveDogDefines::EPhysicsBodyTag;
namespace Material = TinySaveDogDefines::PhysicsMaterial;

namespace {

// Above the line and the wasps, which are added at order 0.
constexpr int inFront = 99999;
constexpr double dogRadius = 75, nestRadius = 60;

void giveBody(Node &node, double radius, const engine::PhysicsMaterial &material, int tag, bool isDynamic,
			  const Value &physicsConfigs)
{
	PhysicsBody &body = PhysicsBody::attach(node);
	body.addShape(PhysicsShape::circle(radius, material));
	body.setDynamic(isDynamic);
	// The tag has to be there before setBodyBitmask(), which finds the group by it.
	body.tag = tag;
	TinySaveDogMapUtils::setBodyBitmask(body, physicsConfigs);
}

bool isDanger(const PhysicsBody &body)
{
	return body.tag == EPhysicsBodyTag::Wasp || body.tag == EPhysicsBodyTag::Water || body.tag == EPhysicsBodyTag::Nest;
}

} // namespace

// --- what stands there

void TinySaveDogStage::initStage(const Value &mapData, const Value &physicsConfigs)
{
	physicsConfigs_ = physicsConfigs;
	auto made = TinySaveDogMapUtils::loadMapStage(mapData, node, physicsConfigs);
	addWalls();
	addBoundWall();
	addForeground();
	waspCombNodeList_ = made.waspCombNodeList;
	waspCombPosList_ = made.waspCombPosList;
	dogeList_ = made.dogNodeList;
	for (auto &nest : waspCombNodeList_)
		giveBody(*nest, nestRadius, {}, EPhysicsBodyTag::Nest, false, physicsConfigs);
	// These are dynamic, but nothing pulls them before startGameplay(), as the view sets gravity
	// to zero for a new attempt.
	for (auto &doge : dogeList_)
		giveBody(*doge, dogRadius, Material::Dog, EPhysicsBodyTag::Dog, true, physicsConfigs);
	touchPointsNode_ = make<DrawNode>();
	node.addChild(touchPointsNode_, 0, "touchPointsNode");

	physicsWorld().onContactBegin(*this, [this](const PhysicsContact &contact) {
		// The character may be either side of the contact, so both orders are tried.
		for (auto [doge, danger] : {std::pair{&contact.a, &contact.b}, std::pair{&contact.b, &contact.a}})
			if (doge->tag == EPhysicsBodyTag::Dog && isDanger(*danger) && onDanger) {
				// A character that is not in dogeList_ is reported too, with an empty Ref.
				bool isKnown = std::find(dogeList_.begin(), dogeList_.end(), &doge->node) != dogeList_.end();
				onDanger(isKnown ? Ref<Node>(&doge->node) : Ref<Node>(), *danger, contact);
			}
		return true;
	});
}

constexpr double halfWidth = 320; // of the stage

// Beside the stage, where the screen is wider.
void TinySaveDogStage::addWalls()
{
	constexpr double half = halfWidth, tile = 180, column = 1500;
	constexpr int rows = 10;
	// A screen 1280 wide leaves 640 beside the stage: 640 / 180 is 3.6, so there are 4 columns on
	// each side, of which not quite two are seen.
	Size screen = director().screen().size;
	int columns = std::max(2, int(std::ceil((screen.width - 2 * half) / tile))), // more than is seen: a window may grow
		pillars = std::max(1, int(std::ceil(screen.height / column)));
	for (int side : {-1, 1}) {
		Ref<Node> wall = make<Node>();
		wall->setPosition(side * half, 0);
		node.addChild(wall, inFront, side < 0 ? "nodeWallLeft" : "nodeWallRight");
		for (int row = 0; row < rows; row++)
			for (int k = 0; k < columns; k++) {
				auto stone = make<Sprite>("img_tinygame_savedog_wall_001.png", Size{tile, tile});
				// Counted outwards from the stage's edge and centred in height: row 0 lies at -4.5
				// * 180 = -810, row 9 at 810.
				stone->setPosition(side * (k + 0.5) * tile, (row + 0.5 - rows / 2.0) * tile);
				wall->addChild(stone);
			}
		for (int i = 0; i < pillars; i++) {
			auto pillar = make<Sprite>("img_tinygame_savedog_column_001.png");
			pillar->setContentSize(pillar->getContentSize().width, column);
			pillar->setFlippedX(side < 0);
			pillar->setPosition(side * 10, (i + 0.5 - pillars / 2.0) * column);
			wall->addChild(pillar);
		}
	}
}

void TinySaveDogStage::addForeground()
{
	struct FillsScreen : View { // also when the window grows
		using View::View;
		void onResize() override { node.setContentSize(director().screen().size); }
	};
	auto leaves = make<Sprite>("fg_tinygame_savedog_001.png");
	leaves->setMiddle({290, 500, 70, 90});
	leaves->setContentSize(director().screen().size);
	leaves->as<FillsScreen>();
	node.addChild(leaves, inFront, "imgStageFG");
}

void TinySaveDogStage::addBoundWall()
{
	Ref<Node> wall = make<Node>();
	PhysicsBody &body = PhysicsBody::attach(*wall);
	// The box is 300 wider than the stage's 640, so there is room behind the bricks before a body
	// meets its edge.
	PhysicsShape shape = PhysicsShape::edgeBox({940, 1500}, Material::Default, 10);
	// By this tag beginLine() knows the shape and does not take it for an obstacle.
	shape.tag = TAG_PHYSICS_SHAPE_BOUNDWALL;
	body.addShape(shape);
	body.setDynamic(false);
	node.addChild(wall, inFront, "nodeBoundWall");
}

// --- the line

bool TinySaveDogStage::beginLine(Point at)
{
	bool isFree = true;
	// The result counts on false ending the query: a bound wall that came after an obstacle would
	// set isFree to true again.
	physicsWorld().queryPoint(
		at, [&](PhysicsBody &, const PhysicsShape &shape) { return isFree = shape.tag == TAG_PHYSICS_SHAPE_BOUNDWALL; });
	if (!isFree || std::abs(node.toNode(at).x) > halfWidth) // nobody sees a line behind the bricks
		return false;
	// Points that a dropped line has left behind are replaced here.
	touchPoints_ = {node.toNode(at)};
	isDrawing_ = true;
	showLine();
	return true;
}

bool TinySaveDogStage::extendLine(Point to)
{
	// Needs a beginLine() that has returned true, as back() must find a point.
	Point from = touchPoints_.back(), next = node.toNode(to);
	// Tiny moves are left out but not lost: the next one is measured from the same last point, so
	// slow drawing adds up until it reaches 0.5.
	if ((next - from).length() < 0.5)
		return false;
	bool isFree = true;
	// Here any shape is in the way, the bound wall too. A refused point is not kept, so the line
	// goes on straight from its last point as soon as the finger is where the way is clear.
	physicsWorld().rayCast(node.toWorld(from), to, [&](PhysicsBody &, const PhysicsShape &) { return isFree = false; });
	if (!isFree)
		return false;
	touchPoints_.push_back(next);
	showLine();
	return true;
}

static void draw(DrawNode &on, const std::vector<Point> &points, double width)
{
	on.clear();
	// Round ends; they also make a single point visible. There must be at least one point.
	for (Point end : {points.front(), points.back()})
		on.dot(end, width / 2, TinySaveDogStage::COLOR_LINE);
	on.lines(points, TinySaveDogStage::COLOR_LINE, width);
}

void TinySaveDogStage::showLine()
{
	draw(*touchPointsNode_, touchPoints_, WIDTH_LINE);
}

double TinySaveDogStage::lineLength() const
{
	double length = 0;
	for (size_t i = 1; i < touchPoints_.size(); i++)
		length += (touchPoints_[i] - touchPoints_[i - 1]).length();
	return length;
}

void TinySaveDogStage::dropLine()
{
	isDrawing_ = false;
	touchPointsNode_->clear();
}

void TinySaveDogStage::commitLine()
{
	dropLine();
	// The points are taken out, so a second call finds none and makes no second body.
	std::vector<Point> points = std::exchange(touchPoints_, {});
	if (points.size() < 2)
		return;
	// The mean of the points becomes the node's origin. Points at x = 0 and 100 turn into -50 and
	// 50 on a node at 50, so the line stays where it was drawn.
	Point middle;
	for (Point point : points)
		middle = middle + point * (1.0 / double(points.size()));
	for (Point &point : points)
		point = point - middle;
	Ref<DrawNode> line = makePathLine(points, Material::Line, WIDTH_LINE);
	// There is a body, as makePathLine() leaves it out only for fewer than two points.
	PhysicsBody &body = *line->as<PhysicsBody>();
	body.tag = EPhysicsBodyTag::PaintedLine;
	TinySaveDogMapUtils::setBodyBitmask(body, physicsConfigs_);
	line->setPosition(middle);
	node.addChild(line, 0, "line");
}

// Each piece of the way is a quad that begins where the one before it ends.
Ref<DrawNode> TinySaveDogStage::makePathLine(const std::vector<Point> &points, const engine::PhysicsMaterial &material,
											 double width)
{
	Ref<DrawNode> line = make<DrawNode>();
	if (points.size() < 2)
		return line;
	draw(*line, points, width);
	PhysicsBody &body = PhysicsBody::attach(*line);
	std::vector<Point> start;
	for (size_t i = 1; i < points.size(); i++) {
		Point way = points[i] - points[i - 1];
		// Two equal points give no direction, and the length is a divisor below. start is kept, so
		// the next quad still joins.
		if (way.length() == 0)
			continue;
		// Half the width at a right angle to the way: for way {10, 0} and width 10 it is {0, -5}.
		Point aside = Point{way.y, -way.x} * (width / 2 / way.length());
		if (start.empty())
			start = {points[i - 1] + aside, points[i - 1] - aside};
		std::vector<Point> end{points[i] + aside, points[i] - aside};
		body.addShape(PhysicsShape::polygon({start[0], start[1], end[0], end[1]}, material));
		start = end;
	}
	return line;
}

// --- the attack

void TinySaveDogStage::startGameplay()
{
	playShakeWaspComb();
	// The last of eight wasps sets out after 0.8 + 7 * 0.25 = 2.55 seconds, the first while the
	// nests still shake.
	spawnWasp(0.8, randomWhole(5, 8));
	physicsWorld().setGravity({0, -980});
	// From here the timer below moves the world; with its own steps as well, time would run
	// double. At 60 frames a second, a wasp at 600 goes 10 a frame, as much as the line is thick,
	// but only 3.3 in a third of it.
	physicsWorld().setAutoStep(false);
	node.schedule([](double seconds) { // wasps are fast and lines thin
		for (int i = 0; i < 3; i++)
			physicsWorld().step(seconds / 3);
	});
}

void TinySaveDogStage::spawnWasp(double baseDelay, int num)
{
	for (int i = 0; i < num && !waspCombPosList_.empty(); i++) {
		Point nest = waspCombPosList_[randomWhole(0, int(waspCombPosList_.size()) - 1)];
		Ref<Node> made = make<Node>();
		auto wasp = made->as<TinySaveDogWasp>();
		wasp->init(physicsConfigs_);
		// A little below the nest and towards the middle of the stage.
		made->setPosition(nest + Point{nest.x < 0 ? 15.0 : -15.0, -15});
		// The wasp needs its place and its parent before gotoAndStartPatrol(), which measures the
		// way from there in the world.
		node.addChild(made, 0, "wasp_" + std::to_string(i + 1));
		Point start{(randomReal() - 0.5) * 150, nest.y + (randomReal() - 0.5) * 100};
		wasp->gotoAndStartPatrol(baseDelay + i * 0.25, start, dogeList_);
	}
}

void TinySaveDogStage::playShakeWaspComb()
{
	constexpr struct {
		double degrees, seconds;
	} turns[] = {{6, 0.1},  {0, 0.1},   {-7, 0.1}, {0, 0.1},    {10, 0.1}, {0, 0.1},   {-10, 0.06},
				 {0, 0.06}, {12, 0.06}, {0, 0.06}, {-12, 0.06}, {0, 0.06}, {10, 0.06}, {0, 0.06}};
	for (auto &nest : waspCombNodeList_) {
		std::vector<Ref<Action>> shake;
		for (auto &turn : turns)
			shake.push_back(rotateTo(turn.seconds, turn.degrees));
		// The shake can come twice, as a warning and at the start of the attack, so one that still
		// runs is cut off and begins upright.
		nest->stopAllActions();
		nest->setRotation(0);
		nest->run(sequence(shake));
	}
}

} // namespace game
