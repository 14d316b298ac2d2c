#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/node/Node.h"

namespace game {

class BattleView;

// What the battle is fought on: the field of each wave, the black cover that puts a skill before all else, and shakes.
class BattleScene {
public:
	explicit BattleScene(BattleView &view);

	bool updateFieldEnvironment(bool isFading = false); // of the wave that runs; false: it has no field of its own
	Tab tabMoveForward();                               // further on through the battlefield
	bool isSceneMoveForwardEnabled = true;              // one walks on from wave to wave
	Tab tabPlayBlack(double fadeIn = 0.167, double duration = 0.1, double fadeOut = 0.5, double alpha = 0.7);
	void playShakerEffect(double time = 0.167, int diff_max = 10);
	void stopshakerEffect();

private:
	void passBy(); // what is seen now comes closer and goes

	BattleView &view_;
	Ref<Node> bg_, passing_, imgBlack_;
	std::string fieldScene_; // the picture that is shown
	int imgBlackCount_ = 0; // who want it shown
};

} // namespace game
