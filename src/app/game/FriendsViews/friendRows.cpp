/*
 * Holds the common part of the rows about a lord and a small drop-down of choices. A row keeps a
 * copy of the FriendInfo it shows, and its buttons act on that copy. The drop-down keeps no open
 * flag: the visibility of nodeChoices is the state.
 */
#include "app/game/FriendsViews/friendRows.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/FriendsViews/FriendMessageView.h"
#include "engine/text/Label.h"

namespace game {

FriendRow::FriendRow(Node &row) : View(row)
{
	// info_ is read at the tap, so a row filled anew opens the card of whom it shows now.
	bind("btnPlayer", [this] { gUIMgr->showBox<FriendMessageView>({.playerID = info_.uid}); });
}

void FriendRow::bind(const char *button, std::function<void()> tapped)
{
	buttons_.push_back(child<Button>(button));
	buttons_.back()->setClickCallback(std::move(tapped));
}

// Reaches the buttons bound so far, so call it after the last bind().
void FriendRow::setScroll(const Ref<ScrollView> &list)
{
	for (const Ref<Button> &button : buttons_) {
		button->setSwallowTouches(false);
		button->setCheckScroll(list);
	}
}

void FriendRow::showPlayer(const FriendInfo &info)
{
	info_ = info;
	UIUtil::updateHeadNode(*child("nodeHead"), toRecord(info));
	setLocalString(child<Label>("labLevel"), i18nt(100693, {{"lv", info.playerLev}}));
	child<Label>("labName")->setString(info.nickname);
	child<Label>("labPower")->setString(ZadaDGetThousandsDivideStr(double(info.combat)));
}

FriendChoices::FriendChoices(Node &on) : View(on)
{
	nodeChoices->setVisible(false);
	child<Button>("btnOpen")->setClickCallback([this] { toggle(); });
}

// Call it once, before the first tap: it appends to buttons_, and toggle() calls turned_, which is
// empty until then and would throw.
void FriendChoices::init(const std::vector<Value> &titles, std::function<void(int)> chosen, std::function<void(bool)> turned)
{
	turned_ = std::move(turned);
	for (int choice = 1; choice <= int(titles.size()); choice++) {
		auto button = child<Button>("btnChoice" + std::to_string(choice));
		button->setLocalTitleText(titles[size_t(choice - 1)]);
		button->setClickCallback([this, choice, chosen] {
			// The mark moves before the owner hears of it. The list stays open unless the owner
			// calls toggle().
			choose(choice);
			chosen(choice);
		});
		buttons_.push_back(button);
	}
	// Marks the first choice without calling chosen, so the owner has to start with choice 1 by
	// itself.
	choose(1);
}

void FriendChoices::choose(int choice)
{
	for (size_t i = 0; i < buttons_.size(); i++)
		buttons_[i]->loadTextures(int(i) + 1 == choice ? "bg_public_15.png" : "bg_public_20.png");
}

void FriendChoices::toggle()
{
	nodeChoices->setVisible(!isOpen());
	TapGuard::screenHasChanged();
	// isOpen() is asked again after the switch, so turned_ hears the new state.
	turned_(isOpen());
}

} // namespace game
