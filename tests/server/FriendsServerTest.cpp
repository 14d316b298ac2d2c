/*
 * Runs two players, mira and lena, against one server and checks what passes between them and the
 * generated lords: friendship and gifts, invitation codes, suggested teams and chat. Requests go
 * out through the clients and come back as an error code or content, while news for the other side
 * is read with heard. Some tests write straight into a player's state to reach a case quickly.
 * Time moves only when a test moves it, so whatever the lords do later has to be waited for with
 * pass.
 */
#include "server/FriendEnum.h"
#include "server/ServerEnum.h"
#include "server/ServerFixture.h"
#include "support/OtherPlayer.h"

using namespace engine;
using namespace serverEnum;
using test::OtherPlayer;
using test::ServerTest;

namespace {

struct FriendsServerTest : ServerTest {
	// The members below are initialised from run, so it has to stay declared before them; it is
	// then also destroyed after the clients that refer to it.
	std::unique_ptr<server::Server> run = start();
	OtherPlayer mira{*run, "mira"}, lena{*run, "lena"};
	int64_t miraUid = run->player("mira")->uid(), lenaUid = run->player("lena")->uid();

	static Value of(int64_t uid) { return Value::table({{"uid", uid}}); }
	// Gives the error code of the answer, 0 when the request was accepted.
	static int refusal(OtherPlayer &player, const char *request, const Value &arguments)
	{
		return player.ask(request, arguments).userData.toInt();
	}
	int64_t points(const char *account)
	{
		return run->player(account)->count({ResourceTypeEnum::FRIEND_POINT, ResourceIDEnum::FRIEND_POINT});
	}
	// Lena asks and mira accepts, and each hears of it by a friendUpdate. It can be repeated once
	// the two have parted.
	void makeFriends()
	{
		EXPECT_EQ(refusal(lena, "friendApply", of(miraUid)), 0);
		EXPECT_EQ((*mira.heard("friendUpdate"))["applyInfo"]["uid"], lenaUid);
		EXPECT_EQ(refusal(mira, "friendApplyHandle", Value::table({{"handlerType", 1}, {"uid", lenaUid}})), 0);
		EXPECT_EQ((*lena.heard("friendUpdate"))["friend"]["uid"], miraUid);
	}
	// Polls once, however long the jump. A test that needs something to happen on each day has to
	// call this day by day.
	void pass(double seconds)
	{
		now += seconds;
		run->poll();
	}
};

} // namespace

TEST_F(FriendsServerTest, AGiftPaysOnceAndOnlyFriendsGive)
{
	EXPECT_EQ(refusal(lena, "friendGive", of(miraUid)), server::errorCode("FRIEND_NOT_ONE"));
	EXPECT_EQ(refusal(lena, "friendGet", of(miraUid)), server::errorCode("FRIEND_NOT_ONE"));
	EXPECT_EQ(refusal(lena, "friendApply", of(lenaUid)), server::errorCode("FRIEND_SELF"));
	EXPECT_EQ(refusal(lena, "friendApply", of(99)), 0); // a generated lord thinks about it
	EXPECT_EQ(refusal(lena, "friendApply", of(123456789)), server::errorCode("FRIEND_UNKNOWN"));
	EXPECT_EQ(refusal(mira, "friendApplyHandle", Value::table({{"handlerType", 1}, {"uid", lenaUid}})),
			  server::errorCode("FRIEND_APPLY_GONE"));
	makeFriends();
	// Twenty seconds are enough for lord 99 to accept what lena asked of him above.
	pass(20);
	EXPECT_EQ((*lena.heard("friendUpdate"))["friend"]["uid"], 99);

	EXPECT_EQ(refusal(mira, "friendGet", of(lenaUid)), server::errorCode("FRIEND_NO_GIFT"));
	EXPECT_EQ(lena.ask("friendGive", of(miraUid)).content["giveTimes"], 1);
	EXPECT_EQ(lena.ask("friendGive", of(miraUid)).content["giveTimes"], 1); // twice on a day is once
	// Taken before the first friendGet. Three of them follow, one after parting and making friends
	// again, and together they may bring only 10 points.
	int64_t before = points("mira");
	EXPECT_EQ(mira.ask("friendGet", of(lenaUid)).content["receiveTimes"], 1);
	EXPECT_EQ(mira.ask("friendGet", of(lenaUid)).content["receiveTimes"], 1);
	EXPECT_EQ(refusal(lena, "friendDel", of(miraUid)), 0); // to part and make friends again brings no second gift
	int64_t made = run->player("lena")->hasDone(server::DeedEnum::FRIEND_MADE);
	makeFriends();
	EXPECT_EQ(run->player("lena")->hasDone(server::DeedEnum::FRIEND_MADE), made) << "and no second friend";
	EXPECT_EQ((*mira.heard("friendUpdate"))["friend"]["isGet"], FriendGetTypeEnum::ALREADT_GET);
	EXPECT_EQ(lena.ask("friendGive", of(miraUid)).content["giveTimes"], 1);
	mira.ask("friendGet", of(lenaUid));
	EXPECT_EQ(points("mira"), before + 10);

	// The next day sets the count of gifts back to 0. Lena alone then ends the friendship, and
	// mira can't give any more either.
	pass(86400);
	EXPECT_EQ((*lena.heard("friendSync"))["book"]["giveTimes"], 0);
	EXPECT_EQ(refusal(lena, "friendDel", of(miraUid)), 0);
	EXPECT_EQ(refusal(mira, "friendGive", of(lenaUid)), server::errorCode("FRIEND_NOT_ONE"));
}

