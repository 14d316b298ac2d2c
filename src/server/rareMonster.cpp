/*
 * Rolls for rare monsters when a player wins or sweeps stages in the world of the running
 * BATTLE_MAP event. seek() hears the deed, checks event and world, rolls up to the day's limit,
 * then gives the spoils, logs them and tells the client. Today's count lives in the player's
 * "pveSync" and is emptied by newDay(); the log lives in "rareMonster" and belongs to one round of
 * the event. eventCost() gives the cost of a challenge while the event is open in that world.
 */
#include "battle/NRand.h"
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/Feature.h"
#include "server/campaign.h"

#include <algorithm>

// Raiders hide in the stages of a world while its event is on: each victory there may catch one, so many a day.
namespace server {

namespace {

enum Stage { OPEN = 2 };
constexpr size_t mostRecords = 60;

Activity *openEvent(World &world)
{
	Activity *event = world.calendar().activityOf(ActivityTypeEnum::BATTLE_MAP);
	return event && event->stageCurrent == OPEN ? event : nullptr;
}

int worldOf(World &world, const Activity &event)
{
	return world.table("activity_config")[event.id]["parameter"]["world"].toInt();
}

// The limit may differ by day of the event, counted from 1. Opened on day 100, day 102 is the
// third; if the list has only two numbers, the last one goes on holding.
int mostToday(World &world, const Activity &event)
{
	const Value &days = world.table("battle_map")[event.id]["rareMonsterNum"];
	int64_t day = world.today() - event.stageTimestamp[OPEN - 1] / World::secondsOfDay + 1;
	return days.at(std::min(day, static_cast<int64_t>(days.size()))).toInt();
}

// {world, num} of today, in what the campaign tells at each login.
Value countOf(Player &player, int where)
{
	Value sync = player.state("pveSync");
	for (Value one : sync["rareNums"].items())
		if (one["world"] == where)
			return one;
	Value fresh = Value::table({{"world", where}, {"num", 0}});
	if (!sync["rareNums"])
		sync.set("rareNums", Value::list());
	Value(sync["rareNums"]).push(fresh);
	return fresh;
}

void seek(Player &player, const Happening &deed)
{
	World &world = player.world();
	bool isWon = deed.what == DeedEnum::BATTLE_WON && deed.kind == BattleTypeEnum::PVE_CHAPTER;
	// A sweep counts whatever its kind, a victory only in a chapter of the campaign. The event is
	// looked up for these deeds alone.
	Activity *event = isWon || deed.what == DeedEnum::STAGE_SWEPT ? openEvent(world) : nullptr;
	const Value &chapter = world.table("main_chapter")[world.table("main_section")[deed.which]["chapterID"]];
	if (!event || chapter["world"] != worldOf(world, *event))
		return;
	const Value &row = world.table("battle_map")[event->id];
	Value today = countOf(player, worldOf(world, *event));
	int before = today["num"].toInt(), most = mostToday(world, *event), caught = 0;
	battle::NRand random(static_cast<uint64_t>(player.now() * 71 + player.uid() * 7 + before));
	std::vector<Item> spoils;
	// One try for each victory in the deed. With 3 caught before and a limit of 5, a sweep of 10
	// ends at the second catch.
	for (int64_t i = 0; i < deed.count && before + caught < most; i++)
		if (random.chance(row["chance"].toInt())) {
			caught++;
			addTo(spoils, {dropOf(player, row["drops"].toInt())});
		}
	if (!caught)
		return;
	today.set("num", before + caught);
	player.give(spoils);
	Value state = player.state("rareMonster");
	// The first catch of a new round throws away the log of the one before.
	if (!state["records"] || state["round"] != event->round) {
		state.set("records", Value::list());
		state.set("round", event->round);
	}
	Value records = state["records"];
	records.push(Value::table({{"recordTime", player.now()}, {"rareNum", caught}, {"reward", engine::toRecord(spoils)}}));
	// Positions count from 1 and new records go to the end, so the oldest leaves first.
	while (records.size() > mostRecords)
		records.remove(1);
	player.push("pveRareMonster",
				Value::table({{"world", today["world"]}, {"rareNum", today["num"]}, {"reward", engine::toRecord(spoils)}}));
}

Answer pveMonsterLog(Player &player, const Value &)
{
	Activity *event = player.world().calendar().activityOf(ActivityTypeEnum::BATTLE_MAP);
	Value state = player.state("rareMonster");
	// Until the first catch of a new round the state still holds the old log, which mustn't be
	// shown as this round's.
	bool isOfThis = event && state["round"] == event->round;
	return Value::table({{"recordList", isOfThis ? state["records"].clone() : Value::list()}});
}

void newDay(Player &player)
{
	player.state("pveSync").set("rareNums", {});
	player.push("pveSync", player.state("pveSync").clone());
}

const Register rareMonster{{.name = "rareMonster",
							.requests = {{"pveMonsterLog", pveMonsterLog}},
							.news = {"pveRareMonster"},
							.heard = seek,
							.playerNewDay = newDay}};

} // namespace

const Value &eventCost(World &world, int where)
{
	// The result is a reference, so the empty value has to outlive the call.
	static const Value usual;
	const Activity *event = openEvent(world);
	return event && worldOf(world, *event) == where ? world.table("battle_map")[event->id]["challengeNeed"] : usual;
}

} // namespace server
