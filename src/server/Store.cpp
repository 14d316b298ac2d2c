#include "server/Store.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/StoredText.h"

#include <functional>

namespace server {

using engine::files;
using engine::Json;

static constexpr const char *journalName = "saving.json", *next = ".next";

Store::Store(std::string folder) : folder_(std::move(folder)), lock_(folder_)
{
	if (lock_.isTaken())
		problem_ = folder_ + " is in use by another program";
	else
		recover();
}

// What a program has left that died while it saved.
void Store::recover()
{
	Found left = read(journalName);
	if (left.isBroken)
		setAside(journalName);
	else if (!left.problem.empty())
		problem_ = left.problem;
	bool isWhole = true;
	for (auto [name, content] : left.record.entries())
		if (content.isText()) // the journal of older versions has the files themselves
			isWhole = isWhole && isDone(files().write(folder_ + name.toText(), content.text()));
		else
			journal_[name.toText()] = 0;
	if (problem_.empty() && (!isWhole || (left.record && !finish())))
		problem_ = "what was saved last can't be put in its place";
	if (problem_.empty())
		for (const std::string &name : names())
			if (name.ends_with(next) || name.find(".json.new") != name.npos) // written halfway, or without the others
				files().remove(folder_ + name);
}

Store::Found Store::read(const std::string &name)
{
	auto content = files().load(folder_ + name);
	if (!content.isThere || !content.error.empty())
		return {.problem = content.error};
	auto read = Json::decode(content.text);
	if (!read || !read.value.isTable())
		return {.problem = folder_ + name + ": " + (read ? "is no record" : read.error), .isBroken = true};
	saved_[name] = std::hash<std::string>()(content.text);
	return {.record = Json::fromStored(read.value)};
}

std::string Store::setAside(const std::string &name)
{
	std::string other = name + ".broken";
	for (int i = 2; files().isFileExist(folder_ + other); i++)
		other = name + ".broken" + std::to_string(i);
	auto moved = files().rename(folder_ + name, folder_ + other);
	engine::log("server: " + folder_ + name + " is broken and " +
				(moved ? "kept as " + other : "can't be set aside: " + moved.error));
	return other;
}

std::vector<std::string> Store::names() const
{
	std::vector<std::string> names;
	for (auto &entry : files().list(folder_))
		names.push_back(entry.name);
	return names;
}

bool Store::save(const std::map<std::string, Value> &records)
{
	if (!journal_.empty() && !finish())
		return false;
	std::map<std::string, std::string> changed;
	for (auto &[name, record] : records) {
		std::string text = engine::storedText(record, true);
		auto known = saved_.find(name);
		if (known == saved_.end() || known->second != std::hash<std::string>()(text))
			changed[name] = std::move(text);
	}
	if (changed.empty())
		return true;
	if (changed.size() == 1) { // a single file is whole by itself
		auto &[name, text] = *changed.begin();
		if (!isDone(files().write(folder_ + name, text)))
			return false;
		saved_[name] = std::hash<std::string>()(text);
		return true;
	}
	Value names = Value::table();
	std::map<std::string, size_t> written;
	for (auto &[name, text] : changed) {
		if (!isDone(files().write(folder_ + name + next, text)))
			return false;
		names.set(name, true);
		written[name] = std::hash<std::string>()(text);
	}
	if (!isDone(files().write(folder_ + journalName, Json::encode(names))))
		return false;
	journal_ = std::move(written);
	return finish();
}

bool Store::finish()
{
	for (auto &[name, content] : journal_) {
		std::string beside = folder_ + name + next;
		if (files().isFileExist(beside) && !isDone(files().rename(beside, folder_ + name))) // else it is there already
			return false;
		saved_[name] = content;
	}
	if (!isDone(files().remove(folder_ + journalName)))
		return false;
	journal_.clear();
	return true;
}

bool Store::isDone(const engine::FileResult &result)
{
	if (!result)
		engine::reportOnce(result.error, "server: not saved: " + result.error);
	return bool(result);
}

} // namespace server
