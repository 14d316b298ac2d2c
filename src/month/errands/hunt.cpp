#include "month/Errand.h"
#include "month/Steward.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

namespace month {

// The beast that comes next, once he is strong enough for it; then the day's hunts at one go, and what their coins draw.
static void hunt(Steward &lord)
{
	constexpr int lodge = 41, coinsADraw = 10;
	if (!lord.isOpen(lodge))
		return;
	auto known = [&lord](const char *field) { return lord.player().state("huntSync")[field].toInt(); };
	for (auto [stage, quarry] : lord.table("hunt_quarry").entries())
		if (stage.toInt() > known("best")) {
			if (lord.partyPower() >= quarry["powerSug"].toWhole())
				lord.fight(Value::table({{"battleType", int(server::BattleTypeEnum::HUNT)}, {"sectionID", stage}}));
			break;
		}
	if (known("best") && known("left"))
		lord.ask("huntQuick");
	if (lord.count(server::ResourceTypeEnum::HUNT_COIN) >= coinsADraw)
		lord.ask("huntDraw", Value::table({{"times", 10}}), 5);
}
const Errand entry{Errand::Time::hunt, hunt};

} // namespace month
