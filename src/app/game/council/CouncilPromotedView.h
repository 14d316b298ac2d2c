#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"

namespace game {

// One minister at full height: its post and the next one side by side, with what each makes of it. Here it is appointed and
// promoted; then the new post is shown, and the minister says a word.
class CouncilPromotedView : public touchPanel {
public:
	struct Args {
		int heroID = 0;
		static Args from(const Value &data) { return {data["heroID"].toInt()}; }
	};
	explicit CouncilPromotedView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override { update(false); }
	void onExitPanel() override;
	void update(bool isUp);
	void showKnowledge();
	void showPosts();
	void showResult();
	void speak();

	int heroID_ = 0, postBefore_ = 0;
	ViewRef<gameUnitBaseView> figure_;
};

} // namespace game
