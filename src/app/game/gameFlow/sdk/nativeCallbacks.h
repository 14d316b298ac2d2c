#pragma once

#include "engine/base/Value.h"

#include <string>

namespace game {

// Functions that the platform's own classes call by their names, on the game's thread. Each enters itself:
//	const NativeCallback shown{"userSDKManager_popSelectAvatarMenuSuccess", [](const Value &argument) { ... }};
struct NativeCallback {
	NativeCallback(const std::string &name, void (*function)(const Value &argument));
	static bool exists(const std::string &name);
	static void call(const std::string &name, const Value &argument = {}); // an unknown one is reported
};

} // namespace game
