#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/collect/CollectHeroItem.h"
#include "app/game/collect/CollectPageItem.h"
#include "app/game/mainBars/topBarPanel.h"

#include <map>
#include <set>

namespace game {

// The kingdom's income: taxes, the harvest and training on three banners, the hero who stands for it, and all at one touch for
// who has a subscription. What each collection brings is shown at once; when the server has counted all, the top bar shows its
// amounts.
class CollectView : public topBarPanel {
public:
	explicit CollectView(Node &layout);
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "banner": one that has something to collect

	void switchPage(int kind); // CollectionTypeEnum
	void scrollToTarget(int kind) { switchPage(kind); }
	void playCollectEffect(int kind, int64_t value, int miracleType, bool isQuick);
	void updateQuickCollection(bool blocked) { isBlocked_ = blocked; }
	Ref<Button> getBtnPaper(int kind = 0) const { return pages_.getBtnPaper(kind); }
	Ref<Button> getCurReportBtn() const { return heroes_.getActionNodeTab().first.btnReport; }
	bool isDispatchHero() const { return heroes_.getAvatarID() != 0; }
	void onLocalChanged();

private:
	void onMessageListener() override;
	void onEnterPanel() override;
	void onExitPanel() override;
	void onHide() override { pages_.stopCollectResAni(); }
	void onDestroy(bool cleanup, bool byExit) override;
	void onDisconnect() override { isDisconnected_ = true; }
	void onRestore() override;

	void playEntry();
	void updateQuickLock();
	void onQuick();
	void readTimes();
	void present(const Value &pages, bool isQuick);
	Flow<> tabPresent(vandoContext &c, std::vector<Value> pages, bool isQuick);
	bool isPresenting();
	void rollBack(const Value &types);
	void refreshLater(int kind);
	void settle();

	struct Times {
		int64_t hasTime = 0, totleTime = 0;
	};
	CollectPageItem &pages_ = *child("nodePages")->as<CollectPageItem>();
	CollectHeroItem &heroes_ = *child("nodeList")->as<CollectHeroItem>();
	int collectType_ = 0; // until the screen enters there is none
	bool isBlocked_ = false, isDisconnected_ = false;
	std::map<int, Times> shown_; // from a quick collection's request until it has been presented
	std::set<int> toRefresh_;
	Scheduler::Handle refresh_ = 0;
};

} // namespace game
