#include "server/ActivityEnum.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/leftRewards.h"
#include "server/luck.h"

#include <algorithm>

// The event's chest: two deeds bring points, points open it, and each so many openings bring a chest more.
namespace server {

namespace {

enum Stage { NOTICE = 1, OPEN, SETTLE }; // deeds bring points in the second one; points can be spent until all is over
constexpr int mostAtOnce = 50;

struct Group {
	struct Event {
		int eventID = 0;
		int64_t total = 0;
		FIELDS(eventID, total)
	};
	int groupID = 0;
	int64_t beginTimestamp = 0;
	std::vector<Event> events;
	int openCount = 0, countIndex = 1; // the next chest of those that count
	FIELDS(groupID, beginTimestamp, events, openCount, countIndex)
};
using Groups = std::vector<Group>;

Groups groupsOf(Player &player)
{
	return engine::fromRecord<Groups>(std::as_const(player).state("cycleTimeSync")["groups"]);
}
void keep(Player &player, const Groups &groups)
{
	player.state("cycleTimeSync").set("groups", engine::toRecord(groups));
}

const Value &rowOf(Player &player, int groupID)
{
	return player.world().table("cycle_time")[groupID];
}

const Activity *eventOf(Player &player, int groupID) // null: its turn is over
{
	const Activity *event = player.world().calendar().activity(rowOf(player, groupID)["activityID"].toInt());
	return event && !event->isOver() && event->chapterID == groupID ? event : nullptr;
}

// Chests that the openings have reached and nobody has claimed: the link was lost before the screen could.
std::vector<Item> unclaimed(Player &player, const Group &group)
{
	std::vector<Item> left;
	const Value &chests = rowOf(player, group.groupID)["chests"];
	for (int index = group.countIndex; const Value chest = chests.at(index); index++) {
		if (group.openCount < chest["openTimes"].toInt())
			break;
		addTo(left, costs(chest["reward"]));
	}
	return left;
}

bool follow(Player &player, Groups &groups)
{
	bool hasChanged = std::erase_if(groups, [&](const Group &one) {
						  const Activity *event = eventOf(player, one.groupID);
						  if (event && event->stageTimestamp.front() == one.beginTimestamp)
							  return false;
						  keepForLater(player, unclaimed(player, one));
						  return true;
					  }) > 0;
	for (auto [id, row] : player.world().table("cycle_time").entries()) {
		int groupID = id.toInt();
		const Activity *event = eventOf(player, groupID);
		if (!event || std::any_of(groups.begin(), groups.end(), [&](const Group &one) { return one.groupID == groupID; }))
			continue;
		Group &group = groups.emplace_back(Group{.groupID = groupID, .beginTimestamp = event->stageTimestamp.front()});
		for (const Value &eventID : row["eventID"].items())
			group.events.push_back({.eventID = eventID.toInt()});
		hasChanged = true;
	}
	return hasChanged;
}

void tell(Player &player)
{
	player.push("cycleTimeSync", player.state("cycleTimeSync").clone());
}

void load(Player &player)
{
	Groups groups = groupsOf(player);
	if (follow(player, groups))
		keep(player, groups);
}

void stageBegan(World &world, Activity &event)
{
	if (event.activityType != ActivityTypeEnum::CYCLE_TIME)
		return;
	for (auto &player : world.people()) {
		Groups groups = groupsOf(*player);
		if (!follow(*player, groups))
			continue;
		keep(*player, groups);
		tell(*player);
	}
}

// Each full "count" of a deed is worth "score" points.
void count(Player &player, const Happening &deed)
{
	Groups groups = groupsOf(player);
	int64_t points = 0;
	bool hasChanged = false;
	for (Group &group : groups) {
		const Activity *on = eventOf(player, group.groupID);
		if (!on || on->stageCurrent != OPEN)
			continue;
		for (Group::Event &event : group.events) {
			const Value &row = player.world().table("cycle_event")[event.eventID];
			if (engine::membersOf<DeedEnum>().value(row["type"].text()) != int(deed.what) ||
				(row["which"] && row["which"] != deed.which))
				continue;
			int64_t each = std::max<int64_t>(1, row["count"].toWhole()), before = event.total / each;
			event.total += deed.count;
			points += (event.total / each - before) * row["score"].toWhole();
			hasChanged = true;
		}
	}
	if (!hasChanged)
		return;
	keep(player, groups);
	if (points)
		player.give({{ResourceTypeEnum::CYCLE_EVENT_POINT, ResourceIDEnum::CYCLE_EVENT_POINT, points}});
	tell(player);
}

// One thing of one pool; the pools' chances are parts of their sum.
Item drawn(const Value &row, battle::NRand &luck)
{
	auto chances = engine::fromRecord<std::vector<int>>(row["poolsChance"]);
	std::vector<Item> things = costs(row["poolsReward"].at(1 + int64_t(drawByWeight(luck, chances))));
	return things[size_t(luck.RandomInt(0, int(things.size()) - 1))];
}

Answer cycleTimeOpen(Player &player, const Value &asked)
{
	Groups groups = groupsOf(player);
	auto isAsked = [&](const Group &one) { return asked["groupID"] == one.groupID; };
	auto group = std::find_if(groups.begin(), groups.end(), isAsked);
	if (group == groups.end() || !eventOf(player, group->groupID))
		return Answer::refused("EVENT_OVER");
	const Value &row = rowOf(player, group->groupID);
	int times = asked["times"].toInt();
	if (times < 0 || times > mostAtOnce)
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> reward;
	if (times == 0) {
		const Value &chest = row["chests"].at(group->countIndex);
		if (!chest || group->openCount < chest["openTimes"].toInt())
			return Answer::refused("TASK_NOT_READY");
		group->countIndex++;
		reward = costs(chest["reward"]);
		keep(player, groups);
	} else {
		std::vector<Item> price = costs(Value::list({row["keyNum"]}));
		price.front().count *= times;
		if (!player.pay(price))
			return Answer::refused("NOT_ENOUGH");
		groups = groupsOf(player); // paying may have counted as a deed
		group = std::find_if(groups.begin(), groups.end(), isAsked);
		for (int i = 0; i < times; i++) {
			battle::NRand luck = luckOf(player, "lucky chest " + std::to_string(group->beginTimestamp), ++group->openCount);
			addTo(reward, {drawn(row, luck)});
		}
		keep(player, groups);
	}
	Value answer =
		Value::table({{"openCount", group->openCount}, {"countIndex", group->countIndex}, {"reward", engine::toRecord(reward)}});
	player.give(reward);
	return answer;
}

const Register cycleTime{{.name = "cycleTime",
						  .requests = {{"cycleTimeOpen", cycleTimeOpen}},
						  .load = load,
						  .heard = count,
						  .stageBegan = stageBegan}};

} // namespace

} // namespace server
