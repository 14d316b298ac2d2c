/*
 * Keeps a lord's place in a row of chapters: deeds advance the missions of the current one, a
 * finished mission pays when asked and may give way to its successor, and once all chains are at
 * their end the chapter pays and lets the next begin. The handlers open a Chapter from the
 * player's state, change it and call keep(), which also works out the chapter's state; without
 * that call the changes are lost. Whatever reads the stored state for an answer or a push has to
 * come after keep().
 */
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/TaskEnum.h"
#include "server/tasks.h"

#include <algorithm>

// The missions that lead a lord through his kingdom, chapter by chapter.
namespace server {

namespace {

// What "missionChapterSync" tells, opened for one answer. keep() writes it back.
struct Chapter {
	// Index 0 means that no chapter has begun yet; load() then begins the first.
	int chapterIndex = 0, chapterState = 0; // ChapterStateEnum
	bool isOver = false;                    // it is the last one
	// One quest for each chain: a follow-up takes its predecessor's place.
	std::vector<Quest> missions;
	FIELDS(chapterIndex, chapterState, isOver, missions)

	explicit Chapter(Player &of) : player(of) { engine::readRecord(std::as_const(of).state("missionChapterSync"), *this); }
	void keep()
	{
		// A mission whose row names a next one doesn't count as done, since its follow-up is still
		// to come. The comparison needs the states to rise from PROGRESS over COMPLETE to
		// REWARDED. An empty list passes, so a chapter without missions goes straight to
		// GETREWARD.
		auto all = [this](int state) { // a story is done with its last part
			return std::all_of(missions.begin(), missions.end(),
							   [&](auto &one) { return one.state >= state && !mission(one.questID)["next"]; });
		};
		// REWARDED has to stay: worked out anew from its paid missions, the chapter would fall
		// back to GETREWARD and could pay a second time.
		if (chapterState != ChapterStateEnum::REWARDED)
			chapterState = all(QuestStateEnum::REWARDED)   ? ChapterStateEnum::GETREWARD
						   : all(QuestStateEnum::COMPLETE) ? ChapterStateEnum::COMPLETE
														   : ChapterStateEnum::PROGRESS;
		engine::writeRecord(player.state("missionChapterSync"), *this);
	}
	Value toRecord() const { return player.state("missionChapterSync").clone(); }
	const Value &row() const { return rowOf(chapterIndex); }
	const Value &rowOf(int index) const { return player.world().table("mission_chapter")[index]; }
	const Value &mission(int questID) const { return player.world().table("mission")[questID]; }
	// Leaves isOver alone and stores nothing; both are up to the caller.
	void begin(int index)
	{
		chapterIndex = index;
		chapterState = ChapterStateEnum::PROGRESS;
		missions.clear();
		for (const Value &id : row()["missions"].items())
			missions.push_back(beginQuest(player, id.toInt(), mission(id.toInt())["taskID"].toInt()));
	}

