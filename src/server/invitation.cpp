#include "server/invitation.h"

#include "server/Feature.h"
#include "server/TaskEnum.h"
#include "server/luck.h"
#include "server/tasks.h"

#include <algorithm>

// Invitations: everybody has a code. A new lord says whose he has, once; from then on his inviter is rewarded for how he does.
namespace server {

namespace {

const Value &rules(World &world)
{
	return world.table("invitation_base")[1];
}

// The code of a lord: seven signs that can't be mistaken for each other. Different lords have different ones.
std::string codeOf(int64_t uid)
{
	constexpr std::string_view signs = "23456789ABCDEFGHJKLMNPQRSTUVWXY"; // 31, a prime
	constexpr int64_t all = 27'512'614'111, spread = 7'368'787'541;       // 31 to the 7th, and a number without the factor 31
	auto number = static_cast<int64_t>(static_cast<__int128>(uid) * spread % all);
	std::string code;
	for (int i = 0; i < 7; i++, number /= static_cast<int64_t>(signs.size()))
		code += signs[static_cast<size_t>(number % static_cast<int64_t>(signs.size()))];
	return code;
}

struct Invitations {
	int64_t bindID = 0;           // who has invited him
	std::vector<int64_t> invited; // whom he has
	std::map<int, int> rewarded;  // how many tasks of a group
	int drawn = 0;
	FIELDS(bindID, invited, rewarded, drawn)

	explicit Invitations(Player &of) : player(&of) { engine::readRecord(std::as_const(of).state("invitations"), *this); }
	void keep() const { engine::writeRecord(player->state("invitations"), *this); }

	int64_t gained() const
	{
		return std::min<int64_t>(static_cast<int64_t>(invited.size()), rules(player->world())["raffleLimit"].toWhole());
	}
	int64_t draws() const { return gained() - drawn; }

