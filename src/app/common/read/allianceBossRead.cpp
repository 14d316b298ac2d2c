/*
 * Reads raid bosses from alliance_boss, and the rules they share from the one row of
 * alliance_boss_variable. Most getters take a single column; the scene is found by following IDs
 * through further tables.
 */
#include "app/common/read/allianceBossRead.h"

#include "app/common/ConfigManager.h"

#include <algorithm>

namespace game::allianceBossRead {

Value boss_getCfg(int bossID)
{
	return gConfig->getServerTable("alliance_boss")[bossID];
}
int boss_get_monsterIDOfBoss(int bossID)
{
	return boss_getCfg(bossID)["monsterID"].toInt();
}
int boss_get_star(int bossID)
{
	return boss_getCfg(bossID)["star"].toInt();
}
Value boss_get_rewardRareShow(int bossID)
{
	return boss_getCfg(bossID)["rareReward"].at(1);
}
int64_t boss_get_sceneID(int bossID)
{
	// The way to the scene: the boss names a section, the section's first wave names a field, and
	// the field's row names the scene. Later waves have no say in it.
	Value stage = gConfig->getServerConfig("battle_section", boss_getCfg(bossID)["sectionID"], true);
	return gConfig->getServerConfig("field_state", stage["waves"].at(1)["fieldID"], true)["scene"].toWhole();
}
Value boss_star_getTable()
{
	return gConfig->getServerTable("alliance_boss_star");
}

std::string getImageNameOfDamageRank(int grade)
{
	constexpr const char *images[] = {"badge_grade_1", "badge_grade_2", "badge_grade_3", "badge_grade_4"};
	// Grades out of range take the nearest picture: 0 gives badge_grade_1 and 7 gives
	// badge_grade_4. The 1 is taken off after clamping, so the index stays within 0 to 3.
	return images[size_t(std::clamp(grade, 1, int(std::size(images)))) - 1];
}

static Value variable(const char *name)
{
	return gConfig->getServerConfig("alliance_boss_variable", 1, true)[name];
}
std::string default_get_NextBossSceneRes()
{
	return variable("nextBossSceneRes").toText();
}
std::string default_get_NextBossAvatarRes()
{
	return variable("nextBossAvatarRes").toText();
}
int variable_get_allianceBossMaxTimes()
{
	return variable("allianceBossMaxTimes").toInt();
}
int variable_get_allianceBossRecover()
{
	return variable("allianceBossRecover").toInt();
}

} // namespace game::allianceBossRead
