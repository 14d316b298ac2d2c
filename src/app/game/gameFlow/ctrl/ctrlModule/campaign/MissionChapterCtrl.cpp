/*
 * Holds the server's picture of the current mission chapter in data_ and derives order, progress
 * and reward counts from it on demand. Pushes replace or patch data_, and the three claims change
 * it only once the server has answered. Messages go out after data_ has changed, so that listeners
 * read the new state through the getters.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MissionChapterCtrl.h"

#include "app/common/read/taskRead.h"
#include "app/constdef/TargetTipDef.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "server/TaskEnum.h"

#include <algorithm>

namespace game {

const Controller<MissionChapterCtrl> missionChapterCtrlEntry{"MissionChapterCtrl", Stage::EARLY};

std::vector<MissionChapterCtrl::Mission> MissionChapterCtrl::getChapterMission() const
{
	std::vector<Mission> missions = data_.missions;
	std::stable_sort(missions.begin(), missions.end(), [](const Mission &a, const Mission &b) {
		// Lower places come first: COMPLETE 0, PROGRESS 1, anything else 2. The sort is stable, so
		// missions of one place keep the server's order.
		auto place = [](int state) { return state == QuestStateEnum::COMPLETE ? 0 : state == QuestStateEnum::PROGRESS ? 1 : 2; };
		return place(a.state) < place(b.state);
	});
	return missions;
}

MissionChapterCtrl::Mission MissionChapterCtrl::getMission(int questID) const
{
	for (const Mission &one : data_.missions)
		if (one.questID == questID)
			return one;
	return {.questID = questID};
}

bool MissionChapterCtrl::isPreMissionRewarded(int questID) const
{
	// A mission whose row names no lastID starts a chain and has nothing to wait for.
	int before = missionRead::getMission(questID)["lastID"].toInt();
	return !before || getMissionState(before) == QuestStateEnum::REWARDED;
}

int MissionChapterCtrl::getCurChapterProcess() const
{
	// Only the last mission of a chain counts, the one whose row has no "next". Of A, B, C in one
	// chain, A and B done give 0, and C done gives 1. The comparison relies on REWARDED being
	// ranked above COMPLETE.
	auto isDone = [](auto &one) {
		return one.state >= QuestStateEnum::COMPLETE && !missionRead::getMission(one.questID)["next"];
	};
	return int(std::count_if(data_.missions.begin(), data_.missions.end(), isDone));
}

int MissionChapterCtrl::getWaitingCount() const
{
	auto waits = [](auto &one) { return one.state == QuestStateEnum::COMPLETE; };
	// Once the chapter's reward is taken, the step into the next chapter counts as one thing
	// waiting. It and GETREWARD exclude each other, so the chapter adds at most 1: two complete
	// missions and a chapter reward make 3.
	bool isNext = data_.chapterState == ChapterStateEnum::REWARDED && !data_.isOver;
	return int(std::count_if(data_.missions.begin(), data_.missions.end(), waits)) +
		   (data_.chapterState == ChapterStateEnum::GETREWARD || isNext);
}

int MissionChapterCtrl::getHasTaskTip() const
{
	bool isReward = isCanReward() && !isGetChapterReward(); // else only the next chapter waits
	return canShow() && isReward ? missionRead::getChapter(data_.chapterIndex)["avatar"].at(1).toInt() : 0;
}

// --- what the server tells

void MissionChapterCtrl::onMessageRegister()
{
	push("missionChapterSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content);
		send("MESSAGE_MAINCHAPTERMISSION_SYNC");
		send("MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE");
	});
	push("missionChapterUpdate", [this](const Value &content) {
		data_.chapterState = content["chapterState"].toInt();
		// Patches only missions that are already in the list; one that isn't there is passed over
		// without a message.
		for (const Mission &told : fromRecord<std::vector<Mission>>(content["missions"]))
			for (Mission &one : data_.missions) {
				if (one.questID != told.questID)
					continue;
				// Every update that says COMPLETE shows the tip, whatever state the mission had
				// before.
				if (told.state == QuestStateEnum::COMPLETE)
					ZadaDShowTaskTip(gTargetTipDef::TaskType::MainMission, told.questID,
									 {.isComplete = true, .curProgress = told.progress});
				one = told;
				send("MESSAGE_MAINCHAPTERMISSION_TASK_UPDATE", {{"mission", toRecord(one)}});
			}
	});
}

// --- claims

void MissionChapterCtrl::reqGetMissionReward(int questID)
{
	request(
		"missionReward", Value::table({{"questID", questID}}),
		[this, questID](const Value &content) {
			// The answer brings the whole list, which replaces the old one, and the chapter's
			// state, which may have changed with the claim.
			data_.missions = fromRecord<std::vector<Mission>>(content["missions"]);
			data_.chapterState = content["chapterState"].toInt();
			send("MESSAGE_MAINCHAPTERMISSION_GETAWARD", {{"questID", questID}, {"reward", content["reward"]}});
		},
		[this](int) { refused(); });
}

void MissionChapterCtrl::reqGetChapterReward(int chapterIndex)
{
	request(
		"missionChapterReward", Value::table({{"chapterIndex", chapterIndex}}),
		[this, chapterIndex](const Value &content) {
			// The state is set here, as only the reward is read from this answer; the button's
			// message must follow it.
			data_.chapterState = ChapterStateEnum::REWARDED;
			send("MESSAGE_MAINCHAPTERMISSION_CHAPTER_REWARD", {{"chapterID", chapterIndex}, {"reward", content["reward"]}});
			send("MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE");
		},
		[this](int) { refused(); });
}

void MissionChapterCtrl::reqEnterNextChapter(int chapterIndex)
{
	request(
		"missionNextChapter", Value::table({{"chapterIndex", chapterIndex}}),
		[this](const Value &content) {
			data_ = fromRecord<Data>(content);
			send("MESSAGE_MAINCHAPTERMISSION_NEXT_CHAPTER");
		},
		[this](int) { refused(); });
}

void MissionChapterCtrl::refused()
{
	// Nothing has changed in data_; the message only makes listeners read it again after a failed
	// claim.
	send("MESSAGE_MAINCHAPTERMISSION_SYNC");
}

void MissionChapterCtrl::resetData(bool)
{
	// Leaves chapterIndex at 0, so canShow() is false until the next sync.
	data_ = {};
}

} // namespace game
