#include "app/game/gameFlow/Native.h"

#include "app/common/ConfigManager.h"
#include "engine/files/localSettingRead.h"

// A desktop without stores: no SDK, no accounts of one, always a network.
namespace game::native {

ClientMode getClientMode()
{
	auto isSet = [](const char *key) { return engine::localSettings().getItem(key).toBool(); };
	if (isSet("System:GameReleaseMode-bool"))
		return ClientMode::Release;
	return isSet("System:GameDevelopService-bool") ? ClientMode::CustomService : ClientMode::Develop;
}

bool hasNetwork() { return true; }
void logEvent(std::string_view) {}
TabOf<bool> tabLogin()
{
	return Tab{{"s1", [](Context &c) { c.output(false); }}};
}
std::string version() { return "1.0.0"; }
std::string authId() { return {}; }
std::string userId() { return {}; }

Value clientInfo()
{
	std::string language = gConfig->getLanguage();
	return Value::table({{"platform", "desktop"}, {"devicelanguage", gConfig->getDeviceLanguage()}, {"language", language}, {"gameType", "qx"}});
}

void online() {}
void offline() {}
void showFAQ() {}

} // namespace game::native
