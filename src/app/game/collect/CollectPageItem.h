#pragma once

#include "app/game/collect/CollectPageSpine.h"
#include "app/game/commonView/effects/CollectResAnimator.h"
#include "engine/widget/Button.h"

#include <array>

namespace game {

// The three banners of the kingdom's income. A tap on one collects once: it is counted and shown at once, and all taps are sent
// together when the player pauses. What was won flies into the top bar, which counts those that the server hasn't confirmed, too.
class CollectPageItem : public View {
public:
	explicit CollectPageItem(Node &pages);
	void build(const Ref<Node> &screen); // whose timelines the cloths use

	void setSwitchCallFunc(std::function<void(int type)> handler) { switch_ = std::move(handler); }
	void setContinualCallFunc(std::function<void(bool blocked)> handler) { block_ = std::move(handler); }

	void switchPage(int type);
	void updateUI(); // which are open, and all that they show
	void updateAllDispatch();
	void updateTimesForType(int type);
	void setTimes(int type, int64_t left, int64_t most);
	void updateRewards();
	void updateRewardForType(int type);

	void playCollectEffect(int type);
	void stopCollectResAni(); // what flies is gone, until the next collection
	void setStopPlayingCollectEffect(bool off) { isEffectOff_ = off; }
	bool isQuiet(); // nothing flies, and no tap waits to be sent

	NodeList getImgPaperList() const;
	Ref<Button> getBtnPaper(int type = 0) const; // 0: the current one

private:
	struct Banner {
		int type = 0;
		Ref<Node> paper;
		CollectPageSpine *flag = nullptr; // once it is open
	};
	void bind(Banner &banner);
	void updateLock(Banner &banner);
	void onTap(Banner &banner);
	void offerItems(int type);
	void waitForPause();
	Banner &of(int type) { return banners_[size_t(type) - 1]; }
	const Banner &of(int type) const { return banners_[size_t(type) - 1]; }
	void onExit() override;

	std::array<Banner, 3> banners_;
	Ref<Node> screen_;
	std::function<void(int)> switch_;
	std::function<void(bool)> block_;
	std::vector<ViewRef<CollectResAnimator>> flights_;
	int current_ = 0;
	bool isEffectOff_ = false;
	Scheduler::Handle pause_ = 0;
};

} // namespace game
