#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// The academy has risen a level: what each attribute was and is.
class AcademyLevelUpView : public touchPanel {
public:
	using touchPanel::touchPanel;
	void onInit(const Args &);
};

} // namespace game
