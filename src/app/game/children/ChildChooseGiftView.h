#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/children/GearItem.h"

namespace game {

// A child's talents beside one another, and the troops that they open the way to.
class ChildTalentsView : public touchPanel {
public:
	struct Args {
		Child child;
		static Args from(const Value &data) { return {fromRecord<Child>(data)}; }
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args) { show(args.child, false); }

protected:
	void show(const Child &child, bool hasGift);
	void onShow(bool first) override;
	Child child_;
	std::vector<GearItem *> gears_;
};

// The present at the end of a phase makes one of the talents greater: the player chooses which.
class ChildChooseGiftView : public ChildTalentsView {
public:
	explicit ChildChooseGiftView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onDisconnect() override { lock(false); }
	void choose(int gear);
	void give();
	void lock(bool locked) { child("btnMask")->setVisible(locked); } // until the answer has come
	int selectGear = 0;
};

} // namespace game
