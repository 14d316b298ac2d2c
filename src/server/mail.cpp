#include "server/Commands.h"
#include "server/Feature.h"

#include <algorithm>

// Letters with things in them. So far only developers write them.
namespace server {

namespace {

constexpr size_t most = 100; // the oldest go

struct Mail {
	int mailType = 0;
	std::string gmid;                     // of who wrote it
	int64_t sendTime = 0, expireTime = 0; // 0: it stays
	std::vector<Item> reward;
	std::string param;
	bool isRead = false, isTaken = false;
	FIELDS(mailType, gmid, sendTime, expireTime, reward, param, isRead, isTaken)
};

std::string idOf(int64_t number) // as clients have it
{
	return "mail_data_" + std::to_string(number);
}

bool isOver(const Player &player, const Value &mail)
{
	int64_t end = mail["expireTime"].toWhole();
	return end && end <= player.now();
}

void tell(Player &player) // all of them, the newest first
{
	Value list = Value::list();
	for (auto &[number, mail] : std::as_const(player).entries("mails"))
		if (!isOver(player, mail)) {
			Value record = mail.clone();
			record.set("id", idOf(number));
			list.insert(1, record);
		}
	player.push("mailSync", Value::table({{"mails", list}}));
}

void load(Player &player)
{
	auto all = player.entries("mails");
	for (auto &[number, mail] : all)
		if (isOver(player, mail))
			player.put("mails", number, {});
	if (!all.empty())
		tell(player);
}

Answer reqMailNum(Player &, const Value &)
{
	return Value::table({{"num", int64_t(most)}});
}

// Changes the one that is asked for.
Answer change(Player &player, const Value &asked, const std::function<Answer(Mail &mail)> &how)
{
	for (auto &[number, record] : player.entries("mails"))
		if (asked["id"] == idOf(number) && !isOver(player, record)) {
			Mail mail = engine::fromRecord<Mail>(record);
			Answer answer = how(mail);
			player.put("mails", number, engine::toRecord(mail));
			tell(player);
			return answer;
		}
	return Answer::refused("WRONG_PARAMETER");
}

Answer mailRead(Player &player, const Value &asked)
{
	return change(player, asked, [](Mail &mail) {
		mail.isRead = true;
		return Answer();
	});
}

Answer mailReward(Player &player, const Value &asked)
{
	return change(player, asked, [&](Mail &mail) {
		if (mail.isTaken || mail.reward.empty())
			return Answer::refused("WRONG_PARAMETER");
		mail.isTaken = mail.isRead = true;
		player.give(mail.reward);
		return Answer(Value::table({{"reward", engine::toRecord(mail.reward)}}));
	});
}

// --- for developers. uids: the last five digits of each, or all of them; without any the one who asks.

std::vector<Player *> receivers(Player &asks, const Value &uids)
{
	constexpr int64_t fiveDigits = 100000;
	std::vector<Player *> found;
	for (const Value &uid : uids.items())
		for (auto &person : asks.world().people())
			if (person->uid() == uid.toWhole() || person->uid() % fiveDigits == uid.toWhole())
				found.push_back(person.get());
	if (uids.empty())
		found.push_back(&asks);
	return found;
}

Answer post(Player &asks, const Value &args, int mailType)
{
	auto reward = engine::fromRecord<std::vector<Item>>(args["reward"]);
	auto people = receivers(asks, args["uids"]);
	bool isFair = std::ranges::all_of(reward, [](const Item &one) { return one.type > 0 && one.count > 0; });
	if (people.empty() || !isFair || !asks.world().table("mail")[mailType])
		return Answer::refused("WRONG_PARAMETER");
	for (Player *person : people) {
		int64_t lasts = args["expire"].toWhole();
		Mail mail{.mailType = mailType,
				  .gmid = args["gmid"].toText(),
				  .sendTime = person->now(),
				  .expireTime = lasts > 0 ? person->now() + lasts : 0,
				  .reward = reward,
				  .param = args["param"].empty() ? "" : args["param"].dump()};
		person->add("mails", engine::toRecord(mail), most);
		tell(*person);
	}
	return {};
}

Answer remove(Player &asks, const Value &args)
{
	int count = 0;
	for (Player *person : receivers(asks, args["uids"])) {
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
Answer postAsGM(Player &asks, const Value &args)
{
	return post(asks, args, ofCrown);
}

const Command mailCommands[] = {
	{"testCreateSysMail", "{uids = {N}, mailtype = N, reward = {{type = N, id = N, count = N}}, param = {}}",
	 [](Player &asks, const Value &args) { return post(asks, args, args["mailtype"].toInt()); }},
	{"testCreateGMPlayerMail", "{uids = {N}, gmid = TEXT, reward = {}, expire = SECONDS}", postAsGM},
	{"testCreateGMGroupMail", "{uids = {N}, gmid = TEXT, reward = {}, expire = SECONDS}", postAsGM},
	{"testDelMailData", "{uids = {N}, gmid = TEXT, mailID = TEXT}", remove},
};

const Register mail{
	{.name = "mail", .requests = {{"reqMailNum", reqMailNum}, {"mailRead", mailRead}, {"mailReward", mailReward}}, .load = load}};

} // namespace

} // namespace server
