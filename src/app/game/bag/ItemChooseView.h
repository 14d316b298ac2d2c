#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/touchPanel.h"
#include "engine/widget/Button.h"

#include <deque>

namespace game {

// One of the things to choose from.
class ItemChooseItem : public View {
public:
	struct Record {
		ItemInfo thing;
		bool isChecked = false;
	};
	explicit ItemChooseItem(Node &row);
	void init(const Record &option, int index = 0);
	void setCheckCallback(std::function<void()> callback) { checked_ = std::move(callback); }
	void setIsCheck(bool flag);
	void setScroll(const Ref<ScrollView> &list);

private:
	Ref<Button> btnCheck = child<Button>("btnCheck");
	std::function<void()> checked_;
};

// A pack whose content the player chooses. Of more than he may have the oldest choice goes.
class ItemChooseView : public touchPanel {
public:
	struct Args {
		int64_t itemID = 0, useNum = 1;
		static Args from(const Value &data) { return {data["itemID"].toWhole(), data["useNum"].toWhole(1)}; }
	};
	explicit ItemChooseView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void choose(int index);
	void onUse();

	Args args_;
	size_t maxChooseNum = 1;
	std::deque<int> chooseIndexList; // positions from 1, the oldest choice first
};

} // namespace game
