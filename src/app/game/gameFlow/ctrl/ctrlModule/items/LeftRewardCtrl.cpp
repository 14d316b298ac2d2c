#include "app/common/localized/i18n.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// What the player had reached and not taken before the day, the week or the event was over: he gets it as soon as he idles in the
// city.
class LeftRewardCtrl : public CtrlBase {
public:
	void onMessageRegister() override
	{
		push("leftRewardSync", [this](const Value &content) {
			if (!content["reward"].empty())
				gUiDeque->addNews(*this, "leftReward", [this](int id) { take(id); });
		});
	}

private:
	void take(int queueID)
	{
		request(
			"leftRewardTake", Value::table(),
			[this, queueID](const Value &content) {
				if (!content["reward"].empty()) {
					gameUtil::commonShowReward(
						{.rewards = content["reward"], .showType = gameUtil::ViewType::REPORT, .describe = i18nt("left_reward")});
					request("newsSeen", Value::table({{"what", "leftRewards"}}));
				}
				gUiDeque->closeDeque(queueID); // the next one waits until this is closed
			},
			[queueID](int) { gUiDeque->closeDeque(queueID); });
	}
};
const Controller<LeftRewardCtrl> leftRewardCtrlEntry{"LeftRewardCtrl", Stage::EARLY};

} // namespace game