TEST_F(FriendsServerTest, WhomTooManyHaveAskedCantBeAskedAndDoesntCountAsAsked)
{
	// Fifty entries written into mira's state fill her list. Lena asks twice, because a refused
	// attempt that had been noted as asked would change the second refusal or show up in her own
	// book.
	Value many = Value::list();
	for (int uid = 1; uid <= 50; uid++)
		many.push(uid);
	run->player("mira")->state("friends").set("applies", many);
	for (int attempt = 0; attempt < 2; attempt++)
		EXPECT_EQ(refusal(lena, "friendApply", of(miraUid)), server::errorCode("FRIEND_OTHER_BUSY"));
	EXPECT_TRUE(lena.ask("friendInfos").content["book"]["applied"].empty());
}

TEST_F(FriendsServerTest, GeneratedLordsAskGiveAndComeWithACode)
{
	run->player("mira")->state("friends").set("applies", Value::list());
	for (int day = 0; day < 12; day++) {
		// One second ahead of the clock, so that after the 86400 seconds of pass she is 86399
		// seconds old, still less than a day. Without setting it anew each time she would grow
		// older and could get what mira gets.
		run->player("lena")->lord().createTime = run->world().now() + 1; // a newcomer all day
		pass(86400);
	}
	Value book = mira.ask("friendInfos").content["book"];
	EXPECT_GT(book["applyNum"].toInt(), 0);
	EXPECT_GT(mira.ask("friendGiveGetAll").content["receiveTimes"].toInt(), 3);
	EXPECT_GT((*mira.heard("invitationUpdate"))["invitation"]["gainTimes"].toInt(), 0);
	EXPECT_FALSE(lena.heard("invitationUpdate")) << "nobody has her code on her first day";
}

TEST_F(FriendsServerTest, ACodeIsTakenOnceAndNeverOnesOwn)
{
	// Loads the player again, as the code is read from the invitationSync that follows, and wraps
	// it so that it can be sent as the arguments of a request.
	auto codeOf = [](OtherPlayer &player) {
		player.ask("loadData");
		return Value::table({{"code", (*player.heard("invitationSync"))["invitation"]["code"]}});
	};
	Value hers = codeOf(mira), own = codeOf(lena);
	EXPECT_EQ(refusal(lena, "invitationBindCode", own), server::errorCode("INVITATION_OWN"));
	EXPECT_EQ(refusal(lena, "invitationBindCode", Value::table({{"code", "' OR 1"}})), server::errorCode("INVITATION_UNKNOWN"));
	EXPECT_EQ(lena.ask("invitationCodeInfo", hers).content["uid"], miraUid);
	EXPECT_EQ(refusal(lena, "invitationBindCode", hers), 0);
	EXPECT_EQ(refusal(lena, "invitationBindCode", hers), server::errorCode("INVITATION_BOUND"));
	// Lena is bound to mira by now, so mira can't take lena's code in return.
	EXPECT_EQ(refusal(mira, "invitationBindCode", own), server::errorCode("INVITATION_MUTUAL"));

	Value news = (*mira.heard("invitationUpdate"))["invitation"];
	EXPECT_EQ(news["lotteryTimes"], 1);
	const Value &tables = run->world().table("task")[run->world().table("invitation_group")[1]["taskConfigID"]];
	int aim = tables["aimParam"].toInt();
	// Sets lena's level directly and lets mira load again, as the progress of mira's task depends
	// on the level of the one she invited. One level below aimParam must give 0, aimParam itself
	// 1.
	auto progress = [&](int level) {
		run->player("lena")->lord().playerLev = level;
		mira.ask("loadData");
		return (*mira.heard("invitationSync"))["invitation"]["tasks"].at(1)["progress"].toInt();
	};
	EXPECT_EQ(progress(aim - 1), 0);
	EXPECT_EQ(progress(aim), 1) << "she has just reached it";

	Value task = Value::table({{"questID", news["tasks"].at(1)["questID"]}}); // she is of level 30
	EXPECT_EQ(refusal(mira, "invitationTaskReward", task), 0);
	EXPECT_EQ(refusal(mira, "invitationTaskReward", task), server::errorCode("INVITATION_TASK"));
	// Asking for two draws is refused as a whole and uses up none: the single draw after it still
	// succeeds and leaves 0.
	EXPECT_EQ(refusal(mira, "invitationLottery", Value::table({{"times", 2}})), server::errorCode("INVITATION_NO_DRAW"));
	EXPECT_EQ(mira.ask("invitationLottery", Value::table({{"times", 1}})).content["lotteryTimes"], 0);
}

