#pragma once

#include "engine/files/Table.h"

namespace battle {

// The tables that the rules read, from res/tables/server. For the command, the bench and the tests; the
// client hands over those of its own configuration.
inline engine::Value readBattleTables()
{
	engine::Value tables;
	for (const char *name : {"skill_active", "skill_effect", "skill_buff", "skill_passive", "skill_field", "skill_follower",
							 "skill_reincarnation", "battle_item_skill", "gem_kind", "field_state", "battle_formula",
							 "hero_template", "monster_state", "boss_state", "battle_section", "elim_weight"})
		tables.set(name, engine::readTable(std::string("tables/server/") + name));
	return tables;
}

} // namespace battle
