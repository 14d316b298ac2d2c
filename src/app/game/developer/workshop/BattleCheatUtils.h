#pragma once

#include "app/game/battleView/units/BattleChar.h"

// Changes units of the running battle, by the rules' own operations for developers. Without a battle nothing happens.
namespace game::developer::BattleCheatUtils {

struct BattleAttribute {
	std::string attrKey, name, description;
};
const std::vector<BattleAttribute> &GetBattleAttributes();

ViewRef<BattleChar> GM_GetBattleUnitByIndex(const std::string &side, int index); // null: nobody stands there

void GM_SendGMPropChange(const std::string &side, int index, const std::string &attrKey, int64_t value);
enum BuffChange { add = 1, remove, setLife };
void GM_SendGMBuffChange(const std::string &side, int index, BuffChange change, std::optional<int> buffID,
						 std::optional<int> life);
void GM_AddHealthOfTeam(const std::string &side, int64_t health);
void GM_AddManaToFull(const std::string &side, int index);
void GM_AddManaToFullOfTeam(const std::string &side);

} // namespace game::developer::BattleCheatUtils