TEST_F(FriendsServerTest, SuggestedTeamsHoldWhatTheAskingLordHas)
{
	auto entry = [](int place, const char *id, int64_t what) { return Value::table({{"posID", place}, {id, what}}); };
	constexpr int Ember = 200100001, Rime = 200100002, foreign = 200100014;
	Value asked = Value::table({{"teamType", 3}, {"star", 5}, {"faction", Value::list({1, 3})}, {"desc", "Who goes?"}});
	Value request = mira.ask("teamAssistAdd", asked).content["request"];
	// Starts from a team that holds only Ember at place 1, then sets the list under test. For
	// heroInfos this replaces Ember, for the others it is added beside her, so each refusal comes
	// from the one entry that was changed.
	auto suggest = [&](const char *list, Value entries) {
		Value team = Value::table({{"heroInfos", Value::list({entry(1, "heroID", Ember)})}});
		team.set(list, entries);
		return refusal(lena, "teamAssistInfoAdd", Value::table({{"assistID", request["assistID"]}, {"heroTeam", team}}));
	};
	int wrong = server::errorCode("TEAMASSIST_TEAM");
	EXPECT_EQ(suggest("heroInfos", Value::list({entry(1, "heroID", foreign)})), wrong);
	EXPECT_EQ(suggest("heroInfos", Value::list({entry(1, "heroID", Rime)})), wrong); // not of those elements
	EXPECT_EQ(suggest("heroInfos", Value::list({entry(6, "heroID", Ember)})), wrong);
	EXPECT_EQ(suggest("troopInfos", Value::list({entry(1, "troopUID", 2102)})), wrong);
	EXPECT_EQ(suggest("itemInfos", Value::list({entry(1, "itemID", 222010007)})), wrong); // such fights know none
	// The refused teams above don't count: three are still accepted here, and only the fourth
	// meets the limit.
	for (int left = 3; left > 0; left--)
		EXPECT_EQ(suggest("troopInfos", Value::list({entry(1, "troopUID", 1102)})), 0);
	EXPECT_EQ(suggest("troopInfos", Value::list()), server::errorCode("TEAMASSIST_ENOUGH"));
	EXPECT_NE(refusal(lena, "teamAssistTeamInfo", Value::table({{"assistID", "9000000000000000000_1"}})), 0);
	// Lena has helped with this request, yet the list of its teams is not for her; mira reads it
	// below.
	EXPECT_EQ(refusal(lena, "teamAssistTeamInfo", Value::table({{"assistID", request["assistID"]}})),
			  server::errorCode("TEAMASSIST_GONE"));
	// The same table is used again, now addressed to lena alone.
	asked.set("askedUid", lenaUid);
	Value secret = mira.ask("teamAssistAdd", asked).content["request"];
	pass(80); // two lords have an idea, too
	EXPECT_EQ(mira.ask("teamAssistTeamInfo", Value::table({{"assistID", secret["assistID"]}})).content["list"].size(), 0u)
		<< "nobody but her was asked";
	// This one is addressed to somebody else, so for lena it is as if the request didn't exist.
	asked.set("askedUid", 5);
	Value foreignSecret = mira.ask("teamAssistAdd", asked).content["request"];
	EXPECT_EQ(
		refusal(lena, "teamAssistInfoAdd", Value::table({{"assistID", foreignSecret["assistID"]}, {"heroTeam", Value::table()}})),
		server::errorCode("TEAMASSIST_GONE"));
	// Three teams of lena's and two that lords added during the 80 seconds make five. The last two
	// must come from different lords.
	Value teams = mira.ask("teamAssistTeamInfo", Value::table({{"assistID", request["assistID"]}})).content["list"];
	ASSERT_EQ(teams.size(), 5u);
	EXPECT_NE(teams.at(4)["helpUID"], teams.at(5)["helpUID"]);

	auto thanked = [&] { // once, into however many parties the team is taken over
		EXPECT_EQ(refusal(mira, "teamAssistUsed", Value::table({{"assistID", request["assistID"]}, {"helpUID", lenaUid}})), 0);
		return std::pair(run->player("lena")->resources(), run->player("lena")->items());
	};
	// The order matters: before is filled first, and only then does thanked send the request that
	// changes lena's goods. The second call below must change nothing more.
	auto before = std::pair(run->player("lena")->resources(), run->player("lena")->items()), once = thanked();
	EXPECT_NE(once, before);
	EXPECT_EQ(thanked(), once);
}

