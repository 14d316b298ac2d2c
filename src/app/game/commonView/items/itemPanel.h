#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Base of boxes about an item: what it is, how many the player has, how long it lasts, and ways to more of it. Their layouts
// stand on itemBox; what can be done there comes below these.
class itemPanel : public touchPanel {
public:
	explicit itemPanel(Node &layout);

protected:
	void showItem(int64_t itemID);
	void showOwned(int64_t num);
	int64_t itemID() const { return itemID_; }
	const Value &itemBaseData() const { return row_; }
	void closeAfterJump(); // who comes back finds the box again, unless the page has been open below it
	void closeShortage();  // what has sent the player here is over

private:
	void showLimitTime();

	int64_t itemID_ = 0;
	Value row_;
};

} // namespace game
