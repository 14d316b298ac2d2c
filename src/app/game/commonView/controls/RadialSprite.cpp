/*
 * Builds a triangle fan that covers the swept part of a picture. The setters clamp their input
 * and, if something changed, let updateRadial() collect the corners and edge points within the
 * sweep, sort them clockwise and make the mesh from them. All of this happens in fractions of the
 * picture and is scaled to its size at the end, so in a picture that isn't square 45 degrees from
 * the middle still points at a corner.
 */
#include "app/game/commonView/controls/RadialSprite.h"

#include "app/common/util/util.h"
#include "engine/draw/Texture.h"
#include "engine/draw/alphaTexture.h"

#include <array>

namespace game {

namespace {

constexpr std::array<Point, 4> corners{Point{0, 0}, Point{1, 0}, Point{1, 1}, Point{0, 1}};
constexpr double tiny = 1e-9;

bool isSame(Point a, Point b)
{
	return std::abs(a.x - b.x) < tiny && std::abs(a.y - b.y) < tiny;
}

} // namespace

RadialSprite::RadialSprite(const std::string &img) : RadialSprite(make<Sprite>(img)) {}

RadialSprite::RadialSprite(const Ref<Sprite> &img) : frame_(img->getSpriteFrame())
{
	setAnchorPoint({0.5, 0.5});
	if (!frame_)
		return;
	setTexture(frame_->texture);
	setProgramState(withSeparateAlpha(frame_->texture));
	setContentSize(frame_->size);
}

void RadialSprite::setAngle(double beginAngle, double endAngle)
{
	// Clamped, not wrapped: 370 becomes 360, not 10.
	beginAngle = std::clamp(beginAngle, 0.0, 360.0);
	endAngle = std::clamp(endAngle, 0.0, 360.0);
	if (beginAngle == beginAngle_ && endAngle == endAngle_)
		return;
	beginAngle_ = beginAngle;
	endAngle_ = endAngle;
	updateRadial();
}

void RadialSprite::setMidpoint(Point point)
{
	point = {std::clamp(point.x, 0.0, 1.0), std::clamp(point.y, 0.0, 1.0)};
	if (point == midPos_)
		return;
	midPos_ = point;
	updateRadial();
}

std::optional<Point> RadialSprite::rayCast(double angle) const
{
	double radians = angle * M_PI / 180;
	Point way{std::sin(radians), std::cos(radians)};
	// No way within the unit square is longer than about 1.42, so one of the limits below replaces
	// this.
	double length = 3; // beyond the picture from wherever it starts
	auto limit = [&](double from, double along) {
		if (std::abs(along) > tiny)
			length = std::min(length, ((along > 0 ? 1 : 0) - from) / along);
	};
	limit(midPos_.x, way.x);
	limit(midPos_.y, way.y);
	// The centre lies on an edge and the hand points out of the picture, so there is nothing to
	// meet.
	if (length < tiny)
		return {};
	return midPos_ + way * length;
}

std::optional<Point> RadialSprite::getPointByRadius(double angle, double r) const
{
	auto [width, height] = getContentSize();
	Point centre{midPos_.x * width, midPos_.y * height};
	auto edge = rayCast(angle);
	if (r == 0)
		return centre;
	if (!edge)
		return {};
	// Measured in points, unlike the ray. In a picture of 200 by 100 with its centre in the
	// middle, angle 90 meets the edge 100 points away, so a radius of 40 gives (140, 50).
	Point way = Point{edge->x * width, edge->y * height} - centre;
	if (r > way.length())
		return {};
	return centre + way * (r / way.length());
}

void RadialSprite::draw(Painter &painter, const DrawState &state, bool changed)
{
	if (frame_ && !(frame_->texture == getTexture())) { // a finer one has come
		setTexture(frame_->texture);
		setProgramState(withSeparateAlpha(frame_->texture));
		updateRadial();
	}
	MeshNode::draw(painter, state, changed);
}

void RadialSprite::updateRadial()
{
	fan_.clear();
	// A whole turn needs its own case: from 360 to 0 the sweep below would come out as 0. The
	// first corner is repeated at the end to close the fan.
	if (std::abs(endAngle_ - beginAngle_) >= 360) {
		fan_ = {midPos_, {1, 1}, {1, 0}, {0, 0}, {0, 1}, {1, 1}};
	} else if (beginAngle_ != endAngle_) {
		// From 300 to 30 this is 30 - 300 + 360 = 90. The corner at 315 degrees is then 15 along
		// and belongs to the fan; the one at 45 is 105 along and doesn't.
		double sweep = endAngle_ - beginAngle_ + (endAngle_ < beginAngle_ ? 360 : 0);
		std::vector<std::pair<double, Point>> found; // by how far the hand has gone from where it begins
		for (Point corner : corners) {
			if (isSame(corner, midPos_))
				continue;
			// Adding 720 keeps the value positive, as fmod would keep a minus sign.
			double gone = std::fmod(util::getAngle(midPos_, corner) - beginAngle_ + 720, 360);
			// Rounding can put a corner that lies on the beginning just short of a full turn,
			// where it would fall out of the sweep.
			if (gone > 360 - tiny)
				gone = 0;
			if (gone <= sweep + tiny)
				found.emplace_back(gone, corner);
		}
		for (double gone : {0.0, sweep}) {
			auto edge = rayCast(beginAngle_ + gone);
			// A hand that points into a corner adds nothing, since the loop above has already
			// taken that corner.
			if (edge && std::none_of(corners.begin(), corners.end(), [&](Point corner) { return isSame(corner, *edge); }))
				found.emplace_back(gone, *edge);
		}
		std::stable_sort(found.begin(), found.end(), [](auto &a, auto &b) { return a.first < b.first; });
		fan_.push_back(midPos_);
		for (auto &[gone, point] : found)
			fan_.push_back(point);
	}

	Mesh mesh;
	auto [width, height] = getContentSize();
	for (Point point : fan_) {
		mesh.positions.push_back({point.x * width, point.y * height});
		mesh.texture.push_back(frame_ ? frame_->textureAt(point.x, point.y) : point);
	}
	for (size_t i = 2; i < fan_.size(); i++)
		mesh.indices.insert(mesh.indices.end(), {uint16_t(0), uint16_t(i - 1), uint16_t(i)});
	if (mesh.indices.empty())
		mesh = {};
	setMesh(std::move(mesh));
}

} // namespace game
