#pragma once

#include "app/game/commonView/controls/commonTableUI.h"

#include <string>

namespace game {

// The three buttons btnLv1 to btnLv3 of an event with levels, in the event's own fonts. The choice is told, the first one too.
commonTableUI::Options levelTabs(const Ref<Node> &parent, int selected, const std::string &chosenFont,
								 const std::string &otherFont, std::function<void(int level)> chosen);

} // namespace game
