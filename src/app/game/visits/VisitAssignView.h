#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "engine/widget/Button.h"

namespace game {

// Where a partner can be met, once these conditions are met.
struct VisitMeeting {
	int areaID = 0;
	Value unlock;
	FIELDS(areaID, unlock)
};

// Sends a partner to an area, to be met there: it costs what the area asks for, and no strength.
class VisitAssignView : public touchPanel {
public:
	struct Args {
		int64_t partnerID = 0;
		std::vector<VisitMeeting> allUnlocks;
		static Args from(const Value &data)
		{
			return {data["partnerID"].toWhole(), fromRecord<std::vector<VisitMeeting>>(data["allUnlocks"])};
		}
	};
	explicit VisitAssignView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onExitPanel() override;
	void onChooseArea(int areaID);
	void updateRow(Node &row, int areaID, bool isOpen);
	void updateCost();
	void onBtnBeginVisit();
	void begin();
	void unlockButton();
	bool isPartnerMaxLevel() const;
	void visitBuildAssign(const VisitResult &result);

	Args args_;
	int curSelectAreaID = 0; // 0: none
	int nTipsID = 0;         // what the player hasn't got enough of; 0: he can pay
	std::map<int, Ref<Node>> rows_;
};

} // namespace game
