#include "app/common/read/gemRead.h"

#include "app/constdef/CommonDef.h"
#include "battle/gem/GemMatchDefines.h"

namespace game::gemRead {

using battle::GemEffectTypeEnum;

std::string getElementWord(int faction) { return CommonDef::AttributeType2Str2[faction]; }

std::string getGemIcon(int faction, int kind, int effect)
{
	if (getElementWord(faction).empty())
		return "gem_stone";
	switch (effect) {
	case GemEffectTypeEnum::QUAD: return "gem_quad_" + getElementWord(faction);
	case GemEffectTypeEnum::QUAD_DIAGONAL: return "gem_quaddiagonal_" + getElementWord(faction);
	case GemEffectTypeEnum::PENTA: return "gem_penta_" + getElementWord(faction);
	case GemEffectTypeEnum::PENTA_DIAGONAL: return "gem_pentadiagonal_" + getElementWord(faction);
	default: return kind > battle::GemKindTypeEnum::NORMAL ? "gem_kind" + std::to_string(kind) + "_" + getElementWord(faction) : "gem_" + getElementWord(faction);
	}
}

std::string get_frameCamp(int faction) { return "frame_camp_" + getElementWord(faction); }
std::string get_iconCamp(int faction) { return "icon_camp_" + getElementWord(faction); }

std::string get_efxConfig_GemNormalBoom(int faction) { return getElementWord(faction).empty() ? "" : "effect_gem_boom_" + getElementWord(faction); }

std::string get_efxConfig_GemGlow(int faction, int effect)
{
	return effect > GemEffectTypeEnum::NORMAL && !getElementWord(faction).empty() ? "effect_gem_glow_" + getElementWord(faction) : "";
}

} // namespace game::gemRead
