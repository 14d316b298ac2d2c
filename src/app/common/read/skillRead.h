#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// What skills are called and look like. What they do is the battle rules' business.
namespace game::skillRead {

Value getSkillActiveCfgWithID(int skillGroupID); // nothing for an unknown one
bool getSkillActiveIsNormalAttack(int skillGroupID);
Value getSkillActiveName(int skillGroupID); // its text's id
Value getSkillActiveDesc(int skillGroupID); // nothing for plain blows
// The same with what it does for somebody of that attack: %{n1} in the text is the amount of its first effect, and so on.
Value getSkillActiveShowDesc(int skillGroupID, int64_t attack);
int64_t getCastAttack(int64_t attack, int skillLevel); // what counts as a hero's attack in a skill of that level
std::vector<int> getSkillLaidBuffs(int skillGroupID);  // what it lays on others: its own text only names these buffs
int getSkillLevelMax(int skillGroupID);                // of all rows of that skill; its activeID will do, too
std::string getSKillActiveIcon(int skillGroupID);
Value getSkillPassiveCfgByID(int passiveID); // {buffs, teamBuffs, enemyBuffs}, of titans also {name, desc}
Value getSkillPassiveBuffs(int passiveID);   // ids of what a passive skill lays on its owner, team and enemies

// Which effect is to be shown: its resource id, "" for none of its own.
std::string getSkillGroupEffectRes(int skillGroupID);
std::string getSkillEffectRes(const Value &actParam); // of an attack: by its skillID, else its buffID

// Buffs: how they are shown (BuffShowType), and what they are called and do, as texts' ids.
int getSkillBuffShowType(int buffID);
std::string getSkillBuffIconRes(int buffID);
bool getSkillBuffIsDebuff(int buffID);
Value getSkillBuffName(int buffID);
Value getSkillBuffDesc(int buffID);
int64_t getSkillBuffShield(int buffID, int64_t attack); // what a shield of somebody with that attack takes; 0: it is none
// With its numbers, as getSkillActiveShowDesc(); %{shield} is what a shield takes, of the record if that tells.
Value getSkillBuffShowDesc(int buffID, int64_t attack, int64_t shield = 0);
Value getSkillPassiveShowDesc(int passiveID, int64_t attack); // %{n1} is the amount of the first effect of its buffs

// A skill of the battlefield: {name, showIcon, showText}; and how it is shown when it acts for the so manieth time:
// {showTemplateType, showTemplateParam}, see BattleFieldSkills.
Value getSkillFieldCfg(int skillFieldID);
Value getCfg_FieldSkillShow(int skillFieldID, int triggerTimes); // nothing: it isn't

std::string getSkillFollowerShowIconRes(int followerID);
Value getSkillReincarnationName(int reincarnationID);   // of another form that a unit has taken
Value getSkillReincarnationTitle(int reincarnationID);  // nothing: the form has none
int getSkillReincarnationAvatarID(int reincarnationID); // 0: it looks as before

} // namespace game::skillRead
