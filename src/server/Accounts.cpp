#include "server/Accounts.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/StoredText.h"
#include "engine/files/Table.h"
#include "engine/files/TypedText.h"
#include "server/chat.h"
#include "server/formerFiles.h"
#include "server/lordNames.h"
#include "server/teamAssist.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace server {

extern const char *const ruleFiles[]; // that came with the game, made by the build; the last one is null

using engine::files;
using engine::Json;

namespace {

constexpr const char *lordCopies = "lordCopy";         // the world's, by uid
constexpr std::string_view worldCopies = "worldCopy "; // before the names of its own records, and behind them all
constexpr const char *aside = "broken ";               // before the names of records that nobody can read
constexpr const char *damagedState = "damaged";        // of who has lost some, until he has been told
constexpr const char *beginning = "beginning";         // of each account: {"kingdom": as which it began; "": as a new lord}
constexpr const char *lostState = "lostAccounts";      // the world's, when there may have been some that nobody knows any more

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

// A new lord is called as he has logged in. The gate's field takes as many letters.
std::string lordNameOf(const std::string &account)
{
	constexpr int longest = 24;
	int letters = 0;
	auto end = std::ranges::find_if(account, [&](char byte) { return (byte & 0xc0) != 0x80 && ++letters > longest; });
	return {account.begin(), end};
}

// As which he began. Older versions haven't kept it: of the prepared lords only Mira was a patron, and nobody else could become
// one.
std::string kingdomOf(int64_t uid, const std::map<RecordName, Value> &kept)
{
	if (auto began = kept.find({uid, beginning}); began != kept.end())
		return began->second["kingdom"].toText();
	auto lord = kept.find({uid, "lord"});
	return lord != kept.end() && lord->second["vipLv"].toInt() > 0 ? "mira" : "";
}

std::string digestOf(const std::string &account)
{
	return engine::md5("account " + account);
}

// Who owns some of the world's records: private conversations, and requests for a team. Those of other states are everybody's.
std::map<std::string, std::set<int64_t>> ownersByState(const std::map<int64_t, std::map<RecordName, Value>> &all)
{
	std::map<std::string, std::set<int64_t>> owners;
	for (auto &[uid, kept] : all) {
		if (kept.contains({uid, "teamAssist"}))
			owners[assistRequests].insert(uid);
		if (auto chat = kept.find({uid, "chat"}); uid && chat != kept.end())
			for (const Value &other : chat->second["pairs"].items())
				owners[privateLines(uid, other.toWhole())].insert(uid);
	}
	return owners;
}

// The record that a copy is of; nothing: it is no copy.
std::optional<RecordName> originalOf(const RecordName &copy)
{
	if (copy.owner == 0 && copy.state == lordCopies)
		return RecordName{copy.key, "lord"};
	if (copy.owner == 0 && copy.state.starts_with(worldCopies))
		return RecordName{0, copy.state.substr(worldCopies.size()), copy.key};
	return {};
}

// So far from the record that no page of the database holds both. Nothing: it is kept once.
std::optional<RecordName> copyOf(const RecordName &name)
{
	if (name.owner)
		return name.state == "lord" ? std::optional(RecordName{0, lordCopies, name.owner}) : std::nullopt;
	if (name.state.starts_with(aside) || originalOf(name))
		return {};
	return RecordName{0, std::string(worldCopies) + name.state, name.key};
}

void addCopies(Store::Texts &texts)
{
	Store::Texts copies;
	for (auto &[name, text] : texts)
		if (auto copy = copyOf(name))
			copies[*copy] = text;
	texts.merge(copies);
}

} // namespace

Accounts::Accounts(std::string folder, std::function<int64_t()> now, const std::string &kingdom)
	: now_(std::move(now)), store_(folder), problem_(store_.problem()), kingdom_(kingdom)
{
	Value settings;
	std::map<int64_t, Stored> all;
	try {
		for (auto file = ruleFiles; *file; file++) // what a player has would be lost with its rules
			if (!files().isFileExist(*file))
				throw std::runtime_error(std::string(*file) + " is missing");
		startOf(kingdom_);
		auto content = files().load("server/world.json");
		auto read = Json::decode(content.text);
		if (!read)
			throw std::runtime_error("server/world.json: " + (content.error.empty() ? read.error : content.error));
		settings = read.value;
		if (problem_.empty())
			all = readAll(folder);
		for (auto &[uid, kept] : all)
			startOf(kingdomOf(uid, kept));
	} catch (const std::exception &error) {
		problem_ = error.what();
		areRulesBroken_ = true;
	}
	if (!problem_.empty()) {
		engine::reportOnce(problem_, "server: nobody can be let in: " + problem_);
		settings = Value::table();
		all.clear();
	}
	world_ = std::make_unique<World>(settings, all[0], now_);
	all.erase(0);
	for (auto &[uid, kept] : all) { // everybody is in the world, also while away
		std::string account = kept[{uid, "account"}].toText();
		if (!kept.contains({uid, "lord"})) {
			broken_[account].uid = uid;
			continue;
		}
		auto player = add(uid, account, kept, kingdomOf(uid, kept));
		if (kept[{uid, "lord"}]["allianceID"].toWhole() && !player->lord_->allianceID) { // what was kept of it is lost
			player->state(damagedState).set("time", now_());
			world_->changes().add({uid, "lord"}); // or the next start would tell it again
		}
	}
}

