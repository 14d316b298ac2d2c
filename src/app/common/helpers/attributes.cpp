/*
 * Turns attribute numbers into the texts that players read, driven by server tables. Lookups in
 * attributeRead find an attribute's row, and AttributeFormater uses that row to scale the number,
 * choose its notation and fill it into a description. The group and list variants gather type and
 * value pairs and send each through formatAttr, so its rules hold for them too.
 */
#include "app/common/helpers/attributes.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/i18n.h"

#include <cmath>

namespace game {

namespace attributeRead {

Value getSpecificationCfg(int type)
{
	return gConfig->getServerTable("attribute")[Value(type)];
}

Value getAttributeCfgByAttrID(int64_t attrID)
{
	Value row = gConfig->getServerTable("attribute_id")[Value(attrID)];
	// A row of the table wins. Without one, an id that is itself a known type gets a row made up
	// here; when neither exists, the empty row goes back and callers test for that.
	return row || !getSpecificationCfg(int(attrID)) ? row : Value::table({{"type", attrID}});
}

std::vector<Value> getAttributeCfgsByGroupID(int groupID)
{
	std::vector<Value> attributes;
	for (const Value &one : gConfig->getServerTable("attribute_group")[Value(groupID)].items())
		attributes.push_back(one);
	return attributes;
}

} // namespace attributeRead

namespace AttributeFormater {

static std::string shownValue(double value, int showValueType)
{
	// Counting starts at 1, so a missing or zero showValueType falls to the default, the bare
	// number.
	enum { plain = 1, grouped, brief, withSign, groupedWithSign, tenThousandths };
	const char *sign = value > 0 ? "+" : "";
	switch (showValueType) {
	case grouped: return ZadaDGetThousandsDivideStr(value);
	case brief: return ZadaDConvertNumberWithUnit(value);
	// Only gains are floored: 3.7 goes on as 3 behind a plus, while -3.7 keeps its fraction.
	case withSign: return sign + numberText(value > 0 ? std::floor(value) : value);
	case groupedWithSign: return sign + ZadaDGetThousandsDivideStr(value);
	case tenThousandths: return numberText(value / 10000);
	default: return numberText(value);
	}
}

Shown formatAttr(double value, int type, const Value &styles)
{
	constexpr int percent = 2;
	Value row = attributeRead::getSpecificationCfg(type);
	if (!row)
		return {.value = numberText(value), .text = "", .type = type};
	// Percentages are stored in hundredths and rounded down: 1550 gives 15, but -1550 gives -16.
	if (row["attrValueType"] == percent)
		value = std::floor(value / 100);
	std::string shown = shownValue(value, row["showValueType"].toInt());
	bool hasText = row["descID"] && row["descID"] != 0;
	return {.value = shown, .text = hasText ? i18nt_rich_html(row["descID"], {{"Num", shown}}, styles) : Value(""), .type = type};
}

std::vector<Shown> formatAttrByGroupID(int groupID, const Value &styles)
{
	std::vector<Shown> all;
	for (const Value &one : attributeRead::getAttributeCfgsByGroupID(groupID))
		all.push_back(formatAttr(one["param"].toReal(), one["type"].toInt(), styles));
	return all;
}

std::vector<Shown> formatAttrByAttrList(const Value &list, const Value &styles)
{
	std::vector<Shown> all;
	for (const Value &pair : list.items())
		if (Value row = attributeRead::getAttributeCfgByAttrID(pair.at(1).toWhole())) {
			all.push_back(formatAttr(pair.at(2).toReal(), row["type"].toInt(), styles));
			// formatAttr knows only the type, so the id that was asked for is added afterwards.
			all.back().attrID = pair.at(1).toWhole();
		}
	return all;
}

} // namespace AttributeFormater

} // namespace game
