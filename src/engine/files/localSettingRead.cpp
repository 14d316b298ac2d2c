#include "engine/files/localSettingRead.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <stdexcept>

namespace engine {

namespace {

localSettingRead *current = nullptr; // the client's; it sets and clears it

// JSON has only texts as keys: other tables go as {"$pairs": [[key, value], ...]}.
constexpr const char *pairsKey = "$pairs";

bool needsPairs(const Value &table)
{
	for (auto [key, value] : table.entries())
		if (!key.isText() || key.text() == pairsKey)
			return true;
	return false;
}

Value toStored(const Value &value)
{
	if (value.isList()) {
		Value list = Value::list();
		for (const Value &item : value.items())
			list.push(toStored(item));
		return list;
	}
	if (!value.isTable())
		return value;
	bool pairs = needsPairs(value);
	Value stored = pairs ? Value::list() : Value::table();
	for (auto [key, entry] : value.entries()) {
		if (pairs)
			stored.push(Value::list({key, toStored(entry)}));
		else
			stored.set(key, toStored(entry));
	}
	return pairs ? Value::table({{pairsKey, stored}}) : stored;
}

Value fromStored(const Value &stored)
{
	if (!stored.isList() && !stored.isTable())
		return stored;
	Value value = stored.isList() ? Value::list() : Value::table();
	if (const Value &pairs = stored[pairsKey]; pairs.isList()) {
		for (const Value &pair : pairs.items())
			value.set(pair.at(1), fromStored(pair.at(2)));
	} else if (stored.isList()) {
		for (const Value &item : stored.items())
			value.push(fromStored(item));
	} else {
		for (auto [key, entry] : stored.entries())
			value.set(key, fromStored(entry));
	}
	return value;
}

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
	std::string text = files().read(file_);
	if (text.empty())
		return;
	auto stored = Json::decode(text);
	if (stored && stored.value.isTable()) {
		items_ = fromStored(stored.value);
		return;
	}
	log("settings can't be read and start anew, the old ones are kept as " + file_ + ".broken: " + stored.error);
	files().rename(file_, file_ + ".broken");
}

localSettingRead::~localSettingRead()
{
	if (current == this)
		current = former_;
}

Value localSettingRead::getItem(std::string_view key) const { return items_[key].clone(); }

void localSettingRead::setItem(std::string_view key, const Value &value)
{
	const Value &old = items_[key];
	if (old.kind() == value.kind() && old == value)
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
	if (auto written = files().write(file_, Json::encode(toStored(items_), true)); !written)
		log("settings are not saved: " + written.error);
}

} // namespace engine
