#include "app/game/battleView/BattleGuide.h"

#include "app/common/helpers/animations.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/util/tables.h"
#include "app/game/battleView/BattleAssistantUtils.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleItems.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/boxes/BattleRuleInfoView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Groups.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

// Unless the battle's data say other numbers, as those of an exercise do:
constexpr int lessonCount = 3; // moves that are shown
constexpr int chartBefore = 2; // before which of them the chart of the elements comes; 0: it doesn't
constexpr double maskOpacity = 127;
constexpr int64_t lessonsGuide = 1000, itemGuide = 2037; // as the server remembers them

BattleGuide::BattleGuide(BattleView &view) : view_(view), maskGuide_(view.child("maskGuide"))
{
	maskGuide_->setVisible(false);
	director().touches().listen(*maskGuide_, {.began = [this](const Touch &touch) {
		prompt(touch.start);
		return false; // it goes where it was meant to
	}});
}

// --- the finger

Ref<Node> BattleGuide::newFinger()
{
	hideFinger();
	finger_ =
		ZadaDPlayCreatorAnim(view_, {.layout = "animationFinger", .addToObj = view_.child("nodeGuideFinger"), .loop = true}).node;
	return finger_;
}

void BattleGuide::showFingerClick(const Rect &rect)
{
	if (auto finger = newFinger())
		finger->setPosition(rect.centre());
}

void BattleGuide::showFingerAt(const BattleChar &unit)
{
	Rect card = unit.getCharacterRect();
	showFingerClick({unit.node.getPositionX() + card.x, unit.node.getPositionY() + card.y, card.width, card.height});
}

void BattleGuide::showFingerMove(Point startPos, Point endPos)
{
	auto finger = newFinger();
	if (!finger)
		return;
	finger->setCascadeOpacityEnabledEx(true);
	finger->setPosition(startPos);
	finger->run(forever(sequence({place(startPos), fadeIn(0.15), delay(0.25), eased(moveTo(0.55, endPos), "EaseSineInOut"),
								  delay(0.2), fadeOut(0.2), delay(0.3)})));
}

void BattleGuide::hideFinger()
{
	if (finger_)
		finger_->removeFromParent();
	finger_ = nullptr;
}

// --- what shines

void BattleGuide::brighten(Node &node)
{
	bright_.emplace_back(&node);
	node.setGroupPassedOn(true);
	node.setGroupID(director().groups().named("battleGuide"));
	maskGuide_->stopAllActions();
	maskGuide_->setVisible(true);
	maskGuide_->setOpacity(isPrompting_ ? 0 : maskOpacity);
}

void BattleGuide::brightenGem(int row, int col)
{
	if (auto gem = view_.gemBoardView->getGemNodeByRC(row, col))
		brighten(gem->node);
}

void BattleGuide::brightenHero(int index, const std::string &battleSide)
{
	if (auto unit = view_.getCharByIndex(index, battleSide))
		brighten(unit->node);
}

void BattleGuide::cancelBrightenGem(int row, int col)
{
	auto gem = view_.gemBoardView->getGemNodeByRC(row, col);
	auto lit = gem ? std::find(bright_.begin(), bright_.end(), Ref<Node>(&gem->node)) : bright_.end();
	if (lit == bright_.end())
		return;
	unlight(**lit);
	bright_.erase(lit);
}

void BattleGuide::unlight(Node &node)
{
	node.setGroupID(0);
	node.setGroupPassedOn(false);
}

void BattleGuide::cancelBrighten()
{
	for (auto &node : std::exchange(bright_, {}))
		unlight(*node);
	maskGuide_->setVisible(false);
}

void BattleGuide::enablePromptOnTouchOutside()
{
	isPrompting_ = true;
	maskGuide_->setOpacity(0);
}

void BattleGuide::prompt(Point world)
{
	bool isOnBright = std::any_of(bright_.begin(), bright_.end(),
								  [&](auto &node) { return node->cascadeBox().contains(node->getParent()->toNode(world)); });
	if (!isPrompting_ || isOnBright)
		return;
	maskGuide_->stopAllActions();
	maskGuide_->run(sequence({fadeTo(0.35, maskOpacity), delay(0.5), fadeOut(0.35)}));
}

// --- lessons

bool BattleGuide::hasLessons() const
{
	if (gBattleMgr->getBattleData()["lessons"])
		return true;
	return gGameGuide->isExistMainGuide() && gGameGuide->hasGuideOn("BattleView") &&
		   !ctrl<guideCtrl>().isGuideFinished(lessonsGuide);
}

void BattleGuide::startLessons()
{
	if (gBattleMgr->getBattleData()["chartBefore"].toInt(chartBefore))
		view_.controls->hideExplainBtn(); // until he has seen what it shows
	view_.controls->hideBtnAutoBattle();  // he is to move himself
	view_.controls->hideBtnSpeedUp();
	GameBattle::current()->call("sBattleLessons", flow(this, &BattleGuide::tabLessons));
}