TEST_F(FriendsServerTest, NobodySaysWhatHasJustBeenSaid)
{
	for (int day = 0; day < 5; day++)
		pass(86400);
	std::vector<std::string> said;
	for (auto &[id, line] : run->world().entries("chat lang-en"))
		said.push_back(line["content"].toText());
	constexpr size_t evening = 12;
	ASSERT_GT(said.size(), evening);
	// Looks for each line among the twelve before it: for i = 20 these are 8 to 19, for i = 5 just
	// 0 to 4. The assertion above makes sure that at least one line has a full twelve before it.
	for (size_t i = 0; i < said.size(); i++)
		EXPECT_EQ(std::count(said.begin() + long(i > evening ? i - evening : 0), said.begin() + long(i), said[i]), 0) << i;
}

TEST_F(FriendsServerTest, AGeneratedLordAnswersAQuestionAndWasSeenThen)
{
	// Each line is paired with the list its answer must come from. Capitals, punctuation and other
	// scripts must not matter, and "His" must not pass for a greeting because it begins like "Hi".
	for (auto [line, kind] : {std::pair("How do I get more stamina?", "toQuestions"),
							  {"怎样获得体力？", "toQuestions"},
							  {"GUTEN ABEND! Wie geht’s?", "toGreetings"},
							  {"你好！", "toGreetings"},
							  {"His cat sleeps.", "answers"}}) {
		mira.ask("chatSend", Value::table({{"conversationType", 1}, {"targetId", "99"}, {"content", line}}));
		pass(10);
		Value answer = (*mira.heard("chatNew"))["line"]["content"];
		bool isMeant = false;
		// Any entry of the expected list will do, as the test doesn't fix which one the lord
		// picks.
		for (const Value &one : run->world().table("chat_talk")[kind].items())
			isMeant |= one == answer;
		EXPECT_TRUE(isMeant) << line << " " << answer.toText();
	}
	EXPECT_EQ(mira.ask("playeInfoGet", of(99)).content["playeInfo"]["lastLoginTime"], run->world().now());
}

// Where all speak who share a language, there is a talk before the player has said anything, and he is answered in it.
TEST_F(FriendsServerTest, WhoSpeaksInHisLanguageFindsATalkAndAnAnswer)
{
	Value german = Value::table({{"conversationType", 3}, {"targetId", "lang-de"}});
	// Asks the server anew on each call, so the sizes below show the talk as it stands at that
	// moment.
	auto lines = [&] { return mira.ask("chatHistory", german).content["lines"]; };
	mira.ask("loadData");
	mira.ask("languageClientSyn", Value::table({{"language", "de"}})); // told after the login
	pass(600);
	EXPECT_EQ(lines().size(), 3u);
	// No time passes between the two, so the talk grows from 3 lines to 3 + 2 + 1 = 6, and the
	// last one is not the player's own.
	for (const char *words : {"Hallo!", "Ist jemand da?"}) // one answer for both
		mira.ask("chatSend", Value::table({{"conversationType", 3}, {"targetId", "lang-de"}, {"content", words}}));
	pass(10);
	ASSERT_EQ(lines().size(), 6u);
	EXPECT_FALSE(lines().at(6)["isOwn"].toBool());
}
