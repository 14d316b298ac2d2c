#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/developer/workshop/batchTables.h"

namespace game::developer {

// The end of many battles: both teams and their power, and a debug window with all numbers, which can be sorted, saved, and
// loaded again beside those of another day.
class BattleEmulatorStatisticsView : public touchPanel {
public:
	explicit BattleEmulatorStatisticsView(Node &layout);
	void showStatistics(const BatchResult &result);

private:
	void window();
	void files();
	void showTable(BatchTables::Table &table);
	void showHeroes(const char *title, const char *field, int number);

	BatchResult result_;
	std::optional<BatchTables> shown_;
	std::vector<ViewRef<BattleEmulatorTeamSlotItem>> slots_[2];
	std::string fileName_, fileState_;
	bool isOpen_ = false;
};

} // namespace game::developer
