#include "engine/files/FileUtils.h"
#include "engine/files/Table.h"
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"

#include <filesystem>
#include <set>

using namespace test;

// What there is can be won, bought or made somewhere.
TEST(TreasuresTest, EveryThingAndLookCanBeHad)
{
	using server::ResourceTypeEnum;
	FileUtils files;
	std::set<int64_t> found;
	auto look = [&found](auto &self, const Value &in) -> void {
		Value before;
		for (const Value &one : in.items()) { // [kind, id, count], in some tables behind a weight
			if (before == int(ResourceTypeEnum::ITEM) || before == int(ResourceTypeEnum::SKIN))
				found.insert(one.toWhole());
			before = one;
		}
		for (auto [key, inner] : in.entries())
			if (inner.isTable() || inner.isList())
				self(self, inner);
		found.insert(in["itemCfgID"].toWhole()); // made from others
		for (const Value &one : in["chooseSexLookIDs"].items())
			found.insert(one.toWhole());
	};
	for (auto &file : std::filesystem::directory_iterator(FileUtils::defaultPackagedPath() + "tables/server"))
		look(look, readTable("tables/server/" + file.path().stem().string()));
	for (const char *table : {"item_base", "decorate"})
		for (auto [id, row] : readTable(std::string("tables/server/") + table).entries())
			EXPECT_TRUE(found.contains(id.toWhole()) || row["fabrication"]) << id.dump();
}

TEST_F(ServerTest, TheBagGivesOnlyWhatItsThingsAreWorth)
{
	auto run = start();
	auto client = std::make_unique<Client>(*run);
	auto enter = [&] { enterKingdom(*client); };
	enter();
	auto some = [](int64_t id, int64_t num) { return Value::table({{"itemCfgID", id}, {"num", num}}); };
	auto use = [&](int64_t id, int64_t num, const Value &indexes = Value::list()) {
		return Value::table({{"items", Value::list({some(id, num)})}, {"indexes", indexes}});
	};
	auto make = [](int64_t id, int64_t num) { return Value::table({{"composeID", id}, {"num", num}}); };
	constexpr int64_t purse = 221010001, choice = 221050002, shard = 223010033, lantern = 243010001, silk = 226040001,
					  draught = 222010007;
	struct {
		const char *request;
		Value asked;
		const char *error;
	} cases[] = {{"itemUse", use(purse, 7), "NOT_ENOUGH"},
				 {"itemUse", use(purse, -1), "WRONG_PARAMETER"},
				 {"itemUse", use(silk, 1), "WRONG_PARAMETER"},
				 {"itemUse", use(choice, 1), "WRONG_PARAMETER"},
				 {"itemUse", use(choice, 1, Value::list({1, 2})), "WRONG_PARAMETER"},
				 {"itemUse", use(choice, 1, Value::list({9})), "WRONG_PARAMETER"},
				 {"itemSell", some(purse, 1), "WRONG_PARAMETER"},
				 {"itemSell", some(silk, 5), "NOT_ENOUGH"},
				 {"itemSynthesis", some(shard, 1), "NOT_ENOUGH"},
				 {"itemExchange", make(101, 1), "WRONG_PARAMETER"},
				 {"itemExchange", make(1, 6), "NOT_ENOUGH"},
				 {"itemExchange", make(1, INT64_MAX), "WRONG_PARAMETER"},
				 {"itemUse", use(lantern, 1), 0},
				 {"itemSell", some(silk, 4), 0},
				 {"itemSell", some(draught, 1), 0}};
	for (auto &c : cases)
		EXPECT_EQ(client->ask(c.request, c.asked).userData.toInt(), c.error ? server::errorCode(c.error) : 0)
			<< c.request << " " << c.asked.dump();

	now += 3 * 86400 + 3600; // the feast is over
	EXPECT_EQ(client->ask("itemUse", use(lantern, 1)).userData.toInt(), server::errorCode("ITEM_EXPIRED"));
	client->names();
	now += 86400; // at midnight the things are taken
	auto heard = client->names();
	EXPECT_TRUE(std::count(heard.begin(), heard.end(), "push thingsExpired"));
	client = std::make_unique<Client>(*run);
	enter();
	bool isThere = false;
	for (auto &one : client->all)
		if (one.name == "itemSync")
			for (const Value &item : one.content["itemChanges"].items())
				isThere |= item["itemCfgID"] == lantern;
	EXPECT_FALSE(isThere);
}

TEST_F(ServerTest, AGiftAddsToTheStaminaThatHasComeBack)
{
	auto run = start();
	Client client(*run);
	enterKingdom(client);
	auto afterEating = [&](int64_t item, int resource) { // what the client is told that he has
		client.ask("itemUse", Value::table({{"items", Value::list({Value::table({{"itemCfgID", item}, {"num", 1}})})}}));
		int64_t count = -1;
		for (auto &one : client.all)
			if (one.name == "resourceChange")
				for (const Value &changed : one.content["resources"].items())
					if (changed["id"] == resource)
						count = changed["count"].toWhole();
		return count;
	};
	constexpr int64_t bread = 227040002, draught = 227050002;
	now += 3000; // ten points come back
	EXPECT_EQ(afterEating(bread, game::ResourceIDEnum::PVE_STA), 60 + 10 + 30);
	now += 86400; // all of them
	EXPECT_EQ(afterEating(bread, game::ResourceIDEnum::PVE_STA), 120 + 30);
	EXPECT_EQ(afterEating(draught, game::ResourceIDEnum::PVP_STA), 10 + 5);
}

TEST_F(ServerTest, AHeroComesOnce)
{
	auto run = start();
	Client client(*run);
	enterKingdom(client);
	constexpr int64_t shard = 223010014, lumen = 200100014;
	auto &mira = *run->player("mira");
	auto feats = [&] { return mira.count({serverEnum::ResourceTypeEnum::FEAT, 0}); };
	mira.give({{serverEnum::ResourceTypeEnum::ITEM, shard, 60}});
	auto call = [&] {
		return client.ask("itemSynthesis", Value::table({{"itemCfgID", shard}, {"num", 1}})).content["reward"].at(1);
	};
	int64_t before = feats();
	EXPECT_FALSE(call()["tag"]);
	EXPECT_EQ(feats(), before);
	Value again = call();
	EXPECT_EQ(mira.count({serverEnum::ResourceTypeEnum::HERO, lumen}), 1);
	EXPECT_EQ(again["tag"]["type"], serverEnum::ResourceTypeEnum::FEAT);
	EXPECT_GT(feats(), before);
	EXPECT_EQ(again["tag"]["count"], feats() - before);
}
