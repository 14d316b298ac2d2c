/*
 * Holds what the rules have told about one unit and derives from it what the screen needs: final
 * attributes, messages, rising texts and points to aim at. init copies the record into a map of
 * numbers, and the changes to health and mana then go through that map, which the getters read
 * afresh. Changing health or mana announces the new state by message but moves no bar; that is
 * left to the updateView methods. Texts need setBattleView first, since without a battle view they
 * are silently dropped.
 */
#include "app/game/battleView/BattleChar.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleTexts.h"
#include "app/game/battleView/BattleView.h"
#include "engine/base/Random.h"

namespace game {

using BattleDef::FloatTextType;
using battle::BattleUnitAttributeEnum;

// initData comes last because it is the subclass's hook for building its look and reads the fields
// filled above it.
void BattleChar::init(const BattleUnitData &record)
{
	data = record;
	for (int attribute = 0; attribute < BattleUnitAttributeEnum::COUNT; attribute++)
		properties_[BattleUnitAttributeEnum::key(attribute)] = data.hero[BattleUnitAttributeEnum::key(attribute)].toWhole();
	index = data.hero["index"].toInt(data.index);
	uniqueID = data.hero["uniqueID"].toInt();
	heroID = data.hero["heroID"].toInt();
	factionType = data.hero["factionType"].toInt();
	quality = data.hero["quality"].toInt();
	isNoDead = data.hero["isNoDead"].toBool();
	avatarID = data.avatarID;
	// Without the test of manaMax, a unit with 0 of 0 mana would start out full.
	isMPFull = getProperty("manaMax") > 0 && getAttr_manaCurrent() >= getProperty("manaMax");
	isNeedShowMPFull = isMPFull;
	initData();
}

// --- attributes

int64_t BattleChar::getProperty(std::string_view key) const
{
	auto found = properties_.find(key);
	return found == properties_.end() ? 0 : found->second;
}

// "health" stands for healthMax, healthPercent and healthAdd
int64_t BattleChar::effective(const std::string &attribute) const
{
	// Percent counts in ten-thousandths, the flat part is added after it, and the result is
	// rounded up: healthMax 1001, healthPercent 2500 and healthAdd 20 give 1001 * 1.25 + 20 =
	// 1271.25, so 1272.
	double base = static_cast<double>(getProperty(attribute == "health" ? "healthMax" : attribute));
	double percent = static_cast<double>(getProperty(attribute + "Percent"));
	return static_cast<int64_t>(std::ceil(base * (1 + percent / 10000) + static_cast<double>(getProperty(attribute + "Add"))));
}

Value BattleChar::getActiveSkillName(int skillGroupID) const
{
	// Without an id, the first group that is not a normal attack is taken; if there is none, the
	// id stays 0 and is looked up as such.
	if (!skillGroupID)
		for (const Value &group : data.hero["skillGroups"].items())
			if (!group["isNormalAttack"].toBool()) {
				skillGroupID = group["skillGroupID"].toInt();
				break;
			}
	return skillRead::getSkillActiveName(skillGroupID);
}

// needMana is a copy of manaMax, so this has to run again after manaMax changes; setProperty does
// not do it.
void BattleChar::syncActiveSkillNeedMana()
{
	for (Value group : data.hero["skillGroups"].items())
		if (!group["isNormalAttack"].toBool())
			group.set("needMana", getProperty("manaMax"));
}

// The value is stored as given, without limiting it to the range from 0 to the maximum. The
// message carries the effective maximum, with percent and flat bonus included.
void BattleChar::changeTo_HP(int64_t value)
{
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
	// exchange hands back the old state while storing the new one, so the next line can tell
	// becoming full from staying full.
	bool wasFull = std::exchange(isMPFull, value >= getProperty("manaMax"));
	// The flag is raised on becoming full and is not lowered here. While it stands, each further
	// change that leaves the mana full sends the message again.
	isNeedShowMPFull = isNeedShowMPFull || (isMPFull && !wasFull);
	// The hook runs before the test below, so an override that lowers isNeedShowMPFull also holds
	// back the message.
	onAttrChange_ManaCurrent();
	if (isMPFull && isNeedShowMPFull)
		send("MESSAGE_BATTLE_CHAR_MP_FULL", {{"battleSide", data.battleSide}, {"uniqueID", uniqueID}, {"posIndex", index}});
}

bool BattleChar::state_canUseSkill() const
{
	for (auto &ban : BattleDef::AttributeBanSkillList)
		if (getProperty(BattleUnitAttributeEnum::key(ban.attribute)) == 1)
			return false;
	return true;
}

// --- texts

static int floatTextTypeOf(const Value &effect, bool isGem)
{
	// The order of the tests is the order of precedence, as one record may carry several marks: a
	// dodged critical hit is shown as a dodge, a critical shield as a shield.
	bool isDodge = effect["isDodge"].toBool();
	if (isDodge)
		return effect["isHit"].toBool() ? FloatTextType::DODGE_DAMAGE : FloatTextType::DODGE_HIT;
	if (effect["isReflex"].toBool())
		return FloatTextType::REFLEX;
	if (effect["isGenerateMana"].toBool())
		return FloatTextType::GENERATE_MANA;
	if (isGem && !effect["bHaveAttrHero"].toBool())
		return FloatTextType::HERO_MISS;
	if (effect["isShield"].toBool())
		return FloatTextType::SHIELD;
	// Must stand before the plain cure, because a healing buff carries isEffectCure too and would
	// otherwise be shown as HEAL.
	if (effect["isBuff"].toBool())
		return effect["isEffectCure"].toBool() ? FloatTextType::BUFF_HEAL : FloatTextType::BUFF;
	if (effect["isEffectCure"].toBool())
		return FloatTextType::HEAL;
	if (effect["isCritical"].toBool() || effect["isHitWeakPoint"].toBool())
		return FloatTextType::CRITICAL;
	switch (effect["restrainType"].toInt()) {
	case BattleDef::RestrainType::RESTRAIN: return FloatTextType::RESTRAIN_DAMAGE;
	case BattleDef::RestrainType::RESTRAINED: return FloatTextType::RESTRAINED_DAMAGE;
	default: return FloatTextType::NORMAL_DAMAGE;
	}
}

void BattleChar::playEffectLabel(const Value &effect, const std::string &faction)
{
	if (!battleView)
		return;
	FloatTextParam param{.floatTextType = floatTextTypeOf(effect, !faction.empty()), .side = data.battleSide, .faction = faction};
	if (param.floatTextType == FloatTextType::GENERATE_MANA) {
		// At least 1, so that a unit without mana does not divide by zero. The share is rounded up
		// and capped: 7 mana of 60 gives (700 + 59) / 60 = 12, shown as "12%".
		int64_t most = std::max<int64_t>(1, getProperty("manaMax"));
		param.text = std::to_string(std::min<int64_t>(100, (100 * effect["mana"].toWhole() + most - 1) / most)) + "%";
	} else if (int64_t amount = effect["HP"].toWhole(); amount > 0) {
		param.text = std::to_string(amount);
	}
	// Scattered around the hit point, up to 30 to either side and 10 to 50 above, so that texts of
	// several hits do not cover each other.
	param.pos = getHitPoint() + engine::Point(engine::randomWhole(-30, 30) * 1.0, engine::randomWhole(10, 50) * 1.0);
	battleView->texts->showBattleFloatTextAnim(param);
}

void BattleChar::playEffectLabelOnQueue(const Value &effect, engine::Point, const std::string &faction)
{
	// Labels leave 0.06 seconds apart. Three asked for at time 10 appear at 10, 10.06 and 10.12;
	// after a pause nextLabelAt_ lies in the past and the wait is 0.
	double now = node.getScheduler().now(), wait = std::max(0.0, nextLabelAt_ - now);
	nextLabelAt_ = now + wait + 0.06;
	// The record and the word are captured by value, since the caller's references may be gone
	// when the label's turn comes.
	node.after(wait, [this, effect, faction] { playEffectLabel(effect, faction); });
}

void BattleChar::directPlayNoticeLabel(int textID)
{
	if (battleView)
		battleView->texts->showBattleFloatTextAnim(
			{.floatTextType = FloatTextType::NOTICE, .side = data.battleSide, .pos = getHitPoint(), .text = i18n(textID)});
}

// --- places

engine::Point BattleChar::getHitPoint() const { return getPositionByType(BattleDef::AreaPositionType::CENTER); }

engine::Point BattleChar::getPositionByType(int areaPositionType) const
{
	// The rectangle is in the unit's own space, hence the scaling at the end. With the base
	// rectangle, 120 high, a node at (200, 300) and scale 0.5, CENTER gives (200, 330) and TOP
	// (200, 360); other types give the feet.
	engine::Rect figure = getCharacterRect();
	engine::Point at;
	switch (areaPositionType) {
	case BattleDef::AreaPositionType::CENTER: at = {0, figure.y + figure.height / 2}; break;
	case BattleDef::AreaPositionType::TOP: at = {0, figure.height}; break;
	default: break;
	}
	return node.getPosition() + at * node.getScale();
}

} // namespace game
