#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/commonView/items/countChooser.h"
#include "app/game/commonView/items/itemPanel.h"
#include "engine/layout/Alignment.h"

#include <limits>

namespace game {

// Lets the player spend an item where it is needed, without a way through the bag: so many visits, so much vitality. The
// opener hears how many, and sends the request:
//
//	showItemUse(*this, {.itemCfgID = 226010010, .btnUseCallback = [](int64_t count) { ... }, .initSelectMaxNum = left});
class CommonItemUseView : public itemPanel {
public:
	struct Args {
		int64_t itemCfgID = 0;
		std::function<void(int64_t count)> btnUseCallback = {};
		std::optional<int64_t> initSelectMaxNum = {}; // no more than that, beside what is owned and may be used at once
		std::optional<int64_t> initSelectNum = {};    // chosen at first; else as many as may be
		std::function<std::optional<int64_t>()> maxNumLogicHandler = {}; // another limit, asked again at each change
		bool isHideNodeChoose = false;                                   // the number is settled
		std::optional<double> above = {}; // in the scene: below it somebody taps on and on, and mustn't reach the box
		static Args from(const Value &data)
		{
			Value id = data["itemCfgID"] ? data["itemCfgID"] : data["id"] ? data["id"] : data["itemID"];
			return {.itemCfgID = id.toWhole()};
		}
	};
	explicit CommonItemUseView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override { refresh(); }
	int64_t selectedItemMaxNum() const;
	void refresh();
	void offer();
	void onUse();

	countChooser *chooser_ = child("chooser")->as<countChooser>();
	Ref<Button> btnUse = child<Button>("btnUse");
	Alignment place_ = child("nodeMain")->as<Aligned>()->rule();
	Args args_;
	static constexpr int64_t all = std::numeric_limits<int64_t>::max();
	int64_t wanted_ = all, most_ = 0; // most_: that could be chosen last
	bool isInsufficient = false;      // the player came here from a shortage
};
ViewRef<CommonItemUseView> showItemUse(const Owner &owner, CommonItemUseView::Args args);

// Asks before an action that costs items. Whether the player can pay is the action's to check.
class CommonItemUseFuncView : public itemPanel {
public:
	struct Args {
		ItemInfo res; // what it costs
		std::function<void()> func = {};
		bool isFree = false; // this time it costs nothing
		Value purpose = {};  // a text: what comes of it; else the item's own description says enough
		static Args from(const Value &data) { return {.res = ItemInfo::from(data["res"] ? data["res"] : data)}; }
	};
	explicit CommonItemUseFuncView(Node &layout);
	void onInit(const Args &args);

private:
	std::function<void()> func_;
};
ViewRef<CommonItemUseFuncView> showItemCost(const Owner &owner, CommonItemUseFuncView::Args args);

} // namespace game
