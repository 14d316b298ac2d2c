#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"

namespace game {

// What one or several visits to an area have brought.
struct VisitReward {
	int areaID = 0;
	Value resources, extraResources; // things; extra: what a miracle has added to the thing of that id
	int64_t addExp = 0;              // prosperity
	std::vector<int64_t> marryPartnerList;
	struct Intimacy {
		int64_t partnerID = 0, addIntimate = 0, intimateExp = 0;
		int intimateOldLv = 1, intimateNowLv = 1;
		Value relationshipReward;
		FIELDS(partnerID, addIntimate, intimateExp, intimateOldLv, intimateNowLv, relationshipReward)
	};
	std::vector<Intimacy> haremIntimateList;
	struct Favor {
		int64_t partnerID = 0, addFavor = 0, curFavor = 0;
		FIELDS(partnerID, addFavor, curFavor)
	};
	std::vector<Favor> favorList;
	FIELDS(areaID, resources, extraResources, addExp, marryPartnerList, haremIntimateList, favorList)
};
struct VisitLevelUp {
	int areaID = 0, level = 0;
	std::vector<int64_t> addPartners; // who can be met there from now on
	FIELDS(areaID, level, addPartners)
};
struct VisitSpecial {
	Value judgment;              // what prisoners have paid for whom there was no room
	std::vector<int64_t> judged; // who they were
	FIELDS(judgment, judged)
};
struct VisitResult {
	int areaID = 0;
	int64_t eventID = 0;
	int visitType = 0; // VisitDef::VisitType
	VisitReward visitReward;
	std::vector<VisitLevelUp> levelUpDatas;
	std::vector<VisitSpecial> specialRes;
	int miracleType = 0;
	FIELDS(areaID, eventID, visitType, visitReward, levelUpDatas, specialRes, miracleType)
};
struct VisitBatch { // of all visits that were made at once, area by area
	int visitCount = 0;
	std::vector<VisitReward> visitRewardList;
	std::vector<VisitLevelUp> levelUpDatas;
	std::vector<VisitSpecial> specialRes;
	int miracleType = 0, miracleCount = 0;
	FIELDS(visitCount, visitRewardList, levelUpDatas, specialRes, miracleType, miracleCount)
};

// Visits to the city. What it tells on the bus is MESSAGE_SERVER_VISIT_...: DATA_SYNC after a login, UPDATE and POINT_UPDATE
// after a change, BUILD_NORMAL, _ASSIGN and _ONEKEY with a {result}, BUILD_REFUSED when a visit didn't come about.
class VisitCtrl : public CtrlBase {
public:
	struct Area {
		int areaID = 0, level = 1;
		int64_t exp = 0; // since this level began
		FIELDS(areaID, level, exp)
	};
	struct Wanted {
		int64_t id = 0, tid = 0, time = 0; // time: when the search began
		FIELDS(id, tid, time)
	};

	int64_t getStamina() const { return data_.stamina; }
	int64_t getStaminaMaxVal() const;
	double getRestoreMaxTime() const;                          // seconds until it is full
	void restoreStamina();                                     // a point has come back
	int64_t getVisitPoint() const { return data_.visitPoint; } // this week's
	bool getIsBoxReceive(int index) const;                     // opened this week; counts from 1
	std::vector<Area> getBuildingData() const { return data_.areas; }
	int getBuildingLevel(int areaID) const;
	int64_t getBuildingExp(int areaID) const;

	// Everybody whom visits can meet, by id; none until they have been asked for.
	const std::optional<std::map<int64_t, Beauty>> &getPartnerList() const { return data_.partners; }
	bool isVisitPartner(int64_t partnerID) const; // has just been won on a visit, which has told the story already

	int64_t getWantedUntil() const { return data_.wantedUntil; } // then the last of them has run away
	bool getWantedUnlock() const { return data_.wantedUnlock; }
	void setWantedSeen(); // the red dot goes
	void setWantedUnlock(bool isSeen) { data_.wantedUnlock = isSeen; }
	const std::optional<std::vector<Wanted>> &getWantedList() const { return data_.wanted; }

	// In a full prison whoever is caught is judged at once: worth a question, unless the player wants none today.
	bool canShowCheckTipForCallIn(bool isOneTouch, bool isNormal = false) const;
	void setShowCheckTipTimeForCallIn(bool isOneTouch);
	bool getVisitAllUEFlag() const { return data_.animatesBatch; } // the results of many visits come in one after another
	void setVisitAllUEFlag(bool flag) { data_.animatesBatch = flag; }

	void requestVisitBuilding(int areaID, int visitType); // area 0: wherever chance leads
	void requestVisitAssignBuilding(int64_t partnerID, int areaID);
	void requestGuideVisitBuilding();
	void requestVisitBuildingAll();
	void requestActiveBox(int index);
	void requestRecoverStaByItem(int64_t count);
	void requestGetCompanionData();
	void updateWantedList();
	void requestVisitCaptureCriminal(int64_t id);
	void syncCurPartnerInfo(); // quietly

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	void take(const Value &content);
	void takePartners(const Value &content);
	void visit(const char *name, const Value &asked, const char *message);

	struct Data {
		int64_t stamina = 0, visitPoint = 0, lastWanted = 0, wantedUntil = 0;
		std::vector<int> boxIDs;
		std::vector<Area> areas;
		bool wantedUnlock = false, animatesBatch = false;
		std::optional<std::map<int64_t, Beauty>> partners;
		std::optional<std::vector<Wanted>> wanted;
		std::vector<int64_t> married; // on visits, since the login
	} data_;
};

} // namespace game
