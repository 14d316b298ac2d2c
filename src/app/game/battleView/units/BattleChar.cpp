/*
 * Holds what all fighting units share: a store of attributes by key, and the showing of what
 * actions report, such as mana, death, another form, floating texts and light. addQueues has to
 * run before init, which hands the buff group its logical records. Values are changed first and
 * their views updated by separate calls. Longer movements are Tabs, and isDying_ ties two of them
 * together: a change of form waits until a death has played. Draw order and light rest on
 * oldOrder_, isLit_ and isUseTarget_, which skills and the choice of a target change
 * independently.
 */
#include "app/game/battleView/units/BattleChar.h"

#include "app/common/developer.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/tabMachine/tabAction.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleTexts.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Groups.h"
#include "engine/draw/Sprite.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game {

using battle::BattleUnitAttributeEnum;
using BattleDef::FloatTextType;

void BattleChar::addQueues(Node &to)
{
	auto add = [&to](const char *name) {
		auto part = make<Node>();
		to.addChild(part, 60, name);
		part->setCascadeOpacityEnabled(true);
		return part;
	};
	buffGroup = add("buffGroup")->as<BattleBuffGroup>();
	followerQueue = add("followerQueue")->as<BattleFollowerQueue>();
}

static void tellMPFull(const BattleChar &unit)
{
	send("MESSAGE_BATTLE_CHAR_MP_FULL",
		 {{"battleSide", unit.data.battleSide}, {"uniqueID", unit.uniqueID}, {"posIndex", unit.index}});
}

void BattleChar::init(const BattleUnitData &record)
{
	data = record;
	// Gives every key of the enum an entry, which subtractProperty relies on: it ignores a key
	// that has none.
	for (int attribute = 0; attribute < BattleUnitAttributeEnum::COUNT; attribute++)
		properties_[BattleUnitAttributeEnum::key(attribute)] = data.hero[BattleUnitAttributeEnum::key(attribute)].toWhole();
	index = data.hero["index"].toInt(data.index);
	uniqueID = data.hero["uniqueID"].toInt();
	heroID = data.hero["heroID"].toInt();
	factionType = data.hero["factionType"].toInt();
	quality = data.hero["quality"].toInt();
	isNoDead = data.hero["isNoDead"].toBool();
	avatarID = originalAvatarID_ = data.avatarID;
	// The attributes as they are now, before buffs change properties_; getOriginalAttr reckons
	// from this copy.
	originalAttrs_ = properties_;
	buffGroup->setLogicalBuffDatas(gBattleMgr->battleState.getUnitLogicalBuffDatas(data.waveRound, data.battleSide, uniqueID));
	// Set before initData, so that the look can be built on it; the message follows once the unit
	// is complete. Without a manaMax above 0 a unit doesn't start as full.
	isMPFull = getProperty("manaMax") > 0 && getAttr_manaCurrent() >= getProperty("manaMax");
	initData();
	if (isMPFull)
		tellMPFull(*this);
	showCheatInfo();
	listen("CHEAT_SHOW_BATTLE_HERO_MONSTER_INFO", [this] { showCheatInfo(); });
}

// Who it is and what it can do, for developers.
void BattleChar::showCheatInfo()
{
	std::string text = std::to_string(heroID);
	for (const char *skills : {"skillActive", "skillPassive"}) {
		Value ids = data.hero[skills];
		// A single id is wrapped into a list, so both shapes of the record go through one loop.
		for (const Value &id : (ids.isList() ? ids : Value::list({ids})).items())
			text += "\n" + id.toText();
	}
	developer::showLabel(node, text, {0, 60}, 18, "isShowCheatInfo");
}

// --- attributes

int64_t BattleChar::getProperty(std::string_view key) const
{
	auto found = properties_.find(key);
	return found == properties_.end() ? 0 : found->second;
}

// Health and bans can't fall below nothing, and nobody keeps more health than there is room for.
void BattleChar::subtractProperty(const std::string &key, int64_t delta)
{
	auto found = properties_.find(key);
	if (found == properties_.end())
		return;
	found->second -= delta;
	for (std::string_view atLeastNone : {"healthCurrent", "unAtk", "unSkill", "unCure", "unMana"})
		if (key == atLeastNone)
			found->second = std::max<int64_t>(0, found->second);
	// Less room pulls the health down with it: at 900 of 1000, taking 200 from healthMax leaves
	// room for 800, and healthCurrent becomes 800. This goes through setProperty, so no message
	// about health is sent.
	if (key == "healthMax" || key == "healthPercent" || key == "healthAdd")
		if (int64_t room = getAttr_healthMax(); getAttr_healthCurrent() > room)
			setProperty("healthCurrent", room);
}

