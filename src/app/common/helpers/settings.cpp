#include "app/common/helpers/settings.h"

#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/files/localSettingRead.h"

namespace game {

static std::string keyOf(std::string_view key, ConfigOptions options)
{
	std::string owner;
	if (options.byUID && gGameCtrl) {
		std::string player = ctrl<PlayerBaseCtr>().getPlayerID();
		owner = player.empty() ? "" : "UID" + player;
	} else if (options.byKQID) {
		std::string account = native::userId();
		owner = "KQID" + (account.empty() ? "0" : account);
	}
	return owner.empty() ? std::string(key) : owner + localSettingRead::splitString + std::string(key);
}

void ZadaDConfigSet(std::string_view key, const Value &value, ConfigOptions options)
{
	localSettings().setItem(keyOf(key, options), value);
}
Value ZadaDConfigGet(std::string_view key, ConfigOptions options)
{
	return localSettings().getItem(keyOf(key, options));
}
void ZadaDConfigClear()
{
	localSettings().clear();
}

} // namespace game
