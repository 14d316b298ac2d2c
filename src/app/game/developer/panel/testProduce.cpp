#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/developer/panel/ProduceCtrl.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/text/Label.h"

namespace game::developer {

namespace {

// Drives the one production queue that there is: adds, cancels, finishes, fetches.
class testProduce : public testPanel {
public:
	explicit testProduce(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		on("btnAdd", [] {
			constexpr int64_t material = 225010001;
			if (queue().getCanProduceCount() < ProduceCtrl::lineMax && ctrl<PlayerBagCtrl>().getItemNum(material) > 0)
				queue().requestProduceAdd();
		});
		on("btnCancel", [] {
			if (queue().getCanProduceCount())
				queue().requestProduceCancel();
		});
		on("btnOver", [] {
			if (queue().getCanProduceCount())
				queue().requestProducePromptlyOver();
		});
		on("btnGetReward", [] {
			queue().requestProduceGetShowInfo(); // what is done by now
			if (queue().getProduceOverNum())
				queue().requestProduceCollect();
		});
		child<Label>("labTime")->as<LiveText>()->show([] {
			int64_t over = queue().getOverTime(), left = over - ctrl<TimeCtrl>().getServerTime();
			return over ? ZadaDGetRemainTimeString(double(std::max<int64_t>(left, 0))) : std::string("0");
		});
		if (hasCtrl<ProduceCtrl>())
			queue().requestProduceGetShowInfo();
	}
	void onMessageListener() override
	{
		listen("MESSAGE_SERVER_PRODUCE_DATACHANGE", [this] {
			child<Label>("labCount")
				->setString(std::to_string(queue().getCanProduceCount()) + " / " + std::to_string(queue().getProduceOverNum()));
		});
		listen("MESSAGE_SERVER_PRODUCE_COLLECT",
			   [](const Value &message) { gameUtil::commonShowReward({.rewards = message["rewards"]}); });
	}

private:
	static ProduceCtrl &queue() { return ctrl<ProduceCtrl>(); }
};

const Screen<testProduce> testProduceScreen{"testProduce"};

} // namespace

} // namespace game::developer
