#include "server/Commands.h"
#include "server/Feature.h"
#include "server/TaskEnum.h"
#include "server/leftRewards.h"
#include "server/tasks.h"

#include <algorithm>

// The day's tasks. Each that is done makes the day livelier, and opens boxes at its bar.
namespace server {

namespace {

// What "cycleQuestSync" tells, opened for one answer. keep() writes it back.
struct Day {
	std::vector<Quest> tasks;
	int64_t activeVal = 0;
	std::vector<int> rewardActive; // boxes that have been opened
	FIELDS(tasks, activeVal, rewardActive)

	explicit Day(Player &of) : player(of) { engine::readRecord(std::as_const(of).state("cycleQuestSync"), *this); }
	void keep() const { engine::writeRecord(player.state("cycleQuestSync"), *this); }
	const Value &row(const Quest &task) const { return player.world().table("daily_task")[task.questID]; }

	// Without ids all that wait; which it were is added to them.
	std::vector<Item> takeTasks(const std::vector<int> &wanted, std::vector<int> &taken)
	{
		std::vector<Item> reward;
		for (Quest &task : tasks) {
			if (task.state != QuestStateEnum::COMPLETE || (!wanted.empty() && !std::ranges::count(wanted, task.questID)))
				continue;
			task.state = QuestStateEnum::REWARDED;
			taken.push_back(task.questID);
			std::vector<Item> things = costs(row(task)["reward"]);
			reward.insert(reward.end(), things.begin(), things.end());
			activeVal += row(task)["active"].toWhole();
		}
		return reward;
	}
	std::vector<Item> openBoxes(int wanted, std::vector<int> &opened) // 0: all
	{
		std::vector<Item> reward;
		for (auto [id, box] : player.world().table("active_task").entries()) {
			if (std::ranges::count(rewardActive, id.toInt()) || activeVal < box["targetActive"].toWhole() ||
				(wanted && wanted != id.toInt()))
				continue;
			opened.push_back(id.toInt());
			std::vector<Item> things = costs(box["reward"]);
			reward.insert(reward.end(), things.begin(), things.end());
		}
		rewardActive.insert(rewardActive.end(), opened.begin(), opened.end());
		return reward;
	}

	Player &player;
};

// Tasks come when the lord can go where they are done.
std::vector<Quest> addOpened(Day &day)
{
	std::vector<Quest> added;
	for (auto [id, row] : day.player.world().table("daily_task").entries()) {
		bool isThere =
			std::any_of(day.tasks.begin(), day.tasks.end(), [id = id.toInt()](const Quest &one) { return one.questID == id; });
		if (!isThere && isOffered(day.player, row))
			added.push_back(beginQuest(day.player, id.toInt(), row["taskID"].toInt()));
	}
	day.tasks.insert(day.tasks.end(), added.begin(), added.end());
	return added;
}

void begin(Player &player)
{
	Value last = player.state("cycleQuest");
	if (last["day"] == player.world().today())
		return;
	last.set("day", player.world().today());
	Day day(player);
	std::vector<int> done;
	std::vector<Item> left = day.takeTasks({}, done);
	auto count = int64_t(done.size()); // boxes come to them
	addTo(left, day.openBoxes(0, done));
	keepForLater(player, left);
	day.tasks.clear();
	day.rewardActive.clear();
	day.activeVal = 0;
	addOpened(day);
	day.keep();
	player.push("cycleQuestSync", player.state("cycleQuestSync").clone());
	if (count) // what waited at midnight counts for what asks for a day's tasks
		player.happened({.what = DeedEnum::TASK_DONE, .count = count});
}

void load(Player &player)
{
	begin(player);
	Day day(player);
	if (!addOpened(day).empty()) // an update has brought more
		day.keep();
}

void count(Player &player, const Happening &deed)
{
	Day day(player);
	std::vector<Quest> changed;
	for (Quest &task : day.tasks)
		if (countQuest(player, task, day.row(task)["taskID"].toInt(), deed))
			changed.push_back(task);
	if (opensTasks(deed))
		for (const Quest &task : addOpened(day))
			changed.push_back(task);
	if (changed.empty())
		return;
	day.keep();
	player.push("cycleQuestUpdate", Value::table({{"tasks", engine::toRecord(changed)}}));
}

Answer cycleQuestReward(Player &player, const Value &asked)
{
	Day day(player);
	int64_t before = day.activeVal;
	std::vector<int> taken;
	std::vector<Item> reward = day.takeTasks(engine::fromRecord<std::vector<int>>(asked["questIDs"]), taken);
	if (taken.empty())
		return Answer::refused("TASK_NOT_READY");
	day.keep();
	player.give(reward);
	player.happened({.what = DeedEnum::TASK_DONE, .count = int64_t(taken.size())});
	return Value::table({{"taskList", engine::toRecord(Day(player).tasks)},
						 {"flagMap", engine::toRecord(taken)},
						 {"activeVal", day.activeVal - before},
						 {"activeSum", day.activeVal},
						 {"reward", engine::toRecord(reward)}});
}

Answer cycleActiveReward(Player &player, const Value &asked)
{
	Day day(player);
	std::vector<int> opened;
	std::vector<Item> reward = day.openBoxes(asked["activeID"].toInt(), opened);
	if (opened.empty())
		return Answer::refused("TASK_NOT_READY");
	day.keep();
	player.give(reward);
	return Value::table({{"activeIDs", engine::toRecord(opened)}, {"reward", engine::toRecord(reward)}});
}

// --- for developers

Answer finish(Player &player, const Value &args)
{
	auto wanted = engine::fromRecord<std::vector<int>>(args["questIDs"] ? args["questIDs"] : args);
	Day day(player);
	for (Quest &task : day.tasks)
		if (wanted.empty() || std::ranges::count(wanted, task.questID))
			finishQuest(player, task, day.row(task)["taskID"].toInt());
	day.keep();
	player.push("cycleQuestSync", player.state("cycleQuestSync").clone());
	return {};
}
const Command finishAll{"finishAllCycleQuest", "", [](Player &player, const Value &) { return finish(player, {}); }};
const Command finishSome{"finishCycleQuestList", "{questIDs = {N, N}}", finish};

const Register cycleQuest{{.name = "cycleQuest",
						   .requests = {{"cycleQuestReward", cycleQuestReward}, {"cycleActiveReward", cycleActiveReward}},
						   .load = load,
						   .heard = count,
						   .playerNewDay = begin}};

} // namespace

} // namespace server
