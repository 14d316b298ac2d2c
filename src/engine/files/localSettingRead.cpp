#include "engine/files/localSettingRead.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/StoredText.h"

#include <stdexcept>

namespace engine {

namespace {

localSettingRead *current = nullptr; // the client's; it sets and clears it

} // namespace

localSettingRead &localSettings()
{
	if (!current)
		throw std::logic_error("no local settings yet");
	return *current;
}

localSettingRead::localSettingRead(std::string_view file) : file_(files().writablePath() + std::string(file)), former_(current)
{
	current = this;
	auto content = files().load(file_);
	if (!content.isThere)
		return;
	if (!content.error.empty()) {
		reportTrouble("settings can't be read and are left as they are: " + content.error);
		isKept_ = false;
		return;
	}
	auto stored = Json::decode(content.text);
	if (stored && stored.value.isTable()) {
		items_ = Json::fromStored(stored.value);
		return;
	}
	reportTrouble("settings can't be read and start anew, the old ones are kept as " + file_ + ".broken: " + stored.error);
	files().rename(file_, file_ + ".broken");
}

localSettingRead::~localSettingRead()
{
	if (!isSaved_)
		save();
	if (current == this)
		current = former_;
}

Value localSettingRead::getItem(std::string_view key) const
{
	return items_[key].clone();
}

void localSettingRead::setItem(std::string_view key, const Value &value)
{
	const Value &old = items_[key];
	if (isSaved_ && old.kind() == value.kind() && old == value)
		return;
	items_.set(key, value.clone());
	save();
}

void localSettingRead::clear()
{
	items_ = Value::table();
	save();
}

void localSettingRead::save()
{
	if (!isKept_)
		return;
	auto written = files().write(file_, storedText(items_, true));
	isSaved_ = bool(written);
	if (!written)
		reportTrouble("settings are not saved: " + written.error);
}

} // namespace engine
