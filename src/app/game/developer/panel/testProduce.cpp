/*
 * Drives one fixed queue of ProduceCtrl with four buttons and shows its state in two labels. Each
 * button checks what the controller holds before it sends a request, so a tap that makes no sense
 * at the moment does nothing. The count label and the shown rewards follow from server messages,
 * while the time label works its text out from the queue's end time and the server's clock.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ProduceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/text/Label.h"

namespace game::developer {

namespace {

// Drives the workshop's queue: adds an armour, cancels, finishes, fetches.
class testProduce : public testPanel {
public:
	explicit testProduce(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		on("btnAdd", [] {
			if (houses().getCanProduceCount(queue) < ProduceCtrl::lineMax && ctrl<PlayerBagCtrl>().getItemNum(material) > 0)
				houses().requestProduceAdd(queue, product, 1);
		});
		on("btnCancel", [] {
			if (houses().getCanProduceCount(queue))
				houses().requestProduceCancel(queue, 1);
		});
		on("btnOver", [] {
			if (houses().getCanProduceCount(queue))
				houses().requestProducePromptlyOver(queue);
		});
		// The check looks at this queue alone, while the collect request names no queue.
		on("btnGetReward", [] {
			if (houses().getProduceDatas(queue).produceOverNum)
				houses().requestProduceCollect();
		});
		// An end time of 0 shows a plain 0. One that has passed is held at zero: an end of 1000 at
		// server time 1005 leaves -5, which is shown as no time left.
		child<Label>("labTime")->as<LiveText>()->show([] {
			int64_t over = houses().getOverTime(queue).overTime, left = over - ctrl<TimeCtrl>().getServerTime();
			return over ? ZadaDGetRemainTimeString(double(std::max<int64_t>(left, 0))) : std::string("0");
		});
		if (hasCtrl<ProduceCtrl>())
			houses().requestProduceGetShowInfo();
	}
	void onMessageListener() override
	{
		// A count of 3 with a produceOverNum of 1 reads "3 / 1".
		listen("MESSAGE_SERVER_PRODUCE_DATACHANGE", [this] {
			auto work = houses().getProduceDatas(queue);
			child<Label>("labCount")->setString(std::to_string(work.count) + " / " + std::to_string(work.produceOverNum));
		});
		listen("MESSAGE_SERVER_PRODUCE_COLLECT",
			   [](const Value &message) { gameUtil::commonShowReward({.rewards = message["rewards"]}); });
	}

private:
	static constexpr int queue = 14;
	static constexpr int64_t product = 242010011, material = 225010001;
	static ProduceCtrl &houses() { return ctrl<ProduceCtrl>(); }
};

const Screen<testProduce> testProduceScreen{"testProduce"};

} // namespace

} // namespace game::developer