const char *Accounts::error() const
{
	if (store_.isTaken())
		return "KINGDOM_IN_USE";
	return areRulesBroken_ || problem_.empty() ? "RULES_UNREADABLE" : "KINGDOM_UNREADABLE";
}

// By owner. What can't be read harms its owner alone, and is kept under another name.
std::map<int64_t, Accounts::Stored> Accounts::readAll(const std::string &folder)
{
	Store::Texts texts = store_.takeAll();
	bool isBroken = !texts.empty() && texts.begin()->first.owner == Store::lost;
	bool isEmpty = texts.empty() || texts.rbegin()->first.owner == Store::lost; // no kingdom is left in it, or has got there yet
	FormerFiles former(folder);
	if (!isEmpty && (!isBroken || former.isTaken)) {
		former.moveAway(); // the disk was full when they were taken over
	} else if (!former.names.empty()) {
		former.read();
		problem_ = former.problem;
		if (isEmpty && former.hasAccounts() && !former.isTaken) { // so nothing has been lost
			for (auto &[gap, text] : texts)
				text.clear();
			store_.save(std::exchange(texts, {}));
		}
		texts.merge(former.records); // what the database still has is newer
		store_.save(texts);
		if (problem_.empty() && store_.isOnDisk())
			former.moveAway();
	}
	std::map<int64_t, Stored> all;
	std::set<RecordName> broken;
	for (auto &[name, text] : texts) {
		lastUid_ = std::max(lastUid_, name.owner);
		if (name.state.starts_with(aside) || originalOf(name))
			continue;
		auto read = Json::decode(text);
		all[name.owner][name] = Json::fromStored(read.value);
		if (!read)
			broken.insert(name);
	}
	Store::Texts changed;
	bool hadCopies = takeCopies(texts, all, changed, broken);
	auto setAside = [&](const RecordName &name) {
		changed[{name.owner, aside + std::to_string(now_()) + " " + name.state, name.key}] = texts[name];
		changed[name] = "";
		all[name.owner].erase(name);
	};
	for (const RecordName &name : broken) {
		engine::reportTrouble("server: what is kept of " + std::to_string(name.owner) + " is broken: " + name.state);
		setAside(name);
	}
	noteLosses(all, broken, hadCopies, changed);
	for (auto &[owner, kept] : all) // without a lord his kingdom begins anew
		if (owner && !kept.contains({owner, "lord"}))
			for (auto &[name, content] : Stored(kept))
				if (name.state != "account")
					setAside(name);
	addCopies(changed);
	if (!changed.empty())
		store_.save(changed);
	return all;
}

// What is broken or lost is taken from its copy. Then each record has one like it again; false: some of the world's had none.
bool Accounts::takeCopies(const Store::Texts &texts, std::map<int64_t, Stored> &all, Store::Texts &changed,
						  std::set<RecordName> &broken)
{
	bool isDamaged = all.contains(Store::lost), hadCopies = true;
	all.try_emplace(0); // it may have lost everything
	for (auto copy = texts.lower_bound({0}); copy != texts.end() && copy->first.owner == 0; ++copy) {
		auto name = originalOf(copy->first);
		auto kept = name ? all.find(name->owner) : all.end();
		if (kept == all.end() || (kept->second.contains(*name) && !broken.contains(*name)))
			continue;
		if (!name->owner && !kept->second.contains(*name) && !isDamaged) { // an older version has removed it
			changed[copy->first] = "";
			continue;
		}
		auto read = Json::decode(copy->second);
		if (!read) {
			hadCopies &= name->owner != 0;
			continue;
		}
		engine::reportTrouble("server: " + name->state + " of " + std::to_string(name->owner) + " is taken from its copy");
		kept->second[*name] = Json::fromStored(read.value);
		changed[*name] = copy->second;
		broken.erase(*name);
	}
	for (auto &[name, text] : texts) {
		auto copy = broken.contains(name) || changed.contains(name) ? std::nullopt : copyOf(name);
		if (!copy)
			continue;
		if (auto known = texts.find(*copy); known == texts.end() || known->second != text) {
			changed[*copy] = text;
			hadCopies &= name.owner != 0;
		}
	}
	return hadCopies;
}

