#pragma once

#include "engine/draw/MeshNode.h"
#include "engine/draw/Sprite.h"

#include <optional>

namespace game {

// A picture of which only the part between two angles about a centre is shown, as a clock's hand sweeps over it. Angles are
// degrees from the top, clockwise; the centre and all corners are fractions of the picture, (0, 0) at its lower left. From a
// larger angle to a smaller one the part goes through the top. Nothing is shown until the angles differ.
class RadialSprite : public MeshNode {
public:
	explicit RadialSprite(const std::string &img);
	explicit RadialSprite(const Ref<Sprite> &img); // with its picture
	const char *kind() const override { return "RadialSprite"; }

	void setBeginAngle(double angle) { setAngle(angle, endAngle_); }
	void setEndAngle(double angle) { setAngle(beginAngle_, angle); }
	void setAngle(double beginAngle, double endAngle); // each within 0 and 360
	void setMidpoint(Point point);                     // each coordinate within 0 and 1
	double getEndAngle() const { return endAngle_; }

	// So far from the centre in that direction, in the node's points; none outside the picture.
	std::optional<Point> getPointByRadius(double angle, double r) const;
	const std::vector<Point> &displayVertexs() const { return fan_; } // the centre, then clockwise

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;

private:
	std::optional<Point> rayCast(double angle) const; // where the picture's edge is met
	void updateRadial();

	Ref<SpriteFrame> frame_;
	Point midPos_{0.5, 0.5};
	double beginAngle_ = 0, endAngle_ = 0;
	std::vector<Point> fan_;
};

} // namespace game
