#include "engine/files/Table.h"

#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <charconv>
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

} // namespace

Value readTable(const std::string &name)
{
	std::vector<std::string> sources;
	if (files().isFileExist(name + ".json"))
		sources.push_back(name + ".json");
	for (auto &entry : files().list(name))
		if (!entry.isFolder && entry.name.ends_with(".json"))
			sources.push_back(name + "/" + entry.name);
	if (sources.empty())
		throw std::runtime_error(name + ": no such table");

	Value rows = Value::table(), whose = Value::table();
	for (const std::string &source : sources) {
		auto read = Json::decode(files().read(source));
		if (!read)
			throw std::runtime_error(source + ": " + read.error);
		if (!read.value.isTable())
			throw std::runtime_error(source + ": is not a table");
		for (auto [key, row] : read.value.entries()) {
			Value id = idOf(key);
			if (whose.has(id))
				throw std::runtime_error(source + " and " + whose[id].toText() + " both have row " + key.toText());
			whose.set(id, source);
			rows.set(id, row);
		}
	}
	return rows;
}

} // namespace engine
