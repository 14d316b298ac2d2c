#pragma once

#include "app/game/mainCity/CityPicture.h"

namespace game {

class CityBuild;

// The city: its buildings, and what lives in it, the ways and places of which stand in city_life.json.
//
// Each init... makes one kind of decoration, again if need be, below the nodes "nodeEffect", "nodeSky" and "layer02".
class MainCity : public CityPicture {
public:
	explicit MainCity(Node &layout);
	static std::vector<std::string> getPictures(); // of its land and buildings, those in its middle first
	static void paintAhead();                      // its pictures, while the player is still at the login

	void initWaterfallVideo();
	void initWaterfallShader(); // the mist at their feet
	void initWater();
	void initCloud();
	void initBoats();
	void initBirds();

	std::string currentSelectBuild; // the node of the building that was tapped last
	Ref<Node> animator;             // of the birds

private:
	void initSmoke();
	void initMills();
	void initFlags();
	void initWalkers();

	Ref<Node> nodeEffect = child("nodeEffect"), nodeBuild = child("nodeBuild");
};

} // namespace game
