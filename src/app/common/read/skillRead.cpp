/*
 * Turns the rows of skills, buffs and battlefield skills into what a screen shows. For a
 * description with numbers, the amounts of the effects are gathered into one table of arguments,
 * which i18nt then joins with the row's text. The way to the effects differs: an active skill goes
 * through its parts to rows of skill_effect, a passive one through its buffs to rows of
 * skill_buff, and a buff holds its own. A row without a text yields nothing.
 */
#include "app/common/read/skillRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/i18n.h"
#include "battle/BattleUnitUtils.h"

namespace game::skillRead {

Value getSkillActiveCfgWithID(int skillGroupID)
{
	return gConfig->getServerConfig("skill_active", skillGroupID, true);
}

bool getSkillActiveIsNormalAttack(int skillGroupID)
{
	return getSkillActiveCfgWithID(skillGroupID)["isNormalAttack"].toInt() != 0;
}

Value getSkillActiveName(int skillGroupID)
{
	return getSkillActiveCfgWithID(skillGroupID)["name"];
}

Value getSkillActiveDesc(int skillGroupID)
{
	return getSkillActiveCfgWithID(skillGroupID)["desc"];
}

// An effect's share of the attack, as the rules reckon it before defence.
static int64_t amountOf(const Value &effect, int64_t attack)
{
	// The value counts in ten-thousandths, and the division drops the fraction: attack 1000 with
	// value 12500 and add 50 makes 1250 + 50 = 1300. Dividing first would turn an attack below
	// 10000 into 0.
	return attack * effect["value"].toWhole() / 10000 + effect["add"].toWhole();
}

static void addAmounts(Value &arguments, const Value &effects, int64_t attack)
{
	// The number comes from how many arguments there are already, so it runs on when several calls
	// share one table: after a call with two effects, the next one starts at n3.
	for (const Value &effect : effects.items())
		arguments.set("n" + std::to_string(arguments.size() + 1), ZadaDGetThousandsDivideStr(double(amountOf(effect, attack))));
}

Value getSkillActiveShowDesc(int skillGroupID, int64_t attack)
{
	Value row = getSkillActiveCfgWithID(skillGroupID), arguments = Value::table();
	for (const Value &part : row["skillEffect"].items())
		addAmounts(arguments, gConfig->getServerConfig("skill_effect", part.at(1).toInt(), true)["effects"], attack);
	return row["desc"] ? i18nt(row["desc"], arguments) : Value();
}

int64_t getCastAttack(int64_t attack, int skillLevel)
{
	// The share counts in ten-thousandths as well: one of 11000 makes 1100 of an attack of 1000.
	return attack * battle::BattleUnitUtils::skillShare(skillLevel) / 10000;
}

std::vector<int> getSkillLaidBuffs(int skillGroupID)
{
	std::vector<int> buffs;
	// Only buffs that have a text of their own are taken, and one that two effects lay is listed
	// twice.
	for (const Value &part : getSkillActiveCfgWithID(skillGroupID)["skillEffect"].items())
		for (const Value &effect : gConfig->getServerConfig("skill_effect", part.at(1).toInt(), true)["effects"].items())
			if (int id = effect["id"].toInt(); effect["type"] == "ADD_BUFF" && getSkillBuffDesc(id))
				buffs.push_back(id);
	return buffs;
}

int getSkillLevelMax(int skillGroupID)
{
	// Where no row has this id, the number itself is taken for an activeID.
	Value row = getSkillActiveCfgWithID(skillGroupID), skill = row ? row["activeID"] : Value(skillGroupID);
	// Also the answer when no row matches.
	int highest = 1;
	for (const Value &one : gConfig->getServerTable("skill_active").items())
		if (one["activeID"] == skill)
			highest = std::max(highest, one["level"].toInt(1));
	return highest;
}

std::string getSKillActiveIcon(int skillGroupID)
{
	Value row = getSkillActiveCfgWithID(skillGroupID);
	// The fallback takes the last two digits without a leading zero: activeID 1203 gives
	// icon_skill_3.
	return row["icon"] ? row["icon"].toText() : "icon_skill_" + std::to_string(row["activeID"].toInt() % 100);
}

Value getSkillPassiveCfgByID(int passiveID)
{
	return gConfig->getServerConfig("skill_passive", passiveID, true);
}

Value getSkillPassiveBuffs(int passiveID)
{
	Value row = getSkillPassiveCfgByID(passiveID), all = Value::list();
	// getSkillPassiveShowDesc() numbers its amounts in this order, so another one would put the
	// wrong numbers into the texts.
	for (const char *field : {"buffs", "teamBuffs", "enemyBuffs"})
		for (const Value &buff : row[field].items())
			all.push(buff);
	return all;
}

std::string getSkillGroupEffectRes(int skillGroupID)
{
	return getSkillActiveCfgWithID(skillGroupID)["effectShow"].toText();
}

std::string getSkillEffectRes(const Value &actParam)
{
	// The skill wins when both are given, even if its row names no effect.
	if (actParam["skillID"])
		return gConfig->getServerConfig("skill_effect", actParam["skillID"].toInt(), true)["effectShow"].toText();
	if (actParam["buffID"])
		return gConfig->getServerConfig("skill_buff", actParam["buffID"].toInt(), true)["effectTrigger"].toText();
	return {};
}

// --- buffs

static Value buffRow(int buffID)
{
	return gConfig->getServerConfig("skill_buff", buffID, true);
}

int getSkillBuffShowType(int buffID)
{
	return buffRow(buffID)["showType"].toInt();
}

std::string getSkillBuffIconRes(int buffID)
{
	Value row = buffRow(buffID);
	if (row["icon"])
		return row["icon"].toText();
	return row["debuff"].toInt() ? "icon_buff_bad_exclaim" : "icon_buff_star";
}

Value getSkillBuffName(int buffID)
{
	return buffRow(buffID)["name"];
}
Value getSkillBuffDesc(int buffID)
{
	return buffRow(buffID)["desc"];
}

Value getSkillPassiveShowDesc(int passiveID, int64_t attack)
{
	Value row = getSkillPassiveCfgByID(passiveID), arguments = Value::table();
	for (const Value &buff : getSkillPassiveBuffs(passiveID).items())
		addAmounts(arguments, buffRow(buff.toInt())["effects"], attack);
	return row["desc"] ? i18nt(row["desc"], arguments) : Value();
}

int64_t getSkillBuffShield(int buffID, int64_t attack)
{
	return amountOf(buffRow(buffID)["shield"], attack);
}

Value getSkillBuffShowDesc(int buffID, int64_t attack, int64_t shield)
{
	Value row = buffRow(buffID), arguments = Value::table();
	// This has to come before the shield is set: the numbering counts what the table holds, so the
	// first effect would else become n2.
	addAmounts(arguments, row["effects"], attack);
	// A given shield of 0 means that it isn't known; then the amount is reckoned from the attack.
	if (row["shield"])
		arguments.set("shield", ZadaDGetThousandsDivideStr(double(shield ? shield : getSkillBuffShield(buffID, attack))));
	return row["desc"] ? i18nt(row["desc"], arguments) : Value();
}

std::string getSkillFollowerShowIconRes(int followerID)
{
	Value icon = gConfig->getServerConfig("skill_follower", followerID, true)["icon"];
	return icon ? icon.toText() : "Avatar_head_guard_1";
}

Value getSkillReincarnationName(int reincarnationID)
{
	return gConfig->getServerConfig("skill_reincarnation", reincarnationID, true)["name"];
}

Value getSkillReincarnationTitle(int reincarnationID)
{
	return gConfig->getServerConfig("skill_reincarnation", reincarnationID, true)["title"];
}

int getSkillReincarnationAvatarID(int reincarnationID)
{
	return gConfig->getServerConfig("skill_reincarnation", reincarnationID, true)["avatarID"].toInt();
}

bool getSkillBuffIsDebuff(int buffID)
{
	return buffRow(buffID)["debuff"].toInt() != 0;
}

// --- the battlefield

Value getSkillFieldCfg(int skillFieldID)
{
	return gConfig->getServerConfig("skill_field", skillFieldID, true);
}

// The last row of a skill holds for all later times; one without rows stands beside the limits, if it has a text.
Value getCfg_FieldSkillShow(int skillFieldID, int triggerTimes)
{
	// Rows count from 1: with three of them, the fifth time shows row 3, and a time of 0 shows row
	// 1. The test for empty rows also keeps the upper limit of the clamp from falling below the
	// lower one.
	if (Value rows = gConfig->getClientTable("field_skill_show")[skillFieldID]; !rows.empty())
		return rows.at(std::clamp(triggerTimes, 1, static_cast<int>(rows.size())));
	return getSkillFieldCfg(skillFieldID)["showText"] ? Value::table() : Value();
}

} // namespace game::skillRead
