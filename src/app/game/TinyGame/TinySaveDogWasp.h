#pragma once

#include "engine/base/Value.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

using namespace engine;

// A wasp of the line game: it leaves its nest, flies at a character, backs off when it is near, and dashes at him.
//
// It only sets its body's speed, a few times in a second; what it bumps into does the rest. Whom it hurts is the stage's matter.
class TinySaveDogWasp : public View {
public:
	explicit TinySaveDogWasp(Node &on);
	void init(const Value &physicsConfigs);
	void gotoAndStartPatrol(double delay, Point initPos, std::vector<Ref<Node>> dogeList); // towards a place in its parent

private:
	void startPatrol();
	void aim();
	void dash();
	Node *getTarget();
	Point turnTo(Point world); // the way there
	void fly(Point way, double speed);

	Ref<Node> nodeWaspView_ = make<Node>();
	std::vector<Ref<Node>> dogeList_;
	int aimsLeft_ = -1;                  // at the same one
	Ref<Node> curTarget_, attackTarget_; // the latter: while it attacks
};

} // namespace game
