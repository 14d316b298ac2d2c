#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

#include <set>

namespace game {

// The academy's data: who reads on which seat, who travels abroad, the level, and what ended while the
// player was away.
//
// Screens ask here, send their requests through it and follow the MESSAGE_ACADEMY_ messages. A reading or
// a tour that ends tells it at that moment. Seats count from 1; the tour is seat 0.
class AcademyCtrl : public CtrlBase {
public:
	static constexpr int maxSeat = 10;
	struct seatType {
		enum Number { normal = 1, tour };
	};
	struct seatState {
		enum Number {
			empty,
			locked,
			canUnlock,
			patched,
			complete
		}; // patched: somebody is at it; complete: waits to be collected
	};
	struct studyState {
		enum Number { none, reading, tour };
	};

	struct Seat {
		int posID = 0, heroID = 0;
		int64_t startTime = 0, durationTime = 0;
		bool isComplete = false; // at once, for crystals
		FIELDS(posID, heroID, startTime, durationTime, isComplete)
		int64_t end() const { return startTime + durationTime; }
	};
	struct Tour {
		int heroID = 0;
		int64_t beginTime = 0, tourTime = 0;
		FIELDS(heroID, beginTime, tourTime)
		int64_t end() const { return beginTime + tourTime; }
	};
	struct Over { // what a reading has brought
		int posID = 0, heroID = 0;
		int64_t knowledge = 0;
		FIELDS(posID, heroID, knowledge)
	};
	struct Dispatch {
		int posID = 0, heroID = 0;
		FIELDS(posID, heroID)
		bool operator==(const Dispatch &) const = default;
	};

	// --- reading seats
	int getPosNum() const { return data_.posNum; } // that the player has
	bool getIsPosLimit() const;                    // no further seat may be bought
	int getSeatState(int pos) const;
	std::optional<Seat> getSeatData(int pos) const; // none: nobody sits there
	std::map<int, Seat> getAllSeatData() const { return data_.academyData; }
	int64_t getRemainTime(int pos) const; // seconds; below 0 once the time is over, 0 for a free seat
	int getOnReadingCount() const { return static_cast<int>(data_.academyData.size()); } // finished ones too
	int getCompleteCount() const;
	int getEmptySeatCount() const { return std::max(0, data_.posNum - getOnReadingCount()); }
	std::vector<int> getEmptyPos() const;
	int64_t getAllSeatRecoverTime() const; // until the last one has read

	// --- heroes
	int getHeroStudyState(int heroID) const;
	int getSeatStateByHeroID(int heroID) const; // by the time alone, also of the tour

	// --- the tour abroad
	std::optional<Tour> getTourData() const { return data_.tourData; }
	int getTourSeatState() const;
	int64_t getTourRemainTime() const;
	int64_t getTourRecoverTime() const { return getTourRemainTime(); }
	int getTourCountMax() const { return data_.tourCountMax; } // a day
	int getCurTourCount() const { return data_.curTourCount; } // today's
	void resetCurTourCount() { data_.curTourCount = 0; }

	// --- level, and what ended while the player was away
	int getCurrentAcademyLevel() const { return data_.academyLv; }
	int getLastAcademyLevel() const { return data_.lastAcademyLv; } // before the last rise
	std::vector<Over> getOfflineReward() const { return data_.overList; }
	int64_t getOfflineTime() const { return data_.offlineTime; } // seconds
	void resetOfflineReward();                                   // it has been shown
	void setTourGiftSeen(); // what friends on tour have left: until then each MESSAGE_ACADEMY_TOUR_GIFT tells it again

	// The tutorial leads the player through the library: readings are short.
	bool getGuideFlag() const { return isGuide_; }
	void setGuideFlag(bool flag) { isGuide_ = flag; }

	// --- requests; what they bring is told by messages
	void reqAcademyGiftData();
	void reqAcademyStartReadBook(int pos, int heroID);
	void reqAcademyQuickStartReadBook(const std::vector<Dispatch> &dispatchData);
	void reqAcademyQuickStartReadBook(); // fills the free seats with the first heroes
	void reqAcademyEndReadBook(int pos);
	void reqAcademyQuickEndReadBook(); // all that have finished
	void reqAcademyPromptlyOver(int posID);
	void requestAcademyCancelRead(int posID);
	void reqAcademyBuyPos();
	void reqAcademyAbroad(int heroID);
	void reqAcademyOverAbroad();
	void reqAcademyLevelUp();
	void requestAcademyUseKnowledgeItem(int heroID, int64_t num);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &content);
	void setTourData(std::optional<Tour> tour);
	void setAcademyData(int pos, std::optional<Seat> seat);
	void startReading(const char *request, const std::vector<Dispatch> &dispatchData, const char *message);
	void endReading(const std::vector<int> &posIDs);
	void freeSeat(int pos, int heroID);
	void newDay();

	void addTrigger(int pos, int heroID, int64_t end);
	void deleteTrigger(int pos);
	void clearTrigger();
	void refreshTrigger();

	struct Data {
		int posNum = 0;
		std::map<int, Seat> academyData; // by seat
		int academyLv = 0, lastAcademyLv = 0, curTourCount = 0, tourCountMax = 0;
		std::optional<Tour> tourData;
		std::vector<Over> overList; // what ended while the player was away
		int64_t offlineTime = 0;
	} data_;
	bool isGuide_ = false;
	std::set<int> triggers_; // seats whose end is waited for
};

} // namespace game
