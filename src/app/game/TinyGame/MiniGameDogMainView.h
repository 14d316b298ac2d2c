#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The way into the line game: all its stages, with what the player has reached and what opens the next ones.
class MiniGameDogMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		int play = 0; // a stage that begins at once
		static Args from(const Value &data) { return {data["play"].toInt()}; }
	};
	explicit MiniGameDogMainView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { onInit(Args::from(param)); }

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void refresh();
};

} // namespace game
