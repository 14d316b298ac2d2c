#pragma once

#include "battle/BattleReplay.h"
#include "server/Player.h"

namespace server {

// Reported fights, which the server plays again by itself, so that nobody gets what he hasn't won.
//
// Battles (battles.h) and fights against stored teams (versus.h) get the checked report at their end and have nothing to do.
// Whoever has requests of his own keeps "fight", a Fight, and "begunAt" at its begin and calls checkedReport() with them at its
// end.

// The rules' tables, read once. Rows of stages and monsters are the world's, so that a test may change them.
std::shared_ptr<const battle::BattleConfig> battleConfig();
battle::BattleUnitUtils battleUnits(World &world);

// What battleBegin was asked, with the heroes and guards as they are at this moment; begin: what it was answered.
battle::Fight fightOf(Player &player, const Value &asked, const Value &begin);

// The report, with the server's own result, damage, figures and counts in place of those that the client tells, and a duration
// that is possible. Nothing: nobody can have fought like that; the log tells why. open: what was kept at its begin.
Value checkedReport(Player &player, const Value &open, const Value &btResult);

} // namespace server