// "health" stands for healthMax, healthPercent and healthAdd
int64_t BattleChar::effective(const std::string &attribute, const Properties &properties)
{
	auto value = [&](const std::string &key) {
		auto found = properties.find(key);
		return found == properties.end() ? 0 : found->second;
	};
	// in whole numbers, as the rules reckon: fractions would show a point that he doesn't have
	int64_t percent = std::max<int64_t>(0, 10000 + value(attribute + "Percent"));
	// Percent counts in ten-thousandths, and adding 9999 rounds up. Attack 105 with attackPercent
	// 1250 and attackAdd 7: 105 * 11250 = 1181250, rounded up to 119, plus 7 is 126. The flat part
	// is added last, so the percentage doesn't raise it.
	return (value(attribute == "health" ? "healthMax" : attribute) * percent + 9999) / 10000 + value(attribute + "Add");
}

Value BattleChar::getActiveSkillName(int skillGroupID) const
{
	// 0 asks for the first group that isn't a normal attack; when there is none, 0 is passed on.
	if (!skillGroupID)
		for (const Value &group : data.hero["skillGroups"].items())
			if (!group["isNormalAttack"].toBool()) {
				skillGroupID = group["skillGroupID"].toInt();
				break;
			}
	return skillRead::getSkillActiveName(skillGroupID);
}

void BattleChar::syncActiveSkillNeedMana()
{
	// needMana is a copy of manaMax, so this has to be called again after manaMax has changed.
	for (Value group : data.hero["skillGroups"].items())
		if (!group["isNormalAttack"].toBool())
			group.set("needMana", getProperty("manaMax"));
}

void BattleChar::changeTo_HP(int64_t value)
{
	// The value is stored as given, without the limits of subtractProperty. Listeners get the
	// effective maximum, with percent and flat bonuses, not the bare healthMax.
	setProperty("healthCurrent", value);
	send("MESSAGE_BATTLE_CHAR_HP_CHANGED", {{"battleSide", data.battleSide},
											{"uniqueID", uniqueID},
											{"posIndex", index},
											{"healthCurrent", value},
											{"healthMax", getAttr_healthMax()}});
}

void BattleChar::changeTo_MP(int64_t value)
{
	setProperty("manaCurrent", value);
	// The flag is raised when the bar goes from not full to full and isn't lowered here. With
	// manaMax 100, going from 80 to 100 raises it and tells; going on to 120 tells again if the
	// flag is still up.
	bool wasFull = std::exchange(isMPFull, value >= getProperty("manaMax"));
	isNeedShowMPFull = isNeedShowMPFull || (isMPFull && !wasFull);
	onAttrChange_ManaCurrent();
	if (isMPFull && isNeedShowMPFull)
		tellMPFull(*this);
}

void BattleChar::updateView_Shield()
{
	auto bar = child<ProgressBar>("progressShield");
	// At least 1 below the line keeps a maximum of 0 from dividing by zero. A shield of 500 over
	// 400 health would be 125 percent, and the bar stops at 100.
	double share = static_cast<double>(getProperty("shield")) / static_cast<double>(std::max<int64_t>(1, getAttr_healthMax()));
	bar->setVisible(share > 0);
	bar->setPercent(std::min(100.0, 100 * share));
}

bool BattleChar::state_canUseSkill() const
{
	for (auto &ban : BattleDef::AttributeBanSkillList)
		if (getProperty(BattleUnitAttributeEnum::key(ban.attribute)) == 1)
			return false;
	return true;
}

// --- striking

Tab BattleChar::tabWaitBlow(Ref<Skeleton> figure, const std::string &animation)
{
	// Caps the wait so that a movement without the event can't hold up the battle. One of 2 s ends
	// the wait after 2 s at the latest; one of 8 s ends it after 5 s and is reported, unless
	// skillaction1 comes first.
	constexpr double longest = 5;
	double seconds = figure->getAnimationLength(animation);
	Tab ends = g_t::delay(std::min(seconds, longest));
	if (seconds > longest) // a fault only where no event comes before
		ends = g_t::seq(ends, Tab{{"s1", [animation, id = std::to_string(avatarID)] {
									   reportOnce("blow " + id + animation,
												  "Avatar(ID: " + id + ") Animation Error 形象Spine动画错误: " + animation +
													  " lasts longer than 5 s");
								   }}});
	return g_t::select(g_t::waitSpineEvent(figure, "skillaction1"), ends);
}

