#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Tells whether the player can pay, and what to do where not.
class InsufficientTipsCtrl : public CtrlBase {
public:
	struct TIPS_ID {
		enum Number { CRYSTAL = 1, PVP_STA, ITEM_226010010, ITEM_224030006, CHAINS_ITEM, EXPROPRIATION_ORDER, KNOWLEDGRE_ITEM };
	};
	int getTipsID(int64_t id) const; // of a resource or an item; 0: none
	bool checkCount(int tipsID, int64_t count) const; // the player has so much
	void showInsufficientTips(int tipsID);
};

} // namespace game
