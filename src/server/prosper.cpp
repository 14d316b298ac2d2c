#include "server/ActivityEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"
#include "server/campaign.h"
#include "server/pay.h"
#include "server/tasks.h"

#include <algorithm>

// The path of prosperity: a season of some weeks in which quests bring experience, and each level a reward, a second one for who
// has bought the pass. Beyond the last level come boxes. What nobody has taken at the season's end waits until the next login.
namespace server {

namespace {

enum Stage { open = 2, settle }; // of the season, after one in which it is prepared. As it settles, nothing counts any more
enum Track { freeTrack = 1, paidTrack };
enum PoolType { daily = 1, seasonal };
constexpr int pathSystem = 5301; // in unlock_config

struct PathQuest : Quest {
	int order = 0;
	FIELDS_AND(Quest, order)
};

// What "prosperSync" tells.
struct Told {
	int prosperLv = 1;
	int64_t prosperExp = 0; // gathered on that level
	bool isPay = false;
	int rewardIndex = 1;              // which of the tables' sets of rewards
	std::vector<int> freeLvs, payLvs; // levels whose rewards have been taken
	int recvCount = 0;                // boxes that wait
	int64_t endTime = 0;              // 0: no season is on
	std::vector<PathQuest> dailyList, seasonList;
	std::vector<Item> clientReward; // what the last season has left to take
	FIELDS(prosperLv, prosperExp, isPay, rewardIndex, freeLvs, payLvs, recvCount, endTime, dailyList, seasonList, clientReward)
};

// What the client is told, opened for one answer. keep() writes it back.
struct Path : Told {
	explicit Path(Player &of) : player(of), levels(of.world().table("prosper_level"))
	{
		engine::readRecord(std::as_const(of).state("prosperSync"), *this);
	}
	void keep() const { engine::writeRecord(player.state("prosperSync"), *this); }

	// The table's last row is that of the boxes.
	int lastLevel() const { return static_cast<int>(levels.size()) - 1; }
	int64_t needOf(int level) const // from the level before
	{
		return std::max<int64_t>(1, levels[std::min(level, lastLevel() + 1)]["expNeed"].toWhole());
	}
	void gain(int64_t experience)
	{
		constexpr int highest = 999;
		prosperExp += experience;
		while (prosperLv < highest && prosperExp >= needOf(prosperLv + 1)) {
			prosperExp -= needOf(++prosperLv);
			recvCount += prosperLv > lastLevel();
		}
	}

	// --- rewards. What they give has been taken then. Without a level or track: of all.
	std::vector<Item> takeLevels(int level = 0, int track = 0)
	{
		std::vector<Item> reward;
		auto take = [&](std::vector<int> &taken, const char *column) {
			for (int one = 1; endTime && one <= std::min(prosperLv, lastLevel()); one++) {
				const Value &things = levels[one][column].at(rewardIndex);
				if ((level && level != one) || things.empty() || std::find(taken.begin(), taken.end(), one) != taken.end())
					continue;
				taken.push_back(one);
				addTo(reward, costs(things));
			}
		};
		if (track != paidTrack)
			take(freeLvs, "comReward");
		if (track != freeTrack && isPay)
			take(payLvs, "advReward");
		return reward;
	}
	std::vector<Item> takeBoxes()
	{
		std::vector<Item> reward;
		for (; recvCount > 0; recvCount--)
			addTo(reward, costs(levels[lastLevel() + 1]["comReward"].at(rewardIndex)));
		return reward;
	}

	// --- quests
	const Value &poolRow(int questID) const { return player.world().table("prosper_pool")[questID]; }
	PathQuest make(int questID, int order) const
	{
		return {beginQuest(player, questID, poolRow(questID)["taskConfigID"].toInt()), order};
	}
	PathQuest *find(const Value &questID)
	{
		for (auto *list : {&dailyList, &seasonList})
			for (PathQuest &quest : *list)
				if (questID == quest.questID)
					return &quest;
		return nullptr;
	}
	std::vector<int> pool(int type) const
	{
		std::vector<int> ids;
		for (auto [id, row] : player.world().table("prosper_pool").entries())
			if (row["type"] == type && !row["isLater"].toBool() && isOffered(player, row))
				ids.push_back(id.toInt());
		return ids;
	}
	void finish(const std::vector<PathQuest> &quests) // done, but nobody has touched them
	{
		for (const PathQuest &quest : quests)
			if (quest.state == QuestStateEnum::COMPLETE)
				gain(poolRow(quest.questID)["expReward"].at(3).toWhole());
	}
	void chooseDaily() // they take turns
	{
		finish(dailyList);
		constexpr size_t count = 3;
		std::vector<int> ids = pool(daily);
		dailyList.clear();
		for (size_t i = 0; i < std::min(count, ids.size()); i++)
			dailyList.push_back(make(ids[(size_t(player.world().today()) * count + i) % ids.size()], int(i) + 1));
	}

