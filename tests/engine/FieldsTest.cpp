/*
 * Checks how structs that list their fields become records and are read back, with a base, nested
 * structs, an enum and containers among them.
 */
#include "engine/base/Fields.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

enum class Mood { calm = 1, angry };

struct Dress {
	int headID = 1, suitID = 2;
	FIELDS(headID, suitID)
};

struct Lord : Dress {
	struct Hero {
		int64_t id = 0;
		std::optional<std::string> name;
		FIELDS(id, name)
	};
	std::string nickname = "nobody";
	Mood mood = Mood::calm;
	bool isOnline = true;
	double share = 0.5;
	std::vector<Hero> heroes;
	std::map<int, Hero> seats;
	Value extra;
	// The fields of the base come first and lie flat in the same record.
	FIELDS_AND(Dress, nickname, mood, isOnline, share, heroes, seats, extra)
};

} // namespace

TEST(Fields, StructsGoIntoRecordsAndBack)
{
	// The second hero has no name, so its record has no such key.
	Lord lord{{.headID = 9}, "Mira", Mood::angry, false, 0.25, {{1, "Ash"}, {2, {}}}, {{7, {3, {}}}}, Value::list({1})};
	Value record = toRecord(lord);
	EXPECT_EQ(record.dump(), "{headID = 9, suitID = 2, nickname = \"Mira\", mood = 2, isOnline = false, share = 0.25, "
							 "heroes = {{id = 1, name = \"Ash\"}, {id = 2}}, seats = {[7] = {id = 3}}, extra = {1}}");
	EXPECT_EQ(toRecord(fromRecord<Lord>(record)), record);
	// Lord has no comparison of its own, so records are compared.
	EXPECT_EQ(toRecord(fromRecord<Lord>(Value())), toRecord(Lord()));
	EXPECT_EQ(fromRecord<Lord>(Value::table({{"headID", "wrong"}, {"heroes", 5}})).headID, 1);
}
