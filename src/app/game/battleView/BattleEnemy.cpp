/*
 * Shows an enemy on the battlefield: its bars, the countdown to its strike, the mark of the chosen
 * target, and its animations. The figure hangs below nodeSpineRoot_, so hops, dodges, strikes and
 * death move that root and carry the figure along. A tap passes through the battle's casting,
 * which keeps the choice. Animations returned as Tabs last as long as the battle should wait,
 * which may be shorter than the motion itself. Dying leaves parts faded, shifted and hidden, and
 * playRevivalAnim undoes that.
 */
#include "app/game/battleView/BattleEnemy.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/read/gemRead.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/read/monsterStateRead.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "battle/BattleUnitUtils.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace game {

using namespace engine;

// Tags let a new move or zoom replace the running one without stopping other actions on the same
// node, such as a fade.
constexpr int tag_moves = 100, tag_zoom = 101, tag_flash = 1231;

BattleEnemy::BattleEnemy(Node &layout) : BattleChar(layout)
{
	hpBar_.initComponent(child<ProgressBar>("progressMonsterHp1Shadow"), child<ProgressBar>("progressMonsterHp1"));
	mpBar_.initComponent(child<ProgressBar>("progressMonsterMp1Shadow"), child<ProgressBar>("progressMonsterMp1"));
	avatarView_ = gameUnitViewsUtils::createAvatarBattleView();
	nodeSpineRoot_->addChild(avatarView_->getNode(), 0, "avatarBattleView");
	child<Button>("btnSelect")->setClickCallback([this] { onBtnSelectEnemy(); });
	// The button's own sound and motion are off because a successful choice plays its own sound; a
	// refused tap stays without one.
	child<Button>("btnSelect")->enableClickSound(false);
	child<Button>("btnSelect")->enableClickAction(false);
	child("bgSelect")->setVisible(false);
}

void BattleEnemy::initData()
{
	Value cfg = monsterStateRead::getCfg(heroID);
	// The avatar and its scale are set before getCharacterRect is asked below, since that measures
	// the figure as it stands.
	gameUnitViewsUtils::updateAvatarBattleView(*avatarView_, avatarID);
	// bodyScale is a percentage, 100 when missing: 150 makes the figure one and a half times as
	// large.
	avatarView_->setExtraScale(cfg["bodyScale"].toReal(100) / 100);
	child<Sprite>("sp_color")->setSpriteFrame("round_combat_" + gemRead::getElementWord(factionType), false);
	bool showsMana = cfg["manaShow"].toInt(1) != 0;
	for (const char *part : {"progressMonsterMp1", "progressMonsterMp1Shadow"})
		child(part)->setVisible(showsMana);
	Rect figure = getCharacterRect();
	auto select = child<Button>("btnSelect");
	// Small figures still get an area of at least 100 by 100 to tap.
	select->setContentSize(std::max(100.0, figure.width), std::max(100.0, figure.height));
	select->setPosition(0, select->getContentSize().height / 2);
	updateView_HP(false);
	updateView_MP(false);
	updateCDCounter();
}

Rect BattleEnemy::getCharacterRect() const
{
	// Lower limits keep the bars' and effects' anchor points sensible for tiny figures. A figure
	// 60 wide and 150 high gives {-40, 0, 80, 150}: centred on the feet and rising from them.
	Rect figure = avatarView_->getViewBoundingBox();
	return {-std::max(80.0, figure.width) / 2, 0, std::max(80.0, figure.width), std::max(100.0, figure.height)};
}

// --- what it shows

void BattleEnemy::updateView_HP(bool isNeedAction)
{
	// A maximum of 0 counts as 1, which avoids a division by zero.
	double rate = static_cast<double>(getAttr_healthCurrent()) / static_cast<double>(std::max<int64_t>(1, getAttr_healthMax()));
	isNeedAction ? hpBar_.setBarPercent(rate) : hpBar_.initBarPercent(rate);
}

void BattleEnemy::updateView_MP(bool isNeedAction)
{
	double rate = static_cast<double>(getAttr_manaCurrent()) / static_cast<double>(std::max<int64_t>(1, getProperty("manaMax")));
	isNeedAction ? mpBar_.setBarPercent(rate) : mpBar_.initBarPercent(rate);
	// The skill group on display is picked by current mana, so the countdown may change with it.
	updateCDCounter();
}

