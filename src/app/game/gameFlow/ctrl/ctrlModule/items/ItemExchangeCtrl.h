#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Makes things out of others. What came of it is told with MESSAGE_ITEM_EXCHANGE_RESULT {composeID, resources}, and then
// celebrated here. A workbench that lets it shine at its place first writes into the message for how many seconds: shines.
class ItemExchangeCtrl : public CtrlBase {
public:
	void reqItemExchange(int composeID, int64_t count);
};

} // namespace game
