#include "server/mail.h"

#include "engine/files/Json.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/Server.h"
#include "server/campaign.h"
#include "server/datedRows.h"
#include "server/leftRewards.h"

#include <algorithm>

// Letters with things in them: from the court, for a season that has ended, on some days of the year, and from whoever runs a
// server.
namespace server {

namespace {

constexpr size_t most = 100;   // then read ones go first, and the oldest of all others
constexpr int mailSystem = 10; // of unlock_config
constexpr int welcome = 5;     // a row of "mail"

struct Mail {
	int mailType = 0;
	std::string gmid;                     // of who wrote it
	int64_t sendTime = 0, expireTime = 0; // 0: it stays
	std::vector<Item> reward;
	std::string param;
	bool isRead = false, isTaken = false;
	std::string title, text;
	FIELDS(mailType, gmid, sendTime, expireTime, reward, param, isRead, isTaken, title, text)

	bool holdsSomething() const { return !isTaken && !reward.empty(); }
};

std::string idOf(int64_t number) // as clients have it
{
	return "mail_data_" + std::to_string(number);
}

void tell(Player &player) // all of them, the newest first
{
	Value list = Value::list();
	for (auto &[number, mail] : std::as_const(player).entries("mails")) {
		Value record = mail.clone();
		record.set("id", idOf(number));
		list.insert(1, record);
	}
	player.push("mailSync", Value::table({{"mails", list}}));
}

// What was in it and hasn't been claimed waits for him in the city.
void letGo(Player &player, int64_t number, const Value &record)
{
	if (Mail mail = engine::fromRecord<Mail>(record); mail.holdsSomething())
		keepForLater(player, mail.reward);
	player.put("mails", number, {});
}

void makeRoom(Player &player)
{
	while (player.entries("mails").size() >= most) {
		auto all = player.entries("mails");
		auto goes = std::ranges::find_if(all, [](auto &one) {
			Mail mail = engine::fromRecord<Mail>(one.second);
			return mail.isRead && !mail.holdsSomething();
		});
		if (goes == all.end())
			goes = all.begin();
		letGo(player, goes->first, Value(goes->second));
	}
}

// The welcome, and presents on some days of the year. Each comes once.
void writeWhatIsDue(Player &player)
{
	if (!isUnlocked(player, mailSystem))
		return;
	if (!std::as_const(player).state("mailHad")["welcome"]) {
		player.state("mailHad").set("welcome", true);
		write(player, {.mailType = welcome, .reward = costs(player.world().table("mail")[welcome]["reward"])});
	}
	for (auto [id, row] : player.world().table("mail_present").entries()) {
		auto began = beganOn(row, player.world().today());
		std::string present = "present" + id.toText();
		if (!began || *began <= std::as_const(player).state("mailHad")[present].toWhole(-1))
			continue;
		player.state("mailHad").set(present, *began);
		write(player, {.mailType = row["mailType"].toInt(), .reward = costs(row["reward"])});
	}
}

void dropOver(Player &player)
{
	for (auto &[number, mail] : Player::Entries(player.entries("mails")))
		if (int64_t end = mail["expireTime"].toWhole(); end && end <= player.now())
			letGo(player, number, Value(mail));
}

void load(Player &player)
{
	dropOver(player);
	writeWhatIsDue(player);
	tell(player);
}

void newDay(Player &player)
{
	dropOver(player);
	if (!player.isOnline())
		return;
	writeWhatIsDue(player);
	tell(player);
}

void heard(Player &player, const Happening &deed)
{
	if (deed.what == DeedEnum::PLAYER_LEVEL)
		writeWhatIsDue(player); // mail may have opened
}

Answer reqMailNum(Player &, const Value &)
{
	return Value::table({{"num", int64_t(most)}});
}

// The one that is asked for is read, and what is in it taken. Gives the letter as it was; nothing: there is none.
std::optional<Mail> open(Player &player, const Value &asked, bool isTaken)
{
	for (auto &[number, record] : player.entries("mails"))
		if (asked["id"] == idOf(number)) {
			auto before = engine::fromRecord<Mail>(record);
			Mail mail = before;
			mail.isRead = true;
			mail.isTaken |= isTaken;
			player.put("mails", number, engine::toRecord(mail));
			tell(player);
			return before;
		}
	return {};
}

Answer mailRead(Player &player, const Value &asked)
{
	return open(player, asked, false) ? Answer() : Answer::refused("WRONG_PARAMETER");
}

// It is given last: it may bring letters, for which this one makes room.
Answer mailReward(Player &player, const Value &asked)
{
	auto mail = open(player, asked, true);
	if (!mail)
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> reward = mail->holdsSomething() ? mail->reward : std::vector<Item>(); // asked again, it has come already
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

Answer mailRewardAll(Player &player, const Value &)
{
	std::vector<Item> all;
	for (auto &[number, record] : Player::Entries(player.entries("mails")))
		if (Mail mail = engine::fromRecord<Mail>(record); mail.holdsSomething()) {
			addTo(all, mail.reward);
			mail.isTaken = mail.isRead = true;
			player.put("mails", number, engine::toRecord(mail));
		}
	player.give(all);
	tell(player);
	return Value::table({{"reward", engine::toRecord(all)}});
}

// All that have been read and hold nothing any more.
Answer mailDelete(Player &player, const Value &)
{
	for (auto &[number, record] : Player::Entries(player.entries("mails")))
		if (Mail mail = engine::fromRecord<Mail>(record); mail.isRead && !mail.holdsSomething())
			player.put("mails", number, {});
	tell(player);
	return {};
}

// --- for developers. uids: the last five digits of each, or all of them; one may stand alone. Without any the one who asks, and
// when nobody does, everybody.

std::vector<Player *> receivers(const World &world, const Player *asks, const Value &uids)
{
	constexpr int64_t fiveDigits = 100000;
	const Value named = uids.isList() || uids.isTable() ? uids : uids ? Value::list({uids}) : Value::list();
	auto isMeant = [&](const Player &person) {
		for (const Value &uid : named.items())
			if (uid.toWhole() == person.uid() || uid.toWhole() == person.uid() % fiveDigits)
				return true;
		return named.empty() && (!asks || asks == &person);
	};
	std::vector<Player *> found;
	for (auto &person : world.people())
		if (isMeant(*person))
			found.push_back(person.get());
	return found;
}

Answer post(const World &world, const Player *asks, const Value &args, int mailType)
{
	auto reward = engine::fromRecord<std::vector<Item>>(args["reward"]);
	auto people = receivers(world, asks, args["uids"]);
	bool isFair = std::ranges::all_of(reward, [](const Item &one) { return one.type > 0 && one.count > 0; });
	if (people.empty())
		return Answer::refused("there is no such account");
	if (!isFair || !world.table("mail")[mailType])
		return Answer::refused("WRONG_PARAMETER");
	for (Player *person : people) {
		write(*person, {.mailType = mailType,
						.reward = reward,
						.param = args["param"],
						.title = args["title"].toText(),
						.text = args["text"].toText(),
						.gmid = args["gmid"].toText(),
						.lasts = std::max<int64_t>(args["expire"].toWhole(), 0)});
	}
	return {};
}

Answer remove(Server &server, Player *asks, const Value &args)
{
	int count = 0;
	for (Player *person : receivers(server.world(), asks, args["uids"])) {
		for (auto &[number, mail] : Player::Entries(person->entries("mails")))
			if (args["mailID"] == idOf(number) && (args["gmid"] == mail["gmid"] || mail["gmid"] == "")) {
				person->put("mails", number, {});
				count++;
			}
		tell(*person);
	}
	return count ? Answer() : Answer::refused("WRONG_PARAMETER");
}

constexpr int ofCrown = 4;
Answer postAsGM(Server &server, Player *asks, const Value &args)
{
	return post(server.world(), asks, args, ofCrown);
}

const Command mailCommands[] = {
	{"testCreateSysMail", "{uids = {N}, mailtype = N, reward = {{type = N, id = N, count = N}}, title = TEXT, text = TEXT}",
	 [](Server &server, Player *asks, const Value &args) { return post(server.world(), asks, args, args["mailtype"].toInt()); }},
	{"testCreateGMPlayerMail", "{uids = {N}, gmid = TEXT, reward = {}, expire = SECONDS, title = TEXT, text = TEXT}", postAsGM},
	{"testCreateGMGroupMail", "{uids = {N}, gmid = TEXT, reward = {}, expire = SECONDS, title = TEXT, text = TEXT}", postAsGM},
	{"testDelMailData", "{uids = {N}, gmid = TEXT, mailID = TEXT}", remove},
};

const Register mail{{.name = "mail",
					 .requests = {{"reqMailNum", reqMailNum},
								  {"mailRead", mailRead},
								  {"mailReward", mailReward},
								  {"mailRewardAll", mailRewardAll},
								  {"mailDelete", mailDelete}},
					 .load = load,
					 .heard = heard,
					 .playerNewDay = newDay}};

} // namespace

void write(Player &player, Letter letter)
{
	constexpr int64_t day = World::secondsOfDay;
	makeRoom(player);
	Mail mail{.mailType = letter.mailType,
			  .gmid = std::move(letter.gmid),
			  .sendTime = player.now(),
			  .expireTime = letter.lasts ? (player.now() + letter.lasts + day - 1) / day * day : 0,
			  .reward = std::move(letter.reward),
			  .param = letter.param.empty() ? "" : engine::Json::encode(letter.param),
			  .isTaken = letter.isTaken,
			  .title = std::move(letter.title),
			  .text = std::move(letter.text)};
	player.add("mails", engine::toRecord(mail), most);
	tell(player);
}

} // namespace server
