/*
 * Works out what is left of each kind of income by letting time pass on the server's last counts
 * and subtracting the uses that it hasn't confirmed. Uses go from recorded_ to sent_ in take(),
 * and leave sent_ through sync() or refuse(); at() is where the counts, waits and limits are
 * derived.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectForesight.h"

namespace game {

void CollectForesight::sync(const std::vector<Kind> &kinds, int64_t batch)
{
	for (const Kind &kind : kinds)
		kinds_[kind.collectType] = kind;
	// Must come before the clean-up of began_, which asks unconfirmed() and so looks into sent_.
	if (sent_ && sent_->number <= batch)
		sent_.reset();
	// Numbering goes on above the server's: after a sync with 41 the next batch is 42, which can't
	// be mistaken for a counted one.
	batch_ = std::max(batch_, batch);
	std::erase_if(began_, [this](auto &one) { return unconfirmed(one.first).count == 0; });
}

// --- asking

server::CollectTimes CollectForesight::at(int type, int64_t now) const
{
	auto found = kinds_.find(type);
	if (found == kinds_.end())
		return {};
	const Kind &kind = found->second;
	server::CollectTimes times{kind.times, kind.maxTimes, kind.remainTime, std::max<int64_t>(1, kind.interval)};
	times.pass(now);
	times.times -= unconfirmed(type).count;
	// A full store has no wait running, so its first use starts one. If 2 of 10 are used at 1000
	// with an interval of 600, the next comes at 1600.
	if (auto began = began_.find(type); times.next == 0 && times.times < times.maxTimes && began != began_.end())
		times.next = std::max(began->second + times.interval, now + 1);
	return times;
}

int64_t CollectForesight::times(int type, int64_t now) const
{
	return std::max<int64_t>(0, at(type, now).times);
}
int64_t CollectForesight::maxTimes(int type) const
{
	return at(type, 0).maxTimes;
}
int64_t CollectForesight::next(int type, int64_t now) const
{
	return at(type, now).next;
}

int64_t CollectForesight::full(int type, int64_t now) const
{
	auto times = at(type, now);
	// With 8 of 10 and the next at 1600, one more interval of 600 follows: 2200.
	return times.next ? times.next + (times.maxTimes - times.times - 1) * times.interval : 0;
}

int CollectForesight::miracleType(int type) const
{
	auto kind = kinds_.find(type);
	return kind == kinds_.end() ? 0 : kind->second.miracleType;
}

bool CollectForesight::isMiracle(int type) const
{
	return miracleType(type) > 0 && unconfirmed(type).miracleTimes == 0;
}

// --- collecting

void CollectForesight::use(int type, int64_t count, bool isMiracle, int64_t now)
{
	// Must be asked before the use is recorded. try_emplace keeps the first moment when more uses
	// follow.
	if (times(type, now) >= maxTimes(type))
		began_.try_emplace(type, now);
	recorded_[type].count += count;
	// Adds one miracle at most, however large count is.
	recorded_[type].miracleTimes += isMiracle;
}

CollectForesight::Uses CollectForesight::unconfirmed(int type) const
{
	Uses all;
	auto add = [&all, type](const std::map<int, Uses> &uses) {
		if (auto found = uses.find(type); found != uses.end()) {
			all.count += found->second.count;
			all.miracleTimes += found->second.miracleTimes;
		}
	};
	if (sent_)
		add(sent_->uses);
	add(recorded_);
	return all;
}

std::optional<CollectForesight::Batch> CollectForesight::take()
{
	if (sent_ || recorded_.empty())
		return {};
	sent_ = Batch{++batch_, std::exchange(recorded_, {})};
	return sent_;
}

std::vector<int> CollectForesight::refuse(int64_t batch)
{
	if (!sent_ || sent_->number != batch)
		return {};
	std::vector<int> types;
	for (auto &[type, uses] : sent_->uses)
		types.push_back(type);
	sent_.reset();
	std::erase_if(began_, [this](auto &one) { return unconfirmed(one.first).count == 0; });
	return types;
}

void CollectForesight::forget(const std::vector<int> &types)
{
	for (int type : types)
		recorded_.erase(type);
}

} // namespace game
