#include "app/common/helpers/settings.h"

#include "app/game/gameFlow/ctrl/ctrlModule/PlayerBaseCtr.h"
#include "engine/files/localSettingRead.h"

namespace game {

static std::string keyOf(std::string_view key, ConfigOptions options)
{
	std::string player = options.byUID && gGameCtrl ? ctrl<PlayerBaseCtr>().getPlayerID() : std::string();
	return player.empty() ? std::string(key) : "UID" + player + engine::localSettingRead::splitString + std::string(key);
}

void ZadaDConfigSet(std::string_view key, const Value &value, ConfigOptions options)
{
	engine::localSettings().setItem(keyOf(key, options), value);
}
Value ZadaDConfigGet(std::string_view key, ConfigOptions options)
{
	return engine::localSettings().getItem(keyOf(key, options));
}
void ZadaDConfigClear()
{
	engine::localSettings().clear();
}

} // namespace game
