#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/campaign.h"
#include "server/eventStages.h"

#include <algorithm>

// The chapters of events: stages that are won one after another while the event is open. Whoever has won a chapter to its end
// meets the next, harder one when the event comes again; else he begins anew.
namespace server {

namespace {

struct Progress {
	int root = 0, chapterID = 0, activityID = 0, round = 0, passed = 0;
	FIELDS(root, chapterID, activityID, round, passed)
};

const Value &chapterRow(Player &player, int chapterID)
{
	return player.world().table("activity_chapter")[chapterID];
}
const Value &sectionRow(Player &player, int sectionID)
{
	return player.world().table("activity_section")[sectionID];
}

std::vector<Progress> progressOf(Player &player)
{
	return engine::fromRecord<std::vector<Progress>>(std::as_const(player).state("activityChapterSync")["chapters"]);
}

void keep(Player &player, const std::vector<Progress> &all)
{
	player.state("activityChapterSync").set("chapters", engine::toRecord(all));
	player.push("activityChapterSync", player.state("activityChapterSync").clone());
}

// A season has several chapters at once, each as hard as its level.
std::vector<int> chaptersOf(World &world, const Activity &event)
{
	if (const Value &season = world.table("activity_season")[event.id])
		return engine::fromRecord<std::vector<int>>(season["chapters"]);
	bool isMine = event.activityType == ActivityTypeEnum::CHAPTER || event.activityType == ActivityTypeEnum::RECRUIT_UP;
	return isMine && event.chapterID ? std::vector<int>{*event.chapterID} : std::vector<int>();
}

// The stage of an event in which its chapter is open. RECRUIT_UP comes unannounced.
int stageOpen(const Activity &event)
{
	return event.activityType == ActivityTypeEnum::RECRUIT_UP ? 1 : 2;
}

// How each chapter stood when its event was announced anew, by root: somebody may still be fighting there.
Value lastTurns(Player &player)
{
	return player.state("lastEventChapters");
}

// Of the turn after this one.
int chapterAfter(Player &player, const Progress &last)
{
	const Value &row = chapterRow(player, last.chapterID);
	bool isWon = last.passed >= static_cast<int>(row["sections"].size());
	return isWon && row["nextID"].toInt() ? row["nextID"].toInt() : last.chapterID;
}

// Where this player begins, now that the event has come; isNew: at this moment. False: he has been told before.
bool beginChapters(Player &player, const Activity &event, std::vector<Progress> &all, bool isNew)
{
	bool hasBegun = false;
	for (int root : chaptersOf(player.world(), event)) {
		auto found = std::find_if(all.begin(), all.end(), [&](const Progress &one) { return one.root == root; });
		if (found == all.end())
			found = all.insert(all.end(), {.root = root, .chapterID = root});
		else if (!isNew && found->activityID == event.id && found->round == event.round)
			continue;
		lastTurns(player).set(root, engine::toRecord(*found));
		found->chapterID = chapterAfter(player, *found);
		found->activityID = event.id, found->round = event.round, found->passed = 0;
		hasBegun = true;
	}
	return hasBegun;
}

void load(Player &player)
{
	std::vector<Progress> all = progressOf(player);
	bool hasBegun = false;
	for (auto &[id, event] : player.world().calendar().activities())
		hasBegun |= beginChapters(player, event, all, false);
	if (hasBegun)
		keep(player, all);
}

void stageBegan(World &world, Activity &event)
{
	if (event.stageCurrent == 1)
		for (auto &player : world.people())
			if (std::vector<Progress> all = progressOf(*player); beginChapters(*player, event, all, true))
				keep(*player, all);
}

// The chapter of a stage, as the player stands in it; null: it isn't his.
Progress *chapterWith(Player &player, std::vector<Progress> &all, int sectionID)
{
	int chapterID = sectionRow(player, sectionID)["chapterID"].toInt();
	for (Progress &one : all)
		if (one.chapterID == chapterID)
			return &one;
	return nullptr;
}

bool isNext(Player &player, const Progress &chapter, int sectionID)
{
	return chapterRow(player, chapter.chapterID)["sections"].at(chapter.passed + 1) == sectionID;
}

bool isOpen(Player &player, const Value &asked)
{
	std::vector<Progress> all = progressOf(player);
	int sectionID = asked["sectionID"].toInt();
	const Progress *chapter = chapterWith(player, all, sectionID);
	if (!chapter || !isNext(player, *chapter, sectionID))
		return false;
	const Activity *event = player.world().calendar().activity(chapter->activityID);
	if (!event || event->round != chapter->round || event->stageCurrent != stageOpen(*event))
		return false;
	for (const Value &barred : chapterRow(player, chapter->chapterID)["heroUnable"].items())
		for (const Value &place : asked["party"]["heroInfos"].items())
			if (place["heroID"] == barred)
				return false;
	return true;
}

// The event has been announced, but nobody can have fought in it yet.
bool isToCome(Player &player, const Progress &chapter)
{
	const Activity *event = player.world().calendar().activity(chapter.activityID);
	return event && event->round == chapter.round && event->stageCurrent < stageOpen(*event);
}

// A stage of the turn before, whose battle has outlasted it. Who has won the chapter with it meets the harder one now.
bool passLast(Player &player, Progress &chapter, int sectionID)
{
	auto last = engine::fromRecord<Progress>(lastTurns(player)[chapter.root]);
	if (!isNext(player, last, sectionID))
		return false;
	last.passed++;
	lastTurns(player).set(chapter.root, engine::toRecord(last));
	chapter.chapterID = chapterAfter(player, last);
	return true;
}

// A battle that began while the event was open counts, whenever it ends.
bool pass(Player &player, int sectionID)
{
	std::vector<Progress> all = progressOf(player);
	for (Progress &one : all)
		if (isToCome(player, one) && passLast(player, one, sectionID)) {
			keep(player, all);
			return true;
		}
	Progress *chapter = chapterWith(player, all, sectionID);
	if (!chapter || isToCome(player, *chapter) || !isNext(player, *chapter, sectionID))
		return false;
	chapter->passed++;
	keep(player, all);
	return true;
}

// --- for developers

// All stages of its chapter up to this one.
Answer passUpTo(Player &player, const Value &args)
{
	int sectionID = argument(args, 1, "sectionID").toInt();
	std::vector<Progress> all = progressOf(player);
	Progress *chapter = chapterWith(player, all, sectionID);
	if (!chapter)
		return Answer::refused("EVENT_OVER");
	int place = 0;
	for (const Value &section : chapterRow(player, chapter->chapterID)["sections"].items()) {
		place++;
		if (section == sectionID)
			chapter->passed = std::max(chapter->passed, place);
	}
	keep(player, all);
	return {};
}
const Command passCommands[] = {{"passActivityChapter", "{sectionID = N}", passUpTo},
								{"activityPveChapter", "{sectionID = N}", passUpTo}};

const Register eventChapter{{.name = "eventChapter", .load = load, .stageBegan = stageBegan}};
const HostedBattles battles{
	eventStages(BattleTypeEnum::ACTIVITY_CHAPTER,
				{.isOpen = isOpen,
				 .pay = [](Player &player,
						   int sectionID) { return payStamina(player, costs(sectionRow(player, sectionID)["challengeNeed"])); },
				 .pass = pass,
				 .rewardOf =
					 [](Player &player, int sectionID, bool isFirst) {
						 return isFirst ? costs(sectionRow(player, sectionID)["rewardShow"]) : std::vector<Item>();
					 }})};

} // namespace

} // namespace server
