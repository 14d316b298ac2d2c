/*
 * Checks what the world keeps and when things happen in it: a refused request leaves no trace,
 * midnights and event stages missed while the server was down are made up in order, records and
 * numbers outlast a restart, and tasks count deeds. Several tests stop the server and start
 * another on the same stored kingdom, some moving `now` in between. A feature registered here
 * writes the clock's calls into `diary` while that pointer is set.
 */
#include "server/ServerFixture.h"

#include "engine/files/Json.h"
#include "server/Feature.h"
#include "server/TaskEnum.h"
#include "server/tasks.h"
#include "server/team.h"
#include "support/OtherPlayer.h"

using namespace engine;
using server::Answer;
using server::DeedEnum;
using server::Player;
using server::Server;
using server::World;
using test::ServerTest;

namespace {

// A feature that writes down what the clock tells it.
std::vector<std::string> *diary = nullptr;
// Puts the hours since Monday midnight before the entry. Unix time began on a Thursday, so taking
// off four days lets the weeks begin on Monday: Sunday 20:00 is 6 x 24 + 20 = 164.
void note(World &world, const std::string &what)
{
	if (diary)
		diary->push_back(std::to_string((world.now() - 4 * 86400) % (7 * 86400) / 3600) + " " + what);
}
const server::Register feature{{
	.name = "worldTest",
	.newDay = [](World &world) { note(world, "day"); },
	.newWeek = [](World &world) { note(world, "week"); },
	.playerNewDay = [](Player &player) { note(player.world(), "day of " + player.lord().nickname); },
	.stageBegan =
		[](World &world, server::Activity &event) {
			if (event.id == 920100601)
				note(world, event.isOver() ? "end" : "stage " + std::to_string(event.stageCurrent));
		},
}};

struct WorldTest : ServerTest {
	// The diary is a local of the test and gone by now; a later test would write into it.
	~WorldTest() override { diary = nullptr; }
	// 1,800,000,000 falls on a Friday, so its midnight plus three days is a Monday.
	static constexpr double monday = 1'800'000'000 - 1'800'000'000 % 86400 + 3 * 86400; // midnight
};

} // namespace

TEST_F(WorldTest, ARefusalUndoesWhatItChangedWithOthersToo)
{
	auto run = start();
	World &world = run->world();
	int64_t mira = run->player("mira")->uid(), friendUid = run->player("friend")->uid();
	EXPECT_NE(run->player("friend")->lord().nickname, "Mira");
	Client client(*run), other(*run);
	for (auto *one : {&client, &other})
		one->names();
	client.ask("loginauth", account("mira"));
	other.ask("loginauth", account("friend"));
	int code = server::errorCode("WRONG_PARAMETER");
	// Changes another player, a lord, the world's state and alliances before it answers. `code` is
	// captured by reference, so setting it to 0 later lets the same handler succeed.
	run->answerWith("tradeBuy", [&](Player &player, const Value &) -> Answer {
		Player *to = player.world().player(friendUid);
		to->give({{1, 0, 50}});
		to->state("mail").set("from", mira);
		to->push("payDeliver", Value::table({{"goodsId", 7}}));
		player.world().lord(5)->trophyNum = 9999;
		player.world().state("season").set("best", mira);
		player.world().dissolve(10000029);
		player.world().join(mira, player.world().found({.allianceName = "New"}).aid);
		return code ? Answer::refused(std::to_string(code)) : Answer();
	});
	// The season is cloned because Values share their table: otherwise `before` would change with
	// the world and the comparison would prove nothing.
	auto all = [&world] {
		Value records = Value::list({std::as_const(world).state("season").clone()});
		for (auto *lord : world.lords())
			records.push(toRecord(*lord));
		for (auto *alliance : world.alliances())
			records.push(toRecord(*alliance));
		return records;
	};
	Value before = all(), friendBefore = toRecord(run->player("friend")->resources());
	EXPECT_EQ(client.ask("tradeBuy").userData.toInt(), code);
	// The handler did push to the friend, but with the refusal nothing may reach him.
	EXPECT_EQ(other.names(), std::vector<std::string>{});
	EXPECT_EQ(all(), before);
	EXPECT_EQ(toRecord(run->player("friend")->resources()), friendBefore);
	EXPECT_TRUE(run->player("friend")->state("mail").empty());

	code = 0;
	client.ask("tradeBuy");
	EXPECT_EQ(other.names(), (std::vector<std::string>{"push resourceChange", "push bountyChestUpdate", "push growthFundUpdate",
													   "push payDeliver"}));
	// `world` and `all` refer to the server that goes here, so what follows asks `run` anew.
	run.reset();
	run = start(); // nobody has logged in, and everything is there
	EXPECT_EQ(run->world().lord(5)->trophyNum, 9999);
	EXPECT_EQ(run->world().state("season")["best"], mira);
	EXPECT_EQ(run->world().alliance(10000029), nullptr);
	EXPECT_EQ(run->world().alliance(run->world().lord(mira)->allianceID)->allianceName, "New");
	EXPECT_EQ(run->world().player(friendUid)->state("mail")["from"], mira);
	EXPECT_EQ(server::teamOf(run->world(), mira).heroInfos.size(), 5u);
}

