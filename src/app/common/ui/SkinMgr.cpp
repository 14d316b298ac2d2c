#include "app/common/ui/SkinMgr.h"

#include "app/common/helpers/settings.h"
#include "app/constdef/SkinDef.h"
#include "engine/draw/Sprite.h"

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
	using namespace SkinDef::SkinMainComponent;
	return screen == "MainTopView"      ? getSkinSubName(Top)
		   : screen == "MainBottomView" ? getSkinSubName(Bottom)
		   : screen == "MainMenuView"   ? getSkinSubName(Menu)
										: screen;
}

void dressTitleBar(const Node &layout)
{
	if (getSkinSubType() != SkinDef::SkinMainType::MainSkin01)
		return;
	Ref<Node> bar = layout.find("titleBar");
	for (const auto &ground : {bar ? bar->find<Sprite>("bgTop") : Ref<Sprite>(), layout.find<Sprite>("footBar")})
		if (ground)
			ground->setSpriteFrame("bg_top_oak", false);
}

std::string getSkinNameByType(const std::string &subType, const std::string &component)
{
	return SkinDef::SkinFileName[subType + "_" + component];
}

SkinDef::ButtonEffect getMainBottomBtnEffect()
{
	return SkinDef::MainBottomBtnEffect[getSkinSubType()];
}
SkinDef::ButtonFonts getMainBottomBtnFontModle()
{
	return SkinDef::MainBottomBtnFontModle[getSkinSubType()];
}

std::vector<std::string> getMainBottomBtnRes(int index)
{
	std::vector<std::string> pictures;
	if (index >= 1 && index <= 5)
		for (const char *picture : SkinDef::MainBottomBtnRes[getSkinSubType()].pictures[index - 1])
			if (picture)
				pictures.push_back(picture);
	return pictures;
}

} // namespace game::SkinMgr
