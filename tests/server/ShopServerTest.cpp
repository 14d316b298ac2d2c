#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/heroShards.h"
#include "support/OtherPlayer.h"

#include <algorithm>

using namespace test;
using serverEnum::ResourceIDEnum;
using serverEnum::ResourceTypeEnum;

namespace {

struct ShopServerTest : ServerTest {
	enum Shelf { campaign = 1, heroes, friends };
	static constexpr server::Item coins{ResourceTypeEnum::PVE_COIN, ResourceIDEnum::PVE_COIN}; // she has 600

	std::unique_ptr<Server> run = start();
	std::unique_ptr<OtherPlayer> mira = std::make_unique<OtherPlayer>(*run, "mira");
	ShopServerTest() { mira->ask("loadData"); }

	server::Player &own() { return *run->player("mira"); }
	Value shelf(int number) { return own().state("shopSync")["shelves"].at(number).clone(); }
	Value goods(int number, const std::function<bool(const Value &goods)> &fits)
	{
		for (const Value &one : shelf(number)["goods"].items())
			if (fits(one))
				return one;
		return {};
	}
	int refusal(const char *request, const Value &seen, const Value &goods = {})
	{
		return mira
			->ask(
				request,
				Value::table(
					{{"shelf", seen["shelf"]}, {"day", seen["day"]}, {"goodsID", goods["goodsID"]}, {"bought", goods["bought"]}}))
			.userData.toInt();
	}
	void passMidnight()
	{
		now += 86400;
		run->poll();
	}
	std::vector<int64_t> shardsSold()
	{
		std::vector<int64_t> shards;
		for (const Value &one : shelf(heroes)["goods"].items())
			if (one["thing"]["id"].toWhole() / 10000 == 22301)
				shards.push_back(one["thing"]["id"].toWhole());
		return shards;
	}
};

} // namespace

TEST_F(ShopServerTest, ALordPaysOnceForWhatHeSees)
{
	int64_t before = own().count(coins);
	Value seen = shelf(campaign), tome = goods(campaign, [](const Value &one) { return one["thing"]["id"] == 226080001; });
	ASSERT_TRUE(tome);
	for (int times : {1, 2}) { // the second time as if the answer had been lost
		EXPECT_EQ(refusal("shopBuy", seen, tome), 0);
		EXPECT_EQ(own().count(coins), before - 60) << times;
	}
	tome.set("bought", 1);
	EXPECT_EQ(refusal("shopBuy", seen, tome), server::errorCode("SHOP_SOLD_OUT"));

	int64_t crystals = own().count({ResourceTypeEnum::CRYSTAL});
	for (int times : {1, 2}) {
		EXPECT_EQ(refusal("shopRefresh", seen), 0);
		EXPECT_EQ(own().count({ResourceTypeEnum::CRYSTAL}), crystals - 20) << times;
	}
	EXPECT_EQ(refusal("shopBuy", shelf(campaign), tome), server::errorCode("SHOP_SOLD_OUT")) << "though there are new goods";
	int news = 0;
	for (const Value &one : shelf(campaign)["goods"].items()) {
		bool hasStood = false;
		for (const Value &was : seen["goods"].items())
			hasStood |= was["goodsID"] == one["goodsID"];
		news += !hasStood;
	}
	EXPECT_EQ(news, 3) << "seven rows for four places";

	seen = shelf(campaign);
	run.reset(); // the server dies, and another one begins
	run = start();
	mira = std::make_unique<OtherPlayer>(*run, "mira");
	EXPECT_EQ(shelf(campaign), seen);

	passMidnight();
	EXPECT_EQ(refusal("shopBuy", seen, tome), server::errorCode("SHOP_GOODS_GONE"));
	EXPECT_EQ(refusal("shopRefresh", seen), server::errorCode("SHOP_GOODS_GONE"));
	EXPECT_EQ(own().count(coins), before - 60);
	tome.set("bought", 0);
	EXPECT_EQ(refusal("shopBuy", shelf(campaign), tome), 0);
	EXPECT_TRUE(shelf(campaign)["renewal"]);
}

TEST_F(ShopServerTest, OnlyShardsOfMissingHeroesAreSold)
{
	own().give({{ResourceTypeEnum::PVP_COIN, ResourceIDEnum::PVP_COIN, 5000}});
	constexpr int64_t nyxsShard = 223010019, nyx = 200100019;
	auto isNyx = [](const Value &one) { return one["thing"]["id"] == nyxsShard; };
	own().give({{ResourceTypeEnum::ITEM, nyxsShard, 1}});
	for (int day = 0; day < 5; day++) {
		passMidnight();
		EXPECT_EQ(shardsSold().size(), 4U);
		EXPECT_TRUE(goods(heroes, isNyx)) << "whom she has begun with";
	}
	Value seen = shelf(heroes), shard = goods(heroes, isNyx);
	own().give({{ResourceTypeEnum::HERO, nyx, 1}});
	EXPECT_EQ(refusal("shopBuy", seen, shard), server::errorCode("SHOP_NOT_NEEDED"));
	EXPECT_EQ(own().count({ResourceTypeEnum::ITEM, nyxsShard}), 1);

	while (!shardsSold().empty()) { // one after another joins her
		for (const server::HeroShards &one : server::missingHeroes(own()))
			if (one.shardID == shardsSold().front()) {
				own().give({{ResourceTypeEnum::HERO, one.heroID, 1}});
				break;
			}
		passMidnight();
		EXPECT_EQ(shelf(heroes)["goods"].size(), 5U) << "it is never empty";
	}
}

TEST_F(ShopServerTest, APackOfPortraitsGoesWhenAllHangAtCourt)
{
	constexpr int64_t pack = 221060002, firstPortrait = 870400001;
	own().give({{coins.type, coins.id, 5000}});
	ASSERT_EQ(own().count({ResourceTypeEnum::ITEM, pack}), 1) << "she hasn't opened it yet";
	auto isPack = [](const Value &one) { return one["thing"]["id"] == pack; };
	auto hang = [this](int64_t which) { own().give({{ResourceTypeEnum::SKIN, firstPortrait + which, 1}}); };
	for (int which = 0; which < 4; which++)
		hang(which);
	passMidnight();
	Value seen = shelf(campaign), offered = goods(campaign, isPack);
	EXPECT_TRUE(offered) << "one more is wanted, beside the one that she can choose";
	hang(4);
	EXPECT_EQ(refusal("shopBuy", seen, offered), server::errorCode("SHOP_NOT_NEEDED"));
	passMidnight();
	EXPECT_FALSE(goods(campaign, isPack)) << "the last one is in her bag";
}

TEST_F(ShopServerTest, EachRowCanBeSold)
{
	std::map<int64_t, int> changing;
	for (auto [id, row] : run->world().table("shop_goods").entries()) {
		server::Item thing = server::costs(Value::list({row["item"]})).front();
		EXPECT_TRUE(thing.type != ResourceTypeEnum::ITEM || run->world().table("item_base")[Value(thing.id)]) << id.toText();
		EXPECT_GT(thing.count, 0) << id.toText();
		EXPECT_GT(row["limit"].toInt(), 0) << id.toText();
		changing[row["shelf"].toWhole()] += !row["stays"].toBool();
	}
	for (auto [id, row] : run->world().table("shop_shelf").entries())
		EXPECT_GT(changing[id.toWhole()], row["places"].toInt());
}
