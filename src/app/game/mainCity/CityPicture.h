#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/commonView/lists/ScrollMap.h"

namespace game {

// A wide picture of a land with buildings on it (CityBuild, below "nodeBuild"), as high as the screen; a finger moves it to the
// sides. The city and the land outside its walls are such. Which buildings stand in it, and where, is told by city_build.
class CityPicture : public baseView {
public:
	explicit CityPicture(Node &layout);
	static void addBuildings(Node &land, std::string_view name);
	// Half of the offset is hidden at each side, and seen only while the picture is pulled beyond its edge.
	void showIn(Node &view, double sideOffset);
	void fit(); // as high as that view

	void focusOn(std::string_view nodeName, bool isAnimation = false, std::function<void()> callback = {});
	Point getMiddle() const; // what stands in the view's middle
	void setMiddle(Point place);

private:
	ScrollMap *map_ = nullptr;
};

} // namespace game
