#pragma once

#include "app/common/Hero.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "engine/widget/Button.h"

namespace game {

// Chooses the hero who is to read on a free seat, or to go on tour, and sends it there.
class AcademyHeroView : public touchPanel {
public:
	struct Args {
		int pos = 0; // the seat; a tour has none
		int seatType = AcademyCtrl::seatType::normal;
		static Args from(const Value &data);
	};
	explicit AcademyHeroView(Node &layout);
	void onInit(const Args &args);

	void jumpToHero(int heroID);                          // its row comes to the top
	Ref<Button> getListNodeBtnByHeroID(int heroID) const; // nothing while it isn't shown
	int getListInexByHeroID(int heroID) const;            // its place in the list; -1: none

private:
	class Cell;
	void onRestore() override { list.refreshScroll(); }
	void fillCell(Cell &cell, int index);
	void onHeroSelectChoose(int index);
	void btnConfirm_onClick();

	commonAutoScrollList &list = *child<ScrollView>("scrollViewHero")->as<commonAutoScrollList>();
	Args args_;
	std::vector<HeroPtr> listData;
	int selectedIdx = 1;
};

} // namespace game
