#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A square that shows any thing: item, resource, hero, partner, skin... and explains it when it is tapped.
//
//	CommonItemBase::create()->refreshData({.tItemInfo = ItemInfo::from(reward), .nodeScroll = list});
//
// What it looks like stands in ItemLook. Lists refill the same cells; only what has changed is drawn anew.
class CommonItemBase : public View {
public:
	struct Options {
		ItemInfo tItemInfo = {};
		std::optional<double> itemScale = {};
		std::optional<Size> itemSize = {}; // of the cell; the thing stands in its middle
		bool bSwallowTouches = false;
		std::function<void(const ItemInfo &)> customTouchHandler = {}; // instead of the explanation
		Ref<ScrollView> nodeScroll = {};                               // whose drags are no taps
		Ref<ButtonGroup> buttonGroup = {};
		std::optional<Color> itemTextColor = {};
		bool forceUpdate = false;    // draws everything again
		bool isShowComplete = false; // ticked off
		bool isHideReplaceRes = false;
	};
	static ViewRef<CommonItemBase> create();
	explicit CommonItemBase(Node &cell);

	void refreshData(const Options &options);
	const ItemInfo &getItemInfo() const { return info_; }
	void setCustomTouchHandler(std::function<void(const ItemInfo &)> handler) { touched_ = std::move(handler); }
	void setScroll(const Ref<ScrollView> &scroll) { btnTouch->setCheckScroll(scroll); }
	void setItemTouchEnabled(bool enabled) { btnTouch->setTouchEnabled(enabled); }
	void setItemScale(double scale) { nodeItemScale->setScale(scale); }
	void setItemContentSize(Size size);
	void showCount(bool shows);
	// A button in the corner of what the player owns already tells what comes instead; not where it has just been won.
	void setHideReplaceRes(bool hides);

	// It comes in with a flash: hidden first, and shown when its turn has come.
	void prepareAppearAni();
	enum class Appear { usual, rare };
	void showAppearAni(Appear how = Appear::usual);

	void defaultTouchHandler();

protected:
	void draw(const ItemInfo &info, std::optional<Color> textColor, bool all);

private:
	void showReplacement();
	Ref<Node> nodeItemScale = child("nodeItemScale"), nodeItemParent = child("nodeItemParent");
	Ref<Button> btnTouch = child<Button>("btnTouch");
	ItemInfo info_;
	bool isDrawn_ = false, isHideReplaceRes_ = false;
	std::function<void(const ItemInfo &)> touched_;
};

} // namespace game
