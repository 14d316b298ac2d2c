#pragma once

#include "server/CityEnum.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

// What the screens of the kingdom's income share.
namespace game::CollectConfig {

constexpr int UiType[] = {CollectionTypeEnum::TAX, CollectionTypeEnum::HARVEST, CollectionTypeEnum::TRAIN}; // in their order
constexpr double DragDistance = 150;                                                // with which a swipe turns to the next one
constexpr const char *TextTimes01 = "<font color='#D73737'>%{num1}</font>/%{num2}"; // none left
constexpr const char *TextTimes02 = "<font color='#75D08C'>%{num1}</font>/%{num2}";

// gDispatchType, whose hero looks after it
constexpr int HeroOccupationCfg(int type)
{
	return 30 + type;
}
constexpr int CollectDispatchType(int dispatchType)
{
	return dispatchType > 30 && dispatchType < 34 ? dispatchType - 30 : 0;
}

// The attribute that adds a share to it; the next one adds an amount.
constexpr int CollectAttributeType(int type)
{
	return AttributeTypeEnum::TAX_COLLECT_EX_PRECENT + 2 * (type - 1);
}
constexpr int typeOfAttribute(int attribute) // 0: it adds to none
{
	int place = attribute - AttributeTypeEnum::TAX_COLLECT_EX_PRECENT;
	return place >= 0 && place < 6 ? place / 2 + 1 : 0;
}

} // namespace game::CollectConfig
