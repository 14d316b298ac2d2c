#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// Draws a thing in a cell, whatever it is, and explains it when it is tapped. It lives on a copy of the layout
// CommonItemView:
//
//	child("CommonItemView")->as<CommonItemView>()->init(ItemInfo::from(reward));
//
// Heroes and countable resources have their own look today; what has none yet is drawn as a resource.
class CommonItemView : public engine::View {
public:
	using Record = ItemInfo;
	explicit CommonItemView(engine::Node &cell);
	void init(const ItemInfo &info, int index = 0);
	const ItemInfo &getItemInfo() const { return info_; }

	void showCount(bool shows) { lblCount->setVisible(shows); }
	void setCustomTouchHandler(std::function<void(const ItemInfo &)> handler)
	{
		touched_ = std::move(handler);
	}                                                                                                   // instead of the tip
	void setScroll(const engine::Ref<engine::ScrollView> &scroll) { btnTouch->setCheckScroll(scroll); } // whose drags are no taps

private:
	void refreshResource();
	void refreshHero();
	void onTouch();

	engine::Ref<engine::Label> lblCount = child<engine::Label>("lblCount");
	engine::Ref<engine::Button> btnTouch = child<engine::Button>("btnTouch");
	ItemInfo info_;
	std::function<void(const ItemInfo &)> touched_;
};

} // namespace game
