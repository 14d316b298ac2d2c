#pragma once

#include "app/common/tabMachine/Flow.h"

// What the root flow asks of the device, the build and the maker's SDK, in one place.
namespace game::native {

enum class ClientMode { Release = 0, Develop = 2, CustomService = 3 };
ClientMode getClientMode();
inline constexpr bool isDesktop = true;

bool hasNetwork();
bool hasWiFi();
bool isBeta(); // or nobody can tell
void logEvent(std::string_view name); // of the login's funnel

TabOf<bool> tabLogin(); // with the account of the SDK
std::string version(); // of the running client
std::string authId();   // its token
std::string userId();
Value clientInfo(); // of the device, as the server wants it at a login

void online();
void offline();
void showFAQ();
void openPage(const std::string &address); // in the system's browser; "": nothing happens
void downloadNewVersion();				   // its page in the store
void fixGame(const std::vector<std::string> &folders); // as newly installed, but for the player's kingdom; starts anew

} // namespace game::native
