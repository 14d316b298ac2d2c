#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// Both lords face each other for a moment before they fight; a tap cuts it short.
class CompetitionBeforeBattleView : public basePanel {
public:
	struct Args {
		std::string selfNickName = {}, opponentNickName = {};
		Value opponent = {}; // his dress: {suitID, imageHeadID}
		static Args from(const Value &data)
		{
			return {data["selfNickName"].toText(), data["opponentNickName"].toText(), data["opponent"]};
		}
	};
	explicit CompetitionBeforeBattleView(Node &layout);
	void onInit(const Args &args);
	void timingShow(double seconds); // then it closes
};

} // namespace game
