/*
 * Runs one hero's card: it draws health and mana, lets a tap cast the skill, and plays the motions
 * for blows, dodges, death and revival. An accepted tap puts the hero into the queue of
 * battleView->casting, and tabUseSkill later sends the operation and waits for the mana to drop.
 * The lifted, burning look is switched in setVisibleOfMpFullEfx alone, and whether energyReady_ is
 * visible serves as the record of it. Blows and revival read that record to learn at which height
 * the card rests, 12 or 0.
 */
#include "app/game/battleView/units/BattleHero.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/tabAction.h"
#include "app/constdef/CommonDef.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleUnitTips.h"
#include "app/game/commonView/effects/colorFlash.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Random.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Actions.h"

namespace game {

// 103 is taken as well: the lift of a full card runs under tag_head + 1, so that a blow, under
// tag_head, doesn't stop it.
constexpr int tag_head = 102, tag_breath = 104, tag_dodge = 105;

BattleHero::BattleHero(Node &card) : BattleChar(card)
{
	hpBar_.initComponent(child<ProgressBar>("progressbar_hpShadow"), child<ProgressBar>("progressbar_hp"));
	mpBar_.initComponent(child<ProgressBar>("progressbar_mpShadow"), child<ProgressBar>("progressbar_mp"));
	child<Button>("btnHero")->setClickCallback([this] { onClick_BtnHero(); });
	// The button itself stays silent because onClick_BtnHero plays the sound, and only when the
	// cast is accepted.
	child<Button>("btnHero")->enableClickSound(false);
	// Any phase other than began closes the tips, so they stay open no longer than the press.
	child<Button>("btnHero")->setLongPressCallback([this](Button &, TouchPhase phase) {
		phase == TouchPhase::began ? BattleUnitTips::openFor(*this) : BattleUnitTips::closeAll();
	});
	addQueues(*headAni_);
	buffGroup->init(BattleBuffGroup::GroupType::Hero);
	buffGroup->node.setPosition(40, 64);
	followerQueue->node.setPosition(0, 156);
}

void BattleHero::initData()
{
	updateCharacterAvatarView();
	breathe();
	child<Sprite>("bg_img_hero")->setSpriteFrame("bg_herohead_" + gemRead::getElementWord(factionType), false);
	child<Sprite>("QX_headframe_001")->setSpriteFrame("frame_herohead_" + std::to_string(std::max(1, quality)), false);
	child<Sprite>("iconCamp")->setSpriteFrame(gemRead::get_iconCamp(factionType), false);
	updateView_HP(false);
	updateView_MP(false);
	setVisibleOfMpFullEfx(isMPFull);
	// A hero that enters without health is gray at once, with no death played.
	setDeadGray(getAttr_healthCurrent() <= 0);
}

void BattleHero::updateCharacterAvatarView()
{
	child<Sprite>("QX_head_001")->setSpriteFrame(resourceRead::getAvatarHeadL(avatarID), false);
}

void BattleHero::breathe()
{
	// Each half of a breath takes 1.1 to 1.5 seconds, drawn anew for each card, so the row doesn't
	// breathe in step. A breath already running isn't stopped here: deadAnimation has to end it
	// before playRevivalAnim starts another.
	auto head = child("QX_head_001");
	double grown = 1 + 0.03, seconds = randomWhole(110, 150) / 100.0;
	head->run(
		forever(sequence({eased(scaleTo(seconds, 1.008, grown), "EaseSineInOut"), eased(scaleTo(seconds, 1), "EaseSineInOut")})),
		tag_breath);
}

Rect BattleHero::floatTextArea(int curveType) const
{
	switch (curveType) {
	case BattleDef::FloatTextCurveType::CURVE_EFFECT_NOTICE: return {-25, 150, 50, 20};
	case BattleDef::FloatTextCurveType::CURVE_DEBUFF_ALERT: return {-50, 10, 50, 10};
	case BattleDef::FloatTextCurveType::CURVE_BUFF_ALERT: return {0, 0, 50, 20};
	default: return {-35, 70, 70, 50};
	}
}

// --- what it shows

void BattleHero::updateView_HP(bool isNeedAction)
{
	double rate = static_cast<double>(getAttr_healthCurrent()) / static_cast<double>(getAttr_healthMax());
	isNeedAction ? hpBar_.setBarPercent(rate) : hpBar_.initBarPercent(rate);
	num_hp_->setString(groupThousands(getAttr_healthCurrent()));
	constexpr double danger = 0.25;
	// Of 1000 health, 250 is low and 251 is not. Zero isn't low either, so the alarm ends when the
	// hero falls.
	bool isLow = rate > 0 && rate <= danger;
	// The new state is stored and compared with the former one in a single step. What follows runs
	// only when the border is crossed, otherwise each blow would start the pulsing afresh.
	if (isLow == std::exchange(isLow_, isLow))
		return;
	child<ProgressBar>("progressbar_hp")->loadTexture(isLow ? "progressbar_unit_low" : "progressbar_unit_hp");
	num_hp_->setTextColor(isLow ? Color{255, 150, 110} : Color{255, 255, 255});
	num_hp_->stopAllActions();
	// The pulse may have been stopped anywhere between 1 and 1.2, so the size is put back by hand.
	num_hp_->setScale(1);
	Ref<Node> glow = child("dangerGlow");
	glow->stopAllActions();
	glow->setVisible(isLow);
	if (isLow) {
		num_hp_->run(forever(sequence({scaleTo(0.35, 1.2), scaleTo(0.35, 1)})));
		glow->run(forever(sequence({fadeTo(0.7, 60), fadeTo(0.7, 255)})));
	}
}

void BattleHero::updateView_MP(bool isNeedAction)
{
	double rate = static_cast<double>(getAttr_manaCurrent()) / static_cast<double>(getProperty("manaMax"));
	isNeedAction ? mpBar_.setBarPercent(rate) : mpBar_.initBarPercent(rate);
	if (isMPFull && isNeedShowMPFull) {
		// Used up at once, so that further updates with full mana don't repeat the sound until the
		// flag is set again.
		isNeedShowMPFull = false;
		soundAux->playName("sound_battle_manafull");
		setVisibleOfMpFullEfx(true);
	} else if (!isMPFull && !innerFlag_isUseSkill_) {
		// While a cast is under way the light is left alone here, and tabUseSkill settles it when
		// its wait is over.
		setVisibleOfMpFullEfx(false);
	}
}

// A hero who can cast stands out: its card lifts itself, and light burns around it.
void BattleHero::setVisibleOfMpFullEfx(bool isFull)
{
	// Full mana doesn't light up a dead hero. This also means that isDead must already be false
	// when a revival wants the light back.
	isFull = isFull && !isDead;
	// Without this return, each call would build the looping lights anew and lift the card again.
	if (isFull == energyReady_->isVisible())
		return;
	for (auto &light : {energyReady_, energyReadyFg_}) {
		light->setVisible(isFull);
		// The looping lights don't end by themselves. They are children of these two nodes and go
		// with them here, before new ones are added.
		light->removeAllChildren();
	}
	headAni_->stopActionByTag(tag_head + 1);
	headAni_->run(eased(moveTo(0.2, {headAni_->getPositionX(), isFull ? 12.0 : 0.0}), "outBack"), tag_head + 1);
	if (isFull) {
		std::string element = gemRead::getElementWord(factionType);
		ZadaDPlayCreatorAnim(*this, {.layout = "energyReady01_" + element + "_bg", .addToObj = energyReady_, .loop = true});
		ZadaDPlayCreatorAnim(*this, {.layout = "energyReady01_" + element + "_fg", .addToObj = energyReadyFg_, .loop = true});
		ZadaDPlayCreatorAnim(*this, {.layout = "energyReady02_" + element, .addToObj = energyReadyFg_, .loop = true});
		ZadaDPlayCreatorAnim(*this, {.layout = "energyFull", .addToObj = energyReadyFg_, .isAutoRemove = true});
		auto bar = ZadaDPlayCreatorAnim(*this, {.layout = "energyBarActive", .addToObj = energyReadyFg_, .loop = true});
		// The light hangs in energyReadyFg_, so that node's own place is taken off: a bar at y 20
		// and a parent at y 80 give -60. This holds while both stand in the same parent.
		if (bar.node)
			bar.node->setPosition(child("progressbar_mp")->getPosition() - energyReadyFg_->getPosition());
	}
}

void BattleHero::setDeadGray(bool gray)
{
	node.setCascadeGrayEnabledEx(gray);
	node.setGray(gray);
	node.setHsl(0, -85, -35);
}

// --- casting

bool BattleHero::canPlaySkill() const
{
	// Mana alone isn't enough to go by: tabUseSkill clears isMPFull before the mana has dropped,
	// and that keeps a second tap from casting again in between.
	return !isDead && isMPFull && getAttr_manaCurrent() >= getProperty("manaMax") && state_canUseSkill();
}

bool BattleHero::checkAndUseSkill()
{
	auto &casting = *battleView->casting;
	// A hero waits in the queue once at most. Between joining it and the start of tabUseSkill its
	// mana is still full, so canPlaySkill alone would let it in again.
	if (!casting.isHeroCanUseSkill() || !canPlaySkill() || casting.isInQueueOfAttackerUseSkill(uniqueID))
		return false;
	casting.addToUseSkillQueue(uniqueID);
	return true;
}

void BattleHero::onClick_BtnHero()
{
	if (!battleView || battleView->isInputBlocked())
		return;
	if (checkAndUseSkill()) {
		soundAux->playName("sound_common_button");
		return;
	}
	if (isDead || !isMPFull)
		return;
	// Only a living hero with full mana gets a reason for the refusal, and only the first ban in
	// the list that applies. If none does, say because the hero is already queued, the tap passes
	// without a word.
	for (auto &ban : BattleDef::AttributeBanSkillList)
		if (getProperty(battle::BattleUnitAttributeEnum::key(ban.attribute)) == 1)
			return directPlayNoticeLabel(ban.iconTextID);
}

Value BattleHero::getopData_useSkill() const
{
	Value opParam = Value::table({{"caster", getIDInfo()}});
	// Without a chosen enemy the operation has no target entry at all.
	if (Value target = battleView->casting->getSelectedEnemyIDInfo())
		opParam.set("target", target);
	return Value::table({{"opType", int(BattleDef::OpType::USE_SKILL)}, {"opParam", opParam}});
}

Tab BattleHero::tabUseSkill()
{
	return flow([this](Context &) -> Flow<> {
		isMPFull = false;
		innerFlag_isUseSkill_ = true;
		GameBattle::current()->battleServerProxy.send(getopData_useSkill());
		// Looks every tenth of a second whether the mana has dropped, for about two seconds. The
		// limit keeps a refused or unanswered cast from holding up the flow for good.
		for (double waited = 0; waited < 2 && getAttr_manaCurrent() >= getProperty("manaMax"); waited += 0.1)
			co_await g_t::delay(0.1);
		innerFlag_isUseSkill_ = false;
		isMPFull = getAttr_manaCurrent() >= getProperty("manaMax"); // refused, or full again
		setVisibleOfMpFullEfx(isMPFull);
	});
}

// The hero itself appears, large, with the name of its skill. Ends when the figure's blow lands.
Tab BattleHero::tabSkillAttackAnimation(int skillGroupID)
{
	return flow([this, skillGroupID](Context &) -> Flow<> {
		constexpr double toEdge = 145;
		soundAux->playName("sound_battle_herocast_02");
		ZadaDPlayCreatorAnim(*this, {.layout = "energyRelease", .addToObj = headAni_, .isAutoRemove = true});
		auto show = ZadaDPlayCreatorAnim(
			*this, {.layout = "skillActionShow", .addToObj = battleView->effectContainer, .isAutoRemove = true});
		// Without the layout there is no blow to wait for, so the flow ends at once and the cast
		// goes on unseen.
		if (!show.node)
			co_return;
		show.node->setLocalZOrder(BattleDef::zOrder::Z_SKILL_ACTION);
		auto figure = show.node->find<Skeleton>("figure");
		figure->load(resourceRead::getAvatarConfig(avatarID)["palaceSpine"].toText(), {});
		// A figure reaching out to -200 moves right by 55, which puts its edge at -145. One that
		// reaches only to -100 stays at 0.
		figure->setPositionX(std::max(0.0, -toEdge - figure->getStandingBox().x)); // wings need more room than he does
		figure->setAnimation(0, "skill", false);
		// Queued behind the skill on the same track, so the figure doesn't freeze in its last pose
		// while the show is still on screen.
		figure->addAnimation(0, "idle", true);
		show.node->find<Sprite>("ribbon")->setSpriteFrame("bg_skillname_" + gemRead::getElementWord(factionType), false);
		setLocalString(*show.node->find<Label>("labelSkillName"), i18nt(getActiveSkillName(skillGroupID)));
		co_await tabWaitBlow(figure, "skill");
	});
}

void BattleHero::onSkillEffectEnd()
{
	// Mana may have filled again while the effect played, so the light is matched to isMPFull once
	// the base class is done.
	BattleChar::onSkillEffectEnd();
	setVisibleOfMpFullEfx(isMPFull);
}

// --- being hit, dying

void BattleHero::playAttacked(const Value &)
{
	headAni_->stopActionByTag(tag_head);
	// A burning card rests at 12 and is knocked to 2, then 8, then back to 12. Setting the resting
	// place first keeps blows in quick succession from adding up.
	double rest = energyReady_->isVisible() ? 12 : 0;
	headAni_->setPosition(0, rest);
	headAni_->run(sequence({moveTo(0.05, {6, rest - 10}), moveTo(0.05, {-6, rest - 4}), moveTo(0.08, {0, rest})}), tag_head);
	battleView->scene->playShakerEffect(0.15, 6);
	playOnHurt();
}

void BattleHero::flashOnAttacked(double hold, double fade)
{
	playColorFlash(*child("QX_head_001"), {255, 60, 40}, hold, fade + 0.1);
}

// The head turns away, and is back. It breathes on meanwhile, and the card stays in its place.
void BattleHero::playDogeAnim()
{
	constexpr double half = 0.35;
	auto head = child("QX_head_001");
	head->stopActionByTag(tag_dodge);
	// After 0.35 seconds the head stands edge-on and is wholly faded, then both run back, 0.7
	// seconds in all.
	head->run(
		together({sequence({rotateTo(half, Vec3{0, 90, 0}), rotateTo(half, Vec3{})}), sequence({fadeOut(half), fadeIn(half)})}),
		tag_dodge);
}

Flow<> BattleHero::deadAnimation(Context &)
{
	co_await g_t::delay(0.3);
	soundAux->playName("sound_battle_herodeath");
	ZadaDPlayCreatorAnim(*this, {.layout = "attackerDiedExit1", .addToObj = headAni_, .isAutoRemove = true});
	battleView->scene->playShakerEffect(0.3, 10);
	co_await g_t::delay(0.2);
	setVisibleOfMpFullEfx(false);
	setDeadGray(true);
	child("QX_head_001")->stopActionByTag(tag_breath);
	headAni_->stopActionByTag(tag_head);
	headAni_->run(sequence({eased(moveTo(0.1, {0, -14}), "EaseSineIn"), moveTo(0.12, {0, -4}), moveTo(0.1, {0, -8})}), tag_head);
	// The card sinks for 0.1 + 0.12 + 0.1 = 0.32 seconds, so it lies still at -8 before the flow
	// ends.
	co_await g_t::delay(0.35);
}

void BattleHero::playRevivalAnim()
{
	setDeadGray(false);
	// Has to come before the move below, which reads from energyReady_ how high the card should
	// rise.
	setVisibleOfMpFullEfx(isMPFull);
	breathe();
	headAni_->stopActionByTag(tag_head);
	headAni_->run(eased(moveTo(0.25, {0, energyReady_->isVisible() ? 12.0 : 0.0}), "outBack"), tag_head);
	playColorFlash(*child("QX_head_001"), {}, 0.1, 0.4);
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_revival", .addToObj = headAni_, .isAutoRemove = true});
}

Point BattleHero::getCampPos() const
{
	// The cast is there only because find needs a node that isn't const; nothing is changed
	// through it.
	auto camp = const_cast<Node &>(node).find("iconCamp");
	return battleView->contentNode->toNode(camp->toWorld({camp->getContentSize().width / 2, camp->getContentSize().height / 2}));
}

void BattleHero::playBackEnergyStart()
{
	auto camp = child("iconCamp");
	// A burst still playing is found by its name, and then a further gem only makes the icon
	// bounce. The next burst can start once the former has removed itself.
	if (constexpr const char *name = "backEnergy"; !camp->childByName(name)) { // they come in dozens
		std::string layout = "skin_3_efx_gem_1026" + std::string(CommonDef::AttributeType2Str[factionType]);
		if (auto burst = ZadaDPlayCreatorAnim(*this, {.layout = layout, .addToObj = camp, .isAutoRemove = true}).node) {
			burst->setName(name);
			burst->setPosition(camp->getContentSize().width / 2, camp->getContentSize().height / 2);
		}
	}
	// Gems may arrive faster than the bounce lasts, so each starts it again from 1.5 and the icon
	// still ends at 1.
	camp->stopAllActions();
	camp->setScale(1.5);
	camp->run(scaleTo(0.2, 1));
}

} // namespace game
