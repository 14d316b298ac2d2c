#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "engine/base/Enum.h"

namespace game {

// The members of the player's alliance, or who would like to become one. Opened with a ViewType.
class AllianceMemberView : public touchPanel {
public:
	ENUM(ViewType, All = 1, Apply);
	using Args = Value;
	explicit AllianceMemberView(Node &layout);
	void onInit(const Args &which);

private:
	void onMessageListener() override;
	void onRestore() override;
	void showMembers();
	void showApplies();
	void remove(int64_t uid);

	int type_ = ViewType::All;
	AllianceMembers applies_;      // the oldest first
	std::map<int64_t, int> codes_; // why an applicant couldn't be taken in, by uid
};

} // namespace game
