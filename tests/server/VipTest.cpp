/*
 * Checks that spent crystals become VIP points, that points raise the level and that each level's
 * present is given once. Spending goes directly through the player, while presents and the loading
 * of the kingdom go through the client.
 */
#include "server/vip.h"

#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "support/OtherPlayer.h"

using namespace test;

namespace {

struct VipTest : ServerTest {
	// Members are built in this order, and both the client and the reference to anna need the
	// running server.
	std::unique_ptr<Server> run = start("");
	OtherPlayer client{*run, "anna"};
	server::Player &anna = *run->player("anna");

	void spend(int64_t crystals)
	{
		server::Item cost{server::ResourceTypeEnum::CRYSTAL, server::ResourceIDEnum::CRYSTAL, crystals};
		// Gives just what is paid next, so the balance ends where it began and only the spending
		// counts.
		anna.give({cost});
		EXPECT_TRUE(anna.pay({cost}));
	}
	size_t claim() { return client.ask("vipReward").content["reward"].size(); }
};

} // namespace

TEST_F(VipTest, EachCrystalThatIsSpentIsAPointAndEachLevelsPresentComesOnce)
{
	client.ask("loadData");
	spend(499);
	EXPECT_EQ(anna.lord().vipLv, 0);
	EXPECT_EQ(claim(), 0u);
	spend(1);
	EXPECT_EQ(anna.lord().vipLv, 1);
	EXPECT_EQ(claim(), 2u);
	EXPECT_EQ(claim(), 0u);
	// 499 + 1 + 9500 makes 10000 points in all. One claim then hands over the presents of levels
	// 2, 3 and 4, with six tomes among them.
	spend(9500); // three levels at once
	EXPECT_EQ(anna.lord().vipLv, 4);
	constexpr int64_t tome = 226080001;
	int64_t before = anna.count({server::ResourceTypeEnum::ITEM, tome});
	claim();
	EXPECT_EQ(anna.count({server::ResourceTypeEnum::ITEM, tome}), before + 6);
	EXPECT_EQ(server::vipChance(200, 4), 240);
}

TEST_F(VipTest, AKingdomFromBeforeHasItsPoints)
{
	constexpr int64_t earlier = 2500;
	anna.happened({.what = server::DeedEnum::RESOURCE_SPENT, .count = earlier, .which = server::ResourceIDEnum::CRYSTAL});
	// Takes the points away but leaves the spending on record, which is all that loadData can
	// restore them from. The second load must not add them again.
	anna.pay({{server::ResourceTypeEnum::VIP_EXP, server::ResourceIDEnum::VIP_EXP, earlier}});
	anna.lord().vipLv = 1; // as a prepared lord was given it
	anna.state("vipSync").set("taken", {});
	client.ask("loadData");
	EXPECT_EQ(anna.lord().vipLv, 2);
	EXPECT_EQ(claim(), 2u); // that of the second level alone
	client.ask("loadData");
	EXPECT_EQ(anna.count({server::ResourceTypeEnum::VIP_EXP, server::ResourceIDEnum::VIP_EXP}), earlier);
}
