#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Tells whether the player can pay, and what to do where not: a screen with what he has in the bag for it, and ways to more.
//
// A tips id is one of TIPS_ID, or the id of any resource or item. What is said of each stands in the table
// insufficient_tips, a file a feature.
class InsufficientTipsCtrl : public CtrlBase {
public:
	struct TIPS_ID {
		enum Number { CRYSTAL = 1, PVP_STA, ITEM_226010010, ITEM_224030006, CHAINS_ITEM, EXPROPRIATION_ORDER, KNOWLEDGRE_ITEM };
	};
	int getTipsID(int64_t id) const; // of a resource or an item
	int64_t getThingID(int tipsID) const;
	Value getJumps(int tipsID) const;                 // ways to more: see bagDesJumpItem
	bool checkCount(int tipsID, int64_t count) const; // the player has so much

	struct Shortage {
		int nTipsID = 0;
		int64_t minCost = 0;                  // so much is needed; 0: isn't told
		std::vector<int64_t> skipUseIDs = {}; // things of the bag that don't help here
	};
	void showInsufficientTips(const Shortage &shortage) const;
	void showInsufficientTips(int tipsID) const { showInsufficientTips(Shortage{tipsID}); }
	bool isUseByInsufficient() const; // what opens now was opened from there
};

} // namespace game
