/*
 * Lets a player set a number by thumb, buttons or typing, and keeps these in step. In commonSlider
 * each way ends in updateSlier(), which limits the value, writes it to the slider and the field
 * and tells the callback. commonCustomSlider builds its own nodes and sends buttons and typing
 * through initData(), while a drag writes the parts directly. commonTestSlider does the like for
 * many rows, with apply() as the common end.
 */
#include "app/game/commonView/controls/commonSlider.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/rows.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

double numberIn(const std::string &text) // 0 for what is none
{
	// Infinity or NaN must not get through: typed() casts to int64_t, which is undefined for them.
	double number = Value(text).toReal();
	return std::isfinite(number) ? number : 0;
}

double fractionOf(double value, double min, double max)
{
	// An empty range counts as full, which also avoids dividing by zero. 5 in 0 to 20 gives 0.25.
	return max > min ? (value - min) / (max - min) : 1;
}

} // namespace

// --- on a layout's row

commonSlider::commonSlider(Node &row) : View(row), input_(node.find<TextField>("TextField_sliderInput"))
{
	slider_->addSliderEventListener([this](Slider &, SliderEvent) { dragged(); });
	slider_->addTouchEventListener([this](Widget &, TouchPhase phase) {
		if (phase == TouchPhase::ended)
			lifted();
	});
	// The lambda refers to the button itself and not to the local Ref, which is gone after the
	// loop.
	for (int side : {1, -1})
		if (auto button = node.find<Button>(side > 0 ? "Button_up" : "Button_down"))
			button->setClickCallback([this, side, &button = *button] {
				if (!isOutside(button.getTouchEndPosition()))
					updateSlier(data_.curValue + side * step());
			});
	if (input_) {
		input_->setHAlign(1);
		input_->addTextFieldEventListener([this](TextField &field, TextFieldEvent event) {
			if (event == TextFieldEvent::attached && isOutside(field.getTouchEndPosition())) {
				field.closeKeyboard();
				return;
			}
			// The field is rewritten as a whole number up to maxValue, but minValue is applied
			// only on detaching. Otherwise, with a minimum of 10, the first digit of 15 would turn
			// into 10 at once.
			int64_t value = typed();
			field.setString(std::to_string(value));
			if (event == TextFieldEvent::detached)
				updateSlier(value);
		});
	}
	// Applies what the edit box left in pending_. It is emptied first, so ended and returned
	// coming before the same tick make one update.
	node.schedule([this](double) {
		if (auto value = std::exchange(pending_, {}))
			updateSlier(value);
	});
}

// Ends in updateSlier(), so a callback that is already set hears of the starting value. With
// openEditBox each call builds a new box from the present field; a box taken from getEditBox()
// earlier is then out of the row.
void commonSlider::initData(const Data &data)
{
	data_ = data;
	if (data_.openEditBox && input_)
		makeEditBox();
	if (auto most = node.find<Label>("Text_max"))
		most->setString("/" + groupThousands(data_.maxValue));
	updateSlier();
}

void commonSlider::makeEditBox()
{
	auto box = make<EditBox>(input_->getContentSize(), "bg_transparent.png");
	box->setAnchorPoint(input_->getAnchorPoint());
	box->setPosition(input_->getPosition());
	box->setFontColor(data_.editColor);
	box->setHAlign(1);
	box->setMaxLength(input_->getMaxLength());
	box->setInputMode(TextField::Mode::numeric);
	box->addEditBoxEventListener([this](EditBox &edited, EditBoxEvent event) {
		if (event == EditBoxEvent::began && isOutside(edited.getTouchEndPosition()))
			edited.closeKeyboard();
		else if (event == EditBoxEvent::ended || event == EditBoxEvent::returned)
			pending_ = std::max(typed(), data_.minValue);
	});
	// The parent and name are read while the field still hangs in the row, and input_ keeps it
	// alive until the last line. The box takes over name and order, so a search by name finds it.
	Ref<Node> parent(input_->getParent());
	std::string name = input_->getName();
	input_->removeFromParent();
	parent->addChild(box, input_->getLocalZOrder(), name);
	input_ = editBox_ = box;
}

int64_t commonSlider::typed() const
{
	// Limited as a double before the cast, since a long row of digits may not fit int64_t. With
	// maxValue 50, 12.7 gives 12 and 999 gives 50.
	return int64_t(std::min(std::floor(numberIn(input_->getString())), double(data_.maxValue)));
}

double commonSlider::percent() const
{
	return 100 * fractionOf(double(data_.curValue), double(data_.minValue), double(data_.maxValue));
}

int64_t commonSlider::valueAtSlider() const
{
	int64_t value = slider_->getPercent() * data_.maxValue / 100;
	// Whole multiples of minValue, rounded down: 37 with a minValue of 10 becomes 30. A minValue
	// of 0 is left out, as it would divide by zero.
	return data_.isChristmas && data_.minValue > 0 ? value / data_.minValue * data_.minValue : value;
}

