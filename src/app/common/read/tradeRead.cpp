/*
 * Reads the tables of goods sold for money. Gifts of chapters and of events share one search,
 * which differs only in the column that ties a gift to its source.
 */
#include "app/common/read/tradeRead.h"

#include "app/common/ConfigManager.h"

namespace game::tradeRead {

Value getGiftCfg(int64_t giftID)
{
	return gConfig->getServerConfig("gift_config_new", giftID, true);
}
static std::vector<int64_t> giftsOf(const char *column, int id)
{
	std::vector<int64_t> gifts;
	// An id of 0 takes each row that has the column filled, so it works for events as it does for
	// chapters. Rows without it are left out even then.
	for (auto [giftID, row] : gConfig->getServerTable("gift_config_new").entries())
		if (row[column] && (!id || row[column] == id))
			gifts.push_back(giftID.toWhole());
	return gifts;
}
std::vector<int64_t> getChapterGifts(int chapterID)
{
	return giftsOf("chapterID", chapterID);
}
std::vector<int64_t> getEventGifts(int activityID)
{
	return giftsOf("activityID", activityID);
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
