/*
 * Shows percent_ of a picture as a strip or as a clock slice. The setters for percent, direction
 * and cut lead to place(), which turns the share into a rectangle or a slice for the sprite and
 * then refits the background. The sprite handed to ImageView is a Picture, whose draw() builds a
 * slice from triangles around the middle.
 */
#include "engine/widget/ProgressBar.h"

#include "engine/draw/Painter.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Easing.h"

namespace engine {

// A sprite of which a slice can be shown.
class ProgressBar::Picture : public Sprite {
public:
	double slice = 1; // of the full turn, below 0: counter-clockwise

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override
	{
		if (std::abs(slice) >= 1) {
			Sprite::draw(painter, state, changed);
			return;
		}
		auto &frame = getSpriteFrame();
		if (slice == 0 || !frame || !frame->texture)
			return;
		// from the middle of the upper edge round to the hand, by way of the corners in between
		struct Corner {
			double turn;
			Point at; // of the picture, 0 to 1
		};
		constexpr Corner corners[] = {{0.125, {1, 1}}, {0.375, {1, 0}}, {0.625, {0, 0}}, {0.875, {0, 1}}};
		// The angle runs clockwise from the top, and reach stretches the hand to the picture's
		// edge. A share of 0.25 gives x = 1, y = 0 and the hand at (1, 0.5); with the middle, the
		// top and one corner that is 4 points, or 2 triangles.
		double share = std::abs(slice), angle = share * 2 * M_PI, x = std::sin(angle), y = std::cos(angle),
			   reach = 0.5 / std::max(std::abs(x), std::abs(y));
		// Middle, top, four corners and the hand: 7 points at most, which the 5 triangles in
		// indices cover.
		Vertex fan[7];
		size_t count = 0;
		auto add = [&](Point at) {
			// Mirrored before place and texture are worked out, so the slice runs the other way
			// but the picture isn't flipped.
			if (slice < 0)
				at.x = 1 - at.x;
			Size size = getContentSize();
			Point place = state.world({at.x * size.width, at.y * size.height});
			// of a trimmed picture only the middle is in the texture
			Size whole = frame->size, shown{frame->area.width / frame->scale, frame->area.height / frame->scale};
			// With 60 of 100 points left in the texture and no offset, 0.5 becomes (50 - 20) / 60
			// = 0.5 and 0.8 becomes 1.
			Point texture =
				frame->textureAt((at.x * whole.width - (whole.width - shown.width) / 2 - frame->offset.x) / shown.width,
								 (at.y * whole.height - (whole.height - shown.height) / 2 - frame->offset.y) / shown.height);
			fan[count++] = {float(place.x), float(place.y), float(texture.x), float(texture.y), state.tint};
		};
		add({0.5, 0.5});
		add({0.5, 1});
		for (auto &corner : corners)
			if (corner.turn < share)
				add(corner.at);
		add({0.5 + x * reach, 0.5 + y * reach});
		constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};
		painter.triangles(state.material(frame->texture.get()), fan, count, indices, (count - 2) * 3);
	}
	// ImageView::copyTo() clones the sprite, and place() casts the clone to Picture.
	Ref<Node> makeClone() const override { return make<Picture>(); }
};

ProgressBar::ProgressBar() : ImageView(make<Picture>())
{
	// While ImageView is being constructed, a call of place() can't reach the override here.
	place();
}

ProgressBar::ProgressBar(std::string_view picture, double percent) : ProgressBar()
{
	loadTexture(picture);
	setPercent(percent);
}

void ProgressBar::setPercent(double percent)
{
	if (percent == percent_)
		return;
	// NaN and the infinities become 0, so an infinite value empties the bar rather than filling
	// it.
	percent_ = std::isfinite(percent) ? clamp(percent, 0, 100) : 0;
	place();
}

void ProgressBar::setDirection(Direction direction)
{
	direction_ = direction;
	place();
}

void ProgressBar::setCut(bool cut)
{
	cut_ = cut;
	place();
}

void ProgressBar::setBackground(std::string_view picture)
{
	if (Ref<Node> old = childByName("_barBg"))
		old->removeFromParent();
	auto background = make<Sprite>(picture);
	Size bar = getRenderer() ? static_cast<Sprite &>(*getRenderer()).getPictureSize() : Size(),
		 ground = background->getPictureSize();
	// A ground of 220 by 30 behind a picture of 200 by 20 leaves a rim of 20 by 10; a bar
	// stretched to 400 by 20 then gets a background of 420 by 30. A smaller ground counts as
	// having no rim.
	rim_ = {std::max(0.0, ground.width - bar.width), std::max(0.0, ground.height - bar.height)};
	fitted_ = {};
	addChild(background, -1, "_barBg");
	fitBackground();
}

void ProgressBar::fitBackground()
{
	Size size = getContentSize();
	Ref<Node> background = childByName("_barBg");
	// place() comes here at each change of percent, but the background is touched only when the
	// bar's size has changed.
	if (!background || size == fitted_)
		return;
	fitted_ = size;
	background->setContentSize(size.width + rim_.width, size.height + rim_.height);
	background->setPosition(size.width / 2, size.height / 2);
}

void ProgressBar::place()
{
	auto &picture = static_cast<Picture &>(*getRenderer());
	double share = percent_ / 100;
	Rect part{0, 0, 1, 1}; // of the widget
	picture.slice = 1;
	switch (direction_) {
	case fromLeft: part.width = share; break;
	case fromRight: part = {1 - share, 0, share, 1}; break;
	case fromBottom: part.height = share; break;
	case fromTop: part = {0, 1 - share, 1, share}; break;
	case clockwise: picture.slice = share; break;
	case counterClockwise: picture.slice = -share; break;
	}
	Size size = getContentSize();
	// For a bar 200 wide at 25 percent from the left, cutting keeps the sprite 200 wide and shows
	// a quarter of it; squeezing makes the sprite 50 wide with its centre at 25.
	Rect area = cut_ ? Rect{0, 0, size.width, size.height}
					 : Rect{part.x * size.width, part.y * size.height, part.width * size.width, part.height * size.height};
	picture.setContentSize(area.width, area.height);
	picture.setPosition(area.centre());
	picture.setShownPart(cut_ ? part : Rect{0, 0, 1, 1});
	picture.lookChanged();
	fitBackground();
}

void ProgressBar::copyTo(Node &copy) const
{
	ImageView::copyTo(copy);
	auto &bar = static_cast<ProgressBar &>(copy);
	bar.percent_ = percent_;
	bar.direction_ = direction_;
	bar.cut_ = cut_;
	bar.rim_ = rim_;
	bar.fitted_ = fitted_;
	bar.place();
}

} // namespace engine
