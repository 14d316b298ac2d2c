/*
 * Covers events that open and close, goods bought in the store, and the report on an offer that is
 * looked at. The server's calendar starts and ends the event, and the client's button has to
 * follow. A purchase goes through the store's verdict first and the delivery later, so the tests
 * look at both moments. The report goes to a small web server inside the test, which keeps the
 * request so that its signature can be worked out again.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/files/Codes.h"
#include "server/ActivityEnum.h"
#include "server/World.h"
#include "support/Game.h"
#include "support/WebServer.h"

using engine::Value;
using game::ctrl;

namespace {

struct EventsAndGoodsTest : test::Game {
	server::Calendar &calendar() { return server().world().calendar(); }
};
constexpr int titan = 920700001;

} // namespace

TEST_F(EventsAndGoodsTest, AnEventsButtonComesAndGoesWithIt)
{
	// Ended before the login, so that the test begins alike whether or not the event runs today.
	calendar().finish(titan);                                          // whatever the day
	// Only the row of system 39 is tied to the event, in group 3. The others lose their activity,
	// so no other event can move the buttons.
	for (Value row : game::gConfig->getClientTable("main_ui").items()) // shared; the academy stands for a feature's screen
		row.set("activityID", row["systemID"] == 39 ? Value(titan) : Value()),
			row.set("group", row["systemID"] == 39 ? Value(3) : row["group"]);
	logIn();
	auto &center = ctrl<game::ActivityCenterCtrl>();
	EXPECT_FALSE(center.getActivity(titan));
	EXPECT_FALSE(isShown("btnSystem39"));
	EXPECT_GE(center.getActivityList().size(), 7u);

	calendar().start(titan);
	wait(0.5);
	EXPECT_EQ(center.getActivityByType(game::ActivityTypeEnum::MYTH_BOSS).getStageCurrent(), 1);
	// The day on which a stage begins counts as day 1, not 0.
	EXPECT_EQ(center.getActivity(titan).getPassDay(1), 1);
	EXPECT_TRUE(isShown("btnSystem39"));
	calendar().nextStage(titan);
	wait(0.5);
	EXPECT_TRUE(center.getActivity(titan).isOpen(2));
	calendar().finish(titan);
	wait(0.5);
	EXPECT_TRUE(center.getActivity(titan).isEnd());
	EXPECT_FALSE(isShown("btnSystem39"));
}

TEST_F(EventsAndGoodsTest, GoodsArePaidInTheStoreAndDeliveredOnce)
{
	constexpr int64_t welcomePack = 770101;
	logIn();
	auto &diamond = ctrl<game::DiamondCtrl>();
	auto price = game::gGameSDK->getProductPricrInfo(1001);
	EXPECT_EQ(price.text, "$0.99");
	EXPECT_EQ(price.number, 0.99);
	// The currency is what stands before the first digit, so "4,99 EUR" has none and "free" is all
	// currency with the number 0. A last separator with two digits behind it marks the decimals:
	// "1.299,99" is 1299.99. With three behind it, it only groups: "1,00,000" is 100000.
	struct {
		const char *text, *currency;
		double number;
	} prices[] = {{"US$1,299.99", "US$", 1299.99},
				  {"4,99 EUR", "", 4.99},
				  {"Fr. 1.299,99", "Fr. ", 1299.99},
				  {"Rs 1,00,000", "Rs ", 100000},
				  {"free", "free", 0}};
	for (auto &one : prices) {
		auto read = game::gGameSDK->getProductPricrInfo(0, one.text);
		EXPECT_EQ(read.text, one.text);
		EXPECT_EQ(read.currency, one.currency);
		EXPECT_EQ(read.number, one.number) << one.text;
	}
	std::vector<int> verdicts;
	// Keeps the verdicts in the order they come: 0 for a purchase that was paid, -1 for one that
	// was refused.
	game::listen(diamond, "MESSAGE_TRADE_SDK_PURCHASE_RESULT",
				 [&](const Value &message) { verdicts.push_back(message["purchaseState"].toInt()); });
	diamond.buy(welcomePack);
	wait(1);
	EXPECT_EQ(verdicts, std::vector<int>{0});
	EXPECT_EQ(server().player("player")->count({3}), 5000); // paid, and on its way
	// The goods are still on their way, so this gets a tip and no verdict. That is why only two
	// verdicts stand at the end for three calls.
	diamond.buy(welcomePack);
	wait(0.2);
	EXPECT_EQ(text("PromptStationTip"), "You have paid for it. It is on its way.");
	ASSERT_TRUE(waitFor("GetItemViewNew"));
	EXPECT_EQ(server().player("player")->count({3}), 5100);
	EXPECT_TRUE(diamond.isGiftBuyFull(welcomePack));
	diamond.buy(welcomePack); // only one for each player
	wait(5);
	EXPECT_EQ(verdicts, (std::vector<int>{0, -1}));
	// Still one pack's worth: 5000 + 100, although buy() was called three times.
	EXPECT_EQ(server().player("player")->count({3}), 5100);
}

TEST_F(EventsAndGoodsTest, TheMakerLearnsSignedlyWhichOfferIsLookedAt)
{
	logIn();
	std::string report;
	test::WebServer web{[&](const std::string &request) { return report = request, test::WebServer::ok(""); }};
	// Address and key have to be set before the box is shown, as showing it is what sends the
	// report.
	game::gSvrConfig->offerReportAddr = web.url("/offers");
	game::gSvrConfig->offerReportKey = "a secret of both";
	game::gUIMgr->showBox("SubscribeNewMainView");
	// The web server is handed over so that it can answer while the game waits.
	EXPECT_TRUE(waitUntil([&] { return !report.empty(); }, web));
	std::string all;
	// Cuts one field out of the form: it starts after the blank line below its name and ends at
	// the next line break.
	auto value = [&](const std::string &name) {
		std::string head = "name=\"" + name + "\"\r\n\r\n";
		size_t from = report.find(head) + head.size();
		return report.substr(from, report.find("\r\n", from) - from);
	};
	// The signature is made of the values alone, in alphabetical order of their names and with
	// nothing between them, and the key comes last. Another order gives another sum.
	for (const char *name : {"click", "createtime", "game", "gid", "level", "platform", "serverid", "uid", "usercenterid"})
		all += value(name);
	EXPECT_EQ(value("gid"), "780001");
	EXPECT_EQ(value("sign"), engine::md5(all + "a secret of both"));
}
