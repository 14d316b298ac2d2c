#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// The presents that travelling friends have left, added up, and who they are from.
class AcademyFriendTourView : public touchPanel {
public:
	using Args = Value; // the server's answer: resources, friendList, receiveCount, limitCount
	using touchPanel::touchPanel;
	void onInit(const Args &giftData);
};

} // namespace game
