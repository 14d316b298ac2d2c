#pragma once

#include "app/common/Cost.h"
#include "app/game/commonView/heads/heroShards.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/OneAtATime.h"
#include "engine/base/Fields.h"

namespace game {

// The tavern: whom a lord can call at its tables, whom he wishes for, and the calls themselves.
//
// MESSAGE_SUMMON_CARD_RES_SYNC {results, gift}: a call has brought somebody's shards, records {heroID, reward};
// MESSAGE_SUMMON_FREE_TIMES_SYNC: calls have been made, or it is another day; MESSAGE_SUMMON_WISH_HERO_CHANGE: so has a wish.
class SummonCtrl : public OneAtATime<CtrlBase> {
public:
	std::vector<HeroShards> getHeroes(int poolID) const; // all of that table
	int getPoolWith(int64_t shardID) const;              // the table of that hero; 0: he sits at none
	HeroShards getWished(int poolID) const;              // who will come most likely; heroID 0: nobody is missing
	bool hasHeroesToFind() const;                        // the tavern is seen, and somebody is missing at either table
	int getFirstPool() const;                            // the first table where somebody is missing; 0: none
	HeroShards getComplete(int poolID) const;            // who could be at court already; heroID 0: nobody
	int getPoolToOpen() const;                           // where such a hero waits, else the first where somebody is missing

	int getFreePool() const; // where one call is free; 0: today's has been made, or nobody is missing
	Cost getPrice() const;   // of one call
	int getAffordable() const;
	struct Way {
		int reached = 0, goal = 0;
	};
	Way getWayToGift() const; // in calls

	void reqCall(int poolID, int times, bool isFree); // one at a time
	bool isCalling() const { return isAsking(); }
	void reqWish(int poolID, int heroID);

	// Developers let what celebrates several heroes go on by itself.
	bool getTestRecruitSwitchHero() const;
	void setTestRecruitSwitchHero(bool isOn);

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	struct Pool {
		int poolID = 0, wishID = 0;
		FIELDS(poolID, wishID)
	};
	struct Data {
		int64_t calls = 0, freeDay = 0;
		int towardsGift = 0;
		std::vector<Pool> pools;
		FIELDS(calls, freeDay, towardsGift, pools)
	} data_;
};

} // namespace game
