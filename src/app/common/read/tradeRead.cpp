#include "app/common/read/tradeRead.h"

#include "app/common/ConfigManager.h"

namespace game::tradeRead {

Value getGiftCfg(int64_t giftID)
{
	return gConfig->getServerConfig("gift_config_new", giftID, true);
}
std::vector<int64_t> getChapterGifts(int chapterID)
{
	std::vector<int64_t> gifts;
	for (auto [giftID, row] : gConfig->getServerTable("gift_config_new").entries())
		if (row["chapterID"] && (!chapterID || row["chapterID"] == chapterID))
			gifts.push_back(giftID.toWhole());
	return gifts;
}
Value getAllianceGiftCfg(const Value &id)
{
	return gConfig->getServerTable("alliance_gift")[id];
}
Value getSubscriptionCfg(int64_t goodsID)
{
	return gConfig->getServerTable("gift_pay")[Value(goodsID)];
}

} // namespace game::tradeRead
