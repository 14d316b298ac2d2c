/*
 * Shows a party as a row of hero heads and passes a tap on a head to one handler, with the place
 * and the hero.
 */
#include "app/game/troopSelect/TroopSelectListItem.h"

#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "engine/layout/Layouts.h"
#include "engine/widget/Button.h"

namespace game {

TroopSelectListItem::TroopSelectListItem(Node &on) : View(on)
{
	// The node may already hold the heads; otherwise the layout is loaded first, as head looks
	// them up right below.
	if (!on.childByName("hero_avator_1"))
		on.addChild(loadLayout("TroopSelectListItem"));
	for (int position = 1; position <= HeroPartyCtrl::places; position++)
		head(position).setHandle([this, position](const Hero &hero) {
			if (handler_)
				handler_(position, hero.getHeroID());
		});
}

heroHeadBox &TroopSelectListItem::head(int position) const
{
	return *child("hero_avator_" + std::to_string(position))->as<heroHeadBox>();
}

void TroopSelectListItem::initData(const Record &party)
{
	for (int position = 1; position <= HeroPartyCtrl::places; position++) {
		// Places count from 1, the record from 0. {105, 0, 112} fills heads 1 and 3; a 0 or a
		// record that is too short leaves a head without a hero.
		size_t at = size_t(position) - 1;
		if (int heroID = at < party.size() ? party[at] : 0)
			head(position).initData(heroID);
		else
			head(position).init(nullptr);
	}
}

void TroopSelectListItem::setScroll(const Ref<ScrollView> &list)
{
	for (int position = 1; position <= HeroPartyCtrl::places; position++)
		head(position).child<Button>("btnTouch")->setCheckScroll(list);
}

} // namespace game
