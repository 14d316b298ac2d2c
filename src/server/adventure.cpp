/*
 * Sets the rules of an event in which a player wins the sections of a chapter in order, with a
 * stamina that is filled up daily. load() and stageBegan() lead to begin(), which starts a player
 * anew for each activity and round. The battles run through eventStages(), which is handed
 * isOpen(), pay(), pass() and rewardOf(). They share the state "adventureDataSyn", where
 * passSectionID marks how far he has come.
 */
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/eventStages.h"

#include <algorithm>

// The adventure: a chapter whose stages are won one after another with a strength of its own, which is new every day. Some of
// them may be fought again.
namespace server {

namespace {

constexpr int open = 2; // its stage, after the announcement
constexpr Item stamina{.type = ResourceTypeEnum::ADVENTURE_STA, .id = ResourceIDEnum::ADVENTURE_STA, .count = 1};

const Value &chapterRow(World &world, int chapterID)
{
	return world.table("adventure_chapter")[chapterID];
}
const Value &sectionRow(World &world, int sectionID)
{
	return world.table("adventure_section")[sectionID];
}

// Places turn section IDs into an order that can be compared. In the sections 11, 12, 15 the place
// of 15 is 3. An ID that isn't among them gives 0, and so does the mark of a player who has passed
// nothing.
int placeOf(World &world, int chapterID, int sectionID) // from 1; 0: none
{
	int place = 0;
	for (const Value &one : chapterRow(world, chapterID)["sections"].items()) {
		place++;
		if (one == sectionID)
			return place;
	}
	return 0;
}

// The first adventure in the calendar that has a chapter, whatever its stage; null when there is
// none. Who needs a running one must look at stageCurrent as well.
const Activity *event(World &world)
{
	for (auto &[id, activity] : world.calendar().activities())
		if (activity.activityType == ActivityTypeEnum::ADVENTURE && activity.chapterID)
			return &activity;
	return nullptr;
}

// The count among the player's things is the one that holds. The state has a mere copy of it, so
// this must follow when stamina is given or paid.
void tellStamina(Player &player)
{
	int64_t count = player.count(stamina);
	player.state("adventureDataSyn").set("stamina", count);
	player.push("adventureStamtainSyn", Value::table({{"stamina", count}}));
}

void fillUp(Player &player)
{
	Value state = player.state("adventureDataSyn");
	// With a staminaMax of 10 and 3 left he gets 7; with 12 left nothing is taken away. The
	// maximum comes from the chapterID in the state, so begin() has to set that first.
	int64_t missing = chapterRow(player.world(), state["chapterID"].toInt())["staminaMax"].toWhole() - player.count(stamina);
	if (missing > 0)
		player.give({{.type = stamina.type, .id = stamina.id, .count = missing}});
	tellStamina(player);
}

// Each time the event comes he begins anew; isNew: at this moment.
void begin(Player &player, const Activity &activity, bool isNew)
{
	// Both are handles on the stored tables: set() writes straight into the player's data. The
	// same activity in another round counts as a new one.
	Value state = player.state("adventureDataSyn"), run = player.state("adventure");
	if (!isNew && state["activityID"] == activity.id && run["round"] == activity.round)
		return;
	run.set("round", activity.round);
	state.set("activityID", activity.id);
	state.set("chapterID", *activity.chapterID);
	// Without a mark placeOf() gives 0, so the first section is the next to win.
	state.set("passSectionID", Value());
	// Ahead of the push, because it also writes the new stamina into the state that is sent.
	fillUp(player);
	player.push("adventureDataSyn", state.clone());
}

void load(Player &player)
{
	if (const Activity *activity = event(player.world()))
		begin(player, *activity, false);
}

void stageBegan(World &world, Activity &activity)
{
	// At the first stage, before the event opens, each player is reset, even one whose activity
	// and round already match.
	if (activity.activityType == ActivityTypeEnum::ADVENTURE && activity.stageCurrent == 1 && activity.chapterID)
		for (auto &player : world.people())
			begin(*player, activity, true);
}

bool isOpen(Player &player, const Value &asked)
{
	World &world = player.world();
	const Activity *activity = event(world);
	int sectionID = asked["sectionID"].toInt();
	const Value &row = sectionRow(world, sectionID);
	if (!activity || activity->stageCurrent != open || !row || row["chapterID"] != *activity->chapterID)
		return false;
	// With two sections passed, the third is open, the first two are open where isRepeat is set,
	// and the fourth isn't yet.
	int place = placeOf(world, *activity->chapterID, sectionID);
	int passed = placeOf(world, *activity->chapterID, player.state("adventureDataSyn")["passSectionID"].toInt());
	return place == passed + 1 || (place <= passed && row["isRepeat"].toInt());
}

bool pay(Player &player, int sectionID)
{
	World &world = player.world();
	// A free fight takes nothing, but the stamina is told all the same.
	bool isFree = world.table("battle_section")[sectionID]["isChallengeFree"].toInt();
	if (!isFree && !player.pay(costs(sectionRow(world, sectionID)["challengeNeed"])))
		return false;
	tellStamina(player);
	return true;
}

bool pass(Player &player, int sectionID)
{
	World &world = player.world();
	Value state = player.state("adventureDataSyn");
	int chapterID = state["chapterID"].toInt();
	// The mark moves one section at a time. Winning an earlier section again gives false and
	// changes nothing, so the mark doesn't go back.
	if (placeOf(world, chapterID, sectionID) != placeOf(world, chapterID, state["passSectionID"].toInt()) + 1)
		return false;
	state.set("passSectionID", sectionID);
	player.push("adventureChapterDataSyn", Value::table({{"passSectionID", sectionID}}));
	return true;
}

std::vector<Item> rewardOf(Player &player, int sectionID, bool isFirst)
{
	const Value &row = sectionRow(player.world(), sectionID);
	// What rewardShow lists comes on top of the first or the repeated reward.
	std::vector<Item> reward = costs(row[isFirst ? "rewardFDShow" : "rewardRepeatShow"]), always = costs(row["rewardShow"]);
	reward.insert(reward.end(), always.begin(), always.end());
	return reward;
}

// --- for developers

// All stages of its chapter up to this one.
Answer passUpTo(Player &player, const Value &args)
{
	int sectionID = argument(args, 1, "sectionID").toInt(), chapterID = player.state("adventureDataSyn")["chapterID"].toInt();
	int last = placeOf(player.world(), chapterID, sectionID);
	if (!last)
		return Answer::refused("EVENT_OVER");
	// In the chapter's order, because pass() takes just the next section. Asked for the third when
	// one is passed, it refuses the first and then moves over the second and the third.
	for (const Value &section : chapterRow(player.world(), chapterID)["sections"].items())
		if (placeOf(player.world(), chapterID, section.toInt()) <= last)
			pass(player, section.toInt());
	return {};
}
const Command passCommand{"adventurePassSection", "{sectionID = N}", passUpTo};

const Register adventure{{.name = "adventure",
						  .load = load,
						  .playerNewDay =
							  [](Player &player) {
								  if (event(player.world()))
									  fillUp(player);
							  },
						  .stageBegan = stageBegan}};
const HostedBattles battles{
	eventStages(BattleTypeEnum::ADVENTURE_CHAPTER, {.isOpen = isOpen, .pay = pay, .pass = pass, .rewardOf = rewardOf})};

} // namespace

} // namespace server
