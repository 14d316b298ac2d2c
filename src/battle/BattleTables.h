#pragma once

#include "engine/files/Table.h"

namespace battle {

// The tables that the rules read. Without a reader they come from res/tables/server, for the command, the bench and the
// tests; the client and the game server hand over those that they have.
template <class Reader> engine::Value readBattleTables(Reader reader)
{
	engine::Value tables;
	for (const char *name : {"skill_active",   "skill_effect",        "skill_buff",        "skill_passive", "skill_field",
							 "skill_follower", "skill_reincarnation", "battle_item_skill", "gem_kind",      "field_state",
							 "battle_formula", "hero_template",       "monster_state",     "boss_state",    "battle_section",
							 "elim_weight",    "item_base",           "guard_base",        "guard_level",   "decorate"})
		tables.set(name, reader(name));
	return tables;
}
inline engine::Value readBattleTables()
{
	return readBattleTables([](const char *name) { return engine::readTable(std::string("tables/server/") + name); });
}

} // namespace battle
