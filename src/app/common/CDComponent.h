#pragma once

#include "engine/base/Value.h"

#include <functional>
#include <optional>
#include <unordered_map>

namespace game {

// Cooldowns that an object keeps for itself: when each began and how long it lasts.
class CDComponent {
public:
	struct Cooldown {
		double beginTime = 0, CD = 0; // seconds
	};
	using Data = std::unordered_map<Value, Cooldown>;

	explicit CDComponent(std::function<double()> systemTime, std::shared_ptr<Data> data = std::make_shared<Data>())
		: now_(std::move(systemTime)), data_(std::move(data))
	{
	}

	void setCD(const Value &key, double beginTime, double length) { (*data_)[key] = {beginTime, length}; }
	void resetCD(const Value &key) { data_->erase(key); }
	bool inCD(const Value &key) // forgets one that has run out
	{
		if (getCDRemainTime(key) > 0)
			return true;
		resetCD(key);
		return false;
	}
	double getCD(const Value &key) const { return find(key).value_or(Cooldown()).CD; }
	std::optional<double> getCDBeginTime(const Value &key) const
	{
		auto found = find(key);
		return found ? std::optional(found->beginTime) : std::nullopt;
	}
	double getCDRemainTime(const Value &key) const
	{
		auto found = find(key);
		return found ? std::max(0.0, found->CD - (now_() - found->beginTime)) : 0;
	}

private:
	std::optional<Cooldown> find(const Value &key) const
	{
		auto found = data_->find(key);
		return found == data_->end() ? std::nullopt : std::optional(found->second);
	}

	std::function<double()> now_;
	std::shared_ptr<Data> data_;
};

} // namespace game
