#include "app/common/ConfigManager.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/lookup.h"
#include "app/common/helpers/rows.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/i18n.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/widget/ImageView.h"
#include "support/Complaints.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct FittingTest : test::Screens {
	FittingTest() { scene.addChild(label); }
	static double width(const std::string &text) { return engine::make<engine::Label>(text, 20, "fixed")->getTextSize().width; }
	Ref<Node> add(double nodeWidth, double x = 0)
	{
		auto node = engine::make<Node>();
		node->setContentSize(nodeWidth, 10);
		node->setAnchorPoint({0.5, 0.5});
		node->setPosition(x, 0);
		scene.addChild(node);
		return node;
	}
	static std::vector<double> xs(const NodeList &nodes)
	{
		std::vector<double> all;
		for (auto &node : nodes)
			all.push_back(node->getPositionX());
		return all;
	}

	Node &scene = engine::director().scene();
	Ref<engine::Label> label = engine::make<engine::Label>("", 20, "fixed"); // each letter as wide as any other
};

} // namespace

TEST_F(FittingTest, LongTextsAreCut)
{
	double letter = width("a");
	auto whole = ZadaDConvertOmissionText(*label, letter * 10, "abcdefghij", 0);
	EXPECT_EQ(whole.text, "abcdefghij");
	EXPECT_FALSE(whole.isCut);
	auto cut = ZadaDConvertOmissionText(*label, letter * 9, "abcdefghij", 0);
	EXPECT_EQ(cut.text, "abcdefg..."); // the first that is too wide
	EXPECT_TRUE(cut.isCut);
	EXPECT_EQ(label->getString(), cut.text);
	EXPECT_EQ(ZadaDConvertOmissionText(*label, letter * 9, "éèêëéèêëéèêë", -letter).text, "éèêëéè...");
	EXPECT_EQ(ZadaDConvertOmissionText(*label, letter * 2, "abcdefghij").text, "...");
	EXPECT_EQ(ZadaDConvertOmissionText(*label, letter * 5, "").text, "...");

	EXPECT_EQ(ZadaDConvertOmissionHtmlText(*label, "<b>abc</b>def", letter * 4.5), "<b>abc</b>d..."); // markup to come
	label->setHtml(true);
	EXPECT_EQ(ZadaDConvertOmissionHtmlText(*label, "<b>abc</b>def", letter * 4.5), "<b>abc</b>d...");
	EXPECT_EQ(ZadaDConvertOmissionHtmlText(*label, "<b>abc</b>", letter * 4), "<b>abc</b>");
	EXPECT_EQ(ZadaDConvertOmissionHtmlText(*label, "abc", 1), "...");
	label->setHtml(false);

	label->setDimensions(letter * 10, 0);
	std::string tale = "one two three four five six seven eight nine ten";
	double line = width("a") > 0 ? engine::make<engine::Label>("a", 20, "fixed")->getTextSize().height : 0;
	auto lines = ZadaDConvertOmissionTextHeight(*label, line * 3.1, tale, 0);
	EXPECT_TRUE(lines.isCut);
	EXPECT_EQ(label->getLineCount(), 3);
}

TEST_F(FittingTest, LabelsTakeTheRoomTheyNeed)
{
	label->setString("one two three");
	double letter = width("a"), line = label->getContentSize().height;
	EXPECT_NEAR(ZadaDGetAutoHeightLabel(*label, letter * 7.5), line * 2, line / 2);
	EXPECT_DOUBLE_EQ(label->getContentSize().width, letter * 7.5);
	EXPECT_NEAR(ZadaDGetTextLen(*label), letter * 13, 1);
	EXPECT_NEAR(ZadaDGetAutoHeightLabelNew(*label, 900).width, letter * 13, 1);
	ZadaDSetTextWidthHeight(*label, {letter * 5, line});
	EXPECT_LT(label->getShrink(), 1);
	ZadaDGetLabelWithFont(*label, {"20_ZENGYI", "23_JINGSHI"}, letter * 7.5);
	EXPECT_EQ(label->getFontModelName(), "23_JINGSHI");
	EXPECT_EQ(label->getLineCount(), 2);

	auto plain = engine::make<engine::Label>("Donaudampfschifffahrtsgesellschaft", 20, "fixed");
	ZadaDGetLabelWithFont(*plain, {"NONE"}, letter * 10);
	EXPECT_LT(plain->getFontSize(), 20);
	plain->setString("ship");
	ZadaDGetLabelWithFont(*plain, {"NONE"}, letter * 10);
	EXPECT_EQ(plain->getFontSize(), 20);
}

TEST_F(FittingTest, TextsAppearAndAreJudged)
{
	std::string heard;
	ZadaDTalkModelShowText(*label, "old", 3, [&] { heard += "old"; });
	ZadaDTalkModelShowText(*label, "éa", 3, [&] { heard += "."; });
	for (int i = 0; i < 7; i++) {
		engine::director().frame(0.01);
		heard += label->getString() + "|";
	}
	EXPECT_EQ(heard, "||é|é|é|éa|.éa|");

	ZadaDStandardRatioLabel(*label, {.num1 = 3, .num2 = 10, .defaultCompareColor = true});
	EXPECT_EQ(label->getString(), "<font color=\"#d24646\" >3</font>/10");
}

TEST_F(FittingTest, PlacesOnTheMap)
{
	using List = std::vector<MapPlace>;
	for (auto &[text, places] : std::vector<std::pair<const char *, List>>{{"k:12x:345,y:678", {{345, 678, 12}}},
																		   {"K:12 X:345 Y:678", {{345, 678}}},
																		   {"at 345:678 and 1 : 2", {{345, 678}, {1, 2}}},
																		   {"12:30:45", {}},
																		   {"y 10 x 20", {{20, 10}}},
																		   {"x 99999999999999999999 y 5", {{500, 5}}},
																		   {"xxxx", {}}})
		EXPECT_EQ(ZadaDGetCoordinateFromText(text, 500), places) << text;
}