	Player *player;
};

// --- tasks

int64_t levelOf(World &world, int64_t uid) // how far an invited lord has come in what his inviter's tasks count
{
	const Lord *lord = world.lord(uid);
	return lord ? lord->playerLev : 0;
}

std::vector<Value> tasksOf(World &world, int group) // their rows, in order
{
	std::vector<Value> rows;
	for (auto [id, row] : world.table("invitation_task").entries())
		if (row["group"] == group)
			rows.push_back(row);
	std::sort(rows.begin(), rows.end(), [](auto &a, auto &b) { return a["target"].toWhole() < b["target"].toWhole(); });
	return rows;
}

// The task of a group that is shown: the first whose reward hasn't been taken, or the last.
Quest questOf(const Invitations &all, int group)
{
	World &world = all.player->world();
	std::vector<Value> rows = tasksOf(world, group);
	if (rows.empty())
		return {};
	auto done = all.rewarded.find(group);
	size_t rewarded = done == all.rewarded.end() ? 0 : static_cast<size_t>(done->second);
	const Value &row = rows[std::min(rewarded, rows.size() - 1)];
	int64_t aim = world.table("task")[world.table("invitation_group")[group]["taskConfigID"]]["aimParam"].toWhole();
	auto progress =
		std::count_if(all.invited.begin(), all.invited.end(), [&](int64_t uid) { return levelOf(world, uid) >= aim; });
	int state = rewarded >= rows.size()               ? QuestStateEnum::REWARDED
				: progress >= row["target"].toWhole() ? QuestStateEnum::COMPLETE
													  : QuestStateEnum::PROGRESS;
	return {.questID = row["taskID"].toInt(), .progress = std::min<int64_t>(progress, row["target"].toWhole()), .state = state};
}

Value recordOf(const Invitations &all)
{
	Player &player = *all.player;
	Value tasks = Value::list();
	for (auto [group, row] : player.world().table("invitation_group").entries())
		tasks.push(engine::toRecord(questOf(all, group.toInt())));
	return Value::table({{"invitation", Value::table({{"code", codeOf(player.uid())},
													  {"regTime", player.lord().createTime},
													  {"bindID", all.bindID},
													  {"tasks", tasks},
													  {"lotteryTimes", all.draws()},
													  {"gainTimes", all.gained()}})}});
}

void tell(Player &player)
{
	player.push("invitationUpdate", recordOf(Invitations(player)));
}

Answer invitationTaskReward(Player &player, const Value &asked)
{
	Invitations all(player);
	const Value &row = player.world().table("invitation_task")[asked["questID"]];
	int group = row["group"].toInt();
	Quest quest = row ? questOf(all, group) : Quest();
	if (!row || quest.questID != asked["questID"].toInt() || quest.state != QuestStateEnum::COMPLETE)
		return Answer::refused("INVITATION_TASK");
	std::vector<Item> reward = costs(row["reward"]);
	player.give(reward);
	all.rewarded[group]++;
	all.keep();
	return Value::table({{"reward", engine::toRecord(reward)}, {"nextQuest", engine::toRecord(questOf(all, group))}});
}

// --- codes

// Why a player can't say that this lord has invited him; "": he can.
std::string problemOf(Player &player, const Lord *inviter)
{
	World &world = player.world();
	Invitations own(player);
	if (own.bindID)
		return "INVITATION_BOUND";
	if (player.now() - player.lord().createTime >= rules(world)["timeLimit"].toWhole())
		return "INVITATION_LATE";
	if (!inviter)
		return "INVITATION_UNKNOWN";
	if (inviter->uid == player.uid())
		return "INVITATION_OWN";
	bool isMutual = std::find(own.invited.begin(), own.invited.end(), inviter->uid) != own.invited.end();
	return isMutual ? "INVITATION_MUTUAL" : "";
}

Answer invitationCodeInfo(Player &player, const Value &asked)
{
	const Lord *inviter = ownerOf(player.world(), asked["code"].toText());
	if (std::string problem = problemOf(player, inviter); !problem.empty())
		return Answer::refused(problem);
	return Value::table({{"nickname", inviter->nickname}, {"uid", inviter->uid}});
}

Answer invitationBindCode(Player &player, const Value &asked)
{
	World &world = player.world();
	const Lord *inviter = ownerOf(world, asked["code"].toText());
	if (std::string problem = problemOf(player, inviter); !problem.empty())
		return Answer::refused(problem);
	Invitations own(player);
	own.bindID = inviter->uid;
	own.keep();
	if (Player *other = world.player(inviter->uid)) {
		Invitations his(*other);
		his.invited.push_back(player.uid());
		his.keep();
		tell(*other);
	}
	std::vector<Item> reward = costs(rules(world)["acceptRewards"]);
	player.give(reward);
	return Value::table({{"bindID", own.bindID}, {"reward", engine::toRecord(reward)}});
}

// --- the lottery

Answer invitationLottery(Player &player, const Value &asked)
{
	Invitations all(player);
	int64_t times = asked["times"].toWhole();
	if (times < 1 || times > all.draws())
		return Answer::refused("INVITATION_NO_DRAW");
	const Value &base = rules(player.world());
	std::vector<Item> things = costs(base["rewardsShow"]), won;
	std::vector<int> weights = engine::fromRecord<std::vector<int>>(base["weights"]);
	weights.resize(things.size(), 1);
	for (; times > 0; times--, all.drawn++) {
		battle::NRand luck = luckOf(player, "invitation", all.drawn);
		addTo(won, {things[drawByWeight(luck, weights)]});
	}
	all.keep();
	player.give(won);
	return Value::table({{"reward", engine::toRecord(won)}, {"lotteryTimes", all.draws()}});
}

// --- what goes on by itself

void load(Player &player)
{
	player.push("invitationSync", recordOf(Invitations(player)));
}

void heard(Player &player, const Happening &deed) // an invited lord has come further
{
	if (deed.what != DeedEnum::PLAYER_LEVEL)
		return;
	if (Player *inviter = player.world().player(Invitations(player).bindID))
		tell(*inviter);
}

// Now and then somebody who has just come to the world has a player's code. From then on the player hears how he rises.
void act(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int coming = 100, highest = 20; // of 10000, a day; who is stronger has been here for long
	Value bound = world.state("invitations");
	if (Player *inviter = world.player(bound[lord.uid].toWhole()))
		tell(*inviter);
	if (lord.playerLev > highest || bound[lord.uid] || world.people().empty() || !random.chance(coming))
		return;
	Player &player = *world.people()[static_cast<size_t>(random.RandomInt(0, static_cast<int>(world.people().size()) - 1))];
	if (world.now() - player.lord().createTime < World::secondsOfDay) // he has hardly told anybody
		return;
	bound.set(lord.uid, player.uid());
	Invitations all(player);
	all.invited.push_back(lord.uid);
	all.keep();
	tell(player);
}

const Register invitations{{.name = "invitations",
							.requests = {{"invitationTaskReward", invitationTaskReward},
										 {"invitationCodeInfo", invitationCodeInfo},
										 {"invitationBindCode", invitationBindCode},
										 {"invitationLottery", invitationLottery}},
							.load = load,
							.heard = heard,
							.lordActs = act}};

} // namespace

std::string readCode(std::string typed)
{
	std::erase(typed, ' ');
	for (char &sign : typed)
		if (sign >= 'a' && sign <= 'z')
			sign = static_cast<char>(sign - 'a' + 'A');
	return typed;
}

const Lord *ownerOf(const World &world, const std::string &typed)
{
	std::string code = readCode(typed);
	for (const Lord *lord : world.lords())
		if (codeOf(lord->uid) == code)
			return lord;
	return nullptr;
}

} // namespace server
