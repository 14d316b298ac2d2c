#pragma once

#include "app/common/Hero.h"

namespace game {

// Who of these heroes should fight together, in the order in which they stand. It isn't power alone: without anybody who heals,
// fights are lost that he would win, and against a stage's enemies it counts who strikes them harder. So such a hero may take the
// place of one who is a little stronger. sectionID: a row of battle_section; 0: nobody knows yet whom they meet.
std::vector<HeroPtr> chooseTeam(std::vector<HeroPtr> heroes, size_t places, int sectionID = 0);

} // namespace game
