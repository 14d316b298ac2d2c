/*
 * Holds a battle's screen together: it owns the parts that draw and steer it, passes the battle's
 * actions on to them and keeps the state they share. The constructor makes the parts; init then
 * ties them to the running GameBattle and fills them. Whether the player may act turns on
 * isInWaitInputState: onWaitInput sets it when an action leaves the board at rest, and an accepted
 * input, the enemies' round or the end of a wave clears it. Units are found by side, with the
 * heroes as attackers, and places as points of a rectangle.
 */
#include "app/game/battleView/BattleView.h"

#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleFieldSkills.h"
#include "app/game/battleView/BattleGuide.h"
#include "app/game/battleView/BattleItems.h"
#include "app/game/battleView/BattleLimits.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleTexts.h"
#include "app/game/battleView/BattleWaves.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/result/BattleDamageTally.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Zones.h"
#include "server/BattleEnum.h"

#include <set>

namespace game {

using BattleDef::BattleSide, BattleDef::ResetFloatTextNoticeCDStatus;

const Screen<BattleView> battleViewScreen{"BattleView"};

// Each part is given a view that is still being built, so its constructor can't count on the other
// parts being there.
BattleView::BattleView(Node &layout)
	: basePanel(layout), scene(std::make_unique<BattleScene>(*this)), texts(std::make_unique<BattleTexts>(*this)),
	  enemyView(std::make_unique<BattleEnemyView>(*this)), heroView(std::make_unique<BattleHeroView>(*this)),
	  casting(std::make_unique<BattleCasting>(*this)), waves(std::make_unique<BattleWaves>(*this)),
	  controls(std::make_unique<BattleControls>(*this)), autoBattle(std::make_unique<BattleAuto>(*this)),
	  limits(std::make_unique<BattleLimits>(*this)), fieldSkills(std::make_unique<BattleFieldSkills>(*this)),
	  items(std::make_unique<BattleItems>(*this)), guide(std::make_unique<BattleGuide>(*this))
{
	node.schedule([this](double seconds) {
		if (gBattleMgr->getIsGameOver() || autoBattle->isPaused() || isTimeStopped)
			return;
		// While the player thinks, the second number is divided by the speed: 0.04 seconds at
		// speed 2 count as 0.02. During actions both numbers are the same.
		bool isThinking = isInWaitInputState && !isInputBlocked(); // which takes as long at any speed
		gBattleMgr->updateGameplayTime(seconds, isThinking ? seconds / gBattleMgr->getSpeedStatus() : seconds);
	});
	send("MESSAGE_BATTLE_WAIT_INPUT_UNLOCK");
}

// Defaulted here, where the types of the parts are complete, as unique_ptr needs them to be for
// deleting.
BattleView::~BattleView() = default;

static bool countsWaves(int battleType)
{
	// init hides nodeWave for a type that isn't in this set, so a new kind of battle that counts
	// its waves must be added.
	static const std::set<int> types{BattleTypeEnum::PVE_CHAPTER,
									 BattleTypeEnum::ACTIVITY_CHAPTER,
									 BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER,
									 BattleTypeEnum::ADVENTURE_CHAPTER,
									 BattleTypeEnum::NOVICE,
									 BattleTypeEnum::LOCAL_NOVICE_TRAIN,
									 BattleTypeEnum::HUNT};
	return types.contains(battleType);
}

void BattleView::init(const Value &battleData)
{
	gBattleMgr->setBattleView(this);
	// A GameBattle must be current when init is called, and the board goes on using it: as its
	// context and for the attack factor of a combo.
	auto &host = *GameBattle::current();
	gemBoardView = std::make_unique<GemBoardView>(GemBoardView::Host{
		.contentNode = contentNode,
		.effectContainer = effectContainer,
		.comboNode = child("comboNode"),
		.mainContext = &host,
		.notifyUserInput =
			[](const GemInput &input) {
				// Looked up again for each input, as one may come when no battle is current any
				// more.
				if (auto battle = GameBattle::current())
					battle->gemClient->notifyUserInput(input);
			},
		.getGemAttackFactorOfCombo = [&host](int combo) { return host.getGemAttackFactorOfCombo(combo); },
		.playShakerEffect = [this](double seconds, int strength) { scene->playShakerEffect(seconds, strength); }});
	// The view owns the board and only lends it to the client. The board must exist by now, so
	// this can't move up.
	host.gemClient->gemBoardView = gemBoardView.get();
	scene->updateFieldEnvironment();
	waves->updateBattleCountView();
	limits->init();
	fieldSkills->init(gBattleMgr->getBattleType());
	child("nodeCumulativeDamage")->as<BattleDamageTally>()->init(gBattleMgr->getBattleType());
	child("nodeWave")->setVisible(countsWaves(gBattleMgr->getBattleType()));
	bool isLadder = gBattleMgr->getBattleType() == BattleTypeEnum::COMPETITION;
	controls->showOpponentPlayerInfo(isLadder ? ctrl<competitionCtrl>().getCurrOpponent().info : battleData["opponentInfo"]);
	items->loadItems();
	autoBattle->init(gBattleMgr->getBattleType());
	showDeveloperButton();
	// Last, when the board, the items and the controls have been filled and a lesson can make use
	// of them.
	if (guide->hasLessons())
		guide->startLessons();
}

void BattleView::showDeveloperButton()
{
	// There may be no button at all. One that is there follows the switch, which is read again
	// whenever CHEAT_SHOW_BATTLE_HERO_MONSTER_INFO arrives.
	if (auto button = developer::showButton(node, "测试位置", {80, 1000}, [] { gUIMgr->show("testBattleHeroPos"); }))
		button->setVisible(developer::isOn("isShowCheatInfo"));
}

// The marks of those on whom a thing may be used would stay where these stood.
void BattleView::onResize()
{
	if (items->isChoosing())
		items->hideUseItemView();
}

void BattleView::onMessageListener()
{
	listen("CHEAT_SHOW_BATTLE_HERO_MONSTER_INFO", [this] { showDeveloperButton(); });
	listen("MESSAGE_BATTLE_CLOSE", [this] { closePanel(); });
	listen("MESSAGE_BATTLE_GEM_INPUT_SUCCESS", [this] {
		// The board is blocked and the waiting is over before the units hear of the input, so
		// whatever they do finds the battle in its new state.
		controls->enableInputBlockGemBoard();
		isInWaitInputState = false;
		for (auto &unit : getLivingUnits())
			unit->onMsg_inputSuccess();
	});
	listen("MESSAGE_BATTLE_GEM_INPUT_WAIT", [this](const Value &message) {
		// Other waits are passed over here, since the actions further down call onWaitInput
		// themselves.
		if (message["isAutoContinueEliminateTriggered"].toBool())
			onWaitInput();
	});
	listen("MESSAGE_BATTLE_WAVEBEGAN_SHOWDONE", [this] { limits->checkAndStartTimeLimitUpdate(); });
	listen("MESSAGE_BATTLE_NEW_BOOMFILL", [this] {
		contentNode->after(0.5, [this] { resetBattleUnitFloatTextNoticeCD(ResetFloatTextNoticeCDStatus::BoomAndFill); });
	});
	listen("MESSAGE_PLAYERSETTINGS_CHANGEGEMSKIN", [this](const Value &message) {
		auto host = GameBattle::current();
		if (!message["success"].toBool() || !host)
			return;
		// Both calls use one name, so a second change of skin ends the show of the first;
		// otherwise two would work on the board at once.
		host->stop("s_BattleView_tabChangeGemSkinShow");
		host->call("s_BattleView_tabChangeGemSkinShow", flow([this](Context &c) -> Flow<> {
					   controls->enableInputBlockGame();
					   // Lifts the block when the flow ends, also when it is stopped halfway by
					   // the next change. A plain call after the show would be skipped then, and
					   // the game would stay blocked.
					   AtEnd open{[view = ViewRef<BattleView>(this)] { view->controls->disableInputBlockGame(); }};
					   co_await c.call("show", gemBoardView->tabChangeGemSkinShow());
				   }));
	});
	listen("MESSAGE_USER_BATTLE_ITEM", [this](const Value &answer) {
		if (answer["result"].toBool())
			items->updateItem(answer["itemID"].toInt());
	});
	listen("MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", [](const Value &message) {
		if (message["groudType"].toInt() == 1)
			gBattleMgr->increaseGotoBackgroundCount();
	});
}

// Going back doesn't leave the battle, it only opens the stop panel; the view closes on
// MESSAGE_BATTLE_CLOSE.
void BattleView::onNavigateBack()
{
	controls->showStopBattleView();
}

Ref<Node> BattleView::gameGuide_getTarget(const std::string &item)
{
	// The beginning of the name decides who knows the target: the battle's own guide for these
	// two, the base panel for the rest.
	return item.starts_with("healing") || item.starts_with("battle") ? guide->getTarget(item)
																	 : basePanel::gameGuide_getTarget(item);
}

// --- units

ViewRef<BattleChar> BattleView::getCharNodeByInfo(const Value &unitReference) const
{
	// A reference needs both side and ID. An incomplete one gives an empty ViewRef, so callers
	// have to test the result. A side other than ATTACKER is looked for among the enemies.
	if (!unitReference["battleSide"] || !unitReference["uniqueID"])
		return {};
	int uniqueID = unitReference["uniqueID"].toInt();
	if (unitReference["battleSide"] == BattleSide::ATTACKER)
		return heroView->getHeroByUniqueID(uniqueID);
	return enemyView->getHeroByUniqueID(uniqueID);
}

ViewRef<BattleChar> BattleView::getCharByIndex(int index, const std::string &battleSide) const
{
	if (battleSide == BattleSide::ATTACKER)
		return heroView->getHero(index);
	return enemyView->getHero(index);
}

std::vector<ViewRef<BattleChar>> BattleView::getUnits(const std::string &battleSide) const
{
	std::vector<ViewRef<BattleChar>> units;
	// A side is left out only if the other one is named, so a text that names neither gives both,
	// heroes first.
	if (battleSide != BattleSide::DEFENDER)
		for (auto &hero : heroView->getUnitsList())
			units.emplace_back(hero);
	if (battleSide != BattleSide::ATTACKER)
		for (auto &enemy : enemyView->getUnitsList())
			units.emplace_back(enemy);
	return units;
}

std::vector<ViewRef<BattleChar>> BattleView::getLivingUnits(const std::string &battleSide) const
{
	auto units = getUnits(battleSide);
	// Empty references go together with the dead, so callers can use each unit without a test.
	// They walk through a list of their own, which stays the same if units come or go meanwhile.
	std::erase_if(units, [](auto &unit) { return !unit || unit->isDead; });
	return units;
}

// Each call adds a team and replaces none, so the order of the calls is the order of the teams. A
// side other than DEFENDER counts as the attackers'.
void BattleView::updateBattleConfig(const Value &teamConfig, const std::string &battleSide)
{
	(battleSide == BattleSide::DEFENDER ? defenderTeams : attackerTeams).push_back(teamConfig);
}

// --- places

Point BattleView::getAreaPos(const Rect &area, int areaPosType)
{
	// Heights grow upwards, so the bottom is at area.y. An area at (100, 200), 80 wide and 40
	// high, has its TOP at (140, 240) and its RIGHT at (180, 220). An unknown type gives a default
	// Point.
	switch (areaPosType) {
	case BattleDef::AreaPositionType::CENTER: return area.centre();
	case BattleDef::AreaPositionType::TOP: return {area.centre().x, area.top()};
	case BattleDef::AreaPositionType::BOTTOM: return {area.centre().x, area.y};
	case BattleDef::AreaPositionType::LEFT: return {area.x, area.centre().y};
	case BattleDef::AreaPositionType::RIGHT: return {area.right(), area.centre().y};
	default: return {};
	}
}

Point BattleView::getTeamAreaPos(const std::string &battleSide, int areaPosType) const
{
	return getAreaPos(battleSide == BattleSide::ATTACKER ? heroView->getAreaRect() : enemyView->getAreaRect(), areaPosType);
}

Point BattleView::getFieldAreaPos(int areaPosType) const
{
	// The field is the content node itself, so its lower left corner is the origin.
	Size size = contentNode->getContentSize();
	return getAreaPos({0, 0, size.width, size.height}, areaPosType);
}

Point BattleView::getGemUnitPos(int row, int col, int areaPosType) const
{
	return getAreaPos(gemBoardView->convRL2Rect(row, col), areaPosType);
}

Point BattleView::getGemAreaPos(int areaPosType) const
{
	return getAreaPos(gemBoardView->getAreaRect(), areaPosType);
}

void BattleView::playEffect(const std::string &layout, Point at, double scale)
{
	// The node goes away by itself once it has played, so nothing is handed back to the caller.
	auto playing = ZadaDPlayCreatorAnim(*this, {.layout = layout, .addToObj = effectContainer, .isAutoRemove = true});
	if (!playing.node)
		return;
	playing.node->setPosition(at);
	playing.node->setScale(scale);
	playing.node->setLocalZOrder(BattleDef::zOrder::Z_SKILL_ACTION);
}

// --- whether the player may act

void BattleView::onWaitInput()
{
	// Set before the messages go out, so that a listener who asks finds the battle waiting
	// already.
	isInWaitInputState = true;
	send("MESSAGE_BATTLE_WAIT_INPUT");
	send("MESSAGE_BATTLE_WAIT_INPUT_UNLOCK");
	limits->onWaitInput();
	guide->onWaitInput();
}

bool BattleView::isInputBlocked() const
{
	return controls->isInputBlocked();
}

// --- the battle's moments

void BattleView::onPreprocess_BattleAction_BattleWaveEnd()
{
	// Emptied at once, so that no skill queued in this wave is cast in the next.
	casting->clearQueue();
	controls->enableInputBlockGemBoard();
	isInWaitInputState = false;
}

void BattleView::onPreprocess_BattleAction_RoundBegin(int round, bool isAttacker)
{
	// Stored before the units are told, so they can already read the new number from the view.
	roundNumber = round;
	for (auto &unit : getLivingUnits())
		unit->onPreprocess_BattleAction_RoundBegin(round, isAttacker);
}

void BattleView::onPreprocess_BattleAction_RoundEnd(int round, bool isAttacker)
{
	for (auto &unit : getLivingUnits())
		unit->onPreprocess_BattleAction_RoundEnd(round, isAttacker);
}

void BattleView::onPreprocess_BattleAction_AttackerSkillGroup(int)
{
	// An empty ID takes away the caster of the group before; this one hasn't named its own yet.
	casting->setCasterUniqueID({});
	resetBattleUnitFloatTextNoticeCD(ResetFloatTextNoticeCDStatus::AttackerCastSkill);
}

void BattleView::onPreprocess_BattleAction_ItemSkillGroup()
{
	resetBattleUnitFloatTextNoticeCD(ResetFloatTextNoticeCDStatus::AttackerUseItem);
}

void BattleView::onPreprocess_BattleAction_GameOver()
{
	limits->stopTimeLimitUpdate();
	guide->onGameOver();
	controls->enableInputBlockGemBoard();
}

void BattleView::onBattleAction_BattleBegin(int count)
{
	// Set before the waves begin, as the scene reads battleCount from this view to find the field
	// of the wave.
	battleCount = count;
	isInWaitInputState = false;
	waves->onBattleBegin(count);
}

void BattleView::onBattleAction_RoundBegin(int round, bool isAttacker)
{
	if (isAttacker)
		autoBattle->resetBattleHintInterval();
	if (isAttacker && round > 1) // the first one waits for the wave's show
		onWaitInput();
	// The enemies' turn: the notices of the heroes may show again, and the player can't act until
	// a later action calls onWaitInput.
	if (!isAttacker) {
		resetBattleUnitFloatTextNoticeCD(ResetFloatTextNoticeCDStatus::RoundBeginDefender);
		isInWaitInputState = false;
	}
	for (auto &unit : getLivingUnits())
		unit->onBattleAction_RoundBegin(round, isAttacker);
}

void BattleView::onBattleAction_RoundEnd(int, bool)
{
	Zone zone("onBattleAction_RoundEnd");
	limits->onRoundEnd();
}

void BattleView::onBattleAction_EffectBoardReset(const Value &actParam)
{
	// With nextBoomAfterShuffle more is still to happen on the new board, so the wait can't begin
	// yet. A change of the board follows the same rule with its own field.
	if (!actParam["nextBoomAfterShuffle"])
		onWaitInput();
}

void BattleView::onBattleAction_EffectBoardChange(const Value &actParam)
{
	if (!actParam["nextBoomAfterChange"])
		onWaitInput();
}

void BattleView::onSkillGroupFinal_Skill(int count, bool isAttacker)
{
	// A skill of the enemies doesn't give the turn back to the player. One of the heroes does,
	// under the same conditions as an item.
	if (isAttacker)
		onSkillGroupFinal_Item(count);
}

void BattleView::onSkillGroupFinal_Item(int count)
{
	// The skill or item may have ended the game or the wave. Waiting for input then would start
	// the limits and the guide on something that is already over.
	if (!gBattleMgr->getIsGameOver() && !gBattleMgr->battleState.getBattleCountEnd(count))
		onWaitInput();
}

void BattleView::resetBattleUnitFloatTextNoticeCD(int status)
{
	// RoundBeginDefender is for the heroes, who are about to be struck; every other status resets
	// the enemies.
	bool isHeroes = status == ResetFloatTextNoticeCDStatus::RoundBeginDefender;
	for (auto &unit : getLivingUnits(isHeroes ? BattleSide::ATTACKER : BattleSide::DEFENDER))
		unit->resetFloatTextNoticeCD();
}

// --- the end

void BattleView::closeAllOtherPanel()
{
	// The choice of an item's target can't be closed by name like the panels below, so it has its
	// own call.
	items->hideUseItemView();
	// A new panel that can open over the battle must be added to this list, or it would stay open
	// when the others close.
	for (const char *name : {"StopBattleView", "RestrainView", "BattleRuleInfoView", "BattleHeroTips", "BattleEnemyTips"})
		gUIMgr->closeByName(name);
}

void BattleView::removeNodes_OnGameOver()
{
	// The board was given effectContainer in init, so it lets go of its effects before the nodes
	// in there are removed.
	gemBoardView->effects.clear();
	floatTextContainer->removeAllChildren();
	effectContainer->removeAllChildren();
}

} // namespace game
