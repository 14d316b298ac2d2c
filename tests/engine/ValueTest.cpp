/*
 * Pins down how Value behaves as nothing, number, text, list and table: what counts as true, what
 * copies share, which order tables keep and what reading gives when the wanted thing is absent.
 * The tests build values, change them and compare dumps or single entries.
 */
#include "engine/base/Value.h"

#include <gtest/gtest.h>

using engine::Value;

TEST(Value, OnlyNothingAndFalseAreFalse)
{
	for (const Value &value : {Value(0), Value(""), Value(0.0), Value::list(), Value::table(), Value(true)})
		EXPECT_TRUE(value) << value.dump();
	EXPECT_FALSE(Value());
	EXPECT_FALSE(Value(false));
}

TEST(Value, CopiesShareWhatTheyHoldUntilCloned)
{
	Value hero = Value::table({{"id", 7}, {"skills", Value::list({1, 2})}});
	// A plain copy is the same table, while a clone has nested lists of its own as well: the 3
	// pushed below reaches hero but not own.
	Value same = hero, own = hero.clone();
	same.set("name", "Mira");
	Value skills = hero["skills"];
	skills.push(3);
	EXPECT_EQ(hero.dump(), "{id = 7, skills = {1, 2, 3}, name = \"Mira\"}");
	EXPECT_EQ(own, Value::table({{"id", 7}, {"skills", Value::list({1, 2})}}));
	EXPECT_TRUE(hero.is(same));
	EXPECT_FALSE(hero.is(own));
}

TEST(Value, TablesKeepTheirOrderThroughGrowthAndRemoval)
{
	Value rows;
	for (int id = 1; id <= 1000; id++)
		rows.set(id * 10, id);
	for (auto [id, row] : rows.entries()) // removing while walking
		if (row.toInt() % 3)
			rows.remove(id);
	rows.set(20.0, "whole reals are the same key"); // 20 had gone
	for (int id = 1001; id <= 1100; id++)
		rows.set(id * 10, id);
	// 333 multiples of 3 up to 1000, the key 20 that was set again, and 100 new rows.
	EXPECT_EQ(rows.size(), 333u + 1 + 100);
	// Counts entries from 1 and does not look for a key: the first row left is the one with key
	// 30.
	EXPECT_EQ(rows.at(1), Value(3));
	EXPECT_EQ(rows[20], Value("whole reals are the same key"));
	EXPECT_EQ(rows[11000], Value(1100));
	EXPECT_TRUE(rows[10].isNothing());
	// The key is read from the table that is being changed, so it must survive the table's growth.
	rows.set(rows[20], "a key that stands in the same table"); // which grows
	EXPECT_EQ(rows["whole reals are the same key"], Value("a key that stands in the same table"));
	Value list = Value::list({"a key of a list that becomes a table"});
	list.set(list.at(1), 1);
	EXPECT_EQ(list["a key of a list that becomes a table"], Value(1));
	int64_t last = 0;
	for (auto [id, row] : rows.entries())
		if (row.isNumber()) {
			EXPECT_GT(id.toWhole(), last);
			last = id.toWhole();
		}
}

TEST(Value, ReadingWhatIsAbsentOrOfAnotherKindGivesTheFallback)
{
	Value record = Value::table({{"count", "12"}, {"rate", 2.75}, {"big", 1e300}});
	EXPECT_EQ(record["count"].toInt(), 12);
	EXPECT_EQ(record["rate"].toInt(), 2);
	// Too large for 64 bits, so the fallback is given, not a cut number.
	EXPECT_EQ(record["big"].toWhole(-1), -1);
	EXPECT_EQ(record["a"]["b"].at(3)["c"].toInt(5), 5);
	EXPECT_EQ(Value(int64_t(1) << 40).toInt(-1), -1);
	EXPECT_EQ(Value::handle(std::string("x")).as<int>(), nullptr);

	auto row = [] { return Value::table({{"cost", Value::list({Value::list({3, 10003, 100})})}}); };
	const Value &kept = row()["cost"].at(1); // of something that is gone by now
	EXPECT_EQ(kept.at(3).toInt(), 100);
}
