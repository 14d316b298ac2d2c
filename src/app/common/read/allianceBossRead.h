#pragma once

#include "engine/base/Value.h"

#include <string>

// Raid bosses: who they are, how hard, and what they bring.
namespace game::allianceBossRead {

Value boss_getCfg(
	int bossID); // {monsterID, sectionID, star, type, rareReward, rewards: a list by damage grade}; nothing for an unknown one
int boss_get_monsterIDOfBoss(int bossID);
int boss_get_star(int bossID);
Value boss_get_rewardRareShow(int bossID);  // what a rare one brings besides, when he falls; nothing: he isn't rare
int64_t boss_get_sceneID(int bossID);       // where he is fought
std::string default_get_NextBossSceneRes(); // what is shown of one who is still to come
std::string default_get_NextBossAvatarRes();
Value boss_star_getTable(); // {ID, reward, rewardLose} by stars
std::string getImageNameOfDamageRank(int grade);
int variable_get_allianceBossMaxTimes();
int variable_get_allianceBossRecover(); // seconds for a point of stamina

} // namespace game::allianceBossRead
