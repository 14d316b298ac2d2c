#include "server/Accounts.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <charconv>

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

// Nothing when there is no such file; a broken one is put aside, so that it isn't overwritten.
Value readStored(const std::string &file)
{
	std::string text = files().read(file);
	if (text.empty())
		return {};
	auto read = Json::decode(text);
	if (!read) {
		engine::log("server: an account can't be read and starts anew, the old one is kept as " + file +
					".broken: " + read.error);
		files().rename(file, file + ".broken");
	}
	return Json::fromStored(read.value);
}

void writeStored(const std::string &file, const Value &value)
{
	if (auto written = files().write(file, Json::encode(Json::toStored(value), true)); !written)
		engine::log("server: not saved: " + written.error);
}

} // namespace

Accounts::Accounts(std::string folder, std::function<int64_t()> now) : folder_(std::move(folder)), now_(std::move(now))
{
	start_ = readOrEmpty("server/start");
	list_ = engine::fromRecord<List>(readStored(folder_ + "world.json"));
	if (!list_.born) {
		list_.born = now_();
		saveList();
	}
	auto settings = Json::decode(files().read("server/world.json"));
	if (!settings)
		engine::log("server: server/world.json: " + settings.error);
	settings.value.set("born", list_.born);
	world_ = std::make_unique<World>(settings.value, readStored(folder_ + "kingdom.json"), now_);
	for (size_t i = 0; i < list_.names.size(); i++) // everybody is in the world, also while away
		if (Value stored = readStored(folder_ + list_.names[i]))
			enter(list_.names[i], stored);
}

std::string Accounts::fileOf(const std::string &account) const
{
	return engine::md5("account " + account) + ".json";
}

void Accounts::saveList() const
{
	writeStored(folder_ + "world.json", engine::toRecord(list_));
}

std::shared_ptr<Player> Accounts::player(const std::string &account)
{
	std::string file = fileOf(account);
	if (auto known = players_.find(file); known != players_.end())
		return known->second;
	Value stored = readStored(folder_ + file);
	bool isNew = !stored;
	if (std::find(list_.names.begin(), list_.names.end(), file) == list_.names.end()) {
		list_.names.push_back(file);
		saveList();
	}
	auto player = enter(file, stored);
	if (isNew) {
		player->lord_->nickname = world_->freeName(*player->lord_);
		save(*player);
	}
	return player;
}

std::shared_ptr<Player> Accounts::enter(const std::string &file, const Value &stored)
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

void Accounts::save(const Player &player) const
{
	writeStored(folder_ + player.file_,
				Value::table({{"lord", engine::toRecord(*player.lord_)}, {"kept", engine::toRecord(player.kept_)}}));
}

void Accounts::saveChanged()
{
	for (int64_t uid : world_->takeChanged())
		if (Player *player = world_->player(uid))
			save(*player);
		else
			writeStored(folder_ + "kingdom.json", world_->toRecord());
}

} // namespace server
