/*
 * Reads the preset rows for gems and heroes from the server tables and turns a chosen row into the
 * parameters of a battle AI. The row lists can be shown by name through namesOf before one is
 * handed to makeAIParam.
 */
#include "app/game/developer/workshop/aiPresets.h"

#include "app/common/ConfigManager.h"
#include "server/BattleEnum.h"

namespace game::developer::aiPresets {

std::vector<Value> eliminate()
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getServerTable("ai_eliminate").items())
		rows.push_back(row);
	return rows;
}

std::vector<Value> ofHero(int heroID)
{
	Value table = gConfig->getServerTable("ai_hero");
	std::vector<Value> own, usual;
	for (const Value &row : table.items()) {
		if (row["heroID"].toInt() == heroID)
			own.push_back(row);
		// The hero of the table's first row marks the shared rows. They are gathered in the same
		// pass and returned only if heroID has none of its own.
		if (row["heroID"] == table.at(1)["heroID"])
			usual.push_back(row);
	}
	return own.empty() ? usual : own;
}

std::vector<std::string> namesOf(const std::vector<Value> &rows)
{
	std::vector<std::string> names;
	for (const Value &row : rows)
		names.push_back(row["aiName"].toText());
	return names;
}

Value makeAIParam(const Value &row, int AIType)
{
	std::vector<const char *> fields;
	if (AIType == PlayerAITypeEnum::ATTACKER)
		fields = {"typeOrder", "targetAttr", "arrayPos", "arrayFaction"};
	else if (AIType == PlayerAITypeEnum::HEALTHER)
		fields = {"healCheck", "healTrigger"};
	else if (AIType == PlayerAITypeEnum::SUPPORTER)
		fields = {"buffCheck", "buffTrigger"};
	Value logic = Value::table();
	// Cloned so that later changes to the parameters do not reach the config table. A healer gets
	// healCheck and healTrigger; a type not listed above gets an empty AILogic.
	for (const char *field : fields)
		logic.set(field, row[field].clone());
	return Value::table({{"index", row["index"]}, {"aiName", row["aiName"]}, {"AIType", AIType}, {"AILogic", logic}});
}

} // namespace game::developer::aiPresets
