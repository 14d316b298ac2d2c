#pragma once

#include <chrono>
#include <map>
#include <string>
#include <string_view>

namespace engine {

// For developers: how long named pieces of the game's work take. Measured only while somebody looks.
struct Zones {
	struct Times {
		int count = 0;
		double sum = 0, longest = 0; // seconds
		std::string slowest;         // what the longest was about, if it told
	};
	bool isOn = false;
	std::map<std::string_view, Times> times; // since they were cleared last
};
Zones &zones(); // of the game's thread

// Measures the rest of the block that it stands in:
//
//	Zone zone("BattlePlayer:PlayAction");
class Zone {
public:
	explicit Zone(const char *name, std::string_view about = {}) : name_(zones().isOn ? name : nullptr)
	{
		if (!name_)
			return;
		about_ = about;
		began_ = Clock::now();
	}
	~Zone()
	{
		if (name_)
			end();
	}
	Zone(const Zone &) = delete;

private:
	using Clock = std::chrono::steady_clock;
	void end() const;
	const char *name_;
	std::string about_;
	Clock::time_point began_;
};

} // namespace engine
