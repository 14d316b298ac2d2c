#include "battle/BattleMirror.h"
#include "support/BattlePlayer.h"
#include "support/Fingers.h"

#include "app/common/gameMessageManager.h"
#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleFieldSkills.h"
#include "app/game/battleView/result/BattleDamageTally.h"
#include "app/game/battleView/units/BattleBoss.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleUnitTips.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

using engine::Value;
using game::BattleDef::ActType;

namespace {

// What the rules tell of units, and what is seen of it.
struct BattleUnitsTest : test::Battle {
	game::BattleEnemy &enemy() { return *view().enemyView->getUnitsList().at(0); }
	game::BattleHero &hero() { return *view().heroView->getUnitsList().at(0); }
	void tell(int kind, const game::BattleChar &unit, Value param = Value::table())
	{
		param.set("target", unit.getIDInfo());
		Value root = Value::table({{"actType", kind}, {"actParam", param}, {"subActions", Value::list()}});
		game::send("MESSAGE_BATTLE_PLAY_ACTION", {{"actionData", root}});
	}
	void buff(int kind, const game::BattleChar &unit, int id)
	{
		tell(kind, unit, Value::table({{"buffID", id}, {"lifeCurrent", 2}, {"lifeCfg", 3}, {"templateInfo", Value::table()}}));
		wait(0.4);
	}
	static int icons(game::BattleChar &unit)
	{
		int count = 0;
		for (auto &icon : unit.buffGroup->node.getChildren())
			count += icon->isVisible();
		return count;
	}
};

} // namespace

TEST_F(BattleUnitsTest, ABuffHasOneIconForAsLongAsItLies)
{
	constexpr int might = 1200121001, burn = 1200522001, cracked = 1210101001;
	begin();
	int before = icons(hero());
	buff(ActType::BUFF_ADD, hero(), burn);
	buff(ActType::BUFF_ADD, hero(), burn); // a second layer
	buff(ActType::BUFF_ADD, hero(), might);
	EXPECT_EQ(icons(hero()), before + 2);
	buff(ActType::BUFF_DESTROY, hero(), burn);
	EXPECT_EQ(icons(hero()), before + 2);
	EXPECT_EQ(hero().buffGroup->getBuffDataList().at(2)["buffID"], burn) << "its panel tells of it as long";
	buff(ActType::BUFF_DESTROY, hero(), burn);
	EXPECT_EQ(icons(hero()), before + 1);
	EXPECT_EQ(hero().buffGroup->getBuffDataList().at(1)["buffID"], might);

	buff(ActType::BUFF_ADD, enemy(), cracked); // has a place of its own
	EXPECT_EQ(icons(enemy()), 0);
	EXPECT_TRUE(enemy().child("nodeBuffSpecial")->isVisible());
}

TEST_F(BattleUnitsTest, WhatIsTakenFromAnAttributeLeavesItPossible)
{
	begin();
	auto &unit = enemy();
	int64_t room = unit.getAttr_healthMax();
	unit.setProperty("healthCurrent", room);
	unit.subtractProperty("healthMax", 10);
	EXPECT_LT(unit.getAttr_healthMax(), room);
	EXPECT_EQ(unit.getAttr_healthCurrent(), unit.getAttr_healthMax());
	unit.setProperty("unSkill", 1);
	unit.subtractProperty("unSkill", 3);
	EXPECT_EQ(unit.getProperty("unSkill"), 0);
	unit.subtractProperty("never heard of", 3);
	EXPECT_EQ(unit.getProperty("never heard of"), 0);
}

