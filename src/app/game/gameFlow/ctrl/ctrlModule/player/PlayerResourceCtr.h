#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// How much the player has of each resource.
class PlayerResourceCtr : public CtrlBase {
public:
	int64_t getResource(int64_t id) const;
	std::optional<int64_t> getResourceMax(int64_t id) const; // where it comes back by itself up to there
	int64_t getDiamond() const;                              // crystals
	int64_t getPVENum() const;                               // stamina of the campaign
	void restore(int64_t id);                                // a point has come back by itself; the server counts it too

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &resources);
	std::unordered_map<int64_t, int64_t> counts_;
};

} // namespace game
