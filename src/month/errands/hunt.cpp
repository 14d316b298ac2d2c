#include "month/Errand.h"
#include "month/Steward.h"
#include "server/BattleEnum.h"

namespace month {

// The beast that comes next, once he is strong enough for it; then the day's hunts at one go, and what their coins draw.
static void hunt(Steward &lord)
{
	constexpr int lodge = 41;
	if (!lord.isOpen(lodge))
		return;
	for (auto [stage, quarry] : lord.table("hunt_quarry").entries())
		if (stage.toInt() > lord.player().state("huntSync")["best"].toInt()) {
			if (lord.partyPower() >= quarry["powerSug"].toWhole())
				lord.fight(Value::table({{"battleType", int(server::BattleTypeEnum::HUNT)}, {"sectionID", stage}}));
			break;
		}
	lord.ask("huntQuick");
	lord.ask("huntDraw", Value::table({{"times", lord.table("hunt_variable")[1]["mostDraws"]}}), 5);
}
const Errand entry{Errand::Time::hunt, hunt};

} // namespace month
