#pragma once

#include "server/Player.h"

// How far a player has come in the campaign, for the features that hang on it.
namespace server {

bool isSectionOpen(Player &player, int sectionID); // passed already, or the next one
bool passSection(Player &player, int sectionID);   // it has been won: true for the first time

} // namespace server
