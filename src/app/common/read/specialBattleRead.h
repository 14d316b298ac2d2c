#pragma once

#include "app/common/ConfigManager.h"

// Sections of the gem game that collects points: rows of special_battle.
namespace game::specialBattleRead {

inline Value section(int sectionID, const char *column)
{
	return gConfig->getServerConfig("special_battle", sectionID, true)[column];
}

// Points to reach.
inline int section_get_specialScore(int id)
{
	return section(id, "specialScore").toInt(1);
}
// In seconds; 0: none.
inline int section_get_timeLimit(int id)
{
	return section(id, "timeLimit").toInt();
}
// 0: none
inline int section_get_roundLimit(int id)
{
	return section(id, "roundLimit").toInt();
}
// The sound of score gems that burst.
inline std::string section_get_soundElim(int id)
{
	return section(id, "soundElim").toText();
}
// The sound of a score gem that has reached the counter.
inline std::string section_get_soundCollect(int id)
{
	return section(id, "soundCollect").toText();
}
inline std::string section_get_soundWin(int id)
{
	return section(id, "soundWin").toText();
}
// Ids of texts.
inline Value section_get_getPointTalk(int id)
{
	return section(id, "getPointTalk");
}
inline int section_get_elimWeight(int id)
{
	return section(id, "elimWeight").toInt();
}
// An avatar's id.
inline int section_get_character(int id)
{
	return section(id, "character").toInt();
}
inline Value section_get_title(int id)
{
	return section(id, "title");
}
// The score gem's picture, a row of the table resource.
inline int64_t section_get_specialIcon(int id)
{
	return section(id, "specialIcon").toWhole();
}
// Where it is played: a row of field_state.
inline int64_t section_get_sectionField(int id)
{
	return section(id, "sectionField").toWhole();
}
inline Value section_get_beginTalk(int id)
{
	return section(id, "beginTalk");
}
inline Value section_get_endTalk(int id)
{
	return section(id, "endTalk");
}

} // namespace game::specialBattleRead
