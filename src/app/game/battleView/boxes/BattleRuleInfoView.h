#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Explains the limits of a battle: a picture and a text each.
class BattleRuleInfoView : public touchPanel {
public:
	struct Rule {
		int64_t iconID = 0, descID = 0;
	};
	struct Args {
		std::vector<Rule> entries = {};
		static Args from(const Value &data); // [[iconID, descID]...]
	};
	explicit BattleRuleInfoView(Node &layout);
	void onInit(const Args &args);
};

// Tells which element is strong against which.
class RestrainView : public touchPanel {
public:
	explicit RestrainView(Node &layout);
	Point guide_getImageRestrainWorldPos() const; // where the button that opens this flies from
};

} // namespace game