TEST_F(WorldTest, TheClockCatchesUpInOrder)
{
	std::vector<std::string> heard;
	now = monday + 6 * 86400;
	auto run = start();
	run->player("mira");
	run->poll();
	diary = &heard;
	now = monday + 6 * 86400 + 3600;
	run->poll();
	EXPECT_EQ(heard, std::vector<std::string>{});
	run.reset();
	now = monday + 8 * 86400 + 60; // down until Tuesday
	run = start();
	run->poll();
	// One poll goes through the missed moments with the world's clock set to each: Sunday 20:00,
	// then Monday and Tuesday midnight. At a midnight the day comes before the week, and the
	// event's stages come last.
	EXPECT_EQ(heard, (std::vector<std::string>{"164 stage 5", "0 day", "0 day of Mira", "0 week", "0 end", "0 stage 1", "24 day",
											   "24 day of Mira", "24 stage 2"}));
	EXPECT_EQ(run->world().now(), static_cast<int64_t>(now));

	heard.clear();
	auto &calendar = run->world().calendar();
	calendar.nextStage(920100601);
	calendar.finish(920100601);
	now += 86400; // it doesn't come back before its next round
	run->poll();
	EXPECT_EQ(heard, (std::vector<std::string>{"24 stage 3", "24 end", "48 day", "48 day of Mira"}));
	for (int day = 0; day < 28; day++, now += 86400, run->poll())
		EXPECT_GE(calendar.activities().size(), 8u) << day;
}

TEST_F(WorldTest, TwoPeopleKnowEachOtherAlsoAfterANight)
{
	auto run = start();
	int64_t mira = run->player("mira")->uid(), lena = run->player("lena")->uid();
	struct Seen {
		std::string name, party;
		int64_t power = 0;
		bool operator==(const Seen &) const = default;
	};
	// Logs `who` in for this one question; `whom` needn't be connected. As JSON text the whole
	// line-up compares as one string.
	auto see = [&](const char *who, int64_t whom) -> Seen {
		Value told = test::OtherPlayer(*run, who).ask("playeInfoGet", Value::table({{"uid", whom}})).content;
		return {told["playeInfo"]["nickname"].toText(), Json::encode(told["strongLineup"]),
				told["playeInfo"]["combat"].toWhole()};
	};
	Seen ofLena = see("mira", lena), ofMira = see("lena", mira);
	EXPECT_EQ(ofMira.name, "Mira");
	EXPECT_EQ(ofLena.name, run->player("lena")->lord().nickname);
	EXPECT_GT(ofLena.power, 1000);
	EXPECT_GT(ofMira.party.size(), 100u);
	run.reset();
	now += 86400;
	run = start();
	EXPECT_EQ(see("mira", lena), ofLena);
	EXPECT_EQ(see("lena", mira), ofMira);
}

TEST_F(WorldTest, TasksCountWhatHappens)
{
	auto run = start();
	auto player = run->player("mira");
	Value tasks = run->world().table("task"); // shared
	tasks.set(1, Value::table({{"type", "BATTLE_WON"}, {"which", Value::list({7, 8})}, {"aimParam", 2}}));
	tasks.set(2, Value::table({{"type", "RESOURCE_SPENT"}, {"which", 10001}, {"aimParam", 500}, {"isEver", true}}));
	// Paid before the quest begins: with isEver the 400 count at once, and 300 more make 700, past
	// the aim of 500. The battle quest ends at 1 of 2, as 6 isn't in its list.
	player->pay({{1, 0, 400}});
	auto battles = server::beginQuest(*player, 11, 1), spent = server::beginQuest(*player, 12, 2);
	EXPECT_EQ(spent.progress, 400);
	EXPECT_FALSE(countQuest(*player, battles, 1, {.what = DeedEnum::BATTLE_WON, .which = 6}));
	EXPECT_TRUE(countQuest(*player, battles, 1, {.what = DeedEnum::BATTLE_WON, .which = 7}));
	EXPECT_TRUE(countQuest(*player, spent, 2, {.what = DeedEnum::RESOURCE_SPENT, .count = 300, .which = 10001}));
	EXPECT_EQ(spent.state, server::QuestStateEnum::COMPLETE);
	EXPECT_EQ(battles.state, server::QuestStateEnum::PROGRESS);
	// countQuest() moves the quest alone; the player's record still holds just what was really
	// paid.
	EXPECT_EQ(player->hasDone(DeedEnum::RESOURCE_SPENT, 10001), 400);
}

TEST_F(WorldTest, ANumberIsNeverGivenTwice)
{
	auto run = start();
	EXPECT_EQ(run->world().add("notes", "a", 5), 1);
	EXPECT_EQ(run->world().add("notes", "b", 5), 2);
	// Emptying a record doesn't free its number. The highest one left plus one would give 2 again
	// here, and 1 after forget(), so numbering can't be derived from the records that remain.
	run->world().put("notes", 2, {});
	run.reset();
	run = start();
	EXPECT_EQ(run->world().add("notes", "c", 5), 3);
	run->world().put("notes", 1, {});
	EXPECT_EQ(run->world().add("notes", "d", 5), 4);
	run->world().forget("notes");
	run.reset();
	run = start();
	EXPECT_EQ(run->world().add("notes", "e", 5), 5);
}
