/*
 * Gathers strokes of a finger on a stage, hands them to the subclass, and lets gameplay begin
 * after the first touch that ends properly. The physics world is borrowed on entering, before
 * resetGame() needs it, and given back on leaving. Touches fill points_, and endStroke() passes
 * them on and empties it.
 */
#include "app/game/developer/workshop/PhysicsSandbox.h"

#include "engine/base/Log.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

namespace game::developer {

PhysicsSandbox::PhysicsSandbox(Node &layout) : testPanel(layout), screen_(director().screen().realSize)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	on("btnReset", [this] { resetGame(); });
	on("btnToggle", [this] {
		debugPhysics_ = !debugPhysics_;
		(*world_)->setDebugDraw(debugPhysics_);
	});
}

void PhysicsSandbox::onEnterOther()
{
	testPanel::onEnterOther();
	world_ = std::make_unique<PhysicsLoan>();
	resetGame();
}

void PhysicsSandbox::onExitOther()
{
	world_.reset();
	testPanel::onExitOther();
}

void PhysicsSandbox::resetGame()
{
	isGamePlayStarted = false;
	if (nodeStageRoot)
		nodeStageRoot->removeFromParent();
	nodeStageRoot = make<Node>();
	nodeStageRoot->setPosition(node.toNode({}));
	node.addChild(nodeStageRoot, 1, "nodeStageRoot");
	auto wall = make<Node>();
	wall->setPosition(screen_.width / 2, screen_.height / 2);
	PhysicsBody &body = PhysicsBody::attach(*wall);
	body.addShape(PhysicsShape::edgeBox(screen_, {0.1, 1, 0}));
	body.setDynamic(false);
	nodeStageRoot->addChild(wall, 0, "wall");
	stroke_ = make<DrawNode>();
	points_.clear(); // the finger that was drawing has lost its stage
	nodeStageRoot->addChild(stroke_, 1);
	director().touches().listen(*nodeStageRoot, {.began =
													 [this](const Touch &touch) {
														 // points_ also tells whether a finger is drawing, so
														 // each end of a stroke must empty it or no further
														 // touch would be taken.
														 if (!points_.empty()) // another finger draws
															 return false;
														 points_ = {nodeStageRoot->toNode(touch.current)};
														 return true;
													 },
												 .moved =
													 [this](const Touch &touch) {
														 Point to = nodeStageRoot->toNode(touch.current);
														 // A refused place is left out, but the stroke lives
														 // on: the next one is again measured from the last
														 // accepted point.
														 if (!mayGoOn(points_.back(), to))
															 return;
														 stroke_->segment(points_.back(), to, WIDTH_LINE / 2, COLOR_LINE);
														 points_.push_back(to);
													 },
												 .ended = [this](const Touch &) { endStroke(true); },
												 .cancelled = [this](const Touch &) { endStroke(false); }});
	// Stops the stepping of the former round, or it would go on beside the automatic one.
	node.unschedule(stepping_);
	(*world_)->setAutoStep(true);
	(*world_)->setGravity({0, 0});
	initStage();
}

void PhysicsSandbox::endStroke(bool isDone)
{
	stroke_->clear();
	// A mere tap has one point and isn't handed on, yet it starts the gameplay below.
	if (isDone && points_.size() > 1)
		strokeDone(std::move(points_));
	points_.clear();
	if (isDone && !isGamePlayStarted)
		startGameplay();
}

void PhysicsSandbox::startGameplay()
{
	log("==================== TestTinyLineShield:startGameplay() ====================");
	isGamePlayStarted = true;
	(*world_)->setGravity({0, -980});
	(*world_)->setAutoStep(false);
	node.unschedule(stepping_);
	stepping_ = node.schedule([this](double) {
		// Three steps of 1/180 make 1/60 of a second per call, however long the frame took, so the
		// physics runs slower when frames do.
		for (int i = 0; i < 3; i++)
			(*world_)->step(1 / 180.0);
	});
	gameplayBegan();
}

} // namespace game::developer
