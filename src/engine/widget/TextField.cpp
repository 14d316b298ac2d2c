/*
 * Edits a text that is stored as UTF-8 and taken apart into characters for each change. While the
 * field has the keyboard, key() passes input on to insert() or erase(), and both end in edited(),
 * which stores the text, shows it and tells the listener. show() gives the label what is to be
 * seen and then calls place() to lay it out. The places of the caret are read back from the label,
 * so they hold only after that. A draft stays apart from the text throughout.
 */
#include "engine/widget/TextField.h"

#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/node/Easing.h"
#include "engine/text/Label.h"
#include "engine/widget/tapping.h"
#include "engine/window/Window.h"

#include <unicode/uchar.h>

namespace engine {

namespace {
// Free space at the left and right, and also above and below a text that wraps. Places in area_
// need it added to x to become places in the field.
constexpr double padding = 12;
}

TextField::TextField(Size size)
{
	setAnchorPoint({0.5, 0.5});
	label_ = make<Label>();
	label_->setFontSize(fontSize_);
	area_ = make<Node>();
	area_->setPosition(padding, 0);
	area_->setCascadeOpacityEnabled(true);
	area_->setCascadeColorEnabled(true);
	area_->setCascadeGrayEnabled(true);
	area_->addChild(label_);
	hint_ = make<Label>();
	hint_->setTextColor({255, 255, 255, 110});
	hint_->setOverflow(Overflow::shrink);
	area_->addChild(hint_);
	addPart(area_);
	setTouchEnabled(true);
	// Comes last, since it runs place(), which needs the area, the label and the hint.
	setContentSize(size);
}

TextField::~TextField() = default;

// --- text

void TextField::setString(const std::string &text)
{
	if (text == text_)
		return;
	// Cut by characters, not bytes, so that no letter is halved.
	std::u32string characters = toCharacters(text);
	if (characters.size() > static_cast<size_t>(maxLength_))
		characters.resize(static_cast<size_t>(maxLength_));
	text_ = toUtf8(characters);
	caret_ = characters.size();
	show();
}

void TextField::setPlaceHolder(const std::string &text)
{
	hint_->setString(text);
}

void TextField::setPlaceHolderColor(Color color)
{
	hint_->setTextColor(color);
}

void TextField::setPlaceHolderSize(double size)
{
	placeHolderSize_ = size;
	show();
}

void TextField::setFont(std::string_view name, double size)
{
	label_->setFontName(name);
	setFontSize(size);
}

void TextField::setFontSize(double size)
{
	fontSize_ = size;
	show();
}

void TextField::setFontColor(Color color)
{
	color_ = color;
	show();
}

void TextField::setHAlign(int side)
{
	side_ = side;
	place();
}

void TextField::setMaxLength(int characters)
{
	maxLength_ = std::max(0, characters);
	setString(std::string(text_));
}

void TextField::setPassword(bool password)
{
	password_ = password;
	show();
}

// How many characters are shown before it.
size_t TextField::draftAt() const
{
	// A draft over a chosen text replaces all of it, so nothing stands before it.
	return isAllChosen_ && !draft_.empty() ? 0 : std::min(caret_, toCharacters(text_).size());
}

std::string TextField::shown() const
{
	if (!password_ && draft_.empty())
		return text_;
	std::u32string text = toCharacters(text_);
	// With the text "abcd", the caret at 2 and the draft "xy", "abxycd" is shown; if all is
	// chosen, only "xy".
	if (!draft_.empty())
		text.replace(draftAt(), isAllChosen_ ? text.size() : 0, draft_);
	// One dot for each character, so caret indexes fit the dots as they fit the text.
	return toUtf8(password_ ? std::u32string(text.size(), U'•') : text);
}

void TextField::show()
{
	label_->setTextColor(color_);
	label_->setFontSize(fontSize_);
	label_->setString(shown());
	hint_->setFontSize(placeHolderSize_ > 0 ? placeHolderSize_ : fontSize_);
	hint_->setVisible(text_.empty() && draft_.empty());
	// Must follow the changes above: it measures the label with its new text and size.
	place();
}

void TextField::setContentSize(Size size)
{
	Widget::setContentSize(size);
	place();
}

bool TextField::wraps() const
{
	// With a font size of 20 the field wraps from a height of 52. A password stays on one line.
	return !password_ && getContentSize().height >= 2.6 * fontSize_;
}

void TextField::place()
{
	Size size = getContentSize();
	double room = std::max(0.0, size.width - 2 * padding);
	area_->setContentSize(room, size.height);
	HAlign align = side_ < 0 ? HAlign::left : side_ == 0 ? HAlign::centre : HAlign::right;
	label_->setAlignment(align, VAlign::top);
	hint_->setAlignment(align, wraps() ? VAlign::top : VAlign::centre);
	hint_->setAnchorPoint({0, 0.5});
	hint_->setPosition(0, size.height / 2);
	hint_->setDimensions(room, std::max(0.0, size.height - (wraps() ? 2 * padding : 0)));
	if (wraps()) {
		label_->setDimensions(room, 0);
		label_->setAnchorPoint({0, 1});
		double over = std::max(0.0, label_->getContentSize().height + 2 * padding - size.height); // the end is what one writes at
		// An open field shows the end, a closed one the beginning. If the text is 100 high and the
		// field 80, over is 44 and the label moves up by that, which leaves the padding below the
		// last line.
		label_->setPosition(0, size.height - padding + (open_ ? over : 0));
	} else {
		label_->setDimensions(0, 0);
		// Sides -1, 0 and 1 become 0, a half and 1 of the free room.
		double part = (side_ + 1) / 2.0, width = label_->getContentSize().width;
		label_->setAnchorPoint({0, 0.5});
		double left = (room - width) * part;
		if (width > room) { // so far to the left that the caret is seen
			left = 0;
			if (open_) {
				// The caret is measured with the label at 0, or the last shift would be counted
				// in.
				label_->setPosition(0, 0);
				// Keeps the caret at four fifths of the room, except near the ends: with room 200,
				// width 500 and the caret at 300, left is -140 and the caret is seen at 160.
				left = -clamp(caretPlace().x - padding - room * 0.8, 0, width - room);
			}
		}
		label_->setPosition(left, size.height / 2);
	}
	Size block = label_->getContentSize();
	area_->setClippingEnabled(block.width > room || block.height > size.height);
	lookChanged();
}

// --- typing

void TextField::openKeyboard()
{
	if (open_ || !alive() || !isRunning())
		return;
	auto &touches = director().touches();
	// The first function gets the keys, the second runs when the keyboard is lost and is where the
	// field closes.
	touches.takeKeys(
		*this, [this](const KeyEvent &event) { return key(event); },
		[this] {
			// All state is reset before the listener is told, so it finds the field closed. An
			// unfinished draft is thrown away, not added to the text.
			open_ = isAllChosen_ = false;
			if (!std::exchange(draft_, {}).empty())
				dropDraft(); // or the next field would get it
			unschedule(std::exchange(blinking_, 0));
			show();
			tellText(TextFieldEvent::detached);
		});
	open_ = true;
	caret_ = std::min(caret_, toCharacters(text_).size());
	blinked_ = 0;
	// The caret changes every half second, so a redraw each quarter is often enough.
	blinking_ = schedule(
		[this](double seconds) {
			blinked_ += seconds;
			lookChanged();
		},
		0.25);
	// After open_ is set, because chooseAll() does nothing in a closed field.
	if (mode_ == Mode::name)
		chooseAll();
	place();
	tellText(TextFieldEvent::attached);
}

void TextField::closeKeyboard()
{
	// open_ isn't touched here; the second function given to takeKeys clears it.
	if (open_)
		director().touches().dropKeys(*this);
}

void TextField::chooseAll()
{
	isAllChosen_ = open_ && !text_.empty();
	show();
}

bool TextField::key(const KeyEvent &event)
{
	if (event.draft) {
		// Each event brings the whole draft, which replaces the one before; an empty one ends it.
		draft_ = toCharacters(*event.draft);
		blinked_ = 0;
		show();
		return true;
	}
	if (!event.text.empty()) {
		insert(event.text);
		return true;
	}
	if (!event.pressed)
		return true;
	size_t length = toCharacters(text_).size();
	caret_ = std::min(caret_, length);
	if (event.control) {
		if (event.code == 'a')
			chooseAll();
		// Copying and cutting work only on a text that is chosen whole, and a password never gets
		// to the clipboard.
		if (isAllChosen_ && !password_ && (event.code == 'c' || event.code == 'x')) {
			copyToClipboard(text_);
			if (event.code == 'x') {
				isAllChosen_ = false;
				erase(0, length);
			}
		}
		return true;
	}
	bool isRemoving = event.code == KeyEvent::backspace || event.code == KeyEvent::remove;
	// The choice is cleared only if the key removes something; other keys reach the switch with it
	// still set.
	if (isRemoving && std::exchange(isAllChosen_, false)) {
		erase(0, length);
		return true;
	}
	switch (event.code) {
	case KeyEvent::enter:
		isAllChosen_ = false;
		onReturn();
		return true;
	case KeyEvent::escape: closeKeyboard(); return true;
	case KeyEvent::backspace:
		if (caret_ > 0)
			erase(caret_ - 1, caret_);
		return true;
	case KeyEvent::remove:
		if (caret_ < length)
			erase(caret_, caret_ + 1);
		return true;
	case KeyEvent::left: stepCaret(-1); break;
	case KeyEvent::right: stepCaret(1); break;
	case KeyEvent::home: caret_ = 0; break;
	case KeyEvent::end: caret_ = length; break;
	default: return true; // letters come as text, after their key
	}
	// Moving the caret gives up the choice, and show() shifts a long text so that the caret stays
	// in sight.
	isAllChosen_ = false;
	blinked_ = 0;
	show();
	return true;
}

void TextField::insert(const std::string &typed)
{
	std::u32string text = isAllChosen_ ? std::u32string() : toCharacters(text_); // one change: nobody hears of an empty text
	size_t caret = std::min(caret_, text.size()), before = text.size();
	for (char32_t c : toCharacters(typed)) {
		if (text.size() >= static_cast<size_t>(maxLength_))
			break;
		// Control characters are dropped, except a line break in a field that wraps.
		if (c < ' ' && !(c == '\n' && wraps()))
			continue;
		// Digits and points pass anywhere, a minus only at the very beginning.
		if (mode_ == Mode::numeric && !(c >= '0' && c <= '9') && c != '.' && !(c == '-' && caret == 0))
			continue;
		if (mode_ == Mode::sentences) {
			// Looks back over the spaces before the caret. In "Hi. " with the caret at 4, last
			// becomes 3 and the character before it is a full stop, so the next letter is made a
			// capital. In "3.a" there is no space and the a stays small.
			size_t last = caret;
			while (last > 0 && text[last - 1] == ' ')
				last--;
			if (last == 0 || (last < caret && (text[last - 1] == '.' || text[last - 1] == '!' || text[last - 1] == '?')))
				c = static_cast<char32_t>(u_toupper(static_cast<UChar32>(c)));
		}
		text.insert(text.begin() + static_cast<ptrdiff_t>(caret++), c);
	}
	// Nothing was accepted: a chosen text stays as it is, still chosen, and no event is sent.
	if (text.size() == before)
		return;
	isAllChosen_ = false;
	edited(std::move(text), caret, TextFieldEvent::inserted);
}

// Removes the characters from the first index up to, but not including, the second, and leaves the
// caret at the gap. The callers see to it that both lie within the text.
void TextField::erase(size_t from, size_t to)
{
	std::u32string text = toCharacters(text_);
	text.erase(from, to - from);
	edited(std::move(text), from, TextFieldEvent::deleted);
}

void TextField::edited(std::u32string text, size_t caret, TextFieldEvent event)
{
	text_ = toUtf8(text);
	caret_ = caret;
	blinked_ = 0;
	show();
	// Comes last, because the listener may change the text again or close the field.
	tellText(event);
}

void TextField::tellText(TextFieldEvent event)
{
	if (auto callback = callback_) // it may replace itself
		callback(*this, event);
}

void TextField::onTouch(TouchPhase phase, const Touch &touch)
{
	if (phase == TouchPhase::ended && isTap(touch)) {
		// Read before the keyboard opens, since opening may shift the label away from where the
		// finger met it.
		caret_ = caretAt(toNode(touch.current));
		isAllChosen_ = false;
		if (open_)
			show();
		else
			openKeyboard();
		if (mode_ == Mode::numeric) // a number is mostly written anew, also by who has just written another one
			chooseAll();
		blinked_ = 0;
	}
	// A listener called while the keyboard opened may have disposed of the field.
	if (alive())
		tell(phase, touch);
}

// --- the caret

std::vector<Point> TextField::carets() const
{
	// Without characters the label offers no places, so one is worked out from the alignment:
	// centred in a width of 200 it is at 100. Thus an empty field has a caret too.
	if (text_.empty() && draft_.empty()) {
		Size size = getContentSize();
		double middle = wraps() ? size.height - padding - fontSize_ * 0.7 : size.height / 2;
		return {{padding + (size.width - 2 * padding) * (side_ + 1) / 2.0, middle - fontSize_ * 0.6}};
	}
	Rect box = label_->box();
	Point corner{box.x + padding, box.y - fontSize_ * 0.25};
	std::vector<Point> places = caretsOf(shown(), label_->getDefinition());
	for (Point &place : places)
		place = place + corner;
	return places;
}

Point TextField::caretPlace() const
{
	auto places = carets();
	// The caret is shown behind the draft, although caret_ itself stays before it.
	return places[std::min(draftAt() + draft_.size(), places.size() - 1)];
}

size_t TextField::caretAt(Point inField) const
{
	auto places = carets();
	auto far = [&](Point at) {
		// Height counts a hundredfold, so the nearest line wins before the nearest character: 10
		// points up or down weigh as much as 1000 sideways. The 0.6 leads to the middle of the
		// caret, which is 1.2 font sizes high.
		return std::abs(at.x - inField.x) + 100 * std::abs(at.y + fontSize_ * 0.6 - inField.y);
	}; // the line first
	auto nearest = std::min_element(places.begin(), places.end(), [&](Point a, Point b) { return far(a) < far(b); });
	size_t at = size_t(nearest - places.begin()), draft = draftAt();
	// With a draft of 3 characters at 2, place 4 lies inside it and gives 2, while place 6 lies
	// behind it and gives 3.
	return at <= draft ? at : at - std::min(at - draft, draft_.size()); // the draft is no part of the text
}

// One to the left or right as it is seen: in Arabic, right is back.
void TextField::stepCaret(int side)
{
	auto places = carets();
	// A single line whose last place is left of its first runs from right to left.
	if (places.back().x < places.front().x && places.back().y == places.front().y)
		side = -side;
	if (side < 0 ? caret_ > 0 : caret_ < toCharacters(text_).size())
		caret_ += size_t(side);
}

void TextField::draw(Painter &painter, const DrawState &state, bool changed)
{
	Widget::draw(painter, state, changed);
	auto fill = [&](const Rect &area, Color color) {
		Vertex *to = painter.quads(state.material(nullptr), 1);
		Tint tint = state.tintOf(color);
		for (Point corner :
			 {Point{area.x, area.y}, Point{area.right(), area.y}, Point{area.x, area.top()}, Point{area.right(), area.top()}}) {
			Point world = state.world(corner);
			*to++ = {float(world.x), float(world.y), Vertex::plain, 0, tint};
		}
	};
	if (!open_)
		return;
	Point at = caretPlace();
	Rect caret{at.x, at.y, 2, fontSize_ * 1.2};
	Point low = toWorld(at), high = toWorld({caret.right(), caret.top()});
	// Told at each draw of an open field, in world coordinates, so that it follows a field that
	// moves.
	showTypingAt({low.x, low.y, high.x - low.x, high.y - low.y});
	// The field draws these areas itself, outside area_, so they are cut to the visible part by
	// hand.
	Rect seen{padding, 0, area_->getContentSize().width, getContentSize().height};
	if (!draft_.empty()) {
		auto places = carets();
		size_t first = draftAt();
		for (size_t i = 0; i < draft_.size(); i++) { // one by one: it may wrap
			Point from = places[first + i], to = places[first + i + 1];
			if (to.y != from.y) { // the next one begins a line
				// The next place is on another line and says nothing about this character's width,
				// so it is measured alone, without dimensions that could wrap it.
				TextDefinition alone = label_->getDefinition();
				alone.dimensions = {};
				to.x = from.x + measure(toUtf8(draft_.substr(i, 1)), alone).width;
			}
			fill(seen.intersect({std::min(from.x, to.x), from.y + fontSize_ * 0.1, std::abs(to.x - from.x), 1.5}), color_);
		}
	}
	if (isAllChosen_ && draft_.empty()) {
		Rect text = label_->box();
		fill(seen.intersect({text.x + padding, text.y, text.width, text.height}), {90, 140, 220, 150});
	} else if (std::fmod(blinked_, 1.0) < 0.5) {
		fill(caret, color_);
	}
}

// --- life

void TextField::onDispose()
{
	// A listener may hold a reference that leads back to this field, and the two would then keep
	// each other alive.
	callback_ = nullptr;
	Widget::onDispose();
}

void TextField::copyTo(Node &copy) const
{
	Widget::copyTo(copy);
	auto &field = static_cast<TextField &>(copy);
	field.color_ = color_;
	field.placeHolderSize_ = placeHolderSize_;
	field.fontSize_ = fontSize_;
	field.maxLength_ = maxLength_;
	field.side_ = side_;
	field.mode_ = mode_;
	field.password_ = password_;
	field.text_ = text_;
	// Carries over what has no member here, such as the font's name.
	field.label_->setDefinition(label_->getDefinition());
	field.hint_->removeFromParent();
	// The hint is cloned whole, not just its text, because it may hold a deferred one.
	Ref<Node> hint = hint_->clone();
	field.hint_ = static_cast<Label *>(hint.get());
	field.area_->addChild(hint);
	// The fields above were written directly, so the label is filled and laid out only here.
	// Caret, draft, keyboard and listener are not copied.
	field.show();
}

} // namespace engine
