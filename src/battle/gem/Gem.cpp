/*
 * Sets a gem's attributes for its kind and turns gems into records and single numbers and back. A
 * packed number carries faction, kind, effect and points but not whether the gem can be moved or
 * matched, so who unpacks a special kind has to apply its row afterwards.
 */
#include "battle/gem/Gem.h"

#include "battle/Key.h"
#include "battle/gem/GemMatchUtils.h"

using engine::Value;

namespace battle {

void Gem::resetAttrToNormalKind()
{
	gemKindType = GemKindTypeEnum::NORMAL;
	hitPoints = roundPoints = 0;
	movable = matchable = true;
	frozen = false;
}

void Gem::updateAttrByKindCfg(const Value &kindCfg, const Value &params)
{
	gemKindType = kindCfg["kind"].toInt(gemKindType);
	matchable = kindCfg["matchable"].toInt(1) != 0;
	hitPoints = params["hitPoints"].toInt(kindCfg["hitPoints"].toInt());
	// A held gem with hit points is frozen but movable in itself, so the player can move it once
	// they are down to 0; held without hit points, it stays put.
	bool isHeld = kindCfg["movable"].toInt(1) == 0;
	frozen = isHeld && hitPoints > 0;
	movable = !isHeld || frozen;
	roundPoints = params["roundPoints"].toInt(kindCfg["roundPoints"].toInt());
}

Value Gem::record() const
{
	return Value::table({{"row"_key, row},
						 {"col"_key, col},
						 {"gemFactionType"_key, gemFactionType},
						 {"gemKindType"_key, gemKindType},
						 {"gemEffectType"_key, gemEffectType},
						 {"gemId"_key, gemId}});
}

int64_t Gem::pack() const
{
	if (!gemId)
		return GEM_CONFIG_ID_NONE;
	// 2 hit points and 3 round points add 302,000,000. Each has two digits: 100 hit points would
	// read back as one more round point.
	return EncodeGemConfigID(gemFactionType, gemKindType, gemEffectType) + int64_t(hitPoints) * 1'000'000 +
		   int64_t(roundPoints) * 100'000'000;
}

bool Gem::unpack(int64_t packed)
{
	GemConfig config = DecodeGemConfigID(static_cast<int>(packed % 1'000'000));
	if (packed < 0 || config.faction < GemFactionTypeEnum::FIRE || config.faction > GemFactionTypeEnum::EXTRA ||
		config.effect > GemEffectTypeEnum::PENTA_DIAGONAL)
		return false;
	gemFactionType = config.faction;
	gemKindType = config.kind;
	gemEffectType = config.effect;
	hitPoints = static_cast<int>(packed / 1'000'000 % 100);
	roundPoints = static_cast<int>(packed / 100'000'000 % 100);
	return true;
}

} // namespace battle
