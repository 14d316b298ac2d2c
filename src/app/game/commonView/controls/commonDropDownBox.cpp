/*
 * Runs a field whose list of choices unfolds on demand. initData() stores the entries, settles on
 * a tag and writes its title; openBox() then measures the list, fills it with rows and lays a wide
 * touch-catching widget behind them. A tap on a row goes through choose(), a tap beside it
 * straight to closeBox(). isOpen_ lets each opening be matched by one closing, which undoes the
 * changes to order, arrow and visibility. The setters for other looks share put(), which falls
 * back to a usual place.
 */
#include "app/game/commonView/controls/commonDropDownBox.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/ui/TapGuard.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

namespace game {

namespace {

class DropDownRow : public View {
public:
	using Record = std::pair<commonDropDownBox::Entry, bool>; // and whether it is the chosen one
	using View::View;
	void init(const Record &record, int)
	{
		child<Button>("btnSelect")->setLocalTitleText(record.first.title);
		child("checkMark")->setVisible(record.second);
	}
};

} // namespace

commonDropDownBox::commonDropDownBox(Node &layout) : View(layout)
{
	btnChoose_->setClickCallback([this] { isOpen_ ? closeBox() : openBox(); });
	nodeList_->setVisible(false);
}

void commonDropDownBox::initData(std::vector<Entry> entries, std::function<void(const Value &tag)> chosen)
{
	entries_ = std::move(entries);
	// Entries without a tag get their place: the third of three becomes 3. Later lookups compare
	// tags only.
	for (size_t i = 0; i < entries_.size(); i++)
		if (entries_[i].tag.isNothing())
			entries_[i].tag = int64_t(i) + 1;
	chosen_ = std::move(chosen);
	closeBox();
	// A tag chosen before outlives new entries; only without one does the first entry become the
	// choice.
	setChooseTag(tag_ || entries_.empty() ? tag_ : entries_.front().tag);
}

// The title is written only where an entry has the tag; otherwise tag_ changes and the text stays
// as it was.
void commonDropDownBox::setChooseTag(const Value &tag)
{
	tag_ = tag;
	for (const Entry &entry : entries_)
		if (entry.tag == tag)
			setLocalString(child<Label>("Text_choose"), entry.title, isUpper_);
}

// --- other looks

void commonDropDownBox::setOffset(Point larger)
{
	auto scroll = child("scrollList");
	// Only the difference to the former offset is added, so repeated calls don't pile up: 10 and
	// then 30 widen the list by 10 and by 20. The offset's height is left to openBox(), which
	// works out the height anew.
	scroll->setContentSize(scroll->getContentSize().width + larger.x - offset_.x, scroll->getContentSize().height);
	offset_ = larger;
}

// The usual place must have an anchor and a point, since both are read without a check; a size may
// be missing from both, and the part then keeps its own. In a field of 250 by 60 the point {0, 0}
// becomes (125, 60), which goes through world coordinates because the part may hang under another
// parent.
void commonDropDownBox::put(Node &part, const Place &place, const Place &usual) const
{
	Size field = node.getContentSize();
	part.setAnchorPoint(place.anchorPoint.value_or(*usual.anchorPoint));
	if (auto size = place.size ? place.size : usual.size)
		part.setContentSize(*size);
	Point at = place.point.value_or(*usual.point) + Point{field.width / 2, field.height};
	part.setPosition(part.getParent()->toNode(node.toWorld(at)));
}

void commonDropDownBox::setBaseBorderInfo(const Place &place)
{
	put(*child("ground"), place, {{{0.5, 1}}, {{0, 0}}, {{250, 60}}});
}

void commonDropDownBox::setBtnChooseInfo(const Place &place)
{
	Size field = node.getContentSize();
	put(*btnChoose_, place, {{{0.5, 0.5}}, {{0, -field.height / 2}}, field});
}

void commonDropDownBox::setArrowInfo(const Place &place, bool isfy)
{
	Size field = node.getContentSize();
	put(*arrow_, place, {{{0.5, 0.5}}, {{field.width / 2 - 45, -field.height / 2}}});
	arrow_->setScaleX(isfy ? -1 : 1); // it lies on its side
}

void commonDropDownBox::setTextChooseInfo(const Place &place, Color color)
{
	Size field = node.getContentSize();
	auto text = child<Label>("Text_choose");
	// In a field 250 wide the text is 170 wide around 105, so it spans 20 to 190 and ends before
	// the arrow's usual middle at 205.
	put(*text, place, {{{0.5, 0.5}}, {{-20, -field.height / 2}}, {{field.width - 80, field.height - 20}}});
	text->setTextColor(color);
}

void commonDropDownBox::setBorderInfo(const Place &place)
{
	put(*nodeList_, place, {{{0.5, 1}}, {{0, 0}}, {{250, 200}}});
}

void commonDropDownBox::setScrollInfo(const Place &place)
{
	put(*child("scrollList"), place, {{{0.5, 1}}, {{0, -node.getContentSize().height}}, {{212, 120}}});
}

// The callback comes last, so it finds the new tag set and the list closed; closed_ has been
// called before it.
void commonDropDownBox::choose(const Value &tag)
{
	setChooseTag(tag);
	closeBox();
	// Copied first, because the callback may call initData() and so replace chosen_ while it runs.
	if (auto told = chosen_)
		told(tag);
}

Ref<Node> commonDropDownBox::getSelectSingle() const
{
	for (size_t i = 0; isOpen_ && i < entries_.size(); i++)
		if (entries_[i].tag == tag_)
			return child("scrollList")->as<commonAutoScrollList>()->getChildByIndex(int(i) + 1);
	return {};
}

void commonDropDownBox::openBox()
{
	constexpr int aboveOthers = 1000;
	constexpr double most = 5.5, edges = 16, gap = 4;
	if (std::exchange(isOpen_, true))
		return;
	TapGuard::screenHasChanged();
	// Kept for closeBox(). The check above matters here too: a second opening would store the
	// raised order as the usual one.
	z_ = node.getLocalZOrder();
	node.setLocalZOrder(aboveOthers);
	arrow_->setRotation(-90);

	Ref<Node> row = child("dropDownRow");
	auto scroll = child<ScrollView>("scrollList");
	// At most five and a half rows are seen at once: with rows 40 high, 3 entries give 120 and 10
	// entries give 220.
	double high = row->getContentSize().height, height = high * std::min(most, double(entries_.size())),
		   field = node.getContentSize().height;
	// A custom list without parameters skips both blocks and stays where the setters have put it.
	if (!isCustom_ || customParam_) {
		height += offset_.y;
		nodeList_->setAnchorPoint({nodeList_->getAnchorPoint().x, 0}); // another look may have hung both by their upper edges
		scroll->setAnchorPoint({scroll->getAnchorPoint().x, 0});
		nodeList_->setContentSize(nodeList_->getContentSize().width, height + edges);
		// With a height of 120 the frame is 136 high. Downwards it stands at -140, so its upper
		// edge is at -4, just under the field; upwards it starts 4 above the field.
		nodeList_->setPositionY(isUp_ ? field + gap : -height - edges - gap);
		scroll->setContentSize(scroll->getContentSize().width, height);
		scroll->setPositionY(edges / 2);
	}
	// Has to follow the sizing above, since frameList() builds the frame around the list's present
	// height.
	if (isCustom_ && customParam_)
		frameList(*customParam_);
	nodeList_->setVisible(true);
	scroll->jumpToTop();
	std::vector<DropDownRow::Record> rows;
	for (const Entry &entry : entries_)
		rows.emplace_back(entry, entry.tag == tag_);
	scroll->as<commonAutoScrollList>()->updateScrollView(
		cellsOf<DropDownRow>(row, std::move(rows), [this, scroll](DropDownRow &cell, auto &record, int) {
			auto button = cell.child<Button>("btnSelect");
			button->setCheckScroll(scroll);
			button->setSwallowTouches(false);
			button->setClickCallback([this, tag = record.first.tag] { choose(tag); });
			if (auto update = update_)
				update(cell.node, record.second);
		}));

	constexpr double wide = 4000;
	beside_ = make<Widget>();
	// Centred by its anchor, it reaches 2000 to each side of its position. The order of -1 puts it
	// behind the field's own parts.
	beside_->setContentSize(wide, wide);
	beside_->setAnchorPoint({0.5, 0.5});
	beside_->setTouchEnabled(true);
	beside_->setSwallowTouches(!isTouchPassed_);
	beside_->addTouchEventListener([this](Widget &, TouchPhase phase) {
		if (phase != TouchPhase::ended)
			return;
		soundAux->playClick();
		closeBox();
	});
	node.addChild(beside_, -1);
	if (auto told = opened_)
		told();
}

// The frame starts level with the field's far edge and takes the field in. Take a field 60 high, a
// list 120 high, paddings of 40 above and below and no offsets: downwards the frame is 200 high
// and stands at -140. The list's place is -120 less -140, so 20 within the frame, and its upper
// edge meets the field's lower one.
void commonDropDownBox::frameList(const CustomParam &custom)
{
	auto scroll = child("scrollList");
	auto &more = custom.borderPadding;
	Size field = node.getContentSize(), list = scroll->getContentSize(),
		 frame{list.width + more[0] + more[2], list.height + more[1] + more[3]};
	Point at{(field.width - frame.width) / 2, custom.borderOffsetY + (isUp_ ? 0 : field.height - frame.height)};
	nodeList_->setContentSize(frame);
	nodeList_->setAnchorPoint({0, 0});
	nodeList_->setPosition(at);
	scroll->setAnchorPoint({0.5, 0});
	scroll->setPosition(frame.width / 2, custom.scrollOffsetY + (isUp_ ? field.height : -list.height) - at.y);
}

void commonDropDownBox::closeBox()
{
	// Closing a closed box does nothing: initData() may call this before beside_ was ever made,
	// and closed_ is not told twice.
	if (!std::exchange(isOpen_, false))
		return;
	TapGuard::screenHasChanged();
	node.setLocalZOrder(z_);
	arrow_->setRotation(90);
	nodeList_->setVisible(false);
	beside_->removeFromParent();
	if (auto told = closed_)
		told();
}

} // namespace game
