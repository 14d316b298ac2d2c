#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Slider.h"

#include <map>

namespace game {

// Sliders with buttons and a field to type into. Screens that let a player choose an amount take countChooser.

struct SliderQuiet { // what isn't told of a new value
	bool notUpdateSlider = false, notBack = false;
};

// On a row of a layout: Slider_slider, and where they are there Text_max, Button_up with Button_down, TextField_sliderInput.
class commonSlider : public View {
public:
	struct Data {
		int64_t minValue = 1, maxValue = 1, curValue = 1;
		bool openEditBox = true; // in the field's place
		Color editColor{0, 0, 0, 255};
		bool isChristmas = false; // in steps of minValue
	};
	explicit commonSlider(Node &row);
	void initData(const Data &data);
	void updateSlier(std::optional<int64_t> value = {}, SliderQuiet quiet = {});
	void setSliderCallBack(std::function<void(int64_t)> callback) { callback_ = std::move(callback); }
	void setScroll(const Ref<ScrollView> &scroll) { scroll_ = scroll; } // what happens outside of it doesn't count
	int64_t getSliderCurValue() { return getSliderData().curValue; }
	const Data &getSliderData();
	Ref<EditBox> getEditBox() const { return editBox_; }
	void setAllSwallowTouches(bool swallow);
	void setZeroShow() { slider_->setPercent(0); }

private:
	int64_t step() const { return data_.isChristmas ? data_.minValue : 1; }
	int64_t valueAtSlider() const;
	double percent() const;
	int64_t typed() const;
	bool isOutside(Point world) const;
	void dragged();
	void lifted();
	void makeEditBox();

	Data data_;
	Ref<Slider> slider_ = child<Slider>("Slider_slider");
	Ref<TextField> input_;
	Ref<EditBox> editBox_;
	Ref<ScrollView> scroll_;
	std::function<void(int64_t)> callback_;
	std::optional<int64_t> pending_; // typed, and not applied yet
};

// Makes its own row about a plain node's origin, for any numbers.
class commonCustomSlider : public View {
public:
	enum ShowType { noBox = 1, topBoxNoMax, topBoxWithMax, besideBoxNoMax, besideBoxWithMax };
	explicit commonCustomSlider(Node &node);
	void initData(std::optional<double> min = {}, std::optional<double> max = {},
				  std::optional<double> cur = {}); // else as before
	void setShowType(ShowType type);
	void setPerChange(double step) { step_ = step; }
	void setMaxStr(const std::string &text); // until the next initData()
	void setSliderCallBack(std::function<void(double)> callback) { callback_ = std::move(callback); }
	double getValue() const; // as the field shows it

private:
	void drag(const Widget &thumb);
	void showFraction(double fraction);
	void tell();
	void layBox();

	Ref<Node> strip_, box_, thumb_;
	Ref<EditBox> edit_;
	Ref<Label> labelMax_;
	std::function<void(double)> callback_;
	double min_ = 0, max_ = 100, cur_ = 0, step_ = 1;
};

// For developers: a row for each number of something that is being tuned, upwards from the node's origin.
class commonTestSlider : public View {
public:
	using Setters = std::map<std::string, std::function<void(double)>>; // of what is tuned, by their names
	struct Entry {
		std::string name = {}, funcName = {}; // the setter that hears of it
		double minValue = 0, maxValue = 999, curValue = 0, precision = 0.1;
		std::function<void(double)> handle = {};
	};
	using View::View;
	void initData(std::vector<Entry> entries, Setters testNode = {});

private:
	void apply(size_t index, double value);
	std::vector<Entry> entries_;
	Setters testNode_;
	NodeList rows_;
};

} // namespace game
