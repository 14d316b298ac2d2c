/*
 * Draws one quad in the node's colour, or with a colour worked out for each corner. The corners
 * are written only when quads() hands out room for them, so setGradient() has to set redraw_.
 */
#include "engine/draw/ColorLayer.h"

#include "engine/node/Director.h"

namespace engine {

ColorLayer::ColorLayer(Color color, Size size)
{
	setAnchorHonoured(false);
	setAnchorPoint({0.5, 0.5});
	setColor({color.r, color.g, color.b, 255});
	setOpacity(color.a);
	setContentSize(size == Size() && hasDirector() ? director().screen().realSize : size);
}

void ColorLayer::setGradient(Color from, Color to, Point direction)
{
	gradient_ = {from, to, direction};
	redraw_ = true;
}

void ColorLayer::draw(Painter &painter, const DrawState &state, bool changed)
{
	Size size = getContentSize();
	if (size.width <= 0 || size.height <= 0)
		return;
	// exchange() stands first, so redraw_ is used up even if changed is true as well.
	Vertex *to = painter.quads(state.material(nullptr), 1, &kept_, std::exchange(redraw_, false) || changed);
	if (!to)
		return;
	for (int i = 0; i < 4; i++) {
		double x = i & 1, y = i >> 1;
		Point at = state.world({x * size.width, y * size.height});
		to[i] = {float(at.x), float(at.y), Vertex::plain, 0, state.tint};
		if (!gradient_)
			continue;
		// how far the corner lies in the direction, of the way from the first corner to the last
		Point d = gradient_->direction;
		// With the direction {0, -1} reach is 1: the corners at y = 1 get share 0 and the colour
		// from, those at y = 0 get share 1 and the colour to.
		double reach = std::abs(d.x) + std::abs(d.y), share = reach > 0 ? ((x - 0.5) * d.x + (y - 0.5) * d.y) / reach + 0.5 : 0;
		auto mix = [&](uint8_t a, uint8_t b) { return uint8_t(std::lround(a + (b - a) * share)); };
		const Color &a = gradient_->from, &b = gradient_->to;
		to[i].tint = state.tintOf({mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)});
	}
}

void ColorLayer::copyTo(Node &copy) const
{
	static_cast<ColorLayer &>(copy).gradient_ = gradient_;
	Widget::copyTo(copy);
}

} // namespace engine
