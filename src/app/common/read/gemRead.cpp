/*
 * Turns an element, a kind and an effect into the names of pictures, effects and sounds, and into
 * the speeds of what flies off the board. Looks are found in two layers: gem_config may have a row
 * for the exact gem, and gem_effect has one for its whole element. Which of them is asked, and
 * whether the second stands in for the first, differs from lookup to lookup. Names that depend on
 * the skin are put together from the stored setting at each call, so a change of skin shows only
 * in names fetched after it. Speeds come from row 1 of gem_attack.
 */
#include "app/common/read/gemRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/constdef/CommonDef.h"
#include "battle/gem/GemMatchUtils.h"
#include "engine/base/Random.h"

namespace game::gemRead {

using battle::GemEffectTypeEnum;

static Value effectsOf(int faction)
{
	return gConfig->getClientConfig("gem_effect", faction, true);
}

static Value configOf(int faction, int kind, int effect)
{
	return gConfig->getClientConfig("gem_config", battle::EncodeGemConfigID(faction, kind, effect), true);
}

// --- skins

constexpr const char *skinSetting = "Battle:GemSkin-num";

Skin getGemSkin()
{
	// The setting is a plain number on the device, so it is forced into the range of the enum: 0
	// becomes glass (2), 9 becomes stones (4). Without a setting it is stones.
	int chosen = ZadaDConfigGet(skinSetting).toInt(int(Skin::stones));
	return Skin(std::clamp(chosen, int(Skin::glass), int(Skin::stones)));
}

void setGemSkin(Skin skin)
{
	ZadaDConfigSet(skinSetting, int(skin));
}

std::string getGemSkinName(Skin skin)
{
	return skin == Skin::glass ? "gem_skin_glass" : skin == Skin::runes ? "gem_skin_runes" : "gem_skin_stones";
}

// Stones are the plain look and have no prefix; glass gives "skin_2_". The numbers of Skin are
// thus part of file names and can't be changed alone.
static std::string skinPrefix()
{
	return getGemSkin() == Skin::stones ? "" : "skin_" + std::to_string(int(getGemSkin())) + "_";
}

std::string getAttackerEfx(int faction)
{
	// The two skins take their word from AttributeType2Str, the plain look from AttributeType2Str2
	// through getElementWord. The words aren't interchangeable, as the file names are built on
	// them.
	std::string word = CommonDef::AttributeType2Str[faction];
	switch (getGemSkin()) {
	case Skin::glass: return "gemAnim1007Streak" + word;
	case Skin::runes: return "skin_3_efx_gem_1009" + word;
	default: return "1009_" + getElementWord(faction) + "_3";
	}
}

std::string getEnergyEfx(int faction)
{
	std::string word = CommonDef::AttributeType2Str[faction];
	switch (getGemSkin()) {
	case Skin::glass: return "gemAnim1012" + word;
	case Skin::runes: return "skin_3_efx_gem_1012" + word;
	default: return "1012_" + getElementWord(faction) + "_2";
	}
}

std::string getElementWord(int faction)
{
	return CommonDef::AttributeType2Str2[faction];
}

std::string getGemIcon(int faction, int kind, int effect)
{
	// An icon in gem_config wins over everything below, the skin included.
	if (Value icon = configOf(faction, kind, effect)["icon"])
		return icon.toText();
	std::string element = getElementWord(faction);
	if (element.empty())
		return "gem_stone";
	std::string gem = skinPrefix() + "gem_";
	// The effect is looked at before the kind: a gem with one of these four effects shows it and
	// not its kind. Under glass, a QUAD of "fire" is "skin_2_gem_quad_fire".
	switch (effect) {
	case GemEffectTypeEnum::QUAD: return gem + "quad_" + element;
	case GemEffectTypeEnum::QUAD_DIAGONAL: return gem + "quaddiagonal_" + element;
	case GemEffectTypeEnum::PENTA: return gem + "penta_" + element;
	case GemEffectTypeEnum::PENTA_DIAGONAL: return gem + "pentadiagonal_" + element;
	default: return kind > battle::GemKindTypeEnum::NORMAL ? gem + "kind" + std::to_string(kind) + "_" + element : gem + element;
	}
}

std::string get_frameCamp(int faction)
{
	return "frame_camp_" + getElementWord(faction);
}
std::string get_iconCamp(int faction)
{
	return "icon_camp_" + getElementWord(faction);
}

Color getColorTips(int faction)
{
	static constexpr auto colors =
		lookup<int, Color>({{1, {156, 44, 20}}, {2, {24, 88, 156}}, {3, {36, 108, 44}}, {4, {104, 44, 148}}, {5, {146, 92, 6}}});
	return colors[faction];
}

BoomLook get_efxConfig_GemNormalBoom(int faction)
{
	Value look = effectsOf(faction)["normalBoom"];
	return {look["efxName_bg"].toText(), look["efxName_fg"].toText()};
}

std::string get_efxConfig_GemGlow(int faction, int effect)
{
	return effect > GemEffectTypeEnum::NORMAL ? effectsOf(faction)["glow"].toText() : "";
}

bool get_efxConfig_hideGemSprite(int faction)
{
	return effectsOf(faction)["hideGemSprite"].toBool();
}

// Positions count from 1. An entry without a number of frames lets the board wait for 15.
static BoomEffect boomEffect(const Value &list) // [file, sound, frames]
{
	return {list.at(1).toText(), list.at(2).toText(), list.at(3).toInt(15)};
}

BoomEffect get_efxConfig_GemExtraElimate(int faction, int kind, int effect)
{
	return boomEffect(configOf(faction, kind, effect)["extraElimate"]);
}

BoomEffect get_efxConfig_GemSelfDestruct(int faction, int kind, int effect)
{
	// The gem's own entry replaces that of the element as a whole; a sound missing in it is not
	// filled in from gem_effect. get_efxConfig_GemExtraElimate has no such second source.
	Value own = configOf(faction, kind, effect)["selfDestruct"];
	return boomEffect(own ? own : effectsOf(faction)["selfDestruct"]);
}

SpecialBoom get_efxConfig_GemSpecialBoom(int faction, int effect)
{
	// The place in this list is the number of the effect, so its order has to follow
	// GemEffectTypeEnum. Numbers outside are drawn to the nearest end: 7 is read as 4,
	// pentaDiagonalBoom.
	static constexpr const char *names[] = {"", "quadBoom", "quadDiagonalBoom", "pentaBoom", "pentaDiagonalBoom"};
	Value look = effectsOf(faction)[names[std::clamp(effect, 0, 4)]];
	return {look["efxName_cast"].toText(), look["efxName_attack"].toText(), look["efxName_hit"].toText(),
			look["efxCastEventTime"].toReal(0.2)};
}

static Value attackConfig()
{
	return gConfig->getClientConfig("gem_attack", 1, true);
}

GemAttackSpeed getGemAttackSpeed(int combo, int gemCount)
{
	Value config = attackConfig();
	// Reads a base value and raises it by two shares, which are added to each other before they
	// are multiplied: 1000 with 0.2 for the combo and 0.1 for the gems gives 1300.
	auto value = [&](const std::string &name) {
		auto more = [&](const char *what, int count) { // the last one holds for all above
			Value list = config[name + what];
			// With three entries, a count of 5 takes the third and a count of 0 the first. The
			// inner max keeps the upper bound at 1 for an empty list, as std::clamp must not get
			// an upper bound below the lower one.
			return list.at(std::clamp<int64_t>(count, 1, std::max<int64_t>(1, int64_t(list.size())))).toReal();
		};
		return config[name].toReal() * (1 + more("_ComboAddition", combo) + more("_GemCountAddition", gemCount));
	};
	// The maximum grows with combo and gems like the other values, and is at least 100. The
	// initial speed is held to it, so nothing starts faster than it may become.
	double greatest = std::max(100.0, value("ProjectileMaxSpeed"));
	return {std::min(greatest, value("ProjectileInitSpeed")), greatest, value("ProjectileAcce"), value("ProjectileAcce_Acce")};
}

double getEnergySpeed(int combo)
{
	Value config = attackConfig();
	// The maximum limits the speed before the random part is added, and the floor of 100 comes
	// last. With 800 at first, 50 per combo and a maximum of 900, a combo of 4 gives 900, and a
	// random -30 makes it 870.
	double speed = std::min(config["EnergyMaxSpeed"].toReal(),
							config["EnergyInitSpeed"].toReal() + combo * config["EnergySpeedUpPerCombo"].toReal());
	return std::max(100.0, speed + randomWhole(config["EnergySpeedRandomMin"].toInt(), config["EnergySpeedRandomMax"].toInt()));
}

std::string getEnergyEasing()
{
	return attackConfig()["EnergyMoveEaseAction"].toText();
}

HitLook getGemHPExtraFx(int faction, int kind, int effect, int hitPoints)
{
	// In gem_config, hit is a list with one look for each number of hit points; in gem_effect it
	// is a single look that serves for all numbers.
	Value own = configOf(faction, kind, effect)["hit"].at(hitPoints), look = own ? own : effectsOf(faction)["hit"];
	return {look.at(1).toText(), look.at(2).toText(), look.at(3).toText(), look.at(4).toText(), look.at(5).toText()};
}

} // namespace game::gemRead
