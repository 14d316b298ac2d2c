#include "app/game/commonView/events/sceneArt.h"

#include "engine/node/View.h"

namespace game {

namespace {

struct Home : View {
	explicit Home(Node &place) : View(place), y(place.getPositionY()) {}
	double y; // as the layout has it
};

} // namespace

void showSceneArt(Sprite &place, const Value &scene)
{
	if (scene.empty())
		return;
	double home = place.as<Home>()->y, scale = scene.at(2).toReal(1);
	place.setSpriteFrame(scene.at(1).toText(), false);
	place.setScaleX(place.getScaleX() < 0 ? -scale : scale); // it is turned in languages from the right
	place.setScaleY(scale);
	place.setPositionY(home + scene.at(3).toReal());
}

} // namespace game
