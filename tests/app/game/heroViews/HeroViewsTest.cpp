#include "app/common/helpers/numberTexts.h"
#include "app/common/ui/UIMgr.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

namespace {

struct HeroViewsTest : test::Game {
	server::Player &lord() { return *server().player("player"); }
	int64_t has(int64_t id) { return lord().count({.id = id}); }
};

} // namespace

TEST_F(HeroViewsTest, HeroesGrowByWhatBattlesBring)
{
	logIn();
	tap("tabHero/btnTab");
	wait(0.5);
	tap("HeroListView/btnHero");
	wait(0.5);
	std::string before = text("HeroHandbookDetail/labPower");
	int64_t gold = has(game::ResourceIDEnum::GOLD), feats = has(game::ResourceIDEnum::FEAT);
	tap("btnLevelUp"); // from 20 on, which asks for feats as well
	wait(0.5);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 21 of 35");
	EXPECT_NE(text("HeroHandbookDetail/labPower"), before);
	EXPECT_EQ(has(game::ResourceIDEnum::GOLD), gold - 1840);
	EXPECT_EQ(has(game::ResourceIDEnum::FEAT), feats - 1000);
	gold = has(game::ResourceIDEnum::GOLD);
	std::string price = text("rowNeedMany");
	tap("btnLevelUpMany");
	wait(0.5);
	EXPECT_EQ(price.find(game::ZadaDConvertNumberWithIndentation(double(gold - has(game::ResourceIDEnum::GOLD)))), 0u)
		<< "it costs what it says";
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 31 of 35");

	// who can't pay is shown where there is more
	lord().pay({{.type = game::ResourceTypeEnum::GOLD, .count = has(game::ResourceIDEnum::GOLD)}});
	wait(0.5);
	tap("btnLevelUp");
	wait(0.5);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 31 of 35");
	EXPECT_TRUE(isShown("TipsMainViews"));
}

// Whoever taps on hasn't read what the next ten cost, or the next breakthrough.
TEST_F(HeroViewsTest, TenMoreLevelsWantAPause)
{
	lord().give(
		{{.id = game::ResourceIDEnum::GOLD, .count = 10'000'000}, {.id = game::ResourceIDEnum::FEAT, .count = 10'000'000}});
	logIn();
	tap("tabHero/btnTab");
	wait(0.5);
	tap("HeroListView/btnHero");
	wait(1);
	for (int i = 0; i < 6; i++, wait(0.4))
		tap("btnLevelUpMany");
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 30 of 35");
	wait(1);
	tap("btnLevelUpMany");
	wait(0.5);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 35 of 35"); // all that his quality allows

	lord().give({{.type = game::ResourceTypeEnum::HERO_POINT_RARE, .count = 500},
				 {.id = game::ResourceIDEnum::FOOD, .count = 1'000'000}});
	wait(2);
	for (int i = 0; i < 8; i++, wait(0.4))
		tap("btnBreak");
	EXPECT_EQ(has(game::ResourceIDEnum::HERO_POINT_RARE), 470);
}

// Whoever taps on at "Level up" comes to the end of a quality under his finger, and pays for no other one before he has looked.
TEST_F(HeroViewsTest, AQualityIsRaisedOnPurposeAndPaidOnce)
{
	constexpr int ember = 200100001;
	auto hero = [this] { return *lord().lord().hero(ember); };
	lord().lord().hero(ember)->level = 33;
	for (int64_t kind : {game::ResourceIDEnum::GOLD, game::ResourceIDEnum::FOOD, game::ResourceIDEnum::FEAT})
		lord().give({{.id = kind, .count = 10'000'000}});
	lord().give({{.type = game::ResourceTypeEnum::HERO_POINT, .count = 50}});
	logIn();
	game::gUIMgr->showBox("HeroHandbookDetail", engine::Value::table({{"heroID", ember}}));
	wait(1);
	engine::Ref<engine::Node> button = actor().find("btnLevelUp");
	for (engine::Point place : {engine::Point{40, 44}, {240, 44}}) // parts of it that the next button covers or not
		for (int i = 0; i < 25; i++, wait(0.3))
			actor().tap(button->toWorld(place));
	for (int i = 0; i < 4; i++, wait(1.1)) // and more slowly
		tap("btnQuality");
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 35 of 35");
	EXPECT_EQ(hero().quality, 2);

	wait(2);
	server().add({.request = "heroGrow", .isCut = true}); // it is done, and celebrated when the link is mended
	tap("btnQuality");
	ASSERT_TRUE(waitFor("AdvancedSuccessView"));
	EXPECT_EQ(text("gain5/labAttributeBefore") + text("gain5/labAttributeAfter"), "3550");
	EXPECT_EQ(has(game::ResourceIDEnum::HERO_POINT), 40);
	wait(1);
	tapBeside();
	wait(1);
	tap("btnLevelUp");
	wait(2);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 36 of 50");

	// the skill, whose answer is lost
	int64_t feats = has(game::ResourceIDEnum::FEAT);
	server().add({.request = "heroGrow", .late = 60});
	tap("btnSkill");
	wait(2);
	server().dropAfter(0);
	wait(10);
	EXPECT_FALSE(isShown("HeroHandbookDetail/btnSkill")) << "it has learned all that this quality allows";
	EXPECT_EQ(has(game::ResourceIDEnum::FEAT), feats - 1500);
	EXPECT_EQ(hero().skillLv, 2);
}
