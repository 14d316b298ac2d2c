/*
 * Checks how a lord gets, changes and uses a name, who may log in by which name, and how a
 * partner's sex is set, against a server that runs inside the test. Clients have to log in,
 * through logIn() or enterKingdom(), before they ask for anything else, and the helpers reduce an
 * answer to its error code, where 0 is success. What the clients hear is then compared with the
 * state read directly from the server's players and world. Days pass when a test adds seconds to
 * the fixture's clock.
 */
#include "engine/base/Log.h"
#include "engine/files/Table.h"
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"

using namespace engine;

namespace {

struct ProfileServerTest : test::ServerTest {
	int choose(Client &client, int look, const std::string &name)
	{
		return client.ask("playerChoose", Value::table({{"imageHeadID", look}, {"name", name}})).userData.toInt();
	}
	Value base(Client &client) // as the client hears it when he logs in
	{
		client.send("loadData");
		// names() moves what has just come into client.all, so the search sees this batch alone
		// and no earlier sync.
		client.names();
		for (auto &one : client.all)
			if (one.name == "playerBaseSync")
				return one.content;
		return {};
	}
	int logIn(Client &client, const char *typed, const char *former = "", bool onlyNew = true)
	{
		// Only poll() connects, and names() runs it, so it has to come before the first send.
		client.names();
		Value asked = account(typed);
		// Follows from former: logIn(lena, "Lena") sends false, logIn(stranger, "Anna", "Lena")
		// sends true.
		asked.set("onlyKnown", *former != 0);
		asked.set("onlyNew", onlyNew);
		asked.set("former", former);
		return client.ask("loginauth", asked).userData.toInt();
	}
};

} // namespace

TEST_F(ProfileServerTest, ANewLordChoosesOnceWhoHeIs)
{
	auto run = start("");
	Client lena(*run);
	logIn(lena, "Lena");
	std::string robot = run->world().lord(7)->nickname;
	int chosen = server::errorCode("LORD_CHOSEN"), taken = server::errorCode("NAME_TAKEN"),
		wrong = server::errorCode("NAME_WRONG"), unknown = server::errorCode("WRONG_PARAMETER");
	struct Case {
		int look;
		std::string name;
		int answer;
	};
	// The order matters, as one client goes through them all. Refusals leave the choice open until
	// " Anna" with look 4 settles it, without its blank. After that the same look and name are
	// answered with 0 again, while another name or another look gets LORD_CHOSEN.
	const Case cases[] = {{13, "Anna", unknown},    {4, "", wrong},
						  {4, " \n ", wrong},       {4, "Annabellamariaantoinettas", wrong}, // 25 letters
						  {4, "lena ", taken},                                               // somebody logs in so
						  {4, "Le\u200bna", taken}, {4, "\u200b\u2060", wrong}, // nobody sees a difference, or a name
						  {4, robot, taken},        {4, " Anna", 0},
						  {4, "Anna", 0}, // the answer was lost
						  {4, "Anne", chosen},      {2, "Anna", chosen}};
	Client client(*run);
	EXPECT_EQ(logIn(client, "Coro Stonebridge"), 0);
	EXPECT_TRUE(base(client)["isNew"]);
	for (const Case &one : cases)
		EXPECT_EQ(choose(client, one.look, one.name), one.answer) << one.name;
	for (bool again : {false, true}) {
		if (again) {
			// Assigning alone would build the second server while the first still lives; this way
			// the new one starts from what the old one has kept.
			run.reset();
			run = start("");
		}
		Client stranger(*run), next(*run);
		// Both type "Anna", and only the former name decides: "Lena" is refused, while the account
		// that chose the name gets in.
		EXPECT_EQ(logIn(stranger, "Anna", "Lena"), server::errorCode("KINGDOM_TAKEN")) << "is that she?";
		EXPECT_EQ(logIn(next, "Anna", "Coro Stonebridge"), 0);
		Value lord = base(next);
		EXPECT_EQ(lord["nickname"], "Anna");
		// The client sent no more than a look and a name, so the server has filled in this field
		// and sexualOrientation itself.
		EXPECT_EQ(lord["sex"], 2);
		EXPECT_EQ(lord["imageHeadID"], 4);
		EXPECT_EQ(lord["sexualOrientation"], 1);
		EXPECT_FALSE(lord["isNew"]);
		EXPECT_TRUE(lord["isNamed"]);
		EXPECT_EQ(run->guest("Coro Stonebridge").name, "Anna");
		EXPECT_EQ(run->guest("anna").account, "Coro Stonebridge");
	}
}

