/*
 * Drives what the player sees of one enemy, from its entrance through hits, blows and casts to its
 * death or revival. The constructor wires the layout's nodes and initData() then fills them from
 * configuration; after that, changes of health, mana and round come in from outside and end in
 * bars, a counter and a ready pose. Timed scenes are flows, and some end before their motion does:
 * a blow returns when it lands, while the figure is still on its way back. Hits, dodges, leaps and
 * deaths all move nodeSpineRoot_ under one tag, so a new motion has to stop the old one first.
 * Death hides the node but keeps it, and revival has to undo whatever death changed.
 */
#include "app/game/battleView/units/BattleEnemy.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/tabMachine/tabAction.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleUnitTips.h"
#include "app/game/commonView/effects/colorFlash.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "battle/BattleUnitUtils.h"
#include "engine/base/Random.h"
#include "engine/draw/Groups.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

// Tags let one motion be stopped without ending others on the same node: moves belong to
// nodeSpineRoot_, zoom to node_color, flash to the figure and sp_color.
constexpr int tag_moves = 100, tag_zoom = 101, tag_flash = 1231;
constexpr Color ember{255, 96, 32}, burnt{30, 12, 20};

BattleEnemy::BattleEnemy(Node &layout) : BattleChar(layout)
{
	hpBar_.initComponent(child<ProgressBar>("progressMonsterHp1Shadow"), child<ProgressBar>("progressMonsterHp1"));
	mpBar_.initComponent(child<ProgressBar>("progressMonsterMp1Shadow"), child<ProgressBar>("progressMonsterMp1"));
	avatarView_ = gameUnitViewsUtils::createAvatarBattleView();
	nodeSpineRoot_->addChild(avatarView_->getNode(), 0, "avatarBattleView");
	child<Button>("btnSelect")->setClickCallback([this] { onBtnSelectEnemy(); });
	// Only a press that begins on a living enemy opens the tips; every other phase closes them.
	// isTipOpen_ remembers whose press it was, so that deadAnimation() can close them when the
	// button goes away under the finger.
	child<Button>("btnSelect")->setLongPressCallback([this](Button &, TouchPhase phase) {
		bool isWanted = phase == TouchPhase::began && !isLogicDead;
		if (isWanted)
			BattleUnitTips::openFor(*this, child<Label>("labelAttackTipNum")->getString());
		else
			BattleUnitTips::closeAll();
		isTipOpen_ = isWanted;
	});
	// onBtnSelectEnemy() plays its own sound, and only when the tap is accepted.
	child<Button>("btnSelect")->enableClickSound(false);
	child<Button>("btnSelect")->enableClickAction(false);
	child("bgSelect")->setVisible(false);
	child("nodeBuffSpecial")->setVisible(false);
	addQueues(node);
	buffGroup->node.setPosition(-50, -10);
	followerQueue->node.setPosition(0, 22); // before its feet
	liftBars(true);
}

// The order matters: fitFormation() sets the scale that the figure is then drawn with, and the
// mana bar must be shown or hidden before updateView_MP(), whose glow depends on the bar being
// visible. Bars are set with false here, so they start at their values instead of running there.
void BattleEnemy::initData()
{
	Value cfg = monsterStateRead::getCfg(heroID);
	constexpr int invader = 1;
	if (cfg["undead"].toInt() == 1 || cfg["bossType"].toInt() == invader)
		isNoDead = true;
	fitFormation();
	updateCharacterAvatarView();
	child<Sprite>("sp_color")->setSpriteFrame("round_combat_" + gemRead::getElementWord(factionType), false);
	initEfxCircle();
	bool hasSkill = false;
	for (const Value &group : data.hero["skillGroups"].items())
		hasSkill |= !group["isNormalAttack"].toBool();
	// The configuration decides; without an entry, mana is shown only to those with something to
	// spend it on. A unit whose groups are all normal attacks gets 0, and both bar parts are
	// hidden.
	bool showsMana = cfg["manaShow"].toInt(hasSkill) != 0;
	for (const char *part : {"progressMonsterMp1", "progressMonsterMp1Shadow"})
		child(part)->setVisible(showsMana);
	updateView_HP(false);
	updateView_MP(false);
	updateCDCounter();
}

void BattleEnemy::initEfxCircle()
{
	Ref<Node> place = child("nodeEfxCircleContianer");
	// Cleared first, or a second call would stack another looping circle on the old one.
	place->removeAllChildren();
	ZadaDPlayCreatorAnim(
		*this, {.layout = "effect_monster_circle_" + gemRead::getElementWord(factionType), .addToObj = place, .loop = true});
}

