#pragma once

#include "engine/base/Value.h"

#include <string>

// What skills are called and look like. What they do is the battle rules' business.
namespace game::skillRead {

engine::Value getSkillActiveCfgWithID(int skillGroupID); // nothing for an unknown one
bool getSkillActiveIsNormalAttack(int skillGroupID);
engine::Value getSkillActiveName(int skillGroupID); // its text's id, or a plain name

// Which effect is to be shown: its resource id, "" for none of its own.
std::string getSkillGroupEffectRes(int skillGroupID);
std::string getSkillEffectRes(const engine::Value &actParam); // of an attack: by its skillID, else its buffID

} // namespace game::skillRead
