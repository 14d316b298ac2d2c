/*
 * Checks how a hero grows in quality, skill, limits and talent, what a step costs and what must
 * come before it. The fixture sends its requests for a lord without a client and sets his hero and
 * purse directly, so that each case starts from a known state. Later tests log the lord in again
 * to see that older saves get their badges and qualities. A request names the level that the step
 * starts from, and by this the server knows a repeated one.
 */
#include "server/heroGrowth.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"

using namespace test;
using server::Hero, server::HeroGrowthEnum, server::ResourceTypeEnum;

namespace {

constexpr int ember = 200100001; // of four stars

struct HeroGrowthTest : ServerTest {
	std::unique_ptr<Server> run = start("");
	std::shared_ptr<server::Player> lord = run->enter("lord");
	// The lord must own ember, as the pointer that is found is dereferenced at once.
	Hero &hero() { return *lord->lord().hero(ember); }

	// Paying away all that he has first makes the later counts exact. Things of other kinds would
	// come on top of what he already owns.
	void own(std::vector<server::Item> things) // and nothing else of these kinds
	{
		for (int kind : {ResourceTypeEnum::GOLD, ResourceTypeEnum::FOOD, ResourceTypeEnum::FEAT, ResourceTypeEnum::HERO_POINT,
						 ResourceTypeEnum::HERO_POINT_RARE})
			lord->pay({{.type = kind, .count = lord->count({.type = kind})}});
		lord->give(things);
	}
	server::Answer grow(int kind, int level, int heroID = ember)
	{
		return run->ask(*lord, "heroGrow", Value::table({{"heroID", heroID}, {"kind", kind}, {"level", level}}));
	}
};

} // namespace

