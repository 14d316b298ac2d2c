/*
 * Decides when a task of the table "task" can be had, how much of it is done and when it is
 * complete. beginQuest() makes a Quest, which countQuest(), countToday() and finishQuest() carry
 * on; all of them set progress by way of reach(), the one place here where a quest becomes
 * complete. isOffered(), isLeftToday() and hasDaysFor() change no quest and only answer questions
 * about a task. A Quest doesn't hold its taskID, so the caller must pass the same one each time,
 * and must store the result himself.
 */
#include "server/tasks.h"

#include "engine/base/Log.h"
#include "server/TaskEnum.h"
#include "server/academy.h"
#include "server/campaign.h"
#include "server/child.h"
#include "server/council.h"
#include "server/guard.h"

#include <algorithm>

namespace server {

namespace {

const Value &rowOf(Player &player, int taskID)
{
	return player.world().table("task")[taskID];
}

// No value when the table names a deed that DeedEnum lacks. Such a task is never counted, and each
// such name is reported once.
std::optional<int> deedOf(const Value &row)
{
	auto deed = engine::membersOf<DeedEnum>().value(row["type"].text());
	if (!deed)
		engine::reportOnce(row["type"].toText(), "server: a task asks for the unknown deed \"" + row["type"].toText() + "\"");
	return deed;
}

// An empty list lets nothing through, unlike an empty column.
bool isAllowed(const Value &column, int64_t one) // a number, a list, or nothing for all
{
	if (!column.isList())
		return !column || column == one;
	for (const Value &item : column.items())
		if (item == one)
			return true;
	return false;
}

// An aim of 0 or none counts as 1, so that no task is complete with nothing done. Progress stops
// at the aim: with an aim of 3, a progress of 5 is kept as 3. Only a quest in PROGRESS changes its
// state, so one that has been rewarded doesn't become complete again.
void reach(Quest &quest, const Value &row, int64_t progress)
{
	int64_t aim = std::max<int64_t>(1, row["aimParam"].toWhole());
	quest.progress = std::clamp<int64_t>(progress, 0, aim); // what is given back may have been spent before it began
	if (quest.progress >= aim && quest.state == QuestStateEnum::PROGRESS)
		quest.state = QuestStateEnum::COMPLETE;
}

bool canTrainHeroes(Player &player)
{
	const Value &levels = player.world().table("hero_level");
	return std::ranges::any_of(player.lord().heroInfos, [&](const Hero &hero) { return !levels[hero.level]["needRes"].empty(); });
}

bool hasFellows(Player &player) // other members of his alliance, who receive those on tour
{
	const Alliance *alliance = std::as_const(player.world()).alliance(player.lord().allianceID);
	return alliance && alliance->members.size() > 1;
}

// Whether there is anybody left with whom he can do it.
bool canBeDone(Player &player, const Value &task)
{
	switch (deedOf(task).value_or(0)) {
	case DeedEnum::HERO_TRAINED: return canTrainHeroes(player);
	case DeedEnum::BOOK_READ:
	case DeedEnum::KNOWLEDGE_GOT: return canAnybodyLearn(player);
	case DeedEnum::TOUR_MADE: return canAnybodyLearn(player) && hasFellows(player);
	case DeedEnum::CHILD_TRAINED: return hasPupils(player);
	case DeedEnum::GUARD_MERGED: return canAnnex(player);
	default: return true;
	}
}

} // namespace

Quest beginQuest(Player &player, int questID, int taskID)
{
	Quest quest{.questID = questID};
	const Value &row = rowOf(player, taskID);
	auto deed = deedOf(row);
	if (!deed || !row["isEver"])
		return quest;
	auto what = static_cast<DeedEnum::Number>(*deed);
	// Without "which" the number of all such deeds counts, and the loop adds 0 for the one empty
	// value. With [7, 9], of which 7 was done twice and 9 once, it starts from 0 and comes to 3.
	int64_t done = row["which"] ? 0 : player.hasDone(what);
	for (const Value &which : (row["which"].isList() ? row["which"] : Value::list({row["which"]})).items())
		done += which ? player.hasDone(what, which.toWhole()) : 0;
	reach(quest, row, done);
	return quest;
}

bool isOffered(Player &player, const Value &row)
{
	if (auto after = engine::membersOf<DeedEnum>().value(row["after"].text()); after && !player.hasDone(DeedEnum::Number(*after)))
		return false;
	if (row["inAlliance"] && !player.lord().allianceID)
		return false;
	if (!isUnlocked(player, row["jumpID"].toInt() / 100)) // a page's number begins with its system's
		return false;
	const Value &task = rowOf(player, row["taskID"].toInt(row["taskConfigID"].toInt()));
	return task["isEver"] || canBeDone(player, task);
}

bool isLeftToday(Player &player, int taskID)
{
	const Value &task = rowOf(player, taskID);
	switch (deedOf(task).value_or(0)) {
	case DeedEnum::TASK_DONE: {
		auto tasks = engine::fromRecord<std::vector<Quest>>(std::as_const(player).state("cycleQuestSync")["tasks"]);
		// What can still be claimed is whatever isn't REWARDED: with ten tasks, six of them
		// rewarded, and an aim of 5, only 4 are left and the answer is false.
		return std::ranges::count_if(tasks, [](const Quest &one) { return one.state != QuestStateEnum::REWARDED; }) >=
			   task["aimParam"].toWhole();
	}
	case DeedEnum::TOUR_MADE: return canTour(player);
	default: return true;
	}
}

bool hasDaysFor(Player &player, const Activity &event, int taskID)
{
	enum Stage { OPEN = 2, SETTLE }; // deeds count in the first of them
	const Value &task = rowOf(player, taskID);
	if (deedOf(task) != DeedEnum::LOGGED_IN || event.stageTimestamp.size() < SETTLE)
		return true;
	int64_t first = std::max(player.now(), event.stageTimestamp[OPEN - 1]);
	int64_t last = event.stageTimestamp[SETTLE - 1] - World::secondsOfDay; // a day that ends early may be over before he comes
	// Both ends are whole days and both count. If it is day 100 and the settling begins at noon of
	// day 107, last falls on day 106, which leaves 106 - 100 + 1 = 7 logins.
	return task["aimParam"].toWhole() <= last / World::secondsOfDay - first / World::secondsOfDay + 1;
}

bool opensTasks(const Happening &deed)
{
	return deed.what == DeedEnum::PLAYER_LEVEL || deed.what == DeedEnum::CHILD_BORN || deed.what == DeedEnum::GUARD_GOT ||
		   deed.what == DeedEnum::ALLIANCE_JOINED || deed.what == DeedEnum::HUNTED;
}

bool countQuest(Player &player, Quest &quest, int taskID, const Happening &deed)
{
	const Value &row = rowOf(player, taskID);
	if (quest.state != QuestStateEnum::PROGRESS || deedOf(row) != deed.what || !isAllowed(row["which"], deed.which) ||
		!isAllowed(row["kind"], deed.kind))
		return false;
	int64_t before = quest.progress;
	// A level deed tells the height reached, others how many were done: with an aim of 10 and a
	// progress of 2, a level of 7 leads to 7, but a count of 1 to 3.
	reach(quest, row, deed.isLevel ? std::max(before, deed.count) : before + deed.count);
	return quest.progress != before || quest.state != QuestStateEnum::PROGRESS; // an update may have lowered the aim to it
}

void countToday(Player &player, Quest &quest, int taskID)
{
	// Nothing here remembers that the login was counted, so call this once for a new quest.
	if (player.state("login")["day"] == player.world().today())
		countQuest(player, quest, taskID, {.what = DeedEnum::LOGGED_IN});
}

bool finishQuest(Player &player, Quest &quest, int taskID)
{
	if (quest.state != QuestStateEnum::PROGRESS)
		return false;
	const Value &row = rowOf(player, taskID);
	reach(quest, row, std::max<int64_t>(1, row["aimParam"].toWhole()));
	return true;
}

} // namespace server
