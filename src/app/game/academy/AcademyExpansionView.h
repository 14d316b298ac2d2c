#pragma once

#include "app/common/ui/touchPanel.h"
#include "engine/text/Label.h"

namespace game {

// Asks whether to buy the library's next reading seat and shows its price in crystals.
class AcademyExpansionView : public touchPanel {
public:
	explicit AcademyExpansionView(engine::Node &layout);
	void onInit(const Args &);

private:
	void btnConfirm_onClick();

	engine::Ref<engine::Node> priceGroup = child("New Node");
	engine::Ref<engine::Label> txtSellTips = child<engine::Label>("txtSellTips"),
							   labConsumeNum = child<engine::Label>("labConsumeNum");
	std::optional<int64_t> nCostDiamond; // the price shown; none when every seat is bought
};

} // namespace game
