#pragma once

#include "app/common/ui/touchPanel.h"
#include "engine/text/Label.h"

namespace game {

// Asks whether to buy the library's next reading seat and shows its price in crystals.
class AcademyExpansionView : public touchPanel {
public:
	explicit AcademyExpansionView(Node &layout);
	void onInit(const Args &);

private:
	void btnConfirm_onClick();

	Ref<Node> priceGroup = child("nodeConsume");
	Ref<Label> txtSellTips = child<Label>("txtSellTips"), labConsumeNum = child<Label>("labConsumeNum");
	std::optional<int64_t> nCostDiamond; // the price shown; none when every seat is bought
};

} // namespace game
