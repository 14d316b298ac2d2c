/*
 * Draws the ground as one quad that passes from one colour to another, and the picture, if there
 * is one, over it. Changes of colour and opacity only set redraw_, and the vertices follow at the
 * next draw() that shows a ground.
 */
#include "engine/layout/Panel.h"

#include "engine/draw/Painter.h"

namespace engine {

void Panel::setBackGroundColor(Color top, Color bottom)
{
	top_ = top;
	bottom_ = bottom;
	redraw_ = true;
}

void Panel::setBackGroundOpacity(double opacity)
{
	opacity_ = opacity;
	redraw_ = true;
}

void Panel::setBackGround(double opacity, Color color)
{
	setBackGroundColor(color);
	setBackGroundOpacity(opacity);
}

void Panel::setBackGroundPicture(std::string_view picture)
{
	picture_ = make<Sprite>(picture);
}

void Panel::removeBackGround()
{
	setBackGroundOpacity(0);
	picture_ = nullptr;
}

void Panel::draw(Painter &painter, const DrawState &state, bool changed)
{
	Size size = getContentSize();
	if (opacity_ > 0 && size.width > 0 && size.height > 0) {
		// The exchange stands before the || so that the flag is cleared even when changed is true.
		Vertex *to = painter.quads(state.material(nullptr), 1, &kept_, std::exchange(redraw_, false) || changed);
		if (to) {
			auto tint = [&](Color color) {
				// Opacity weakens the colour's own alpha: 128 with an opacity of 128 gives 64.
				color.a = static_cast<uint8_t>(color.a * std::clamp(opacity_, 0.0, 255.0) / 255);
				return state.tintOf(color);
			};
			// The first two corners are the bottom ones, as y runs upwards; the choice of colour
			// below counts on this order.
			Point corners[] = {{0, 0}, {size.width, 0}, {0, size.height}, {size.width, size.height}};
			for (int i = 0; i < 4; i++) {
				Point at = state.world(corners[i]);
				to[i] = {float(at.x), float(at.y), Vertex::plain, 0, tint(i < 2 ? bottom_ : top_)};
			}
		}
	}
	if (picture_) {
		if (!(picture_->getContentSize() == size)) {
			picture_->setContentSize(size);
			picture_->setPosition(size.width / 2, size.height / 2);
		}
		picture_->visit(painter, state);
	}
}

void Panel::copyTo(Node &copy) const
{
	auto &other = static_cast<Panel &>(copy);
	other.top_ = top_;
	other.bottom_ = bottom_;
	other.opacity_ = opacity_;
	// Each panel needs a sprite of its own, because draw() fits it to the size of its panel.
	if (picture_)
		other.picture_ = Ref<Sprite>(static_cast<Sprite *>(picture_->clone().get()));
	Widget::copyTo(copy);
}

void Panel::onDispose()
{
	picture_ = nullptr;
	Widget::onDispose();
}

} // namespace engine
