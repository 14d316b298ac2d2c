#include "support/BattlePlayer.h"

#include "app/game/battleView/skills/SkillGroupAction.h"
#include "app/game/battleView/skills/skillEffectRecords.h"
#include "app/game/battleView/units/BattleEnemyView.h"

using engine::Value;
using game::BattleDef::ActType;

namespace {

constexpr int enemies = 3;

// Effects on three enemies at once, as many of them side by side as one likes. When is each target told that it is hit?
struct EffectRecordsTest : test::Battle {
	struct Play {
		std::string id;
		double at[enemies] = {-1, -1, -1}; // seconds after its start; -1: never, or only when the player gave up waiting
	};
	double now() { return engine::director().scheduler().now(); }

	Value sheet(const std::string &id, int number) // the skill that looks like that
	{
		Value rows = game::gConfig->getServerTable("skill_effect"); // shared
		int skillID = 77000000 + number;
		rows.set(skillID, Value::table({{"effectShow", id}}));
		Value targets = Value::list();
		for (auto &enemy : view().enemyView->getUnitsList()) {
			Value target = enemy->getIDInfo();
			target.set("targetIndex", targets.size() + 1);
			target.set("index", targets.size() + 1);
			target.set("preTargetIndex", targets.size()); // a chain from one to the next
			targets.push(target);
		}
		Value caster = view().heroView->getUnitsList().at(0)->getIDInfo();
		return Value::table({{"actType", int(ActType::SKILL_ATTACK)},
							 {"actParam", Value::table({{"caster", caster}, {"skillID", skillID}, {"targets", targets}})},
							 {"subActions", Value::list()}});
	}
	void start(Play &play, int number)
	{
		auto &host = *game::GameBattle::current();
		auto player =
			game::Ref<game::SkillAction>(host.call<game::SkillAction>("effect" + std::to_string(number), {},
																	  sheet(play.id, number), game::gBattleMgr->battleView(), 1)
											 .get());
		for (int target = 1; target <= enemies; target++)
			host.call("wait", game::flow([this, &play, player, target, begun = now()](game::Context &c) -> game::Flow<> {
						  co_await c.call("pop", player->tabWaitTargetPop(target));
						  if (!player->isStopped())
							  play.at[target - 1] = now() - begun;
					  }));
	}
};

} // namespace

TEST_F(EffectRecordsTest, TheRowsNameOnlyWhatThereIs)
{
	logIn();
	for (const std::string &problem : game::skillEffectRecords::problems())
		ADD_FAILURE() << problem;
	EXPECT_GE(game::skillEffectRecords::ids().size(), 286u);
}

TEST_F(EffectRecordsTest, EachPlaysToItsEndAndStrikesWhenItShould)
{
	begin();
	while (view().enemyView->getUnitsList().size() < enemies) { // on to a wave with so many
		player().playRound();
		ASSERT_TRUE(player().waitForTurn());
	}
	size_t before = view().effectContainer->getChildren().size();
	std::vector<std::unique_ptr<Play>> plays;
	std::map<std::string, Play *> byID;
	for (const std::string &id : game::skillEffectRecords::ids()) {
		if (id.ends_with("_main"))
			continue; // plays a whole group
		plays.push_back(std::make_unique<Play>(Play{id}));
		byID[id] = plays.back().get();
		start(*plays.back(), static_cast<int>(plays.size()));
		if (plays.size() % 40 == 0)
			wait(5);
	}
	wait(6);
	for (auto &play : plays)
		for (double at : play->at)
			EXPECT_GE(at, 0) << play->id << " forgets a target";
	EXPECT_EQ(view().effectContainer->getChildren().size(), before);

	constexpr double frame = 1 / 30.0;
	struct Case {
		const char *id;
		double seconds[enemies];
	};
	for (const Case &expected : std::initializer_list<Case>{
			 {"effect_item_40010", {10 * frame, 10 * frame, 10 * frame}},         // a video's event
			 {"effect_item_40009", {0.5, 0.5, 0.5}},                              // no event, but a time
			 {"effect_skill01_hero_10040", {17 * frame, 17 * frame, 17 * frame}}, // cast, then a bullet
			 {"effect_skill01_hero_10041", {28 * frame, 28 * frame, 28 * frame}}, // and the hit itself
			 {"effect_skill01_hero_10046", {29 * frame, 29 * frame, 29 * frame}}, // two blows for show before it
			 {"effect_skill01_hero_10020", {28 * frame, 28 * frame, 28 * frame}}, // four of them
			 {"effect_skill01_hero_10047", {25 * frame, 27 * frame, 29 * frame}}, // by the places where they stand
			 {"effect_skill01_hero_10165", {30 * frame, 34 * frame, 38 * frame}}, // one after another
			 {"effect_skill01_hero_10030", {0.06 + 3 * frame, 0.12 + 3 * frame, 0.18 + 3 * frame}}, // by the clock
			 {"effect_skill01_hero_10011", {43 * frame, 43 * frame, 43 * frame}},
			 {"effect_skill01_hero_10125", {39 * frame, 39 * frame, 39 * frame}},
			 {"effect_skill01_hero_10184", {7 * frame, 7 * frame + 0.25, 7 * frame + 0.5}}, // from target to target
		 })
		for (int target = 0; target < enemies; target++)
			EXPECT_NEAR(byID[expected.id]->at[target], expected.seconds[target], 0.11)
				<< expected.id << " on target " << target + 1;
}
