#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

namespace game {

// The city's areas on the map: their names and levels, what is still closed, and the heads of partners who can be met there.
//
// An area is touched where its picture is, however the map's buttons overlap.
class VisitAreas : public baseView {
public:
	using Open = std::function<void(int areaID, int64_t characterID)>; // 0: nobody in particular
	VisitAreas(Node &map, Open open);

	void updateBuilding();
	void fadeIn();
	void flash(int areaID);                                      // its shape lights up: it is the one
	void showHeads();                                            // one after the other, for ever
	void newPartners(const std::vector<VisitLevelUp> &levelUps); // somebody else may be met
	static bool isKnown(int areaID);                             // it has a place on the map
	static std::string buttonOf(int areaID);

private:
	struct Area {
		int areaID;
		Ref<Button> button;
		Ref<Sprite> shade;
		Ref<Node> head;
		bool isOpen;
		size_t seen = 0; // how many heads have been shown
	};
	void bind(Area &area);
	bool isTouched(const Area &area) const;
	bool takeClick();
	void showNext(Area &area);

	std::vector<Area> areas_;
	bool isTaken_ = false; // a click, by the first of them that it belongs to
	Open open_;
};

} // namespace game