// --- life

Tab BattleChar::tabPlayDeadAnim()
{
	return flow([this](Context &c) -> Flow<> {
		// The flag does more than keep out a second call: tabTakeForm waits on it, and playOnHurt
		// leaves out the flash while it is set.
		if (isDying_)
			co_return;
		// The destructor resets the flag however the flow ends; if it stayed set, tabTakeForm
		// would wait forever and no later death could play.
		struct Dying { // also when the battle is left in the middle of it
			ViewRef<BattleChar> unit;
			~Dying() { unit->isDying_ = false; }
		} dying{ViewRef<BattleChar>(this)};
		isDying_ = true;
		playVoice("death");
		co_await c.call("dying", flow([this](Context &inner) { return deadAnimation(inner); }));
	});
}

Flow<> BattleChar::deadAnimation(Context &)
{
	// Makes the empty body a coroutine. A kind that doesn't override this dies without any delay.
	co_return;
}

void BattleChar::becomeGhost()
{
	// Beginnings and ends are counted, so with two ghosts one end leaves it at 100 of 255. An end
	// that came first makes the count -1, and the beginning that belongs to it then changes
	// nothing.
	if (++ghostCount_ <= 0)
		return;
	node.setCascadeOpacityEnabledEx(true);
	node.setOpacity(100);
}

void BattleChar::ghostOver()
{
	if (--ghostCount_ <= 0)
		node.setOpacity(255);
}

// --- another form

Tab BattleChar::tabAddReincarnation(const Value &actParam)
{
	return tabTakeForm(actParam, actParam["reincarnationInfo"]["reincarnationID"].toInt());
}
Tab BattleChar::tabRemoveReincarnation(const Value &actParam)
{
	// Form 0 stands for the original one.
	return tabTakeForm(actParam, 0);
}

Tab BattleChar::tabTakeForm(const Value &actParam, int formID)
{
	return flow([this, actParam, formID](Context &) -> Flow<> {
		co_await g_t::delay(0.1);
		// Looks again until the death has played; otherwise the revival and the new figure would
		// cut into it.
		while (isDying_)
			co_await g_t::delay(0);
		reincarnationID = formID;
		int formAvatar = formID ? skillRead::getSkillReincarnationAvatarID(formID) : 0;
		// Must be set before the effect and changeCharacterByInfo: getHitPoint and the new look
		// both go by avatarID. A form without an avatar of its own keeps the original one.
		avatarID = formAvatar ? formAvatar : originalAvatarID_;
		data.hero.set("skillGroups", actParam["skillGroups"]);
		// Taking a form revives the unit; going back to the original one doesn't.
		if (formID) {
			doRevival();
			playRevivalAnim();
			battleView->playEffect("effect_skill_reincarnation", getHitPoint());
		}
		changeCharacterByInfo(actParam[formID ? "reincarnationInfo" : "originInfo"], actParam["tempAttrInfo"]);
		// Fetched only now, as updateCharacterAvatarView may have put another figure in place. The
		// wait below is as long as the fade, so the Tab ends with the figure fully visible.
		auto figure = figureNode();
		figure->setCascadeOpacityEnabledEx(true);
		figure->setOpacity(0);
		figure->run(fadeIn(0.14));
		co_await g_t::delay(0.14);
	});
}

// What other things have added to its attributes stays.
void BattleChar::changeCharacterByInfo(const Value &info, const Value &before)
{
	for (const char *key : {"attack", "defense", "healthMax", "manaMax"}) {
		// Only the difference between the forms is added. With attack 130, of which buffs gave 30,
		// a step from 100 to 150 makes 180, while the original attribute becomes 150.
		addProperty(key, info[key].toWhole() - before[key].toWhole());
		originalAttrs_[key] = info[key].toWhole();
	}
	// Comes after the maxima: changeTo_HP sends the new maximum along, and changeTo_MP measures
	// fullness by the new manaMax.
	change_HP(info["healthCurrent"].toWhole() - before["healthCurrent"].toWhole());
	change_MP(info["manaCurrent"].toWhole() - before["manaCurrent"].toWhole());
	updateCharacterAvatarView();
	updateView_HP(true);
	updateView_MP(true);
}

// --- what is seen on it

