#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Makes things out of others. What came of it is told with MESSAGE_ITEM_EXCHANGE_RESULT {composeID, resources}, and then
// celebrated here.
class ItemExchangeCtrl : public CtrlBase {
public:
	void reqItemExchange(int composeID, int64_t count);
	// For who hears that message and shows first what was made: the celebration waits for so many seconds.
	void celebrateAfter(double seconds) { showing_ = seconds; }

private:
	double showing_ = 0;
};

} // namespace game
