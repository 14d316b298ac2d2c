#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"

namespace game {

// What one visit has brought: who was met, what he or she gave, how the area prospers, and how close a partner has come. What
// wants a celebration of its own, a partner won or somebody caught, comes when it has been closed.
class VisitOnceRewardView : public touchPanel {
public:
	struct Args {
		VisitResult result;
		static Args from(const Value &data) { return {fromRecord<VisitResult>(data)}; }
	};
	explicit VisitOnceRewardView(Node &layout);
	void onInit(const Args &args);

private:
	void onExitPanel() override;
	void showCharacter();
	void showRewards();
	void showViewFadeInAni();
	void showBuildingInfo();
	void initPartnerInfo();
	void showHead(int64_t partnerID);
	void showFavor(const VisitReward::Favor &favor);
	void showIntimacy(const VisitReward::Intimacy &intimacy);
	bool isPartnerEvent() const;
	Value partnerName() const;  // who was met
	int64_t prisonerID() const; // 0: nobody was caught

	VisitResult result_;
	bool isLeaving_ = false, isStageSeen_ = false;
};

} // namespace game
