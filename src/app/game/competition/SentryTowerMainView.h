#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The watchtower: gold and food that its keepers gather until they are collected, and the reports of all fights, with the
// way to revenge.
class SentryTowerMainView : public topBottomBarPanel {
public:
	explicit SentryTowerMainView(Node &layout);
	void onInit(const Args &);

private:
	void onMessageListener() override;
	void onRestore() override;
	void onShow(bool first) override;

	void lookAtNews();
	void refreshTopLayout();
	void refreshResource();
	void refreshReportLayout();
	void updateCollect();
	void onCollectTower(const Value &reward);
	void openRobotPlayerInfo(const Value &content);
};

} // namespace game
