#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// The last words of the alliance, or of all who speak the player's language, at the city's lower edge. A tap opens that
// conversation. It goes after some minutes; nothing is seen of it where nobody has said anything.
class ChatNode : public baseView {
public:
	explicit ChatNode(Node &layout);

private:
	void onMessageListener() override;
	void show(const Value &message);

	std::string groupID_;
	Scheduler::Handle end_ = 0; // hides it
};

} // namespace game
