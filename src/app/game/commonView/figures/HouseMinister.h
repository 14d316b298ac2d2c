#pragma once

#include "app/game/commonView/figures/gameUnitViews.h"

namespace game {

// Who looks after a house of the kingdom: the hero who has been sent there, else its usual minister. Below him stands what all
// heroes there add to what the house brings, and a tap on that tells how it comes about. It follows when heroes come and go.
//
//	nodeMinister : houseMinister left,bottom          # the piece of the layout
//
//	child("nodeMinister")->as<HouseMinister>()->init(SystemDef::SystemID::VISIT_NEW);
class HouseMinister : public View {
public:
	explicit HouseMinister(Node &piece);
	void init(int systemID);
	void say(const Value &texts); // a list of texts' ids: now and then, and when he is tapped; the same as before changes nothing
	bool isHero() const { return heroID_ != 0; }

private:
	void refresh();

	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
	int systemID_ = 0, heroID_ = 0;
	Value texts_;
};

} // namespace game
