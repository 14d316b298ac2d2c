/*
 * Shows a boss: an enemy with a large bar at the top of the battle view, health in segments and a
 * weak point that can stun it. The constructor loads the bar and the weak point's sign, initData
 * hangs up and fills the bar, and tabShowJoinIn reveals it once the figure has come. shownHealth
 * turns the whole health into the filling of the current segment and has showSegments redraw the
 * rest. For the stun, increaseWeakCount counts the hits of a round, setStunned stops the figure,
 * and onMsg_inputSuccess frees it in the next round.
 */
#include "app/game/battleView/units/BattleBoss.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/result/BattleDamageTally.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "battle/BattleUnitUtils.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/BattleEnum.h"

namespace game {

constexpr int hitsThatStun = 3;

BattleBoss::BattleBoss(Node &layout)
	: BattleEnemy(layout), bar_(loadLayout("battleBossBar")), nodeWeak_(loadLayout("battleWeakPoint"))
{
	// From here hpBar_ and mpBar_ drive the large bar, so the small health bar at the figure is
	// hidden below.
	hpBar_.initComponent(bar_->find<ProgressBar>("progressBossHpShadow"), bar_->find<ProgressBar>("progressBossHp"));
	mpBar_.initComponent(bar_->find<ProgressBar>("progressBossMpShadow"), bar_->find<ProgressBar>("progressBossMp"));
	hpBar_.baseDuration = 1.2;
	for (const char *part : {"bgMonsterHMP", "progressMonsterHp1Shadow", "progressMonsterHp1"})
		child(part)->setVisible(false);
	bar_->setVisible(false);
	nodeWeak_->setVisible(false);
	nodeBars_->addChild(nodeWeak_, 65); // with them over all figures
	child("labelStun")->setVisible(false);
}

BattleBoss::~BattleBoss()
{
	// The bar hangs under nodeTop and not under the boss's own node, so it would stay on the
	// screen if it were not taken away here.
	bar_->removeFromParent();
}

void BattleBoss::initData()
{
	battleView->child("nodeTop")->addChild(bar_);
	// Read before BattleEnemy::initData, so that health drawn from there on is already split into
	// the right number of segments.
	segments_ = data.hero["segments"].toInt(1);
	setLocalString(*bar_->find<Label>("labelBossName"), i18nt(monsterStateRead::getName(heroID)));
	bar_->find<Sprite>("iconBoss")->setSpriteFrame(resourceRead::getAvatarHeadL(avatarID), false);
	if (gBattleMgr->getBattleType() == BattleTypeEnum::ALLIANCE_BOSS && ctrl<AllianceBossCtrl>().getBossInfo_isRare())
		bar_->find<Sprite>("bgBossBar")->setSpriteFrame("bg_unitbars_rare", false);
	BattleEnemy::initData();
	for (const char *part : {"progressMonsterMp1Shadow", "progressMonsterMp1"})
		child(part)->setVisible(false);
	if (battle::BattleCfgUtils::checkIsMonsterMythTitan(monsterStateRead::getCfg(heroID)))
		riseFromMist();
	buffGroup->init(BattleBuffGroup::GroupType::Boss);
	buffGroup->node.setPosition(-68, -39);
	child("nodeAttackTip")->setPosition(-92, 0);
}

// Its feet are hardly seen.
void BattleBoss::riseFromMist()
{
	constexpr double below = 80;
	child("node_color")->setVisible(false);
	Rect figure = getCharacterRect();
	// For a figure of 200 by 300 the mask is 400 by 470. Anchored at its lower edge and set 80
	// below the node, it reaches from y -80 to 390.
	auto mask = make<Sprite>("maskTest_02.png", Size{figure.width * 2, figure.height * 1.3 + below});
	mask->setAnchorPoint({0.5, 0});
	mask->setPosition(0, -below);
	// The sprite is not to be seen itself; it serves the avatar through enableMask.
	mask->setVisible(false);
	node.addChild(mask, -999, "gradientMaskSprite");
	avatarView_->enableMask(mask);
	auto mist = ZadaDPlayCreatorAnim(*this, {.layout = "effect_titan_mist", .addToObj = Ref<Node>(&node), .loop = true});
	if (mist.node)
		mist.node->setLocalZOrder(66);
}

void BattleBoss::updateView_HP(bool isNeedAction)
{
	BattleEnemy::updateView_HP(isNeedAction);
	// A boss that can't die shows the damage done to it instead of its health. When an animation
	// is wanted, the label is left to changeCumulativeDamage, which rolls the number up.
	if (isNoDead) {
		if (!isNeedAction)
			bar_->find<Label>("labelBossHp")->setString(groupThousands(cumulativeDamage_));
		return;
	}
	// Health below 0 is written as 0.
	bar_->find<Label>("labelBossHp")
		->setString(groupThousands(std::max<int64_t>(0, getAttr_healthCurrent())) + "/" + groupThousands(getAttr_healthMax()));
}

void BattleBoss::changeCumulativeDamage(int64_t damage)
{
	if (damage <= 0)
		return;
	// exchange stores the new sum and hands back the old one: 500 and a hit of 200 make the label
	// roll from 500 to 700.
	int64_t before = std::exchange(cumulativeDamage_, cumulativeDamage_ + damage);
	BattleDamageTally::roll(*bar_->find<Label>("labelBossHp"), before, cumulativeDamage_);
}

// Of the segment that is being emptied. The next one lies behind it already.
double BattleBoss::shownHealth()
{
	// With three segments and half the health, whole is 1.5: two segments are left, and the
	// current one is filled to 1.5 - 1 = 0.5. At full health whole is 3 and the result 1, not 0,
	// because ceil keeps a full segment as the current one.
	double whole = BattleEnemy::shownHealth() * segments_;
	int left = static_cast<int>(std::ceil(whole));
	if (left != segmentsLeft_)
		showSegments(left);
	return left > 0 ? whole - (left - 1) : 0;
}

void BattleBoss::showSegments(int left)
{
	static constexpr Color colours[] = {{255, 255, 255}, {255, 190, 90}, {190, 150, 255}, {120, 210, 255}};
	// Segment 1 has the first colour, and after four they repeat, so segment 5 looks like segment
	// 1. The max keeps 0 from becoming a negative index.
	auto colourOf = [](int segment) { return colours[static_cast<size_t>(std::max(0, segment - 1)) % std::size(colours)]; };
	// Has to be read before segmentsLeft_ is overwritten. It is false when the count comes from 0
	// or falls to 0, and then the bar neither refills nor does the number jump.
	bool isFurther = segmentsLeft_ > 0 && left > 0;
	segmentsLeft_ = left;
	bar_->find("progressBossHp")->setColor(colourOf(left));
	auto next = bar_->find("progressBossHpNext");
	next->setVisible(left > 1);
	next->setColor(colourOf(left - 1));
	auto number = bar_->find<Label>("labelBossSegments");
	number->setVisible(segments_ > 1);
	number->setString("x" + std::to_string(std::max(0, left)));
	if (!isFurther)
		return;
	// The bar starts full for the new segment and falls from there. Otherwise it would seem to
	// fill up from the remainder of the old one.
	hpBar_.initBarPercent(1);
	number->stopAllActions();
	number->run(sequence({scaleTo(0.1, 1.8), scaleTo(0.2, 1)}));
}

Tab BattleBoss::tabShowJoinIn()
{
	return flow([this](Context &c) -> Flow<> {
		co_await c.call("come", BattleEnemy::tabShowJoinIn());
		bar_->setVisible(true);
		// Lets the fade reach the parts of the bar, not just its root node.
		bar_->setCascadeOpacityEnabledEx(true);
		bar_->setOpacity(0);
		bar_->setScale(0.3, 1);
		bar_->run(together({fadeIn(0.2), eased(scaleTo(0.35, 1), "outBack")}));
	});
}

Flow<> BattleBoss::deadAnimation(Context &c)
{
	// A stunned avatar has play speed 0 and would stand still through its own death, so the stun
	// has to end first.
	setStunned(false);
	nodeWeak_->setVisible(false);
	// The bar fades beside the death animation; the flow waits for the latter alone.
	bar_->run(sequence({delay(0.8), fadeOut(0.4), hide()}));
	co_await c.call("boss", flow([this](Context &inner) { return BattleEnemy::deadAnimation(inner); }));
}

void BattleBoss::playRevivalAnim()
{
	BattleEnemy::playRevivalAnim();
	// The fade started by deadAnimation may still be running and would hide the bar again at its
	// end.
	bar_->stopAllActions();
	bar_->setVisible(true);
	bar_->setOpacity(255);
}

// --- its weak point

void BattleBoss::updateWeakPointPos(double x, int column)
{
	// A sign that already stands in this column is left alone, so that it doesn't vanish and
	// reappear. A hidden one is shown anew, even in the same column.
	if (column == weakPointPos_ && nodeWeak_->isVisible())
		return;
	weakPointPos_ = column;
	// The sign is a child of nodeBars_, so that node's height is taken off: a figure 400 tall with
	// its bars at y 50 gives 200 - 50 = 150.
	double to = x - node.getPositionX(), height = getCharacterRect().height / 2 - nodeBars_->getPositionY();
	nodeWeak_->setCascadeOpacityEnabledEx(true);
	nodeWeak_->stopAllActions();
	std::vector<Ref<Action>> steps;
	if (nodeWeak_->isVisible())
		steps.push_back(together({scaleTo(0.1, 0), fadeOut(0.1)}));
	// The move waits for this step, so that the old sign shrinks where it stood and the new one
	// grows in its new place.
	steps.push_back(call([this, to, height] {
		nodeWeak_->setVisible(true);
		nodeWeak_->setScale(0);
		nodeWeak_->setPosition(to, height);
		soundAux->playName("sound_boss_weak");
	}));
	steps.push_back(together({sequence({scaleTo(0.3, 1.2), scaleTo(0.3, 1)}), fadeIn(0.1)}));
	nodeWeak_->run(sequence(steps));
	// The pulse runs on an inner node, because the steps above already scale nodeWeak_ itself.
	auto pulse = nodeWeak_->find("nodeWeakAni");
	pulse->stopAllActions();
	pulse->run(forever(sequence({scaleTo(0.5, 1.2), scaleTo(0.5, 1)})));
}

double BattleBoss::getGemHitOffsetY() const
{
	return std::max(BattleEnemy::getGemHitOffsetY(), 0.4 * getCharacterRect().height);
}

Point BattleBoss::getOffsetOfGemAttackedEffectLabel(const Value &gem) const
{
	constexpr double columnWidth = 86;
	// Moves the label to the column of the gem that hit: with the boss at column 3, a gem in
	// column 5 gives 86 * 2 = 172. Without a column the offset is 0.
	return {columnWidth * (gem["col"].toReal(enemyPosX) - enemyPosX), 0};
}

void BattleBoss::onBattleAction_RoundBegin(int round, bool isAttacker)
{
	BattleEnemy::onBattleAction_RoundBegin(round, isAttacker);
	round_ = round;
	// Hits on the weak point don't carry over: the three that stun must fall in one round.
	weakPointHitCount_ = 0;
}

void BattleBoss::increaseWeakCount()
{
	// Further hits leave the count at 3, and the test of the flag keeps the stun from being
	// started a second time.
	weakPointHitCount_ = std::min(weakPointHitCount_ + 1, hitsThatStun);
	if (weakPointHitCount_ == hitsThatStun && !isInWeakPointHitStunState_ && !isLogicDead) // the fall looks its own way
		setStunned(true);
}

void BattleBoss::onMsg_inputSuccess()
{
	// A stun from round 4 ends with the first successful input of round 5. Input that comes while
	// it is still round 4 doesn't wake the boss.
	if (isInWeakPointHitStunState_ && round_ == stunRound_ + 1)
		setStunned(false);
}

void BattleBoss::setStunned(bool stunned)
{
	if (stunned) {
		soundAux->playName("sound_boss_stun");
		// Remembered for onMsg_inputSuccess, which measures the length of the stun from this
		// round.
		stunRound_ = round_;
	}
	isInWeakPointHitStunState_ = stunned;
	avatarView_->setPlaySpeed(stunned ? 0 : 1);
	auto caption = child("labelStun");
	caption->setVisible(stunned);
	caption->setPosition(0, getCharacterRect().height * 0.2); // before the legs: his face and his weak point stay free
}

} // namespace game
