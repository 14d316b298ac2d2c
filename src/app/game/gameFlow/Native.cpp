#include "app/game/gameFlow/Native.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "engine/net/JobSystem.h"

#include <SDL.h>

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
bool hasWiFi() { return true; }
bool isBeta() { return true; }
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
	return Value::table({{"platform", "desktop"}, {"version", gGameUpdate->getVersion()}, {"devicelanguage", gConfig->getDeviceLanguage()}, {"language", language}, {"gameType", "qx"}});
}

void online() {}
void offline() {}
void showFAQ() {}

void openPage(const std::string &address)
{
	if (address.empty() || !SDL_WasInit(SDL_INIT_VIDEO)) // nobody is there to read it
		return;
	if (SDL_OpenURL(address.c_str()) != 0)
		engine::log(SDL_GetError());
}

void downloadNewVersion() { openPage(gSvrConfig->storePage); }

void fixGame(const std::vector<std::string> &folders)
{
	const std::string &own = engine::files().writablePath();
	for (auto &folder : folders)
		engine::files().removeFolder(own + folder);
	for (const char *log : {"dspatchErrorRecord.log", "updateHistory.log"})
		engine::files().remove(own + log);
	engine::localSettings().clear();
	engine::jobs().launchReloadPex();
}

} // namespace game::native
