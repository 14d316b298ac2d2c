#include "month/Errand.h"
#include "month/Steward.h"
#include "server/Production.h"

namespace month {

namespace {

// He takes what is done in the training camp and the workshop, and orders the same again. There he makes what he has material
// for.
void houses(Steward &lord)
{
	auto order = [&lord](int house, int64_t productID, int count) {
		return bool(
			lord.ask("produceAdd", engine::Value::table({{"queue", house}, {"productID", productID}, {"count", count}}), 5));
	};
	constexpr int64_t rareBadges = 10018, feast = 222010032, fireScroll = 222010008;
	if (int camp = server::houseOf(server::SynthesisTypeEnum::TRAINING); lord.isOpen(camp))
		order(camp, rareBadges, 10);
	if (int workshop = server::houseOf(server::SynthesisTypeEnum::ALCHEMY); lord.isOpen(workshop))
		if (!order(workshop, feast, 2)) // there are no herbs
			order(workshop, fireScroll, 2);
}

const Errand entry{Errand::Time::houses, houses};

} // namespace

} // namespace month