// It, its circle and its bars are as large as its place in the formation allows; what stands beside the bars moves along.
void BattleEnemy::fitFormation()
{
	constexpr double columnWidth = 88;
	Value formation = gConfig->getServerConfig("formation_array", gBattleMgr->getFormationArrayID(data.waveRound), true);
	circleScale_ = formation["circleSize"].at(index).toReal(1);
	bottomColorNode_->setScale(circleScale_);
	figureScale_ = formation["bodySize"].at(index).toReal(1);
	// How much the health bar must grow, negative if it shrinks. With hpSize 1.5 and a bar 88 wide
	// it is 132 - 88 = 44: each part gets 44 wider and what stands beside moves 22 outwards. It is
	// measured from the present width, so a repeated call finds 0 and changes nothing.
	double wider = columnWidth * formation["hpSize"].at(index).toReal(1) - child("progressMonsterHp1")->getContentSize().width;
	for (const char *part : {"bgMonsterHMP", "progressMonsterHp1Shadow", "progressMonsterHp1", "progressShield",
							 "progressMonsterMp1Shadow", "progressMonsterMp1", "manaFull"}) {
		Size size = child(part)->getContentSize();
		child(part)->setContentSize(size.width + wider, size.height);
	}
	// The sign of x tells the side: the buff group at -50 goes left, and what stands at 0 or more
	// goes right.
	for (auto &beside : {child("nodeAttackTip"), child("nodeBuffSpecial"), Ref<Node>(&buffGroup->node)}) // on either side
		beside->setPositionX(beside->getPositionX() + (beside->getPositionX() < 0 ? -wider : wider) / 2);
}

void BattleEnemy::updateCharacterAvatarView()
{
	gameUnitViewsUtils::updateAvatarBattleView(*avatarView_, avatarID);
	// bodyScale is a percentage and is multiplied by the formation's share: 120 in a place of 0.5
	// gives 0.6. This comes before the figure is measured, as the button below takes its size from
	// the result.
	avatarView_->setExtraScale(monsterStateRead::getCfg(heroID)["bodyScale"].toReal(100) / 100 * figureScale_);
	Rect figure = getCharacterRect();
	auto select = child<Button>("btnSelect");
	// Small figures still get a button of at least 100 by 100 to tap.
	select->setContentSize(std::max(100.0, figure.width), std::max(100.0, figure.height));
	select->setPosition(0, select->getContentSize().height / 2);
}

Rect BattleEnemy::floatTextArea(int curveType) const
{
	// The areas are relative to the feet. A notice starts at 90% of the height but no higher than
	// 150: a figure of 100 has it at 90, one of 200 at 150. Debuffs and buffs share the strip
	// under the feet, left and right half, so that they don't cover each other.
	double height = getCharacterRect().height;
	switch (curveType) {
	case BattleDef::FloatTextCurveType::CURVE_EFFECT_NOTICE:
		return {-25, std::min(height * 0.9, 150.0), 50, 20}; // below the bar of a tall boss
	case BattleDef::FloatTextCurveType::CURVE_DEBUFF_ALERT: return {-50, -30, 50, 30};
	case BattleDef::FloatTextCurveType::CURVE_BUFF_ALERT: return {0, -30, 50, 30};
	default: return {-45, 40, 90, std::max(60.0, height * 0.55)};
	}
}

void BattleEnemy::showBuffSpecial(int buffID)
{
	buffSpecialID_ = buffID;
	child<Sprite>("iconBuffSpecial")->setSpriteFrame(skillRead::getSkillBuffIconRes(buffID), false);
	child("nodeBuffSpecial")->setVisible(true);
}

void BattleEnemy::hideBuffSpecial(int buffID)
{
	// A buff that ends may take away only its own icon. If 5 is shown, then 7, and 5 ends, the
	// icon of 7 stays.
	if (buffID == buffSpecialID_)
		child("nodeBuffSpecial")->setVisible(false);
}

Rect BattleEnemy::getCharacterRect() const
{
	// Only the size is taken from the figure. The rectangle is centred on x = 0 and stands on y =
	// 0 wherever the figure's own box lies, and its minimum of 80 by 100 keeps text and effects
	// spread out over tiny figures.
	Rect figure = avatarView_->getViewBoundingBox();
	return {-std::max(80.0, figure.width) / 2, 0, std::max(80.0, figure.width), std::max(100.0, figure.height)};
}

// --- what it shows

double BattleEnemy::shownHealth()
{
	// A maximum of 0 counts as 1, so there is no division by zero. The casts are needed because
	// whole numbers would lose the fraction.
	return static_cast<double>(getAttr_healthCurrent()) / static_cast<double>(std::max<int64_t>(1, getAttr_healthMax()));
}

