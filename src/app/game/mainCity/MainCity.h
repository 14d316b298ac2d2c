#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/commonView/ScrollMap.h"

namespace game {

class CityBuild;

// The city as a picture: what a finger moves, with its buildings.
//
// It is as high as the screen and wider, so it moves sideways. MainCityView places it.
class MainCity : public baseView {
public:
	explicit MainCity(engine::Node &layout);
	void showIn(engine::Node &view); // as wide and high as that

	void focusOn(std::string_view nodeName, bool isAnimation = false, std::function<void()> callback = {});

	std::string currentSelectBuild; // the node of the building that was tapped last

private:
	void fit();
	ScrollMap *map_ = nullptr;
};

} // namespace game
