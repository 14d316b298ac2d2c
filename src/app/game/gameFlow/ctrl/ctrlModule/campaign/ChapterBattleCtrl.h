#pragma once

#include "app/common/ItemInfo.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"
#include "engine/node/View.h"

namespace game {

class basePanel;

// How far the player has come in the campaign: which chapters are open, which stage comes next in each, what its first
// victories have brought, and the stamina that battles cost.
//
// A chapter is open when the server has a record of it; one that may be opened has to be unlocked first, by a tap on the map.
class ChapterBattleCtrl : public CtrlBase {
public:
	ENUM(SectionStatus, BATTLE_NONE = 0, BATTLE_ING, BATTLE_COMPLETE); // ahead, the next one, won
	struct Count {
		int current = 0, maximum = 0;
	};

	// --- chapters
	Value getChaptersInfo(int chapterID) const;           // {chapterID, sectionID, status, ...}; nothing while it is not open
	std::vector<int> getAllChaptersInfo(int world) const; // those that are open
	int getFirstCurChapter(int world = ChapterDef::WorldType::s1) const; // where the player goes on; always one
	int getCurChapterID(int world = ChapterDef::WorldType::s1) const;    // the furthest open one; 0: none
	int getFurthestPassChapter(int world) const;                         // won to the end; 0: none
	int getWorldToGoOn() const;                                          // 0: each next land asks for more than he has
	bool isCurChapter(int chapterID) const;                              // open, and not won yet
	bool canOpenChapter(int chapterID) const;
	bool isOpenChapter(int chapterID) const { return chapters_.contains(chapterID); }
	bool isFinishChapter(int chapterID) const;
	void reqUnlockChapter(int chapterID, OwnedCall<bool> callback);

	// --- stages
	int getCurPrgSection(int chapterID) const; // the stage to be won next, or the last one when all are
	int getCurPrgSectionStatus(int chapterID) const;
	int getCurPrgAdvSection(int chapterID) const; // the next of those for the strong; 0: all are won, or there are none
	int getSectionStatus(int chapterID, int sectionID) const;
	bool isFinishSection(int chapterID, int sectionID) const;
	int getFinishSectionNum(int chapterID) const;
	int getFirstPassSection() const; // the furthest one won; 0: none
	struct Posts {
		int count = 0, taxAdd = 0, harvestAdd = 0; // percent of what the watchtower gathers
	};
	Posts getPosts() const; // the outposts that the player has taken
	// Opens what tells of a stage and lets it be fought.
	ViewRef<basePanel> showSectionInfoView(int sectionID, bool isAni = false) const;

	// --- what first victories bring, by the chapter's token: so many of so many
	Count getChapterFirstPassRewardInfo(int chapterID) const;
	Count getSectionFirstPassRewardInfo(int chapterID, int sectionID) const;
	Count getBothFirstPassRewardInfo(int chapterID, int sectionID) const; // with the same stage for the strong

	// --- boxes for so many stages won; they count from 1
	bool isReceivedProgressReward(int chapterID, int index) const;
	void reqChapterProgressReward(int chapterID); // all that have been reached

	// What a battle costs now; an event on the stage's world has a price of its own.
	static std::vector<ItemInfo> getChallengeNeed(int sectionID);
	static bool isEventNeed(int sectionID);

	// Goods for money that won chapters have put on sale and that are still to be had; of one chapter, or of all (0).
	std::vector<int64_t> getChapterGiftList(int chapterID = 0) const;
	std::vector<int64_t> getChapterIDGiftList(int chapterID) const { return getChapterGiftList(chapterID); }
	bool hasChapterGift() const { return !getChapterGiftList().empty(); }
	bool hasChapterIDGift(int chapterID) const { return !getChapterGiftList(chapterID).empty(); }
	bool hasBuyChapterGiftList() const { return hasChapterGift(); } // what was bought isn't in the list

	// --- won stages again, without a fight. Free ones come back by themselves, and are for who has subscribed.
	bool canSweep(int chapterID, int sectionID) const;
	int getSweepMax(int sectionID, bool isFree = false) const;        // what the player can pay
	bool isShowFreeSwee() const { return getFirstPassSection() > 0; } // there is something to sweep
	bool isUnlockFreeSwee() const;
	bool isEnoughFreeSweeSta(int sectionID) const;                                // the stamina for one
	bool isFreeSweeUI() const { return isUnlockFreeSwee() && getFreeSwee() > 0; } // they are used before tickets
	int getFreeSwee() const;
	int getMaxFreeSwee() const;
	bool isMaxFreeSwee() const { return getFreeSwee() >= getMaxFreeSwee(); }
	int getFirstPassSweepSection(int world) const; // where a sweep brings most: the furthest stage won; 0: none
	void restoreFreeSwee();                        // one has come back
	static std::vector<ItemInfo> getSweepCost(int sectionID, bool isFree); // of one

	// --- stamina
	int64_t getStamina() const;
	bool isStaminaMax() const;
	void restoreStamina();                        // a point has come back by itself
	double getRestoreTime(int64_t stamina) const; // seconds until there is so much; 0: there is, or never by itself
	double getRestoreMaxTime() const;             // seconds until it is full

	// --- the event on a world: raiders who were caught there
	int getRareMonsterNum(int world) const; // today
	void reqActMonsterLog(int world);       // MESSAGE_CHAPTER_ACT_MONSTER_LOG {recordList of {recordTime, rareNum, reward}}
	Value takeRareReward() { return std::exchange(rareReward_, {}); } // what they left, not shown yet; once

	// The world that was looked at last; nothing before the first choice.
	std::optional<int> getCacheMapType() const { return cacheMapType_; }
	void setCacheMapType(int world) { cacheMapType_ = world; }

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &chapter);
	std::map<int, Value> chapters_;
	std::optional<int> cacheMapType_;
	std::map<int, int> rareNums_; // by world
	Value rareReward_;
};

} // namespace game
