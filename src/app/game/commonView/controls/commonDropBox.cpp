/*
 * Runs a drop-down list whose panel unfolds by scaling, with a slider beside it. share_, from 0 at
 * the top to 100 at the bottom, ties list and slider together: step() and drag() set it and move
 * the list through updateSlider(), while scrolled() reads it back when the list moves by itself.
 * initConfig() sets the sizes, hideSlider() may then widen the list, and initView() builds rows
 * from what both have left, so they go in that order.
 */
#include "app/game/commonView/controls/commonDropBox.h"

#include "engine/node/Actions.h"
#include "engine/node/Easing.h"

namespace game {

namespace {

constexpr Color drawn{255, 255, 0, 255};
constexpr int aboveAll = 2;
const char *const triangleName = "triangle";

} // namespace

commonDropBox::commonDropBox(Node &layout) : View(layout), row_(btnChoose_->getContentSize())
{
	panel_->setScaleY(0);
	panel_->setVisible(false); // nothing of a flat list takes touches
	btnChoose_->setClickCallback([this] { fold(false); });
	btnDir_->setClickCallback([this] { fold(!isUnfolded_); });
	child<Button>("Button_up")->setClickCallback([this] { step(1); });
	child<Button>("Button_down")->setClickCallback([this] { step(-1); });
	thumb_->setTouchEnabled(true);
	thumb_->addTouchEventListener([this](Widget &, TouchPhase phase) { drag(phase); });
	list_->addScrollEventListener([this](ScrollView &, ScrollEvent event) { scrolled(event); });
}

void commonDropBox::triangle(Node &button, double side)
{
	// Replacing the old shape lets initConfig() run again with other sizes.
	if (auto old = button.childByName(triangleName))
		old->removeFromParent();
	auto shape = make<DrawNode>();
	shape->polygon({{0, 0}, {side, 0}, {side / 2, side}}, drawn);
	button.addChild(shape, aboveAll, triangleName);
}

void commonDropBox::initConfig(const Config &config)
{
	config_ = config;
	// Bound by position, so the order of the fields in Config matters here.
	const auto &[wide, single, high, bar, track, panel] = config_;
	auto place = [](Node &part, Size size, Point at) {
		part.setContentSize(size);
		part.setPosition(at);
	};
	child("Panel_bg")->setContentSize(wide, high);
	place(*panel_, {wide, panel}, {wide / 2, -high});
	place(*btnChoose_, {single, high}, {single / 2, high / 2});
	row_ = {single, high};
	place(*btnDir_, {high, high}, {wide - high / 2, high / 2});
	triangle(*btnDir_, high);
	for (const char *name : {"Button_up", "Button_down"}) {
		double side = name == std::string_view("Button_up") ? 1 : -1;
		auto button = child(name);
		// With a track of 400 and buttons of 40 the centres lie at 220 and -220, so that the
		// buttons touch the track's ends.
		place(*button, {bar, bar}, {0, side * (track / 2 + bar / 2)});
		triangle(*button, bar);
	}
	if (edge_)
		edge_->removeFromParent();
	edge_ = make<DrawNode>();
	edge_->segment({0, 0}, {wide, 0}, 0.5, drawn);
	edge_->setPosition(0, panel);
	panel_->addChild(edge_, aboveAll);
	place(*list_, {single, panel}, {0, panel});
	child("Node_slider")->setPosition(wide - high / 2, panel / 2);
	child("Panel_sliderBg")->setContentSize(bar, track);
	// From a track of 300 on, this leaves the thumb exactly 200 to travel, which is the way from
	// -reach to reach in drag().
	thumb_->setContentSize(bar, std::max(100.0, track - 200));
	setPercent(share_);
}

void commonDropBox::hideSlider()
{
	child("Node_slider")->setVisible(false);
	list_->setContentSize(config_.width, list_->getContentSize().height);
	row_ = {config_.width, config_.singleHeight};
}

void commonDropBox::initView()
{
	list_->removeAllChildren();
	Size view = list_->getContentSize();
	// At least as high as the view, so that a few rows still begin at the top. Three rows of 50 in
	// a view of 200 have their middles at 175, 125 and 75.
	double high = config_.singleHeight, inner = std::max(view.height, high * double(entries_.size()));
	list_->setInnerContainerSize({view.width, inner});
	for (size_t i = 0; i < entries_.size(); i++) {
		Ref<Button> row(static_cast<Button *>(btnChoose_->clone().get()));
		int index = int(i) + 1;
		row->setName("row" + std::to_string(index));
		row->setContentSize(row_);
		row->setTitleText(entries_[i]["name"].toText());
		row->setTag(index);
		row->setPosition(view.width / 2, inner - index * high + high / 2);
		row->setCheckScroll(list_);
		row->setClickCallback([this, index] {
			selected_ = index;
			showSelected();
			fold(false);
		});
		list_->addChild(row);
	}
	showSelected();
	list_->jumpToTop();
	share_ = 0;
	setPercent(share_);
}

void commonDropBox::initDefaultIndex(int index)
{
	// May come before the entries are there: the index is kept, and initView() shows it later.
	selected_ = index;
	showSelected();
}

Value commonDropBox::getSelectedItem() const
{
	// Indices count from 1; one out of range gives an empty value, on which showSelected() leaves
	// the button as it is.
	return selected_ >= 1 && selected_ <= int(entries_.size()) ? entries_[size_t(selected_ - 1)] : Value();
}

void commonDropBox::showSelected()
{
	Value entry = getSelectedItem();
	if (!entry)
		return;
	btnChoose_->setTitleText(entry["name"].toText());
	btnChoose_->setTag(selected_);
}

void commonDropBox::fold(bool isUnfolded)
{
	constexpr double seconds = 0.2;
	isUnfolded_ = isUnfolded;
	btnDir_->setScaleY(isUnfolded ? -1 : 1);
	// Else the end of an earlier folding could still come in the middle of this one.
	panel_->stopAllActions();
	// Shown in both directions, so that folding up can be seen; the last step hides the panel if
	// it ended up folded.
	panel_->setVisible(true);
	panel_->run(sequence({eased(scaleTo(seconds, 1, isUnfolded ? 1 : 0), Easing::exponentialOut()),
						  call([this] { panel_->setVisible(isUnfolded_); })}));
}

// --- the bar

void commonDropBox::setPercent(double share)
{
	double track = config_.sliderHeight, thumb = thumb_->getContentSize().height;
	// With a track of 400 and a thumb of 200, shares of 0, 50 and 100 give 100, 0 and -100.
	thumb_->setPositionY(track / 2 - thumb / 2 + share * (thumb - track) / 100);
}

void commonDropBox::updateSlider()
{
	// Moving the list can raise scroll events; the flag keeps scrolled() from writing share_ while
	// it is being applied.
	isPlacing_ = true;
	// With a range of 300, a share of 0 puts the container at -300, its top, 25 at -225 and 100 at
	// 0, its bottom.
	list_->setInnerContainerPosition({list_->getInnerContainerPosition().x, -range() * (1 - share_ / 100)});
	isPlacing_ = false;
}

void commonDropBox::step(int rows)
{
	// With rows of 50 and a range of 200 one step is 25.
	double more = range() > 0 ? config_.singleHeight * 100 / range() : 100; // a list that fits has two ends all the same
	share_ = std::clamp(share_ + rows * more, 0.0, 100.0);
	setPercent(share_);
	updateSlider();
}

void commonDropBox::drag(TouchPhase phase)
{
	constexpr double middle = -280, reach = 100; // of the finger's way, whatever the sizes are
	if (phase != TouchPhase::moved) {
		isDragged_ = false;
		return;
	}
	Point finger = thumb_->getTouchMovePosition();
	// Stays set once the finger has left its starting height, so passing that height again doesn't
	// interrupt the drag.
	isDragged_ = isDragged_ || finger.y != thumb_->getTouchBeganPosition().y;
	if (!isDragged_)
		return;
	double y = std::clamp(node.toNode(finger).y - middle, -reach, reach);
	thumb_->setPositionY(y);
	// The top of the way, 100, gives 0 and the bottom, -100, gives 100; a finger at -230 is 50
	// above the middle and gives 25.
	share_ = (1 - (reach + y) / (2 * reach)) * 100;
	updateSlider();
}

void commonDropBox::scrolled(ScrollEvent event)
{
	if (isPlacing_ || (event != ScrollEvent::containerMoved && event != ScrollEvent::reachedTop))
		return;
	// Turns updateSlider() round: -225 in a range of 300 gives 25 again. A list without range
	// stays at 0, which also avoids dividing by zero.
	share_ = event == ScrollEvent::reachedTop || range() <= 0
				 ? 0
				 : std::clamp((1 - std::abs(list_->getInnerContainerPosition().y / range())) * 100, 0.0, 100.0);
	setPercent(share_);
}

} // namespace game
