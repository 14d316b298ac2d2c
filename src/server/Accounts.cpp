#include "server/Accounts.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/StoredText.h"
#include "engine/files/Table.h"
#include "server/formerFiles.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace server {

using engine::files;
using engine::Json;

namespace {

constexpr const char *aside = "broken "; // before the names of records that nobody can read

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
	: now_(std::move(now)), store_(folder), problem_(store_.problem())
{
	Value settings;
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
	std::map<int64_t, Stored> all;
	if (problem_.empty())
		all = readAll(folder);
	if (!problem_.empty()) {
		engine::reportOnce(problem_, "server: nobody can be let in: " + problem_);
		settings = Value::table();
		all.clear();
	}
	world_ = std::make_unique<World>(settings, all[0], now_);
	all.erase(0);
	for (auto &[uid, kept] : all) { // everybody is in the world, also while away
		std::string account = kept[{uid, "account"}].toText();
		if (kept.contains({uid, "lord"}))
			add(uid, account, kept);
		else
			broken_[account].uid = uid;
	}
}

// By owner. What can't be read harms its owner alone, and is kept under another name.
std::map<int64_t, Accounts::Stored> Accounts::readAll(const std::string &folder)
{
	Store::Texts texts = store_.takeAll();
	if (FormerFiles former(folder); !texts.empty()) {
		former.moveAway(); // not at the start that takes them over: a power cut could still cost the new database
	} else if (!former.names.empty()) {
		former.read();
		problem_ = former.problem;
		texts = former.records;
		store_.save(texts);
	}
	std::map<int64_t, Stored> all;
	std::set<RecordName> broken;
	for (auto &[name, text] : texts) {
		lastUid_ = std::max(lastUid_, name.owner);
		if (name.state.starts_with(aside))
			continue;
		auto read = Json::decode(text);
		all[name.owner][name] = Json::fromStored(read.value);
		if (!read)
			broken.insert(name);
	}
	Store::Texts moved;
	auto setAside = [&](const RecordName &name) {
		moved[{name.owner, aside + std::to_string(now_()) + " " + name.state, name.key}] = texts[name];
		moved[name] = "";
		all[name.owner].erase(name);
	};
	for (const RecordName &name : broken) {
		engine::log("server: what is kept of " + std::to_string(name.owner) + " is broken: " + name.state);
		if (name.owner)
			for (auto &[other, content] : Stored(all[name.owner]))
				if (other.state != "account")
					setAside(other);
		if (!moved.contains(name))
			setAside(name);
	}
	if (!moved.empty())
		store_.save(moved);
	return all;
}

Accounts::Entry Accounts::enter(const std::string &account)
{
	std::string digest = engine::md5("account " + account);
	if (auto known = players_.find(digest); known != players_.end())
		return {known->second};
	auto broken = broken_.find(digest);
	if (broken != broken_.end() && !std::exchange(broken->second.isTold, true))
		return {.error = "KINGDOM_BROKEN"};
	auto player = add(broken != broken_.end() ? broken->second.uid : ++lastUid_, digest, {});
	if (player->lord_->nickname.empty())
		player->lord_->nickname = nameOf(account);
	player->lord_->nickname = world_->freeName(*player->lord_);
	for (const char *part : {"account", "lord", "things"})
		world_->changes().add({player->uid(), part});
	return {player};
}

std::shared_ptr<Player> Accounts::add(int64_t uid, const std::string &account, const Stored &kept)
{
	auto player = players_[account] = std::make_shared<Player>(*world_, uid, account, withTimes(start_, now_()), kept);
	world_->enter(player);
	return player;
}

void Accounts::save()
{
	Store::Texts texts;
	if (problem_.empty())
		for (const RecordName &name : world_->changes().take()) {
			Value record = world_->recordOf(name);
			texts[name] = record ? engine::storedText(record) : "";
		}
	store_.save(std::move(texts));
}

} // namespace server
