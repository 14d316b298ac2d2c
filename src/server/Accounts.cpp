#include "server/Accounts.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/Table.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace server {

using engine::files;
using engine::Json;

namespace {

constexpr int64_t firstUid = 1000003;

// "@now+3600" in a table of the start is a moment: an hour after the account was made.
Value withTimes(const Value &value, int64_t now)
{
	if (value.isText() && value.text().starts_with("@now")) {
		std::string_view offset = value.text().substr(4);
		offset.remove_prefix(offset.starts_with('+'));
		int64_t seconds = 0;
		std::from_chars(offset.data(), offset.data() + offset.size(), seconds);
		return now + seconds;
	}
	if (!value.isTable() && !value.isList())
		return value;
	Value copy = value.isList() ? Value::list() : Value::table();
	for (auto [key, entry] : value.entries())
		copy.set(key, withTimes(entry, now));
	return copy;
}

// An account's file is called by an MD5 digest.
bool isAccount(const std::string &file)
{
	return file.size() == 37 && file.ends_with(".json");
}

// A new lord is called as he has logged in.
std::string nameOf(const std::string &account)
{
	constexpr size_t longest = 16; // bytes; a sign isn't cut in two
	size_t end = std::min(longest, account.size());
	while (end < account.size() && end > 0 && (static_cast<unsigned char>(account[end]) & 0xc0) == 0x80)
		end--;
	return account.substr(0, end);
}

} // namespace

Accounts::Accounts(std::string folder, std::function<int64_t()> now, const std::string &kingdom)
	: now_(std::move(now)), store_(std::move(folder)), problem_(store_.problem())
{
	Value settings, kept;
	try {
		start_ = engine::readTable("server/start");
		if (!kingdom.empty())
			for (auto [state, content] : engine::readTable("server/kingdoms/" + kingdom).entries())
				start_.set(state, Json::fromStored(content));
		auto content = files().load("server/world.json");
		auto read = Json::decode(content.text);
		if (!read)
			throw std::runtime_error("server/world.json: " + (content.error.empty() ? read.error : content.error));
		settings = read.value;
	} catch (const std::exception &error) {
		problem_ = error.what();
	}
	if (problem_.empty()) {
		readList();
		kept = readWorld("kingdom.json");
	}
	if (!problem_.empty()) {
		engine::reportOnce(problem_, "server: nobody can be let in: " + problem_);
		settings = kept = {};
	}
	settings = settings ? settings : Value::table();
	settings.set("born", list_.born);
	world_ = std::make_unique<World>(settings, kept, now_);
	for (size_t i = 0; problem_.empty() && i < list_.names.size(); i++) // everybody is in the world, also while away
		if (Value stored = store_.read(list_.names[i]).record)
			add(list_.names[i], stored);
}

Value Accounts::readWorld(const std::string &name)
{
	Store::Found found = store_.read(name);
	if (found.isBroken)
		store_.setAside(name);
	else if (!found.problem.empty())
		problem_ = found.problem;
	return found.record;
}

// Without its file the list is put together from the accounts, whose places tell their uids.
void Accounts::readList()
{
	list_ = engine::fromRecord<List>(readWorld("world.json"));
	if (list_.born || !problem_.empty())
		return;
	list_.born = now_();
	for (const std::string &file : store_.names()) {
		if (!isAccount(file))
			continue;
		Store::Found found = store_.read(file);
		if (!found.problem.empty() && !found.isBroken) { // whose place is it?
			problem_ = found.problem;
			return;
		}
		auto place = static_cast<size_t>(std::clamp<int64_t>(found.record["lord"]["uid"].toWhole() - firstUid, 0, 100'000));
		list_.names.resize(std::max(list_.names.size(), place + 1));
		std::string &free = list_.names[place];
		free.empty() ? void(free = file) : list_.names.push_back(file);
	}
}

std::string Accounts::fileOf(const std::string &account) const
{
	return engine::md5("account " + account) + ".json";
}

Accounts::Entry Accounts::enter(const std::string &account)
{
	std::string file = fileOf(account);
	if (auto known = players_.find(file); known != players_.end())
		return {known->second};
	Store::Found found = store_.read(file);
	if (found.isBroken) {
		store_.setAside(file);
		return {.error = "KINGDOM_BROKEN"};
	}
	if (!found.problem.empty()) {
		engine::log("server: a kingdom can't be read: " + found.problem);
		return {.error = "KINGDOM_UNREADABLE"};
	}
	if (std::find(list_.names.begin(), list_.names.end(), file) == list_.names.end())
		list_.names.push_back(file);
	auto player = add(file, found.record);
	if (!found.record) {
		if (player->lord_->nickname.empty())
			player->lord_->nickname = nameOf(account);
		player->lord_->nickname = world_->freeName(*player->lord_);
	}
	world_->changed(player->uid());
	return {player};
}

std::shared_ptr<Player> Accounts::add(const std::string &file, const Value &stored)
{
	auto player = players_[file] = std::make_shared<Player>();
	player->file_ = file;
	player->world_ = world_.get();
	player->start_ = withTimes(start_, now_());
	const Value &from = stored ? stored : player->start_["account"];
	engine::readRecord(from["lord"], *player->lord_);
	engine::readRecord(from["kept"], player->kept_);
	auto place = std::find(list_.names.begin(), list_.names.end(), file) - list_.names.begin();
	player->lord_->uid = firstUid + place;
	player->lord_->isRobot = false;
	world_->enter(player);
	return player;
}

bool Accounts::saveChanged()
{
	unsaved_.merge(world_->takeChanged());
	if (!problem_.empty())
		return true;
	std::map<std::string, Value> records;
	if (savedNames_ != list_.names.size())
		records["world.json"] = engine::toRecord(list_);
	for (int64_t uid : unsaved_)
		if (Player *player = world_->player(uid))
			records[player->file_] =
				Value::table({{"lord", engine::toRecord(*player->lord_)}, {"kept", engine::toRecord(player->kept_)}});
		else
			records["kingdom.json"] = world_->toRecord();
	if (!store_.save(records))
		return false;
	unsaved_.clear();
	savedNames_ = list_.names.size();
	return true;
}

} // namespace server