bool commonSlider::isOutside(Point world) const
{
	// Without a scroll view nothing counts as outside.
	if (!scroll_ || scroll_->hits(world))
		return false;
	log("node is not on view");
	return true;
}

void commonSlider::updateSlier(std::optional<int64_t> value, SliderQuiet quiet)
{
	// Written this way and not with std::clamp, which is undefined if maxValue is below minValue;
	// here minValue wins, so 1 and 0 give 1. Without a value the current one is limited again.
	data_.curValue = std::max(data_.minValue, std::min(value.value_or(data_.curValue), data_.maxValue));
	if (!quiet.notUpdateSlider)
		slider_->setPercent(std::floor(percent()));
	if (input_)
		input_->setString(std::to_string(data_.curValue));
	// Called through a copy, so the callback may set another one while it runs.
	if (auto told = callback_; told && !quiet.notBack)
		told(data_.curValue);
}

void commonSlider::dragged()
{
	if (scroll_ && !scroll_->hits(slider_->getTouchBeganPosition())) {
		log("node is not on view :OnSliderChangeEnd");
		// The drag began outside the scroll view, so the thumb goes back to the value still held.
		slider_->setPercent(std::floor(percent()));
	} else if (int64_t value = valueAtSlider(); value != data_.curValue) {
		// The thumb stays under the finger; only the field and the callback follow. lifted()
		// settles the thumb.
		updateSlier(value, {.notUpdateSlider = true});
	}
}

void commonSlider::lifted()
{
	// Moves the thumb to the place of its whole value: in 0 to 3 a thumb let go at 50 means 1, so
	// it goes to 33.
	if (!isOutside(slider_->getTouchEndPosition()) && slider_->getPercent() != int(percent()))
		updateSlier(valueAtSlider());
}

const commonSlider::Data &commonSlider::getSliderData()
{
	// A plain field applies its number on detaching, so it is closed before the data is read. An
	// edit box's number comes through pending_ at the next tick.
	if (input_ && !editBox_)
		input_->closeKeyboard();
	return data_;
}

void commonSlider::setAllSwallowTouches(bool swallow)
{
	for (const char *name : {"Button_up", "Button_down"})
		if (auto button = node.find<Button>(name))
			button->setSwallowTouches(swallow);
	if (input_)
		input_->setSwallowTouches(swallow);
}

// --- with a row of its own

commonCustomSlider::commonCustomSlider(Node &on) : View(on)
{
	constexpr double reach = 100;
	node.addChild(make<Sprite>("bg_alliance_spliding.png", Size{205, 15}));
	// The strip clips a fill of constant width, so the picture is cut off and not squeezed. At a
	// quarter the strip is 50 of 200 wide.
	strip_ = make<Node>();
	strip_->setPosition(-reach, -3);
	strip_->setClippingEnabled(true);
	auto fill = make<Sprite>("progressbar_alliance_choose.png", Size{2 * reach, 6});
	fill->setAnchorPoint({0, 0});
	strip_->addChild(fill);
	node.addChild(strip_);

	auto thumb = make<Button>("progressbar_09.png");
	thumb->enableClickSound(false);
	thumb->setTouchEvent([this](Button &button, TouchPhase phase) {
		if (phase == TouchPhase::moved)
			drag(button);
	});
	thumb_ = thumb;
	thumb_->setAnchorPoint({0.5, 0.5});
	node.addChild(thumb_);
	for (int side : {-1, 1}) {
		auto button = make<Button>(side < 0 ? "icon_reduce.png" : "icon_add.png");
		button->setAnchorPoint({0.5, 0.5});
		button->setContentSize(36, 36);
		button->setPosition(side * 150, 0);
		button->setClickCallback([this, side] { initData({}, {}, std::clamp(cur_ + side * step_, min_, max_)); });
		node.addChild(button, 0, side < 0 ? "btnDown" : "btnUp");
	}

	box_ = make<Node>();
	edit_ = make<EditBox>(Size{80, 25}, "frame_alliance_input.png");
	edit_->setAnchorPoint({0.5, 0.5});
	edit_->setMaxLength(10);
	edit_->setFontColor({0, 0, 0, 255});
	edit_->setInputMode(TextField::Mode::numeric);
	edit_->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
		if (event == EditBoxEvent::ended || event == EditBoxEvent::returned)
			initData({}, {}, std::clamp(numberIn(box.getString()), min_, max_));
	});
	labelMax_ = make<Label>("", 20.0);
	box_->addChild(edit_);
	box_->addChild(labelMax_);
	node.addChild(box_);
	// Needs the field, the label and the box made above, since it writes to all of them.
	initData();
	setShowType(topBoxNoMax);
}

void commonCustomSlider::initData(std::optional<double> min, std::optional<double> max, std::optional<double> cur)
{
	// The order matters: max is raised to the new min, then cur is limited by both. A min of 50
	// over an old max of 20 makes all three 50.
	min_ = min.value_or(min_);
	max_ = std::max(min_, max.value_or(max_));
	cur_ = min_ == max_ ? max_ : std::clamp(cur.value_or(cur_), min_, max_);
	edit_->setString(numberText(cur_));
	showFraction(fractionOf(cur_, min_, max_));
	labelMax_->setString(groupThousands(numberText(max_)));
	layBox();
	tell();
}

