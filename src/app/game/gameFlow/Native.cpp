#include "app/game/gameFlow/Native.h"

#include "app/common/ConfigManager.h"
#include "app/common/util/files.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/JobSystem.h"

namespace game::native {

// Nothing tells a desktop that its network has gone. A server on the same machine needs none.
bool hasNetwork()
{
	if (device().connection == DeviceFacts::none)
		return false;
	return !device().isDesktop() || gSvrConfig->ip == ServerConfig().ip || device().hasAddress();
}
bool hasWiFi()
{
	return device().connection == DeviceFacts::wifi;
}

TabOf<bool> tabLogin()
{
	return gGameSDK->tabLogin();
}
std::string version()
{
	return gGameUpdate->GAME_VERSION;
}
std::string authId()
{
	return gGameSDK && gGameSDK->authId != 0 ? gGameSDK->authId.toText() : "";
}

std::string userId()
{
	Value id = gGameSDK ? gGameSDK->accountInfo["userId"] : Value();
	return id.toText();
}

Value clientInfo()
{
	std::string language = gConfig->getLanguage();
	return Value::table({{"platform", device().platform},
						 {"version", version()},
						 {"deviceid", gGameSDK ? gGameSDK->deviceId : ""},
						 {"sysversion", gSDKMgr->getSystemVersion()},
						 {"devicetype", gSDKMgr->getDeviceModel()},
						 {"devicelanguage", gConfig->getDeviceLanguage()},
						 {"carrier", gSDKMgr->getCarrier()},
						 {"payChannel", gSDKMgr->getChannel()},
						 {"language", language},
						 {"gameType", gSDKMgr->getAppChannel()}});
}

void online()
{
	gGameSDK->online();
	gGameSDK->call("updatePlayer", gGameSDK->tabUpdatePlayer());
}

void offline()
{
	FirebaseCrashlytics::getInstance().onDisconnect();
	if (gGameSDK)
		gGameSDK->offline();
}

void endChat()
{
	if (!gGameSDK)
		return;
	gGameSDK->chat.IMOffline();
	gGameSDK->chat.IMDestroyChatUI();
}

bool hasFAQ()
{
	return !device().isDesktop();
}
void showFAQ()
{
	gPexToSDK->Pex2SDK(MethodName_FAQ_showFAQ);
}

void fixGame(const std::vector<std::string> &folders)
{
	const std::string &own = files().writablePath();
	for (auto &folder : folders)
		rmdir(own + folder);
	for (const char *log : {"dspatchErrorRecord.log", "updateHistory.log"})
		files().remove(own + log);
	localSettings().clear();
	jobs().launchReloadPex();
}

} // namespace game::native
