#pragma once

#include <string>

namespace game {

// The screens that were opened and closed last, for reports; everybody who follows them hears it on the bus.
void ZadaDShowCurrentViewName(const std::string &viewName, bool isOpen, const std::string &className = {});
void ZadaDRemoveViewName(const std::string &viewName);
std::string ZadaDGetViewStackString(); // newest first
std::string ZadaDGetPanelStackStr();   // the classes on the back stack

} // namespace game