// Two gems that help, one that goes off, or a hero who can cast. Whatever the player does then counts.
Flow<> BattleGuide::tabLessons(Context &c)
{
	int count = gBattleMgr->getBattleData()["lessons"].toInt(lessonCount);
	int chart = gBattleMgr->getBattleData()["chartBefore"].toInt(chartBefore);
	bool knowsElements = !chart;
	for (int lesson = 0; lesson < count;) {
		if (!view_.isInWaitInputState)
			co_await g_t::waitMessage("MESSAGE_BATTLE_WAIT_INPUT");
		co_await g_t::delay(0.3);
		if (lesson + 1 >= chart && view_.isInWaitInputState && !std::exchange(knowsElements, true))
			co_await c.call("elements", flow(this, &BattleGuide::tabElements));
		if (!view_.isInWaitInputState || !(teachSkill() || teachSwap()))
			continue;
		if (++lesson > 1) {
			enablePromptOnTouchOutside();
			ctrl<guideCtrl>().finishGuide(lessonsGuide); // whoever loses from here on has heard it all
		}
		Tab acted = g_t::select(g_t::waitMessage("MESSAGE_BATTLE_GEM_INPUT_SUCCESS"),
								g_t::waitMessage("MESSAGE_BATTLE_SKILL_INPUT_SUCCESS"),
								g_t::waitMessage("MESSAGE_BATTLE_ITEM_INPUT_SUCCESS"));
		co_await c.call("acted", acted);
		hideFinger();
		cancelBrighten();
	}
	view_.autoBattle->setBattleHintEnable(true);
}

// Which element is strong against which; then the picture flies to the button that shows it again.
Flow<> BattleGuide::tabElements(Context &c)
{
	auto chart = gUIMgr->showBox<RestrainView>();
	if (!chart)
		co_return;
	Point from = chart->guide_getImageRestrainWorldPos();
	co_await c.call("read", chart->tabWaitClose());
	co_await c.call("fly", view_.controls->tabShowExplainBtn(from));
}

bool BattleGuide::teachSkill()
{
	auto hero = view_.heroView->getCanPlaySkillHero();
	if (!hero)
		return false;
	auto enemies = view_.enemyView->getLivingUnits();
	if (!enemies.empty() && !view_.casting->getSelectedEnemyIDInfo()) // he knows nothing of targets yet
		view_.casting->implicitlySelectEnemy(enemies.front()->uniqueID);
	brightenHero(hero->index, BattleDef::BattleSide::ATTACKER);
	showFingerAt(*hero);
	return true;
}

// An exercise is about the gem that a move has left: that goes off next.
static Value moveToTeach(const BattleView &view)
{
	const ClientGemBoard &board = GameBattle::current()->gemClient->gemBoard;
	for (int row = 1; gBattleMgr->getBattleData()["lessons"] && row <= ClientGemBoard::numRow; row++)
		for (int col = 1; col <= ClientGemBoard::numCol; col++)
			if (auto gem = board.getGemByRC(row, col); gem && gem->isSpecial())
				return Value::table({{"curGem", Value::table({{"row", row}, {"col", col}})}});
	return BattleAssistantUtils::getBestMove(view, true)["opParam"];
}

bool BattleGuide::teachSwap()
{
	Value move = moveToTeach(view_), from = move["curGem"], to = move["targetGem"];
	if (!from)
		return false;
	std::vector<Point> places;
	for (const Value &cell : {from, to})
		if (cell) {
			brightenGem(cell["row"].toInt(), cell["col"].toInt());
			places.push_back(view_.gemBoardView->convRL2Pos(cell["row"].toInt(), cell["col"].toInt()));
		}
	if (to)
		showFingerMove(places[0], places[1]);
	else // it goes off where it is
		showFingerClick({places[0].x, places[0].y, 0, 0});
	return true;
}

// --- things to use

void BattleGuide::onWaitInput()
{
	auto heroes = view_.items->getHealingTargets();
	bool isHurt = std::any_of(heroes.begin(), heroes.end(),
							  [](auto &hero) { return 2 * hero->getAttr_healthCurrent() < hero->getAttr_healthMax(); });
	Ref<Node> item = getTarget("healingItem"); // hidden where none may be used
	if (isHurt && !view_.autoBattle->getIsAutoBattleEnable() && item && item->isShown() &&
		!ctrl<guideCtrl>().isGuideFinished(itemGuide))
		gGameGuide->startTriggerGuide(itemGuide);
}

void BattleGuide::onGameOver()
{
	if (gGameGuide->getPlayGuideID() != itemGuide)
		return;
	ctrl<guideCtrl>().finishGuide(itemGuide); // who didn't want to heal isn't asked in every battle
	gGameGuide->stopMildGuide();              // or he has let it go
	gGameGuide->stopTriggerGuide();           // what had given way to it comes back
}

// --- what guides ask for

int BattleGuide::getAttackerIndexOfFirstNotHealthFull() const
{
	auto hurt = view_.items->getHealingTargets();
	return hurt.empty() ? 0 : hurt.front()->index;
}

bool BattleGuide::checkIsCarryingBattleItem(int itemID) const
{
	return bool(view_.items->getItemButtonByID(itemID));
}

Ref<Node> BattleGuide::getTarget(const std::string &item) const
{
	if (item.starts_with("battle")) {
		auto words = util::split(item, ":");
		if (words.size() == 2 && words[0] == "battleItem")
			return view_.items->getItemButtonByID(Value(words[1]).toInt());
		auto unit =
			words.size() == 3 && words[0] == "battleTarget" ? view_.getCharByIndex(Value(words[2]).toInt(), words[1]) : nullptr;
		return unit ? view_.items->getBtnUseTarget(*unit) : nullptr;
	}
	int index = getAttackerIndexOfFirstNotHealthFull();
	auto hurt = index ? view_.getCharByIndex(index, BattleDef::BattleSide::ATTACKER) : nullptr;
	if (!hurt)
		return {};
	return item == "healingTarget" ? view_.items->getBtnUseTarget(*hurt) : view_.items->getHealingButton();
}

} // namespace game
