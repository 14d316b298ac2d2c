/*
 * Looks up one season's row of battle_pass; the two gift lookups are inverses over the same list,
 * whose entries hold the goods' id at 1 and the track at 2.
 */
#include "app/common/read/seasonBattlePassRead.h"

#include "app/common/ConfigManager.h"

namespace game::seasonBattlePassRead {

Value getTargetCfgs(int seasonClass)
{
	return gConfig->getServerConfig("battle_pass", seasonClass, true)["targets"];
}

std::optional<int> getTypeByGiftID(int seasonClass, int64_t goodsId)
{
	for (const Value &gift : gConfig->getServerConfig("battle_pass", seasonClass, true)["gifts"].items())
		if (gift.at(1) == goodsId)
			return gift.at(2).toInt();
	// Empty, not 0, so that no match can't be taken for a track.
	return {};
}

int64_t getGiftID(int seasonClass, int giftType)
{
	for (const Value &gift : gConfig->getServerConfig("battle_pass", seasonClass, true)["gifts"].items())
		if (gift.at(2) == giftType)
			return gift.at(1).toWhole();
	return 0;
}

} // namespace game::seasonBattlePassRead