TEST_F(BattleUnitsTest, WhoFallsIsGoneAndStandsAgainWhenRevived)
{
	begin();
	tell(ActType::HERO_DEAD, enemy());
	tell(ActType::HERO_DEAD, enemy()); // told twice, dies once
	wait(0.3);
	EXPECT_TRUE(enemy().node.isVisible());
	enemy().playAttacked({}); // a late blow doesn't lift the dead
	wait(0.05);
	EXPECT_EQ(enemy().child("nodeSpineRoot")->getPositionY(), 0);
	wait(2);
	EXPECT_FALSE(enemy().node.isVisible());
	EXPECT_TRUE(enemy().isDead);
	tell(ActType::HERO_REVIVAL, enemy(), Value::table({{"effect", Value::table({{"HP", 70}, {"healthCurrent", 70}})}}));
	wait(1);
	EXPECT_TRUE(enemy().node.isVisible());
	EXPECT_FALSE(enemy().isDead);
	EXPECT_EQ(enemy().getAttr_healthCurrent(), 70);
	for (const char *part : {"nodeSpineRoot", "nodeMonsterHMP", "bottomColorNode"})
		EXPECT_EQ(enemy().child(part)->getOpacity(), 255) << part;
}

TEST_F(BattleUnitsTest, WhomHisDeathCallsBackStandsWhenHisFallIsOver)
{
	begin();
	tell(ActType::HERO_DEAD, enemy());
	tell(ActType::HERO_REVIVAL, enemy());
	wait(4);
	EXPECT_FALSE(enemy().isDead);
	EXPECT_TRUE(enemy().node.isVisible());
	EXPECT_TRUE(enemy().child("nodeAttackTip")->isVisible());
	EXPECT_EQ(enemy().child("nodeSpineRoot")->getOpacity(), 255);

	for (int kind : {ActType::HERO_DEAD, ActType::HERO_REVIVAL, ActType::HERO_DEAD}) // and struck down again meanwhile
		tell(kind, enemy());
	wait(4);
	EXPECT_TRUE(enemy().isDead);
	EXPECT_FALSE(enemy().node.isVisible());
}

TEST_F(BattleUnitsTest, BlowsReachABeastAtItsBreastAndThrowNoTitanBack)
{
	begin();
	auto figure = enemy().child("nodeSpineRoot");
	auto thrown = [&](int avatar) {
		enemy().avatarID = avatar;
		enemy().playAttacked({});
		wait(0.05);
		double by = figure->getPositionY();
		wait(0.5);
		return by;
	};
	EXPECT_GT(thrown(103000002), 0); // a wolf
	EXPECT_NEAR(-25, enemy().getHitPoint().x - enemy().node.getPositionX(), 0.1);
	EXPECT_EQ(thrown(103000201), 0);
	EXPECT_NEAR(0, enemy().getHitPoint().x - enemy().node.getPositionX(), 0.1);
}

TEST_F(BattleUnitsTest, AnEnemyIsReadyOnceHisCounterSaysSo)
{
	begin();
	Value skillGroups = enemy().data.hero["skillGroups"];
	auto poseAfter = [&](int rounds) {
		for (Value group : skillGroups.items())
			group.set("cdCounter", rounds);
		enemy().updateCDCounter();
		wait(2); // what he is at ends first
		auto figure = enemy().node.find("avatarBattleView")->as<game::gameUnitBaseView>()->getViewNode();
		return figure->getCurrentAnimation() + (enemy().child("efxSkillTipContainer")->getOpacity() > 200 ? ", shining" : "");
	};
	EXPECT_EQ(poseAfter(3), "idle");
	EXPECT_EQ(poseAfter(1), "ready, shining");
	EXPECT_EQ(poseAfter(2), "idle");
}

TEST_F(BattleUnitsTest, WhoHasStruckCountsAnewBeforeTheOthersHaveStruck)
{
	begin();
	for (Value group : enemy().data.hero["skillGroups"].items())
		if (group["isNormalAttack"].toBool()) {
			group.set("cdCounter", 0);
			group.set("cd", 3);
		}
	enemy().updateCDCounter();
	game::GameBattle::current()->startTemporaryTaskOnBattle("blow", enemy().tabNormalAttackAnimation());
	EXPECT_EQ(enemy().child<engine::Label>("labelAttackTipNum")->getString(), "1");
	wait(2);
	EXPECT_EQ(enemy().child<engine::Label>("labelAttackTipNum")->getString(), "3");
}