// On a server that they share. Nobody may get into another's kingdom by the name that its lord has been given.
TEST_F(ProfileServerTest, AnnaAndBenFindTheirOwnKingdoms)
{
	auto run = start("");
	int taken = server::errorCode("KINGDOM_TAKEN");
	auto uidOf = [&](const char *account) { return run->player(account)->uid(); };
	Client anna(*run);
	EXPECT_EQ(logIn(anna, "Anna"), 0);
	EXPECT_EQ(choose(anna, 2, "Rose"), 0);
	Client ben(*run);
	// "Rose" is what Anna's lord is called, not an account. The refusal leaves the connection
	// usable, so Ben logs in on it next.
	EXPECT_EQ(logIn(ben, "Rose"), taken);
	EXPECT_EQ(logIn(ben, "Ben"), 0);
	// The first is taken as an account, the second as a lord's name in other letter case.
	for (const char *name : {"Anna", "rose"})
		EXPECT_EQ(choose(ben, 1, name), server::errorCode("NAME_TAKEN"));
	EXPECT_EQ(choose(ben, 1, "Bernard"), 0);
	EXPECT_NE(uidOf("Anna"), uidOf("Ben"));
	Client again(*run);
	// The same name that Ben was refused, but with itself as the former one, leads to Anna's
	// kingdom.
	EXPECT_EQ(logIn(again, "Rose", "Rose"), 0);
	EXPECT_EQ(base(again)["uid"], uidOf("Anna"));
}

// Lords of the world are called so, or somebody logs in so or was called so. And whoever was there before isn't saved again.
TEST_F(ProfileServerTest, ANewcomerGetsANameOfTheirOwnWhenAllAreTaken)
{
	auto run = start("");
	std::vector<std::string> names;
	for (const Value &name : engine::readTable("server/world")["names"]["male"].items())
		names.push_back(name.toText());
	Client lena(*run), ben(*run);
	// Each way of taking a name gets its share: names[0] is an account, names[1] a name that Ben's
	// lord gives up, and from 2 on they belong to lords of the world.
	ASSERT_EQ(logIn(lena, names[0].c_str()), 0);
	ASSERT_EQ(choose(lena, 4, "Lena"), 0);
	ASSERT_EQ(logIn(ben, "Ben"), 0);
	ASSERT_EQ(choose(ben, 1, names[1]), 0);
	ASSERT_EQ(ben.ask("playerRename", Value::table({{"nickname", "Bernard"}})).userData.toInt(), 0);
	for (size_t i = 2; i < names.size(); i++)
		run->world().lord(int64_t(i))->nickname = names[i];
	for (size_t i = 2; i < names.size(); i++) {
		// Empties the list of changes, so that what is taken after player() was caused by this
		// newcomer alone.
		run->world().changes().take();
		auto newcomer = run->player(names[i]);
		EXPECT_EQ(newcomer->lord().nickname.find(names[i] + " "), 0u) << newcomer->lord().nickname;
		for (const server::RecordName &changed : run->world().changes().take())
			EXPECT_TRUE(!changed.owner || changed.owner == newcomer->uid()) << changed.state;
	}
}

