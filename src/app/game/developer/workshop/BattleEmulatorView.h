#pragma once

#include "app/game/developer/workshop/TeamsScreen.h"

namespace game::developer {

// The battle emulator: two teams, how both are played and what gems come are set up here, then the battles are fought beside the
// game. Its debug windows (emulatorWindows.cpp) change what a tap on "begin" orders.
class BattleEmulatorView : public TeamsScreen {
public:
	explicit BattleEmulatorView(Node &layout);

	Value makeRequest(double times); // as PlayerCheatCtr::reqBattleAITest takes it

private:
	void onMessageListener() override;
	void test();
	static Value makeTeam(const Team &team);

	// --- debug windows
	void openWindows();
	void controlWindow();
	void actionListWindow();
	void eliminateWindow();
	void weightWindow();
	void heroWindow();
	void heroData(ArmySlot &slot);
	void heroAI(ArmySlot &slot);

	Value gemBoardAIparam_, eliminateWeightCfg_;
	int eliminatePreset_ = 0; // its place among them
	bool isWeightOpen_ = true, isHeroOpen_ = true;
	Value actionList_;
};

} // namespace game::developer