void BattleEnemy::updateView_HP(bool isNeedAction)
{
	double rate = shownHealth();
	isNeedAction ? hpBar_.setBarPercent(rate) : hpBar_.initBarPercent(rate);
}

void BattleEnemy::updateView_MP(bool isNeedAction)
{
	double rate = static_cast<double>(getAttr_manaCurrent()) / static_cast<double>(std::max<int64_t>(1, getProperty("manaMax")));
	isNeedAction ? mpBar_.setBarPercent(rate) : mpBar_.initBarPercent(rate);
	auto glow = child("manaFull");
	// A full bar that is hidden doesn't glow.
	bool isSeen = isMPFull && child("progressMonsterMp1")->isVisible();
	// Only a change restarts the pulse; otherwise each gain of mana would throw it back to its
	// start.
	if (isSeen != glow->isVisible()) {
		glow->stopAllActions();
		glow->setVisible(isSeen);
		glow->run(forever(sequence({fadeTo(0.4, 90), fadeTo(0.4, 255)})));
	}
	// Mana also decides whether the next strike is shown as a skill, so the counter follows it.
	updateCDCounter();
}

void BattleEnemy::onBattleAction_RoundBegin(int, bool isAttacker)
{
	// Enemies are the defenders, so while the attackers' round runs, the mana of the enemy's own
	// next round is still to come and updateCDCounter() adds it in advance. Once its own round
	// begins it must not be counted twice.
	isManaDue_ = isAttacker;
	if (isAttacker) // else it comes now
		updateCDCounter();
}

// Rounds until it strikes; "S" when that will be a skill: by the mana that it will have then, unless it is silenced.
void BattleEnemy::updateCDCounter()
{
	auto host = GameBattle::current();
	int64_t due =
		host && isManaDue_ && !getProperty("unMana") ? host->getManaOfRound(getProperty("manaMax"), getProperty("manaSpeed")) : 0;
	// Current 60 with 20 due is judged as 80. For one who can't use skills -1 is passed, less than
	// even an empty bar.
	int64_t mana = state_canUseSkill() ? getAttr_manaCurrent() + due : -1;
	Value group = battle::BattleCfgUtils::getShowSkillGroup(data.hero["skillGroups"], mana);
	auto tip = child("nodeAttackTip");
	// The dead lose their counter here, and playRevivalAnim() brings it back through the same
	// line.
	tip->setVisible(bool(group) && !isDead);
	if (!group)
		return;
	// A cooldown that has run down to 0 still reads 1: the strike comes in the next round at the
	// earliest.
	int counter = std::max(1, group["cdCounter"].toInt());
	bool isNormal = group["isNormalAttack"].toBool();
	// Called on every change of mana, this mostly finds nothing new, and without the return the
	// label would jump each time. The first call gets through because cdCounter_ starts at 0 and
	// the counter is at least 1.
	if (counter == cdCounter_ && isNormal == isNormalAttack_)
		return;
	cdCounter_ = counter;
	isNormalAttack_ = isNormal;
	auto label = child<Label>("labelAttackTipNum");
	// A skill three rounds away still reads "3"; the letter replaces the number only in the last
	// round.
	label->setString(counter <= 1 && !isNormal ? "S" : std::to_string(counter));
	label->setTextColor(counter <= 1 ? Color{255, 90, 60} : Color{});
	label->stopAllActions();
	label->run(sequence({scaleTo(0.14, 1.8), scaleTo(0.14, 1)}));
	showReadiness();
}

// About to strike, it doesn't stand still, and its counter glows.
void BattleEnemy::showReadiness()
{
	constexpr double seconds = 0.34;
	// Relies on updateCDCounter() having stored both fields just before.
	bool isReady = cdCounter_ <= 1;
	auto glow = child("efxSkillTipContainer");
	glow->stopAllActions();
	glow->run(fadeTo(seconds, isReady ? 255 : 0));
	// Runs beside the fade above: the glow appears once and then keeps on swelling.
	if (isReady)
		glow->run(forever(sequence({scaleTo(0.4, 1.2), scaleTo(0.4, 0.9)})));
	auto plate = child("imgAttackTipReady");
	plate->stopAllActions();
	plate->run(fadeTo(seconds, isReady && !isNormalAttack_ ? 0 : 255)); // a skill shines without it
	isReady ? avatarView_->addAnimReady() : avatarView_->addAnimIdle();
}

