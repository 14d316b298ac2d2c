#pragma once

#include "engine/base/Value.h"

#include <vector>

// What is sold for money.
namespace game::tradeRead {

// {name, paymentID, price, discountRate, discount, content, rechargeCount, buyLimit, extraAllianceContent}; nothing for an
// unknown one
Value getGiftCfg(int64_t giftID);
std::vector<int64_t> getChapterGifts(int chapterID); // what its victory puts on sale; 0: of all chapters
std::vector<int64_t> getEventGifts(int activityID);  // on sale while that event is on
Value getAllianceGiftCfg(const Value &id); // what the goods of that extraAllianceContent hold for everybody: {imgBG, content}
Value getSubscriptionCfg(int64_t goodsID); // {paymentID, price, days, daily}; nothing for other goods

} // namespace game::tradeRead
