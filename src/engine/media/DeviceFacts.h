#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Value.h"

#include <functional>
#include <optional>
#include <string>

namespace engine {

// What the machine tells of itself, and the functions that its platform offers.
//
// A phone's build sets the platform and callNative; tests do so too, to see what the game does there.
class DeviceFacts {
public:
	DeviceFacts(); // registers itself for device()
	~DeviceFacts();
	DeviceFacts(const DeviceFacts &) = delete;
	DeviceFacts &operator=(const DeviceFacts &) = delete;

	std::string platform = "desktop"; // or "android", "ios"
	bool isDesktop() const { return platform == "desktop"; }
	std::string language() const; // "de", "zh-CN"; "en" when it has none

	enum Connection { none, wifi, mobile };
	Connection connection = wifi; // as the platform tells
	bool hasAddress() const;      // an IP address other than localhost's

	// In megabytes; 0 when nobody can tell.
	int64_t totalMemory() const;
	int64_t freeMemory() const;
	int64_t usedMemory() const; // by the game
	int64_t freeDisk(const std::string &folder) const;

	// How the device is held and shaken, in standard gravities: x to its right, y to its top, z out of its screen. Upright and
	// still, it is {0, -1, 0}. On a desktop the window counts as upright, and dragging it to and fro shakes it.
	Vec3 acceleration{0, -1, 0};
	void windowIsAt(Point place, double seconds); // told each frame, in points of the desktop

	// A static function of the platform's own classes, called at once. There are none on the desktop.
	struct Native {
		bool ok = false;
		Value value = {};
	};
	std::function<Native(const std::string &className, const std::string &method, const Value &arguments)> native;
	Native callNative(const std::string &className, const std::string &method, const Value &arguments = {}) const
	{
		return native ? native(className, method, arguments) : Native();
	}

private:
	DeviceFacts *former_;
	std::optional<Point> window_;
	Point speed_; // of the window
};

DeviceFacts &device();

} // namespace engine
