#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// A change of rank after a fight: the old and the new one beside each other.
class CompetitionLevelChangeView : public touchPanel {
public:
	struct Args {
		bool isWin = true;
		int oldStage = 1, newStage = 2; // rank ids
		static Args from(const Value &data)
		{
			return {data["isWin"].toBool(), data["oldStage"].toInt(1), data["newStage"].toInt(2)};
		}
	};
	explicit CompetitionLevelChangeView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args);
};

// What a season has brought.
class CompetitionMainRewardView : public touchPanel {
public:
	struct Args {
		Value rewards;
		static Args from(const Value &data) { return {data}; }
	};
	explicit CompetitionMainRewardView(Node &layout);
	void onInit(const Args &args);
};

} // namespace game
