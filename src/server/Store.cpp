#include "server/Store.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <functional>

namespace server {

using engine::files;
using engine::Json;

static constexpr const char *journalName = "saving.json";

Store::Store(std::string folder) : folder_(std::move(folder)), lock_(folder_)
{
	if (lock_.isTaken()) {
		problem_ = folder_ + " is in use by another program";
		return;
	}
	for (const std::string &name : names())
		if (name.find(".json.new") != name.npos) // written halfway by a program that died
			files().remove(folder_ + name);
	Found left = read(journalName);
	if (left.isBroken)
		setAside(journalName);
	else if (!left.problem.empty())
		problem_ = left.problem;
	for (auto [name, text] : left.record.entries())
		journal_[name.toText()] = text.toText();
	isJournalKept_ = bool(left.record);
	if (!finish())
		problem_ = "what was saved last can't be put in its place";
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
	for (auto &[name, record] : records) {
		std::string text = Json::encode(Json::toStored(record), true);
		auto known = saved_.find(name);
		if (journal_.contains(name) || known == saved_.end() || known->second != std::hash<std::string>()(text))
			journal_[name] = std::move(text);
	}
	if (journal_.size() > 1 || isJournalKept_) { // a single file is whole by itself
		Value texts = Value::table();
		for (auto &[name, text] : journal_)
			texts.set(name, text);
		if (!write(journalName, Json::encode(texts)))
			return false;
		isJournalKept_ = true;
	}
	return finish();
}

bool Store::finish()
{
	for (auto &[name, text] : journal_)
		if (!write(name, text))
			return false;
	if (isJournalKept_ && !files().remove(folder_ + journalName))
		return false;
	isJournalKept_ = false;
	for (auto &[name, text] : journal_)
		saved_[name] = std::hash<std::string>()(text);
	journal_.clear();
	return true;
}

bool Store::write(const std::string &name, const std::string &text)
{
	auto written = files().write(folder_ + name, text);
	if (!written)
		engine::reportOnce(written.error, "server: not saved: " + written.error);
	return bool(written);
}

} // namespace server
