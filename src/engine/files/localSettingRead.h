#pragma once

#include "engine/base/Value.h"

namespace engine {

// Small values that stay on the device: switches, choices, what was already shown.
//
// Each is a boolean, number, text or table and comes back as the same kind. What is set is on disk when
// setItem returns. The helpers that add a player's or an account's prefix stand above it.
class localSettingRead {
public:
	// Below the writable folder. Registers itself for localSettings().
	explicit localSettingRead(std::string_view file = "localSetting.json");
	~localSettingRead();
	localSettingRead(const localSettingRead &) = delete;
	localSettingRead &operator=(const localSettingRead &) = delete;

	static constexpr const char *splitString = "_"; // between a prefix with its id and the key

	Value getItem(std::string_view key) const;              // nothing when it was never set or was cleared
	void setItem(std::string_view key, const Value &value); // Value() removes it
	void clear();

private:
	void save();

	std::string file_;
	Value items_ = Value::table();
	localSettingRead *former_;
	bool isKept_ = true;  // false: the file can't be read now and isn't written over
	bool isSaved_ = true; // false: there was no room; the next change and the end try again
};

localSettingRead &localSettings();

} // namespace engine