// Who has lost something is told at his next login; so is whoever is unknown, for some weeks, if all that was kept of him may be
// lost.
void Accounts::noteLosses(std::map<int64_t, Stored> &all, const std::set<RecordName> &broken, bool hadCopies,
						  Store::Texts &changed)
{
	std::set<int64_t> damaged;
	bool isWorldLost = false, isWorldHit = false, areCopiesHit = !hadCopies;
	auto ofWorld = ownersByState(all);
	for (const RecordName &name : broken) {
		std::set<int64_t> owners = name.owner ? std::set{name.owner} : ofWorld[name.state];
		isWorldLost |= owners.empty();
		damaged.merge(owners);
	}
	auto keep = [&](const RecordName &name, const Value &content) {
		all[name.owner][name] = content;
		changed[name] = engine::storedText(content);
	};
	bool isSomebodyLost = false;
	for (auto &[uid, kept] : all) { // an account is known by a digest of its name, and the name stands in another record
		auto digest = kept.find({uid, "account"}), login = kept.find({uid, "login"});
		Value name = uid >= firstUid && login != kept.end() ? login->second["account"] : Value();
		if (!name || (digest != kept.end() && digest->second == Value(digestOf(name.toText()))))
			continue;
		if (digest != kept.end())
			kept.erase(digest);
		damaged.insert(uid);
		isSomebodyLost = true; // it may be the name that is wrong
	}
	for (auto &[name, gap] : all[Store::lost]) {
		changed[name] = "";
		int64_t first = gap["first"].toWhole(), last = gap["last"].toWhole();
		isSomebodyLost |= last > lastUid_;
		isWorldHit |= first < 0 || (first == 0 && gap["firstState"].text() < worldCopies);
		areCopiesHit |= first <= 0 && (last > 0 || gap["lastState"].text() >= worldCopies);
		for (int64_t uid = std::max(first, firstUid); uid <= std::min(last, lastUid_); uid++)
			if (all.contains(uid))
				damaged.insert(uid);
			else
				isSomebodyLost = true;
	}
	all.erase(Store::lost);
	if (isWorldLost || (isWorldHit && areCopiesHit)) // events and alliances are everybody's
		for (auto &[uid, kept] : all)
			if (uid >= firstUid)
				damaged.insert(uid);
	for (int64_t uid : damaged) {
		keep({uid, damagedState}, Value::table({{"time", now_()}}));
		if (all[uid].contains({uid, "account"}))
			continue;
		if (Value name = all[uid][{uid, "login"}]["account"])
			keep({uid, "account"}, digestOf(name.toText()));
		else
			isSomebodyLost = true;
	}
	constexpr int64_t forSoLong = 60 * World::secondsOfDay, maybeLost = 1000; // uids that others may still know
	if (isSomebodyLost)
		keep({0, lostState}, Value::table({{"until", now_() + forSoLong}, {"lastUid", lastUid_ + maybeLost}}));
	if (auto lost = all[0].find({0, lostState}); lost != all[0].end())
		lastUid_ = std::max(lastUid_, lost->second["lastUid"].toWhole());
}

// What somebody begins with, by state.
const Value &Accounts::startOf(const std::string &kingdom)
{
	auto [start, isNew] = starts_.try_emplace(kingdom);
	if (isNew) {
		start->second = engine::readTable("server/start");
		if (!kingdom.empty())
			for (auto [state, content] : engine::readTable("server/kingdoms/" + kingdom).entries())
				start->second.set(state, Json::fromStored(content));
	}
	return start->second;
}

// Of several whom he may mean, it is who has got furthest.
const Player *Accounts::meant(const std::string &typed, Means means) const
{
	const Player *found = nullptr;
	if (!engine::withoutBlanks(typed).empty())
		for (const auto &[account, player] : players_)
			if (player->lord_->playerLev > (found ? found->lord_->playerLev : 0) && !accountName(*player).empty() &&
				means(*player, typed))
				found = player.get();
	return found;
}

static bool logsInAs(const Player &player, const std::string &name)
{
	return engine::isSameName(name, accountName(player));
}

const Player *Accounts::latest() const
{
	const Player *last = nullptr;
	for (auto &[digest, player] : players_)
		if (!accountName(*player).empty() && (!last || player->lord_->loginTime > last->lord_->loginTime))
			last = player.get();
	return last;
}

