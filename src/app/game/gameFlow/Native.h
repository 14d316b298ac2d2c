#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"

// What the root flow asks of the device, the build and the maker's SDK, in one place. The answers come from
// SDKMgr and GameSDK.
namespace game::native {

using ClientMode = SDKMgr::clientMode;
inline ClientMode getClientMode()
{
	return gSDKMgr->getClientMode();
}
inline bool isBeta()
{
	return gSDKMgr->isBeta();
} // or nobody can tell
inline void logEvent(std::string_view name)
{
	gSDKMgr->logEvent(name);
} // of the login's funnel

bool hasNetwork();
bool hasWiFi();

TabOf<bool> tabLogin(); // with the account of the SDK
std::string version();  // of the running client
std::string authId();   // its token
std::string userId();
Value clientInfo(); // of the device, as the server wants it at a login

void online();
void offline();
void endChat(); // and its window goes, which on phones lies over the game
bool hasFAQ();  // else showFAQ() comes to nothing
void showFAQ();
using game::openPage; // in the system's browser; "": nothing happens
inline void downloadNewVersion()
{
	gSDKMgr->downloadNewVersion();
} // its page in the store
void fixGame(const std::vector<std::string> &folders); // as newly installed, but for the player's kingdom; starts anew

} // namespace game::native
