#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/commonView/ScrollMap.h"

namespace game {

class CityBuild;

// The city as a picture that a finger moves, as high as the screen and wider: its buildings, and what lives in it, the
// ways and places of which stand in city_life.json.
//
// Each init... makes one kind of decoration, again if need be, below the nodes "nodeEffect", "nodeSky" and "layer02".
class MainCity : public baseView {
public:
	explicit MainCity(Node &layout);
	static void paintAhead(); // its pictures, while the player is still at the login
	void showIn(Node &view);
	void fit(); // as high as that view

	void focusOn(std::string_view nodeName, bool isAnimation = false, std::function<void()> callback = {});

	void initWaterfallVideo();
	void initWaterfallShader(); // the mist at their feet
	void initWater();
	void initCloud();
	void initBoats();
	void initBirds();

	std::string currentSelectBuild; // the node of the building that was tapped last
	Ref<Node> animator; // of the birds

private:
	void initSmoke();
	void initMills();
	void initFlags();
	void initWalkers();

	ScrollMap *map_ = nullptr;
	Ref<Node> nodeEffect = child("nodeEffect"), nodeBuild = child("nodeBuild");
};

} // namespace game