// Rounds until it strikes; "S" when that will be a skill.
void BattleEnemy::updateCDCounter()
{
	Value group = battle::BattleCfgUtils::getShowSkillGroup(data.hero["skillGroups"], getAttr_manaCurrent());
	auto tip = child("nodeAttackTip");
	// Set before the early returns, so that the tip also disappears when the unit is dead or has
	// no group to show.
	tip->setVisible(bool(group) && !isDead);
	if (!group)
		return;
	int counter = std::max(1, group["cdCounter"].toInt());
	bool isNormal = group["isNormalAttack"].toBool();
	// An unchanged countdown leaves here; otherwise each refresh of the mana bar would make the
	// number pop again.
	if (counter == cdCounter_ && isNormal == isNormalAttack_)
		return;
	cdCounter_ = counter;
	isNormalAttack_ = isNormal;
	auto label = child<Label>("labelAttackTipNum");
	// A skill 3 rounds away shows "3" and at the last round "S"; a normal attack shows "1" then.
	// Both take the warning colour at that point.
	label->setString(counter <= 1 && !isNormal ? "S" : std::to_string(counter));
	label->setTextColor(counter <= 1 ? Color{255, 90, 60} : Color{});
	label->stopAllActions();
	label->run(sequence({scaleTo(0.14, 1.8), scaleTo(0.14, 1)}));
}

void BattleEnemy::setBgSelectVisible(bool visible)
{
	auto mark = child("bgSelect");
	// Asking for the state it already has must not restart the pulse.
	if (visible == mark->isVisible())
		return;
	mark->setVisible(visible);
	mark->stopAllActions();
	if (visible)
		mark->run(forever(sequence({scaleTo(0.4, 1.12), scaleTo(0.4, 1)})));
}

void BattleEnemy::onBtnSelectEnemy()
{
	// The logical death counts here: the rules may have killed the enemy while its death is still
	// to be played, and it must not be chosen any more.
	if (!battleView || isLogicDead || battleView->casting->checkIsEnemySelected(uniqueID))
		return;
	// Protection by a taunt is tested before selecting, so a refused tap leaves the earlier choice
	// in place and raises a notice.
	if (battleView->casting->checkIsCharProtected(data.battleSide, uniqueID))
		return directPlayNoticeLabel(991108);
	battleView->casting->selectEnemy(uniqueID);
	soundAux->playName("sound_battle_enemyclick");
	send("MESSAGE_BATTLE_ON_SELECT_DEFENDER", {{"view", uniqueID}});
}

// --- coming

Tab BattleEnemy::tabShowJoinIn()
{
	return flow([this](Context &) -> Flow<> {
		node.setVisible(true);
		for (auto &part : {nodeSpineRoot_, bottomColorNode_, nodeBars_}) {
			// The parts are groups; without cascading, their opacity would not reach the children.
			part->setCascadeOpacityEnabledEx(true);
			part->setOpacity(0);
		}
		ZadaDPlayCreatorAnim(*this, {.layout = "defenderJoinIn_" + gemRead::getElementWord(factionType), .addToObj = Ref<Node>(&node), .isAutoRemove = true});
		bottomColorNode_->setScale(0.2);
		bottomColorNode_->run(together({fadeIn(0.15), eased(scaleTo(0.25, 1), "outBack")}));
		// The coloured ground comes first, then the figure drops onto it from a height of 60, and
		// the bars follow once it has landed. The whole entry takes 0.12 + 0.3 + 0.2 = 0.62
		// seconds.
		co_await g_t::delay(0.12);
		nodeSpineRoot_->setPositionY(60);
		nodeSpineRoot_->run(together({fadeIn(0.15), eased(moveTo(0.3, {0, 0}), "outBounce")}));
		co_await g_t::delay(0.3);
		nodeBars_->run(fadeIn(0.2));
		co_await g_t::delay(0.2);
	});
}

// --- being hit, striking, dying

void BattleEnemy::playAttacked()
{
	avatarView_->setViewFlip(false);
	auto root = nodeSpineRoot_;
	// A hit that arrives during an earlier hop starts again from the resting place, so quick hits
	// do not pile up moves.
	root->stopActionByTag(tag_moves);
	root->setPosition(0, 0);
	root->run(sequence({moveTo(1 / 15.0, {0, 10}), moveTo(1 / 12.0, {0, 0})}), tag_moves);
	auto circle = child("node_color");
	circle->stopActionByTag(tag_zoom);
	circle->setScale(1.3);
	circle->run(sequence({delay(1 / 30.0), scaleTo(1 / 15.0, 1)}), tag_zoom);
	avatarView_->flash({255, 90, 70}, 0.12);
}

