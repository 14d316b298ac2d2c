#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Tells, after a time away, which heroes have finished their books meanwhile.
class AcademyAutoView : public touchPanel {
public:
	explicit AcademyAutoView(Node &layout);
	void onInit(const Args &);
};

} // namespace game
