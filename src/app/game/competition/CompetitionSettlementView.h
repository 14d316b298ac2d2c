#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// How a fight of the ladder has ended: both lords, the trophies, the spoils; after a defeat the offer to try once more.
class CompetitionSettlementView : public basePanel {
public:
	struct Args {
		bool isWin = false;
		Value settlementData = {}; // the server's answer: {competitionPKEnd}
		static Args from(const Value &data) { return {data["isWin"].toBool(), data["settlementData"]}; }
	};
	explicit CompetitionSettlementView(Node &layout);
	void onInit(const Args &args);

protected:
	virtual void showRetry();
	virtual void retry();
	Args data_;

private:
	void onShow(bool first) override;
	void onDestroy(bool cleanup, bool byExit) override;
	void showLords();
	void showResult(int trophyChange);
	void createRewards(const Value &rewards);

	bool isRevenge_ = false;
	int64_t reportID_ = 0; // whose opponent is fought again; 0: nobody's
};

// One lord of a settlement, in a layout "settlementLord": his record, with {playerLev, nickname, allianceName, flagID, trophyNum,
// dress}.
void showSettlementLord(Node &row, const Value &lord, bool isSelf);

} // namespace game
