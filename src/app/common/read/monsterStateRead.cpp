/*
 * Looks an enemy up in boss_state first and in monster_state only when there is no such boss, so a
 * boss wins a shared id.
 */
#include "app/common/read/monsterStateRead.h"

#include "app/common/ConfigManager.h"

namespace game::monsterStateRead {

Value getCfg(int id)
{
	Value boss = gConfig->getServerConfig("boss_state", id, true);
	return boss ? boss : gConfig->getServerConfig("monster_state", id, true);
}

int getMonsterAvatarID(int id)
{
	return getCfg(id)["avatarID"].toInt();
}

Value getName(int id)
{
	return getCfg(id)["name"];
}

} // namespace game::monsterStateRead
