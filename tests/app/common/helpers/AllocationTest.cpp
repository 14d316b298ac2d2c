#include "app/common/helpers/attributes.h"
#include "app/common/helpers/itemAllocation.h"
#include "app/common/read/shieldedWordsRead.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct RowsTest : test::Screens {};

std::vector<int64_t> costs(int64_t need, std::vector<CoinEntry> coins)
{
	std::vector<int64_t> opened;
	for (auto &entry : ZadaDKnapsackAllocation(need, std::move(coins)))
		opened.push_back(entry.Cost);
	return opened;
}

} // namespace

TEST(AllocationTest, LargeThingsFirstAndAsLittleTooMuchAsThatAllows)
{
	using Opened = std::vector<int64_t>;
	std::vector<CoinEntry> chests{{1, 6000, 312}, {2, 18000, 268}, {3, 120000, 159}, {4, 600000, 15}};
	EXPECT_EQ(costs(25000, chests), (Opened{2, 1, 0, 0}));
	EXPECT_EQ(costs(700000, chests), (Opened{2, 5, 0, 1}));
	EXPECT_EQ(costs(30000, {{1, 6000, 1}, {2, 18000, 5}}), (Opened{0, 2}));
	EXPECT_EQ(costs(250, {{1, 0, 9}, {2, 30, 1}, {3, 100, 5}}), (Opened{0, 0, 3})) << "what holds nothing stays closed";
	EXPECT_EQ(costs(250, {{1, 50, 1}, {2, 100, 1}}), (Opened{1, 1})) << "all of it isn't enough";

	EXPECT_EQ(ZadaDItemUseAllocation(30000, {{6000}, {18000}, {120000}}), (Opened{18000, 6000, 6000}));
	EXPECT_EQ(ZadaDItemUseAllocation(25000, {{6000}, {18000}, {120000}}), (Opened{18000, 6000, 6000}));
	EXPECT_EQ(ZadaDItemUseAllocation(45000, {{6000}, {18000, 2}, {9000}}), (Opened{18000, 18000, 9000}));
	EXPECT_EQ(ZadaDItemUseAllocation(700000, {{6000, 312}, {18000, 268}, {120000, 159}, {600000, 15}}),
			  (Opened{600000, 18000, 18000, 18000, 18000, 18000, 6000, 6000}));
	EXPECT_EQ(ZadaDItemUseAllocation(13, {{7, 1}, {5, 3}}), (Opened{5, 5, 5}));
	EXPECT_EQ(ZadaDItemUseAllocation(23, {{7, 1}, {5, 3}}), Opened());
}

TEST_F(RowsTest, AttributesAreWrittenAndBadNamesRefused)
{
	auto attack = AttributeFormater::formatAttrByAttrList(Value::list({Value::list({1, 1550}), Value::list({999, 5})}));
	ASSERT_EQ(attack.size(), 1u);
	EXPECT_EQ(attack[0].value, "+15");

	EXPECT_TRUE(shieldedWordsRead::isNameShieldWord("xX Mod-erator Xx"));
	EXPECT_FALSE(shieldedWordsRead::hasShieldedWord("Ask the moderator"));
	EXPECT_EQ(shieldedWordsRead::findShieldedWord("You BASTARD!"), "bastard");
	for (const char *harmless : {"Wir müssen noch ein Fass holen!", "glass hole", "lass holen"})
		EXPECT_FALSE(shieldedWordsRead::hasShieldedWord(harmless)) << harmless;
	for (const char *spaced : {"what an ass hole", "b a s t a r d", "You b-a-s-t-a-r-d!", "xXbastardXx"})
		EXPECT_TRUE(shieldedWordsRead::hasShieldedWord(spaced)) << spaced;
	EXPECT_TRUE(shieldedWordsRead::isNameShieldWord("Customer Service"));
	EXPECT_FALSE(shieldedWordsRead::isNameShieldWord("Mira"));
}
