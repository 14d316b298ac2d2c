#pragma once

#include "engine/base/Value.h"

// What battles of a kind (BattleTypeEnum) have in common: rows of battle_config.
namespace game::battleRead {

int battleConfig_get_reviveCount(int battleType);             // how often the fallen heroes may be revived
Value battleConfig_get_reviveCost(int battleType, int times); // [kind, id, count] of the next time after so many
int battleConfig_get_timeLimitShowTime(int battleType);       // seconds before the end at which the time is shown; 0: always
int battleConfig_get_countdownShowType(int battleType);       // EBattleCountdownShowType
bool battleConfig_isAutoBattleBan(int battleType);            // the player has to fight himself
bool battleConfig_isSpeedUpBan(int battleType);               // and at the usual pace
int getSpeedUpLevel(int battleType, int state); // from which level of the player on battles may run so fast (SpeedUpBattleState)
bool checkIsNeedUseSkillHint(int battleType, int sectionID); // a player who hesitates is shown heroes who can cast

} // namespace game::battleRead
