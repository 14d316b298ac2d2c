#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// Both lords face each other for a moment before they fight; a tap cuts it short.
//
//	co_await c.call("faceOff", CompetitionBeforeBattleView::tabAgainst(lord));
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
	void timingShow(double seconds);          // then it closes
	static Tab tabAgainst(const Value &lord); // shows the player and him at once, and lasts until it has closed
};

} // namespace game
