#include "LayoutTest.h"
#include "engine/draw/Groups.h"
#include "engine/draw/Pictures.h"
#include "engine/layout/Container.h"
#include "engine/layout/Timeline.h"
#include "engine/text/Fonts.h"
#include "engine/text/Label.h"
#include "support/Complaints.h"

TEST_F(LayoutTest, BuildsScreensOnOthers)
{
	load("box", "box\n"
				"  nodeMain center 520x280\n"
				"    title 260,250 style=bright\n"
				"    btnClose right,top\n"
				"  tip bottom+80\n");
	auto screen = load("Screen", "Screen : box\n"
								 "  nodeMain 600x400   # as in the box, but larger\n"
								 "    Node title 10,20\n"
								 "    \"New Node\" left+20,50% scale=2\n"
								 "  title opacity=10\n"
								 "  - tip\n");
	EXPECT_TRUE(said.empty()) << said[0];
	EXPECT_EQ(Size(640, 1136), screen->getContentSize());
	auto main = screen->find("nodeMain");
	EXPECT_EQ(Point(320, 568), main->getPosition());
	ASSERT_EQ(4u, main->getChildren().size());
	auto title = main->getChildren()[0];
	EXPECT_EQ(Size(120, 40), title->getContentSize());
	EXPECT_EQ(10, title->getOpacity());
	EXPECT_EQ(Color::of(0xe8b64c), title->getColor());
	EXPECT_EQ(Point(600, 400), main->find("btnClose")->getPosition());
	EXPECT_EQ(Point(20, 200), main->find("New Node")->getPosition());
	EXPECT_FALSE(screen->find("tip"));
	EXPECT_TRUE(loadLayout("box")->find("tip"));
	EXPECT_FALSE(loadLayout("nowhere"));

	// whoever places it counts from its lower left corner, unless it says otherwise
	EXPECT_EQ(Point(0, 0), screen->getAnchorPoint());
	EXPECT_EQ(Point(0.5, 0), load("house", "house 170x130 anchor=bottom\n")->getAnchorPoint());

	// sizes change: what is aligned follows at once, copies too
	auto copy = screen->clone();
	for (auto &root : {screen, copy}) {
		root->setContentSize(800, 1000);
		EXPECT_EQ(Point(400, 500), root->find("nodeMain")->getPosition());
		root->find("nodeMain")->setContentSize(300, 100);
		EXPECT_EQ(Point(300, 100), root->find("btnClose")->getPosition());
		root->find("btnClose")->setPosition(5, 5); // moved by the game: only asking for it brings it back
		root->find("nodeMain")->setContentSize(310, 100);
		EXPECT_EQ(Point(5, 5), root->find("btnClose")->getPosition());
		auto manager = root->find<WidgetManager>("_widgetManager");
		ASSERT_TRUE(manager);
		manager->align();
		EXPECT_EQ(Point(310, 100), root->find("btnClose")->getPosition());

		// one that comes at run time, 20 from the right and a tenth of the height from the bottom
		root->setContentSize(800, 1000);
		auto button = make<Node>();
		button->setContentSize(50, 30);
		root->addChild(button);
		Alignment rule;
		rule.x = {.to = Alignment::To::high, .high = {20}};
		rule.y = {.to = Alignment::To::low, .low = {0.1, true}};
		manager->add(*button, rule);
		EXPECT_EQ(Rect(730, 100, 50, 30), button->box());
		button->setPositionX(button->getPositionX() + 1e-9); // it has slid in
		root->setContentSize(700, 800);
		EXPECT_EQ(Rect(630, 80, 50, 30), button->box());

		// one that grows out of nothing to fill it, also when sizes change meanwhile
		rule.x = rule.y = {.to = Alignment::To::both};
		button->setScaleY(0);
		manager->add(*button, rule);
		root->setContentSize(700, 900);
		button->setScaleY(1);
		EXPECT_EQ(Rect(0, 0, 700, 900), button->box());
	}
}

TEST_F(LayoutTest, RenderGroupsHaveNumbersOrNames)
{
	director.groups().name("guide", 9999);
	auto root = load("groups", "groups\n"
							   "  Node a group=battle_bg_03\n"
							   "  Node b groupAnchor=battle_bg_03\n"
							   "  Node c group=guide\n"
							   "  Node d group=7\n");
	EXPECT_TRUE(said.empty()) << said[0];
	auto group = [&](const char *name) { return root->find(name)->getGroupID(); };
	EXPECT_EQ(group("a"), group("b"));
	EXPECT_GT(group("a"), 9999);
	EXPECT_EQ(group("c"), 9999);
	EXPECT_EQ(group("d"), 7);
}

TEST_F(LayoutTest, TextsFindTheirHeight)
{
	auto root =
		load("texts", "texts 400x400\n"
					  "  Label one left+10,top 200x text=\"a text that is longer than its two hundred points\" size=20\n"
					  "  Label two center fill-200x text=\"a text that is longer than its two hundred points\" size=20\n");
	auto one = root->find("one"), two = root->find("two");
	EXPECT_GT(one->getContentSize().height, 50);
	EXPECT_EQ(one->getContentSize(), two->getContentSize());
	EXPECT_EQ(400, one->box().top());
	root->setContentSize(900, 400);
	EXPECT_LT(two->getContentSize().height, 40);
}

