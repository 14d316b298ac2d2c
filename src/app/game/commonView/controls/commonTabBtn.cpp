/*
 * Builds rows of tabs by cloning the layout's first one, and keeps one of them chosen. initView()
 * dresses each tab and lets entitle() bind it; a touch or a click from code then goes through
 * press(), which has the subclass's switchTo() change the looks before the tab's handler runs.
 * tabs_ and handles_ run in parallel, so a tab's place in one finds its handler in the other.
 * Indexes from outside start at 1, tags are free to choose.
 */
#include "app/game/commonView/controls/commonTabBtn.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/rows.h"
#include "app/common/helpers/textFitting.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

#include <stdexcept>

namespace game {

// --- both

int tabBar::checkedCount(int count, const std::vector<TabSetting> &settings)
{
	// Checked before initView() changes anything, so a throw leaves the old row standing. Settings
	// beyond the count are ignored.
	count = std::clamp(count, 1, most);
	if (int(settings.size()) < count)
		throw std::logic_error("请设置好参数!!!");
	return count;
}

Ref<Button> tabBar::getTabByTag(int tag) const
{
	auto found = std::find_if(tabs_.begin(), tabs_.end(), [tag](auto &tab) { return tab->getTag() == tag; });
	return found == tabs_.end() ? nullptr : *found;
}

Ref<Button> tabBar::getTabByName(const std::string &name) const
{
	auto found = std::find_if(tabs_.begin(), tabs_.end(), [&name](auto &tab) { return tab->getName() == name; });
	return found == tabs_.end() ? nullptr : *found;
}

void tabBar::entitle(Button &tab, int index, const TabSetting &setting)
{
	std::string usual = "tab" + std::to_string(index);
	tab.setTag(setting.tag.value_or(index));
	tab.setName(setting.name.value_or(usual));
	// Keeps handles_ as long as tabs_; after a smaller build this drops the handlers left over. A
	// third tab without tag or name gets 3 and "tab3".
	handles_.resize(tabs_.size());
	handles_[size_t(index - 1)] = setting.handle;
	tab.setClickCallback([this, &tab] { press(Ref<Button>(&tab)); });
}

void tabBar::press(const Ref<Button> &tab)
{
	auto place = std::find(tabs_.begin(), tabs_.end(), tab);
	if (place == tabs_.end())
		return;
	// A copy, because the handler may build the row anew and so replace handles_ while it runs. A
	// tab without a handler can't be chosen at all, not even as the default.
	auto handle = handles_[size_t(place - tabs_.begin())];
	if (!handle)
		return;
	// Read before the handler runs: tab may refer to an element of tabs_, which a rebuild would
	// change.
	int tag = tab->getTag();
	std::string name = tab->getName();
	// The looks change first, so if the handler clicks another tab, that one stays chosen.
	switchTo(tag);
	handle(tag, name);
}

// --- the one with titles

commonTabBtn::commonTabBtn(Node &layout) : tabBar(layout, {650, 63})
{
	choosePng_ = "btn_details_01.png";
	unChoosePng_ = "btn_details_02.png";
	chooseColor_ = {230, 230, 210, 255};
	unChooseColor_ = {160, 160, 145, 255};
	fontSize_ = 24;
}

void commonTabBtn::initView(const Options &options)
{
	int count = checkedCount(options.tabNum, options.tabsetArray);
	if (options.size)
		size_ = *options.size;
	// Forgotten before tabs are removed, else the next switchTo() would work on a tab that may
	// have left the row. The loop below gives every tab the unchosen look anyway.
	current_ = nullptr;
	while (int(tabs_.size()) > count) {
		tabs_.back()->removeFromParent();
		tabs_.pop_back();
	}
	// The tabs share the width evenly: 5 in 650 get 130 each.
	double wide = size_.width / count, high = size_.height;
	for (int index = 1; index <= count; index++) {
		const TabSetting &setting = options.tabsetArray[size_t(index - 1)];
		if (index > int(tabs_.size())) {
			tabs_.emplace_back(static_cast<Button *>(tabs_.front()->clone().get()));
			row_->addChild(tabs_.back());
		}
		// Pictures carry over: a tab that names none takes those of the tab before it, and the
		// first takes the last ones used.
		if (!setting.choosePng.empty())
			choosePng_ = setting.choosePng;
		if (!setting.unChoosePng.empty())
			unChoosePng_ = setting.unChoosePng;
		Button &tab = *tabs_[size_t(index - 1)];
		tab.setAnchorPoint({0.5, 0.5});
		tab.setPosition(0, 0);
		tab.loadTextures(choosePng_, unChoosePng_, unChoosePng_);
		tab.setContentSize(wide, high);
		tab.setTitleText(setting.title.value_or("tab" + std::to_string(index)));
		ZadaDAutoSizeButtonText(tab, Size{wide - 10, high - 10});
		entitle(tab, index, setting);
		auto dot = [&](const char *name, double fromRight, double fromTop) {
			auto point = childOf<Node>(tab, name);
			point->setVisible(false);
			point->setPosition(VellDFPosX(fromRight, wide), high - fromTop);
		};
		dot("Sprite_redPoint", 20, 20);
		dot("Sprite_bigRedPoint", 16, 18);
		// A tab kept from an earlier build may have been the chosen one, with touch off and
		// bright, so both are set back.
		tab.setTouchEnabled(true);
		tab.setBright(false);
		tab.getTitleRenderer()->setTextColor(unChooseColor_);
		if (options.hasShadow)
			tab.getTitleRenderer()->enableShadow({0, 0, 0, 255}, {1, -1}, 3);
		childOf<Node>(tab, "btn_list_04")->setVisible(options.hasBgSelect && index == options.defaultClick);
	}
	ZadaDToCenter(*row_, options.interval, VellDFIsRA());
	// Comes last, since it runs the tab's handler, which should find the row complete.
	if (!options.unDefaultClick)
		clickByIndex(options.defaultClick);
}

void commonTabBtn::clickByIndex(int index)
{
	// An index outside the row does nothing. Clicking the chosen tab from code runs its handler
	// again, although a finger can't.
	if (index >= 1 && index <= int(tabs_.size()))
		press(tabs_[size_t(index - 1)]);
}

void commonTabBtn::clickByTag(int tag)
{
	if (auto tab = getTabByTag(tag))
		press(tab);
}

void commonTabBtn::switchTo(int tag)
{
	// Works on whatever current_ holds, so it is called for the old tab before current_ changes
	// and for the new one after. An unknown tag leaves no tab chosen.
	auto show = [this](bool chosen) {
		current_->setTouchEnabled(!chosen);
		current_->setBright(chosen);
		current_->getTitleRenderer()->setTextColor(chosen ? chooseColor_ : unChooseColor_);
	};
	if (current_)
		show(false);
	current_ = getTabByTag(tag);
	if (current_)
		show(true);
}

void commonTabBtn::setRedPointState(int tag, bool visible)
{
	// Marks each tab with this tag, whereas getTabByTag() stops at the first.
	for (auto &tab : tabs_)
		if (tab->getTag() == tag)
			childOf<Node>(*tab, "Sprite_redPoint")->setVisible(visible);
}

void commonTabBtn::setBigRedPointCount(int tag, int count)
{
	for (auto &tab : tabs_)
		if (tab->getTag() == tag) {
			childOf<Node>(*tab, "Sprite_bigRedPoint")->setVisible(count > 0);
			childOf<Label>(*tab, "Text_redNum")->setString(std::to_string(count));
		}
}

void commonTabBtn::setBtnTouchEnabled(int index, bool enabled)
{
	// Lasts only until the tab has been chosen and left again, as switchTo() then turns its touch
	// back on.
	if (index >= 1 && index <= int(tabs_.size()))
		tabs_[size_t(index - 1)]->setTouchEnabled(enabled);
}

// --- the slimmer one

commonTabBtnEX::commonTabBtnEX(Node &layout) : tabBar(layout, {640, 48})
{
	choosePng_ = "frame_king_road_base_04.png";
	unChoosePng_ = "bg_transparent.png";
	chooseColor_ = {255, 200, 100, 255};
	unChooseColor_ = {215, 195, 155, 255};
	fontSize_ = 18;
}

void commonTabBtnEX::reset()
{
	// The first tab stays, as the pattern that initView() clones.
	while (tabs_.size() > 1) {
		tabs_.back()->removeFromParent();
		tabs_.pop_back();
	}
}

void commonTabBtnEX::initView(const Options &options)
{
	int count = checkedCount(options.tabNum, options.tabsetArray);
	reset(); // tabs of an earlier build would stand in the row for good
	// Without a defaultClick the last default holds, also one given by setDefaultClick().
	default_ = options.defaultClick.value_or(default_);
	child("Panel_cut")->setContentSize(size_);
	auto ground = child<Sprite>("bg_tab");
	ground->setContentSize(size_);
	ground->setPosition(size_.width / 2, size_.height / 2);
	ground->setFill(Sprite::Fill::tiled);
	double wide = size_.width / count, high = size_.height;
	for (int index = 1; index <= count; index++) {
		const TabSetting &setting = options.tabsetArray[size_t(index - 1)];
		// Only the first tab is left after reset(), so each later index adds one and tabs_.back()
		// is the tab being built.
		if (index > 1) {
			tabs_.emplace_back(static_cast<Button *>(tabs_.front()->clone().get()));
			row_->addChild(tabs_.back());
		}
		Button &tab = *tabs_.back();
		tab.loadTextures(choosePng_, choosePng_, unChoosePng_);
		tab.enableClickAction(false);
		tab.setContentSize(wide, high);
		entitle(tab, index, setting);
		auto title = childOf<Label>(tab, "Text_name");
		title->setFontSize(setting.fontSize.value_or(fontSize_));
		title->setDimensions(wide - 4, high - 8);
		title->setString(setting.title.value_or("tab" + std::to_string(index)));
		title->setPositionX(wide / 2);
		title->setPositionY(high / 2);
		childOf<Node>(tab, "frame_tab_lineL")->setPosition(0, high / 2);
		childOf<Node>(tab, "frame_tab_lineR")->setPosition(wide, high / 2);
		auto red = childOf<Node>(tab, "Sprite_red");
		red->setVisible(false);
		red->setPosition(wide - 10, high - 10);
		auto light = childOf<Node>(tab, "Image_light");
		light->setVisible(false);
		light->setContentSize(wide, high - 10);
		light->setPosition(wide / 2, high / 2);
	}
	row_->setPosition(size_.width / 2, size_.height / 2);
	VellDautoSortPos(*row_, count, VellDFIsRA() ? GridFrom::right : GridFrom::left, Size{wide, high});
	setDefaultClick(default_);
}

void commonTabBtnEX::setDefaultClick(int index)
{
	// Remembered for later builds even if no such tab exists now; in that case nothing is pressed.
	default_ = index;
	if (index >= 1 && index <= int(tabs_.size()))
		press(tabs_[size_t(index - 1)]);
}

void commonTabBtnEX::switchTo(int tag)
{
	auto current = getTabByTag(tag);
	// Sets every tab afresh and so needs no memory of the last choice. With an unknown tag current
	// is null and all become unchosen.
	for (auto &tab : tabs_) {
		bool chosen = tab == current;
		tab->setTouchEnabled(!chosen);
		tab->setBright(chosen);
		tab->loadTexture(Button::normal, chosen ? choosePng_ : unChoosePng_);
		childOf<Label>(*tab, "Text_name")->setTextColor(chosen ? chooseColor_ : unChooseColor_);
		childOf<Node>(*tab, "Image_light")->setVisible(chosen && hasLight_);
	}
}

void commonTabBtnEX::setRedPointState(int tag, bool visible)
{
	for (auto &tab : tabs_)
		if (tab->getTag() == tag)
			childOf<Node>(*tab, "Sprite_red")->setVisible(visible);
}

void commonTabBtnEX::setNewState(int tag, bool visible)
{
	// The offset is half the scale, so a mark placed by its middle just touches the tab's left and
	// upper edges: 50 by 30 on a tab 48 high goes to 20, 36.
	constexpr double scale = 0.8, inwards = 0.4;
	for (auto &tab : tabs_) {
		if (tab->getTag() != tag)
			continue;
		auto mark = tab->childByName("Sprite_new");
		// Made on the first call for a tab, then found by name and only shown or hidden.
		if (!mark) {
			mark = make<Sprite>("frame_red_items_new.png");
			Size size = mark->getContentSize();
			mark->setScale(scale);
			mark->setPosition(size.width * inwards, size_.height - size.height * inwards);
			tab->addChild(mark, 0, "Sprite_new");
		}
		mark->setVisible(visible);
	}
}

} // namespace game
