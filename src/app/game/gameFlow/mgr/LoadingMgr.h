#pragma once

#include "app/game/commonView/boxes/CommonLoading.h"
#include "app/game/gameFlow/mgr/GameMgr.h"

#include <set>

namespace game {

// Shows the veil while anything is being waited for. Each wait has its tag, and ends alone; the latest of
// those that are left is the one that is told on screen.
class LoadingMgr : public MgrBase {
public:
	~LoadingMgr() override;

	void showLoading(const LoadingParam &param = {});
	void closeLoading(const std::string &tag = LoadingParam().tag);
	void clearLoading(); // all of them
	bool isShow() const { return !waits_.empty(); }
	bool isInWhiteList(std::string_view protocolName) const; // requests that go on unseen
	void addToWhiteList(std::string protocolName) { whiteList_.insert(std::move(protocolName)); }
	void setSwallowTouches(bool swallow); // off: the game can be touched through the veil

private:
	void s1() override;
	void showView(const LoadingParam &param);
	void update();

	std::vector<LoadingParam> waits_; // the latest last
	ViewRef<CommonLoading> view_;
	std::set<std::string, std::less<>> whiteList_;
	bool isSwallowing_ = true;
};

extern LoadingMgr *gLoadingMgr;

} // namespace game
