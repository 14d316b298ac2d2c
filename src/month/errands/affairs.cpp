#include "month/Errand.h"
#include "month/Steward.h"

#include <algorithm>

namespace month {

namespace {

constexpr int throneHall = 7;
constexpr double hearing = 5; // seconds a person

// He takes the answer that costs something as long as he has three times as much.
int answerTo(const Steward &lord, int64_t eventID)
{
	constexpr int A = 1, B = 2;
	for (const server::Item &price : server::costs(lord.table("report_event")[eventID]["choices"].at(B)["cost"]))
		if (lord.player().count(price) < 3 * price.count)
			return A;
	return B;
}

void hearPeople(Steward &lord)
{
	while (lord.isOpen(throneHall) && lord.hasTime()) {
		Value next = lord.ask("reportNext", Value::table(), hearing);
		if (!next)
			return;
		const Value decided = lord.player().state("reportSync")["decided"];
		lord.ask("reportDecide", Value::table({{"decided", decided}, {"choice", answerTo(lord, next["eventID"].toWhole())}}), 0);
	}
}

const Errand affairs{Errand::Time::affairs, hearPeople};

} // namespace

} // namespace month