TEST_F(FittingTest, RowsByTheirEdges)
{
	NodeList nodes{add(50), add(50)};
	EXPECT_EQ(ZadaDAlignNodeArrayOnBeginX(0, nodes, false, 10), 120);
	EXPECT_EQ(xs(nodes), (std::vector<double>{25, 85}));
	ZadaDAlignNodeArrayOnBeginX(0, nodes, true, 10);
	EXPECT_EQ(xs(nodes), (std::vector<double>{-25, -85}));
	ZadaDAlignNodeArrayOnCenterX(0, nodes, false, 10);
	EXPECT_EQ(xs(nodes), (std::vector<double>{-35, 25}));
	nodes[0]->setScale(2);
	nodes[0]->setAnchorPoint({0, 0});
	ZadaDAlignNodeArrayOnBeginLimitX(0, nodes, false, std::vector<double>{5}, LimitOn::right, 100);
	EXPECT_EQ(xs(nodes), (std::vector<double>{-55, 75}));

	auto parent = engine::make<Node>();
	for (double childWidth : {40, 60, 500})
		parent->addChild(add(childWidth)->clone());
	parent->getChildren()[2]->setVisible(false);
	EXPECT_EQ(ZadaDToCenter(*parent), 120);
	EXPECT_EQ(xs(parent->getChildren()), (std::vector<double>{-35, 25, 0}));
	ZadaDToCenter(*parent, 10, true);
	EXPECT_EQ(xs(parent->getChildren()), (std::vector<double>{35, -25, 0}));

	ZadaDAllTypesAlignNodeArray(parent->getChildren(), "center", 20);
	EXPECT_EQ(xs(parent->getChildren()), (std::vector<double>{-40, 30, 0}));
	auto marked = add(10);
	marked->setName("Top_Size_bg");
	marked->setPositionY(900);
	ZadaDNodeFitOffset(*marked); // the screen has 1136
	EXPECT_EQ(marked->getPositionY(), 1076);
	EXPECT_EQ(marked->getContentSize().height, 186);
	auto tiled = engine::make<engine::ImageView>();
	tiled->setName("Tile_bg");
	ZadaDNodeFitOffset(*tiled);
	EXPECT_EQ(tiled->getRenderer()->getFill(), engine::Sprite::Fill::tiled);

	auto grid = engine::make<Node>();
	for (int i = 0; i < 5; i++)
		grid->addChild(add(100)->clone());
	VellDautoSortPos(*grid, 4, GridFrom::rightCentred, Size{100, 100});
	EXPECT_EQ(xs(grid->getChildren()), (std::vector<double>{150, 50, -50, -150, 0}));
	VellDautoSortPos(*grid, 4, GridFrom::left, Size{100, 100});
	EXPECT_EQ(xs(grid->getChildren()), (std::vector<double>{-150, -50, 50, 150, -150}));
	EXPECT_EQ(grid->getChildren()[4]->getPositionY(), -50);
}

TEST_F(FittingTest, NodesByName)
{
	test::expectComplaint("Lookup has no child");
	engine::layouts().define("Lookup", "Lookup\n  a\n    b\n      x 1,0\n  c\n    x 2,0\n  d\n    star1\n    star2\n    star4\n");
	Ref<Node> root = engine::loadLayout("Lookup");
	EXPECT_EQ(root->find("x")->getPositionX(), 1); // all below the first child, then the next
	EXPECT_EQ(ZadaDGetChildByFullPath(root, {"c", "x"})->getPositionX(), 2);
	EXPECT_FALSE(ZadaDGetChildByFullPath(root, {"c", "y", "x"}));
	EXPECT_EQ(ZadaDGetChildsArrayByName(*root, "star", 4).size(), 2u);
	EXPECT_EQ(ZadaDGetAllChildTab(*root)["x"]->getPositionX(), 1);
}

TEST_F(FittingTest, PlacesAndSignsTurnWithTheLanguage)
{
	auto picture = engine::make<engine::ImageView>("icon_item_01.png");
	picture->setContentSize(100, 100);
	picture->setAnchorPoint({0, 0.5});
	picture->setPosition(20, 0);
	auto parent = add(640);
	parent->addChild(picture);

	engine::files().addSearchPath(folder.path + "arabic/", true);
	engine::files().write(folder.path + "arabic/tables/client/setting_language.json",
						  R"({"1": {"language": "en"}, "2": {"language": "ar"}})");
	engine::files().write(folder.path + "arabic/texts/ar/common.json", "{}");
	gConfig->unloadAll();
	gConfig->setLanguage("ar");
	VellDFTarget(*picture, {}, true);
	EXPECT_EQ(picture->getPosition(), (Point{20, 0}));
	EXPECT_EQ(VellDFPosX(-220, 0), -220);
	EXPECT_EQ(VellDFValueSuit("5"), "+5");
	EXPECT_NE(_pq("5"), "5");

	gConfig->setLanguage("en");
	VellDFTarget(*picture, {}, true);
	EXPECT_EQ(picture->getPosition(), (Point{520, 0})); // as wide as before, seen from the other side
	EXPECT_EQ(picture->getScaleX(), -1);
	EXPECT_EQ(picture->getAnchorPoint(), (Point{1, 0.5}));
	EXPECT_EQ(VellDFPoint(100, 50, *picture), (Point{540, 50}));
	EXPECT_EQ(VellDFValueSuit("5"), "5+");
	EXPECT_EQ(_pq("5"), "5");
}
