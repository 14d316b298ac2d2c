#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Remembers which things of the player have come to their end until he has been told, also over a restart. The notice opens
// by itself on a screen where such things are used, else when he idles in the city.
class ResourceExpiredMgr : public CtrlBase {
public:
	bool hasExpiredResource() const { return !expiredResourceList().empty(); }
	std::vector<ItemInfo> getShowExpiredResource(); // hands them out, once
	void addResourceList(const std::vector<ItemInfo> &things);

	void onMessageRegister() override;
	void onEnterGame() override { announce(); }

private:
	std::vector<ItemInfo> expiredResourceList() const;
	void announce();
	Flow<> showExpiredResource(vandoContext &c, int queueID);
};

} // namespace game
