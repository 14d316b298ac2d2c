#pragma once

#include "app/common/timeTrigger.h"
#include "engine/base/Value.h"

#include <unordered_map>

namespace game {

// How one kind of stamina comes back, a point at a time. Its controller says so when it is made: that of
// PVE_STA ("MESSAGE_PVE_STAMTAIN_SYNC"), VISIT_STA ("MESSAGE_SERVER_VISIT_STAMINA_UPDATE"), FREE_SWEEP
// ("MESSAGE_FREE_SWEEP_UPDATE"), and those of BOSS_STA and PVP_STA, which tell of it themselves.
struct StaminaRule {
	std::function<void()> restore; // one point more
	std::function<bool()> isMax;
	std::function<double()> interval; // seconds for one point
	std::string message;              // sent after each point, if any
};

// One running cooldown a type: an id of CdDef, or any text.
//
// A cooldown without a callback restores a point of the stamina of its type when it ends, and begins
// again until the stamina is full; so the numbers on the screen move between the server's updates.
class CdMgr {
public:
	explicit CdMgr(timeTrigger &triggers) : triggers_(triggers) {}

	// Time 0 or less only stops the running one.
	void startCd(const Value &type, double serverTime);
	void startCdTimeout(const Value &type, double seconds);
	void startCd(const Owner &owner, const Value &type, double serverTime, std::function<void()> callback);
	void startCdTimeout(const Owner &owner, const Value &type, double seconds, std::function<void()> callback);
	void stopCd(const Value &type);
	void updateCdTime(const Value &type, double serverTime);
	double getCdTime(const Value &type) const; // seconds left, 0 without one

	void setStaminaRule(const Owner &owner, const Value &type, StaminaRule rule);
	bool getSTAIsMax(const Value &type) const;
	double getSTACdTime(const Value &type) const; // until the next point; 0 when full

private:
	bool prepare(const Value &type, double time);
	void restoreLogic(const Value &type);
	const StaminaRule *ruleOf(const Value &type) const; // none: counts as full

	struct : Owner {
	} self_;
	timeTrigger &triggers_;
	std::unordered_map<Value, timeTrigger::Handle> handles_;
	std::unordered_map<Value, double> due_; // when the next point of a stamina comes back, server seconds
	std::unordered_map<Value, std::pair<Owner::Life, StaminaRule>> rules_;
};

extern CdMgr *gCdMgr;

} // namespace game
