#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The player's subscription.
class SubscribeCtrl : public CtrlBase {
public:
	struct SubscribeType {
		enum Number { MONTH = 1, FOREVER };
	};
	bool hasSubscribeByType(int type) const; // and it runs
	bool isSubscribeForever() const { return hasSubscribeByType(SubscribeType::FOREVER); }

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	Value data_; // the content of subscribeSync
};

} // namespace game
