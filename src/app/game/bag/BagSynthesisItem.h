#pragma once

#include "app/common/read/itemRead.h"
#include "engine/node/View.h"

namespace game {

// A place of the workbench: what can be made there, how many are owned, and light when there is enough for one more.
class BagSynthesisItem : public View {
public:
	explicit BagSynthesisItem(Node &place);
	void init(const itemRead::Compose &entry);
	int getComposeID() const { return entry_.composeID; }
	void playComplete();

private:
	void onTouch() const;
	itemRead::Compose entry_;
	bool isBaseMaterial_ = false; // found, not made
};

// The workbench: its places, step above step. The layout is bagWorkbench.
class BagWorkbench : public View {
public:
	explicit BagWorkbench(Node &layout);
	void update();                      // to what the bag holds
	void showMade(const Value &result); // of MESSAGE_ITEM_EXCHANGE_RESULT: it shines at its place, if the workbench is seen

private:
	bool playComplete(int composeID); // false: that has no place here
	std::vector<ViewRef<BagSynthesisItem>> places_;
};

} // namespace game
