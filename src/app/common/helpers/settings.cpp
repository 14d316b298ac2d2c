/*
 * Puts the id of a player or an account before a feature's key, so that one store keeps separate
 * values for each owner; set and get must be called with the same options to meet the same entry.
 */
#include "app/common/helpers/settings.h"

#include "engine/files/localSettingRead.h"

namespace game {

std::optional<std::string> (*playerOfSettings)() = nullptr;
std::string (*accountOfSettings)() = nullptr;

static std::string keyOf(std::string_view key, ConfigOptions options)
{
	std::string owner;
	// byUID comes first; byKQID counts only when that is off or yields no player at all.
	if (auto player = options.byUID && playerOfSettings ? playerOfSettings() : std::nullopt) {
		owner = player->empty() ? "" : "UID" + *player;
	} else if (options.byKQID) {
		std::string account = accountOfSettings ? accountOfSettings() : "";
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