TEST_F(LayoutTest, TextsAreFoundByTheirNumberOrName)
{
	layouts.texts = [](const Value &id) { return (id.isWhole() ? "number " : "name ") + id.toText(); };
	auto box = load("Texts", "Texts\n"
							 "  Label byNumber text=@870013\n"
							 "  Label byName text=@hunt_quick_2\n"
							 "  Label plain text=@\n");
	EXPECT_EQ(box->find<Label>("byNumber")->getString(), "number 870013");
	EXPECT_EQ(box->find<Label>("byName")->getString(), "name hunt_quick_2");
	EXPECT_EQ(box->find<Label>("plain")->getString(), "@");
	EXPECT_TRUE(said.empty());
}

TEST_F(LayoutTest, SeveralSmallLayoutsShareAFileAndServePatternsOfNames)
{
	files.write(packaged + "layouts/fx/effects.layouts", "fxRing 100x100\n"
														 "  nodeAni center tag=1\n"
														 "    $name\n"
														 "  @$name 30\n"
														 "    . x 0=0 30=9\n"
														 "    event 25=Next\n"
														 "effect_*,lone : fxRing\n"
														 "effect_*_hit : fxRing\n"
														 "  nodeAni tag=2\n"
														 "  @$name\n"
														 "    event 10=Hit\n");
	for (auto [name, tag, event] : {std::tuple("lone", 1, 25), {"effect_ice", 1, 25}, {"effect_ice_hit", 2, 10}}) {
		auto effect = loadLayout(name);
		ASSERT_TRUE(effect) << name;
		EXPECT_EQ(name, effect->getName());
		EXPECT_EQ(tag, effect->find("nodeAni")->getTag()) << name;
		auto &clip = effect->find<AnimationManager>("_animationManager")->getAnimation(name)->clip();
		EXPECT_TRUE(effect->find<AnimationManager>("_animationManager")->getAnimation("any other"));
		ASSERT_EQ(1u, clip.events.size());
		EXPECT_EQ(event, clip.events[0].frame);
		EXPECT_EQ(1u, clip.tracks.size());
	}
	EXPECT_EQ("", layouts.path("effort"));
	EXPECT_TRUE(layouts.path("effect_ice").ends_with("layouts/fx/effect_ice.layout"));
	EXPECT_TRUE(loadLayout(layouts.path("effect_ice")));
}

TEST_F(LayoutTest, AllLayoutsOfTheGameCanBeBuilt)
{
	FileUtils game(folder.path + "game", {FileUtils::defaultPackagedPath()});
	Layouts all;
	director.pictures().setRecipe([](const std::string &) { return Art{Pixels(64, 64), 1, {}}; }); // their look is no matter here
	for (auto &name : all.names())
		EXPECT_TRUE(all.load(name)) << name;
	for (auto name : {"effect_ui_common_reward_01", "defenderJoinIn_fire", "energyRelease"}) // waited for by their events
		EXPECT_TRUE(all.load(name)->find<AnimationManager>("_animationManager")->getAnimation("any")) << name;
	for (auto &line : said)
		ADD_FAILURE() << line;
}

TEST_F(LayoutTest, NamesTheLineOfEachFaultAndBuildsTheRest)
{
	test::expectComplaint("Bad.layout");
	auto screen = load("Bad", "Bad : gone\n"
							  "  Buton btnOk 10,10\n"
							  "    inner 5,5 opacity=much\n"
							  "  Node a text=\"open\n"
							  "  b style=none colour=red\n"
							  "  c 10 color=12\n"
							  "  d : Bad\n"
							  "  - e\n");
	EXPECT_EQ(Point(10, 10), screen->find("btnOk")->getPosition());
	EXPECT_TRUE(screen->find("inner"));
	std::vector<std::string> lines{":4: a quotation mark",
								   ":1: there is no layout",
								   ":2: there is no kind \"Buton\"",
								   ":3: opacity: \"much\" is no number",
								   ":4: a Node has no \"text\"",
								   ":5: there is no style",
								   ":5: a Node has no \"colour\"",
								   ":6: a Node has no \"10\"",
								   ":6: color:",
								   "stands on itself",
								   ":7: there is no layout",
								   ":8: there is no \"e\""};
	ASSERT_EQ(lines.size(), said.size()) << said.back();
	for (size_t i = 0; i < lines.size(); i++)
		EXPECT_NE(said[i].npos, said[i].find(lines[i])) << said[i] << " / " << lines[i];
}

TEST_F(LayoutTest, StandsTheOtherWayRoundWhereTheLanguageRunsFromTheRight)
{
	fonts().setLanguage("ar");
	auto screen = load("Screen", "Screen 640x400\n"
								 "  edge left+20,top-10 100x40\n"
								 "  share 25%,50% 100x40\n"
								 "  fixed 100,50 40x40 anchor=left,bottom\n"
								 "  Row row 100,200 200x40 gap=10\n"
								 "    first 30x30\n"
								 "    second 50x30\n"
								 "  Label text 320,100 200x align=left text=abc\n"
								 "  arrow 20,20 turns\n"
								 "  asWritten 100,100 200x200 mirrored=no\n"
								 "    inside 30,30\n");
	auto box = [&](const char *name) { return screen->find(name)->box(); };
	EXPECT_EQ(520, box("edge").x);
	EXPECT_EQ(480 - 50, box("share").x);
	EXPECT_EQ(500, box("fixed").x);
	forceDoLayout(*screen);
	EXPECT_GT(box("first").x, box("second").x);
	EXPECT_EQ(HAlign::right, screen->find<Label>("text")->getDefinition().hAlign);
	EXPECT_EQ(-1, screen->find("arrow")->getScaleX());
	EXPECT_EQ(30, screen->find("inside")->getPositionX());
}
