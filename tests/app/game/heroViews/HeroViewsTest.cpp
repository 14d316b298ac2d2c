#include "app/common/helpers/numberTexts.h"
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
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 21");
	EXPECT_NE(text("HeroHandbookDetail/labPower"), before);
	EXPECT_EQ(has(game::ResourceIDEnum::GOLD), gold - 1840);
	EXPECT_EQ(has(game::ResourceIDEnum::FEAT), feats - 1000);
	gold = has(game::ResourceIDEnum::GOLD);
	std::string price = text("rowNeedMany");
	tap("btnLevelUpMany");
	wait(0.5);
	EXPECT_EQ(price.find(game::ZadaDConvertNumberWithIndentation(double(gold - has(game::ResourceIDEnum::GOLD)))), 0u)
		<< "it costs what it says";
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 31");

	// who can't pay is shown where there is more
	lord().pay({{.type = game::ResourceTypeEnum::GOLD, .count = has(game::ResourceIDEnum::GOLD)}});
	wait(0.5);
	tap("btnLevelUp");
	wait(0.5);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 31");
	EXPECT_TRUE(isShown("TipsMainViews"));
}

// Whoever taps on hasn't read what the next ten cost.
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
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 30");
	wait(1);
	tap("btnLevelUpMany");
	wait(0.5);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 37"); // all that can be paid
}
