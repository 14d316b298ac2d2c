#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// The sign of a time in which one thing goes better: building, research or training. It shows which, and how long; a tap asks its
// owner. It is built anew when that changes; only its time goes on by itself.
//
//	child("nodeLucky")->addChild(LuckyBanner::make(
//		{.art = LuckyBanner::Art::hat, .getCurEffectType = ..., .getLeftTime = ..., .onTap = ...}));
class LuckyBanner : public baseView {
public:
	enum Buff { NONE, BUILD_UPGRADE, TECHNOLOGY_RESEARCH, TRAIN_SOLDIERS };
	enum class Art { gift, hat }; // a wand over a gift with a bubble that names the buff; a hat, or the buff's own figure
	struct Options {
		Art art = Art::gift;
		std::function<int()> getCurEffectType; // a Buff
		std::function<double()> getLeftTime;   // seconds; nothing: "00:00:00"
		std::function<void()> onTap;
	};
	static Ref<Node> make(const Options &options);

	// The lucky bless's hat, which leads to its event from a castle of this level on.
	static constexpr int CASTLE_LV6_LIMITED = 6;
	struct RealTime {
		double time, actTime; // seconds that are left of the buff, and of the event
	};
	static Ref<Node> luckyBlessShow(int showType, const std::function<RealTime()> &getRealTime);

	using baseView::baseView;

private:
	void build(const Options &options);
	void showTip();
	Options options_;
};

} // namespace game
