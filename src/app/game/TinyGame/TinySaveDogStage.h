#pragma once

#include "app/game/TinyGame/TinySaveDogWasp.h"
#include "engine/draw/DrawNode.h"

#include <functional>

namespace game {

// The stage of the line game in the scene's physics world: characters, nests, what stands there, the one line and the wasps.
//
// It lets a line grow only where nothing is in its way, makes a body of it, and lets the wasps out. Whether a line may begin,
// what a touch of wasp and character means, and sounds are TinySaveDogView's. The middle of the screen is its origin.
class TinySaveDogStage : public View {
public:
	static constexpr int TAG_PHYSICS_SHAPE_BOUNDWALL = 999;
	static constexpr double WIDTH_LINE = 10;
	static constexpr Color COLOR_LINE{0, 0, 0, 255};

	explicit TinySaveDogStage(Node &root) : View(root) {}
	void initStage(const Value &mapData, const Value &physicsConfigs); // once

	const std::vector<Ref<Node>> &dogeList() const { return dogeList_; }
	// Who of them has touched something that hurts, and what; empty: one whom nobody knows. Called within a step of the world.
	std::function<void(Ref<Node> doge, PhysicsBody &danger, const PhysicsContact &contact)> onDanger;

	// --- the line. Places are the world's.
	bool beginLine(Point at);  // false: something stands there
	bool extendLine(Point to); // false: something is in the way, or it is no way at all
	void dropLine();           // the finger is gone; the points stay, for commitLine()
	void commitLine();         // it falls from now on; a single point makes none
	double lineLength() const;
	const std::vector<Point> &touchPoints() const { return touchPoints_; } // in the stage
	static Ref<DrawNode> makePathLine(const std::vector<Point> &points, const engine::PhysicsMaterial &material, double width);

	// --- the attack
	void startGameplay(); // things fall, and wasps come
	void playShakeWaspComb();

private:
	void addWalls();
	void addBoundWall();
	void addForeground(); // leaves that hang into the picture
	void spawnWasp(double baseDelay, int num);
	void showLine();

	Value physicsConfigs_;
	std::vector<Ref<Node>> dogeList_, waspCombNodeList_;
	std::vector<Point> waspCombPosList_, touchPoints_;
	Ref<DrawNode> touchPointsNode_;
	bool isDrawing_ = false;
};

} // namespace game
