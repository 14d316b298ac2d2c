#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Makes things out of others. What came of it is told with MESSAGE_ITEM_EXCHANGE_RESULT {composeID, resources}, and
// celebrated here unless one of the bags is open, whose workbench shows it first.
class ItemExchangeCtrl : public CtrlBase {
public:
	void reqItemExchange(int composeID, int64_t count);
};

} // namespace game
