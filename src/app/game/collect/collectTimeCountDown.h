#pragma once

#include "app/common/helpers/timeTexts.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/node/View.h"

namespace game {

// On a label: counts down to the next time that comes to one kind of income. At 0 it waits for the controller's news.
class collectTimeCountDown : public View {
public:
	struct Args {
		int collectType;
	};
	explicit collectTimeCountDown(Node &label) : View(label) {}

	void init(const Args &args)
	{
		clearTimer();
		bool isFull = ctrl<CollectCtrl>().getState(args.collectType) == CollectDef::StateTextType::FULL;
		node.setVisible(!isFull);
		if (isFull)
			return;
		end_ = ctrl<CollectCtrl>().getRemainTime(args.collectType);
		timer_ = node.schedule([this](double) { update(); }, 0.1);
		update();
	}
	void clearTimer()
	{
		if (timer_)
			node.unschedule(std::exchange(timer_, 0));
	}

private:
	void update()
	{
		int64_t remaining = end_ - ctrl<TimeCtrl>().getServerTime();
		if (shown_ != remaining)
			static_cast<Label &>(node).setString(ZadaDGetRemainTimeString(double(std::max<int64_t>(0, remaining))));
		shown_ = remaining;
		if (remaining <= 0)
			clearTimer();
	}

	int64_t end_ = 0;
	std::optional<int64_t> shown_;
	Scheduler::Handle timer_ = 0;
};

} // namespace game
