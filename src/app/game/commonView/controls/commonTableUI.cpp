/*
 * Gathers buttons of a layout into a list and keeps at most one of them chosen. init takes the
 * options, collects the buttons through findButtons and makes each tap run setSelectedIndex, which
 * a screen can call as well. That method checks the index, swaps the two looks and tells the
 * screen. Looks go through draw and the frame through moveFrame; both read options_ and buttons_
 * and leave selected_ alone.
 */
#include "app/game/commonView/controls/commonTableUI.h"

#include "app/common/localized/i18n.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"

namespace game {

void commonTableUI::init(Options options)
{
	options_ = std::move(options);
	buttons_.clear();
	selected_ = {};
	findButtons();
	for (size_t i = 0; i < buttons_.size(); i++) {
		Button &button = *buttons_[i];
		button.setCheckReconnect(!options_.buttonEventIgnoreDisconnect);
		// The callback sits in the button, which can outlive this object, so life is checked
		// before this is used.
		button.setClickCallback([this, life = life(), index = static_cast<int>(i) + 1] {
			if (!life.expired())
				setSelectedIndex(index);
		});
		if (options_.enableClickAction)
			button.enableClickAction(true, *options_.enableClickAction);
		if (options_.i18nKeyStart)
			button.setLocalTitleText(i18nt(*options_.i18nKeyStart + static_cast<int64_t>(i)), true);
		else if (i < options_.i18nKeys.size())
			button.setLocalTitleText(i18nt(options_.i18nKeys[i]), true);
		// With fewer icons than buttons, the remaining buttons keep the picture they have.
		if (i >= options_.icons.size())
			continue;
		if (options_.iconTarget.empty())
			button.loadTextures(options_.icons[i], options_.icons[i], options_.icons[i]);
		else
			View::childOf<Sprite>(button, options_.iconTarget)->setSpriteFrame(options_.icons[i], false);
	}
	if (options_.selectedIndex)
		setSelectedIndex(*options_.selectedIndex);
}

void commonTableUI::findButtons()
{
	auto add = [&](ButtonRef button) {
		if (options_.decorate)
			button = options_.decorate(button);
		// An empty result of decorate drops the button, and the ones after it move up by one
		// index.
		if (button)
			buttons_.push_back(button);
	};
	if (!options_.tableNames.empty()) {
		for (auto &name : options_.tableNames)
			add(View::childOf<Button>(*options_.parent, name));
		return;
	}
	// Loops over a copy of the children, so that decorate can change the parent's own list
	// meanwhile.
	for (auto &child : NodeList(options_.parent->getChildren())) {
		ButtonRef button(dynamic_cast<Button *>(child.get()));
		for (auto &inner : child->getChildren())
			if (!button)
				button = dynamic_cast<Button *>(inner.get());
		if (!button)
			continue;
		if (options_.stateIcons)
			button->setAdapted(true);
		button->enableClickAction(false);
		add(button);
	}
}

void commonTableUI::setSelectedIndex(int index, bool quiet)
{
	// While nothing is chosen, all buttons are drawn as not chosen, even if the index turns out to
	// be out of range. A call with 0 therefore just gives them their first look.
	if (!selected_)
		for (size_t i = 1; i <= buttons_.size(); i++)
			draw(static_cast<int>(i), false);
	if (index < 1 || static_cast<size_t>(index) > buttons_.size() || selected_ == index)
		return;
	// Works on a copy, which stays alive if the function itself calls init and replaces options_.
	if (auto mayChange = options_.clickCheckHanlder; mayChange && !mayChange(index))
		return;
	// Stored before the callback runs, so getSelectedIndex gives the new index there. Going from 2
	// to 3 redraws those two buttons and calls changed(3, 2); on the first choice former is empty.
	auto former = std::exchange(selected_, index);
	if (former)
		draw(*former, false);
	draw(index, true);
	moveFrame();
	if (auto changed = options_.tableChangleCallback; changed && !quiet)
		changed(index, former);
}

void commonTableUI::updateTableBtns()
{
	for (size_t i = 1; i <= buttons_.size(); i++)
		draw(static_cast<int>(i), selected_ == static_cast<int>(i));
	moveFrame();
}

void commonTableUI::draw(int index, bool isSelected)
{
	Button &button = *buttons_[static_cast<size_t>(index) - 1];
	if (options_.btnUpdateCallback) {
		options_.btnUpdateCallback(button, isSelected);
	} else if (options_.stateIcons) {
		const std::string &picture = isSelected ? options_.stateIcons->select : options_.stateIcons->nomal;
		button.loadTextures(picture, picture, picture);
	} else {
		button.setBright(isSelected);
	}
}

void commonTableUI::moveFrame()
{
	// selected_ is set only after a range check and is cleared together with buttons_, so the
	// button looked up here exists.
	if (options_.frameChooseItem && selected_)
		options_.frameChooseItem->moveTo(*getTableTargetBtns(*selected_));
}

commonTableUI::ButtonRef commonTableUI::getTableTargetBtns(int index) const
{
	return index >= 1 && static_cast<size_t>(index) <= buttons_.size() ? buttons_[static_cast<size_t>(index) - 1] : ButtonRef();
}

} // namespace game
