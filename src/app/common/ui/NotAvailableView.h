#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Opens in place of a screen that the game does not have yet, under that screen's name, and says so.
class NotAvailableView : public touchPanel {
public:
	explicit NotAvailableView(Node &layout);
	void onInit();
};

} // namespace game
