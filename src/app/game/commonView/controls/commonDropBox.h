#pragma once

#include "engine/base/Value.h"
#include "engine/draw/DrawNode.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A list that unfolds below a field, with a bar of its own beside it: two buttons and a thumb. It tells nobody of a choice; who
// wants it asks for getSelectedItem(). For a field that tells, see commonDropDownBox.
//
//	auto box = child("box")->as<commonDropBox>(); // box : commonDropBox 40,600
//	box->initConfig({.width = 300, .singleWidth = 250});
//	box->initData({Value::table({{"name", "First"}}), ...});
//	box->initView();
class commonDropBox : public View {
public:
	struct Config {
		double width = 400;       // of all, and of the list's ground
		double singleWidth = 350; // of the field and the rows
		double singleHeight = 50;
		double sliderWidth = 50;
		double sliderHeight = 300;
		double showPanelHeight = 400;
	};
	explicit commonDropBox(Node &layout);
	void initConfig(const Config &config);
	void initData(std::vector<Value> entries) { entries_ = std::move(entries); } // each with a name
	void initDefaultIndex(int index);                                            // from 1
	void initView();
	void hideSlider();             // before initView()
	Value getSelectedItem() const; // nothing where there is none

	void setPercent(double share); // the thumb's place: 0 at the list's top, 100 at its end
	void updateSlider();           // brings the list to where the bar stands
	double getPercent() const { return share_; }
	bool isUnfolded() const { return isUnfolded_; }

private:
	double range() const { return list_->getInnerContainerSize().height - config_.showPanelHeight; }
	void showSelected();
	void fold(bool isUnfolded);
	void step(int rows);
	void drag(TouchPhase phase);
	void scrolled(ScrollEvent event);
	void triangle(Node &button, double side);

	Config config_;
	std::vector<Value> entries_;
	Ref<Button> btnChoose_ = child<Button>("Button_choose"), btnDir_ = child<Button>("Button_dir");
	Ref<Node> panel_ = child("Panel_list");
	Ref<Widget> thumb_ = child<Widget>("Panel_slider");
	Ref<ScrollView> list_ = child<ScrollView>("ScrollView_item");
	Ref<DrawNode> edge_;
	Size row_;
	int selected_ = 1;
	double share_ = 0;
	bool isUnfolded_ = false, isDragged_ = false, isPlacing_ = false;
};

} // namespace game
