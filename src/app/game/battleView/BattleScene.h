#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/node/View.h"

namespace game {

class BattleView;
class BattleWorld;

// The haze of a field, made when the first one is wanted.
class SceneFog {
public:
	// [its height, [red, green, blue, opacity]]; nothing: the air is clear
	void show(View &view, const Ref<Node> &nodeParticle, const Value &fogParam);

private:
	Ref<Node> fog_;
};

// What the battle is fought on: the field of each wave with its music, haze and gem board, the black cover that puts a skill
// before all else, and shakes.
class BattleScene {
public:
	explicit BattleScene(BattleView &view);

	bool updateFieldEnvironment(bool isFading = false);                // of the wave that runs; false: it has no field of its own
	void showScene(int64_t sceneID, bool isFading = false);            // whatever the wave's is
	void setSceneResVAnchor(int anchor);                               // SceneResVAnchorType, of a flat one
	double getChessBoardOpacity() const { return chessBoardOpacity_; } // of what lies behind the gems
	Tab tabMoveForward();                                              // further on through the battlefield
	bool isSceneKept = false;                                          // a developer has chosen it: no wave brings another
	bool isSceneMoveForwardEnabled = false; // one walks on from wave to wave: through worlds, not in flat pictures
	Tab tabPlayBlack(double fadeIn = 0.167, double duration = 0.267, double fadeOut = 0.167, double alpha = 0.5);
	bool isDark() const { return imgBlack_->isVisible(); }
	void playShakerEffect(double time = 0.167, int diff_max = 10, double interval = 0.01);
	void stopshakerEffect();

private:
	void passBy(); // what is seen now comes closer and goes
	void setGembordParam(const Value &param);
	void updateBlack();

	BattleView &view_;
	Ref<Node> scene_, bg_, imgBlack_;
	SceneFog fog_;
	ViewRef<BattleWorld> world_;
	int64_t sceneID_ = 0; // the one that is shown
	double chessBoardOpacity_ = 255;
};

} // namespace game