// Some fill up by the player's own gems, after his choice. The others are announced when he chooses, and nobody else is.
TEST_F(BattleUnitsTest, TheSignOverAnEnemyAnnouncesHisNextSkill)
{
	logIn();
	ASSERT_TRUE(player().begin(902030005));
	ASSERT_TRUE(player().waitForTurn());
	for (bool isEnemy : {false, true})
		for (const char *health : {"healthMax", "healthCurrent"})
			player().set(isEnemy, health, 900'000);
	auto sign = [](game::BattleChar &unit) { return unit.child<engine::Label>("labelAttackTipNum")->getString(); };
	player().set(true, "manaCurrent", 1'000'000);
	for (bool isSilenced : {true, false}) {
		player().set(true, "unSkill", isSilenced);
		wait(0.5);
		EXPECT_EQ(sign(enemy()) == "S", !isSilenced);
	}
	int casts = 0, announced = 0;
	engine::Scope heard;
	game::listen(heard, "MESSAGE_BATTLE_PLAY_ACTION", [&](const Value &message) { // it comes before the move is seen
		const Value &root = message["actionData"];
		for (const Value &use : root["subActions"].items())
			if (root["actParam"]["battleSide"] == "defender" && use["actType"] == int(ActType::USE_SKILL_GROUP)) {
				auto unit = view().getCharNodeByInfo(use["actParam"]["caster"]);
				bool isSkill = !game::skillRead::getSkillActiveIsNormalAttack(use["actParam"]["skillGroupID"].toInt());
				bool isSign = sign(*unit) == "S";
				casts += isSkill, announced += isSign;
				EXPECT_TRUE(isSkill || !isSign);
			}
	});
	player().playOn(25);
	EXPECT_GT(casts, 5);
	EXPECT_GE(2 * announced, casts);
}

TEST_F(BattleUnitsTest, OnlyWhoStillLivesIsInDanger)
{
	begin();
	auto number = hero().child("num_hp");
	auto leave = [&](double share) {
		tell(ActType::HERO_PROPERTY_CHANGE, hero(),
			 Value::table({{"attrKey", "healthCurrent"}, {"attrValue", std::floor(double(hero().getAttr_healthMax()) * share)}}));
		wait(0.2);
		return number->getScale() > 1;
	};
	EXPECT_TRUE(leave(0.2));
	EXPECT_FALSE(leave(0.5));
	EXPECT_FALSE(leave(0));
}

TEST_F(BattleUnitsTest, ANoticeShowsOnceUntilTheNextMoveOfThePlayer)
{
	begin();
	auto texts = [this](const std::string &kind) {
		int count = 0;
		for (auto &text : view().floatTextContainer->getChildren())
			count += text->getName() == "battleText_" + kind;
		return count;
	};
	Value critical = Value::table({{"HP", 500}, {"isCritical", true}});
	enemy().playEffectLabel(critical);
	enemy().playEffectLabel(critical);
	EXPECT_EQ(texts("NOTICE"), 1);
	EXPECT_EQ(texts("CRITICAL"), 2);
	enemy().resetFloatTextNoticeCD();
	enemy().playEffectLabel(critical);
	EXPECT_EQ(texts("NOTICE"), 2);
	wait(2);
	EXPECT_EQ(texts("NOTICE") + texts("CRITICAL"), 0);

	auto kindOf = [this](Value effect, const char *element = "") {
		return enemy().getPlayEffectLabelParam(effect, element).floatTextType;
	};
	using Type = game::BattleDef::FloatTextType;
	EXPECT_EQ(kindOf(Value::table({{"isDodge", true}, {"isHitWeakPoint", true}})), Type::DODGE_HIT);
	EXPECT_EQ(kindOf(Value::table({{"HP", 5}, {"isHitWeakPoint", true}})), Type::CRITICAL);
	EXPECT_EQ(kindOf(Value::table({{"HP", 5}, {"isCritical", true}}), "flame"), Type::HERO_MISS); // no hero of that element
	EXPECT_EQ(kindOf(Value::table({{"HP", 5}, {"isShield", true}, {"isBuff", true}})), Type::SHIELD);
}

TEST_F(BattleUnitsTest, FourNumbersOfAMomentStandOverWhoLosesThem)
{
	begin();
	for (int i = 0; i < 4; i++) {
		enemy().playEffectLabel(Value::table({{"HP", 500}}));
		wait(0.07);
	}
	auto texts = view().floatTextContainer->getChildren();
	EXPECT_EQ(texts.size(), 4u);
	for (auto &text : texts)
		EXPECT_NEAR(text->getPositionX(), enemy().node.getPositionX(), 50);
}

TEST_F(BattleUnitsTest, AGemThatHurtsOnlyAFollowerWritesNoNumberOverItsOwner)
{
	begin();
	size_t before = view().floatTextContainer->getChildren().size();
	for (int harm : {0, 7}) {
		tell(ActType::GEM_ATTACKED, enemy(),
			 Value::table({{"gem", Value::table({{"row", 5}, {"col", 1}, {"gemFactionType", 1}})},
						   {"effect", Value::table({{"HP", harm}, {"isHit", true}, {"bHaveAttrHero", true}})}}));
		wait(0.3);
		EXPECT_EQ(view().floatTextContainer->getChildren().size() > before, harm > 0);
	}
}

TEST_F(BattleUnitsTest, WhatIsLaidOnAHeroIsToldOverHisOwnCard)
{
	constexpr int renewal = 1201821001, wingsOfLight = 1203200001;
	begin();
	for (int i = 0; i < 8; i++) // each a little elsewhere
		hero().playEffectLabelWithBuffAlert(renewal);
	int count = 0;
	for (auto &text : view().floatTextContainer->getChildren())
		if (text->getName() == "battleText_BUFF_ALERT") {
			EXPECT_NEAR(text->getPositionX(), hero().node.getPositionX(), 20);
			count++;
		}
	EXPECT_EQ(count, 8);

	hero().playEffectLabelWithBuffAlert(wingsOfLight); // a long name
	auto text = view().floatTextContainer->getChildren().back();
	EXPECT_LT(text->find<engine::Label>("text")->getContentSize().width * text->getScale(), 124) << "his card's width";
}

TEST_F(BattleUnitsTest, AFingerThatRestsOnAUnitShowsWhatItIs)
{
	constexpr int might = 1200121001;
	begin();
	tell(ActType::EFFECT_DAMAGE, enemy(), Value::table({{"effect", Value::table({{"HP", 9}, {"hpChange", -9}})}}));
	wait(1);
	EXPECT_EQ(view().child("nodeCumulativeDamage")->as<game::BattleDamageTally>()->getCumulativeDamage(), 9);
	buff(ActType::BUFF_ADD, enemy(), might);
	auto &touches = engine::director().touches();
	engine::Point at = enemy().node.toWorld({0, 50});
	touches.touch(1, engine::TouchPhase::began, at);
	wait(0.6);
	ASSERT_TRUE(isShown("BattleEnemyTips"));
	EXPECT_EQ(actor().find("BattleEnemyTips/layoutBuff")->find<engine::Label>("txtTitle")->getString(), "Might");
	EXPECT_EQ(text("BattleEnemyTips/txtRound"), text("labelAttackTipNum"));
	touches.touch(1, engine::TouchPhase::ended, at);
	wait(0.5);
	EXPECT_FALSE(isShown("BattleEnemyTips"));

	game::BattleUnitTips::openFor(hero());
	auto skill = actor().find("BattleHeroTips/layoutSkill");
	ASSERT_TRUE(skill);
	EXPECT_EQ(skill->find<engine::Label>("txtNote")->getString(), "Level 1 of 4");
	EXPECT_EQ(text("BattleHeroTips/labHeroTitle"), "Torchbearer of the Wall");
	EXPECT_EQ(text("BattleHeroTips/labCastRate"), "full after 12 gems of its element");
	EXPECT_EQ(skill->find<engine::Label>("txtEffectDesc")->getString().find("%{"), std::string::npos) << "numbers stand there";
	auto rows = skill->getChildren();
	EXPECT_TRUE(std::any_of(rows.begin(), rows.end(), [](auto &row) {
		return row->template find<engine::Label>("txtTitle")->getString() == "The Night Watch, 2 of 5";
	}));
	game::BattleUnitTips::closeAll();

	touches.touch(1, engine::TouchPhase::began, at);
	wait(0.6);
	ASSERT_TRUE(isShown("BattleEnemyTips"));
	tell(ActType::HERO_DEAD, enemy()); // it falls under the finger
	wait(0.5);
	EXPECT_FALSE(isShown("BattleEnemyTips"));
	touches.touch(1, engine::TouchPhase::ended, at);

	test::holdAll(); // the game ends under his fingers
	wait(0.6);
}

TEST_F(BattleUnitsTest, ThreeBlowsOnItsWeakPointStunABoss)
{
	logIn();
	ASSERT_TRUE(player().begin(902010005));
	ASSERT_TRUE(player().waitForTurn());
	for (int i = 0; i < 60 && view().battleCount < 3; i++)
		player().playOn(1);
	ASSERT_TRUE(player().waitForTurn());
	auto boss = dynamic_cast<game::BattleBoss *>(&enemy());
	ASSERT_TRUE(boss);
	EXPECT_TRUE(isShown("battleBossBar"));
	view().fieldSkills->onRoundSync(Value::table({{"skillFieldID", 1260001}, {"loopRound", 4}, {"leftRound", 2}}));
	auto feature = actor().find("battleFieldFeature"), bar = actor().find("battleBossBar");
	ASSERT_TRUE(feature && bar);
	EXPECT_LT(feature->toWorld({feature->getContentSize().width, 0}).x, bar->toWorld({0, 0}).x); // beside it, not over it
	boss->onBattleAction_RoundBegin(7, true);
	boss->increaseWeakCount();
	boss->increaseWeakCount();
	boss->onBattleAction_RoundBegin(7, false); // a new round counts anew
	boss->increaseWeakCount();
	EXPECT_FALSE(boss->isStunned());
	boss->increaseWeakCount();
	boss->increaseWeakCount();
	EXPECT_TRUE(boss->isStunned());
	boss->onBattleAction_RoundBegin(8, true);
	EXPECT_TRUE(boss->isStunned());
	boss->onMsg_inputSuccess();
	EXPECT_FALSE(boss->isStunned());

	boss->isNoDead = true; // then his bar counts what he takes
	for (int blow : {300, 200})
		tell(ActType::EFFECT_DAMAGE, *boss, Value::table({{"effect", Value::table({{"HP", blow}, {"hpChange", 0}})}}));
	wait(1);
	EXPECT_EQ(text("battleBossBar/labelBossHp"), "500");
}

TEST_F(BattleUnitsTest, AfterARefusedCastItIsStillThePlayersTurn)
{
	begin();
	tell(ActType::HERO_GENERATE_MANA, hero(), Value::table({{"effect", Value::table({{"realAddMana", 1000}})}}));
	wait(0.5);
	ASSERT_TRUE(player().cast()); // the rules know of no such mana
	wait(3);
	EXPECT_TRUE(player().isMyTurn());
}

TEST_F(BattleUnitsTest, TheBoardIsClosedUntilTheFieldHasChangedIt)
{
	logIn();
	constexpr int turnsGemsGreen = 1260009;
	changeRows("field_state", [](Value field) { field.set("startSkill", Value::list({turnsGemsGreen})); });
	changeRows("skill_field", [](Value skill) { Value(skill["skillEffect"].at(1)).set(1, Value::list({1, 1, 1, 1, 1})); });
	ASSERT_TRUE(player().begin(902030005));
	for (int round = 1; round <= 4; round++) { // one who moves as soon as he may
		ASSERT_TRUE(player().waitForTurn()) << round;
		player().move();
	}
	EXPECT_TRUE(player().waitForTurn());
}

TEST_F(BattleUnitsTest, FollowersStandInFrontAndFallOneByOne)
{
	begin();
	auto list = [](std::vector<int> healths) {
		Value followers = Value::list();
		for (int hp : healths)
			followers.push(Value::table({{"followerID", 1270001}, {"hp", hp}}));
		return followers;
	};
	tell(ActType::FOLLOWER_CREATE, hero(), Value::table({{"newFollowerList", list({100, 200})}, {"removeNum", 0}}));
	wait(0.1);
	tell(ActType::FOLLOWER_TOP_HP_SYNC, hero(), Value::table({{"removeNum", 1}, {"topHp", 50}}));
	wait(0.1);
	EXPECT_EQ(hero().followerQueue->child<engine::ProgressBar>("progressFollowerHP")->getPercent(), 25);
	tell(ActType::FOLLOWER_CREATE, hero(), Value::table({{"newFollowerList", list({300})}, {"removeNum", 0}}));
	wait(0.1);
	Value left = hero().followerQueue->getFollowerList();
	ASSERT_EQ(left.size(), 2);
	EXPECT_EQ(left.at(1)["hp"], 50);
	EXPECT_EQ(left.at(1)["hpMax"], 200);
	EXPECT_EQ(left.at(2)["hp"], 300);
}

TEST_F(BattleUnitsTest, AnotherFormBringsItsValuesAndTakesThemAwayAgain)
{
	begin();
	auto values = [](int attack, int health, int now) {
		return Value::table({{"attack", attack},
							 {"defense", 10},
							 {"healthMax", health},
							 {"healthCurrent", now},
							 {"manaMax", 100},
							 {"manaCurrent", 0}});
	};
	int64_t attack = hero().getAttr_attack(), health = hero().getAttr_healthMax(), now = hero().getAttr_healthCurrent();
	Value form = values(250, 900, 700), skillGroups = hero().data.hero["skillGroups"];
	form.set("reincarnationID", 1280001);
	tell(ActType::HERO_REINCARNATION, hero(),
		 Value::table({{"reincarnationInfo", form}, {"tempAttrInfo", values(200, 800, 600)}, {"skillGroups", skillGroups}}));
	wait(0.5);
	EXPECT_EQ(hero().reincarnationID, 1280001);
	EXPECT_EQ(hero().getAttr_attack(), attack + 50);
	EXPECT_EQ(hero().getAttr_healthMax(), health + 100);
	tell(ActType::REMOVE_REINCARNATION, hero(),
		 Value::table({{"originInfo", values(200, 800, 600)}, {"tempAttrInfo", form}, {"skillGroups", skillGroups}}));
	wait(0.5);
	EXPECT_EQ(hero().reincarnationID, 0);
	EXPECT_EQ(hero().getAttr_attack(), attack);
	EXPECT_EQ(hero().getAttr_healthCurrent(), now);
}

// Whatever overlaps: casts tapped quickly, and what buffs and fields do meanwhile.
TEST_F(BattleUnitsTest, CardsShowWhatTheRulesKnow)
{
	logIn();
	BattleMirror rules;
	engine::Scope heard;
	game::listen(heard, "MESSAGE_BATTLE_PLAY_ACTION", [&](const Value &message) { rules.play(message["actionData"]); });
	ASSERT_TRUE(player().begin(902510005));
	ASSERT_TRUE(player().waitForTurn());
	for (bool isEnemy : {false, true})
		for (const char *health : {"healthMax", "healthCurrent"})
			player().set(isEnemy, health, 90'000);
	for (int round = 0; round < 12; round++) {
		player().set(false, "manaCurrent", 1'000'000);
		wait(0.3);
		for (auto &hero : view().heroView->getUnitsList()) {
			actor().tap(hero->node.toWorld({0, 80}));
			wait(0.05);
		}
		player().playOn(1);
		ASSERT_TRUE(player().waitForTurn());
		wait(3);
		for (const char *side : {"attacker", "defender"})
			for (auto &unit : view().getLivingUnits(side))
				for (int key = 0; key < battle::Attribute::COUNT; key++) {
					int64_t known = rules.teams[side][size_t(unit->uniqueID) - 1].attributes[key];
					EXPECT_EQ(unit->getProperty(battle::Attribute::key(key)), known)
						<< side << unit->uniqueID << " " << battle::Attribute::key(key);
				}
	}
}
