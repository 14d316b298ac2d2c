#include "server/ActivityEnum.h"
#include "server/Feature.h"
#include "server/TaskEnum.h"
#include "server/leftRewards.h"
#include "server/tasks.h"

#include <algorithm>

// Tasks that are there for a week. They are seen before they begin, and their rewards can be claimed until the event is over.
namespace server {

namespace {

enum Stage { NOTICE = 1, OPEN, SETTLE }; // deeds count in the second one

struct Event {
	int activityID = 0, round = 0;
	std::vector<Quest> tasks;
	FIELDS(activityID, round, tasks)
};
using Events = std::vector<Event>;

Events eventsOf(Player &player)
{
	return engine::fromRecord<Events>(std::as_const(player).state("limitedTimeSync")["activitys"]);
}
void keep(Player &player, const Events &events)
{
	player.state("limitedTimeSync").set("activitys", engine::toRecord(events));
}

int taskOf(Player &player, const Quest &quest)
{
	return player.world().table("limited_time_task")[quest.questID]["taskID"].toInt();
}

// Each week has tasks of its own, in turn.
const Value &questsOf(const Value &row, int round)
{
	const Value &weeks = row["quests"];
	return weeks.empty() ? weeks : weeks.at(1 + (round - 1) % int64_t(weeks.size()));
}

void countDay(Player &player, Event &event)
{
	for (Quest &quest : event.tasks)
		countToday(player, quest, taskOf(player, quest));
}

// What is over goes, what has begun comes. True: something has changed.
bool follow(Player &player, Events &events)
{
	Calendar &calendar = player.world().calendar();
	bool hasChanged = std::erase_if(events, [&](const Event &one) {
						  const Activity *on = calendar.activity(one.activityID);
						  if (on && !on->isOver() && on->round == one.round)
							  return false;
						  for (const Quest &quest : one.tasks)
							  if (quest.state == QuestStateEnum::COMPLETE)
								  keepForLater(player, costs(player.world().table("limited_time_task")[quest.questID]["reward"]));
						  return true;
					  }) > 0;
	for (auto [id, row] : player.world().table("limited_time").entries()) {
		const Activity *on = calendar.activity(id.toInt());
		if (!on || on->isOver() ||
			std::any_of(events.begin(), events.end(), [&](const Event &one) { return one.activityID == on->id; }))
			continue;
		Event &event = events.emplace_back(Event{.activityID = on->id, .round = on->round});
		for (const Value &questID : questsOf(row, on->round).items())
			if (int taskID = taskOf(player, {.questID = questID.toInt()}); hasDaysFor(player, *on, taskID))
				event.tasks.push_back(beginQuest(player, questID.toInt(), taskID));
		if (on->stageCurrent == OPEN)
			countDay(player, event);
		hasChanged = true;
	}
	return hasChanged;
}

void load(Player &player)
{
	Events events = eventsOf(player);
	if (follow(player, events))
		keep(player, events);
}

void stageBegan(World &world, Activity &event)
{
	if (event.activityType != ActivityTypeEnum::LIMITED_TIME)
		return;
	for (auto &player : world.people()) {
		Events events = eventsOf(*player);
		bool hasChanged = event.stageCurrent == OPEN;
		for (Event &one : events)
			if (hasChanged && one.activityID == event.id && one.round == event.round)
				countDay(*player, one);
		if (!follow(*player, events) && !hasChanged)
			continue;
		keep(*player, events);
		player->push("limitedTimeSync", player->state("limitedTimeSync").clone());
	}
}

void count(Player &player, const Happening &deed)
{
	Events events = eventsOf(player), changed;
	for (Event &event : events) {
		const Activity *on = player.world().calendar().activity(event.activityID);
		if (!on || on->stageCurrent != OPEN)
			continue;
		Event news{.activityID = event.activityID, .round = event.round};
		for (Quest &quest : event.tasks)
			if (countQuest(player, quest, taskOf(player, quest), deed))
				news.tasks.push_back(quest);
		if (!news.tasks.empty())
			changed.push_back(news);
	}
	if (changed.empty())
		return;
	keep(player, events);
	player.push("limitedTimeUpdate", Value::table({{"activitys", engine::toRecord(changed)}}));
}

Answer limitedTimeReward(Player &player, const Value &asked)
{
	Events events = eventsOf(player);
	auto event =
		std::find_if(events.begin(), events.end(), [&](const Event &one) { return asked["activityID"] == one.activityID; });
	if (event == events.end() || !player.world().calendar().activity(event->activityID))
		return Answer::refused("EVENT_OVER");
	auto quest =
		std::find_if(event->tasks.begin(), event->tasks.end(), [&](const Quest &one) { return asked["questID"] == one.questID; });
	if (quest == event->tasks.end() || quest->state != QuestStateEnum::COMPLETE)
		return Answer::refused("TASK_NOT_READY");
	quest->state = QuestStateEnum::REWARDED;
	Value task = engine::toRecord(*quest);
	std::vector<Item> reward = costs(player.world().table("limited_time_task")[quest->questID]["reward"]);
	keep(player, events);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}, {"task", task}});
}

const Register limitedTime{{.name = "limitedTime",
							.requests = {{"limitedTimeReward", limitedTimeReward}},
							.load = load,
							.heard = count,
							.stageBegan = stageBegan}};

} // namespace

} // namespace server
