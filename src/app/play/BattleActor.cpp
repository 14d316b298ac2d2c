/*
 * Runs battles from outside: starts a stage or a duel, waits for the player's turn, and plays by
 * touching gems and heroes through actor_. It keeps little of its own and asks
 * GameBattle::current() and gBattleMgr anew each time, so a battle that ends in between is
 * noticed. The methods that play go through isMyTurn() or isOver() before they touch the battle's
 * view. showSkill, showEffect and fall don't play at all: they hand made-up actions or flows to
 * the running battle, to show how something looks.
 */
#include "app/play/BattleActor.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/battleView/BattleAssistantUtils.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/skills/SkillGroupAction.h"
#include "app/game/battleView/skills/skillEffectRecords.h"
#include "app/game/battleView/units/BattleEnemy.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/media/Skeleton.h"
#include "server/BattleEnum.h"

namespace game {

// Refuses a stage that battle_section doesn't have, before anything is started. The chapter is the
// stage without its last three digits: 902001003 / 1000 gives 902001.
bool BattleActor::open(int stage, const Value &gems, const Value &team)
{
	if (!gConfig->getServerConfig("battle_section", stage))
		return false;
	gBattleMgr->StartPVEBattle(Value::table({{"battleType", BattleTypeEnum::PVE_CHAPTER},
											 {"chapterType", ChapterDef::ChapterType::MAIN},
											 {"chapterID", stage / 1000},
											 {"sectionID", stage},
											 {"party", team ? team : ctrl<HeroPartyCtrl>().getParty()},
											 {"gemSpawnList", gems},
											 {"isLocal", true}}));
	return true;
}

bool BattleActor::chooseTeam(int level, const Value &heroIDs)
{
	// Checked in full before team_ changes: one unknown hero, or more heroes than there are
	// places, leaves the earlier team as it was.
	for (const Value &id : heroIDs.items())
		if (!gConfig->getServerConfig("hero_template", id) || heroIDs.size() > HeroPartyCtrl::places)
			return false;
	team_ = HeroPartyCtrl::getLentParty(heroIDs, level);
	return !heroIDs.empty();
}

bool BattleActor::begin(int stage, const Value &gems)
{
	// The former battle has to go first, or the loop below would find it and take it for the new
	// one.
	gGamePlay->stopBattle();
	if (!open(stage, gems, team_))
		return false;
	// Waits 50 times 0.1 s at most, about five seconds. True only says that the stage exists; if
	// no battle has come by then, isOver() tells.
	for (int i = 0; i < 50 && !GameBattle::current(); i++)
		actor_.wait(0.1);
	return true;
}

// Stops the running battle before it looks up the rival, so none is left running after false
// either. It then waits a fixed time and doesn't ask whether the fighters have come.
bool BattleActor::duel(int duelID)
{
	constexpr double untilBothStand = 5;
	gGamePlay->stopBattle();
	if (!DuelRead::rival_getCfg(duelID))
		return false;
	gGamePlay->startBattle_Duel(Value::table({{"duelID", duelID}}));
	actor_.wait(untilBothStand);
	return true;
}

bool BattleActor::isOver()
{
	// The order matters: the manager is asked only while there is a battle. Code below reads the
	// battle's view after this has given false.
	return !GameBattle::current() || gBattleMgr->getIsGameOver();
}

bool BattleActor::isMyTurn()
{
	if (isOver())
		return false;
	BattleView &view = *gBattleMgr->battleView();
	// Three things must hold at once: the view waits for input, nothing blocks touches, and the
	// gem board isn't busy with an operation.
	return view.isInWaitInputState && !view.isInputBlocked() && !GameBattle::current()->gemClient->gemBoard.isOperation;
}

// Looks every 0.1 s until it is the player's turn, the battle is over or the time is used up. With
// the default 60 s that makes about 600 looks.
bool BattleActor::waitForTurn(double seconds)
{
	constexpr Point beside{320, 20};
	for (; seconds > 0 && !isOver(); seconds -= 0.1) {
		// While this view is up the turn doesn't count as come, even if the battle would take
		// input; each pass taps beside it until it has closed.
		bool isTaught = gUIMgr->isVisible("RestrainView");
		if (isMyTurn() && !isTaught)
			break;
		if (isTaught)
			actor_.tap(beside); // he has read it
		actor_.wait(0.1);
	}
	// Asked once more, since the loop also ends by time or by the end of the battle, and both must
	// give false.
	return isMyTurn();
}

// With a target gem it drags from one cell to the other, with curGem alone it taps that cell, and
// with neither it does nothing. It needs a battle with a view and doesn't check for one.
void BattleActor::move(const Value &operation)
{
	auto at = [](const Value &cell) {
		return gBattleMgr->battleView()->gemBoardView->convRL2PosWP(cell["row"].toInt(), cell["col"].toInt());
	};
	const Value &cells = operation["opParam"];
	if (cells["targetGem"])
		actor_.drag(at(cells["curGem"]), at(cells["targetGem"]), 0.1);
	else if (cells["curGem"])
		actor_.tap(at(cells["curGem"]));
}

void BattleActor::move()
{
	// Reads the view unasked, so the caller makes sure of the turn first, as playRound does.
	move(BattleAssistantUtils::getBestMove(*gBattleMgr->battleView()));
}

bool BattleActor::cast()
{
	auto hero = isMyTurn() ? gBattleMgr->battleView()->heroView->getCanPlaySkillHero() : nullptr;
	// Taps 80 points above the origin of the hero's node. The result says that a hero was tapped,
	// not that the skill has begun.
	if (hero)
		actor_.tap(hero->node.toWorld({0, 80}));
	return bool(hero);
}

void BattleActor::set(bool isEnemy, const std::string &attribute, int64_t value)
{
	if (isOver())
		return;
	std::string side = isEnemy ? BattleDef::BattleSide::DEFENDER : BattleDef::BattleSide::ATTACKER;
	// One operation for each living unit, sent through the battle instead of written into the
	// views. Units that have fallen are left out.
	for (auto &unit : gBattleMgr->battleView()->getLivingUnits(side))
		GameBattle::current()->sendOperation(
			BattleDef::OpType::GM_PROP_CHANGE,
			Value::table({{"battleSide", side}, {"index", unit->index}, {"attrKey", attribute}, {"attrValue", value}}));
}

// Builds the tree of actions that a cast consists of and sends it to be played: one group, in it
// one attack for each effect of the skill, in that one hit for each target.
bool BattleActor::showSkill(int skillGroupID)
{
	Value row = skillRead::getSkillActiveCfgWithID(skillGroupID);
	if (!row || isOver())
		return false;
	BattleView &view = *gBattleMgr->battleView();
	using BattleDef::BattleSide;
	// A skill belongs to the heroes if some row of hero_template has it as skillActive; otherwise
	// it is taken for an enemy's, and the sides change places.
	bool isHeroes = !gConfig->getServerConfigByKey("hero_template", "skillActive", row["activeID"]).isNothing();
	std::string own = isHeroes ? BattleSide::ATTACKER : BattleSide::DEFENDER,
				other = isHeroes ? BattleSide::DEFENDER : BattleSide::ATTACKER;
	auto casters = view.getLivingUnits(own);
	if (casters.empty())
		return false;
	auto isOwner = [&row](auto &unit) {
		return gConfig->getServerConfig("hero_template", unit->heroID)["skillActive"] == row["activeID"];
	};
	auto owner = std::find_if(casters.begin(), casters.end(), isOwner);
	// If the owner isn't among the living on his side, the first one there casts in his place.
	Value caster = (owner == casters.end() ? casters.front() : *owner)->getIDInfo(), attacks = Value::list();
	for (const Value &effect : row["skillEffect"].items()) {
		Value aim = gConfig->getServerConfig("skill_effect", effect.at(1))["target"], targets = Value::list(),
			  hits = Value::list();
		for (auto &unit : view.getLivingUnits(aim["side"] == "enemy" ? other : own)) {
			// An effect on the board gets no targets, one without "pick" gets the first living
			// unit only, and one with "pick" gets all the living of the side it aims at.
			if (aim["side"] == "board" || (!aim["pick"] && !targets.empty()))
				break;
			Value target = unit->getIDInfo();
			// Counted from 1: the size is read before the push, so the first target gets 0 + 1.
			target.set("targetIndex", targets.size() + 1);
			targets.push(target);
			hits.push(Value::table({{"actType", int(BattleDef::ActType::SKILL_ATTACKED)},
									{"actParam", Value::table({{"target", target}, {"isHit", true}})},
									{"subActions", Value::list()}}));
		}
		Value param = Value::table({{"caster", caster}, {"skillID", effect.at(1)}, {"targets", targets}});
		attacks.push(
			Value::table({{"actType", int(BattleDef::ActType::SKILL_ATTACK)}, {"actParam", param}, {"subActions", hits}}));
	}
	Value param = Value::table({{"caster", caster}, {"skillGroupID", skillGroupID}});
	Value group = Value::table({{"actType", int(BattleDef::ActType::SKILL_GROUP)}, {"actParam", param}, {"subActions", attacks}});
	send("MESSAGE_BATTLE_PLAY_ACTION", {{"actionData", group}});
	return true;
}

bool BattleActor::showEffect(const std::string &id)
{
	if (isOver() || !skillEffectRecords::of(id))
		return false;
	// One number serves for all effects: each call overwrites the row that the call before has put
	// there.
	constexpr int skillID = 77000001;
	Value(gConfig->getServerTable("skill_effect")).set(skillID, Value::table({{"effectShow", id}})); // the table is shared
	BattleView &view = *gBattleMgr->battleView();
	using BattleDef::BattleSide;
	// "boss_" or "hero_200" anywhere in the name makes it an enemy's: "hero_2001" is cast by the
	// defenders, "hero_1000" by the attackers.
	bool isEnemys = id.find("boss_") != id.npos || id.find("hero_200") != id.npos;
	std::string own = isEnemys ? BattleSide::DEFENDER : BattleSide::ATTACKER,
				other = isEnemys ? BattleSide::ATTACKER : BattleSide::DEFENDER;
	auto casters = view.getLivingUnits(own);
	if (casters.empty())
		return false;
	// Must be counted before the effect starts, as isShowingEffect() takes whatever goes beyond it
	// for part of the effect.
	effectsBefore_ = view.effectContainer->getChildren().size();
	Value targets = Value::list();
	for (auto &unit : view.getLivingUnits(other)) {
		Value target = unit->getIDInfo();
		target.set("targetIndex", targets.size() + 1);
		// Overwrites the unit's own index, so that the targets are numbered without gaps. Three of
		// them get index 1, 2, 3 and preTargetIndex 0, 1, 2.
		target.set("index", targets.size() + 1);
		target.set("preTargetIndex", targets.size());
		targets.push(target);
	}
	if (isEnemys) {
		if (auto *enemy = dynamic_cast<BattleEnemy *>(casters.front().get()))
			enemy->avatarView()->playAnimSkill();
	} else if (size_t hero = id.find("hero_"); hero != id.npos) {
		constexpr const char *name = "casterOfEffect";
		// The next effect may come before the two seconds of the last figure are over; without
		// this, two would stand there.
		if (auto former = view.floatTextContainer->childByName(name))
			former->removeFromParent();
		// At most ten characters from "hero_" on, which is room for five digits: "hero_10001_hit"
		// gives spine/action_hero_10001.skel.
		auto figure = make<Skeleton>("spine/action_" + id.substr(hero, 10) + ".skel");
		figure->setScale(0.3);
		figure->setPosition(320, 740); // most enemies leave the middle free
		figure->setAnimation(0, "skill", false);
		view.floatTextContainer->addChild(figure, -1, name);
		figure->after(2, [figure = figure.get()] { figure->removeFromParent(); });
	}
	Value param = Value::table({{"caster", casters.front()->getIDInfo()}, {"skillID", skillID}, {"targets", targets}});
	// No subActions, so the sheet itself orders no hits: only the effect is to be seen.
	Value sheet =
		Value::table({{"actType", int(BattleDef::ActType::SKILL_ATTACK)}, {"actParam", param}, {"subActions", Value::list()}});
	std::vector<ViewRef<BattleChar>> lit = view.getLivingUnits(other);
	lit.push_back(casters.front());
	// The flow goes on after this method has returned, hence the copies of sheet and lit; view is
	// a bare pointer and has to outlive it. isShowingEffect() asks for the flow by this same name.
	// Every unit that gets the begin call gets the end call too, once the skill is through.
	GameBattle::current()->call("shownEffect", flow([sheet, lit, view = &view](Context &c) -> Flow<> {
									for (auto &unit : lit)
										unit->onSkillEffectBegin();
									co_await c.call<SkillAction>("skill", {}, sheet, view, 1);
									for (auto &unit : lit)
										unit->onSkillEffectEnd();
								}));
	return true;
}

bool BattleActor::isShowingEffect() const
{
	// Either sign is enough: the flow still runs, or it has ended but has left more in the
	// container than there was before.
	return !isOver() && (GameBattle::current()->hasSub("shownEffect") ||
						 gBattleMgr->battleView()->effectContainer->getChildren().size() > effectsBefore_);
}

bool BattleActor::fall(bool isEnemy)
{
	auto units = isOver() ? std::vector<ViewRef<BattleChar>>()
						  : gBattleMgr->battleView()->getLivingUnits(isEnemy ? BattleDef::BattleSide::DEFENDER
																			 : BattleDef::BattleSide::ATTACKER);
	if (units.empty())
		return false;
	units.front()->setIsDead(true);
	// Runs as a flow of the battle, so this returns while the unit is still falling.
	GameBattle::current()->call("shownFall", units.front()->tabPlayDeadAnim());
	return true;
}

void BattleActor::playRound()
{
	constexpr int mostCasts = 10; // each may fill another hero's mana; but one whom a box covers could be tapped for ever
	for (int casts = 0; casts < mostCasts && cast(); casts++) {
		actor_.wait(0.5);
		waitForTurn();
	}
	// The last skill may have decided the battle, or the turn may not have come back in time; then
	// there is no move.
	if (isMyTurn())
		move();
	// Gives the battle time to take the move up; playOn asks right afterwards whether it is still
	// the player's turn.
	actor_.wait(0.3);
}

void BattleActor::playOn(int rounds)
{
	constexpr int mostInVain = 20; // a link that heals may have covered the board for a while
	for (int inVain = 0; rounds > 0 && inVain < mostInVain && waitForTurn(); rounds--) {
		int round = gBattleMgr->battleView()->roundNumber;
		playRound();
		// In vain means that after the round it is still the player's turn and the round number
		// hasn't changed. Any other outcome sets the count back to 0, so only twenty such rounds
		// in a row end the loop. They use up rounds as well.
		inVain = isMyTurn() && gBattleMgr->battleView()->roundNumber == round ? inVain + 1 : 0;
	}
}

} // namespace game