// Each purse of a step that succeeds holds exactly its price, so nothing may be left afterwards. A
// refused step must leave both purse and level as they were.
TEST_F(HeroGrowthTest, AStepIsTakenOnceForItsPriceOrNotAtAll)
{
	using Kind = HeroGrowthEnum;
	using Type = ResourceTypeEnum;
	const std::vector<server::Item> toThree{{Type::GOLD, 0, 100'000}, {Type::HERO_POINT, 0, 10}}, toSkill{{Type::FEAT, 0, 4000}},
		toBreak{{Type::HERO_POINT_RARE, 0, 30}, {Type::FOOD, 0, 50'000}},
		toTalent{{Type::HERO_POINT, 0, 300}, {Type::GOLD, 0, 1'000'000}};
	// An empty error means that the step is taken. The lord's level is 20 unless a case says
	// otherwise: that is just enough for the first limit, and 19 is too low.
	const struct {
		const char *what;
		Hero hero;
		int kind;
		std::vector<server::Item> purse;
		const char *error;
		int lordLevel = 20;
	} cases[] = {
		{"quality at its highest level", {.level = 35, .quality = 2}, Kind::QUALITY, toThree, ""},
		{"quality before", {.level = 34, .quality = 2}, Kind::QUALITY, toThree, "HERO_LEVEL_FIRST"},
		{"quality without badges", {.level = 35, .quality = 2}, Kind::QUALITY, {toThree[0]}, "NOT_ENOUGH"},
		{"quality at the end", {.level = 80, .quality = 5}, Kind::QUALITY, toThree, "HERO_LEVEL_MAX"},
		{"skill", {.quality = 4, .skillLv = 2}, Kind::SKILL, toSkill, ""},
		{"skill before the quality", {.quality = 3, .skillLv = 2}, Kind::SKILL, toSkill, "HERO_QUALITY_FIRST"},
		{"skill at the end", {.quality = 5, .skillLv = 4}, Kind::SKILL, toSkill, "HERO_LEVEL_MAX"},
		{"a limit", {.quality = 2}, Kind::BREAK, toBreak, ""},
		{"a limit too soon", {.quality = 2}, Kind::BREAK, toBreak, "HERO_BREAK_LOCKED", 19},
		{"limits at the end", {.quality = 2, .breakLv = 4}, Kind::BREAK, toBreak, "HERO_LEVEL_MAX"},
		{"talent", {.level = 80, .quality = 5, .skillLv = 4}, Kind::TALENT, toTalent, ""},
		{"talent before the skill", {.level = 80, .quality = 5, .skillLv = 3}, Kind::TALENT, toTalent, "HERO_TALENT_LAST"},
		{"talent at the end", {.level = 80, .quality = 5, .skillLv = 4, .talentLv = 4}, Kind::TALENT, toTalent, "HERO_LEVEL_MAX"},
	};
	for (const auto &c : cases) {
		SCOPED_TRACE(c.what);
		Hero grown = c.hero;
		// The whole hero is replaced below, so he has to keep the id under which the lord owns
		// him.
		grown.id = hero().id, grown.heroID = ember;
		hero() = grown;
		lord->lord().playerLev = c.lordLevel;
		own(c.purse);
		// levelOf gives the member of Hero that this kind raises, so one loop can check all four
		// kinds. isTaken counts as 1 or 0 when it is added to the level.
		int Hero::*level = server::levelOf(c.kind), before = hero().*level;
		bool isTaken = !*c.error;
		EXPECT_EQ(grow(c.kind, before).error, c.error);
		EXPECT_EQ(hero().*level, before + isTaken);
		for (const server::Item &thing : c.purse)
			EXPECT_EQ(lord->count(thing), isTaken ? 0 : thing.count);
		if (!isTaken)
			continue;
		// The purse is filled again so that a second step could be paid for. Asking once more from
		// quality 2 when he has 3 must answer 3 and take nothing; a server that counted up blindly
		// would charge him again.
		own(c.purse);
		EXPECT_EQ(grow(c.kind, before).content["level"], before + 1) << "the answer was lost, and he asks again";
		EXPECT_EQ(hero().*level, before + 1);
		EXPECT_EQ(lord->count(c.purse.front()), c.purse.front().count);
	}
	// The last case has left his skill at 4, so a step from 9 starts ahead of him.
	EXPECT_EQ(grow(Kind::SKILL, 9).error, "WRONG_PARAMETER") << "he hasn't come so far";
	EXPECT_EQ(grow(7, 0).error, "WRONG_PARAMETER");
	EXPECT_EQ(grow(Kind::SKILL, 1, 200100023).error, "WRONG_PARAMETER") << "nobody of his";
}

// Victories bring badges since heroes have qualities: a kingdom from before gets once what its own would have brought.
TEST_F(HeroGrowthTest, WhoHasWonStagesBeforeThereWereBadgesGetsTheirs)
{
	using server::DeedEnum;
	auto badges = [this] { return lord->count({.type = ResourceTypeEnum::HERO_POINT}); };
	int64_t before = badges();
	constexpr int stage = 902010001, outpost = 902030004;
	auto did = [this](DeedEnum::Number what, int64_t count, int which) {
		lord->happened({.what = what, .count = count, .which = which, .kind = 1});
	};
	// These deeds stand for earlier victories. The first login after them must not pay, because
	// this lord's save already tells that he began with badges.
	did(DeedEnum::STAGE_PASSED, 1, stage);
	did(DeedEnum::BATTLE_WON, 8, stage);
	did(DeedEnum::STAGE_SWEPT, 30, stage);
	did(DeedEnum::BATTLE_WON, 5, outpost);
	run->enter("lord");
	EXPECT_EQ(badges(), before) << "he has begun with badges";

	// Without this state the save looks like one from before the badges.
	lord->forget("hero");
	lord->give({{.type = ResourceTypeEnum::HERO_POINT, .count = 2}}); // of the last days
	// The 37 include the two given by hand, so the logins add 35. Three of them show that it
	// happens once.
	for (int logins = 0; logins < 3; logins++)
		run->enter("lord");
	EXPECT_EQ(badges(), before + 37);
}

TEST_F(HeroGrowthTest, LevelsEndWithTheQualityAndNoSavedHeroLosesOne)
{
	auto learn = [this] { return run->ask(*lord, "heroLevelUp", Value::table({{"heroID", ember}, {"count", 10}})); };
	// More than ten levels cost, so that nothing but the quality can stop him.
	own({{ResourceTypeEnum::GOLD, 0, 10'000'000}, {ResourceTypeEnum::FOOD, 0, 10'000'000}, {ResourceTypeEnum::FEAT, 0, 100'000}});
	hero().level = 30;
	EXPECT_EQ(hero().quality, 2) << "as he is made";
	// Ten levels are asked for from 30, but quality 2 ends at 35: he gets five of them, and the
	// next request is refused.
	EXPECT_EQ(learn().content["level"], 35);
	EXPECT_EQ(learn().error, "HERO_QUALITY_FIRST");

	// On login the quality is raised to fit the level, and the level is never cut: 60 needs
	// quality 4 and 80 needs 5. At level 1 he gets 2, the quality he is made with.
	for (auto [level, quality] : {std::pair(60, 4), {80, 5}, {1, 2}}) { // saved when there were no qualities
		hero().level = level, hero().quality = 1;
		run->enter("lord");
		EXPECT_EQ(hero().level, level);
		EXPECT_EQ(hero().quality, quality) << level;
	}
}
