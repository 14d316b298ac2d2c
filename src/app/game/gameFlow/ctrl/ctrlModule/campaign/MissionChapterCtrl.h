#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"
#include "server/TaskEnum.h"

namespace game {

// The chapter of missions in which the player is. The server counts them and knows when the chapter is done.
class MissionChapterCtrl : public CtrlBase {
public:
	struct Mission {
		int questID = 0;
		int64_t progress = 0;
		int state = QuestStateEnum::PROGRESS;
		FIELDS(questID, progress, state)
	};

	bool canShow() const { return data_.chapterIndex > 0 && !hasAll(); }
	bool hasAll() const { return isOver() && isGetChapterReward(); } // with the last chapter's reward
	int getCurChapterIndex() const { return data_.chapterIndex; }
	int getChapterState() const { return data_.chapterState; }
	bool isOver() const { return data_.isOver; } // no chapter follows
	bool isGetChapterReward() const { return data_.chapterState == ChapterStateEnum::REWARDED; }
	std::vector<Mission> getChapterMission() const; // those with a reward first, those that are over last
	Mission getMission(int questID) const;          // a mission that the server hasn't sent is returned as just begun
	int getMissionState(int questID) const { return getMission(questID).state; }
	bool isPreMissionRewarded(int questID) const; // the one after which it comes
	int getCurChapterProcess() const;             // missions done
	int getCurChapterCount() const { return int(data_.missions.size()); }
	int getWaitingCount() const;
	bool isCanReward() const { return getWaitingCount() > 0; }
	int getHasTaskTip() const; // the avatar of who tells elsewhere that a reward waits; 0: none does

	void reqGetMissionReward(int questID);
	void reqGetChapterReward(int chapterIndex);
	void reqEnterNextChapter(int chapterIndex);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void refused(); // or lost with the link: screens show what is known
	struct Data {
		int chapterIndex = 0, chapterState = ChapterStateEnum::PROGRESS;
		bool isOver = false;
		std::vector<Mission> missions;
		FIELDS(chapterIndex, chapterState, isOver, missions)
	} data_;
};

} // namespace game