void BattleEnemy::setBgSelectVisible(bool visible)
{
	auto mark = child("bgSelect");
	// The mark's visibility is itself the state, which onBtnSelectEnemy() reads too. Showing it
	// twice must not restart its pulse.
	if (visible == mark->isVisible())
		return;
	mark->setVisible(visible);
	mark->stopAllActions();
	// The pulse is a multiple of circleScale_, so the mark fits the circle in small and large
	// places alike: at 1.5 it swings between 1.5 and 1.68.
	if (visible)
		mark->run(forever(sequence({scaleTo(0.4, 1.12 * circleScale_), scaleTo(0.4, circleScale_)})));
}

void BattleEnemy::onBtnSelectEnemy()
{
	// A tap on the enemy already marked does nothing, so neither sound nor message is repeated.
	if (!battleView || isLogicDead || child("bgSelect")->isVisible())
		return;
	// A protected enemy answers with a notice and the target stays as it was.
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
		// The opacity must reach the children, or the figure and bars would stand there in full
		// before their turn.
		for (auto &part : {nodeSpineRoot_, bottomColorNode_, nodeBars_}) {
			part->setCascadeOpacityEnabledEx(true);
			part->setOpacity(0);
		}
		// The light's animation sets the pace: its named frames bring in the circle, then the
		// figure falling from 60 above, then the bars, in whatever order it holds them.
		auto reveal = [this](const std::string &event) {
			if (event == "ShowRound") {
				bottomColorNode_->setScale(0.2 * circleScale_);
				bottomColorNode_->run(together({fadeIn(0.15), eased(scaleTo(0.25, circleScale_), "outBack")}));
			} else if (event == "ShowRole") {
				nodeSpineRoot_->setPositionY(60);
				nodeSpineRoot_->run(together({fadeIn(0.15), eased(moveTo(0.3, {0, 0}), "outBounce")}));
			} else if (event == "ShowHPMP") {
				nodeBars_->run(fadeIn(0.2));
			}
		};
		auto light = ZadaDPlayCreatorAnim(*this, {.layout = "defenderJoinIn_" + gemRead::getElementWord(factionType),
												  .addToObj = Ref<Node>(&node),
												  .frameCallFunc = reveal,
												  .isAutoRemove = true});
		// The light removes itself when done, so a lost parent means the end. If it couldn't be
		// made, the loop is skipped and the lines below show everything at once.
		while (light.node && light.node->getParent())
			co_await g_t::delay(0);
		for (auto &part : {nodeSpineRoot_, bottomColorNode_, nodeBars_}) // also what no event has shown
			part->setOpacity(255);
	});
}

// --- being hit, striking, dying

// It winces, and is thrown back unless it is too heavy for that.
void BattleEnemy::recoil(double strength)
{
	if (isDead)
		return; // its fall goes on
	avatarView_->playAnimWound();
	if (resourceRead::getAvatarConfig(avatarID)["attackSink"].toInt(1) != 1)
		return;
	auto root = nodeSpineRoot_;
	// Begins again from rest, so quick hits in a row don't add up and carry the figure away.
	root->stopActionByTag(tag_moves);
	root->setPosition(0, 0);
	// Strength 1 squeezes it to 1.03 by 0.96 and throws it up 10; strength 2 gives 1.06 by 0.92
	// and 20.
	root->setScale(1 + 0.03 * strength, 1 - 0.04 * strength);
	root->run(
		together({sequence({moveTo(0.05, {0, 10 * strength}), eased(moveTo(0.16, {0, 0}), "EaseSineIn")}), scaleTo(0.16, 1)}),
		tag_moves);
}

void BattleEnemy::playAttacked(const Value &flash)
{
	avatarView_->setViewFlip(false);
	recoil(1);
	auto circle = child("node_color");
	circle->stopActionByTag(tag_zoom);
	circle->setScale(1.3);
	// The circle stays large for a thirtieth of a second so that the hit is seen, then shrinks
	// back.
	circle->run(sequence({delay(1 / 30.0), scaleTo(1 / 15.0, 1)}), tag_zoom);
	playOnHurt(flash["flashTime"].toReal(1 / 30.0), flash["flashFadeTime"].toReal(1 / 15.0));
}

void BattleEnemy::playAttackedBySkill(const Value &flash)
{
	playAttacked(flash);
	// This replaces the weaker recoil that playAttacked() has just begun, as recoil() stops and
	// resets the motion. The throw is 20, not 10 and 20 together.
	recoil(2);
}

void BattleEnemy::flashOnAttacked(double hold, double fade)
{
	playColorFlash(*avatarView_->getViewNode(), {}, hold, fade);
}