	// --- seasons
	void begin(const Activity *season)
	{
		if (endTime) {
			if (isUnlocked(player, pathSystem)) { // who hasn't seen it yet has left nothing there
				finish(dailyList);
				finish(seasonList);
				addTo(clientReward, takeLevels());
				addTo(clientReward, takeBoxes());
			}
			isPay = false;
		}
		static_cast<Told &>(*this) = {.isPay = isPay, .clientReward = clientReward}; // paid for while none was on: for this one
		if (!season)
			return;
		rewardIndex = 1 + (season->round - 1) % std::max(1, static_cast<int>(levels[1]["comReward"].size()));
		for (int id : pool(seasonal)) {
			int taskID = poolRow(id)["taskConfigID"].toInt();
			if (hasDaysFor(player, *season, taskID))
				countToday(player, seasonList.emplace_back(make(id, static_cast<int>(seasonList.size()) + 1)), taskID);
		}
	}

	Player &player;
	const Value &levels;
};

const Activity *eventOf(Player &player) // null: none is on, or being prepared
{
	const Activity *event = std::as_const(player.world().calendar()).activity(ActivityEnum::PATH_PROSPER);
	return event && !event->isOver() ? event : nullptr;
}
const Activity *seasonOf(Player &player) // null: none is on
{
	const Activity *event = eventOf(player);
	return event && event->stageCurrent >= open ? event : nullptr;
}

// Brings his path to the season that is on, and to the day.
void follow(Player &player)
{
	Path path(player);
	const Activity *event = eventOf(player), *season = seasonOf(player);
	bool isSame = event && event->endTimestamp == path.endTime; // it may begin a second time, when the calendar was lost
	if (isSame && !season)
		return;
	Value last = player.state("prosper");
	int64_t begun = season ? season->stageTimestamp.front() : 0, today = player.world().today();
	if (last["season"].toWhole() != begun) {
		last.set("season", begun);
		if (!isSame) {
			path.begin(season);
			last.set("day", 0);
		}
	}
	path.endTime = season ? season->endTimestamp : 0;
	if (season && season->stageCurrent == open && last["day"].toWhole() != today) {
		path.chooseDaily();
		last.set("day", today);
	}
	path.keep();
}

void followAndTell(Player &player)
{
	follow(player);
	player.push("prosperSync", player.state("prosperSync").clone());
}

void stageBegan(World &world, Activity &event)
{
	if (event.id == ActivityEnum::PATH_PROSPER)
		for (auto &player : world.people())
			followAndTell(*player);
}

void count(Player &player, const Happening &deed)
{
	const Activity *season = seasonOf(player);
	if (!season || season->stageCurrent != open)
		return;
	Path path(player);
	std::vector<PathQuest> changed;
	for (auto *list : {&path.dailyList, &path.seasonList})
		for (PathQuest &quest : *list)
			if (countQuest(player, quest, path.poolRow(quest.questID)["taskConfigID"].toInt(), deed))
				changed.push_back(quest);
	if (changed.empty())
		return;
	path.keep();
	player.push("prosperUpdate", Value::table({{"quests", engine::toRecord(changed)}}));
}

// --- answers

Value howFar(const Path &path)
{
	return Value::table({{"prosperLv", path.prosperLv}, {"prosperExp", path.prosperExp}, {"recvCount", path.recvCount}});
}

Answer prosperFinishQuest(Player &player, const Value &asked)
{
	Path path(player);
	PathQuest *quest = path.find(asked["questID"]);
	if (!quest || quest->state != QuestStateEnum::COMPLETE)
		return Answer::refused("TASK_NOT_READY");
	const Value &row = path.poolRow(quest->questID);
	quest->state = QuestStateEnum::REWARDED;
	Value done = engine::toRecord(*quest), next;
	const Activity *season = seasonOf(player);
	int nextID = row["next"].toInt();
	if (nextID && (!season || hasDaysFor(player, *season, path.poolRow(nextID)["taskConfigID"].toInt()))) {
		*quest = path.make(nextID, quest->order);
		countToday(player, *quest, path.poolRow(nextID)["taskConfigID"].toInt());
		next = engine::toRecord(*quest);
	}
	path.gain(row["expReward"].at(3).toWhole());
	path.keep();
	Value answer = howFar(path);
	answer.set("quest", done);
	answer.set("nextQuest", next);
	return answer;
}

Answer prosperLvReward(Player &player, const Value &asked)
{
	Path path(player);
	int level = asked["level"].toInt();
	std::vector<Item> reward = path.takeLevels(level, asked["track"].toInt());
	if (!level)
		addTo(reward, path.takeBoxes());
	if (reward.empty())
		return Answer::refused("TASK_NOT_READY");
	path.keep();
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)},
						 {"freeLvs", engine::toRecord(path.freeLvs)},
						 {"payLvs", engine::toRecord(path.payLvs)},
						 {"recvCount", path.recvCount}});
}

