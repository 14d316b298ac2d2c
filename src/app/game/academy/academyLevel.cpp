/*
 * Reads the level table: attributesOf turns a level's columns into texts and marks those that are
 * higher than at another level, and needOf tells which heroes the level asks for. A level without
 * a row gives an empty list or no need at all.
 */
#include "app/game/academy/academyLevel.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/councilRead.h"

namespace game::academy {

static Value rowOf(int level)
{
	return gConfig->getServerConfig("academy_lv", level, true);
}

std::vector<Attribute> attributesOf(int level, int other)
{
	struct Column {
		const char *name;
		int text;
		bool isShare; // in hundredths of a percent
	};
	constexpr Column columns[] = {{"knowledgeAdd", 770110, true}, {"posLimit", 770112, false}, {"tourTime", 770114, false}};
	std::vector<Attribute> attributes;
	Value row = rowOf(level), compared = rowOf(other);
	if (!row)
		return attributes;
	for (auto &column : columns) {
		double value = row[column.name].toReal();
		// Only a greater value counts as raised. An equal one doesn't, and nothing does when the
		// other level has no row.
		attributes.push_back({column.text, column.isShare ? percentText(value) : ZadaDGetThousandsDivideStr(value),
							  compared && value > compared[column.name].toReal()});
	}
	return attributes;
}

std::optional<Need> needOf(int level)
{
	Value row = rowOf(level);
	if (!row)
		return {};
	return Need{row["lvNeed"].at(1).toInt(), row["lvNeed"].at(2).toInt()};
}

Value Need::text() const
{
	constexpr int unnamed = 570004;
	// A post without a name gets a general text, so the sentence has no gap.
	Value name = councilRead::getPositionCfgForId(post)["positionName"];
	return i18nt(770118, {{"official", i18nt(name ? name : Value(unnamed))}, {"num", heroes}});
}

} // namespace game::academy
