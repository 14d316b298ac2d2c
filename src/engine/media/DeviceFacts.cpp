#include "engine/media/DeviceFacts.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <stdexcept>
#include <sys/socket.h>

namespace engine {

namespace {

DeviceFacts *current = nullptr;

// A line of one of the kernel's lists, "MemTotal:  16318480 kB", in megabytes.
int64_t megabytes(const char *list, std::string_view name)
{
	std::ifstream file(list);
	for (std::string line; std::getline(file, line);)
		if (line.starts_with(name))
			return std::strtoll(line.c_str() + name.size(), nullptr, 10) / 1024;
	return 0;
}

} // namespace

DeviceFacts &device()
{
	if (!current)
		throw std::logic_error("no DeviceFacts yet");
	return *current;
}

DeviceFacts::DeviceFacts() : former_(current)
{
	current = this;
}

DeviceFacts::~DeviceFacts()
{
	if (current == this)
		current = former_;
}

int64_t DeviceFacts::totalMemory() const
{
	return megabytes("/proc/meminfo", "MemTotal:");
}
int64_t DeviceFacts::freeMemory() const
{
	return megabytes("/proc/meminfo", "MemAvailable:");
}
int64_t DeviceFacts::usedMemory() const
{
	return megabytes("/proc/self/status", "VmRSS:");
}

int64_t DeviceFacts::freeDisk(const std::string &folder) const
{
	std::error_code problem;
	auto space = std::filesystem::space(folder, problem);
	return problem ? 0 : static_cast<int64_t>(space.available >> 20);
}

bool DeviceFacts::hasAddress() const
{
	ifaddrs *all = nullptr;
	if (getifaddrs(&all) != 0)
		return true; // nobody can tell
	bool found = false;
	for (ifaddrs *one = all; one; one = one->ifa_next)
		found |= one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6) &&
				 (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
	freeifaddrs(all);
	return found;
}

void DeviceFacts::windowIsAt(Point place, double seconds)
{
	constexpr double gravity = 8000, steadied = 0.3; // a desktop tells of its windows' moves by fits and starts
	if (seconds <= 0)
		return;
	Point moved = window_ ? place - *window_ : Point(), before = speed_;
	window_ = place;
	if (moved == Point() && before == Point())
		return; // whatever else holds the device counts
	speed_ = before + (moved * (1 / seconds) - before) * steadied;
	if (speed_.length() < 1)
		speed_ = {};
	Point pull = (speed_ - before) * (1 / (seconds * gravity));
	acceleration = {pull.x, -1 + pull.y, 0};
}

// From "de_DE.UTF-8". Chinese is that of the mainland everywhere: there are no texts in the other one.
std::string DeviceFacts::language() const
{
	for (const char *name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
		const char *set = std::getenv(name);
		std::string_view locale = set ? set : "";
		std::string_view language = locale.substr(0, locale.find_first_of("_.@"));
		if (language.empty())
			continue;
		if (language == "zh")
			return "zh-CN";
		return language.size() == 2 ? std::string(language) : "en";
	}
	return "en";
}

} // namespace engine
