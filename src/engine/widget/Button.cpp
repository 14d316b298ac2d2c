/*
 * Runs a press from the finger to the listeners and keeps the look in step. onTouch() takes each
 * phase: it asks the group for a claim, updates the flags of the press, passes the down state to
 * look(), tells the listeners and at the end calls click() if isClean() agreed, where mayClick()
 * has the last word. showState() derives what is seen from isEnabled(), bright_ and down_, and
 * place() fits pictures and title to the size, so a change to these needs the matching call.
 * Listeners may dispose the button, hence the alive() checks between them.
 */
#include "engine/widget/Button.h"

#include "engine/base/Value.h"
#include "engine/draw/DrawState.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/TitleLook.h"
#include "engine/widget/tapping.h"

namespace engine {

namespace {
constexpr double longPressAfter = 0.4;
constexpr const char *usualSound = "sound_common_button";
} // namespace

Button::Button()
{
	setAnchorPoint({0.5, 0.5});
	setTouchEnabled(true);
}

Button::Button(std::string_view normalPicture, std::string_view pressedPicture, std::string_view disabledPicture) : Button()
{
	loadTextures(normalPicture, pressedPicture, disabledPicture);
}

Button::~Button() = default;

// --- look

void Button::loadTextures(std::string_view normalPicture, std::string_view pressedPicture, std::string_view disabledPicture)
{
	loadTexture(normal, normalPicture);
	loadTexture(pressed, pressedPicture);
	loadTexture(disabled, disabledPicture);
}

void Button::loadTexture(State state, std::string_view picture)
{
	auto &sprite = pictures_[state];
	// An empty name takes the frame away but keeps the sprite, and makes none where there was
	// none.
	if (picture.empty()) {
		if (sprite)
			sprite->setSpriteFrame(Ref<SpriteFrame>());
	} else {
		getRenderer(state)->setSpriteFrame(picture);
		// The base's method, as the button's own would clear adapted_ and cut the tie to the
		// picture.
		if (state == normal && adapted_)
			Widget::setContentSize(sprite->getPictureSize());
	}
	place();
	showState();
}

const Ref<Sprite> &Button::getRenderer(State state)
{
	auto &sprite = pictures_[state];
	if (!sprite) {
		sprite = make<Sprite>();
		addPart(sprite);
		if (title_) { // stays in front
			title_->removeFromParent(false);
			addPart(title_);
		}
		place();
		showState();
	}
	return sprite;
}

const Ref<Label> &Button::getTitleRenderer()
{
	if (!title_) {
		title_ = make<Label>();
		title_->setAnchorPoint({0.5, 0.5});
		title_->setAlignment(HAlign::centre, VAlign::centre);
		title_->setOverflow(Overflow::shrink);
		addPart(title_);
		place();
	}
	return title_;
}

void Button::setTitleText(const std::string &text)
{
	if (title_ || !text.empty())
		getTitleRenderer()->setString(text);
}

std::string Button::getTitleText() const
{
	return title_ ? title_->getString() : std::string();
}

void Button::setLocalTitleText(const Value &text, bool upper)
{
	auto &hook = director().touches().buttons.setText;
	if (hook)
		hook(*getTitleRenderer(), text, upper);
	else
		setTitleText(text.toText());
}

void Button::setBright(bool bright)
{
	bright_ = bright;
	showState();
}

void Button::setContentSize(Size size)
{
	adapted_ = false;
	Widget::setContentSize(size);
	place();
}

void Button::setAdapted(bool adapted)
{
	adapted_ = adapted;
	if (adapted && pictures_[normal])
		Widget::setContentSize(pictures_[normal]->getPictureSize());
	place();
}

void Button::place()
{
	Size size = getContentSize();
	Point middle{size.width / 2, size.height / 2};
	for (auto &picture : pictures_)
		if (picture) {
			picture->setContentSize(size);
			picture->setPosition(middle);
		}
	if (title_) { // a long one gets smaller rather than touching the rim
		constexpr double rim = 17;
		// At least 75% of the width, at most 88%, and in between 17 points of rim on each side:
		// 100 wide gives 75, 200 gives 166, 400 gives 352.
		double room = std::max(size.width * 0.75, std::min(size.width * 0.88, size.width - 2 * rim));
		title_->setPosition(middle);
		title_->setDimensions(room, size.height * 0.84);
	}
}

void Button::showState()
{
	state_ = !isEnabled() || !bright_ ? disabled : down_ ? pressed : normal;
	auto has = [&](State state) { return pictures_[state] && pictures_[state]->getSpriteFrame(); };
	State shown = has(state_) ? state_ : normal;
	for (State state : {normal, pressed, disabled})
		if (pictures_[state])
			pictures_[state]->setVisible(state == shown);
	// Colour and gray are set on each call, also back to plain, so a colour that others give to
	// the normal sprite doesn't last.
	if (auto &plain = pictures_[normal]) {
		bool standsIn = shown != state_;
		uint8_t light = standsIn && state_ == pressed ? 215 : 255;
		plain->setColor({light, light, light});
		showGray(*plain, standsIn && state_ == disabled);
	}
	if (auto look = Node::has<TitleLook>(); look && title_)
		look->show(*title_, state_ == disabled);
}

void Button::look(bool down)
{
	// Several moves in a row may report the same state; only a change may start or end the press
	// look.
	if (down == down_)
		return;
	down_ = down;
	showState();
	if (!clickAction_)
		return;
	if (down)
		pressLook_.press(actionTarget_ ? *actionTarget_ : *this, pressScale_);
	else
		pressLook_.release();
}

void Button::enableClickAction(bool enabled, double scale)
{
	clickAction_ = enabled;
	pressScale_ = scale;
}

void Button::setActionTarget(const Ref<Node> &node)
{
	actionTarget_ = node;
	clickAction_ |= bool(node); // layouts switch it off where the button itself isn't seen
}

// --- clicks

void Button::setClickCallback(std::function<void()> callback)
{
	click_ = std::move(callback);
	// A new callback starts without the old one's pause, so the overload with seconds must set
	// interval_ after this call.
	interval_ = 0;
	lastClick_ = -1e9;
}

void Button::setClickCallback(std::function<void()> callback, const char *cue)
{
	setClickCallback(std::move(callback));
	setSoundName(cue);
}

void Button::setClickCallback(std::function<void()> callback, double seconds)
{
	setClickCallback(std::move(callback));
	interval_ = seconds;
}

void Button::setTouchEvent(ButtonCallback callback)
{
	touchEvent_ = std::move(callback);
}
void Button::setLongPressCallback(ButtonCallback callback)
{
	longPress_ = std::move(callback);
}
void Button::setCheckScroll(const Ref<ScrollView> &view)
{
	scroll_ = view;
}
void Button::setSoundName(std::string_view cue)
{
	// Replaces the whole setting: of setSoundName() and setSoundConfig() the later call counts.
	sound_ = std::make_unique<ButtonSound>(ButtonSound{std::string(cue)});
}

void Button::setSoundConfig(const std::string &category, int index, double delay)
{
	sound_ = std::make_unique<ButtonSound>(ButtonSound{{}, category, index, delay});
}

bool Button::mayClick() const
{
	auto &hooks = director().touches().buttons;
	if (hooks.clicksBanned || (checkReconnect_ && hooks.isLinkDown && hooks.isLinkDown()))
		return false;
	// Measured from the last accepted click: with 1 second and a click at 5.0, one at 5.6 is
	// refused and one at 6.0 goes through.
	return interval_ <= 0 || director().scheduler().now() - lastClick_ >= interval_;
}

bool Button::isClean(const Touch &touch) const
{
	if (longPressed_ || (moved_ && movableClickDisabled_))
		return false;
	return !scroll_ || (!scroll_->isDragging() && scroll_->hits(touch.current));
}

// Its rim gives way under the finger, which is still on it; and who taps means what he has touched first.
bool Button::liftedOn(const Touch &touch) const
{
	// The last test looks at where the touch began, so a tap that ends just beside the button
	// still counts.
	return canBeTouched(touch.current) || canBeTouched(pressLook_.whereAtRest(touch.current)) ||
		   (isTap(touch) && canBeTouched(pressLook_.whereAtRest(touch.start)));
}

void Button::onTouch(TouchPhase phase, const Touch &touch)
{
	auto &hooks = director().touches().buttons;
	if (phase == TouchPhase::began) {
		// Decided once for the whole press: if another button holds the claim, this one stays
		// silent until its next began.
		ignored_ = group_ && group_->hasEvent(*this, phase);
		moved_ = longPressed_ = false;
		hooks.pressed = true;
		director().scheduler().after(director().scheduler(), 0,
									 [] { director().later([] { director().touches().buttons.pressed = false; }); });
	}
	if (ignored_)
		return;
	bool acts = true;
	if (group_ && phase != TouchPhase::moved) {
		// Moves need no claim, and a cancel is always let through. If two buttons end at once, the
		// second finds the claim taken and its listeners hear a cancel instead.
		acts = phase == TouchPhase::cancelled || !group_->hasEvent(*this, phase);
		if (acts)
			group_->setEvent(*this, phase);
	}
	moved_ |= !isTap(touch);
	// Settled before the listeners run, so that what they change, such as the scroll view, no
	// longer alters whether this press is clean.
	bool clicks = phase == TouchPhase::ended && acts && isClean(touch);
	look(phase == TouchPhase::began || (phase == TouchPhase::moved && liftedOn(touch)));
	// Any phase but a move ends the wait: a finger lifted after 0.3 seconds causes no long press.
	if (phase != TouchPhase::moved)
		director().scheduler().unschedule(std::exchange(longPressTimer_, 0));
	if (phase == TouchPhase::began && longPress_)
		longPressTimer_ = director().scheduler().after(*this, longPressAfter, [this] {
			longPressTimer_ = 0;
			longPressed_ = true;
			if (auto callback = longPress_)
				callback(*this, TouchPhase::began);
		});

	if (!acts)
		phase = TouchPhase::cancelled; // another button of the group has been faster
	tell(phase, touch);
	if (auto callback = touchEvent_; alive() && callback)
		callback(*this, phase);
	// Only after the timer has fired; it has told of began itself, so that phase is left out here.
	if (auto callback = longPress_; alive() && longPressed_ && phase != TouchPhase::began && callback)
		callback(*this, phase);
	if (alive() && clicks)
		click();
}

void Button::click()
{
	if (!mayClick())
		return;
	// Noted before the callback, so a click simulated from within it meets the pause too.
	lastClick_ = director().scheduler().now();
	auto &play = director().touches().buttons.playSound;
	if (soundOn_ && play)
		play(sound_ ? *sound_ : ButtonSound{usualSound});
	if (auto callback = click_; alive() && callback) // it may replace itself or end the button
		callback();
}

void Button::simulateClick()
{
	click();
}

bool Button::isHeard() const
{
	return click_ || touchEvent_ || longPress_ || hasTouchEventListener();
}

// --- life

void Button::onExit()
{
	down_ = false;
	showState();
	pressLook_.settle();
}

void Button::onDispose()
{
	click_ = nullptr;
	touchEvent_ = longPress_ = nullptr;
	scroll_ = nullptr;
	group_ = nullptr;
	// Before actionTarget_ is let go, as the press look may be running on that node.
	pressLook_.settle();
	actionTarget_ = nullptr;
	Widget::onDispose();
}

// The copy gets the look and the sound but no listeners, pause, group, scroll view or action
// target; these must be set anew.
void Button::copyTo(Node &copy) const
{
	auto &button = static_cast<Button &>(copy);
	for (State state : {normal, pressed, disabled})
		if (pictures_[state]) {
			auto picture = pictures_[state]->clone();
			button.pictures_[state] = static_cast<Sprite *>(picture.get());
			button.addPart(picture);
		}
	if (title_) {
		auto title = title_->clone();
		button.title_ = static_cast<Label *>(title.get());
		button.addPart(title);
	}
	Widget::copyTo(copy);
	// After the base's copyTo(), because setContentSize() would clear adapted_ if it were called
	// on the way.
	button.adapted_ = adapted_;
	button.bright_ = bright_;
	button.movableClickDisabled_ = movableClickDisabled_;
	button.checkReconnect_ = checkReconnect_;
	button.clickAction_ = clickAction_;
	button.soundOn_ = soundOn_;
	button.pressScale_ = pressScale_;
	if (sound_)
		button.sound_ = std::make_unique<ButtonSound>(*sound_);
	button.showState();
}

} // namespace engine
