#pragma once

#include "engine/base/Value.h"

// Battles as they have been written down ("logs/BattleOpLog_...", while "战斗Log" is on), to be fought again.
namespace game::developer::playback {

// The battle of such a file, for BattleMgr::StartPVEBattle: battlePlaybacData.commandList are the player's operations
// {opType, opParam}. Nothing when the file tells of no battle.
Value PVP_MakeBattleDataWithBattlePlaybackFile(const std::string &path);

Value current(); // battlePlaybacData of the battle that runs, whose very record it is

} // namespace game::developer::playback
