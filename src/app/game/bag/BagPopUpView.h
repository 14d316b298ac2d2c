#pragma once

#include "app/game/commonView/items/countChooser.h"
#include "app/game/commonView/items/itemPanel.h"

namespace game {

// A thing of the bag: what it is, where there is more, and what can be done with it: use so many, call a hero from
// shards, sell, craft, choose from what it holds, or go to the page that it belongs to.
class BagPopUpView : public itemPanel {
public:
	struct Args {
		int64_t itemCfgID = 0;
		bool isOtherView = false;                                           // only to be looked at
		std::function<void(int64_t itemID, int64_t count)> useHandler = {}; // one is used, and not by the bag
		static Args from(const Value &data);
	};
	explicit BagPopUpView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void showOperations();
	int64_t selectedItemMaxNum() const;
	int64_t initialNum(int64_t most) const;
	void onCountChange(int64_t count);
	int64_t productID() const; // what it is made into

	void onUse();
	void use(int64_t count);
	int64_t limitedResource() const;
	bool isResourceFull() const;
	void onSell();
	void onSynthesis();

	countChooser *chooser_ = child("chooser")->as<countChooser>();
	Ref<Button> btnUse = child<Button>("btnUse"), btnSell = child<Button>("btnSell"),
				btnSynthesis = child<Button>("btnSynthesis");
	Args args_;
	Value itemInfo;         // {itemCfgID, num}, as owned; nothing: none
	int64_t composeNum = 0; // so many of it make one other thing; 0: none does
	int64_t first_ = 0;     // the number that was chosen at first
};

} // namespace game
