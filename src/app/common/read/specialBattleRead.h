#pragma once

#include "app/common/ConfigManager.h"

// Sections of the gem game that collects points: rows of special_battle.
namespace game::specialBattleRead {

inline Value section(int sectionID, const char *column)
{
	return gConfig->getServerConfig("special_battle", sectionID, true)[column];
}

inline int section_get_specialScore(int id)
{
	return section(id, "specialScore").toInt(1);
} // points to reach
inline int section_get_timeLimit(int id)
{
	return section(id, "timeLimit").toInt();
} // seconds; 0: none
inline int section_get_roundLimit(int id)
{
	return section(id, "roundLimit").toInt();
} // 0: none
inline std::string section_get_soundElim(int id)
{
	return section(id, "soundElim").toText();
} // score gems burst...
inline std::string section_get_soundCollect(int id)
{
	return section(id, "soundCollect").toText();
} // ...and one has arrived
inline std::string section_get_soundWin(int id)
{
	return section(id, "soundWin").toText();
}
inline Value section_get_getPointTalk(int id)
{
	return section(id, "getPointTalk");
} // texts
inline int section_get_elimWeight(int id)
{
	return section(id, "elimWeight").toInt();
}
inline int section_get_character(int id)
{
	return section(id, "character").toInt();
} // an avatar
inline Value section_get_title(int id)
{
	return section(id, "title");
}
inline int64_t section_get_specialIcon(int id)
{
	return section(id, "specialIcon").toWhole();
} // of the score gem, in the table resource
inline int64_t section_get_sectionField(int id)
{
	return section(id, "sectionField").toWhole();
} // where it is played: a field_state
inline Value section_get_beginTalk(int id)
{
	return section(id, "beginTalk");
}
inline Value section_get_endTalk(int id)
{
	return section(id, "endTalk");
}

} // namespace game::specialBattleRead
