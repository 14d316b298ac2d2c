#pragma once

#include "app/constdef/constValue.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Watches whether the game server still answers, and tells the root flow when it doesn't, or when it has
// shown the player out.
//
// A heartbeat goes out every few seconds, and three unanswered ones in a row are a lost link. After a stay
// in the background, where a link dies without a word, one quick ping decides. It also says when the server can't save.
class LinkCtrl : public CtrlBase {
public:
	void onBFChange(int groundType); // GOTO_FOREG_GROUD or GOTO_BACK_GROUD
	void checkAndDoQuickPing();
	void startPing();
	void stopPing();
	void onHeartbeatTimeOut() { tellDisconnected(gDisconnectType::HEART_BEAT_TIME_OUT); }
	void onHeartbeatQuickTimeOut() { tellDisconnected(gDisconnectType::HEART_BEAT_QUICK_TIME_OUT); }

	void onMessageRegister() override;
	void onEnterGame() override { startPing(); }
	void logout(bool) override;

private:
	Flow<> heartbeat(Context &c);
	Flow<> quickPing(Context &c);
	Flow<> warnUnsaved(Context &c);
	Flow<bool> ping(Context &c, double timeout); // whether it was answered
	void tellDisconnected(const char *type, const char *reason = nullptr);
};

} // namespace game
