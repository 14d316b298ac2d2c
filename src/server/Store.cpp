#include "server/Store.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/LastingFile.h"
#include "engine/files/StoredText.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>

namespace server {

using engine::files;
using engine::Json;

namespace {

constexpr const char *next = ".next"; // of older versions

std::string journal(int number)
{
	return "saving" + std::to_string(number) + ".json";
}

// The journals first, so that a power cut finds either the files as they were or all that is to come. Without them nothing can be
// taken up again, so they go last.
engine::FileResult putInPlace(const std::string &folder, const std::vector<std::string> &journals,
							  const std::map<std::string, std::shared_ptr<const std::string>> &texts,
							  const std::function<std::string(const std::string &)> &obstacle)
{
	engine::FileResult result;
	auto step = [&](const std::string &path, const auto &act) {
		if (std::string problem = result && obstacle ? obstacle(path) : ""; !problem.empty())
			result = {path + ": " + problem};
		if (result)
			result = act(path);
	};
	for (auto &journal : journals)
		step(journal, engine::syncToDisk);
	step(folder, engine::syncToDisk);
	for (auto &[name, text] : texts)
		step(folder + name, [&text = *text](const std::string &path) { return engine::writeToDisk(path, text); });
	step(folder, engine::syncToDisk);
	for (auto &journal : journals)
		step(journal, [](const std::string &path) -> engine::FileResult {
			std::error_code problem;
			std::filesystem::remove(path, problem);
			return {problem ? path + ": " + problem.message() : ""};
		});
	return result;
}

} // namespace

Store::Store(std::string folder) : folder_(std::move(folder)), lock_(folder_)
{
	if (lock_.isTaken())
		problem_ = folder_ + " is in use by another program";
	else
		recover();
}

Store::~Store()
{
	settled();
	settle();
	settled();
}

// What a program has left that died while it saved. After a power cut the latest journals may be broken: what they tell is lost,
// and with it all that came later.
void Store::recover()
{
	recoverOlder();
	if (!problem_.empty())
		return;
	std::map<int, std::string> left;
	for (const std::string &name : names())
		if (int number = 0; std::sscanf(name.c_str(), "saving%d", &number) == 1 && name == journal(number))
			left[number] = name;
	bool isWhole = true;
	for (auto &[number, name] : left) {
		last_ = number;
		Found saved = isWhole ? read(name) : Found();
		if (!saved.problem.empty() && !saved.isBroken) {
			problem_ = saved.problem;
			return;
		}
		isWhole = isWhole && !saved.isBroken;
		for (auto [file, record] : saved.record.entries())
			waiting_[file.toText()] = std::make_shared<const std::string>(engine::storedText(record, true));
		journals_.push_back(folder_ + name);
	}
	if (!isWhole)
		engine::log("server: the machine has stopped while it saved; the last moments are lost");
	settle();
	settled();
	if (!journals_.empty() && problem_.empty())
		problem_ = "what was saved last can't be put in its place";
	if (problem_.empty())
		for (const std::string &name : names())
			if (name.ends_with(next) || name.find(".json.new") != name.npos) // written halfway, or without the others
				files().remove(folder_ + name);
}

// Older versions had a single journal: with the files themselves, or with the names of those that wait beside the old ones.
void Store::recoverOlder()
{
	std::string name = "saving.json";
	Found left = read(name);
	if (left.isBroken)
		setAside(name);
	else if (!left.problem.empty())
		problem_ = left.problem;
	bool isWhole = true;
	for (auto [file, content] : left.record.entries()) {
		std::string path = folder_ + file.toText();
		if (content.isText())
			isWhole = isWhole && isDone(files().write(path, content.text()));
		else if (files().isFileExist(path + next)) // else it is there already
			isWhole = isWhole && isDone(files().rename(path + next, path));
	}
	if (isWhole && left.record)
		isWhole = isDone(files().remove(folder_ + name));
	if (!isWhole && problem_.empty())
		problem_ = "what was saved last can't be put in its place";
}

Store::Found Store::read(const std::string &name)
{
	engine::FileUtils::Content content{.isThere = true};
	if (auto waits = waiting_.find(name); waits != waiting_.end())
		content.text = *waits->second;
	else
		content = files().load(folder_ + name);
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
	Texts changed;
	std::map<std::string, size_t> hashes;
	size_t length = 2;
	for (auto &[name, record] : records) {
		std::string text = engine::storedText(record, true);
		size_t hash = std::hash<std::string>()(text);
		if (auto known = saved_.find(name); known != saved_.end() && known->second == hash)
			continue;
		length += text.size() + name.size() + 8;
		hashes[name] = hash;
		changed[name] = std::make_shared<const std::string>(std::move(text));
	}
	if (!changed.empty()) {
		std::string content = "{"; // a record of records
		content.reserve(length);
		for (auto &[name, text] : changed)
			content.append(content.size() > 1 ? "," : "").append(Json::encode(name)).append(":").append(*text);
		std::string path = folder_ + journal(last_ + 1);
		if (!isDone(files().write(path, content += "}")))
			return false;
		last_++;
		journals_.push_back(path);
		for (auto &[name, text] : changed) {
			saved_[name] = hashes[name];
			waiting_[name] = text;
		}
	}
	constexpr auto pause = std::chrono::seconds(10); // while the disk is busy, the game's own writing takes longer, too
	if (auto now = std::chrono::steady_clock::now(); now >= settled_ + pause) {
		settled_ = now;
		settle();
	}
	return true;
}

void Store::settle()
{
	if (settling_.result.valid()) {
		if (settling_.result.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
			return;
		settled();
	}
	if (journals_.empty())
		return;
	settling_.texts = waiting_;
	settling_.journals = journals_.size();
	settling_.result = std::async(std::launch::async, putInPlace, folder_, journals_, settling_.texts, files().obstacle);
}

// Waits for what is being put in place. What has changed meanwhile waits for the next time.
void Store::settled()
{
	Settling done = std::exchange(settling_, {});
	if (!done.result.valid() || !isDone(done.result.get()))
		return;
	for (auto &[name, text] : done.texts)
		if (auto waits = waiting_.find(name); waits->second == text)
			waiting_.erase(waits);
	journals_.erase(journals_.begin(), journals_.begin() + std::ptrdiff_t(done.journals));
}

bool Store::isDone(const engine::FileResult &result)
{
	if (!result)
		engine::reportOnce(result.error, "server: not saved: " + result.error);
	return bool(result);
}

} // namespace server
