/*
 * Plays through the screens on which something is offered: adverts, the first purchase, the
 * tailor, two events and the news from the web. It checks what the screen shows as well as what
 * the server has booked. The server can be reached into directly: a case scripts a refusal or a
 * late answer with add before the tap that sends the request, and then lets time pass with wait.
 * The last two cases need no login: one reads the config tables, the other calls the rules with
 * plain numbers.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCycleTimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdvertisementCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/FirstChargeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/GameAnnouncementCtrl.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/offers/preview.h"
#include "engine/media/Audio.h"
#include "engine/net/Http.h"
#include "server/ServerEnum.h"
#include "server/skins.h"
#include "support/Game.h"
#include "support/WebServer.h"

using engine::Value;
using game::ctrl;

namespace {

// Balances are read from the server's record and not from the screen, so a reward that is shown
// but never booked fails the comparison.
struct OffersTest : test::Game {
	server::Player &player() { return *server().player("player"); }
	int64_t crystals() { return player().count({.id = game::ResourceIDEnum::CRYSTAL}); }
	// ASSERT_TRUE leaves only this helper when the window doesn't come; the case itself goes on
	// with its next step.
	void seeReward() // and close it
	{
		ASSERT_TRUE(waitFor("GetItemViewNew"));
		wait(2);
		tapBeside();
		wait(1);
	}
};

} // namespace

TEST_F(OffersTest, AnAdvertIsWatchedToItsEndAndPays)
{
	logIn();
	wait(4); // until one has been loaded
	int64_t before = crystals();
	tapSystem(46);
	ASSERT_TRUE(waitFor("AdvertisementMainView"));
	tap("AdvertisementMainView/btnConfirm");
	ASSERT_TRUE(waitFor("AdvertFilmView"));
	// Only the music stops for the advert. The sound channel has to go on.
	EXPECT_TRUE(engine::audio().isPause(engine::Audio::bgm));
	EXPECT_FALSE(engine::audio().isPause(engine::Audio::sound)); // its buttons are heard
	wait(5);
	tap("AdvertFilmView/btnClose"); // too early: he is asked
	ASSERT_TRUE(waitFor("CommonMsgTip"));
	tap("CommonMsgTip/btnDefine");
	// Scripted while the advert still plays, so it meets the report at its end. The first report
	// gets no answer and the game has to send it again. The 45 seconds cover the rest of the
	// advert, the timeout and the repeat.
	server().add({.request = "adWatched", .isLost = true});
	wait(45); // the link is cut when nothing has come for long, and it asks again
	EXPECT_FALSE(isShown("AdvertFilmView"));
	EXPECT_GT(crystals(), before);
	// EXPECT_GT above would also hold if the repeated report had been paid twice, so the number of
	// adverts left is compared exactly.
	EXPECT_EQ(ctrl<game::AdvertisementCtrl>().getLeft(), 4);
	seeReward();
	tapSystem(46);
	wait(0.5);
	EXPECT_FALSE(isShown("AdvertisementMainView")); // not again at once
}

TEST_F(OffersTest, AnAdvertThatIsClosedEarlyOrRefusedPaysNothing)
{
	logIn();
	wait(4);
	int64_t before = crystals();
	// Opens the view directly instead of through its icon, so both runs start alike whatever the
	// icon would do at that moment.
	auto watch = [this] {
		game::gUIMgr->show("AdvertisementMainView");
		wait(0.5);
		tap("AdvertisementMainView/btnConfirm");
		wait(1);
	};
	watch();
	tap("AdvertFilmView/btnClose");
	wait(0.5);
	// btnCancel gives the advert up here, while btnDefine in the case above goes on watching.
	tap("CommonMsgTip/btnCancel");
	wait(15);
	EXPECT_FALSE(isShown("AdvertFilmView"));
	wait(20); // the pause between two taps, and another advert
	// Added only after the first run, so that it is the second adBegin that is refused.
	server().add({.request = "adBegin", .error = "AD_LIMIT"});
	watch();
	EXPECT_FALSE(isShown("AdvertFilmView"));
	// A refusal has to take the loading cover away too, or the player couldn't tap anything any
	// more.
	EXPECT_FALSE(isShown("CommonLoading"));
	EXPECT_EQ(crystals(), before);
}

TEST_F(OffersTest, TheFirstPurchaseBringsACompanionOnce)
{
	logIn();
	tapSystem(32);
	ASSERT_TRUE(waitFor("ActivityCenterView"));
	wait(1);
	tap("ActivityCenterView/btnActivity"); // its first card
	ASSERT_TRUE(waitFor("FirstChargeMainViewNew"));
	wait(1);
	tap("FirstChargeMainViewNew/btnRight");
	wait(0.5);
	tap("FirstChargeMainViewNew/btnJump");
	ASSERT_TRUE(waitFor("TradeMainView"));
	wait(1);
	// The first order gets no answer. After 21 seconds the button must work again, and the second
	// tap completes the purchase.
	server().add({.request = "payCreateOrder", .isLost = true});
	tap("TradeMainView/btnBuy");
	wait(21); // nobody answers: he may try again
	tap("TradeMainView/btnBuy");
	wait(3);
	seeReward();
	// The purchase alone only makes the reward ready. It becomes HAVE_GET_REWARD when btnGet is
	// tapped further down.
	EXPECT_EQ(ctrl<game::FirstChargeCtrl>().getRewardStatus(), game::FirstChargeStatusEnum::HAVE_REWARD);
	// Back from the store to the view it was opened from, which is still there with its btnGet.
	game::gUIMgr->navigateBack();
	wait(0.5);
	tap("FirstChargeMainViewNew/btnGet");
	wait(1);
	EXPECT_FALSE(isShown("FirstChargeMainViewNew"));
	EXPECT_EQ(ctrl<game::FirstChargeCtrl>().getRewardStatus(), game::FirstChargeStatusEnum::HAVE_GET_REWARD);
}

// A desktop of a player's. All that is sold there elsewhere isn't shown, and what only money brings is made by the tailor.
TEST_F(OffersTest, WithoutAStoreNobodyIsLedToGoods)
{
	// Both sides are closed before he logs in: the game has no method to pay with, and the server
	// has no open store.
	game::gPexToSDK->remove(game::MethodName_PayKit_purchase);
	server().world().isStoreOpen = false;
	logIn();
	tap("btnTrade");
	wait(0.5);
	EXPECT_EQ(text("PromptStationTip"), "Your people live here. They wave to you.");
	EXPECT_FALSE(isShown("btnSystem28"));
	// The first pair fixes the element type, a name and a vector of names; the braces after it are
	// read as the same type.
	for (auto [screen, offers] : {std::pair("PathProsperityMainView", std::vector{"btnBuy", "iconPayLock", "PassItemView"}),
								  {"ActivityBattlePassView", {"btnJunior", "btnSenior", "labJuniorName", "rowSenior"}}}) {
		game::gUIMgr->show(screen);
		wait(1);
		if (isShown("btnReward"))
			tap("btnReward"), wait(1);
		for (const char *offer : offers)
			EXPECT_FALSE(isShown(std::string(screen) + "/" + offer)) << offer;
		game::gUIMgr->closeByName(screen, true);
	}

	constexpr int64_t coat = 870100001, robe = 225030002, silk = 226040001;
	// The coat's materials go straight into the server's record. The wait lets the game hear of
	// them before the tailor's box is opened.
	player().give({{game::ResourceTypeEnum::ITEM, robe, 2}, {game::ResourceTypeEnum::ITEM, silk, 4}, {1, 10001, 50000}});
	wait(0.5);
	game::gUIMgr->showBox("TailorSkinHandbook", Value::table({{"skinID", coat}, {"lookID", coat}}));
	wait(0.5);
	tap("TailorSkinHandbook/btnProduce");
	wait(1);
	EXPECT_TRUE(server::hasLook(player(), coat));
}

TEST_F(OffersTest, TheEventsChestIsOpenedAndBringsAFurtherOne)
{
	// The event is started and moved on by one stage before he logs in, so the view has a running
	// event to show from the start.
	server().world().calendar().start(game::ActivityEnum::CYCLE_TIME);
	server().world().calendar().nextStage(game::ActivityEnum::CYCLE_TIME);
	logIn();
	game::gUIMgr->show("CycleTimeMainView");
	wait(1);
	tap("btnReceiveOnce"); // without points
	wait(0.5);
	EXPECT_FALSE(isShown("blockReceiveView"));
	player().give({{game::ResourceTypeEnum::CYCLE_EVENT_POINT, game::ResourceIDEnum::CYCLE_EVENT_POINT, 350}});
	wait(0.5);
	server().add({.request = "cycleTimeOpen", .error = "EVENT_OVER"});
	game::gUIMgr->closeByName("CycleTimeMainView", true);
	game::gUIMgr->show("CycleTimeMainView");
	wait(1);
	tap("btnReceiveMore");
	wait(1);
	EXPECT_FALSE(isShown("blockReceiveView")); // refused: everything can be pressed again
	EXPECT_EQ(text("labScore"), "350");
	tap("btnReceiveMore"); // three: as many as the next chest needs
	seeReward();
	wait(2);
	seeReward(); // of that chest
	EXPECT_EQ(
		ctrl<game::ActivityCycleTimeCtrl>().getCountChestIndex(1) + ctrl<game::ActivityCycleTimeCtrl>().getCountChestIndex(2), 3);
	// One opening costs 100 points: 350 less three times 100 leaves 50. The third one fills the
	// first chest, and the bar begins again at 0 of the 5 that the next chest needs.
	EXPECT_EQ(text("labScore"), "50");
	EXPECT_EQ(text("labProgress"), "0/5");
	EXPECT_FALSE(isShown("blockReceiveView"));
}

TEST_F(OffersTest, ALostLinkLeavesNoScreenWaiting)
{
	auto &calendar = server().world().calendar();
	for (int event : {game::ActivityEnum::LIMITED_TIME, game::ActivityEnum::CYCLE_TIME})
		calendar.start(event), calendar.nextStage(event);
	logIn();
	player().give({{game::ResourceTypeEnum::CYCLE_EVENT_POINT, game::ResourceIDEnum::CYCLE_EVENT_POINT, 200}});
	game::gUIMgr->show("CycleTimeMainView");
	wait(1);
	// The server handles the request at once but holds its answer back for 60 seconds. Cutting the
	// link before then means that the answer can't come the usual way, and the game has to learn
	// the result after it has connected again.
	server().add({.request = "cycleTimeOpen", .late = 60});
	tap("btnReceiveOnce");
	wait(0.5);
	// While the answer is outstanding the view is blocked. The check after the reconnect is worth
	// something only because the block was seen here.
	EXPECT_TRUE(isShown("blockReceiveView"));
	server().dropAfter(0);
	wait(10);
	seeReward(); // the answer has come after all
	EXPECT_FALSE(isShown("blockReceiveView"));
	EXPECT_EQ(text("labProgress"), "1/3"); // it was opened all the same
	EXPECT_EQ(text("labScore"), "100");
	game::gUIMgr->closeByName("CycleTimeMainView");

	// Nine logins are reported at once, so that a task of this event is done and there is
	// something to claim.
	player().happened({.what = server::DeedEnum::LOGGED_IN, .count = 9});
	game::gUIMgr->show("LimitedTimeMainView");
	wait(1);
	server().add({.request = "limitedTimeReward", .late = 60});
	tap("LimitedTimeMainView/btnReceive");
	wait(0.5);
	server().dropAfter(0);
	wait(10);
	EXPECT_FALSE(isShown("LimitedTimeMainView/btnReceive")); // claimed
	// The event ends while its view is open. The view has to change by itself, without being
	// opened again.
	calendar.finish(game::ActivityEnum::LIMITED_TIME);
	wait(1);
	EXPECT_TRUE(isShown("nodeNoTask"));
}

TEST_F(OffersTest, NewsFromTheWebOpenOnceAndLeadToNothingButWebPages)
{
	// Declared before the web server whose handler counts in it, so it outlives that handler.
	int asked = 0;
	test::WebServer web{[&](const std::string &) {
		asked++;
		return test::WebServer::ok(
			R"([{"title": "Beware", "content": "Don't tap <b>this</b>", "btnType": 3, "btnValue": "file:///etc/passwd"}])");
	}};
	// Waits until the page has been asked for and no request is running any more, and only then
	// looks for the view. The result tells whether the view came within 5 seconds.
	auto see = [&] {
		asked = 0;
		game::gSvrConfig->gameNewsPage = web.url("/news");
		logIn();
		EXPECT_TRUE(waitUntil([&] { return asked > 0 && engine::http().running() == 0; }, web));
		return waitFor("gameAnnouncementView", 5);
	};
	ASSERT_TRUE(waitFor("btnStart"));
	ASSERT_TRUE(see());
	wait(1);
	EXPECT_EQ(text("textSubTitle"), "Beware");
	EXPECT_EQ(text("txtNoticeNum"), "1/1");
	tap("gameAnnouncementView/btnConfirm");
	wait(0.5);
	// The button's address is a local file. It must not be followed, and the view stays as it was.
	EXPECT_TRUE(isShown("gameAnnouncementView"));
	for (const char *other : {"javascript:alert(1)", "HTTPS://x", "", "/etc/passwd"})
		EXPECT_FALSE(game::isWebAddress(other)) << other;
	EXPECT_TRUE(game::isWebAddress("https://example.org/news"));
	end();
	start();
	ASSERT_TRUE(waitFor("btnStart"));
	// The news are fetched again, as see checks itself, so the view stays away because they were
	// read and not because nothing came.
	EXPECT_FALSE(see()); // he has read them
}

TEST_F(OffersTest, ThePreviewTellsFirstOfWhatOpensFirst)
{
	// The map sorts by the order column, and emplace reports false when two rows claim the same
	// place. The levels read in that order may repeat but not fall: 3, 5, 5 passes, 3, 6, 5
	// doesn't.
	std::map<int, int> levels; // by their place
	for (auto [systemID, row] : game::gConfig->getClientTable("function_preview").entries()) {
		const Value opens = game::gConfig->getServerTable("unlock_config")[systemID]["unlock"].at(1);
		EXPECT_TRUE(levels.emplace(row["order"].toInt(), opens.at(2).toInt()).second) << systemID.toText();
	}
	EXPECT_TRUE(std::ranges::is_sorted(levels, {}, &std::pair<const int, int>::second));
}

TEST(OfferRulesTest, HowManyTheSecondButtonOpensAndWhereThePreviewBegins)
{
	// rest is what the next chest still needs. At a price of 100, 250 points pay for two openings,
	// too few for a rest of 3, so the button offers 10; 300 pay for exactly 3. Without a rest,
	// 19999 points still give 10 and 20000 give 50. A rest of 60 isn't offered although the points
	// would pay for it.
	struct {
		int rest;
		int64_t price, points;
		int times;
	} cases[] = {{3, 100, 250, 10}, {3, 100, 300, 3}, {0, 100, 19999, 10}, {0, 100, 20000, 50}, {60, 1, 20000, 10}};
	for (auto &one : cases)
		EXPECT_EQ(game::cycleMoreOpenTimes(one.rest, one.price, one.points), one.times) << one.rest << " " << one.points;

	using State = game::PreviewState;
	// The first flag tells that a system is new, the second that it is open. Lists in which
	// everything is open give 0, whether new or not; a single locked one is enough for another
	// start.
	constexpr State newOpen{true, true}, newLocked{true, false}, locked{false, false}, open{false, true};
	EXPECT_EQ(game::previewStart({locked, open}), 1);
	EXPECT_EQ(game::previewStart({newOpen, locked}), 1);
	EXPECT_EQ(game::previewStart({newOpen, newOpen, newOpen, locked}), 3);
	EXPECT_EQ(game::previewStart({newOpen, newLocked, locked}), 2);
	EXPECT_EQ(game::previewStart({open, open}), 0);
	EXPECT_EQ(game::previewStart({newOpen, newOpen}), 0);
}
