#pragma once

#include "app/common/ui/basePanel.h"
#include "engine/text/Label.h"

namespace game {

// The player's city, from which everything of the game is reached.
class MainCityView : public basePanel {
public:
	explicit MainCityView(engine::Node &layout);
	void onMessageListener() override;

private:
	void showResources();
	engine::Ref<engine::Label> txtCrystals = child<engine::Label>("txtCrystals");
};

} // namespace game
