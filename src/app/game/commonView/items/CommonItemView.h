#pragma once

#include "app/game/commonView/items/CommonItemBase.h"

namespace game {

// The cell for things as layouts and lists have it: a copy of the layout CommonItemView that is filled with one thing.
//
//	child("CommonItemView")->as<CommonItemView>()->init(ItemInfo::from(reward));
class CommonItemView : public CommonItemBase {
public:
	using Record = ItemInfo;
	using CommonItemBase::CommonItemBase;
	void init(const ItemInfo &info, int /*index*/ = 0) { draw(info, {}, false); }
};

} // namespace game