void BattleEnemy::playDogeAnim()
{
	nodeSpineRoot_->stopActionByTag(tag_moves);
	// Both moves have absolute targets, so the figure ends at its resting place wherever the
	// stopped move had left it.
	nodeSpineRoot_->run(sequence({moveTo(0.1, {36, 0}), moveTo(0.18, {0, 0})}), tag_moves);
}

Tab BattleEnemy::attack(const std::string &animation)
{
	return flow([this, animation](Context &) -> Flow<> {
		avatarView_->playAnimation(animation);
		nodeSpineRoot_->stopActionByTag(tag_moves);
		// Rising takes 0.18 seconds and the lunge 0.12, so the wait of 0.3 below ends at the
		// lowest point, the moment of the blow. The 0.2 seconds of return play on while the battle
		// continues.
		nodeSpineRoot_->run(sequence({eased(moveTo(0.18, {0, 14}), "EaseSineOut"), eased(moveTo(0.12, {0, -34}), "EaseSineIn"), moveTo(0.2, {0, 0})}), tag_moves);
		co_await g_t::delay(0.3);
	});
}

Tab BattleEnemy::tabNormalAttackAnimation() { return attack("attack"); }

Tab BattleEnemy::tabSkillAttackAnimation(int skillGroupID)
{
	// The banner is put up in the call itself, outside the returned flow that plays the strike.
	auto banner = ZadaDPlayCreatorAnim(*this, {.layout = "BattleSkillNoticeView", .addToObj = Ref<Node>(&node), .isAutoRemove = true});
	if (banner.node) {
		banner.node->setLocalZOrder(100);
		// Ten units above the figure's top, which differs from enemy to enemy.
		banner.node->setPosition(0, getCharacterRect().height + 10);
		setLocalString(*banner.node->find<Label>("labelSkillName"), getActiveSkillName(skillGroupID));
	}
	return attack("skill");
}

Tab BattleEnemy::tabPlaySkillEfxShow()
{
	return flow([this](Context &) -> Flow<> {
		soundAux->playName("sound_battle_enemycast");
		ZadaDPlayCreatorAnim(*this, {.layout = "defenderSkillStart_" + gemRead::getElementWord(factionType) + "_fg",
									 .addToObj = Ref<Node>(&node),
									 .isAutoRemove = true});
		co_await g_t::delay(0.35);
	});
}

Tab BattleEnemy::tabPlayDeadAnim()
{
	return flow([this](Context &) -> Flow<> {
		setBgSelectVisible(false);
		soundAux->playName("sound_battle_enemydeath");
		child("btnSelect")->setVisible(false);
		nodeBars_->run(fadeOut(0.2));
		bottomColorNode_->run(together({fadeOut(0.3), scaleTo(0.3, 1.6)}));
		nodeSpineRoot_->stopActionByTag(tag_moves);
		nodeSpineRoot_->run(together({fadeOut(0.45), eased(moveBy(0.45, {0, 26}), "EaseSineOut")}));
		ZadaDPlayCreatorAnim(*this, {.layout = "enemyDiedExit2", .addToObj = Ref<Node>(&node), .isAutoRemove = true});
		// Outlasts the longest fade, 0.45 seconds; hiding the node sooner would cut it off.
		co_await g_t::delay(0.5);
		node.setVisible(false);
	});
}

void BattleEnemy::playRevivalAnim()
{
	node.setVisible(true);
	child("btnSelect")->setVisible(true);
	for (auto &part : {nodeSpineRoot_, bottomColorNode_, nodeBars_}) {
		// Remaining fades and moves of the death are stopped first, or they would work against the
		// fade-in and the reset.
		part->stopAllActions();
		// Death widens the coloured ground to 1.6, which this takes back.
		part->setScale(1);
		part->run(fadeIn(0.3));
	}
	// Death lifts the figure by 26 with a relative move, so the resting place has to be set again.
	nodeSpineRoot_->setPosition(0, 0);
}

} // namespace game
