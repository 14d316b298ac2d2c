#pragma once

#include "app/game/commonView/lists/ScrollMap.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/media/Skeleton.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// The academy's yard: library, council and officials' house on a map, and the coach that takes one hero at a
// time on a tour abroad. Friends' presents are shown when the player comes in.
class AcademyMainView : public topBarPanel {
public:
	explicit AcademyMainView(Node &layout);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	Button &bindHouse(const char *button, const char *sign, int hintType, std::function<void()> open);
	void buildMap();

	void refresh();
	static void showGift(const Value &gift);
	void updateAcademy(); // its level and seats
	void updateTourState();
	void showTourTime(double remain);
	void onBtnTourClick();

	const int64_t tourTime; // of a whole tour, in seconds
	ScrollMap &map = *child("container")->as<ScrollMap>();
	Ref<Node> nodeTour = child("nodeTour"), nodeTourTip = child("nodeTourTip"), nodeTourAni = child("nodeTourAni");
	Ref<Sprite> imgHero = child<Sprite>("imgHero"), imgComplete = child<Sprite>("imgComplete");
	Ref<Label> labTour = child<Label>("labTour"), labTime = child<Label>("labTime");
	Ref<ProgressBar> tourProgressBar = child<ProgressBar>("tourProgressBar");
	Ref<Skeleton> carriage = make<Skeleton>("spineEffect/action_ui_academy_carriage.skel");
};

} // namespace game
