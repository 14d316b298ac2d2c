#include "app/common/read/skillRead.h"

#include "app/common/ConfigManager.h"

namespace game::skillRead {

Value getSkillActiveCfgWithID(int skillGroupID) { return gConfig->getServerConfig("skill_active", skillGroupID, true); }

bool getSkillActiveIsNormalAttack(int skillGroupID) { return getSkillActiveCfgWithID(skillGroupID)["isNormalAttack"].toInt() != 0; }

Value getSkillActiveName(int skillGroupID)
{
	Value row = getSkillActiveCfgWithID(skillGroupID);
	return row["name"] ? row["name"] : row["nickname"];
}

std::string getSkillGroupEffectRes(int skillGroupID) { return getSkillActiveCfgWithID(skillGroupID)["effectShow"].toText(); }

std::string getSkillEffectRes(const Value &actParam)
{
	if (actParam["skillID"])
		return gConfig->getServerConfig("skill_effect", actParam["skillID"].toInt(), true)["effectShow"].toText();
	if (actParam["buffID"])
		return gConfig->getServerConfig("skill_buff", actParam["buffID"].toInt(), true)["effectTrigger"].toText();
	return {};
}

} // namespace game::skillRead
