#pragma once

#include "engine/node/View.h"
#include "engine/physics/PhysicsShape.h"

#include <functional>
#include <memory>
#include <optional>

namespace engine {

class DrawNode;
class PhysicsWorld;

// Gives a node weight and shape in the physics world of the running scene: PhysicsBody::attach(node).addShape(...).
//
// The body goes where its node is put, turned and scaled, also by a parent; a dynamic one carries its node along when the
// world steps. It takes part while the node stands in the scene, hidden or not, and ends with it.
class PhysicsBody : public View {
public:
	explicit PhysicsBody(Node &on) : View(on) {}
	~PhysicsBody() override;
	static PhysicsBody &attach(Node &node); // in place of the body that the node has

	void addShape(PhysicsShape shape);
	const std::vector<PhysicsShape> &getShapes() const { return shapes_; }

	void setDynamic(bool dynamic) { dynamic_ = dynamic; } // else nothing moves it
	bool isDynamic() const { return dynamic_; }
	void setEnabled(bool enabled) { enabled_ = enabled; } // off: it touches nothing and can't be found
	bool isEnabled() const { return enabled_; }
	void setGravityEnabled(bool enabled) { falls_ = enabled; }
	void setVelocity(Point pointsPerSecond); // lasts until something is hit
	Point getVelocity() const;

	int tag = 0;
	// Two bodies push each other when each one's category is in the other's collision mask. Their touch is reported when each
	// one's category is in the other's contact test, whether they push each other or not.
	uint32_t category = ~0u, contactTest = 0, collision = ~0u;

protected:
	void onEnter() override;
	void onExit() override { leave(); }

private:
	friend class PhysicsWorld;
	struct Twin; // what stands for it in the world
	void leave();

	std::vector<PhysicsShape> shapes_;
	bool dynamic_ = true, enabled_ = true, falls_ = true;
	Point velocity_; // while there is no twin
	std::shared_ptr<Twin> twin_;
};

// Two shapes that have begun to touch. In a callback bodies may come and go; that counts from the next step on.
struct PhysicsContact {
	PhysicsBody &a, &b;
	const PhysicsShape &shapeA, &shapeB;
	std::vector<Point> points; // in the world; may be empty
};

// The physics of a scene: physicsWorld() gives the running one's. Lengths are points, y leads up.
//
// It steps once a frame by itself, or when it is told to. Whoever changes its settings takes a PhysicsLoan, so that others
// find them as they were.
class PhysicsWorld : public View {
public:
	struct Settings {
		Point gravity{0, -980}; // points per second, each second
		bool autoStep = true;   // once a frame
		bool debugDraw = false; // outlines of all shapes over the scene
	};

	explicit PhysicsWorld(Node &scene);
	~PhysicsWorld() override;

	const Settings &getSettings() const { return settings_; }
	void setSettings(const Settings &settings);
	void setGravity(Point gravity) { settings_.gravity = gravity; }
	void setAutoStep(bool autoStep) { settings_.autoStep = autoStep; }
	void setDebugDraw(bool draw);

	void step(double seconds);

	// False lets the two pass through each other until they part. The last listener is asked first; all are asked.
	void onContactBegin(const Owner &owner, std::function<bool(const PhysicsContact &)> callback);

	// All shapes at a place of the world, or between two: masks don't count, and the order is any. False ends the search.
	using Visit = std::function<bool(PhysicsBody &body, const PhysicsShape &shape)>;
	void queryPoint(Point at, const Visit &visit);
	void rayCast(Point from, Point to, const Visit &visit); // edges are met in their middle

private:
	friend class PhysicsBody;
	struct Core;
	void adopt(); // what nodes and bodies have become since the last step
	void carryNodes();
	void drawShapes();

	Settings settings_;
	std::shared_ptr<Core> core_;
	Ref<DrawNode> debug_;
};

PhysicsWorld &physicsWorld(); // of the running scene

// Gives the running scene's world back at its end as it was found.
class PhysicsLoan {
public:
	PhysicsLoan() : world_(&physicsWorld()), found_(world_->getSettings()) {}
	~PhysicsLoan()
	{
		if (world_)
			world_->setSettings(found_);
	}
	PhysicsLoan(const PhysicsLoan &) = delete;
	PhysicsLoan &operator=(const PhysicsLoan &) = delete;
	PhysicsWorld *operator->() const { return world_.get(); }

private:
	ViewRef<PhysicsWorld> world_;
	PhysicsWorld::Settings found_;
};

} // namespace engine
