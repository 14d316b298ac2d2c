/*
 * Serves the rows of custom/guide, by id or as lists of ids for one type. Rows fetched by id pass
 * through getGuide, which adds the common steps to the city; the lists and isLocalBattleSection
 * read the table as it is.
 */
#include "app/common/read/guideConfig.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/GuideDef.h"

namespace game::guideConfig {

using GuideDef::GuideType;

// With the way to the city, where the guide needs it.
Value getGuide(int64_t id)
{
	constexpr int wayHome = 1;
	Value row = gConfig->getCustomConfig("guide", id, true);
	if (!row["fromCity"])
		return row;
	// The steps are set on a copy, and the row that the table gave is not the one that gets them.
	row = row.clone();
	Value steps = row["steps"] ? row["steps"] : Value::list();
	// The way home goes behind the guide's own steps, so those come first in the list.
	for (const Value &rule : gConfig->getCustomConfig("guide", wayHome, true)["steps"].items())
		steps.push(rule);
	row.set("steps", steps);
	return row;
}

// The type is checked on the plain row before anything is copied. An id of another type gives
// nothing, as if there were no such guide.
static Value ofType(int64_t id, int type)
{
	return gConfig->getCustomConfig("guide", id, true)["type"].toInt() == type ? getGuide(id) : Value();
}

// onlyWith names a field that must also be set in the row; without it the type alone decides. The
// ids keep the order of the table.
static std::vector<int64_t> idsOf(int type, const char *onlyWith = nullptr)
{
	std::vector<int64_t> ids;
	for (auto [id, row] : gConfig->getCustomTable("guide").entries())
		if (row["type"].toInt() == type && (!onlyWith || row[onlyWith]))
			ids.push_back(id.toWhole());
	return ids;
}

std::vector<int64_t> getMainIDList()
{
	return idsOf(GuideType::Main);
}
std::vector<int64_t> getStandingMildIDList()
{
	return idsOf(GuideType::Mild, "stands");
}

Value getMainConfig(int64_t id)
{
	return ofType(id, GuideType::Main);
}
Value getTriggerConfig(int64_t id)
{
	return ofType(id, GuideType::Trigger);
}
Value getMildGuide(int64_t id)
{
	return ofType(id, GuideType::Mild);
}

bool isLocalBattleSection(int64_t sectionID)
{
	for (const Value &row : gConfig->getCustomTable("guide").items())
		if (row["battleSection"].toWhole() == sectionID)
			return true;
	return false;
}

} // namespace game::guideConfig
