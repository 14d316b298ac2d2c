/*
 * Flips a selected state on a finished tap and shows it with up to five sprites. onTouch() turns
 * the phase into down_ and selected_, lets showState() pick the sprites from these and from
 * isEnabled(), and only then tells the listeners, who therefore find the new state in place.
 */
#include "engine/widget/CheckBox.h"

#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/widget/tapping.h"

namespace engine {

CheckBox::CheckBox()
{
	setAnchorPoint({0.5, 0.5});
	setTouchEnabled(true);
}

CheckBox::CheckBox(std::string_view backgroundPicture, std::string_view crossPicture) : CheckBox()
{
	loadTexture(background, backgroundPicture);
	loadTexture(cross, crossPicture);
}

CheckBox::~CheckBox() = default;

const Ref<Sprite> &CheckBox::getRenderer(Part part)
{
	auto &sprite = pictures_[part];
	if (!sprite) {
		sprite = make<Sprite>();
		for (auto &picture : pictures_) // in their order, ticks in front
			if (picture) {
				picture->removeFromParent(false);
				addPart(picture);
			}
		sprite->setPosition(getContentSize().width / 2, getContentSize().height / 2);
	}
	return sprite;
}

void CheckBox::loadTexture(Part part, std::string_view picture)
{
	if (!picture.empty())
		getRenderer(part)->setSpriteFrame(picture);
	else if (pictures_[part])
		pictures_[part]->setSpriteFrame(Ref<SpriteFrame>());
	// Only a box without a size takes that of its background; a larger picture loaded later leaves
	// the size as it is.
	if (part == background && getContentSize() == Size())
		setContentSize(pictures_[part] ? pictures_[part]->getPictureSize() : Size());
	showState();
}

void CheckBox::setContentSize(Size size)
{
	Widget::setContentSize(size);
	for (auto &picture : pictures_)
		if (picture)
			picture->setPosition(size.width / 2, size.height / 2);
}

void CheckBox::setSelected(bool selected)
{
	selected_ = selected;
	showState();
}

void CheckBox::showState()
{
	auto choose = [this](Part plain, Part other, bool wanted, bool shown) {
		// Without a picture for the special state the plain one stays, so a part doesn't vanish
		// when it is pressed or disabled.
		bool hasOther = pictures_[other] && pictures_[other]->getSpriteFrame();
		if (pictures_[other])
			pictures_[other]->setVisible(shown && wanted);
		if (pictures_[plain])
			pictures_[plain]->setVisible(shown && !(wanted && hasOther));
	};
	bool off = !isEnabled();
	choose(cross, crossDisabled, off, selected_);
	choose(background, backgroundPressed, down_, true);
	// Both pairs share the plain background. Choosing here for an enabled box would show it again
	// during a press, so then only the disabled picture is hidden.
	if (off)
		choose(background, backgroundDisabled, true, true);
	else if (pictures_[backgroundDisabled])
		pictures_[backgroundDisabled]->setVisible(false);
	for (Part part : {background, cross})
		if (pictures_[part])
			showGray(*pictures_[part], off);
}

bool CheckBox::liftedOn(const Touch &touch) const
{
	return Widget::liftedOn(touch) || (isTap(touch) && canBeTouched(pressLook_.whereAtRest(touch.start)));
}

void CheckBox::onTouch(TouchPhase phase, const Touch &touch)
{
	constexpr double doubleClick = 0.35; // its second tap doesn't take back what the first one has done
	// An ignored tap doesn't move switchedAt_: of taps at 1.0, 1.2 and 1.4 seconds the first and
	// third switch, while the second is passed on as cancelled.
	if (double now = director().scheduler().now(); phase == TouchPhase::ended && now - switchedAt_ < doubleClick)
		phase = TouchPhase::cancelled;
	else if (phase == TouchPhase::ended)
		switchedAt_ = now;
	down_ = phase == TouchPhase::began || (phase == TouchPhase::moved && liftedOn(touch));
	if (phase == TouchPhase::began)
		pressLook_.press(*this, 0.9);
	else if (phase != TouchPhase::moved)
		pressLook_.release();
	if (phase == TouchPhase::ended)
		selected_ = !selected_;
	showState();
	tell(phase, touch);
	if (auto callback = callback_; alive() && phase == TouchPhase::ended && callback)
		callback(*this, selected_);
}

void CheckBox::onDispose()
{
	callback_ = nullptr;
	pressLook_.settle();
	Widget::onDispose();
}

void CheckBox::copyTo(Node &copy) const
{
	auto &box = static_cast<CheckBox &>(copy);
	for (size_t i = 0; i < pictures_.size(); i++)
		if (pictures_[i]) {
			Ref<Node> picture = pictures_[i]->clone();
			box.pictures_[i] = static_cast<Sprite *>(picture.get());
			box.addPart(picture);
		}
	Widget::copyTo(copy);
	// Comes last, since it shows the state with the copied pictures already in place; the listener
	// isn't copied.
	box.setSelected(selected_);
}

} // namespace engine
