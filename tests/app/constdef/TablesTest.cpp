/*
 * Checks the helpers that sort rewards, pick and count recipe costs, and look up sounds and
 * servers. The fixture writes small JSON tables into a temporary folder and points the global
 * gConfig at its own ConfigManager. The tests build Value lists by hand, pass them to the helpers
 * and compare the results with those tables in mind.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/ItemDef.h"
#include "app/constdef/ReportDef.h"
#include "app/constdef/produceDef.h"
#include "app/constdef/soundDataList.h"
#include "app/constdef/svrlist.h"
#include "engine/files/localSettingRead.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct ConstdefTablesTest : testing::Test {
	ConstdefTablesTest()
	{
		gConfig = &config;
		// The config member was built before this body runs, so the tables written here can't have
		// been read by its constructor.
		folder.files.addSearchPath(folder.path, true);
		write(
			"../client/public_resource",
			R"({"10001": {"order": 1}, "10096": {"order": 9}, "10098": {"order": 9}, "10099": {"order": 1}, "10200": {"order": 9}})");
		write("hero_template",
			  R"({"7": {"heroID": 7, "rarity": 3}, "8": {"heroID": 8, "rarity": 3}, "9": {"heroID": 9, "rarity": 1}})");
		write(
			"item_base",
			R"({"5": {"itemID": 5, "order": 2, "itemType": 501, "rarity": 1}, "6": {"itemID": 6, "order": 2, "itemType": 501, "rarity": 1}})");
	}
	// gConfig points at a member, so it mustn't outlive the fixture.
	~ConstdefTablesTest() override { gConfig = nullptr; }
	void write(const std::string &table, const std::string &text)
	{
		folder.files.write(folder.path + "tables/server/" + table + ".json", text);
	}

	test::TempFolder folder;
	engine::localSettingRead settings;
	GlobalVal globals;
	ConfigManager config;
};

} // namespace

TEST_F(ConstdefTablesTest, RewardsInTheirOrder)
{
	// The hero table has no hero 2, so the instance with that id gets its place from what is
	// returned here.
	globals.ownedHero = [](int64_t id) { return std::optional(GlobalVal::OwnedHero{static_cast<int>(id), 7}); };
	auto entry = [](int type, int id, int count) { return Value::list({type, id, count}); };
	// A reward may be a list or a table with named fields; both kinds are sorted together.
	Value item = Value::table({{"type", RewardType::ITEM}, {"id", 6}, {"count", 2}});
	Value rewards = Value::list({entry(RewardType::GOLD, 10001, 5), entry(RewardType::ITEM, 5, 1), item,
								 entry(RewardType::ITEM, 6, 1), entry(RewardType::HERO, 9, 1), entry(RewardType::HERO, 7, 1),
								 entry(RewardType::HERO, 8, 1), entry(RewardType::HERO_INSTANCE, 2, 1)});
	ItemDef::SortReward(rewards);
	// Heroes 8 and 7 share a rarity, and so do items 6 and 5: the higher id comes first. Hero 9
	// has the lower rarity and follows the other heroes.
	EXPECT_EQ(rewards,
			  Value::list({entry(RewardType::HERO, 8, 1), entry(RewardType::HERO, 7, 1), entry(RewardType::HERO_INSTANCE, 2, 1),
						   entry(RewardType::HERO, 9, 1), entry(RewardType::ITEM, 6, 1), item, entry(RewardType::ITEM, 5, 1),
						   entry(RewardType::GOLD, 10001, 5)}))
		<< rewards.dump();
}

TEST_F(ConstdefTablesTest, WhatARecipeMaySpend)
{
	Value optional = Value::list({Value::list({Value::list({501, 1}), Value::list({501, 1})})});
	// Items 5 and 6 both have the type 501, but only 6 is in stock. It is listed once although the
	// type is asked for twice.
	EXPECT_EQ(produceDef::countCostItemList(optional, [](int id) { return id == 6; }), std::vector<int>{6});
	EXPECT_TRUE(produceDef::countCostItemList({}, [](int) { return 1; }).empty());
	Value costs = Value::list({Value::list({99, 5, 3}), Value::list({1, 10001, 2}), Value::list({1, 10002, 0})});
	// 10 / 3 and 7 / 2 both give 3 whole times; the cost of 0 sets no limit.
	EXPECT_EQ(produceDef::countMinResCostCount(costs, [](int type, int) { return type == 99 ? 10 : 7; }), 3);
	// Without costs there is no number to give, and that isn't the same as 0.
	EXPECT_EQ(produceDef::countMinResCostCount(Value::list(), [](int, int) { return 1; }), std::nullopt);
}

TEST_F(ConstdefTablesTest, SoundsAndServers)
{
	EXPECT_EQ(gSoundDataList("uicontrol", 42), "screenshots");
	EXPECT_EQ(gSoundDataList("uicontrol", 43), "");
	EXPECT_EQ(gSoundDataList("none", "x"), "");
	for (const Value &servers : {gSvrlist::getServerConfig(), gSvrlist::reserveIpConfig(), gSvrlist::pwIpConfig()})
		EXPECT_EQ(servers[1]["index"], 1);
}
