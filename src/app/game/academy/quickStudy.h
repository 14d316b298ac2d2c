#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"

// Who takes which free seat when all of them are filled at one touch.
namespace game::academy {

// Heroes go back to the seats where they read last; other seats get those who know most of the idle ones.
std::vector<AcademyCtrl::Dispatch> chooseReaders();
void rememberReaders(const std::vector<AcademyCtrl::Over> &over); // who has read where

} // namespace game::academy
