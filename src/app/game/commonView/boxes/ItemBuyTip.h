#pragma once

#include "app/common/Cost.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// Asks whether to pay: what for, and how much. The price follows what the player has. ZadaDShowConditionBuyLimit()
// opens it for crystals.
//
// Confirming runs the handler only when the player can pay; else it shows where more is to be had, and stays open.
class ItemBuyTip : public touchPanel {
public:
	struct Args {
		Cost cost;
		Value titleID = 725002, msg = {}; // msg may hold markup
		bool isRatio = false;             // "40/50" instead of "50"
		bool isNotInsufficient = false;   // a shortage is only mentioned
		bool isBlockClose = false;        // a tap beside the box doesn't close it
		enum ConfirmButton { green, yellow, blue } confirmBtnFormat = green;
		enum CancelButton { usual, brown, red } cancelBtnFormat = usual;
		Value btnDefineText = {}, btnCancelText = {};
		OwnedCall<> handler = {}, cancelHandler = {};
		static Args from(const Value &data); // without callbacks
	};
	explicit ItemBuyTip(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void updateCost();
	void onDefineClick();
	void answer(const OwnedCall<> &handler);

	Ref<Label> labCostNum = child<Label>("labCostNum");
	Ref<Button> btnDefine = child<Button>("btnDefine"), btnCancel = child<Button>("btnCancel");
	Args args_;
};

} // namespace game