void BattleChar::updateView_TauntStatus()
{
	if (!state_isTauntStatus()) {
		if (tauntMark_)
			tauntMark_->removeFromParent();
		tauntMark_ = nullptr;
	} else if (!tauntMark_) {
		// Made once and kept while the taunt lasts. If the layout gives no node, tauntMark_ stays
		// null and the next call tries again.
		tauntMark_ = ZadaDPlayCreatorAnim(*this, {.layout = "battleTauntMark", .addToObj = Ref<Node>(&node), .loop = true}).node;
		if (!tauntMark_)
			return;
		tauntMark_->setPosition(0, getCharacterRect().height / 2);
		tauntMark_->setLocalZOrder(90);
		if (data.battleSide == BattleDef::BattleSide::ATTACKER) { // a hero's card is all face
			tauntMark_->find("sign")->setPosition(0, 60);
			tauntMark_->find("sign")->setScale(0.75);
		}
	}
}

void BattleChar::playTalentBuffTrigger(int buffID)
{
	auto plate = ZadaDPlayCreatorAnim(
		*this, {.layout = "nodeTalentBuffTrigger", .addToObj = battleView->floatTextContainer, .isAutoRemove = true});
	if (!plate.node)
		return;
	plate.node->setPosition(battleView->texts->within(getHitPoint(), 64));
	plate.node->find<Sprite>("iconSprite")->setSpriteFrame(skillRead::getSkillBuffIconRes(buffID), false);
	setLocalString(*plate.node->find<Label>("lblName"), i18nt(skillRead::getSkillBuffName(buffID)));
}

void BattleChar::playVoice(const char *selector)
{
	Value avatar = resourceRead::getAvatarConfig(avatarID);
	// The selector is put together: "death" becomes "male_death" for gender 10 and "female_death"
	// for any other. An avatar that lacks gender or feature stays silent.
	if (avatar["gender"] && avatar["feature"])
		soundAux->switchSelector("Characters_Voice", (avatar["gender"] == 10 ? "male_" : "female_") + std::string(selector),
								 avatar["feature"].toText());
}

void BattleChar::playOnHurt(double flashTime, double flashFadeTime)
{
	playVoice("pain");
	if (!isDying_)
		flashOnAttacked(flashTime, flashFadeTime);
}

void BattleChar::onSkillEffectBegin()
{
	// Kept from the first beginning only; a second one before the end would save the raised order,
	// and the unit would never come down again.
	if (!oldOrder_)
		oldOrder_ = node.getLocalZOrder();
	node.setLocalZOrder(BattleDef::zOrder::Z_SKILL_ACTION + *oldOrder_); // front to back as before
	// A countdown left from the skill before would put out the light in the middle of this one.
	node.unschedule(lightEnds_);
	isLit_ = true;
	updateLight();
}

// A skill ends as its last blow lands. Who has been struck stays lit until one has seen it, and then until all are, unless
// another skill needs the dark.
void BattleChar::onSkillEffectEnd()
{
	constexpr double blowIsSeen = 0.45;
	// Empties oldOrder_ as it restores the order, so a second end leaves the order alone.
	if (oldOrder_)
		node.setLocalZOrder(*std::exchange(oldOrder_, std::nullopt));
	node.unschedule(lightEnds_);
	lightEnds_ = node.schedule([this, left = blowIsSeen](double seconds) mutable {
		auto units = battleView->getUnits();
		// oldOrder_ is set only between a beginning and an end, so any unit that has one is taking
		// part in a skill now.
		bool isNext = std::any_of(units.begin(), units.end(), [](auto &unit) { return unit && unit->oldOrder_; });
		// The countdown has to stand first: behind the test for darkness, the short circuit would
		// skip it as long as that test holds.
		if ((left -= seconds) > 0 || (battleView->scene->isDark() && !isNext))
			return;
		node.unschedule(lightEnds_);
		isLit_ = false;
		updateLight();
	});
}

void BattleChar::setUseTarget(bool isTarget)
{
	isUseTarget_ = isTarget;
	updateLight();
}

void BattleChar::updateLight()
{
	// Being a possible target goes before being lit. When the choice is over, a unit that is still
	// lit falls back to litUnits; with neither it returns to group 0.
	const char *place = isUseTarget_ ? "useTargets" : isLit_ ? "litUnits" : nullptr;
	node.setGroupPassedOn(place);
	node.setGroupID(place ? director().groups().named(place) : 0);
}

// --- texts

