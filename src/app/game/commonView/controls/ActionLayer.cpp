/*
 * Moves a ring of cells through slots that give place, scale, opacity, depth, turn and colour. One
 * number, offset_, rules it: its whole part decides which cell stands in which slot and which
 * record it shows, its fraction how far the cells have gone towards the slot before their own.
 * Drags, scrolls and jumps reckon a new offset for updateNode, which places the cells and refills
 * those whose record has changed. init has to succeed first, as it builds slots and cells.
 */
#include "app/game/commonView/controls/ActionLayer.h"

#include "engine/base/Log.h"
#include "engine/node/Easing.h"

namespace game {

namespace {

int wrapped(int number, int count) // into 1 to count
{
	// The count is added because % keeps the sign: with 5, 0 becomes 5, 6 becomes 1 and -1 becomes
	// 4.
	return ((number - 1) % count + count) % count + 1;
}

} // namespace

ActionLayer::ActionLayer(Node &widget) : View(widget) {}

// An unknown name gives no slots, and init refuses. createRotate3DMove has five slots and the card
// styles seven, whatever count says.
std::vector<ActionLayer::Slot> ActionLayer::style(const std::string &name, int count, Point c)
{
	std::vector<Slot> slots;
	if (name == "createMoveScale") {
		constexpr double gap = 150, nearer = 0.9, smaller = 0.8;
		int middle = (count + 1) / 2;
		for (int i = 1; i <= count; i++) {
			int away = std::abs(i - middle);
			// Steps shrink by a tenth each: the first three cells beside the middle lie 150, 285
			// and 406.5 away, at scales 0.8, 0.64 and 0.512.
			double way = gap * (1 - std::pow(nearer, away)) / (1 - nearer), share = std::pow(smaller, away);
			slots.push_back({.at = {c.x + (i < middle ? -way : way), c.y},
							 .scale = share,
							 .opacity = i == 1 || i == count ? 0 : 255 * share,
							 .depth = i <= middle ? i : i - middle});
		}
	} else if (name == "createEllipseMove") {
		for (int i = 0; i < count; i++) {
			double angle = 2 * M_PI * i / count;
			slots.push_back({.at = {c.x + 300 * std::cos(angle), c.y + 100 * std::sin(angle)}, .isPlaceOnly = true});
		}
	} else if (name == "createRotate3DMove") {
		slots = {{{-400, 0}, 0.5, 0, 1, {0, 60, 0}},
				 {{-200, 0}, 0.8, 255, 2, {0, 45, 0}},
				 {{0, 0}, 1, 255, 3},
				 {{200, 0}, 0.8, 255, 2, {0, -45, 0}},
				 {{400, 0}, 0.5, 0, 1, {0, 60, 0}}};
		for (Slot &slot : slots)
			slot.at = slot.at + c;
	} else if (name == "createCardMove" || name == "createPetCardMove") {
		bool isPet = name == "createPetCardMove";
		constexpr double low[] = {-150, -100, -40, 0, -40, -100, -150};
		for (int i = 0; i < 7; i++) {
			int side = i - 3;
			Slot slot{.at = c + Point{120.0 * side, low[i] - (isPet ? 10 : 0)},
					  .depth = 50 - 10 * std::abs(side),
					  .turn = {0, 0, 10.0 * side}};
			if (std::abs(side) == 3)
				slot.opacity = 0;
			slot.color = !isPet && side != 0 ? Color{77, 77, 77, 255} : Color{};
			if (side == 0 || side == 1)
				slot.dip = isPet ? 0.1 : 0.5;
			slots.push_back(slot);
		}
	} else if (name == "createCardMove1") {
		constexpr double low[] = {-60, -40, -20, 0, -20, -40, -60};
		for (int i = 0; i < 7; i++)
			slots.push_back({.at = {c.x, low[i]},
							 .opacity = i == 0 || i == 6 ? 0.0 : 255.0,
							 .depth = 5 - std::abs(i - 3),
							 .turn = {0, 0, 30.0 * (i - 3)}});
	}
	return slots;
}

bool ActionLayer::init(const std::string &styleType, int showNum, int dataNum, std::function<Ref<Node>()> createCell,
					   std::function<void(Node &, int)> updateCell)
{
	auto *widget = dynamic_cast<Widget *>(&node);
	Size size = node.getContentSize();
	auto slots = showNum > 0 ? style(styleType, showNum, {size.width / 2, size.height / 2}) : std::vector<Slot>();
	if (!createCell || !updateCell || dataNum <= 0 || slots.empty() || !widget) {
		log("ActionLayer:init param error!");
		return false;
	}
	for (auto &cell : cellList_)
		cell->removeFromParent();
	// The listener and the timer stay on the node, and a second init must not add them again.
	bool isFirst = cellList_.empty();
	cellList_.clear();
	scales_.clear();
	scroll_.reset();
	slots_ = std::move(slots);
	dataNum_ = dataNum;
	updateCell_ = std::move(updateCell);
	for (size_t i = 0; i < slots_.size(); i++) {
		cellList_.push_back(createCell());
		scales_.push_back(cellList_.back()->getScale());
		node.addChild(cellList_.back());
	}
	// No record has number 0, so updateNode fills each cell that shows one.
	idx_.assign(slots_.size(), 0);
	updateNode(0);
	if (isFirst) {
		widget->setTouchEnabled(true);
		widget->addTouchEventListener([this](Widget &touchedWidget, TouchPhase phase) { touched(touchedWidget, phase); });
		node.schedule([this](double seconds) { tick(seconds); });
	}
	return true;
}

// The slot where record 1 stands at offset 0. With 3, and records that form no ring, slots 1 and 2
// start out empty, as theirs would be -1 and 0.
void ActionLayer::bindDataToShow(int showStart)
{
	if (showStart >= 1 && showStart <= getShowNum())
		showStart_ = showStart;
}

void ActionLayer::place(size_t cell, size_t slot, double gone)
{
	// From the first slot the way leads to the last; opacity 0 at both ends, in the styles that
	// have it, hides the jump.
	const Slot &from = slots_[slot], &to = slots_[(slot + slots_.size() - 1) % slots_.size()];
	Node &shown = *cellList_[cell];
	auto between = [gone](double a, double b) { return a + (b - a) * gone; };
	constexpr double palest = 170;
	double opacity = between(from.opacity, to.opacity);
	// Goes to 170 at gone = dip and then on to the next slot's value: from 255 with a dip of 0.5,
	// it is 212.5 at 0.25.
	if (from.dip > 0)
		opacity = gone < from.dip ? from.opacity + (palest - from.opacity) * gone / from.dip
								  : palest + (to.opacity - palest) * (gone - from.dip) / (1 - from.dip);
	shown.setPosition(between(from.at.x, to.at.x), between(from.at.y, to.at.y));
	if (from.isPlaceOnly)
		return;
	shown.setScale(scales_[cell] * between(from.scale, to.scale));
	shown.setOpacity(opacity);
	if (int depth = int(std::lround(between(from.depth, to.depth))); depth != shown.getLocalZOrder())
		shown.setLocalZOrder(depth);
	shown.setRotation3D({between(from.turn.x, to.turn.x), between(from.turn.y, to.turn.y), between(from.turn.z, to.turn.z)});
	if (!from.color || !to.color)
		return;
	auto mixed = [&](uint8_t a, uint8_t b) { return uint8_t(std::lround(between(a, b))); };
	shown.setColor(
		{mixed(from.color->r, to.color->r), mixed(from.color->g, to.color->g), mixed(from.color->b, to.color->b), 255});
}

void ActionLayer::updateNode(double offset)
{
	int count = getShowNum();
	if (count == 0)
		return;
	// A ring's offset goes on beyond its ends while a finger or a scroll moves it, so that the way stays known.
	offset_ = isDataRound_ ? offset : std::clamp(offset, 0.0, std::max(0.0, double(dataNum_ - count + 2 * (showStart_ - 1))));
	// floor, not a cast, keeps the fraction from 0 to 1 below zero too: -0.25 is -1 and 0.75.
	int whole = int(std::floor(offset_));
	double gone = offset_ - whole;
	for (int slot = 1; slot <= count; slot++) {
		// With five slots, showStart_ 1 and offset 1.25, slot 2 has cell 3 and record 3, a quarter
		// of the way to slot 1; cell 1, which showed record 1, serves record 6 in slot 5.
		size_t cell = size_t(wrapped(slot + whole, count) - 1);
		place(cell, size_t(slot - 1), gone);
		int item = slot + whole - (showStart_ - 1);
		if (isDataRound_)
			item = wrapped(item, dataNum_);
		bool isThere = item >= 1 && item <= dataNum_;
		cellList_[cell]->setVisible(isThere);
		if (isThere && std::exchange(idx_[cell], item) != item)
			updateCell_(*cellList_[cell], item);
	}
}

void ActionLayer::updateNum(int num)
{
	dataNum_ = std::max(1, num);
	updateNode(offset_);
}

void ActionLayer::refreshData()
{
	for (size_t i = 0; i < cellList_.size(); i++)
		if (idx_[i] >= 1 && idx_[i] <= dataNum_)
			updateCell_(*cellList_[i], idx_[i]);
}

// --- scrolling

void ActionLayer::scrollToNode(double offset, Callback callback, bool fast)
{
	// A scroll under way isn't replaced: the new target and its callback are dropped.
	if (!scroll_)
		scroll_ = Scroll{offset_, offset, fast ? 0.1 : 0.3, 0, std::move(callback)};
}

double ActionLayer::indexOffset(int dataIndex, int showIndex) const
{
	dataIndex = std::clamp(dataIndex, 1, dataNum_);
	showIndex = std::clamp(showIndex, 1, getShowNum());
	if (!isDataRound_)
		return dataIndex - showIndex + showStart_ - 1;
	int whole = int(std::floor(offset_)), step = dataIndex - wrapped(showIndex + whole - (showStart_ - 1), dataNum_);
	// Of 10 records, from 9 to 2 is -7, and 7 is more than 3, so it becomes 3 forwards.
	if (std::abs(step) > dataNum_ - std::abs(step)) // the other way round is shorter
		step += step > 0 ? -dataNum_ : dataNum_;
	return whole + step;
}

void ActionLayer::scrollToIndex(int dataIndex, int showIndex, Callback callback, bool fast)
{
	if (!slots_.empty())
		scrollToNode(indexOffset(dataIndex, showIndex), std::move(callback), fast);
}

void ActionLayer::jumpToIndex(int dataIndex, int showIndex)
{
	if (!slots_.empty())
		updateNode(indexOffset(dataIndex, showIndex));
}

void ActionLayer::tick(double seconds)
{
	if (!scroll_)
		return;
	scroll_->gone += seconds;
	double share = std::min(1.0, scroll_->gone / scroll_->seconds);
	updateNode(lerp(scroll_->from, scroll_->to, share));
	if (share < 1)
		return;
	// Cleared before the call, so that the callback can start the next scroll.
	Callback arrived = std::move(scroll_->callback);
	scroll_.reset();
	if (arrived)
		arrived();
}

void ActionLayer::touched(Widget &widget, TouchPhase phase)
{
	if (phase == TouchPhase::began) {
		last_ = widget.getTouchBeganPosition().x;
		bounceBegin_ = std::ceil(offset_);
	} else if (phase == TouchPhase::moved) {
		double x = widget.getTouchMovePosition().x;
		// Apart from moveDirection_, a drag over the full width passes half the records: 60 of 600
		// with 10 records is 0.5.
		if (x != last_)
			updateNode(offset_ + (x - last_) / (2 * node.getContentSize().width) * dataNum_ * moveDirection_);
		last_ = x;
	} else {
		snap();
	}
	if (auto told = listener_)
		told(widget, phase);
}

void ActionLayer::snap()
{
	double gone = std::abs(offset_ - bounceBegin_);
	if (!isSnapping_)
		return;
	// If the threshold were 0.3, a drag from 2 to 2.4 would go on to 3 and report to snapped_, one
	// to 2.2 back to 2 without it.
	if (gone >= cellThrehold_)
		scrollToNode(offset_ > bounceBegin_ ? std::ceil(offset_) : std::floor(offset_), snapped_);
	else if (gone > 0)
		scrollToNode(bounceBegin_);
}

} // namespace game
