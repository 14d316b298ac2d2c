/*
 * Each Errand enters itself in a map that is built at first use, whichever file starts first;
 * runAll follows Time.
 */
#include "month/Errand.h"

#include <map>

namespace month {

static std::multimap<Errand::Time, void (*)(Steward &)> &registered()
{
	static std::multimap<Errand::Time, void (*)(Steward &)> all;
	return all;
}

Errand::Errand(Time time, void (*run)(Steward &lord))
{
	registered().emplace(time, run);
}

void Errand::runAll(Steward &lord)
{
	for (auto [time, run] : registered())
		run(lord);
}

} // namespace month
