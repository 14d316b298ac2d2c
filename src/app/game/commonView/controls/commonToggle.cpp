/*
 * Keeps a row of equal buttons in step with the entries and shows one as chosen. initView reuses,
 * adds or removes buttons, gives each its tag, name and place, and may end with a first onTap.
 * onTap asks the entry's handle before changeSelectedBtn swaps the looks. Indices count from 1 and
 * are lowered by one to reach the vectors.
 */
#include "app/game/commonView/controls/commonToggle.h"

#include "app/common/helpers/direction.h"

namespace game {

void commonToggle::initView(const Param &param)
{
	constexpr size_t most = 10;
	entries_ = param.tabsetArray;
	entries_.resize(std::min(entries_.size(), most));
	selected_ = 0;
	// One button stays even without entries, because it is the template that the others are cloned
	// from.
	while (buttons_.size() > std::max<size_t>(entries_.size(), 1)) {
		buttons_.back()->removeFromParent();
		buttons_.pop_back();
	}
	Size size = template_->getContentSize();
	node.setContentSize(size.width * static_cast<double>(entries_.size()), node.getContentSize().height);
	for (size_t i = 0; i < entries_.size(); i++) {
		if (i == buttons_.size())
			buttons_.push_back(i == 0 ? template_ : Ref<Button>(static_cast<Button *>(template_->clone().get())));
		Button &button = *buttons_[i];
		if (!button.getParent())
			node.addChild(buttons_[i]);
		int index = static_cast<int>(i) + 1;
		Entry &entry = entries_[i];
		entry.tag = entry.tag.value_or(index);
		if (entry.name.empty())
			entry.name = "tab" + std::to_string(index);
		button.setAnchorPoint({0, 0});
		// Mirrored, three buttons 100 wide stand at 200, 100 and 0.
		button.setPosition(static_cast<double>(VellDFIsRA() ? entries_.size() - 1 - i : i) * size.width, 0);
		button.setTag(*entry.tag);
		button.setName(entry.name);
		button.setClickCallback([this, index] { onTap(index); });
		draw(index, false);
		if (param.itemHandle)
			param.itemHandle(*entry.tag, entry.name, button);
	}
	// The first choice runs like a tap: the entry's handle is called and can refuse by returning
	// true.
	if (param.selectedIndex > 0)
		onTap(param.selectedIndex);
}

void commonToggle::onTap(int index)
{
	if (index < 1 || static_cast<size_t>(index) > entries_.size())
		return;
	// A copy, so that it outlasts a handle which calls initView and replaces entries_.
	Entry entry = entries_[static_cast<size_t>(index) - 1];
	if (entry.handle && !entry.handle(*entry.tag, entry.name))
		changeSelectedBtn(index);
}

void commonToggle::changeSelectedBtn(int index)
{
	if (index < 1 || static_cast<size_t>(index) > buttons_.size())
		return;
	if (selected_)
		draw(selected_, false);
	selected_ = index;
	draw(index, true);
}

void commonToggle::draw(int index, bool isSelected)
{
	Node &button = *buttons_[static_cast<size_t>(index) - 1];
	childOf<Node>(button, "node_select")->setVisible(isSelected);
	childOf<Node>(button, "node_Defeat")->setVisible(!isSelected);
}

} // namespace game
