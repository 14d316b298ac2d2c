#include "server/Commands.h"
#include "server/Feature.h"

#include <algorithm>

// Letters with things in them. So far only developers write them.
namespace server {

namespace {

constexpr size_t most = 100; // the oldest go

struct Mail {
	std::string id;
	int mailType = 0;
	std::string gmid;                     // of who wrote it
	int64_t sendTime = 0, expireTime = 0; // 0: it stays
	std::vector<Item> reward;
	std::string param;
	bool isRead = false, isTaken = false;
	FIELDS(id, mailType, gmid, sendTime, expireTime, reward, param, isRead, isTaken)
};
using Mails = std::vector<Mail>; // the newest first

Mails mailsOf(Player &player) // those whose time isn't over
{
	auto all = engine::fromRecord<Mails>(player.state("mailSync")["mails"]);
	std::erase_if(all, [&](const Mail &one) { return one.expireTime && one.expireTime <= player.now(); });
	return all;
}

void keep(Player &player, const Mails &all)
{
	player.state("mailSync").set("mails", engine::toRecord(all));
	player.push("mailSync", player.state("mailSync").clone());
}

Answer reqMailNum(Player &, const Value &)
{
	return Value::table({{"num", int64_t(most)}});
}

Answer mailRead(Player &player, const Value &asked)
{
	Mails all = mailsOf(player);
	auto found = std::ranges::find(all, asked["id"].toText(), &Mail::id);
	if (found == all.end())
		return Answer::refused("WRONG_PARAMETER");
	found->isRead = true;
	keep(player, all);
	return {};
}

Answer mailReward(Player &player, const Value &asked)
{
	Mails all = mailsOf(player);
	auto found = std::ranges::find(all, asked["id"].toText(), &Mail::id);
	if (found == all.end() || found->isTaken || found->reward.empty())
		return Answer::refused("WRONG_PARAMETER");
	found->isTaken = found->isRead = true;
	std::vector<Item> reward = found->reward;
	keep(player, all);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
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
	constexpr const char *prefix = "mail_data_";
	auto reward = engine::fromRecord<std::vector<Item>>(args["reward"]);
	auto people = receivers(asks, args["uids"]);
	bool isFair = std::ranges::all_of(reward, [](const Item &one) { return one.type > 0 && one.count > 0; });
	if (people.empty() || !isFair || !asks.world().table("mail")[mailType])
		return Answer::refused("WRONG_PARAMETER");
	for (Player *person : people) {
		Value last = person->world().state("mail");
		int64_t number = last["lastID"].toWhole() + 1;
		last.set("lastID", number);
		Mails all = mailsOf(*person);
		int64_t lasts = args["expire"].toWhole();
		all.insert(all.begin(), {.id = prefix + std::to_string(number),
								 .mailType = mailType,
								 .gmid = args["gmid"].toText(),
								 .sendTime = person->now(),
								 .expireTime = lasts > 0 ? person->now() + lasts : 0,
								 .reward = reward,
								 .param = args["param"].empty() ? "" : args["param"].dump()});
		all.resize(std::min(all.size(), most));
		keep(*person, all);
	}
	return {};
}

Answer remove(Player &asks, const Value &args)
{
	int count = 0;
	for (Player *person : receivers(asks, args["uids"])) {
		Mails all = mailsOf(*person);
		count += int(std::erase_if(
			all, [&](const Mail &one) { return args["mailID"] == one.id && (args["gmid"] == one.gmid || one.gmid.empty()); }));
		keep(*person, all);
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
	{.name = "mail", .requests = {{"reqMailNum", reqMailNum}, {"mailRead", mailRead}, {"mailReward", mailReward}}}};

} // namespace

} // namespace server
