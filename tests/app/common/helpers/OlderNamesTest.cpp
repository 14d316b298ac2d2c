#include "app/common/helpers/olderNames.h"
#include "app/common/helpers/labelEffects.h"
#include "app/common/helpers/lookup.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/helpers/olderTools.h"
#include "app/common/helpers/screenFitting.h"
#include "app/common/helpers/textPieces.h"
#include "app/common/ui/LoadedImages.h"
#include "app/common/ui/olderUtil.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/lists/scrollContainers.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "support/Screens.h"
#include "support/WebServer.h"
#include "support/until.h"

using namespace game;
using Texts = std::vector<std::string>;

namespace {

struct OlderNamesTest : test::Screens {
	Ref<Node> add(const std::string &name, Size size, Point at = {})
	{
		auto node = engine::make<Node>();
		node->setContentSize(size);
		node->setPosition(at);
		scene.addChild(node, 0, name);
		return node;
	}
	Node &scene = engine::director().scene();
};

} // namespace

TEST_F(OlderNamesTest, TextsAndListsAreCutAsTheyAlwaysWere)
{
	EXPECT_EQ(ZadaDStringSplit("a__b", "_"), (Texts{"a", "", "b"}));
	EXPECT_EQ(ZadaDStringsSplit("a,b,", ","), (Texts{"a", "b", ""}));
	EXPECT_FALSE(ZadaDStringsSplit("a", ""));
	using Numbers = std::vector<int>;
	EXPECT_EQ(ZadaDRemoveTableEx(Numbers{1, 2, 3}, 2), (Numbers{1, 3}));
	EXPECT_EQ(ZadaDRemoveTableEx(Numbers{1, 2, 3}), (Numbers{1, 2}));
	EXPECT_EQ(ZadaDRemoveTableEx(Numbers{1, 2, 3}, 5).size(), 3u);
	EXPECT_EQ(mathBit::xorOp(5, 3), 6);
	EXPECT_EQ(mathBit::rShiftOp(5, 1), 2);
	for (double number : ZadaDGetRandNum(20, 3, 5)) {
		EXPECT_GE(number, 3);
		EXPECT_LE(number, 5);
	}
	EXPECT_EQ(ZadaDUrlEncode("a b_c~"), "a+b%5Fc%7E");
	EXPECT_EQ(ZadaDHtmlTextSplit("a%{s}b").size(), 3u);

	EXPECT_EQ(StringUtil::parseToSignThousandsFormat(1234567), "+1,234,567");
	EXPECT_EQ(StringUtil::parseToSignNumber(15.5), "+15");
	EXPECT_EQ(TimeUtil::parseSecondToDHMS(90061), (TimeUtil::Duration{"00", "01", "01", "01", "01"}));
	EXPECT_EQ(TimeUtil::parseSecondToDHM(61).min, "02");
	EXPECT_EQ(TimeUtil::weekDay(3 * 86400), 7); // 1970 began on a Thursday
	EXPECT_EQ(RandomUtil::getRanomByWeight(Texts{"a", "b"}, {0, 5}), "b");
	EXPECT_FALSE(RandomUtil::getRanomIndexByWeight({0, 0}));
}

TEST_F(OlderNamesTest, NodesAreFoundAndFitted)
{
	auto screen = add("screen", {640, 960}), layout = make<Node>(), top = make<Node>(), wide = make<Node>();
	screen->addChild(layout, 1, "ccsView");
	layout->addChild(top, 0, "Top_arrow");
	layout->addChild(wide, 0, "ySize_bar");
	top->setPosition(0, 900);
	EXPECT_EQ(ZadaDGetCSBFather(screen), layout);
	EXPECT_EQ(ZadaDGetChildByName(screen, "Top_arrow"), top);
	EXPECT_FALSE(ZadaDGetChildByName(screen, "Top_arrow", true));
	EXPECT_FALSE(ZadaDGetChildByName({}, "Top_arrow"));
	double delta = ZadaDGetDeltaFitHeight();
	ASSERT_GT(delta, 0);
	ZadaDDeviceFitOffset(*screen);
	EXPECT_EQ(top->getPositionY(), 900 + delta);
	EXPECT_EQ(wide->getContentSize().width, delta);
	for (auto [name, bar] : {std::pair("BagView", 0.0), {"testOlderNames", RECHARGE_AD_HEIGHT}}) {
		top->setPositionY(900);
		wide->setContentSize(100, 0);
		ZadaDDeviceFitOffset(*screen, name);
		EXPECT_EQ(top->getPositionY(), 900 + delta - bar);
		EXPECT_EQ(wide->getContentSize().width, 100 + delta - bar);
		ASSERT_EQ(bool(screen->has<BelowAdvert>()), bar > 0);
	}
	EXPECT_EQ(screen->has<BelowAdvert>()->isADShow.menuID, 1);

	engine::director().setScreen({640, 1136}, {.top = 44});
	auto bar = add("bar", {100, 100}, {0, 500});
	bar->setAnchorPoint({0.5, 0.5});
	UIUtil::iPhoneXToTop(*bar);
	EXPECT_EQ(bar->getContentSize().height, 144);
	EXPECT_EQ(bar->getPositionY(), 522);
}

