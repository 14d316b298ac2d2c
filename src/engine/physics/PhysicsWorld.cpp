/*
 * Moves nodes by a Box2D world that sits as a view on the director's scene. A PhysicsBody holds
 * shapes and settings, its Twin the matching b2Body, and Core the world and the list of bodies
 * that have entered. Each piece of a step lets the twins follow their nodes in adopt(), runs the
 * solver, and writes the result back to dynamic nodes in carryNodes(). Twin::seen keeps the
 * transform on which both sides last agreed, which tells moves made by other code from the
 * solver's own. Contact callbacks run while the world is locked, so b2Bodies that leave then are
 * destroyed after the solver returns.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/draw/DrawNode.h"
#include "engine/node/Director.h"

#include <box2d/box2d.h>

#include <numbers>
#include <unordered_set>

namespace engine {

// The solver is made for things between a tenth of a metre and ten; it caps speeds and rounds corners accordingly.
static constexpr double pointsPerMetre = 32;
static constexpr double longestStep =
	1.0 / 180; // whatever the frames are; heavy bodies press light ones through walls in longer ones

static b2Vec2 toMetres(Point p)
{
	return {float(p.x / pointsPerMetre), float(p.y / pointsPerMetre)};
}
static Point toPoints(b2Vec2 v)
{
	return {v.x * pointsPerMetre, v.y * pointsPerMetre};
}

// The solver balances one touch after the other and begins anew. Where heavy bodies press a light one against something, a few
// rounds leave much of the push in it, and they sink through.
static constexpr int pushRounds = 100, placeRounds = 40;

// The body as the solver knows it.
struct PhysicsBody::Twin {
	// Weak, so that a body that outlives the world notices it in leave() and doesn't touch a
	// b2Body that went with it.
	std::weak_ptr<PhysicsWorld::Core> core;
	b2Body *body = nullptr;
	Affine seen;    // of the node in the world, when both last agreed
	Affine stretch; // how shapes have been built: the node's transform without its place and turn
	// Any value other than the body's number of shapes makes follow() build all fixtures anew.
	size_t builtShapes = 0;

	void follow(const PhysicsBody &of);
	void build(const PhysicsBody &of);
	void add(const PhysicsShape &shape, size_t index);
};

struct PhysicsWorld::Core : b2ContactListener, b2ContactFilter {
	b2World world{{0, 0}};
	std::vector<PhysicsBody *> bodies;
	std::vector<b2Body *> left;             // during a step
	std::unordered_set<b2Contact *> passed; // a callback has let them through
	std::vector<std::pair<Owner::Life, std::function<bool(const PhysicsContact &)>>> listeners;

	Core()
	{
		world.SetAllowSleeping(false); // gravity and velocities change at any time
		world.SetContactListener(this);
		world.SetContactFilter(this);
	}

	// Null once the body has left, as leave() clears the pointer while the b2Body may last until
	// the solver returns. Callers have to check.
	static PhysicsBody *bodyOf(const b2Fixture *fixture)
	{
		return reinterpret_cast<PhysicsBody *>(const_cast<b2Fixture *>(fixture)->GetBody()->GetUserData().pointer);
	}
	static const PhysicsShape &shapeOf(const b2Fixture *fixture)
	{
		// The fixture carries an index, not an address, because addShape() may move the shapes in
		// memory.
		return bodyOf(fixture)->shapes_[const_cast<b2Fixture *>(fixture)->GetUserData().pointer];
	}
	static bool push(const PhysicsBody &a, const PhysicsBody &b)
	{
		// Both sides must agree: category 1 with collision 2 and category 2 with collision 1 push
		// each other; if either mask lacks the other's bit, neither is pushed.
		return (a.category & b.collision) && (b.category & a.collision);
	}
	static bool report(const PhysicsBody &a, const PhysicsBody &b)
	{
		return (a.category & b.contactTest) && (b.category & a.contactTest);
	}

	bool ShouldCollide(b2Fixture *first, b2Fixture *second) override
	{
		PhysicsBody *a = bodyOf(first), *b = bodyOf(second);
		// Pairs that are only reported need a contact too; PreSolve() then keeps them from
		// pushing.
		return a && b && (push(*a, *b) || report(*a, *b));
	}
	void BeginContact(b2Contact *contact) override
	{
		PhysicsBody *a = bodyOf(contact->GetFixtureA()), *b = bodyOf(contact->GetFixtureB());
		if (!a || !b || !report(*a, *b))
			return;
		PhysicsContact told{*a, *b, shapeOf(contact->GetFixtureA()), shapeOf(contact->GetFixtureB()), {}};
		b2WorldManifold manifold;
		contact->GetWorldManifold(&manifold);
		for (int i = 0; i < contact->GetManifold()->pointCount; i++)
			told.points.push_back(toPoints(manifold.points[i]));
		// A copy, since a callback may add listeners. The latest is asked first, and the others
		// are still asked after a false; one false is enough to let the pair through.
		auto asked = listeners;
		for (auto listener = asked.rbegin(); listener != asked.rend(); ++listener)
			if (!listener->first.expired() && !listener->second(told))
				passed.insert(contact);
	}
	void PreSolve(b2Contact *contact, const b2Manifold *) override
	{
		PhysicsBody *a = bodyOf(contact->GetFixtureA()), *b = bodyOf(contact->GetFixtureB());
		// Box2D enables a contact again at each update, so the refusal has to be repeated for as
		// long as the two touch.
		if (!a || !b || !push(*a, *b) || passed.contains(contact))
			contact->SetEnabled(false);
	}
	// The address may later serve another contact, which must not inherit the permission; the same
	// pair is asked about again when it next meets.
	void EndContact(b2Contact *contact) override { passed.erase(contact); }
};

// --- bodies

PhysicsBody::~PhysicsBody()
{
	leave();
}

PhysicsBody &PhysicsBody::attach(Node &node)
{
	if (PhysicsBody *old = node.has<PhysicsBody>()) {
		// Somebody may still hold the old view, which puts off its destructor. Leaving now keeps
		// two bodies from driving one node.
		old->leave();
		node.removeView(*old);
	}
	return *node.as<PhysicsBody>();
}

void PhysicsBody::addShape(PhysicsShape shape)
{
	shapes_.push_back(std::move(shape));
}

void PhysicsBody::setVelocity(Point pointsPerSecond)
{
	// Kept for the time without a b2Body too: follow() starts a new one with this velocity.
	velocity_ = pointsPerSecond;
	if (twin_ && twin_->body)
		twin_->body->SetLinearVelocity(toMetres(pointsPerSecond));
}

Point PhysicsBody::getVelocity() const
{
	return twin_ && twin_->body ? toPoints(twin_->body->GetLinearVelocity()) : velocity_;
}

void PhysicsBody::onEnter()
{
	// The body is only listed here. Its b2Body comes with the next adopt(), so place, shapes and
	// settings given until then count from the start.
	leave();
	twin_ = std::make_shared<Twin>();
	twin_->core = physicsWorld().core_;
	physicsWorld().core_->bodies.push_back(this);
}

void PhysicsBody::leave()
{
	if (!twin_)
		return;
	if (auto core = twin_->core.lock()) {
		std::erase(core->bodies, this);
		if (b2Body *body = twin_->body) {
			// Read before the b2Body goes, so that a node that leaves and enters again keeps its
			// speed.
			velocity_ = getVelocity();
			body->GetUserData().pointer = 0;
			// Box2D can't destroy bodies in a locked world, as when a contact callback removes a
			// node; step() does it afterwards.
			if (core->world.IsLocked())
				core->left.push_back(body);
			else
				core->world.DestroyBody(body);
		}
	}
	twin_.reset();
}

// The solver's polygons have eight corners at most, and none that nearly touch.
static void addPolygon(b2Body &body, std::vector<Point> points, b2FixtureDef &fixture)
{
	// Taken again because a mirroring transform reverses the order of the corners, and the area
	// below is positive only for counterclockwise ones.
	points = convexHull(std::move(points));
	for (size_t i = 0; i < points.size() && points.size() > 2;) {
		if ((points[i] - points[(i + 1) % points.size()]).length() < 0.2)
			points.erase(points.begin() + i);
		else
			i++;
	}
	// Cuts the outline into a fan around corner 0, with neighbours sharing a side. With eight
	// corners at most, twelve become 0 to 7 and then 0 with 7 to 11.
	for (size_t from = 1; from + 1 < points.size(); from += b2_maxPolygonVertices - 2) {
		std::vector<b2Vec2> corners{toMetres(points[0])};
		double area = 0;
		for (size_t i = from; i < points.size() && corners.size() < b2_maxPolygonVertices; i++) {
			if (i > from)
				area += (points[i - 1].x - points[0].x) * (points[i].y - points[0].y) -
						(points[i - 1].y - points[0].y) * (points[i].x - points[0].x);
			corners.push_back(toMetres(points[i]));
		}
		// This is twice the real area, in square points, so pieces under 0.1 are left out as too
		// thin for the solver.
		if (area < 0.2)
			continue;
		b2PolygonShape polygon;
		polygon.Set(corners.data(), int(corners.size()));
		fixture.shape = &polygon;
		body.CreateFixture(&fixture);
	}
}

void PhysicsBody::Twin::add(const PhysicsShape &shape, size_t index)
{
	b2FixtureDef fixture;
	fixture.density = float(shape.material.density);
	fixture.restitution = float(shape.material.restitution);
	fixture.friction = float(shape.material.friction);
	fixture.userData.pointer = index;
	// One factor for radii, which can't stretch unevenly: 4 times in x and once in y gives 2.
	double scale = std::sqrt(std::abs(stretch.a * stretch.d - stretch.b * stretch.c));
	std::vector<Point> points;
	for (Point point : shape.points)
		points.push_back(stretch(point));
	switch (shape.kind) {
	case PhysicsShape::Kind::circle: {
		b2CircleShape circle;
		circle.m_p = toMetres(points.front());
		circle.m_radius = float(shape.radius * scale / pointsPerMetre);
		fixture.shape = &circle;
		// CreateFixture() copies the shape, so a local one will do.
		if (circle.m_radius > 0)
			body->CreateFixture(&fixture);
		break;
	}
	case PhysicsShape::Kind::polygon: addPolygon(*body, std::move(points), fixture); break;
	case PhysicsShape::Kind::edges:
		for (size_t i = 1; i < points.size(); i++) {
			// So short a segment hardly has a direction, and queryPoint() divides by its squared
			// length.
			if ((points[i] - points[i - 1]).length() < 0.2)
				continue;
			b2EdgeShape edge;
			edge.SetTwoSided(toMetres(points[i - 1]), toMetres(points[i]));
			edge.m_radius = std::max(b2_polygonRadius, float(shape.radius * scale / pointsPerMetre));
			fixture.shape = &edge;
			body->CreateFixture(&fixture);
		}
		break;
	}
}

void PhysicsBody::Twin::build(const PhysicsBody &of)
{
	while (body->GetFixtureList())
		body->DestroyFixture(body->GetFixtureList());
	for (builtShapes = 0; builtShapes < of.shapes_.size(); builtShapes++)
		add(of.shapes_[builtShapes], builtShapes);
}

// Where the node stands, as far as its coordinates are concerned.
static Point footing(const Node &node)
{
	// An anchor of (0.5, 0.5) in a size of 100 by 40 gives (50, 20). Shape points count from here,
	// and the b2Body's position is this point in the world.
	Point anchor = node.getAnchorPoint();
	Size size = node.getContentSize();
	return node.isAnchorHonoured() ? Point{anchor.x * size.width, anchor.y * size.height} : Point{};
}

static bool alike(const Affine &a, const Affine &b, double by)
{
	return std::abs(a.a - b.a) < by && std::abs(a.b - b.b) < by && std::abs(a.c - b.c) < by && std::abs(a.d - b.d) < by;
}

void PhysicsBody::Twin::follow(const PhysicsBody &of)
{
	Affine now = of.node.worldTransform();
	// After carryNodes() seen is the node's own transform, so a body that only the solver moves
	// isn't set back here to a rounded place.
	bool moved = !body || !alike(now, seen, 1e-9) || now.tx != seen.tx || now.ty != seen.ty;
	if (moved) {
		Point at = now(footing(of.node));
		double angle = std::atan2(now.b, now.a);
		double cos = std::cos(angle), sin = std::sin(angle);
		// Turns the node's transform back by its angle, which leaves scale, skew and mirroring. A
		// node doubled and turned by 90 degrees gives an angle of 90 and a plain scale of 2.
		Affine shape = Affine{cos, -sin, sin, cos, 0, 0} * Affine{now.a, now.b, now.c, now.d, 0, 0};
		if (!body) {
			b2BodyDef start;
			start.type = of.dynamic_ ? b2_dynamicBody : b2_staticBody;
			start.position = toMetres(at);
			start.angle = float(angle);
			start.linearVelocity = toMetres(of.velocity_);
			start.userData.pointer = reinterpret_cast<uintptr_t>(&of);
			body = core.lock()->world.CreateBody(&start);
		} else {
			body->SetTransform(toMetres(at), float(angle));
		}
		seen = now;
		// Turning leaves small rounding errors here that aren't worth new fixtures. SIZE_MAX
		// matches no number of shapes and so forces build().
		if (!alike(shape, stretch, 1e-4)) {
			stretch = shape;
			builtShapes = SIZE_MAX;
		}
	}
	if (builtShapes != of.shapes_.size())
		build(of);
	// Passed on at every call, so a change of these settings needs no notice of its own.
	body->SetType(of.dynamic_ ? b2_dynamicBody : b2_staticBody);
	body->SetGravityScale(of.falls_ ? 1 : 0);
	body->SetEnabled(of.enabled_);
}

// --- the world

PhysicsWorld &physicsWorld()
{
	return *director().scene().as<PhysicsWorld>();
}

PhysicsWorld::PhysicsWorld(Node &scene) : View(scene), core_(std::make_shared<Core>())
{
	// The view owns the callback, which therefore ends before this becomes invalid. Shapes are
	// drawn even when nothing steps.
	director().scheduler().schedule(*this, [this](double seconds) {
		if (settings_.autoStep && !core_->bodies.empty())
			step(seconds);
		drawShapes();
	});
}

PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::setSettings(const Settings &settings)
{
	settings_ = settings;
	setDebugDraw(settings.debugDraw);
}

void PhysicsWorld::setDebugDraw(bool draw)
{
	settings_.debugDraw = draw;
	if (!draw && debug_)
		debug_->removeFromParent();
}

void PhysicsWorld::onContactBegin(const Owner &owner, std::function<bool(const PhysicsContact &)> callback)
{
	// Listeners of ended owners are skipped at contacts and cleared away only here.
	std::erase_if(core_->listeners, [](auto &listener) { return listener.first.expired(); });
	core_->listeners.emplace_back(owner.life(), std::move(callback));
}

void PhysicsWorld::adopt()
{
	for (PhysicsBody *body : core_->bodies)
		body->twin_->follow(*body);
}

void PhysicsWorld::carryNodes()
{
	auto bodies = core_->bodies;
	for (PhysicsBody *body : bodies) {
		PhysicsBody::Twin *twin = body->twin_.get();
		if (!twin || !twin->body || !body->dynamic_ || !body->enabled_)
			continue;
		Node &carried = body->node;
		Affine parent = carried.getParent() ? carried.getParent()->worldTransform() : Affine();
		// Only the turn since both last agreed is added to the rotation. The remainder below
		// brings it to half a turn at most: an angle of 370 degrees against a seen 10 adds
		// nothing.
		double turned = twin->body->GetAngle() - std::atan2(twin->seen.b, twin->seen.a);
		// Under a mirrored parent a turn in the world runs the other way in the node's own
		// rotation: 10 degrees there are -10 here.
		bool mirrored = parent.a * parent.d < parent.b * parent.c;
		carried.setPosition(parent.inverse()(toPoints(twin->body->GetPosition())));
		carried.setRotation(carried.getRotation() +
							std::remainder(turned, 2 * std::numbers::pi) * 180 / std::numbers::pi * (mirrored ? 1 : -1));
		// Without this the next follow() would take the solver's move for one from outside and
		// reset the b2Body.
		twin->seen = carried.worldTransform();
	}
}

void PhysicsWorld::step(double seconds)
{
	// A contact callback may get here while the solver runs; Box2D can't step within a step, so
	// such a call does nothing.
	if (seconds <= 0 || core_->world.IsLocked())
		return;
	auto core = core_;
	// A frame of 1/60 second makes three pieces, one of 0.02 makes four of 0.005. The small
	// deduction keeps a rounding error from adding a piece.
	int pieces = int(std::ceil(seconds / longestStep - 1e-6));
	for (int i = 0; i < pieces; i++) {
		adopt();
		core->world.SetGravity(toMetres(settings_.gravity));
		core->world.Step(float(seconds / pieces), pushRounds, placeRounds);
		for (b2Body *body : std::exchange(core->left, {}))
			core->world.DestroyBody(body);
		carryNodes();
	}
}

void PhysicsWorld::queryPoint(Point at, const Visit &visit)
{
	struct Query : b2QueryCallback {
		b2Vec2 at;
		const Visit &visit;
		std::vector<std::pair<PhysicsBody *, const PhysicsShape *>> seen; // edges of a shape count once
		Query(b2Vec2 point, const Visit &asked) : at(point), visit(asked) {}
		static bool touches(b2Fixture &fixture, b2Vec2 point)
		{
			// Box2D's TestPoint() is false for every edge, so the distance to the nearest point of
			// the segment decides instead. The share is clamped to the ends: beyond a 4 metre
			// edge, at 5, it is 1 and not 1.25.
			if (fixture.GetType() != b2Shape::e_edge)
				return fixture.TestPoint(point);
			auto &edge = static_cast<b2EdgeShape &>(*fixture.GetShape());
			b2Vec2 local = fixture.GetBody()->GetLocalPoint(point), along = edge.m_vertex2 - edge.m_vertex1;
			float share = b2Clamp(b2Dot(local - edge.m_vertex1, along) / b2Dot(along, along), 0.f, 1.f);
			return b2Distance(local, edge.m_vertex1 + share * along) <= edge.m_radius;
		}
		bool ReportFixture(b2Fixture *fixture) override
		{
			PhysicsBody *body = Core::bodyOf(fixture);
			if (!body || !touches(*fixture, at))
				return true;
			std::pair found{body, &Core::shapeOf(fixture)};
			if (std::find(seen.begin(), seen.end(), found) != seen.end())
				return true;
			seen.push_back(found);
			return visit(*body, *found.second);
		}
	} query(toMetres(at), visit);
	// Inside a contact callback the world is locked and takes no changes, so the search then uses
	// the bodies as the solver has them.
	if (!core_->world.IsLocked())
		adopt();
	// The world is searched by bounding boxes, so a tiny box around the point is enough to find
	// candidates; touches() then tests them exactly.
	b2Vec2 bit(b2_linearSlop, b2_linearSlop);
	core_->world.QueryAABB(&query, {query.at - bit, query.at + bit});
}

void PhysicsWorld::rayCast(Point from, Point to, const Visit &visit)
{
	struct Ray : b2RayCastCallback {
		const Visit &visit;
		explicit Ray(const Visit &asked) : visit(asked) {}
		float ReportFixture(b2Fixture *fixture, const b2Vec2 &, const b2Vec2 &, float) override
		{
			PhysicsBody *body = Core::bodyOf(fixture);
			// Box2D reports hits in no fixed order along the ray, and a shape of several fixtures
			// may come more than once. A false from visit gives 0, which ends the search.
			return !body || visit(*body, Core::shapeOf(fixture)) ? 1 : 0; // 1: the whole way on
		}
	} ray(visit);
	b2Vec2 start = toMetres(from), end = toMetres(to);
	// Box2D asserts that a ray has a length.
	if ((end - start).LengthSquared() <= b2_epsilon * b2_epsilon)
		return;
	if (!core_->world.IsLocked())
		adopt();
	core_->world.RayCast(&ray, start, end);
}

void PhysicsWorld::drawShapes()
{
	if (!settings_.debugDraw)
		return;
	if (!debug_) {
		debug_ = make<DrawNode>();
		node.addChild(debug_, 999999, "physicsShapes");
	}
	debug_->clear();
	adopt();
	for (PhysicsBody *body : core_->bodies) {
		// From the body's node through the world into the scene's coordinates, since debug_ is a
		// child of the scene.
		Affine toScene = node.worldTransform().inverse() * body->node.worldTransform();
		Point foot = footing(body->node);
		Color color = !body->enabled_  ? Color{128, 128, 128, 255}
					  : body->dynamic_ ? Color{255, 80, 80, 255}
									   : Color{80, 160, 255, 255};
		for (const PhysicsShape &shape : body->shapes_) {
			std::vector<Point> points;
			for (Point point : shape.points)
				points.push_back(toScene(foot + point));
			// The radius is measured after the transform, from the centre to a point that lies one
			// radius along x.
			if (shape.kind == PhysicsShape::Kind::circle)
				debug_->circle(points.front(), (toScene(foot + shape.points[0] + Point{shape.radius, 0}) - points[0]).length(),
							   32, color, 2);
			else
				debug_->lines(points, color, 2, shape.kind == PhysicsShape::Kind::polygon);
		}
	}
}

} // namespace engine
