/*
 * Keeps a queue of past positions, each with its age, and draws it as a ribbon of quads that grows
 * fainter towards the old end. The scheduled update() ages the places, drops expired ones from the
 * front and appends the present position at the back; draw() only reads the queue. Places are kept
 * in the space of the reference node, or of the world without one, so a change of that node
 * empties the queue.
 */
#include "engine/draw/MotionStreak.h"

#include "engine/draw/Particles.h"

namespace engine {

MotionStreak::MotionStreak(double fadeSeconds, double width, Color color, const Ref<SpriteFrame> &picture)
	: fade_(fadeSeconds), width_(width), picture_(picture)
{
	setColor(color);
	schedule([this](double seconds) { update(seconds); });
}

void MotionStreak::reset()
{
	trail_.clear();
}

void MotionStreak::setReferenceNode(const Ref<Node> &node)
{
	reference_ = node;
	trail_.clear();
}

void MotionStreak::update(double seconds)
{
	if (!updates_)
		return;
	for (Place &place : trail_)
		place.age += seconds;
	// New places join at the back with age 0 and all age alike, so the oldest are in front and the
	// loop may stop at the first that is young enough.
	while (!trail_.empty() && trail_.front().age >= fade_)
		trail_.pop_front();
	Point at = worldTransform()({0, 0});
	if (reference_)
		at = reference_->toNode(at);
	// The distance is measured from the last place kept, so slow steps add up until they reach 2.
	if (trail_.empty() || (at - trail_.back().at).length() >= 2)
		trail_.push_back({at, 0});
}

void MotionStreak::draw(Painter &painter, const DrawState &state, bool)
{
	if (trail_.size() < 2 || fade_ <= 0)
		return;
	Affine world = reference_ ? reference_->worldTransform() : Affine();
	std::vector<Point> places;
	for (const Place &place : trail_)
		places.push_back(world(place.at));
	// The root of the determinant is the mean scale: a world scaled by 2 and 8 gives 4, so width
	// 20 with a picture becomes a half width of 40.
	double half =
		width_ / 2 * (picture_ ? 1 : 1.4) * std::sqrt(std::abs(state.world.a * state.world.d - state.world.b * state.world.c));
	Ref<SpriteFrame> picture = picture_ ? picture_ : particleShape("dot"); // its middle column: soft sides
	Ref<Texture> texture = picture ? picture->texture : nullptr;
	Vertex *to = painter.quads(state.material(texture.get()), places.size() - 1);
	if (!to)
		return;
	// each place has a corner on either side, across the way from the one before to the one after
	Vertex sides[2][2];
	for (size_t i = 0; i < places.size(); i++) {
		Point way = places[std::min(i + 1, places.size() - 1)] - places[i > 0 ? i - 1 : 0];
		// The lower bound keeps the division below finite where neighbours coincide. At age 0.125
		// of a fade of 0.5, left is 0.75 and the alpha 191.
		double length = std::max(1e-6, way.length()), left = std::max(0.0, 1 - trail_[i].age / fade_);
		Point across = Point{-way.y, way.x} * (half / length);
		Tint tint = state.tintOf({255, 255, 255, uint8_t(255 * left)});
		for (int side = 0; side < 2; side++) {
			Point at = places[i] + across * (side ? 1 : -1);
			Point uv = texture ? picture->textureAt(picture_ ? left : 0.5, side) : Point{Vertex::plain, 0};
			sides[i % 2][side] = {float(at.x), float(at.y), float(uv.x), float(uv.y), tint};
		}
		if (i == 0)
			continue;
		// The two slots take turns, so (i + 1) % 2 is the one filled for the place before; n
		// places give n - 1 quads.
		auto &before = sides[(i + 1) % 2], &now = sides[i % 2];
		*to++ = before[0];
		*to++ = now[0];
		*to++ = before[1];
		*to++ = now[1];
	}
}

void MotionStreak::copyTo(Node &copy) const
{
	// Fade and width have come through makeClone(); the trail stays behind, so a copy starts
	// without one.
	auto &other = static_cast<MotionStreak &>(copy);
	other.picture_ = picture_;
	other.reference_ = reference_;
	Node::copyTo(copy);
}

void MotionStreak::onDispose()
{
	reference_ = nullptr;
	picture_ = nullptr;
	Node::onDispose();
}

} // namespace engine
