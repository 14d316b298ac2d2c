#include "app/common/ui/SkinMgr.h"

#include "app/common/helpers/settings.h"
#include "app/constdef/SkinDef.h"

namespace game::SkinMgr {

static std::string keyOf()
{
	return std::to_string(SkinDef::SkinType::Main) + SkinDef::SkinMainCacheKey;
}

std::string getSkinSubType()
{
	std::string chosen = ZadaDConfigGet(keyOf()).toText();
	return chosen.empty() ? SkinDef::SkinMainType::MainSkin02 : chosen;
}

void setSkinSubType(const std::string &skin)
{
	ZadaDConfigSet(keyOf(), skin);
}

void nextSkinSubType()
{
	using namespace SkinDef::SkinMainType;
	setSkinSubType(getSkinSubType() == MainSkin01 ? MainSkin02 : MainSkin01);
}

std::string layoutOf(const std::string &screen)
{
	const char *component = screen == "MainTopView" ? "_Top" : screen == "MainBottomView" ? "_Bottom" : nullptr;
	return component ? SkinDef::SkinFileName[getSkinSubType() + component] : screen;
}

} // namespace game::SkinMgr
