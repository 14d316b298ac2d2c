/*
 * Checks visits to the city's areas, the partners won there, and the wanted and the prison. Most
 * steps send a request and compare the refusal code, where 0 means that it was granted; the rest
 * plant or read the player's state on the server. Stamina, prison terms and recovery depend on the
 * clock, so now is moved first and poll() lets the server catch up.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/prison.h"

#include <set>

using namespace test;

namespace {

struct VisitServerTest : ServerTest {
	void SetUp() override
	{
		run = start();
		mira = std::make_unique<Client>(*run);
		enterKingdom(*mira);
	}
	server::Player &player() { return *run->player("mira"); }
	Value state() { return player().state("visitSync"); }
	int refusal(std::string_view request, const Value &asked = Value::table())
	{
		return mira->ask(request, asked).userData.toInt();
	}
	static Value in(int areaID) { return Value::table({{"areaID", areaID}, {"visitType", 2}}); }
	// Declared before the client, which therefore goes first when the test ends.
	std::unique_ptr<Server> run;
	std::unique_ptr<Client> mira;
};

} // namespace

TEST_F(VisitServerTest, StrengthIsSpentAndComesBack)
{
	// One point is added on top of the full ten, so the first visit only brings stamina back to
	// ten and no recovery starts. The ten visits of the loop then use it up, and the next is
	// refused.
	EXPECT_EQ(refusal("visitRecoverSta", Value::table({{"count", 1}})), 0);
	ASSERT_EQ(refusal("visitBuilding", in(1)), 0);
	EXPECT_EQ(state()["nextStaEndTime"], 0) << "there is still all that comes back by itself";
	for (int i = 0; i < 10; i++)
		ASSERT_EQ(refusal("visitBuilding", in(1)), 0);
	EXPECT_EQ(refusal("visitBuilding", in(1)), server::errorCode("VISIT_TIRED"));
	EXPECT_EQ(state()["areas"].at(1)["level"], 2) << "ten visits take the first area further";
	// A point comes back in 1800 seconds; three periods and a few seconds give exactly three
	// visits.
	now += 1800 * 3 + 5;
	run->poll();
	for (int i = 0; i < 3; i++)
		ASSERT_EQ(refusal("visitBuilding", in(2)), 0);
	EXPECT_EQ(refusal("visitBuilding", in(2)), server::errorCode("VISIT_TIRED"));
	// Eleven at once is refused as a wrong number, not for want of means. One earlier and nine now
	// use up ten, so a single further one can't be paid.
	EXPECT_EQ(refusal("visitRecoverSta", Value::table({{"count", 11}})), server::errorCode("WRONG_PARAMETER"));
	EXPECT_EQ(refusal("visitRecoverSta", Value::table({{"count", 9}})), 0);
	EXPECT_EQ(refusal("visitRecoverSta", Value::table({{"count", 1}})), server::errorCode("NOT_ENOUGH"));
	EXPECT_EQ(state()["stamina"], 9);
	EXPECT_EQ(refusal("visitBuildingAll"), server::errorCode("VISIT_QUICK_LOCKED"));

	// By now 1 + 10 + 3 = 14 visits have been made, enough for the first box but not for the
	// second.
	Value first = Value::table({{"boxID", 1}}), second = Value::table({{"boxID", 2}});
	EXPECT_EQ(refusal("visitActiveBox", first), 0);
	EXPECT_EQ(refusal("visitActiveBox", first), server::errorCode("WRONG_PARAMETER")) << "once a week";
	EXPECT_EQ(refusal("visitActiveBox", second), server::errorCode("WRONG_PARAMETER")) << "30 visits";
}

TEST_F(VisitServerTest, APartnerIsWonAndComesCloser)
{
	constexpr int64_t partnerID = 860100004; // sixty points of favour, ten a visit
	Value asked = Value::table({{"partnerID", partnerID}, {"areaID", 1}}), reward;
	// Only the reward of the sixth visit is kept: it brings favour to 6 x 10 = 60 and so wins the
	// partner. From the seventh on, visits add to intimacy instead, 10 at first, and the eighth
	// reaches level 2.
	for (int i = 0; i < 6; i++)
		reward = mira->ask("visitAssign", asked).content["result"]["visitReward"];
	EXPECT_EQ(reward["favorList"].at(1)["curFavor"], 60);
	EXPECT_EQ(reward["marryPartnerList"].at(1), partnerID);
	reward = mira->ask("visitAssign", asked).content["result"]["visitReward"];
	EXPECT_TRUE(reward["favorList"].empty());
	EXPECT_EQ(reward["haremIntimateList"].at(1)["intimateExp"], 10);
	reward = mira->ask("visitAssign", asked).content["result"]["visitReward"];
	EXPECT_EQ(reward["haremIntimateList"].at(1)["intimateNowLv"], 2);
	EXPECT_FALSE(reward["haremIntimateList"].at(1)["relationshipReward"].empty());
	EXPECT_EQ(refusal("visitAssign", Value::table({{"partnerID", partnerID}, {"areaID", 2}})),
			  server::errorCode("VISIT_AREA_CLOSED"));
}

// Who is asked for a visit brings fewer roses than it has cost.
TEST_F(VisitServerTest, RosesRunOut)
{
	Value asked = Value::table({{"partnerID", 860100004}, {"areaID", 1}});
	int visits = 0;
	// Ends at the first refusal; the limit of 1000 keeps the test from running forever if none
	// comes.
	while (visits < 1000 && refusal("visitAssign", asked) == 0)
		visits++;
	EXPECT_LT(visits, 300);
}

// A full prison stops arrests, until somebody has been judged.
TEST_F(VisitServerTest, PrisonersAreJudged)
{
	player().state("visit").set("wanted", Value::list({Value::table({{"id", 7}, {"tid", 6}, {"time", int64_t(now)}})}));
	// Ten prisoners fill the prison. An empty answer means that the prisoner was taken in; a full
	// prison answers with what he pays instead.
	for (int i = 0; i < 10; i++)
		EXPECT_TRUE(server::imprison(player(), 1).empty());
	int64_t gold = player().count({.id = server::ResourceIDEnum::GOLD});
	EXPECT_EQ(server::imprison(player(), 1).size(), 2u) << "there is no room: he pays at once";
	EXPECT_EQ(player().count({.id = server::ResourceIDEnum::GOLD}), gold + 800);
	Value asked = Value::table({{"id", 7}});
	EXPECT_EQ(refusal("visitCapture", asked), server::errorCode("PRISON_FULL"));
	// Four hours and a second: all ten have been judged by then. With the one who paid at once
	// that makes eleven payments of 800, or 8800 gold, and there is room for the arrest that was
	// refused.
	now += 14401;
	run->poll();
	EXPECT_EQ(player().count({.id = server::ResourceIDEnum::GOLD}), gold + 800 * 11);
	EXPECT_EQ(mira->ask("visitCapture", asked).content["prisonerID"], 6);
	EXPECT_EQ(refusal("visitCapture", asked), server::errorCode("VISIT_WANTED_GONE"));
}

TEST_F(VisitServerTest, NobodyIsWantedTwiceOrFromThePrison)
{
	auto wanted = [&](int id, int tid) { return Value::table({{"id", id}, {"tid", tid}, {"time", int64_t(now)}}); };
	player().state("visit").set("wanted",
								Value::list({wanted(7, 6), wanted(8, 6), wanted(9, 1)})); // as older kingdoms may have it
	player().state("visitSync").set("lastWanted", 9);
	// Puts the man with tid 1 in prison, so entry 9, which names him too, can no longer be
	// captured.
	server::imprison(player(), 1);
	EXPECT_EQ(refusal("visitCapture", Value::table({{"id", 9}})), server::errorCode("VISIT_WANTED_GONE"));
	EXPECT_EQ(mira->ask("visitCapture", Value::table({{"id", 7}})).content["prisonerID"], 6);
	int64_t chains = player().count({.type = server::ResourceTypeEnum::ITEM, .id = 226090001});
	// Entry 8 has the same tid as entry 7, who was caught just now, so it is gone as well and must
	// cost nothing.
	EXPECT_EQ(refusal("visitCapture", Value::table({{"id", 8}})), server::errorCode("VISIT_WANTED_GONE"));
	EXPECT_EQ(player().count({.type = server::ResourceTypeEnum::ITEM, .id = 226090001}), chains) << "he is paid for once";

	// The only one on the list sits in prison, while wantedUntil still promises somebody. After a
	// visit the two must agree: either both show someone or neither does.
	player().state("visit").set("wanted", Value::list({wanted(9, 1)}));
	player().state("visitSync").set("wantedUntil", int64_t(now) + 1000000);
	player().state("visitSync").set("stamina", 200);
	ASSERT_EQ(refusal("visitBuilding", in(1)), 0);
	EXPECT_EQ(player().state("visitSync")["wantedUntil"].toWhole() > int64_t(now),
			  mira->ask("visitWanted").content["list"].size() > 0)
		<< "no dot leads to an empty list";
	// With the visit above this makes 200, just what the planted stamina allows.
	for (int i = 1; i < 200; i++)
		ASSERT_EQ(refusal("visitBuilding", in(1)), 0);
	// A multiset keeps duplicates, so somebody wanted twice would show. 1 and 6 are missing
	// because both are in prison.
	std::multiset<int> found;
	for (const Value &one : mira->ask("visitWanted").content["list"].items())
		found.insert(one["tid"].toInt());
	EXPECT_EQ(found, (std::multiset<int>{2, 3, 4, 5}));
}
