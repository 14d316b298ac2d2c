#include "app/game/battleView/BattleDef.h"
#include "app/common/helpers/settings.h"
#include "app/game/battleView/BattleLogs.h"
#include "engine/files/FileUtils.h"
#include "support/Game.h"

namespace {

using namespace game;
using namespace game::BattleDef;

TEST(BattleDef, AnchorsOfEffectsComeApartAgain)
{
	int anchors = 0;
	for (auto &target : engine::membersOf<SkillEffectTargetType>())
		for (auto &position : engine::membersOf<AreaPositionType>())
			if (auto anchor = SkillEffectPositionType(std::string(target.name) + "_" + std::string(position.name))) {
				anchors++;
				EXPECT_EQ(decomposeEfxPosType(*anchor), (EfxPos{target.value, position.value})) << target.name;
			}
	EXPECT_EQ(anchors, 48);
	EXPECT_EQ(decomposeEfxPosType(), (EfxPos{SkillEffectTargetType::SCREEN_AREA, AreaPositionType::CENTER}));
	EXPECT_FALSE(SkillEffectPositionType("GEM_AREA_TOP"));
}

TEST(BattleDef, RulesJudgeValuesAndLists)
{
	const Value list = Value::list({1, 2}), meets = Value::list({3, 2}), apart = Value::list({3, 4}), two = Value::list({2});
	EXPECT_TRUE(JudgeRuleAction(JudgeRule::NONE));
	EXPECT_TRUE(JudgeRuleAction(JudgeRule::LESS, 1, 2.5));
	EXPECT_FALSE(JudgeRuleAction(JudgeRule::GREATER, 2, 2));
	EXPECT_TRUE(JudgeRuleAction(JudgeRule::EQUAL, list, meets));
	EXPECT_FALSE(JudgeRuleAction(JudgeRule::EQUAL, list, apart));
	EXPECT_TRUE(JudgeRuleAction(JudgeRule::EQUAL, list, 2));
	EXPECT_FALSE(JudgeRuleAction(JudgeRule::EQUAL, 2, two)) << "a single value is no list";
}

struct BattleLogsTest : test::Game {};

TEST_F(BattleLogsTest, FilesAreWrittenOnlyForWhoeverAskedForThem)
{
	const Value swap = Value::table({{"opType", OpType::SWAP_GEM}});
	BattleLogs quiet(1700000000, 7, 1);
	quiet.recordOp(swap);
	quiet.recordAction("a");
	EXPECT_EQ(quiet.opLogs.size(), 1u);
	EXPECT_TRUE(quiet.actionLogs.empty());
	EXPECT_FALSE(engine::files().isFileExist("logs/BattleOpLog_1700000000.log"));

	ZadaDConfigSet(BattleLogs::setting, true);
	BattleLogs loud(1700000000, 7, 1);
	loud.recordOp(swap);
	loud.recordAction("a");
	loud.recordAction("b");
	EXPECT_EQ(engine::files().read("logs/BattlePlayerActionLog_1700000000.log"), "ab");
	EXPECT_EQ(engine::files().read("logs/BattleOpLog_1700000000.log"),
			  "{[\"randSeed\"]=7,[\"waveIndex\"]=1}\n{[\"opType\"]=1,[\"opTypeStr\"]=\"SWAP_GEM\"}\n");
	EXPECT_FALSE(swap["opTypeStr"]) << "the record that is sent stays as it was";
}

} // namespace
