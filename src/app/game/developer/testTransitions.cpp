/*
 * Offers the transition names as buttons in five columns and plays the tapped one on the sprite
 * "scene". A tap clears the sprite's running actions, puts the first picture back and lets the
 * transition lead to the second. A timer then hides the sprite, so the list can be used again.
 */
#include "app/common/ui/backgrounds.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/testPanel.h"
#include "engine/node/Actions.h"

// Shows how one background turns into another, in every way that there is.
namespace game::developer {

namespace {

// These strings are both the titles of the buttons and the names handed to UIUtil::bgTransitions,
// so their spelling matters. play() also compares two of them literally.
const std::vector<std::string> transitions{"angular",
										   "bookFlip",
										   "burn",
										   "bowTie",
										   "butterfly",
										   "cannabisleaf",
										   "circleCrop",
										   "circleopen",
										   "colorphase",
										   "colourDistance",
										   "crazyParametricFun",
										   "crosshatch",
										   "crosswarp",
										   "crossZoom",
										   "cube",
										   "directionalEasing",
										   "directionalwarp",
										   "directionalwipe",
										   "displacement",
										   "doorway",
										   "dreamy",
										   "dreamyZoom",
										   "filmBurn",
										   "flyeye",
										   "glitchDisplace",
										   "glitchMemories",
										   "gridFlip",
										   "hexagonalize",
										   "invertedPage",
										   "leftRight",
										   "luma",
										   "morph",
										   "mosaic",
										   "perlin",
										   "pinwheel",
										   "pixelize",
										   "polkaDotsCurtain",
										   "powerKaleido",
										   "radial",
										   "randomNoisex",
										   "randomsquares",
										   "ripple",
										   "simpleZoom",
										   "squareswire",
										   "stereoViewer",
										   "swap",
										   "swirl",
										   "tangentMotionBlur",
										   "topBottom",
										   "waterDrop"};

class transitionButton : public View {
public:
	using Record = std::string;
	using View::View;
	void init(const std::string &name, int) { static_cast<Button &>(node).setTitleText(name); }
};

class testTransitions : public testPanel {
public:
	explicit testTransitions(Node &layout) : testPanel(layout)
	{
		child("scene")->setVisible(false);
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<transitionButton>(child("btnTransition"), transitions,
														 [this](transitionButton &cell, const std::string &name, int) {
															 // The cast is unchecked, so "btnTransition" must be
															 // a Button. The name is captured by value, so the
															 // handler does not lean on the record it came from.
															 static_cast<Button &>(cell.node).setClickCallback(
																 [this, name] { play(name); });
														 }),
							   {.columns = 5});
	}

private:
	void play(const std::string &name)
	{
		auto scene = child<Sprite>("scene");
		scene->stopAllActions();
		scene->setVisible(true);
		scene->setSpriteFrame("scene_visit_1", false);
		// "displacement" and "luma" get a third picture, the others an empty name.
		UIUtil::bgTransitions(scene, "scene_visit_2", name, 1.2, name == "displacement" || name == "luma" ? "scene_visit_6" : "");
		// Without this, the timer of a tap one second ago would hide the scene 0.5 into this
		// showing.
		node.unschedule(hide_);
		hide_ = node.after(1.5, [scene = scene.get()] { scene->setVisible(false); });
	}

	// The pending hide; 0 until the first tap.
	Scheduler::Handle hide_ = 0;
};

const Screen<testTransitions> testTransitionsScreen{"testTransitions"};

} // namespace

} // namespace game::developer