// What a blow, a cure or a gain of mana says. The first that fits counts.
FloatTextParam BattleChar::getPlayEffectLabelParam(const Value &effect, const std::string &faction) const
{
	FloatTextParam param{.side = data.battleSide, .faction = faction};
	int64_t amount = effect["HP"].toWhole();
	param.text = std::to_string(amount);
	bool isDodge = effect["isDodge"].toBool(), isCure = effect["isEffectCure"].toBool();
	// type is a reference into param, so each assignment below sets the kind of the text itself.
	int restrain = effect["restrainType"].toInt(), &type = param.floatTextType;
	if (isDodge) {
		// A dodge that is still hit shows its number; a full one shows a word instead.
		type = effect["isHit"].toBool() ? FloatTextType::DODGE_DAMAGE : FloatTextType::DODGE_HIT;
		if (type == FloatTextType::DODGE_HIT)
			param.text = i18n(990002);
	} else if (effect["isReflex"].toBool()) {
		type = FloatTextType::REFLEX;
		if (amount <= 0)
			param.text.clear();
	} else if (effect["isGenerateMana"].toBool()) {
		type = FloatTextType::GENERATE_MANA;
		param.img = "icon_buff_bolt";
		// Share of the whole bar in percent: 250 of 1000 gives 25, passed on as 2500. A gain of 3
		// of 1000 would round down to 0 and is shown as 1, and more than a full bar stops at 100.
		// Without a manaMax it counts as 100.
		int64_t most = getProperty("manaMax"), share = most > 0 ? 100 * effect["mana"].toWhole() / most : 100;
		if (share == 0 && effect["mana"].toWhole() > 0)
			share = 1;
		param.text = percentText(100 * std::min(double(share), 100.0));
	} else if (!faction.empty() && !effect["bHaveAttrHero"].toBool()) {
		// Only gems bring a faction word. Standing before the blows below, this keeps a gem
		// without a fitting hero from being told as critical or restrained.
		type = FloatTextType::HERO_MISS;
	} else if (effect["isShield"].toBool()) {
		type = FloatTextType::SHIELD;
	} else if (effect["isBuff"].toBool()) {
		type = isCure ? FloatTextType::BUFF_HEAL : FloatTextType::BUFF;
		param.img = effect["buffIcon"].toText();
	} else if (isCure) {
		type = FloatTextType::HEAL;
	} else if (effect["effectType"] && effect["effectType"] != int(BattleDef::EffectTypeEnum::DAMAGE)) {
		// A record without effectType counts as damage and goes on to the cases below; any other
		// named type ends here, even when it is marked critical.
		type = FloatTextType::NORMAL_DAMAGE;
	} else if (effect["isCritical"].toBool() || effect["isHitWeakPoint"].toBool()) {
		type = FloatTextType::CRITICAL;
	} else if (restrain == BattleDef::RestrainType::RESTRAIN) {
		type = FloatTextType::RESTRAIN_DAMAGE;
	} else if (restrain == BattleDef::RestrainType::RESTRAINED) {
		type = FloatTextType::RESTRAINED_DAMAGE;
	}
	// Left to the end because the place depends on the kind. It is drawn at random, so asking
	// twice gives two places.
	param.pos = getFloatTextPosByType(type);
	return param;
}

Point BattleChar::getFloatTextPosByType(int floatTextType) const
{
	// The area is counted from the feet: {-40, 60, 80, 30} for a unit at (200, 300) puts the text
	// between 160 and 240 across and between 360 and 390 up.
	Rect area = floatTextArea(BattleDef::FloatTextCurveTypeMap(floatTextType));
	return node.getPosition() +
		   Point{area.x + randomWhole(0, static_cast<int>(area.width)), area.y + randomWhole(0, static_cast<int>(area.height))};
}

std::optional<FloatTextParam> BattleChar::takeNotice(int floatTextType)
{
	int textID = BattleDef::FloatTextCurveNoticeIconI18nIDMap[floatTextType];
	// insert tells whether the kind is new, so test and mark are one step. A kind without a notice
	// never enters the set; one whose text turns out empty is marked all the same.
	if (!textID || !floatTextNoticeCD_.insert(floatTextType).second)
		return {};
	bool isSmall = floatTextType == FloatTextType::RESTRAINED_DAMAGE || floatTextType == FloatTextType::HERO_MISS;
	return noticeOf(textID, isSmall ? 0.8 : 1);
}

