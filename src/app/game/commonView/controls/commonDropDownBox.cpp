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
	for (size_t i = 0; i < entries_.size(); i++)
		if (entries_[i].tag.isNothing())
			entries_[i].tag = int64_t(i) + 1;
	chosen_ = std::move(chosen);
	closeBox();
	setChooseTag(tag_ || entries_.empty() ? tag_ : entries_.front().tag);
}

void commonDropDownBox::setChooseTag(const Value &tag)
{
	tag_ = tag;
	for (const Entry &entry : entries_)
		if (entry.tag == tag)
			setLocalString(child<Label>("Text_choose"), entry.title, isUpper_);
}

void commonDropDownBox::choose(const Value &tag)
{
	setChooseTag(tag);
	closeBox();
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
	z_ = node.getLocalZOrder();
	node.setLocalZOrder(aboveOthers);
	arrow_->setRotation(-90);

	Ref<Node> row = child("dropDownRow");
	auto scroll = child<ScrollView>("scrollList");
	double high = row->getContentSize().height, height = high * std::min(most, double(entries_.size())),
		   field = node.getContentSize().height;
	nodeList_->setContentSize(nodeList_->getContentSize().width, height + edges);
	nodeList_->setPositionY(isUp_ ? field + gap : -height - edges - gap);
	nodeList_->setVisible(true);
	scroll->setContentSize(scroll->getContentSize().width, height);
	scroll->setPositionY(edges / 2);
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

void commonDropDownBox::closeBox()
{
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