Server::Guest Accounts::guest(const std::string &former) const
{
	Server::Guest guest;
	auto known = players_.find(digestOf(former));
	const Player *player = known != players_.end() ? known->second.get() : meant(former, logsInAs);
	if (player || broken_.contains(digestOf(former))) { // who has lost his is told so
		guest.account = former;
		if (player && isNamedLord(*player))
			guest.name = player->lord().nickname;
	} else {
		player = meant(former, isCalled);
		if (!player)
			player = latest();
		if (player)
			guest = {.account = accountName(*player), .name = player->lord().nickname};
	}
	bool isAlone = players_.size() + broken_.size() == (player ? 1 : 0);
	guest.isFirst =
		isAlone && (player ? isNewLord(*player) : kingdom_.empty()) && problem().empty(); // others are asked nothing inside
	return guest;
}

Accounts::Entry Accounts::enter(const Visitor &visitor)
{
	const std::string &typed = visitor.name;
	if (!problem().empty())
		return {.error = error()};
	constexpr size_t longestName = 256; // bytes, of a new account: to compare longer ones with everybody's takes too long
	std::string account = typed, digest = digestOf(typed);
	bool isKnown = players_.contains(digest) || broken_.contains(digest), isLordsName = false;
	if (!isKnown && (typed.size() > longestName ||
					 !(Json::decode(engine::storedText(typed)).value == Value(typed)))) // it would be kept as another one
		return {.error = "WRONG_PARAMETER"};
	auto isHis = [&visitor](const std::string &name) {
		return visitor.former == name || (visitor.former.size() <= longestName && engine::isSameName(visitor.former, name));
	};
	if (!isKnown) {
		const Player *player = meant(typed, logsInAs);
		if (!player && (visitor.onlyKnown || visitor.onlyNew)) { // else it is no name that somebody has typed
			player = meant(typed, isCalled);
			isLordsName = player;
		}
		account = player ? accountName(*player) : engine::withoutBlanks(typed);
		digest = digestOf(account);
	}
	if (auto known = players_.find(digest); known != players_.end()) {
		if ((visitor.onlyNew || isLordsName) && !isHis(account) && !isHis(typed))
			return {.error = "KINGDOM_TAKEN"};
		if (!known->second->has(damagedState))
			return {.player = known->second, .account = account};
		known->second->forget(damagedState);
		return {.error = "KINGDOM_DAMAGED"};
	}
	auto broken = broken_.find(digest);
	if (broken == broken_.end() && std::as_const(*world_).state(lostState)["until"].toWhole() > now_())
		broken = broken_.try_emplace(digest).first;
	if (broken != broken_.end() && !std::exchange(broken->second.isTold, true))
		return {.error = "KINGDOM_BROKEN"};
	if (broken == broken_.end() && visitor.onlyKnown)
		return {.error = "KINGDOM_UNKNOWN"};
	int64_t uid = broken != broken_.end() ? broken->second.uid : 0;
	if (!uid && account.empty())
		return {.error = "WRONG_PARAMETER"};
	auto player = add(uid ? uid : ++lastUid_, digest, {}, kingdom_);
	if (player->lord_->nickname.empty())
		player->lord_->nickname = lordNameOf(account);
	player->lord_->nickname = world_->freeName(*player->lord_);
	if (kingdom_.empty())
		player->state("login").set("isNew", true);
	for (const char *part : {"account", "lord", "things"})
		world_->changes().add({player->uid(), part});
	return {.player = player, .account = account};
}

// What isn't kept of him yet, of a new account all, is kept from now on: no later start's options or tables may change it.
std::shared_ptr<Player> Accounts::add(int64_t uid, const std::string &account, const Stored &kept, const std::string &kingdom)
{
	Value start = withTimes(startOf(kingdom), now_());
	auto player = players_[account] = std::make_shared<Player>(*world_, uid, account, start, kept);
	for (auto [state, content] : start.entries())
		if (state != "account" && !kept.contains({uid, state.toText()}))
			player->state(state.toText());
	if (!kept.contains({uid, beginning}))
		player->state(beginning).set("kingdom", kingdom);
	world_->enter(player);
	return player;
}

void Accounts::save()
{
	Store::Texts texts;
	if (auto losses = store_.takeLosses(); !losses.empty()) { // of what all is still here
		world_->changeAll();
		for (const RecordName &loss : losses)
			world_->changes().add(loss);
	}
	if (problem().empty())
		for (const RecordName &name : world_->changes().take()) {
			Value record = world_->recordOf(name);
			texts[name] = record ? engine::storedText(record) : "";
		}
	addCopies(texts);
	store_.save(std::move(texts));
}

} // namespace server
