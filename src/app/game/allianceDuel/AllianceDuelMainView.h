#pragma once

#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The alliance duel for its members: the rival and the blows against him, the ranks of all alliances, and what these bring.
class AllianceDuelMainView : public topBarPanel {
public:
	explicit AllianceDuelMainView(Node &layout);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override;
	void showPage(int page);
	void updateInfo();
	void updateChests();
	void updateStage();
	void updateOwnRank();
	void showRewards();
	void fight();

	commonTableUI tabs_;
	ViewRef<gameUnitBaseView> figure_; // the rival
	int page_ = 1;
	int refusal_ = 0; // the text that tells why nobody can strike now
};

} // namespace game
