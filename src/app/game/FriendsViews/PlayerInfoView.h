#pragma once

#include "app/game/commonView/heads/playerCard.h"

namespace game {

// Another player's profile: head, name, alliance, power, victories, his team. The player's own looks the same.
//
//	gUIMgr->show<PlayerInfoView>({.uid = uid});
class PlayerInfoView : public playerCard {
public:
	struct Args {
		int64_t uid = 0;
		bool waits = false;                  // the opener asks, and MESSAGE_PLAYER_MESSAGE_INFO brings it
		bool isRobot = false;                // the opener calls onPlayerInfo() with the profile; nobody asks
		static Args from(const Value &data); // {uid, waits, isRobot}, or the uid alone
	};
	explicit PlayerInfoView(Node &layout);
	void onInit(const Args &args);
	void onPlayerInfo(const Value &message, const Value &robot = {}); // {playeInfo, strongLineup}, or one record of all

private:
	void onMessageListener() override;
	void show(const Value &info, const Value &lineup);

	int64_t uid_ = 0; // who was asked for
};

} // namespace game
