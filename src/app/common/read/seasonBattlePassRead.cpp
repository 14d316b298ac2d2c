#include "app/common/read/seasonBattlePassRead.h"

#include "app/common/ConfigManager.h"

namespace game::seasonBattlePassRead {

Value getTargetCfgs(int seasonClass)
{
	return gConfig->getServerConfig("battle_pass", seasonClass, true)["targets"];
}

std::optional<int> getTypeByGiftID(int seasonClass, int64_t goodsId)
{
	Value type = gConfig->getServerConfig("battle_pass", seasonClass, true)["gifts"][Value(goodsId)];
	return type ? std::optional(type.toInt()) : std::nullopt;
}

} // namespace game::seasonBattlePassRead
