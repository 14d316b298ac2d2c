#include "app/common/Cd/CdMgr.h"

#include "app/common/gameMessageManager.h"
#include "engine/base/Log.h"

#include <algorithm>

namespace game {

CdMgr *gCdMgr = nullptr;

// Ends what runs for the type; true when something new may begin.
bool CdMgr::prepare(const Value &type, double time)
{
	if (type.isNothing())
		return false;
	if (double left = getCdTime(type); left > 0)
		log("\033[35;40mWarning: CdMgr冲突, cd类型 " + type.toText() + ", 时间 " + Value(time).toText() + ", 原有cd所剩时间 " +
			Value(left).toText() + "\033[0m");
	stopCd(type);
	return time > 0;
}

void CdMgr::startCd(const Value &type, double serverTime)
{
	startCd(self_, type, serverTime, [this, type] { restoreLogic(type); });
	due_[type] = serverTime;
}

void CdMgr::startCdTimeout(const Value &type, double seconds)
{
	startCd(type, seconds > 0 ? triggers_.serverTime() + seconds : 0);
}

void CdMgr::startCd(const Owner &owner, const Value &type, double serverTime, std::function<void()> callback)
{
	if (prepare(type, serverTime))
		handles_[type] = triggers_.register_(owner, serverTime, std::move(callback));
}

void CdMgr::startCdTimeout(const Owner &owner, const Value &type, double seconds, std::function<void()> callback)
{
	if (prepare(type, seconds))
		handles_[type] = triggers_.timeout(owner, seconds, std::move(callback));
}

void CdMgr::stopCd(const Value &type)
{
	if (auto found = handles_.find(type); found != handles_.end()) {
		triggers_.unregister(found->second);
		handles_.erase(found);
	}
}

void CdMgr::updateCdTime(const Value &type, double serverTime)
{
	if (auto found = handles_.find(type); found != handles_.end())
		triggers_.updateTime(found->second, serverTime);
	if (auto due = due_.find(type); due != due_.end())
		due->second = serverTime;
}

double CdMgr::getCdTime(const Value &type) const
{
	auto found = handles_.find(type);
	return found == handles_.end() ? 0 : triggers_.getRemainTime(found->second).value_or(0);
}

void CdMgr::setStaminaRule(const Owner &owner, const Value &type, StaminaRule rule)
{
	rules_[type] = {owner.life(), std::move(rule)};
}

const StaminaRule *CdMgr::ruleOf(const Value &type) const
{
	auto found = rules_.find(type);
	return found == rules_.end() || found->second.first.expired() ? nullptr : &found->second.second;
}

bool CdMgr::getSTAIsMax(const Value &type) const
{
	const StaminaRule *rule = ruleOf(type);
	return !rule || rule->isMax();
}

double CdMgr::getSTACdTime(const Value &type) const
{
	double left = getCdTime(type);
	return left > 0 ? left : getSTAIsMax(type) ? 0 : ruleOf(type)->interval();
}

// All points that have come due: a device that has slept misses many.
void CdMgr::restoreLogic(const Value &type)
{
	if (getSTAIsMax(type))
		return;
	StaminaRule rule = *ruleOf(type);
	double due = due_[type], interval = std::max(1.0, rule.interval());
	do {
		rule.restore();
		due += interval;
	} while (due <= triggers_.serverTime() && !getSTAIsMax(type));
	if (!rule.message.empty())
		send(rule.message);
	if (!getSTAIsMax(type))
		startCd(type, due);
}

} // namespace game
