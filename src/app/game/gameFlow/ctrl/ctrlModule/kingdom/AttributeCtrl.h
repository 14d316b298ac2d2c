#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// What the player has gained beside heroes: percentages, and the quick ways that a subscription opens.
class AttributeCtrl : public CtrlBase {
public:
	int64_t getValue(int type) const; // of AttributeTypeEnum
	bool isUnlock(int type) const { return getValue(type) > 0; }

	void onMessageRegister() override;
	void resetData(bool) override { values_.clear(); }

private:
	std::map<int, int64_t> values_;
};

} // namespace game
