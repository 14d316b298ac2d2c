#include "month/Errand.h"
#include "month/Steward.h"

namespace month {

// In the tavern he makes the free call, then spends all tokens, first at the table where it is free.
static void tavern(Steward &lord)
{
	constexpr int tavernSystem = 9;
	if (!lord.isOpen(tavernSystem))
		return;
	auto call = [&](const Value &poolID, bool isFree) {
		return bool(lord.ask("recruitCall", Value::table({{"poolID", poolID}, {"times", 1}, {"isFree", isFree}}), 5));
	};
	for (bool isFree : {true, false})
		for (auto [poolID, row] : lord.table("recruit_pool").entries())
			while (call(poolID, isFree))
				;
}
const Errand calling{Errand::Time::tavern, tavern};

} // namespace month