TEST_F(OlderNamesTest, NodesStandInScrollViews)
{
	auto nodes = [](int count) {
		NodeList items;
		for (int i = 0; i < count; i++) {
			items.push_back(make<Node>());
			items.back()->setContentSize(100, 50);
		}
		return items;
	};
	NodeList items = nodes(5);
	auto grid = ZadaDCreateScrollGrid({.size = {300, 100}, .cell = {100, 50}, .perLine = 3}, items);
	EXPECT_EQ(items[4]->getPosition(), Point(150, 25));
	EXPECT_EQ(ZadaDCreateHorizontalScrollGrid({.size = {300, 100}, .cell = {100, 50}}, nodes(5))->getInnerContainerSize().width,
			  500);

	NodeList wheel = nodes(5);
	auto turning = ZadaDCreateTransverseScrollView(wheel, {300, 50}, 100); // the second one stands in the middle
	scene.addChild(turning);
	wait(0.1);
	double left = turning->toNode(wheel[1]->toWorld({})).x;
	EXPECT_NEAR(left, 100, 1);
}

TEST_F(OlderNamesTest, LabelsGetLinesAndRoll)
{
	auto label = make<Label>("abc", 20.0, "fixed");
	scene.addChild(label, 0, "labOld");
	auto line = ZadaDDrawTextUnderLine(*label);
	EXPECT_EQ(ZadaDDrawTextUnderLine(*label, {.width = 3}), line);
	ZadaDHideTextUnderLine(*label);
	EXPECT_FALSE(line->isVisible());
	ZadaDHideTextUnderLine(*label, true);
	EXPECT_TRUE(label->getChildren().empty());

	ZadaDShowOutlLine(*label, {255, 0, 0}, 2);
	auto other = TextUtil::change2GroupLabel(*label, "def");
	EXPECT_EQ(scene.childByName("labOld"), other);
	EXPECT_EQ(other->getDefinition().style.outline.width, 2);
	EXPECT_EQ(other->getString(), "def");

	bool isOver = false;
	UIUtil::playLabelAddAction({.labNode = other, .numTo = 1000, .rollTime = 2, .finishFunc = [&] { isOver = true; }});
	wait(1);
	int half = std::stoi(other->getString());
	EXPECT_GT(half, 300);
	EXPECT_LT(half, 700);
	UIUtil::stopLabelAddAction();
	EXPECT_EQ(other->getString(), "1000");
	EXPECT_TRUE(isOver);
	isOver = false;
	UIUtil::playLabelAddAction({.labNode = other, .numTo = 1000, .finishFunc = [&] { isOver = true; }});
	wait(0.1);
	other->removeFromParent();
	wait(0.1);
	EXPECT_TRUE(isOver) << "nobody sees it any more";
}

TEST_F(OlderNamesTest, TheLastUserOfASheetTakesItAway)
{
	auto &pictures = engine::director().pictures();
	engine::savePng("album.png", engine::Pixels(4, 4));
	engine::files().write("album.plist", R"(<plist version="1.0"><dict><key>frames</key><dict><key>photo.png</key><dict>
		<key>frame</key><string>{{0,0},{2,2}}</string><key>rotated</key><false/></dict></dict></dict></plist>)");
	auto one = add("one", {}), two = add("two", {});
	int loaded = 0;
	for (auto &node : {one, two})
		node->as<LoadedImages>()->loadImages({"album"}, [&] { loaded++; });
	wait(0.1);
	EXPECT_EQ(loaded, 2);
	EXPECT_EQ(gImageManager->getUses("album"), 2);
	one->removeFromParent();
	EXPECT_TRUE(pictures.loadedFrame("photo.png"));
	two->removeFromParent();
	EXPECT_FALSE(pictures.loadedFrame("photo.png"));
}

// Each platform has its own names for a function, and its own way to take arguments.
TEST_F(OlderNamesTest, AFunctionOfThePlatformIsCalledAsItIsKnownThere)
{
	std::string heard;
	device().native = [&](const std::string &name, const std::string &method, const Value &arguments) {
		heard = name + "." + method + " " + Json::encode(arguments);
		return DeviceFacts::Native{true, 7};
	};
	StaticMethod method{
		.className = "Notice", .methodName = "add", .methodName_ios = "addByName", .argsOrder = {"text", "delay"}};
	Value named = Value::table({{"delay", 5}, {"text", "Ripe"}});
	struct {
		const char *platform;
		Value arguments;
		std::string heard;
	} cases[] = {{"android", named, R"(Notice.add ["Ripe",5])"},
				 {"android", Value::table({{"any", 3}}), "Notice.add [3]"},
				 {"android", Value::list({1, 2}), "Notice.add [1,2]"},
				 {"ios", Value::table({{"any", 3}}), R"(Notice.addByName {"any":3})"},
				 {"desktop", named, ""}};
	for (auto &one : cases) {
		heard.clear();
		device().platform = one.platform;
		EXPECT_EQ(callStaticMethod(one.arguments, method).ok, !one.heard.empty());
		EXPECT_EQ(heard, one.heard) << one.platform;
	}
	device().native = {};
}

TEST_F(OlderNamesTest, TheWebAnswersWithValuesOrReasons)
{
	test::WebServer web([](const std::string &request) {
		bool isKnown = request.starts_with("GET /country ");
		return test::WebServer::ok("  {\"country\": \"QX\"}\n", isKnown ? "200 OK" : "404 Not Found");
	});
	Value answer, error;
	auto ask = [&](const std::string &page) {
		answer = error = {};
		ZadaDHttpRequest(*gUIMgr, {.url = web.url(page),
								   .onSuccess = [&](const Value &got) { answer = got; },
								   .onError = [&](const Value &why) { error = why; }});
		auto isOver = [&] { return !answer.isNothing() || !error.isNothing(); };
		EXPECT_TRUE(test::until(isOver, [&] { web.poll(), wait(0.001); }));
	};
	ask("/country");
	EXPECT_EQ(answer["country"], "QX");
	ask("/nowhere");
	EXPECT_EQ(error, 404);
	EXPECT_TRUE(answer.isNothing());
}
