#pragma once

#include "app/game/mainBars/topBarPanel.h"
#include "app/game/visits/VisitBuildItem.h"

namespace game {

// One area of the city: how it prospers, who can be met there, and a way to visit just this one.
class VisitBuildView : public topBarPanel {
public:
	struct Args {
		int areaID = 1;
		static Args from(const Value &data) { return {data["areaID"].toInt(1)}; }
	};
	explicit VisitBuildView(Node &layout);
	void onInit(const Args &args);
	void showVisitCharacter(int64_t characterID) { wheel->chooseCharacter(characterID); }

private:
	void onMessageListener() override;
	void onRestore() override { refreshView(); }
	void refreshView();
	void showInfo(const VisitBuildItem::Record &record);
	void onBtnSearch();
	void unlockSearch();
	void showEnterViewAni();

	VisitRoleWheel *wheel = child("RoleScrollView")->as<VisitRoleWheel>();
	VisitFigure *figure = child("imageAvatar")->as<VisitFigure>();
	Ref<Button> btnSearch = child<Button>("btnSearch");
	int areaID_ = 1;
};

} // namespace game
