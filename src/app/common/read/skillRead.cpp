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

Value getSkillActiveDesc(int skillGroupID) { return getSkillActiveCfgWithID(skillGroupID)["desc"]; }

std::string getSKillActiveIcon(int skillGroupID)
{
	Value row = getSkillActiveCfgWithID(skillGroupID);
	return row["icon"] ? row["icon"].toText() : "icon_skill_" + std::to_string(row["activeID"].toInt() % 100);
}

Value getSkillPassiveBuffs(int passiveID)
{
	Value row = gConfig->getServerConfig("skill_passive", passiveID, true), all = Value::list();
	for (const char *field : {"buffs", "teamBuffs"})
		for (const Value &buff : row[field].items())
			all.push(buff);
	return all;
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

// --- buffs

static Value buffRow(int buffID) { return gConfig->getServerConfig("skill_buff", buffID, true); }
static Value nameOf(const Value &row) { return row["name"] ? row["name"] : row["nickname"]; }

int getSkillBuffShowType(int buffID) { return buffRow(buffID)["showType"].toInt(); }

std::string getSkillBuffIconRes(int buffID)
{
	Value row = buffRow(buffID);
	if (row["icon"])
		return row["icon"].toText();
	return row["debuff"].toInt() ? "icon_buff_bad_exclaim" : "icon_buff_star";
}

Value getSkillBuffName(int buffID) { return nameOf(buffRow(buffID)); }
Value getSkillBuffDesc(int buffID) { return buffRow(buffID)["desc"]; }

std::string getSkillFollowerShowIconRes(int followerID)
{
	Value icon = gConfig->getServerConfig("skill_follower", followerID, true)["icon"];
	return icon ? icon.toText() : "Avatar_head_guard_1";
}

Value getSkillReincarnationName(int reincarnationID) { return nameOf(gConfig->getServerConfig("skill_reincarnation", reincarnationID, true)); }

int getSkillReincarnationAvatarID(int reincarnationID)
{
	return gConfig->getServerConfig("skill_reincarnation", reincarnationID, true)["avatarID"].toInt();
}

} // namespace game::skillRead