void BattleEnemy::playDogeAnim()
{
	nodeSpineRoot_->stopActionByTag(tag_moves);
	nodeSpineRoot_->run(sequence({eased(moveTo(0.35, {36, 0}), "EaseSineOut"), moveTo(0.35, {0, 0})}), tag_moves);
}

// It leaps at the heroes while its figure strikes, and goes back. Ends when the blow lands.
Tab BattleEnemy::attack(const std::string &animation)
{
	// The name is captured as a copy, since the flow may still run when the caller's string is
	// gone.
	return flow([this, animation](Context &) -> Flow<> {
		bool isSkill = animation == "skill";
		double reach = isSkill ? -16 : -50, grown = isSkill ? 1.14 : 1.12;
		auto figure = avatarView_->getViewNode();
		double landing = figure->getEventTime(animation, "skillaction1");
		auto root = nodeSpineRoot_;
		root->stopActionByTag(tag_moves);
		root->setRotation(0);
		// The leap is timed backwards from the animation's own blow. With the event at 0.5 it
		// rises for 0.38 and comes down in 0.12, arriving just then. An event earlier than 0.17
		// still leaves 0.05 for the rise, and the leap arrives a little after it.
		double back = 0.3, down = 0.12, up = std::max(0.05, landing - down);
		Ref<Action> move = sequence({eased(moveTo(up, {0, 14}), "EaseSineOut"), eased(moveTo(down, {0, reach}), "EaseSineIn"),
									 delay(0.1), eased(moveTo(back, {0, 0}), "EaseSineInOut")});
		// The same times as the move, so it is largest when it arrives and shrinks on its way
		// back.
		Ref<Action> size = sequence({delay(up), eased(scaleTo(down, grown), "EaseSineIn"), delay(0.1), scaleTo(back, 1)});
		root->run(together({move, size}), tag_moves);
		avatarView_->playAnimation(animation);
		// Waits for the blow only. The way back goes on under tag_moves while the caller already
		// shows the damage.
		co_await tabWaitBlow(figure, animation);
		if (!isSkill) // a skill shows what it does, and some heal
			ZadaDPlayCreatorAnim(*this, {.layout = "effect_enemy_strike", .addToObj = Ref<Node>(&node), .isAutoRemove = true});
	});
}

// Who has struck counts anew at once. The rules tell it when all have moved, and until then it would seem about to strike.
static void countAnew(BattleEnemy &enemy, int skillGroupID)
{
	// An id of 0 means the normal attacks, any other just the group with that id. With a cd of 3
	// the counter leaves 1 as soon as the blow lands.
	for (Value group : enemy.data.hero["skillGroups"].items())
		if (skillGroupID ? group["skillGroupID"] == skillGroupID : group["isNormalAttack"].toBool())
			group.set("cdCounter", group["cd"]);
	enemy.updateCDCounter();
}

Tab BattleEnemy::tabNormalAttackAnimation()
{
	playVoice("attack");
	return flow([this](Context &c) -> Flow<> {
		co_await c.call("blow", attack("attack"));
		countAnew(*this, 0);
	});
}

Tab BattleEnemy::tabSkillAttackAnimation(int skillGroupID)
{
	auto banner = ZadaDPlayCreatorAnim(
		*this, {.layout = "BattleSkillNoticeView", .addToObj = battleView->floatTextContainer, .isAutoRemove = true});
	// Without the banner the attack still goes on; only the name is missing.
	if (banner.node) {
		constexpr double halfWidth = 120;
		constexpr Point belowFeet{0, -72}; // it leaps up as it casts, and its face stays free
		banner.node->setPosition(battleView->texts->within(node.getPosition() + belowFeet, halfWidth));
		setLocalString(*banner.node->find<Label>("labelSkillName"), i18nt(getActiveSkillName(skillGroupID)));
	}
	return flow([this, skillGroupID](Context &c) -> Flow<> {
		co_await c.call("blow", attack("skill"));
		countAnew(*this, skillGroupID);
	});
}