Answer prosperRestReward(Player &player, const Value &)
{
	Path path(player);
	std::vector<Item> reward = path.takeBoxes();
	if (reward.empty())
		return Answer::refused("TASK_NOT_READY");
	path.keep();
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

Answer prosperLastReward(Player &player, const Value &)
{
	Path path(player);
	std::vector<Item> reward = std::exchange(path.clientReward, {});
	path.keep();
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

// Up to the last level, or to the next box.
Answer prosperBuyExp(Player &player, const Value &asked)
{
	Path path(player);
	if (asked["prosperLv"] && asked["prosperLv"].toInt() < path.prosperLv) // from a level that he has left: paid already
		return howFar(path);
	int64_t experience = asked["exp"].toWhole(), most = -path.prosperExp;
	for (int level = path.prosperLv + 1; level <= std::max(path.lastLevel(), path.prosperLv + 1); level++)
		most += path.needOf(level);
	if (!path.endTime || experience <= 0 || experience > most)
		return Answer::refused("WRONG_PARAMETER");
	int64_t each = player.world().table("prosper_variable")[1]["expPerDiamond"].at(3).toWhole();
	if (!player.pay({{.type = ResourceTypeEnum::CRYSTAL, .count = (experience + each - 1) / each}}))
		return Answer::refused("NOT_ENOUGH");
	Path now(player); // what has been paid may count for a quest
	now.gain(experience);
	now.keep();
	return howFar(now);
}

// --- the pass

Value giftOf(Player &player, const Value &goodsId)
{
	for (const Value &gift : player.world().table("prosper_gift").items())
		if (gift["configNewID"] == goodsId)
			return gift;
	return {};
}

Answer reqBuyProsperGift(Player &player, const Value &asked)
{
	Path path(player);
	if (!path.endTime || path.isPay || !giftOf(player, asked["goodsId"]))
		return Answer::refused("WRONG_PARAMETER");
	for (const Value &order : player.state("orders")["open"].items())
		if (order["goodsId"] != asked["goodsId"] && giftOf(player, order["goodsId"])) // the other one is on its way
			return Answer::refused("WRONG_PARAMETER");
	return createOrder(player, asked);
}

bool deliver(Player &player, const Value &order)
{
	if (!giftOf(player, order["goodsId"]))
		return false;
	Path path(player);
	path.isPay = true;
	path.keep();
	std::vector<Item> content = costs(player.world().table("gift_config_new")[order["goodsId"]]["content"]);
	player.push("prosperUpdate", Value::table({{"isPay", true}, {"reward", engine::toRecord(content)}}));
	player.give(content);
	return true;
}

// Experience is a thing that can be won, too.
void give(Player &player, const Item &item)
{
	Path path(player);
	path.gain(std::max<int64_t>(0, item.count));
	path.keep();
	player.push("prosperUpdate", howFar(path));
}

// --- for developers

Answer finishAllQuests(Player &player, const Value &)
{
	Path path(player);
	if (!path.endTime)
		return Answer::refused("EVENT_OVER");
	for (auto *list : {&path.dailyList, &path.seasonList})
		for (PathQuest &quest : *list)
			finishQuest(player, quest, path.poolRow(quest.questID)["taskConfigID"].toInt());
	path.keep();
	player.push("prosperSync", player.state("prosperSync").clone());
	return {};
}
const Command finishPath{"finishAllPathProsper", "", finishAllQuests};

const Register prosper{{.name = "prosper",
						.requests = {{"prosperFinishQuest", prosperFinishQuest},
									 {"prosperLvReward", prosperLvReward},
									 {"prosperRestReward", prosperRestReward},
									 {"prosperLastReward", prosperLastReward},
									 {"prosperBuyExp", prosperBuyExp},
									 {"reqBuyProsperGift", reqBuyProsperGift}},
						.load = follow,
						.gives = {{ResourceTypeEnum::PROSPER_EXP, give}},
						.heard = count,
						.paid = deliver,
						.playerNewDay = followAndTell,
						.stageBegan = stageBegan}};

} // namespace

} // namespace server
