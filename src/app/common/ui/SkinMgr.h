#pragma once

#include "app/constdef/SkinDef.h"
#include "engine/node/Node.h"

#include <string>
#include <vector>

// The bars of the main screens, the city's sides and its line from the chat come in two looks, SkinDef::SkinMainType. The
// player's choice is kept on the device and is seen when they are made next.
namespace game::SkinMgr {

std::string getSkinSubType();
void setSkinSubType(const std::string &skin);
void nextSkinSubType();
std::string layoutOf(const std::string &screen); // its own name, unless it is such a bar in another look
void dressTitleBar(const Node &layout);          // that of a screen with a bar of its own, panelFull, and its footBar

// Of a component, SkinDef::SkinMainComponent, in one look or in the chosen one: its layout; "": there is none.
std::string getSkinNameByType(const std::string &subType, const std::string &component);
inline std::string getSkinSubName(const std::string &component)
{
	return getSkinNameByType(getSkinSubType(), component);
}
inline std::string getMainBottomSkinName()
{
	return getSkinSubName(SkinDef::SkinMainComponent::Bottom);
}
inline std::string getMainTopSkinName()
{
	return getSkinSubName(SkinDef::SkinMainComponent::Top);
}
inline std::string getMainMenuSkinName()
{
	return getSkinSubName(SkinDef::SkinMainComponent::Menu);
}
inline std::string getMainChatNodeSkinName()
{
	return getSkinSubName(SkinDef::SkinMainComponent::ChatNode);
}
SkinDef::ButtonEffect getMainBottomBtnEffect();
SkinDef::ButtonFonts getMainBottomBtnFontModle();
std::vector<std::string> getMainBottomBtnRes(int index); // from 1; none: those of the layout

} // namespace game::SkinMgr
