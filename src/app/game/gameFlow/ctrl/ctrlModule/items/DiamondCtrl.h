#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <set>

namespace game {

// The one way to buy for money. Goods are rows of gift_config_new.
//
//	ctrl<DiamondCtrl>().buy(770001);                                            // a click
//	ctrl<DiamondCtrl>().buy(goodsId, "reqBuyBattlePassGift", Value::table({{"activityID", id}})); // a feature's own order
//
// MESSAGE_TRADE_DIAMOND_PAY_STATE {isLoad} tells that the store is busy, MESSAGE_TRADE_SDK_PURCHASE_RESULT {purchaseState,
// goodsId} what it says: 0, it is paid, and the goods come with the feature's push, or as payDeliver and are shown here.
class DiamondCtrl : public CtrlBase {
public:
	void buy(int64_t goodsId, const std::string &request = "payCreateOrder", const Value &fields = {});
	// The same as a step table; it ends when the store has spoken.
	Tab tabCreatorPayOrder(int64_t goodsId, const std::string &request = "payCreateOrder", const Value &fields = {});

	void postGiftUIOpen(int64_t goodsId); // the maker's service learns that the player looks at this offer

	std::optional<int64_t> getGiftPushID(int64_t goodsId) const; // of an offer that was pushed to the player
	int64_t getBuyCount(int64_t goodsId) const;                  // how often he has bought it
	bool isGiftBuyFull(int64_t goodsId) const;                   // he may not buy it again
	bool isGiftOnSale(int64_t goodsId) const;                    // here, and to him

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	bool isOnItsWay(int64_t goodsId) const;
	Flow<> order(Context &c, int64_t goodsId, std::string request, Value fields);

	struct Paid {
		int64_t before = 0, time = 0; // how often he had bought it, and when he paid
	};
	std::map<int64_t, int64_t> bought_, pushIDs_; // by goods
	std::map<int64_t, Paid> paid_;
	std::set<std::string> untold_; // deliveries whose box waits until the chat is closed, also over a broken link
};

} // namespace game
