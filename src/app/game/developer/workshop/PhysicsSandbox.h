#pragma once

#include "app/game/developer/testPanel.h"
#include "engine/draw/DrawNode.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::developer {

// Base of small games that are tried: a stage with a wall around it, strokes of the finger, and a physics world that steps evenly
// once the first stroke is done. The world is given back as it was found.
class PhysicsSandbox : public testPanel {
public:
	explicit PhysicsSandbox(Node &layout);

protected:
	static constexpr double WIDTH_LINE = 10;
	static constexpr Color COLOR_LINE{0, 0, 0};

	virtual void initStage() {}                             // what stands in it at the beginning
	virtual void strokeDone(std::vector<Point> points) = 0; // two at the least; places in the stage
	virtual bool mayGoOn(Point, Point) { return true; }     // from the stroke's last point
	virtual void gameplayBegan() {}
	void resetGame();

	Ref<Node> nodeStageRoot;
	bool isGamePlayStarted = false;
	Size screen_;

private:
	void onEnterOther() override;
	void onExitOther() override;
	void startGameplay();
	void endStroke(bool isDone);

	std::unique_ptr<PhysicsLoan> world_;
	Scheduler::Handle stepping_ = 0;
	Ref<DrawNode> stroke_;
	std::vector<Point> points_;
	bool debugPhysics_ = false;
};

} // namespace game::developer