Tab BattleEnemy::tabPlaySkillEfxShow()
{
	return flow([this](Context &) -> Flow<> {
		soundAux->playName("sound_battle_enemycast");
		std::string word = gemRead::getElementWord(factionType);
		// One half goes behind the figure, the other in front, so that the light surrounds it.
		for (const char *half : {"_bg", "_fg"}) {
			auto start = ZadaDPlayCreatorAnim(
				*this, {.layout = "defenderSkillStart_" + word + half, .addToObj = Ref<Node>(&node), .isAutoRemove = true});
			if (!start.node)
				continue;
			start.node->setScale(bottomColorNode_->getScale());
			// Compared as text, for two pointers to equal literals need not be equal.
			if (half == std::string_view("_bg"))
				start.node->setLocalZOrder(-1);
		}
		// The lasting glow is made at the first cast and kept; later casts show the same node
		// again.
		if (!casting_) {
			casting_ = ZadaDPlayCreatorAnim(
						   *this, {.layout = "defenderSkillDuration_" + word + "_bg", .addToObj = Ref<Node>(&node), .loop = true})
						   .node;
			casting_->setLocalZOrder(-1);
			casting_->setScale(bottomColorNode_->getScale());
			casting_->setCascadeOpacityEnabledEx(true);
		}
		// A fade-out from the last cast may still be running, and its hide() would put out the new
		// glow.
		casting_->stopAllActions();
		casting_->setVisible(true);
		casting_->setOpacity(255);
		// Holds the caller until the light has built up; the glow stays until
		// tabPlaySkillEfxFinish().
		co_await g_t::delay(0.35);
	});
}

Tab BattleEnemy::tabPlaySkillEfxFinish()
{
	// There is no glow if it has not cast yet. The fade runs by itself and the returned tab is
	// empty, so nobody waits for it.
	if (casting_)
		casting_->run(sequence({fadeOut(0.3), hide()}));
	return {};
}

// Among those who are lit its bars are with it, not with the dark ones.
void BattleEnemy::updateLight()
{
	BattleChar::updateLight();
	liftBars(!node.getGroupID());
}

void BattleEnemy::liftBars(bool lift)
{
	for (auto &part : {nodeBars_, Ref<Node>(&buffGroup->node), Ref<Node>(&followerQueue->node)}) {
		part->setGroupID(lift ? director().groups().named("enemyBars") : 0);
		part->setGroupPassedOn(lift);
	}
}

// --- dying

NodeList BattleEnemy::attachments() const
{
	// Death fades exactly these and revival brings the same ones back, so a part added here is
	// covered by both.
	return {nodeBars_, bottomColorNode_, Ref<Node>(&buffGroup->node), Ref<Node>(&followerQueue->node)};
}

// The figure isn't among them: each way of dying lets it vanish in its own manner and time.
void BattleEnemy::fadeOutNodesOnDead()
{
	for (auto &part : attachments()) {
		part->setCascadeOpacityEnabledEx(true);
		part->run(fadeOut(0.3));
	}
}

// The circle below it swells in red light.
void BattleEnemy::flareCircle(double after, double grows)
{
	// Colour and size run on the same times. With after 0.4 and grows 0.5 the red is fullest at
	// 0.9 and gone at 1.15.
	constexpr double fades = 0.25;
	child("sp_color")
		->run(sequence({delay(after), colorFlashTo(grows, ember, ember, 0, 0.8), colorFlashTo(fades, ember, ember, 0.8, 0)}),
			  tag_flash);
	auto circle = child("node_color");
	circle->stopActionByTag(tag_zoom);
	circle->run(sequence({delay(after), scaleTo(grows, 1.3), scaleTo(fades, 1)}), tag_zoom);
}

void BattleEnemy::playInside(const std::string &layout, Point at, double scale)
{
	auto playing = ZadaDPlayCreatorAnim(*this, {.layout = layout, .addToObj = Ref<Node>(&node), .isAutoRemove = true});
	if (!playing.node)
		return;
	playing.node->setPosition(at);
	playing.node->setScale(scale);
	// Above the figure and the bars' usual order, so that bursts cover what they destroy.
	playing.node->setLocalZOrder(70);
}

// Dust in all directions, from its feet up.
void BattleEnemy::puffs(int count)
{
	Rect figure = getCharacterRect();
	for (int i = 0; i < count; i++) {
		// Whole percentages of the figure's size: up to 40% to either side of the middle and from
		// 5% to 75% of its height, so a large enemy gives off dust over a larger area.
		Point at{randomWhole(-40, 40) / 100.0 * figure.width, randomWhole(5, 75) / 100.0 * figure.height};
		playInside(randomWhole(0, 1) ? "effect_death_gas" : "effect_death_gas_left", at, randomWhole(70, 130) / 100.0);
	}
}

