/*
 * Checks what partners add to a player's attributes by family: a second one of the same family
 * raises the value from 300 to 600, and one of another family brings a different attribute.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/attributes.h"
#include "support/OtherPlayer.h"

using namespace test;

namespace {

struct FamiliesTest : ServerTest {
	std::unique_ptr<Server> run = start();
	OtherPlayer client{*run, "mira"};
	server::Player &mira = *run->player("mira");
	static constexpr int taxes = 7, harvest = 9;
};

} // namespace

TEST_F(FamiliesTest, EachLevelTakesThePlaceOfTheOneBefore)
{
	mira.state("attributes").set("sources", Value::list()); // as it was kept before families brought anything
	client.ask("loadData");
	EXPECT_EQ(attributeOf(mira, taxes), 300); // Roland, closeness 2
	EXPECT_EQ(attributeOf(mira, harvest), 0);
	mira.give({{server::ResourceTypeEnum::PARTNER, 860100002, 1}}); // of his family
	EXPECT_EQ(attributeOf(mira, taxes), 600);
	mira.give({{server::ResourceTypeEnum::PARTNER, 860100003, 1}}); // of the next one
	EXPECT_EQ(attributeOf(mira, taxes), 600);
	EXPECT_EQ(attributeOf(mira, harvest), 300);
	constexpr int ofHerLooks = 400;
	// These 400 come from a source of their own, so a new partner and another load must both leave
	// 600 + 400 = 1000, with neither part lost or added twice.
	setAttributes(mira, server::looksSource, {{taxes, ofHerLooks}});
	mira.give({{server::ResourceTypeEnum::PARTNER, 860100004, 1}});
	EXPECT_EQ(attributeOf(mira, taxes), 600 + ofHerLooks);
	client.ask("loadData");
	EXPECT_EQ(attributeOf(mira, taxes), 600 + ofHerLooks);
}
