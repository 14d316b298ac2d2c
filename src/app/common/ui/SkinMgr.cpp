#include "app/common/ui/SkinMgr.h"

#include "app/common/helpers/settings.h"

namespace game::SkinMgr {

constexpr const char *kept = "1:SkinName-string";

std::string getSkinSubType()
{
	std::string chosen = ZadaDConfigGet(kept).toText();
	return chosen.empty() ? skins[1] : chosen;
}

void setSkinSubType(const std::string &skin) { ZadaDConfigSet(kept, skin); }

std::string layoutOf(std::string_view bar)
{
	bool isOak = (bar == "MainTopView" || bar == "MainBottomView") && getSkinSubType() == skins[0];
	return std::string(bar) + (isOak ? "Skin01" : "");
}

} // namespace game::SkinMgr
