/*
 * Picks stories and their steps by sex. A row of plot_gender, be it a list or a pair of named
 * fields, is brought to the order male, female, and the positions 1 and 2 used afterwards rely on
 * that order.
 */
#include "app/common/read/plotRead.h"

#include "app/common/ConfigManager.h"
#include "server/PlayerEnum.h"

namespace game::plotRead {

static Value rowOf(int64_t plotID)
{
	return gConfig->getCustomConfig("plot", plotID, true);
}

Value gender_getPlotID(int64_t genderPlotID)
{
	Value row = gConfig->getCustomConfig("plot_gender", genderPlotID, true);
	return row.isTable() ? Value::list({row["male"], row["female"]}) : row;
}

Value gender_getPlotIDWithSex(int64_t genderPlotID, int sex)
{
	return gender_getPlotID(genderPlotID).at(sex == SexEnum::FEMALE ? 2 : 1);
}

Value getPlotChapterStepList(int64_t plotID, int sex)
{
	Value row = rowOf(plotID);
	// The female steps are taken only when the row has them; otherwise the male ones serve both.
	const Value &steps = row[sex == SexEnum::FEMALE && row["female"] ? "female" : "male"];
	// An empty list instead of nothing, so that the result is a list in either case.
	return steps ? steps : Value::list();
}

int getPlotChaper_repeat(int64_t plotID)
{
	return rowOf(plotID)["repeat"].toInt();
}

std::vector<int64_t> getPlotIDList()
{
	std::vector<int64_t> ids;
	for (auto [id, row] : gConfig->getCustomTable("plot").entries())
		ids.push_back(id.toWhole());
	return ids;
}

} // namespace game::plotRead
