#pragma once

#include "app/constdef/CollectDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectForesight.h"
#include "engine/text/Label.h"

namespace game {

// The kingdom's income, by CollectionTypeEnum: how often each kind can be collected, when more comes, and what it brings.
//
// A tap counts at once (updateUseTimes) and is sent with others (reqContinualCollect). Times, miracles and yields are foreseen by
// the server's own rules; when it refuses, MSSSAGE_SERVER_COLLECT_GUIDE_FAIL {resetTypes} tells which kinds have gone back to its
// counts.
class CollectCtrl : public CtrlBase {
public:
	using StateTextType = CollectDef::StateTextType;
	using Uses = CollectForesight::Uses;
	struct State {
		int result; // StateTextType
	};
	struct Lock {
		bool isOpen = false;
		Value missing; // a deferred text: what opens it
	};
	struct Yield {
		int64_t totalNum = 0;                  // of one collection
		int kind = 0;                          // the same for the preview: a resource and how much of it...
		int64_t id = 0, amount = 0, extra = 0; // ...and how much heroes and attributes add
	};

	// --- how often
	int64_t getHasTimes(int type) const;
	int64_t getTotleTimes(int type) const;
	int getState(int type) const;
	State hasTimes(int type) const { return {getState(type)}; }
	int64_t getRemainTime(int type) const; // when one more time comes
	int64_t getRestoreMaxTimeEx() const;   // in so many seconds all open kinds are full; 0: they are
	Lock isUnlockByType(int type) const;
	void setTimeLabel(const Ref<Label> &label, int type, std::optional<int64_t> left = {},
					  std::optional<int64_t> most = {}) const;

	// --- how much
	Yield getItemBaseAddByType(int type) const;
	int64_t getStageAdd(int type) const;                                  // what the furthest stage of the campaign adds to it
	int64_t getResType(int type) const;                                   // ResourceTypeEnum
	bool isMiracle(int type) const { return foresight_.isMiracle(type); } // the next collection brings more
	int getCollectionMiracleType(int type) const { return foresight_.miracleType(type); }
	int64_t getMiracleValue(int type) const;        // of such a collection
	int getOccupationbyCollectType(int type) const; // gDispatchType
	int getDispatchHero(int type) const;            // 0: nobody
	int64_t queryDispatchAttr(int type) const;      // what he adds, in hundredths of a percent

	// --- collecting
	void updateUseTimes(int type, int64_t count, bool miracle);
	Uses getUseTimes(int type) const { return foresight_.unconfirmed(type); }
	int64_t getForeseen(int type) const;                                            // what those will bring
	bool isSettled() const { return foresight_.isSettled() && !isQuickUnderWay(); } // the server has counted all
	void reqContinualCollect();
	void requestRequireQuickCollection(); // all that is left
	bool isQuickUnderWay() const { return isQuickUnderWay_; }

	// --- more times for things
	struct Cost {
		Value item; // {kind, id, count}
		int recoverID;
	};
	std::vector<Cost> getCostItem(int type) const;
	void requestUseItemRecoverTmp(int recoverID, int64_t count);

	Value collectReward = Value::list(); // pages of the last quick collection, for who shows them one by one and empties it

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &content);
	void send();
	void request(const CollectForesight::Batch &batch);
	void fail(const std::vector<int> &types);
	void tell(int type);
	void countDown(int type);

	CollectForesight foresight_;
	bool wantsSending_ = false, wantsQuick_ = false, isQuickUnderWay_ = false;
};

} // namespace game
