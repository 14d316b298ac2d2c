#pragma once

#include "app/common/tabMachine/Flow.h"

// What the root flow asks of the device, the build and the maker's SDK, in one place.
namespace game::native {

enum class ClientMode { Release = 0, Develop = 2, CustomService = 3 };
ClientMode getClientMode();
inline constexpr bool isDesktop = true;

bool hasNetwork();
void logEvent(std::string_view name); // of the login's funnel

TabOf<bool> tabLogin(); // with the account of the SDK
std::string version(); // of the running client
std::string authId();   // its token
std::string userId();
Value clientInfo(); // of the device, as the server wants it at a login

void online();
void offline();
void showFAQ();

} // namespace game::native
