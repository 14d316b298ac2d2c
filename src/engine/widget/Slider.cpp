/*
 * Turns one number, fraction_ from 0 to 1, into the look of up to five pictures, and turns touches
 * back into that number. Changes of size, fraction or press are followed by place(), which
 * stretches the bar, cuts the progress picture off and puts the ball at the fraction. Only a touch
 * that changes the fraction calls the listener; setters stay silent.
 */
#include "engine/widget/Slider.h"

#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/node/Easing.h"

namespace engine {

Slider::Slider()
{
	setAnchorPoint({0.5, 0.5});
	setTouchEnabled(true);
}

Slider::Slider(std::string_view barPicture, std::string_view progressPicture, std::string_view ballPicture) : Slider()
{
	loadTexture(bar, barPicture);
	loadTexture(progress, progressPicture);
	loadTexture(ball, ballPicture);
}

Slider::~Slider() = default;

const Ref<Sprite> &Slider::getRenderer(Part part)
{
	auto &sprite = pictures_[part];
	if (!sprite) {
		sprite = make<Sprite>();
		// All pictures are taken out and added again in the order of Part, so the ball comes after
		// the bar whichever was asked for first.
		for (auto &picture : pictures_)
			if (picture) {
				picture->removeFromParent(false);
				addPart(picture);
			}
	}
	return sprite;
}

void Slider::loadTexture(Part part, std::string_view picture)
{
	if (!picture.empty())
		getRenderer(part)->setSpriteFrame(picture);
	else if (pictures_[part])
		pictures_[part]->setSpriteFrame(Ref<SpriteFrame>());
	// The bar's picture gives the slider its size only while it has none, so a size set before is
	// kept.
	if (part == bar && getContentSize() == Size() && pictures_[bar])
		Widget::setContentSize(pictures_[bar]->getPictureSize());
	place();
}

void Slider::setContentSize(Size size)
{
	Widget::setContentSize(size);
	place();
}

void Slider::setFraction(double fraction)
{
	// Infinite values and NaN become 0, others go to the nearer end: 1.7 becomes 1.
	fraction = std::isfinite(fraction) ? clamp(fraction, 0, 1) : 0;
	if (fraction == fraction_)
		return;
	fraction_ = fraction;
	place();
}

void Slider::place()
{
	Size size = getContentSize();
	Point middle{size.width / 2, size.height / 2};
	for (Part part : {bar, progress})
		if (auto &picture = pictures_[part]) {
			// a picture lower than the touch area keeps its height
			double height = picture->getSpriteFrame() ? std::min(size.height, picture->getPictureSize().height) : size.height;
			picture->setContentSize(size.width, height);
			picture->setPosition(middle);
		}
	// The picture is as wide as the bar and cut, not squeezed: at 0.25 its left quarter is seen.
	if (pictures_[progress])
		pictures_[progress]->setShownPart({0, 0, fraction_, 1});
	auto has = [&](Part part) { return pictures_[part] && pictures_[part]->getSpriteFrame(); };
	// Disabled goes before pressed, and a state without a picture falls back to the plain ball.
	Part shown = !isEnabled() && has(ballDisabled) ? ballDisabled : down_ && has(ballPressed) ? ballPressed : ball;
	for (Part part : {ball, ballPressed, ballDisabled})
		if (auto &picture = pictures_[part]) {
			picture->setPosition(fraction_ * size.width, middle.y);
			picture->setVisible(part == shown);
			picture->setScale(down_ && shown == ball ? 1.12 : 1);
		}
}

// The ball may stand out of the bar.
bool Slider::takes(const Touch &touch) const
{
	if (Widget::takes(touch))
		return true;
	auto &picture = pictures_[ball];
	// At 0 or 1 half of the ball lies beyond the bar, so the ball's middle is asked about instead
	// of the touched point.
	return picture && picture->hits(touch.start) &&
		   canBeTouched(toWorld({fraction_ * getContentSize().width, getContentSize().height / 2}));
}

double Slider::fractionAt(Point world) const
{
	double width = getContentSize().width;
	return width > 0 ? clamp((toNode(world).x - grip_) / width, 0, 1) : 0;
}

void Slider::onTouch(TouchPhase phase, const Touch &touch)
{
	if (phase == TouchPhase::began) {
		double off = toNode(touch.current).x - fraction_ * getContentSize().width;
		auto &picture = pictures_[ball];
		// A finger that lands on the ball keeps its distance, so the ball doesn't jump: ball at
		// 100, finger at 108, grip 8. Elsewhere the grip is 0 and the ball comes to the finger.
		grip_ = picture && std::abs(off) <= picture->getContentSize().width / 2 ? off : 0;
	} else if (phase == TouchPhase::moved && std::abs((toNode(touch.current) - toNode(touch.start)).x) > 3) {
		director().touches().claim(touch.id, listenerId()); // no list around it scrolls meanwhile
	}
	down_ = phase == TouchPhase::began || phase == TouchPhase::moved;
	double before = fraction_;
	if (down_)
		fraction_ = fractionAt(touch.current);
	place();
	// The listener is copied because it may replace itself while it runs, and it may dispose of
	// the slider, hence alive() below.
	if (auto callback = callback_; fraction_ != before && callback)
		callback(*this, SliderEvent::percentChanged);
	if (alive())
		tell(phase, touch);
}

void Slider::onDispose()
{
	callback_ = nullptr;
	Widget::onDispose();
}

void Slider::copyTo(Node &copy) const
{
	auto &slider = static_cast<Slider &>(copy);
	for (size_t i = 0; i < pictures_.size(); i++)
		if (pictures_[i]) {
			Ref<Node> picture = pictures_[i]->clone();
			slider.pictures_[i] = static_cast<Sprite *>(picture.get());
			slider.addPart(picture);
		}
	Widget::copyTo(copy);
	slider.fraction_ = fraction_;
	slider.place();
}

} // namespace engine
