#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

#include <array>

namespace game {

// Strengths of the kingdom that add to its income for good (the table kingdom_power), as the treasury and the page about power
// list them.
struct MilestoneBonus {
	int64_t amount = 0, times = 0; // of each collection, and how many more of them
};
std::array<MilestoneBonus, 3> milestoneBonuses(const Value &row); // by the kind of income
// Fills a "collectBonusLine" of the layout.
void showMilestoneBonus(const Node &line, int kind, const MilestoneBonus &bonus);

// One of them and what it adds, a line for each kind of income. It stands on the piece "powerMilestone".
class collectBonusPowerListItem : public View {
public:
	struct Record {
		Value cfg;
		bool isFinish = false;
		int totalNum = 0;
	};
	explicit collectBonusPowerListItem(Node &row) : View(row) {}
	void init(const Record &entry, int index);
	static Size measureSize(const Record &entry);
};

} // namespace game
