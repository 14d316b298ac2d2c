#pragma once

#include "month/HonestReport.h"
#include "server/BattleEnum.h"
#include "server/Player.h"
#include "server/replay.h"
#include "server/versus.h"

namespace test {

using month::honestReport;

// What it reports of a fight against another lord's team. Who is to win meets beginners. which: as in server/versus.h.
inline engine::Value versusReport(server::Player &player, bool isWin, int battleType = server::BattleTypeEnum::COMPETITION,
								  int64_t which = 0)
{
	engine::Value open = server::openVersus(player, battleType, which);
	auto fight = engine::fromRecord<battle::Fight>(open["fight"]);
	if (isWin) {
		for (engine::Value hero : fight.defender["heroInfos"].items()) // shared
			hero.set("level", 1);
		for (engine::Value hero : fight.team["heroInfos"].items())
			hero.set("level", 60);
		open.set("fight", engine::toRecord(fight));
	}
	return engine::Value::table({{"btResult", honestReport(player.world(), fight, !isWin)}});
}

} // namespace test