std::optional<FloatTextParam> BattleChar::noticeOf(int textID, double scale) const
{
	std::string text = i18n(textID);
	if (text.empty())
		return {};
	// The scales multiply: a small notice of 0.8 over a hero's card comes out at 0.64.
	return FloatTextParam{.floatTextType = FloatTextType::NOTICE,
						  .side = data.battleSide,
						  .pos = getFloatTextPosByType(FloatTextType::NOTICE),
						  .text = text,
						  .img = BattleTexts::noticePicture(textID),
						  .scale = data.battleSide == BattleDef::BattleSide::ATTACKER ? 0.8 * scale
																					  : scale}; // cards stand close together
}

void BattleChar::playEffectLabel(const Value &effect, const std::string &faction)
{
	if (!battleView)
		return;
	FloatTextParam param = getPlayEffectLabelParam(effect, faction);
	if (auto notice = takeNotice(param.floatTextType))
		battleView->texts->showBattleFloatTextAnim(*notice);
	battleView->texts->showBattleFloatTextAnim(param);
	// Only this direct way shakes the scene; criticals that go through the queue don't.
	if (param.floatTextType == FloatTextType::CRITICAL)
		battleView->scene->playShakerEffect(0.2, 9);
}

// Gems strike many at a time: their texts follow each other, a notice before its number.
void BattleChar::playEffectLabelOnQueue(const Value &effect, Point offset, const std::string &faction)
{
	constexpr double frame = 1 / 60.0;
	double now = node.getScheduler().now();
	auto queue = [&](const FloatTextParam &param) {
		// Starts two frames ahead, then keeps three frames between texts. Called at 10.000 with
		// nothing waiting, the first shows at 10.033, the next at 10.083. Once the queue has run
		// out, nextLabelAt_ lies in the past and the clock counts again.
		double at = std::max(now + 2 * frame, nextLabelAt_);
		nextLabelAt_ = at + 3 * frame;
		node.after(at - now, [this, param] {
			if (battleView)
				battleView->texts->showBattleFloatTextAnim(param);
		});
	};
	FloatTextParam param = getPlayEffectLabelParam(effect, faction);
	// Moves the number alone; the notice keeps the place it drew for itself.
	param.pos = param.pos + offset;
	if (auto notice = takeNotice(param.floatTextType))
		queue(*notice);
	queue(param);
}

void BattleChar::directPlayNoticeLabel(int textID, double scale)
{
	if (auto notice = noticeOf(textID, scale); notice && battleView)
		battleView->texts->showBattleFloatTextAnim(*notice);
}

void BattleChar::playEffectLabelWithBuffAlert(int buffID)
{
	if (!battleView)
		return;
	int type = skillRead::getSkillBuffIsDebuff(buffID) ? FloatTextType::DEBUFF_ALERT : FloatTextType::BUFF_ALERT;
	constexpr double cardReach = 62; // cards stand close together
	bool isCard = data.battleSide == BattleDef::BattleSide::ATTACKER;
	battleView->texts->showBattleFloatTextAnim({.floatTextType = type,
												.side = data.battleSide,
												.pos = getFloatTextPosByType(type),
												.text = i18n(skillRead::getSkillBuffName(buffID)),
												.img = skillRead::getSkillBuffIconRes(buffID),
												.scale = isCard ? 0.8 : 1.0,
												.reach = isCard ? cardReach : 0,
												.unitX = node.getPositionX()});
}

// --- places

Point BattleChar::getHitPoint() const
{
	Point middle = getPositionByType(BattleDef::AreaPositionType::CENTER);
	if (data.battleSide == BattleDef::BattleSide::ATTACKER)
		return middle;                                      // of his card
	Value avatar = resourceRead::getAvatarConfig(avatarID); // a beast's breast isn't in its middle
	Point place{avatar["hitOffsetX"].toReal(), avatar["hitOffsetY"].toReal()};
	// The offsets grow with the unit: (20, 90) at scale 1.5 on a unit at (300, 400) gives (330,
	// 535). A hitOffsetY of 0 or less means none is set, and the height of the middle is used.
	return {middle.x + place.x * node.getScale(), place.y > 0 ? node.getPositionY() + place.y * node.getScale() : middle.y};
}

Point BattleChar::getPositionByType(int areaPositionType) const
{
	Rect figure = getCharacterRect();
	Point at;
	switch (areaPositionType) {
	// With the default area of height 120 this is 60 above the feet, and 90 at scale 1.5. Types
	// not named here give the feet themselves.
	case BattleDef::AreaPositionType::CENTER: at = {0, figure.y + figure.height / 2}; break;
	case BattleDef::AreaPositionType::TOP: at = {0, figure.height}; break;
	default: break;
	}
	return node.getPosition() + at * node.getScale();
}

} // namespace game
