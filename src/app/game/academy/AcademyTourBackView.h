#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Greets the hero who has come back from the tour: what it has learnt, and the friends whom it has met.
class AcademyTourBackView : public touchPanel {
public:
	using Args = Value; // the server's answer: tourOverData {heroID, knowledge}, friendList
	using touchPanel::touchPanel;
	void onInit(const Args &answer);
};

} // namespace game
