/*
 * Checks the audience at which townspeople bring a matter and the player decides between two
 * answers. reportNext brings someone, who stays until reportDecide settles it or a minister does
 * so with reportMinister. Each decision raises a counter, decided, which the client sends along so
 * that a repeated tap is recognised and pays nothing twice. The tests drive this through the
 * client, but set the player's state directly to choose who stands there or how far the count has
 * come.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/affairWorth.h"
#include "server/council.h"
#include "server/rank.h"

#include <set>

using namespace test;
using server::ResourceIDEnum;

namespace {

constexpr int A = 1, B = 2;
constexpr int mill = 101, road = 109, roadIsDone = 110, nettles = 202;

struct GovernmentServerTest : ServerTest {
	void SetUp() override { enter(); }
	void enter() // also after the server has ended
	{
		// The client refers to the server and so goes first. The old server must be gone before
		// start is called, or two would run at once; a plain assignment would end it only
		// afterwards.
		mira.reset();
		run.reset();
		run = start();
		mira = std::make_unique<Client>(*run);
		enterKingdom(*mira);
	}
	server::Player &player() { return *run->player("mira"); }
	Value state() { return player().state("reportSync"); }
	int64_t own(int64_t id) { return player().count({.id = id}); }
	int refusal(std::string_view request, const Value &asked = Value::table())
	{
		return mira->ask(request, asked).userData.toInt();
	}
	int64_t next() { return mira->ask("reportNext").content["eventID"].toWhole(); }
	// decided is the number of decisions the client knows of, not the one it is about to make.
	Value choice(int which, int64_t decided) { return Value::table({{"decided", decided}, {"choice", which}}); }
	Value decide(int which) { return mira->ask("reportDecide", choice(which, state()["decided"].toWhole())).content; }
	// state returns a Value, not a reference; this works because its contents are shared with the
	// player's own state.
	void stand(int64_t eventID) { state().set("waitingReport", eventID); }
	// Reckoned from the player's level and house share at the time of the call, so take it before
	// the decision it is compared with.
	int64_t worth(int type, int64_t count)
	{
		return server::affairWorth(type, count, player().lord().playerLev, server::houseShare(player(), 7));
	}
	std::unique_ptr<Server> run;
	std::unique_ptr<Client> mira;
};

} // namespace

TEST_F(GovernmentServerTest, WhoHasComeWaitsForHisAnswerAndGetsOne)
{
	EXPECT_EQ(next(), mill) << "the first is the baker, whom the guide speaks of";
	EXPECT_EQ(next(), mill) << "to ask again brings nobody else";
	EXPECT_EQ(state()["times"], 5);
	// Leaves exactly 799 gold, one too few for answer B. The single coin given later makes 800,
	// and the decision takes it all.
	player().pay({{.type = 1, .id = ResourceIDEnum::GOLD, .count = own(ResourceIDEnum::GOLD) - 799}});
	EXPECT_EQ(refusal("reportDecide", choice(B, 0)), server::errorCode("NOT_ENOUGH"));
	EXPECT_EQ(refusal("reportDecide", choice(A, 1)), server::errorCode("WRONG_PARAMETER")) << "he knows of another decision";
	EXPECT_EQ(refusal("reportDecide", choice(3, 0)), server::errorCode("WRONG_PARAMETER"));
	enter();
	EXPECT_EQ(next(), mill) << "also when the server has ended meanwhile";

	player().give({{.type = 1, .id = ResourceIDEnum::GOLD, .count = 1}});
	int64_t food = own(ResourceIDEnum::FOOD), brings = worth(2, 600);
	EXPECT_EQ(decide(B)["reward"].at(1)["count"], brings);
	EXPECT_EQ(own(ResourceIDEnum::GOLD), 0);
	EXPECT_EQ(own(ResourceIDEnum::FOOD), food + brings);
	enter();
	// Decision 0 has been made, so sending it again, even with the other answer, gives an empty
	// table and changes nothing. The number 1 further down is up to date, but there nobody is
	// waiting.
	EXPECT_EQ(mira->ask("reportDecide", choice(A, 0)).content, Value::table()) << "a second tap";
	EXPECT_EQ(own(ResourceIDEnum::FOOD), food + brings);
	EXPECT_EQ(state()["decided"], 1);
	EXPECT_EQ(refusal("reportDecide", choice(A, 1)), server::errorCode("WRONG_PARAMETER")) << "nobody stands there";
}

TEST_F(GovernmentServerTest, SixCanWaitAndOneMoreComesEachHour)
{
	std::set<int64_t> heard;
	// Hears one person and sends him off with the free answer, so that the next can come; the set
	// catches anyone who comes twice.
	auto hear = [&] {
		int64_t eventID = next();
		EXPECT_TRUE(heard.insert(eventID).second) << eventID << " has been here today";
		decide(A);
		return eventID != 0;
	};
	for (int i = 0; i < 6; i++)
		ASSERT_TRUE(hear());
	EXPECT_EQ(refusal("reportNext"), server::errorCode("REPORT_NONE"));
	// One minute more than an hour, which brings one person and not two.
	now += 61 * 60;
	run->poll();
	ASSERT_TRUE(hear());
	EXPECT_EQ(refusal("reportNext"), server::errorCode("REPORT_NONE"));

	constexpr int64_t summons = 226010010;
	player().give({{.type = 99, .id = summons, .count = 30}});
	int64_t before = player().count({.type = 99, .id = summons});
	EXPECT_EQ(refusal("reportRecover", Value::table({{"count", 7}})), server::errorCode("WRONG_PARAMETER"))
		<< "more than ever wait";
	EXPECT_EQ(player().count({.type = 99, .id = summons}), before);
	EXPECT_EQ(state()["times"], 0);
	// The six that wait by themselves are no limit for those who are summoned: two calls of 6
	// bring times to 12 and cost 12 of the summons.
	for (int times = 0; times < 2; times++)
		EXPECT_EQ(refusal("reportRecover", Value::table({{"count", 6}})), 0);
	EXPECT_EQ(player().count({.type = 99, .id = summons}), before - 12);
	EXPECT_EQ(state()["times"], 12);
	for (int i = 0; i < 12; i++)
		ASSERT_TRUE(hear());
}

TEST_F(GovernmentServerTest, EachMatterHasAFreeAnswerAndTwoEnds)
{
	const Value &matters = run->world().table("report_event"), &people = run->world().table("visit_character");
	std::set<int64_t> sequels;
	for (auto [id, matter] : matters.entries()) {
		EXPECT_EQ(people[matter["showID"]]["characterType"], 1) << id.toText() << " comes from the town";
		EXPECT_EQ(matter["choices"].size(), 2u);
		EXPECT_FALSE(matter["choices"].at(A)["cost"]) << id.toText();
		for (const Value &answer : matter["choices"].items()) {
			EXPECT_LE(answer["cost"].size(), 1u) << id.toText() << ": the card has room for one price";
			// An answer either pays at once or leads to a sequel, never both and never neither.
			EXPECT_EQ(answer["reward"].empty(), bool(answer["next"])) << id.toText();
			if (int64_t next = answer["next"].toWhole()) {
				EXPECT_EQ(matters[next]["showID"], matter["showID"]) << "the same one tells";
				sequels.insert(next);
			}
		}
	}
	// Sequels are left out, since they come from an earlier answer. Quality 1 needs more matters
	// than the rests of the configuration, the others at least one.
	for (int quality : {1, 2, 3}) { // whoever plays all day hears none twice
		int count = 0;
		for (auto [id, matter] : matters.entries())
			count += matter["quality"] == quality && !sequels.contains(id.toWhole());
		EXPECT_GT(count, quality == 1 ? run->world().table("report_config")[1]["rests"].toInt() : 0);
	}
}

TEST_F(GovernmentServerTest, SomeComeBackAndTell)
{
	player().give({{.type = 1, .id = ResourceIDEnum::GOLD, .count = 10000}});
	next();
	// Both B answers lead to a sequel, and each is told only after one other decision: road's
	// after nettles, then 203 after roadIsDone.
	stand(road);
	EXPECT_TRUE(decide(B)["reward"].empty());
	EXPECT_NE(next(), roadIsDone);
	stand(nettles);
	decide(B);
	EXPECT_EQ(next(), roadIsDone) << "after one other person";
	decide(A);
	EXPECT_EQ(next(), 203);

	// An ID without a row is replaced by somebody else, and this doesn't use up one of the times.
	stand(999999); // an update has taken the row away
	int64_t times = state()["times"].toWhole();
	EXPECT_NE(next(), 999999);
	EXPECT_EQ(state()["times"], times);
}

TEST_F(GovernmentServerTest, TheMinisterTakesDailyMattersAndEachTenthDecisionIsWise)
{
	// With 8 decisions made, the minister takes the 9th, 10th and 11th: whoever waits, then 103
	// and 104. He passes ten once, which brings 30 crystals and 15 power, and stops at 208.
	Value asked = Value::table({{"decided", 8}});
	state().set("decided", 8);
	next();
	for (auto [type, hero] : {std::pair(74, 0), {75, 0}, {76, 0}})
		server::sendHero(player(), type, hero);
	EXPECT_EQ(refusal("reportMinister", asked), server::errorCode("WRONG_PARAMETER")) << "nobody is in office";
	server::sendHero(player(), 74, player().lord().heroInfos.front().heroID);

	// Measured after the hero has taken office, so that the difference below comes from the
	// decisions alone.
	int64_t crystals = own(ResourceIDEnum::CRYSTAL), power = server::powerOf(run->world(), player().lord());
	Value come = Value::list();
	for (auto [eventID, turn] : {std::pair(103, 2), {104, 3}, {208, 4}}) // the last one is major
		come.push(Value::table({{"eventID", eventID}, {"turn", turn}}));
	player().state("report").set("sequels", come);
	Value heard = mira->ask("reportMinister", asked).content;
	EXPECT_EQ(heard["count"], 3);
	EXPECT_TRUE(heard["isWise"].toBool());
	EXPECT_EQ(own(ResourceIDEnum::CRYSTAL), crystals + 30);
	EXPECT_EQ(server::powerOf(run->world(), player().lord()), power + 15);
	EXPECT_EQ(state()["waitingReport"], 208);
	EXPECT_FALSE(mira->ask("reportMinister", asked).content["count"]) << "a second tap";
	EXPECT_EQ(own(ResourceIDEnum::CRYSTAL), crystals + 30);
	EXPECT_EQ(mira->ask("reportMinister", Value::table({{"decided", 11}})).content["count"], 0) << "that one is the lord's";
	EXPECT_EQ(state()["decided"], 11);
}
