/*
 * Checks the client's running forecast of the collections left, against fixed numbers and against
 * a small server that counts a batch number once. Taps go in through use, take packs them into a
 * numbered batch, and then sync confirms them by the last number the server counted or refuse
 * gives them back. Time is passed in as a plain number, so no clock has to run.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectForesight.h"

#include <gtest/gtest.h>

using game::CollectForesight;

namespace {

constexpr int tax = 1, harvest = 2;

// A server that counts as the real one does, however late its word is.
struct Store {
	server::CollectTimes times{10, 10, 0, 60};
	int64_t batch = 0, counted = 0;
	int miracle = 0;

	void count(const CollectForesight::Batch &got, int64_t now)
	{
		// A batch that is sent again keeps its number, so it is dropped here and its times aren't
		// taken twice.
		if (got.number <= batch)
			return;
		batch = got.number;
		for (auto &[type, uses] : got.uses)
			counted += times.use(uses.count, now);
	}
	std::vector<CollectForesight::Kind> tell(int64_t now)
	{
		times.pass(now);
		return {{tax, times.times, times.maxTimes, times.next, miracle, times.interval}};
	}
};

} // namespace

TEST(CollectForesightTest, TimesComeBackOneByOne)
{
	CollectForesight foresight;
	foresight.sync({{tax, 2, 4, 100, 0, 60}, {harvest, 4, 4, 0, 0, 60}}, 0);
	// Two of four are left at the start. The third is due at 100 and the fourth one interval of 60
	// later, so full is 160 from the beginning; from 160 on both next and full are 0.
	struct {
		int64_t now, left, next, full;
	} cases[] = {{50, 2, 100, 160}, {99, 2, 100, 160}, {100, 3, 160, 160}, {159, 3, 160, 160}, {160, 4, 0, 0}, {9999, 4, 0, 0}};
	for (auto &one : cases) {
		EXPECT_EQ(foresight.times(tax, one.now), one.left) << one.now;
		EXPECT_EQ(foresight.next(tax, one.now), one.next) << one.now;
		EXPECT_EQ(foresight.full(tax, one.now), one.full) << one.now;
	}
	foresight.use(harvest, 1, false, 200); // a full store begins to fill when something is taken
	EXPECT_EQ(foresight.next(harvest, 210), 260);
	EXPECT_EQ(foresight.times(harvest, 210), 3);
}

TEST(CollectForesightTest, NothingIsCountedTwiceOrLost)
{
	Store server;
	CollectForesight foresight;
	foresight.sync(server.tell(0), 0);
	auto agrees = [&](int64_t left) {
		EXPECT_EQ(foresight.times(tax, 0), left);
		// The server's count less the unconfirmed uses must give the same number: 10 - 4 = 6 at
		// first, and 7 - 1 = 6 once the first batch is counted and synced.
		EXPECT_EQ(server.times.times - foresight.unconfirmed(tax).count, left);
	};
	for (int i = 0; i < 3; i++)
		foresight.use(tax, 1, false, 0);
	auto first = foresight.take();
	ASSERT_TRUE(first);
	foresight.use(tax, 1, false, 0);
	EXPECT_FALSE(foresight.take()) << "one batch at a time";
	agrees(6);

	server.count(*first, 0);                // counted, but its answer is lost
	server.count(*foresight.underWay(), 0); // so it comes again
	EXPECT_EQ(server.counted, 3);
	foresight.sync(server.tell(0), server.batch);
	agrees(6);

	auto second = foresight.take();
	foresight.use(tax, 1, false, 0);
	EXPECT_EQ(foresight.refuse(first->number), std::vector<int>()) << "an old answer";
	// The refused batch gives back its single use, while the tap made after it was taken stays
	// unconfirmed, so 7 - 1 = 6 still holds.
	EXPECT_EQ(foresight.refuse(second->number), std::vector{tax});
	agrees(6); // what was tapped after the refused one isn't lost
	auto third = foresight.take();
	ASSERT_TRUE(third);
	EXPECT_EQ(third->uses.at(tax).count, 1);
	server.count(*third, 0);
	foresight.sync(server.tell(0), server.batch);
	agrees(6);
	EXPECT_TRUE(foresight.isSettled());
}

TEST(CollectForesightTest, AMiracleIsUsedOnce)
{
	Store server{.miracle = 2};
	CollectForesight foresight;
	foresight.sync(server.tell(0), 0);
	EXPECT_TRUE(foresight.isMiracle(tax));
	foresight.use(tax, 1, true, 0);
	EXPECT_FALSE(foresight.isMiracle(tax));
	// The kind of miracle must stay known after the tap has used it up, until a sync confirms the
	// batch and brings the server's 0.
	EXPECT_EQ(foresight.miracleType(tax), 2) << "of the one that isn't confirmed";
	EXPECT_EQ(foresight.unconfirmed(tax).miracleTimes, 1);
	auto batch = foresight.take();
	server.count(*batch, 0);
	server.miracle = 0;
	foresight.sync(server.tell(0), server.batch);
	EXPECT_FALSE(foresight.isMiracle(tax));
	EXPECT_EQ(foresight.miracleType(tax), 0);
}
