/*
 * Turns each finished stroke into a hanging rope, simulated and redrawn by its own node on every
 * tick. The rope keeps its knots and the distances between neighbours, and its first knot stays
 * fixed.
 */
#include "app/game/developer/workshop/PhysicsSandbox.h"
#include "app/game/developer/workshop/Rope.h"

namespace game::developer {

Rope::Rope(const std::vector<Point> &along)
{
	// Equal present and previous positions mean that the knots start at rest.
	for (Point point : along)
		points.push_back({point, point});
	for (size_t i = 1; i < points.size(); i++)
		lengths_.push_back((points[i].position - points[i - 1].position).length());
	if (!points.empty())
		points.front().locked = true;
}

void Rope::Simulate(double seconds)
{
	constexpr Point gravity{0, -980};
	for (Knot &knot : points)
		if (!knot.locked) {
			Point before = knot.position;
			// Verlet step: the last move stands for the velocity. From rest at 1/60 s a knot falls
			// about 0.27, and before the lengths are corrected the next step adds twice that.
			knot.position = before + (before - knot.prevPosition) + gravity * (seconds * seconds);
			knot.prevPosition = before;
		}
	for (size_t i = 0; i < lengths_.size(); i++) {
		Knot &a = points[i], &b = points[i + 1];
		// Both ends are set half a length from their centre, but a locked one stays. With a locked
		// at 0, b at -12 and length 10, b moves to -11, so the rope stretches a little.
		Point centre = (a.position + b.position) * 0.5, way = a.position - b.position;
		way = way.length() > 0 ? way * (1 / way.length()) : Point{1, 0};
		if (!a.locked)
			a.position = centre + way * (lengths_[i] / 2);
		if (!b.locked)
			b.position = centre - way * (lengths_[i] / 2);
	}
}

namespace {

// Each stroke of the finger becomes a rope that swings down.
class TestTinyRopeCut : public PhysicsSandbox {
public:
	using PhysicsSandbox::PhysicsSandbox;

private:
	void strokeDone(std::vector<Point> points) override
	{
		auto drawn = make<DrawNode>();
		// The node owns this callback, so it is captured as a plain pointer; a Ref would keep the
		// node alive through itself.
		drawn->schedule([drawn = drawn.get(), rope = Rope(points)](double seconds) mutable {
			rope.Simulate(seconds);
			drawn->clear();
			for (size_t i = 1; i < rope.points.size(); i++)
				drawn->segment(rope.points[i - 1].position, rope.points[i].position, WIDTH_LINE / 2, COLOR_LINE);
		});
		nodeStageRoot->addChild(drawn, 0, "rope");
	}
};

const Screen<TestTinyRopeCut> testTinyRopeCutScreen{"TestTinyRopeCut", "physicsSandbox"};

} // namespace

} // namespace game::developer