	Player &player;
};

void load(Player &player)
{
	Chapter chapter(player);
	if (!chapter.chapterIndex)
		chapter.begin(1);
	for (Quest &quest : chapter.missions) {
		int taskID = chapter.mission(quest.questID)["taskID"].toInt();
		if (quest.state != QuestStateEnum::PROGRESS) // an update may ask for more: what is done stays done, and looks so
			quest.progress = std::max(quest.progress, player.world().table("task")[taskID]["aimParam"].toWhole());
		else if (Quest now = beginQuest(player, quest.questID, taskID); now.progress > quest.progress)
			quest = now; // or for another deed, which he has done before
	}
	chapter.isOver = !chapter.rowOf(chapter.chapterIndex + 1); // an update may bring another
	chapter.keep();
}

void count(Player &player, const Happening &deed)
{
	Chapter chapter(player);
	std::vector<Quest> changed;
	for (Quest &quest : chapter.missions)
		if (countQuest(player, quest, chapter.mission(quest.questID)["taskID"].toInt(), deed))
			changed.push_back(quest);
	if (changed.empty())
		return;
	// Comes first, because keep() brings chapterState up to date for the push below.
	chapter.keep();
	player.push("missionChapterUpdate",
				Value::table({{"chapterState", chapter.chapterState}, {"missions", engine::toRecord(changed)}}));
}

Answer missionReward(Player &player, const Value &asked)
{
	Chapter chapter(player);
	auto found = std::find_if(chapter.missions.begin(), chapter.missions.end(),
							  [&](const Quest &one) { return asked["questID"] == one.questID; });
	if (found == chapter.missions.end() || found->state != QuestStateEnum::COMPLETE)
		return Answer::refused("TASK_NOT_READY");
	// Taken before the quest is overwritten, as row and reward belong to the finished mission.
	const Value &row = chapter.mission(found->questID);
	std::vector<Item> reward = costs(row["reward"]);
	if (int next = row["next"].toInt()) // the story goes on
		*found = beginQuest(player, next, chapter.mission(next)["taskID"].toInt());
	else
		found->state = QuestStateEnum::REWARDED;
	// Kept before giving: should the reward set off count(), that opens a Chapter of its own, and
	// a later keep() from here would overwrite what it counted. For the same reason the answer is
	// read from a fresh Chapter.
	chapter.keep();
	player.give(reward);
	Chapter now(player);
	return Value::table(
		{{"reward", engine::toRecord(reward)}, {"missions", engine::toRecord(now.missions)}, {"chapterState", now.chapterState}});
}

Answer missionChapterReward(Player &player, const Value &asked)
{
	Chapter chapter(player);
	if (asked["chapterIndex"] != chapter.chapterIndex || chapter.chapterState != ChapterStateEnum::GETREWARD)
		return Answer::refused("TASK_NOT_READY");
	chapter.chapterState = ChapterStateEnum::REWARDED;
	std::vector<Item> reward;
	// Only entries of type 1 go into the reward; others are passed over.
	for (const Value &one : chapter.row()["rewards"].items())
		if (one["type"] == 1)
			reward.push_back(costs(Value::list({one["data"]})).front());
	chapter.keep();
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

Answer missionNextChapter(Player &player, const Value &asked)
{
	Chapter chapter(player);
	if (asked["chapterIndex"] != chapter.chapterIndex || chapter.chapterState != ChapterStateEnum::REWARDED || chapter.isOver)
		return Answer::refused("TASK_NOT_READY");
	// begin() moves chapterIndex, so the next line looks one beyond the new chapter: going from 3
	// to 4, it asks for row 5.
	chapter.begin(chapter.chapterIndex + 1);
	chapter.isOver = !chapter.rowOf(chapter.chapterIndex + 1);
	chapter.keep();
	return chapter.toRecord();
}

// --- for developers

void tellAll(Player &player)
{
	player.push("missionChapterSync", player.state("missionChapterSync").clone());
}

// One mission, or without an id all of the chapter.
Answer finish(Player &player, const Value &args)
{
	int wanted = argument(args, 1, "questID").toInt();
	Chapter chapter(player);
	for (Quest &quest : chapter.missions)
		if (!wanted || quest.questID == wanted)
			finishQuest(player, quest, chapter.mission(quest.questID)["taskID"].toInt());
	chapter.keep();
	tellAll(player);
	return {};
}
Answer skipTo(Player &player, const Value &args)
{
	Chapter chapter(player);
	int index = argument(args, 1, "chapterIndex").toInt();
	if (!chapter.rowOf(index))
		return Answer::refused("WRONG_PARAMETER");
	chapter.begin(index);
	chapter.isOver = !chapter.rowOf(index + 1);
	chapter.keep();
	tellAll(player);
	return {};
}
Answer finishAllChapters(Player &player, const Value &)
{
	// Jumps straight to the highest index in the table and finishes that chapter's missions; the
	// chapters between aren't gone through, nor are their rewards given.
	int last = 1;
	for (auto [index, row] : player.world().table("mission_chapter").entries())
		last = std::max(last, index.toInt());
	skipTo(player, Value::list({last}));
	return finish(player, {});
}
const Command chapterCommands[] = {
	{"finishChapterMission", "{questID = N}", finish},
	{"finishCurrentChapter", "", [](Player &player, const Value &) { return finish(player, {}); }},
	{"skipChapter", "{chapterIndex = N}", skipTo},
	{"finishAllChapterMission", "", finishAllChapters},
};

const Register missionChapter{{.name = "missionChapter",
							   .requests = {{"missionReward", missionReward},
											{"missionChapterReward", missionChapterReward},
											{"missionNextChapter", missionNextChapter}},
							   .load = load,
							   .heard = count}};

} // namespace

} // namespace server
