/*
 * Turns the raw result of a batch of battles into three sortable tables: by column, by gem and by
 * combo. The constructor works on its own copy of the data, fills gaps with defaults, builds the
 * rows, stores copies of them in parsed and only then sorts the tables for display. winRate reads
 * the totals from the same copy, and sort can be called again with another order.
 */
#include "app/game/developer/workshop/batchTables.h"

#include <algorithm>

namespace game::developer {

namespace {

// Rows with the numbers of a map whose keys are numbers written as texts.
std::vector<Value> rowsOf(const Value &map, const char *key, int unknown, const std::vector<BatchTables::Column> &columns)
{
	std::vector<Value> rows;
	for (auto [name, entry] : map.entries()) {
		// A key that is not a number becomes the given fallback.
		Value row = Value::table({{key, name.toInt(unknown)}});
		for (auto &column : columns)
			if (!row.has(column.field))
				row.set(column.field, entry[column.field].isNothing() ? Value(0) : entry[column.field]);
		rows.push_back(row);
	}
	return rows;
}

const char *elementName(const std::string &key)
{
	constexpr const char *names[] = {"火（红）", "冰（蓝）", "木（绿）", "暗（紫）", "光（黄）"};
	int number = Value(key).toInt();
	// Numbers outside 1 to 5 have no name and give an empty text, which also keeps the index
	// within the array.
	return number >= 1 && number <= 5 ? names[number - 1] : "";
}

} // namespace

// Cloned because fields are added below, which must not show up in the caller's data. Without data
// an empty table takes its place.
BatchTables::BatchTables(const Value &battleData) : parsed(battleData ? battleData.clone() : Value::table())
{
	for (auto [field, missing] :
		 {std::pair("battleTimes", 1), {"winTimes", 0}, {"maxRound", 0}, {"minRound", 0}, {"averageRound", 0}})
		if (!parsed.has(field))
			parsed.set(field, missing);

	Table columns{.title = "[ 单列数据 ]",
				  .id = "##table_colDataList",
				  .columns = {{"列", "col"},
							  {"消除宝石数", "eliminateNum"},
							  {"消除宝石数（场均）", "eliminateNumPer"},
							  {"总伤害", "damage"},
							  {"总伤害（场均）", "damagePer"},
							  {"总回能", "gemMana"},
							  {"总回能（场均）", "gemManaPer"}},
				  .key = "col"};
	columns.rows = rowsOf(parsed["colDataMap"], "col", 1, columns.columns);

	Table gems{.title = "[ 元素宝石 ]",
			   .id = "##table_gemDataList",
			   .columns = {{"宝石", "gemAttr"},
						   {"总消除个数", "eliminateNum"},
						   {"总消除个数（场均）", "eliminateNumPer"},
						   {"总命中次数", "hitNum"},
						   {"总命中次数（场均）", "hitNumPer"},
						   {"总暴击次数", "critNum"},
						   {"总暴击次数（场均）", "critNumPer"},
						   {"单个宝石最高伤害", "maxDamage"},
						   {"累计伤害", "damage"},
						   {"累计伤害（场均）", "damagePer"},
						   {"特殊消除个数", "count1"},
						   {"特殊消除个数（场均）", "count1Per"},
						   {"3连消除个数", "count3"},
						   {"3连消除个数（场均）", "count3Per"},
						   {"4连消除个数", "count4"},
						   {"4连消除个数（场均）", "count4Per"},
						   {"5连消除个数", "count5"},
						   {"5连消除个数（场均）", "count5Per"}},
			   .key = "gemAttr"};
	gems.rows = rowsOf(parsed["gemDataMap"], "gemAttr", 1, gems.columns);
	// rowsOf made one row per entry in the same order, so counting along pairs them up. This holds
	// only while the rows are unsorted.
	size_t at = 0;
	for (auto [name, entry] : parsed["gemDataMap"].entries()) {
		Value row = gems.rows[at++];
		row.set("gemAttrStr", name.toText());
		row.set("gemName", elementName(name.toText()) + ("(" + row["gemAttr"].toText() + ")"));
		// The counts lie one level deeper, so rowsOf found none and put 0. An entry with 7 under
		// "3" in countData gets count3 = 7 here, and lengths that are missing stay 0.
		for (std::string length : {"1", "3", "4", "5"}) {
			auto count = [&, &entry = entry](const char *map) {
				return entry[map][length].isNothing() ? Value(0) : entry[map][length];
			};
			row.set("count" + length, count("countData"));
			row.set("count" + length + "Per", count("countDataPer"));
		}
	}

	Table combos{.title = "[ Combo数据 ]",
				 .id = "##table_comboDataList",
				 .columns = {{"Combo", "combo"}, {"总数", "num"}, {"总数（场均）", "numPer"}},
				 .key = "combo"};
	// Without both maps the combo table stays empty.
	if (parsed["comboData"] && parsed["comboDataPer"])
		for (auto [name, count] : parsed["comboData"].entries())
			combos.rows.push_back(Value::table({{"comboStr", name.toText()},
												{"combo", name.toInt()},
												{"num", count.isNothing() ? Value(0) : count},
												{"numPer", parsed["comboDataPer"][name].toReal()}}));
	// Has to come before the loop below, which sorts the rows and moves them away. The lists in
	// parsed therefore keep the order of the data.
	for (auto [field, table] : {std::pair("colDataList", &columns), {"gemDataList", &gems}, {"comboDataList", &combos}})
		parsed.set(field, Value(table->rows).clone());
	for (Table *table : {&columns, &gems, &combos}) {
		sort(*table, {{0, false}});
		tables.push_back(std::move(*table));
	}
}

double BatchTables::winRate() const
{
	double battles = parsed["battleTimes"].toReal();
	// No battles gives 0 instead of a division by zero; 3 wins in 4 battles give 75.
	return battles > 0 ? parsed["winTimes"].toReal() / battles * 100 : 0;
}

void BatchTables::sort(Table &table, const std::vector<SortBy> &order)
{
	std::stable_sort(table.rows.begin(), table.rows.end(), [&](const Value &a, const Value &b) {
		// The first column whose values differ decides, and later ones only break ties. Each
		// column is an index into table.columns and must lie within it.
		for (auto [column, isDescending] : order) {
			const char *field = table.columns[size_t(column)].field;
			double left = a[field].toReal(), right = b[field].toReal();
			if (left != right)
				return isDescending ? left > right : left < right;
		}
		// If all columns are equal the higher key comes first: combos 2 and 5 with the same count,
		// sorted by count, put 5 on top in either direction.
		return a[table.key].toReal() > b[table.key].toReal();
	});
}

const std::vector<std::pair<const char *, const char *>> &BatchTables::heroCounters()
{
	// Each pair is a label and its field name. The list is built on the first call and lives until
	// the program ends, so the returned reference stays valid.
	static const std::vector<std::pair<const char *, const char *>> counters{
		{"攻击次数", "normalTimes"}, {"技能次数", "skillTimes"}, {"命中次数", "hitTimes"},  {"闪避次数", "dodgeTimes"},
		{"暴击次数", "critTimes"},   {"击杀数", "killTimes"},    {"死亡次数", "deadTimes"}, {"造成伤害量", "damage"},
		{"承受伤害量", "hurt"},      {"治疗量", "cure"},         {"被治疗量", "cured"}};
	return counters;
}

} // namespace game::developer
