#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/developer/testPanel.h"

namespace game::developer {

// All things of the bag, with a field that searches them. A tap gives some to the player, or, for a host who wants to choose
// one, calls setAddItemFun()'s function.
class testItemAdd : public testPanel {
public:
	explicit testItemAdd(Node &layout);
	void init();
	void onInit() { init(); }
	void setAddItemFun(std::function<void(const ItemInfo &item)> pick) { pick_ = std::move(pick); }

private:
	void show(const std::string &typed);

	std::function<void(const ItemInfo &)> pick_;
};

} // namespace game::developer