Flow<> BattleEnemy::deadAnimation(Context &c)
{
	// First everything that could outlast the living is ended: mark, tips, button, casting glow,
	// and any leap or recoil. Each variant then starts from an upright, unscaled figure.
	setBgSelectVisible(false);
	// closeAll() closes the tips of others too, so it is called only if this enemy had opened
	// them.
	if (std::exchange(isTipOpen_, false)) // the finger rests on nobody now
		BattleUnitTips::closeAll();
	child("btnSelect")->setVisible(false);
	tabPlaySkillEfxFinish();
	nodeSpineRoot_->stopActionByTag(tag_moves);
	nodeSpineRoot_->setRotation(0);
	nodeSpineRoot_->setScale(1);
	// The variants fade the root, and the figure below it must fade along.
	nodeSpineRoot_->setCascadeOpacityEnabledEx(true);
	int dieType = monsterStateRead::getCfg(heroID)["dieType"].toInt();
	co_await c.call("variant", flow([this, dieType](Context &) {
						switch (dieType) {
						case 2: return dieElite();
						case 3: return dieBoss();
						case 4: return dieDissolve();
						default: return dieNormal();
						}
					}));
	// Hidden, not removed, since playRevivalAnim() may need it again.
	node.setVisible(false);
}

// It is held in its pain for so long before it falls.
static void suffer(gameUnitBaseView &view, double seconds)
{
	constexpr const char *pain = "hit";
	view.playAnimation(pain);
	// Slowed down so that 70% of the clip fills the given time and it can't run out before the
	// fall. A clip of 0.5 held for 1 second plays at 0.35.
	view.setPlaySpeed(0.7 * view.getViewNode()->getAnimationLength(pain) / seconds);
}

static void fall(gameUnitBaseView &view, double speed = 1)
{
	// Sets the speed anew, or the fall would go on in the slow motion that suffer() left behind.
	view.setPlaySpeed(speed);
	view.playDeath();
}

// It is its own self again before it takes on another colour: a mixture of two is a flat, pale shape.
// No brighter, for several may fall within a second.
static Ref<Action> whiteFlash()
{
	return colorFlashTo(7 / 60.0, {}, {}, 0.2, 0.1);
}

// Pale for a moment; then it falls down, burning, and goes up in dust.
Flow<> BattleEnemy::dieNormal()
{
	// The fall takes 0.6, split into 0.2 and 0.4 around the first dust; the figure then sinks and
	// fades for 0.4 within the last 0.45. The colours are done after about 0.92, before the node
	// is hidden at 1.05.
	constexpr double falls = 0.6, quicker = 1.5;
	soundAux->playName("sound_battle_enemydeath");
	auto figure = avatarView_->getViewNode();
	fall(*avatarView_, quicker);
	flareCircle(7 / 60.0, 0.2);
	figure->run(sequence({whiteFlash(), colorFlashTo(0.1, ember, ember, 0.2, 0.4),
						  colorFlashTo(falls - 0.2, ember, burnt, 0.4, 0.6), colorFlashTo(0.3, burnt, burnt, 0.6, 0.85)}),
				tag_flash);
	playInside("effect_death_light_normal", hitPointInside());
	playInside("effect_death_ring_yellow", {0, 4});
	co_await g_t::delay(0.2);
	puffs(3);
	co_await g_t::delay(falls - 0.2);
	fadeOutNodesOnDead();
	playInside("effect_ui_battle_deathNormal", {0, 40});
	puffs(5);
	nodeSpineRoot_->run(together({fadeOut(0.4), eased(scaleTo(0.4, 1.1, 0.7), "EaseSineIn")}), tag_moves);
	co_await g_t::delay(0.45);
}

// It glows and trembles before it bursts.
Flow<> BattleEnemy::dieElite()
{
	auto figure = avatarView_->getViewNode();
	// One second of pain: the trembling lasts 16 times 0.06, that is 0.96, and the burst comes at
	// 59/60, just as it stops. The white flash starts at 0.95 and so falls together with the
	// burst.
	suffer(*avatarView_, 1);
	flareCircle(0.4, 0.5);
	figure->run(sequence({delay(0.35), colorFlashTo(0.6, ember, ember, 0, 0.6), whiteFlash(),
						  colorFlashTo(0.25, burnt, burnt, 0.2, 0.8)}),
				tag_flash);
	nodeSpineRoot_->run(repeat(16, sequence({moveTo(0.03, {5, 0}), moveTo(0.03, {-5, 0})})), tag_moves);
	playInside("effect_death_light_elite", {0, 4});
	co_await g_t::delay(59 / 60.0);
	fall(*avatarView_, 1.4);
	soundAux->playName("sound_battle_enemydeath_red");
	battleView->scene->playShakerEffect(0.25, 10);
	playInside("enemyDiedExit2", hitPointInside());
	playInside("effect_death_ring_purple", {0, 4}, 1.3);
	puffs(9);
	fadeOutNodesOnDead();
	// 0.25 and two thirds make about 0.92, so the figure is gone before the wait of 0.95 ends.
	nodeSpineRoot_->run(sequence({delay(0.25), together({fadeOut(2 / 3.0), eased(scaleTo(2 / 3.0, 1.2, 0.6), "EaseSineIn")})}),
						tag_moves);
	co_await g_t::delay(0.95);
}

