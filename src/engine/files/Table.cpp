#include "engine/files/Table.h"

#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <charconv>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>

namespace engine {

namespace {

Value idOf(const Value &key)
{
	std::string_view text = key.text();
	int64_t number = 0;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	return error == std::errc() && end == text.data() + text.size() ? Value(number) : key;
}

// What has been read ahead and nobody has asked for yet.
struct Ready {
	std::mutex mutex;
	std::multimap<std::string, Value> tables;
};
Ready &ready()
{
	static Ready all;
	return all;
}

Value readNow(const std::string &name)
{
	std::vector<std::string> sources;
	if (files().isFileExist(name + ".json"))
		sources.push_back(name + ".json");
	for (auto &entry : files().list(name))
		if (!entry.isFolder && entry.name.ends_with(".json"))
			sources.push_back(name + "/" + entry.name);
	if (sources.empty())
		throw UnreadableTable(name + ": no such table");

	Value rows = Value::table(), whose = Value::table();
	for (const std::string &source : sources) {
		auto read = Json::decode(files().read(source));
		if (!read)
			throw UnreadableTable(source + ": " + read.error);
		if (!read.value.isTable())
			throw UnreadableTable(source + ": is not a table");
		for (auto [key, row] : read.value.entries()) {
			Value id = idOf(key);
			if (whose.has(id))
				throw UnreadableTable(source + " and " + whose[id].toText() + " both have row " + key.toText());
			whose.set(id, source);
			rows.set(id, row);
		}
	}
	return rows;
}

} // namespace

Value readTable(const std::string &name)
{
	Ready &from = ready();
	std::unique_lock lock(from.mutex);
	if (auto found = from.tables.find(name); found != from.tables.end())
		return from.tables.extract(found).mapped();
	lock.unlock();
	return readNow(name);
}

std::vector<std::string> tablesIn(const std::string &folder)
{
	std::set<std::string> names; // a table may be a file and a folder
	for (auto &entry : files().list(folder))
		if (entry.isFolder || entry.name.ends_with(".json"))
			names.insert(folder + "/" + entry.name.substr(0, entry.name.size() - (entry.isFolder ? 0 : 5)));
	return {names.begin(), names.end()};
}

TablesAhead::TablesAhead(std::vector<std::string> folders) : thread_([this, folders = std::move(folders)] { read(folders); }) {}

TablesAhead::~TablesAhead()
{
	isEnding_ = true;
	thread_.join();
	forget();
}

void TablesAhead::forget()
{
	std::lock_guard lock(ready().mutex);
	ready().tables.clear();
}

void TablesAhead::read(const std::vector<std::string> &folders)
{
	for (const std::string &folder : folders)
		for (const std::string &name : tablesIn(folder))
			try {
				if (isEnding_)
					return;
				Value table = readNow(name);
				std::lock_guard lock(ready().mutex);
				ready().tables.emplace(name, std::move(table));
			} catch (const std::exception &) {
				continue; // who asks for it is told what is wrong
			}
}

} // namespace engine
