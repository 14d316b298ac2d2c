#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/events/presentDays.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/SevenDayCtrl.h"

namespace game {

// The presents of the lord's first seven days. A tap on any that waits takes all of them.
class SevendaysLoginView : public touchPanel {
public:
	using touchPanel::touchPanel;
	void onInit() { show(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_SEVENDAY_UPDATE", [this] { show(); });
	}
	void onRestore() override { show(); }
	void show()
	{
		std::vector<PresentDay> days;
		for (const SevenDayCtrl::Day &day : ctrl<SevenDayCtrl>().getAllList())
			days.push_back({.thing = resItemFactory::thingsOf(day.cfg["reward"]).front(),
							.waits = day.waits,
							.isTaken = day.isGet,
							.take = [] { ctrl<SevenDayCtrl>().reqReward(); }});
		showPresentDays(*this, days);
	}
};

const Screen<SevendaysLoginView> sevendaysLoginViewScreen{"SevendaysLoginView", "MonthPresentsView"};

} // namespace game
