#pragma once

#include "app/game/allianceView/AllianceTalk.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The hall of the player's alliance: who it is, what its leader announces, and the ways to all that its members do together.
class AllianceMainView : public topBarPanel {
public:
	explicit AllianceMainView(Node &layout);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override;
	void onDisconnect() override { clearChatTimer(); }
	void onDestroy(bool cleanup, bool byExit) override;
	bool customNavigateBackHandler() override { return true; } // only the bar's button leads out, not the key

	void createEntries();
	void goOut();
	void updatePermission();
	void updateAllianceInfo();
	void updateTalk();
	void updateImpeach();
	void updatePresent();
	void onGetAllianceInfo(const Value &message);
	void runChatTimer();
	void clearChatTimer();
	void onMessagePreview(const Value &messages);

	ViewRef<alliance::AllianceTalk> allianceTalk_;
	Value latestMessageTime_; // of the chat's last line; nothing: it is to be shown again
	Scheduler::Handle msgScheduler_ = 0;
	bool isRemoved_ = false; // from the alliance
};

} // namespace game