// Blow after blow from within, and the last one shakes everything.
Flow<> BattleEnemy::dieBoss()
{
	auto figure = avatarView_->getViewNode();
	Rect area = getCharacterRect();
	// 39 times 0.06 is 2.34, as long as the nine blows of 0.26 below. Change one and the other
	// must follow, or it stands still between blows or shakes on while it falls.
	nodeSpineRoot_->run(repeat(39, sequence({moveTo(0.03, {6, 0}), moveTo(0.03, {-6, 0})})), tag_moves);
	suffer(*avatarView_, 2.4);
	flareCircle(2 / 3.0, 1.4);
	figure->run(colorFlashTo(2.2, ember, ember, 0, 0.6), tag_flash);
	playInside("effect_death_light_elite", {0, 4}, 1.5);
	node.after(0.9, [this] { // its burst is the last blow
		auto light = videoMgr->newVideo(*this, {.name = {"vfx_ui_battle_deathBoss"}, .isAutoRemove = true, .isAdditive = true});
		light->setPosition(hitPointInside());
		node.addChild(light, 70);
	});
	for (int i = 0; i < 9; i++) {
		playInside("effect_ui_battle_deathNormal",
				   {randomWhole(-35, 35) / 100.0 * area.width, randomWhole(15, 85) / 100.0 * area.height}, 0.7);
		battleView->scene->playShakerEffect(0.15, 6);
		puffs(2);
		co_await g_t::delay(0.26);
	}
	fall(*avatarView_, 1.4);
	soundAux->playName("sound_battle_enemydeath_burst");
	battleView->scene->playShakerEffect(0.6, 18);
	// The glow of 2.2 has run out by now, so the two don't mix.
	figure->run(sequence({whiteFlash(), colorFlashTo(0.25, burnt, burnt, 0.2, 0.8)}), tag_flash);
	playInside("enemyDiedExit2", hitPointInside(), 1.8);
	playInside("effect_death_ring_purple", hitPointInside(), 2.2);
	puffs(14);
	fadeOutNodesOnDead();
	co_await g_t::delay(0.15);
	nodeSpineRoot_->run(together({fadeOut(0.6), eased(scaleTo(0.6, 1.15, 0.7), "EaseSineIn")}), tag_moves);
	co_await g_t::delay(0.8);
}

// It is eaten away by its own glow.
Flow<> BattleEnemy::dieDissolve()
{
	fall(*avatarView_);
	// It trembles for 0.48 while it falls, and the glow takes hold at 0.5.
	nodeSpineRoot_->run(repeat(8, sequence({moveTo(0.03, {5, 0}), moveTo(0.03, {-5, 0})})), tag_moves);
	co_await g_t::delay(0.5);
	soundAux->playName("sound_battle_enemydeath");
	battleView->scene->playShakerEffect(0.4, 12);
	playInside("effect_death_light_elite", {0, 4}, 1.5);
	playInside("enemyDiedExit2", hitPointInside(), 1.5);
	fadeOutNodesOnDead();
	// Here the figure itself dissolves and the root isn't faded. The four waits below add up to
	// 1.4, enough for the 1.3 that this takes.
	avatarView_->getViewNode()->run(dissolveAway(1.3), tag_flash);
	for (int i = 0; i < 4; i++) {
		puffs(2);
		co_await g_t::delay(0.35);
	}
}

void BattleEnemy::playRevivalAnim()
{
	node.setVisible(true);
	child("btnSelect")->setVisible(true);
	for (auto &part : attachments()) {
		part->stopAllActions();
		// The circle goes back to the size of its place in the formation; the others have a scale
		// of 1.
		part->setScale(part == bottomColorNode_ ? circleScale_ : 1);
		part->run(fadeIn(0.3));
	}
	nodeSpineRoot_->stopAllActions();
	// Death may have left the root shaken aside and flattened, for instance to 1.1 by 0.7.
	nodeSpineRoot_->setPosition(0, 0);
	nodeSpineRoot_->setScale(1);
	nodeSpineRoot_->run(fadeIn(0.3));
	// The fall ran at its own speed, up to 1.5, and idling would keep it.
	avatarView_->setPlaySpeed(1);
	avatarView_->playAnimIdle();
	auto figure = avatarView_->getViewNode();
	figure->stopActionByTag(tag_flash);
	playColorFlash(*figure, {}, 0.15, 0.3);
	playInside("effect_revival", {});
	// Works only if isDead has been cleared before this call; otherwise the counter stays hidden.
	updateCDCounter(); // the dead have none
}

} // namespace game
