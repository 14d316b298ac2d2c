#pragma once

#include "app/game/commonView/ScrollMap.h"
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
	explicit AcademyMainView(engine::Node &layout);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	engine::Button &bindHouse(const char *button, const char *sign, int hintType, std::function<void()> open);
	void buildMap();

	void refresh();
	void updateAcademy(); // its level and seats
	void updateTourState();
	void showTourHero();
	void createTourTime();
	void updateTourRemainTime();
	void onBtnTourClick();

	const int64_t tourTime; // of a whole tour, in seconds
	ScrollMap &map = *child("container")->as<ScrollMap>();
	engine::Ref<engine::Node> nodeTour = child("nodeTour"), nodeTourTip = child("nodeTourTip"),
							  nodeTourAni = child("nodeTourAni");
	engine::Ref<engine::Sprite> imgHero = child<engine::Sprite>("imgHero"), imgComplete = child<engine::Sprite>("imgComplete");
	engine::Ref<engine::Label> labTour = child<engine::Label>("labTour"), labTime = child<engine::Label>("labTime");
	engine::Ref<engine::ProgressBar> tourProgressBar = child<engine::ProgressBar>("tourProgressBar");
	engine::Ref<engine::Skeleton> carriage = engine::make<engine::Skeleton>("spineEffect/action_ui_academy_carriage.skel");
	engine::Scheduler::Handle tourTimer = 0; // runs while a tour does
};

} // namespace game
