#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"

namespace game {

// Shows which heroes will take the library's free seats, and sends them all to read.
class AcademyOneTouchView : public touchPanel {
public:
	struct Args {
		std::vector<AcademyCtrl::Dispatch> dispatchData;
		static Args from(const Value &data) { return {fromRecord<std::vector<AcademyCtrl::Dispatch>>(data["dispatchData"])}; }
	};
	explicit AcademyOneTouchView(Node &layout);
	void onInit(const Args &args);

private:
	void btnConfirm_onClick();
	std::vector<AcademyCtrl::Dispatch> listData;
};

} // namespace game
