#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// One stored fight, both sides beside each other: the attacker stands on the left. Opened with the server's WarReport.
class CompetionBattleReport : public touchPanel {
public:
	struct Args {
		Value report = {}; // {isWin, isAttack, detail [{uid, heroInfos, totalPower}], opponentInfo}
		static Args from(const Value &data) { return {data}; }
	};
	explicit CompetionBattleReport(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args);

private:
	void showSide(const char *column, const Value &side, const Value &lord);
};

} // namespace game
