#pragma once

#include "app/game/commonView/items/owned.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <set>

namespace game {

// What the player owns in the bag, by item id, and the requests to use, sell and change it. The changed numbers come
// before an answer does, with MESSAGE_SERVER_ITEM_NUM_CHANGE.
class PlayerBagCtrl : public CtrlBase {
public:
	int64_t getItemNum(int64_t itemID) const;
	int getKindCount() const; // of different things
	bool haveItemByID(int64_t itemID) const { return getItemNum(itemID) > 0; }
	Value getItemByID(int64_t itemID) const; // {itemCfgID, num, expiredTime for what doesn't last}; nothing: none is owned

	std::optional<int64_t> getItemExpiredTime(int64_t itemID) const; // server seconds; none: it lasts

	int64_t getComposeMax(int composeID) const; // how many of a recipe's product the bag has the things for

	// Records {itemCfgID, num}, as they are shown: of a tab (ItemDef::BagCategory), or of a kind (ItemDef::ItemType).
	std::vector<Value> filterItem(int category) const;
	std::vector<Value> filterItemBy_itemType(int itemType) const;

	// Things that came since the player looked last.
	bool isItemNew(int64_t itemID) const { return new_.contains(itemID); }
	void setIsItemCheck(int64_t itemID, bool isNew);
	void resetIsItemCheckList();

	// The gains are celebrated when the answer has come; of a batch its owner does that.
	void item_use_req(int64_t itemID, int64_t count);
	void item_use_batch_req(const Value &items, OwnedCall<> onDone = {}, OwnedCall<> onRefused = {}); // records {itemCfgID, num}
	void item_optional_req(int64_t itemID, int64_t count, const Value &chosenIndexes); // then MESSAGE_SERVER_ITEM_OPTIONAL
	void item_sell_req(int64_t itemID, int64_t count);
	void item_synthesis_req(int64_t itemID, int64_t count);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &changes);
	std::vector<Value> sorted(const std::function<bool(int64_t itemID)> &fits) const;

	std::map<int64_t, Value> items_;
	std::set<int64_t> new_;
};

} // namespace game
