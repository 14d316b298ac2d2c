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
// True as well where nobody can tell.
inline bool isBeta()
{
	return gSDKMgr->isBeta();
}
// A step of the login's funnel.
inline void logEvent(std::string_view name)
{
	gSDKMgr->logEvent(name);
}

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
// Opens the game's page in the store.
inline void downloadNewVersion()
{
	gSDKMgr->downloadNewVersion();
}
void fixGame(const std::vector<std::string> &folders = {
				 "updatePerson", "updatePackage", "updateTest", "hdPackage",
				 "downRes"}); // as newly installed, but for the player's kingdom; starts anew

} // namespace game::native
