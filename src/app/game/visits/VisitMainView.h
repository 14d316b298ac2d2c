#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/commonView/figures/HouseMinister.h"
#include "app/game/commonView/lists/ScrollMap.h"
#include "app/game/mainBars/topBarPanel.h"
#include "app/game/visits/VisitAreas.h"
#include "app/game/visits/VisitBoxes.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"

namespace game {

// The city as a map, with the areas that the player may visit. A search spends strength on one of them that chance chooses, or
// all strength at once; what it brings is told where it happens.
class VisitMainView : public topBarPanel {
public:
	explicit VisitMainView(Node &layout);
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "search": the button, while there is strength for it

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onHide() override { stopAmbience(); }
	void onRestore() override;
	void onExitPanel() override;
	void refreshView();
	void showEnterViewAni();

	void updateStamina();
	void startCountdown();
	void refreshTalk(const char *kind);
	void updateOneTouch();
	void onBtnOneTouchSelect();
	void stopAmbience();

	void onBtnSearch();
	void search(bool isOneTouch, bool asksNoMore);
	void unlockSearch(); // it may be pressed again
	void present(const VisitResult &result);
	Flow<> tabShowPlace(vandoContext &c, int areaID);
	Flow<> tabPresent(vandoContext &c, VisitResult result);

	ScrollMap &map = *child("container")->as<ScrollMap>();
	VisitAreas areas{*child("content"), [this](int areaID, int64_t characterID) { openArea(areaID, characterID); }};
	static void openArea(int areaID, int64_t characterID);
	VisitBoxes *boxes = child("nodeTask")->as<VisitBoxes>();
	HouseMinister *minister = child("nodeMinister")->as<HouseMinister>();
	Ref<Button> btnSearch = child<Button>("btnSearch");
	Ref<Node> btnVisitBlock = child("btnVisitBlock"), checkMark = child("checkMark");
	unsigned ambience_ = 0;
	Scheduler::Handle countdown_ = 0;
	bool isEntering_ = false;
};

} // namespace game
