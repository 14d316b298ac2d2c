/*
 * Checks the services around the game: cards fetched from a web page, the box that asks for a
 * rating, the present after a merger and the choice of the page on which to rate. SetUp logs in
 * before every case, so the addresses in gSvrConfig are set only afterwards and have to be read
 * when they are needed.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/CommentCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/CommunityCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/KelRewardCtrl.h"
#include "app/game/service/ratingPage.h"
#include "engine/draw/Png.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"
#include "support/WebServer.h"

using namespace game;

namespace {

struct ServiceTest : test::Game {
	void SetUp() override { logIn(); }
	server::Player &player() { return *server().player("player"); }
};

} // namespace

TEST_F(ServiceTest, CardsComeFromTheWebOnceAndStay)
{
	// Any path without /cards is answered with a small picture. The one card carries a file
	// address and a script address, neither of which may reach the list.
	test::WebServer web{[](const std::string &request) {
		if (request.find("/cards") == std::string::npos)
			return test::WebServer::ok(engine::writePng(engine::Pixels(60, 30)));
		return test::WebServer::ok(
			R"j([{"index": 7, "pic_url": "file:///etc/passwd", "new_type": 1, "op_time": 5, "text": {"title": "Fresh", "jump_url": "javascript:alert(1)"}}])j");
	}};
	gUIMgr->show("CommunityMainView");
	wait(0.5);
	EXPECT_TRUE(isShown("CommunityMainView/btnGo")) << "without a page the game has its own";
	gUIMgr->closeByName("CommunityMainView", true);

	gSvrConfig->communityCardsAddr = web.url("/cards");
	gUIMgr->show("CommunityMainView");
	EXPECT_TRUE(waitUntil([&] { return text("CommunityMainView/labTitle") == "Fresh"; }, web));
	auto cards = ctrl<CommunityCtrl>().getList();
	ASSERT_EQ(cards.size(), 1u);
	// The two are joined, so the sum is empty only if both addresses were dropped. The card itself
	// stays, with its title.
	EXPECT_EQ(cards[0].pic_url + cards[0].jump_url, "") << "only web pages are opened";
	EXPECT_TRUE(isShown("CommunityMainView/nodeNew"));
	tap("CommunityMainView/btnGo");
	EXPECT_FALSE(isShown("CommunityMainView/nodeNew"));
	gUIMgr->closeByName("CommunityMainView", true);
	EXPECT_EQ(ctrl<CommunityCtrl>().getInitList().at(0).title, "Fresh") << "those of the last visit";
}

TEST_F(ServiceTest, ARatingIsToldOnceHoweverTheBoxCloses)
{
	// The refusal comes first because rated isn't reset between the rounds; only isAsked is, so
	// that each round has to report anew.
	for (bool rates : {false, true}) {
		gUIMgr->showBox("CommentView");
		wait(1);
		// A tap beside the box must not close it. Only its two buttons do, and each of them tells
		// the server.
		tapBeside();
		EXPECT_TRUE(isShown("CommentView"));
		player().state("commentSync").set("isAsked", false);
		tap(rates ? "btnRate" : "CommentView/btnClose");
		wait(1);
		EXPECT_FALSE(isShown("CommentView"));
		EXPECT_EQ(player().state("commentSync")["rated"], rates);
		EXPECT_TRUE(player().state("commentSync")["isAsked"]);
	}
}

TEST_F(ServiceTest, OnlyWhoHasMovedHereGetsTheMergersPresentAndOnce)
{
	int64_t before = player().count({.id = ResourceIDEnum::CRYSTAL});
	// Asks through the controller and not through the window, so the request also goes out when
	// there is nothing to claim and the server has to refuse it.
	auto claim = [this] {
		ctrl<KelRewardCtrl>().reqGetKelReward();
		wait(0.5);
		return player().count({.id = ResourceIDEnum::CRYSTAL});
	};
	EXPECT_EQ(claim(), before);
	EXPECT_EQ(server::obey(server(), "mergeAccount"), "");
	wait(3);
	EXPECT_TRUE(isShown("consolidateServersReward")) << "it comes by itself";
	EXPECT_EQ(claim(), before + 500);
	EXPECT_EQ(claim(), before + 500);
}

TEST_F(ServiceTest, OlderPhonesRateOnThePageWithAllReviews)
{
	gSvrConfig->ratingPage = "https://write";
	gSvrConfig->reviewsPage = "https://all";
	// 11.0 and 12.4.1 get the page for writing. 10.3.4 below them, 13 above them and an unknown
	// system get the one with all reviews.
	for (auto [system, page] : {std::pair("10.3.4", "https://all"),
								{"11.0", "https://write"},
								{"12.4.1", "https://write"},
								{"13", "https://all"},
								{"", "https://all"}})
		EXPECT_EQ(ratingPage(true, system), page) << system;
	// With false the version no longer counts: 12.4 lies between two that get the page for
	// writing, yet the download address comes back.
	EXPECT_EQ(ratingPage(false, "12.4"), gSDKMgr->getDownloadURL());
}
