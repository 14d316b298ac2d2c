#pragma once

#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "app/game/mythTitan/titanPages.h"

namespace game {

// The titan event: a tab each for the teams, the player and his alliance. It closes with the event, tells of each new grade, and
// opens the teams of whoever was tapped in a list.
class MythTitanMainView : public topBarPanel, public JumpTarget {
public:
	enum Page { Team = 1, Personal, Alliance };
	struct Args {
		int page = Team;
		static Args from(const Value &data) { return {data["page"].toInt(Team)}; }
	};
	explicit MythTitanMainView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override; // back from a battle, too

private:
	void onMessageListener() override;
	void onDisconnect() override { isCut_ = true; }
	void onRestore() override;
	void showPage(int page);
	bool mayChoose(int page);
	void checkActivity();
	void checkGrading();

	commonTableUI tabs_;
	std::vector<TitanPage *> pages_;
	int page_ = 0; // none yet
	bool isCut_ = false;
};

} // namespace game