void commonCustomSlider::showFraction(double fraction)
{
	thumb_->setPosition(-100 + 200 * fraction, 0);
	strip_->setContentSize(200 * fraction, 6);
}

void commonCustomSlider::tell()
{
	if (auto told = callback_)
		told(getValue());
}

double commonCustomSlider::getValue() const
{
	// Read back from the field, so the callback gets the number as it is displayed, rounding
	// included.
	return numberIn(edit_->getString());
}

void commonCustomSlider::drag(const Widget &thumb)
{
	if (thumb.getTouchMovePosition().x == thumb.getTouchBeganPosition().x)
		return;
	// From the node's own coordinates to 0 to 1: x = -50 gives 0.25, which in 0 to 200 means 50.
	// Beyond either end the thumb stops. initData() isn't used here, as it would overwrite a text
	// from setMaxStr().
	double fraction = (std::clamp(node.toNode(thumb.getTouchMovePosition()).x, -100.0, 100.0) + 100) / 200;
	showFraction(fraction);
	cur_ = ZadaDRounding(min_ + fraction * (max_ - min_), 2);
	edit_->setString(numberText(cur_));
	tell();
}

void commonCustomSlider::setMaxStr(const std::string &text)
{
	labelMax_->setString(text);
	layBox();
}

void commonCustomSlider::setShowType(ShowType type)
{
	box_->setVisible(type != noBox);
	labelMax_->setVisible(type == topBoxWithMax || type == besideBoxWithMax);
	// The box beside the bar changes sides when VellDFIsRA() holds: 220 becomes -220.
	double side = VellDFIsRA() ? -1 : 1;
	if (type == besideBoxNoMax || type == besideBoxWithMax)
		box_->setPosition(side * (type == besideBoxNoMax ? 220 : 250), 0);
	else
		box_->setPosition(0, 50);
	layBox();
}

void commonCustomSlider::layBox()
{
	ZadaDToCenter(*box_, 10, VellDFIsRA());
}

// --- for developers

void commonTestSlider::initData(std::vector<Entry> entries, Setters testNode)
{
	constexpr double apart = 80;
	for (auto &row : rows_)
		row->removeFromParent();
	rows_.clear();
	entries_ = std::move(entries);
	testNode_ = std::move(testNode);
	for (size_t i = 0; i < entries_.size(); i++) {
		const Entry &entry = entries_[i];
		auto row = loadLayout("commonSliderA");
		row->setPosition(0, apart * double(i));
		node.addChild(row);
		rows_.push_back(row);
		childOf<Label>(*row, "Text_max")->setString(entry.funcName.empty() ? entry.name : entry.funcName);
		auto slider = childOf<Slider>(*row, "Slider_slider");
		// The listeners keep the index and look into entries_ afresh; the local reference would
		// not outlive a new initData().
		slider->addSliderEventListener([this, i](Slider &moved, SliderEvent) {
			apply(i, entries_[i].minValue + moved.getPercent() * (entries_[i].maxValue - entries_[i].minValue) / 100);
		});
		for (int side : {-1, 1})
			childOf<Button>(*row, side < 0 ? "Button_down" : "Button_up")->setClickCallback([this, i, side] {
				// A larger precision makes a smaller step: 0.1 steps by 1, 0.5 by 0.2.
				apply(i, entries_[i].curValue + side / (10 * entries_[i].precision));
			});
		auto field = childOf<TextField>(*row, "TextField_sliderInput");
		field->addTextFieldEventListener([this, i](TextField &typed, TextFieldEvent event) {
			double value = std::min(std::floor(numberIn(typed.getString())), entries_[i].maxValue);
			typed.setString(numberText(value));
			if (event == TextFieldEvent::detached)
				apply(i, value);
		});
		slider->setPercent(100 * fractionOf(entry.curValue, entry.minValue, entry.maxValue));
		field->setString(numberText(entry.curValue));
	}
}

void commonTestSlider::apply(size_t index, double value)
{
	Entry &entry = entries_[index];
	entry.curValue = value = std::max(entry.minValue, std::min(value, entry.maxValue));
	childOf<Slider>(*rows_[index], "Slider_slider")->setPercent(100 * fractionOf(value, entry.minValue, entry.maxValue));
	childOf<TextField>(*rows_[index], "TextField_sliderInput")->setString(numberText(value));
	log((entry.funcName.empty() ? entry.name : entry.funcName) + "  " + numberText(value));
	// Both functions are copied before either is called: a handle that calls initData() replaces
	// entries_ and testNode_, and entry would then refer to nothing. The entry's own handle runs
	// first, then the setter.
	auto handle = entry.handle;
	auto setter = testNode_.find(entry.funcName);
	auto set = setter == testNode_.end() ? std::function<void(double)>() : setter->second;
	if (handle)
		handle(value);
	if (set)
		set(value);
}

} // namespace game
