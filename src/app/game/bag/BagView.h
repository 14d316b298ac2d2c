#pragma once

#include "app/constdef/ItemDef.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/widget/ScrollView.h"

#include <set>

namespace game {

// A stack of things in the bag's grid, with the red dot of what is new. Of shards it shows how many are still missing,
// where all of them are of one kind.
class BagItemListItem : public View {
public:
	struct Record {
		int64_t itemCfgID = 0, num = 0;
		bool isHideProgress = true;
	};
	static std::vector<Record> stacksOf(int category); // of a tab, as they are shown
	explicit BagItemListItem(Node &cell);
	void init(const Record &stack, int index = 0);
	void setHandle(std::function<void(const Record &)> handler) { handle_ = std::move(handler); }
	void setScroll(const Ref<ScrollView> &list);

private:
	Record stack_;
	std::function<void(const Record &)> handle_;
};

class BagWorkbench;

// The bag: what the player owns, by tabs, and the workbench where things become others.
class BagView : public topBottomBarPanel, public JumpTarget {
public:
	struct Args {
		int category = ItemDef::BagCategory::All;
		static Args from(const Value &data); // {category}, or the category alone
	};
	explicit BagView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { onInit(Args::from(param)); }

	void changeBagCategory(int category);
	static void queryItemInfo(int64_t itemID);

private:
	void onMessageListener() override;
	void onRestore() override { updateBagView(); }
	void onExitPanel() override;
	void updateBagView();

	ViewRef<commonTagNode> nodeTag = child("nodeTag")->as<commonTagNode>();
	int curBagCategory = 0;
	std::set<int> appearAniFlag; // tabs that have been seen
	ViewRef<BagWorkbench> workbench_;
};

} // namespace game