TEST_F(ProfileServerTest, ANewNameIsFreeOnceAndThenOneADayCostsCrystals)
{
	constexpr double day = 86400;
	auto run = start();
	Client client(*run), lena(*run);
	enterKingdom(client);
	enterKingdom(lena, "Lena");
	auto &mira = *run->player("mira");
	auto crystals = [&] { return mira.count({server::ResourceTypeEnum::CRYSTAL, server::ResourceIDEnum::CRYSTAL}); };
	int today = server::errorCode("NAME_CHANGED_TODAY"), taken = server::errorCode("NAME_TAKEN"),
		poor = server::errorCode("NOT_ENOUGH");
	struct Case {
		const char *name;
		int answer;
		int64_t spent;
		double later = 0;
	};
	// One row builds on another. Her present name doesn't use up the free change, so "Mirabell"
	// still costs nothing; "Miranda" is then refused until a day later, when it costs 200. The
	// refusal of "Lena" costs nothing either.
	const Case cases[] = {{"LENA", taken, 0},       {"", server::errorCode("NAME_WRONG"), 0},
						  {"Mira", 0, 0},                               // she is called so
						  {"Mirabell", 0, 0},       {"Mirabell", 0, 0}, // the answer was lost
						  {"Miranda", today, 0},    {"Miranda", 0, 200, day},
						  {"Miranda", 0, 0},        {"Lena", taken, 0, day},
						  {"Mirabell", 0, 200, day}}; // her own, from before
	auto rename = [&](const char *name) {
		return client.ask("playerRename", Value::table({{"nickname", name}})).userData.toInt();
	};
	for (const Case &one : cases) {
		SCOPED_TRACE(one.name);
		now += one.later;
		// Has to come before the count, or a gift of the new day could hide part of the 200 spent.
		client.ask("heartbeat"); // a new day brings some
		int64_t before = crystals();
		EXPECT_EQ(rename(one.name), one.answer);
		EXPECT_EQ(before - crystals(), one.spent);
	}
	now += day;
	// Leaves her 100, too few for the 200 of a rename. The day has passed first, or the answer
	// could be NAME_CHANGED_TODAY.
	ASSERT_TRUE(mira.pay({{server::ResourceTypeEnum::CRYSTAL, server::ResourceIDEnum::CRYSTAL, crystals() - 100}}));
	EXPECT_EQ(rename("Mirella"), poor);
	EXPECT_EQ(mira.lord().nickname, "Mirabell");
	for (const char *name : {"miranda", "Mirabell", "mira"}) { // whichever of her names she types
		Client again(*run);
		EXPECT_EQ(logIn(again, name, name), 0) << name;
		EXPECT_EQ(base(again)["uid"], mira.uid());
	}
	// 60 comes first on purpose: after the refusal of 61 the sign must still have the 60 letters
	// of the round before.
	for (auto [length, answer] : {std::pair(60, 0), {61, server::errorCode("WRONG_PARAMETER")}}) {
		Client writer(*run);
		enterKingdom(writer);
		EXPECT_EQ(writer.ask("playerSign", Value::table({{"sign", std::string(size_t(length), 'a')}})).userData.toInt(), answer);
		EXPECT_EQ(mira.lord().sign.size(), 60u);
	}
}

TEST_F(ProfileServerTest, APartnerIsAManOrAWoman)
{
	constexpr int known = 860100001, stranger = 860100003;
	auto run = start();
	Client client(*run);
	enterKingdom(client);
	auto choose = [&](int64_t partnerID, int sex) {
		return client.ask("partnerSexChoose", Value::table({{"partnerID", partnerID}, {"sex", sex}})).userData.toInt();
	};
	auto &partner = *run->player("mira");
	// Gives a clone, so that `before` keeps the old values and can be altered without touching the
	// server's record.
	auto recordOf = [&](int64_t partnerID) {
		for (const Value &one : partner.state("beautySync")["partners"].items())
			if (one["partnerID"] == partnerID)
				return one.clone();
		return Value();
	};
	Value before = recordOf(known);
	ASSERT_TRUE(before);
	// Goes there and back, and ends with 2, which is why `before` gets 2 ahead of the comparison.
	for (int sex : {2, 1, 2})
		for (int64_t partnerID : {known, stranger}) {
			EXPECT_EQ(choose(partnerID, sex), 0);
			EXPECT_EQ(recordOf(partnerID)["sex"], sex);
		}
	before.set("sex", 2);
	EXPECT_TRUE(before == recordOf(known)) << "nothing else has changed";
	// Choosing a sex makes a record for a partner she doesn't have, but doesn't give her the
	// partner.
	EXPECT_FALSE(recordOf(stranger)["isGet"].toBool());
	EXPECT_NE(choose(known, 3), 0);
	EXPECT_NE(choose(7, 1), 0);
}
