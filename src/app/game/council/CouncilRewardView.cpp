/*
 * Fills a scrolling list with one row for each first reward that CouncilCtrl reports. For a
 * record, init sets the texts and the state, and showThings adds the reward items. A claim goes
 * from the row's button to CouncilCtrl, and the message that the reward was received makes
 * updateScrollView read all records again, so a row doesn't change its own state after a tap.
 */
#include "app/game/council/CouncilRewardView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<CouncilRewardView> councilRewardViewScreen{"CouncilRewardView"};

using CouncilConfig::TaskRewardStatus;

class CouncilRewardView::Row : public View {
public:
	using Record = CouncilCtrl::Reward;
	explicit Row(Node &row) : View(row)
	{
		auto receive = child<Button>("btnReceive");
		receive->passDrags();
		receive->as<EachTapCounts>();
		receive->enableClickSound(false); // only a claim is heard
		// post_ and error_ are read when the tap comes, so this one callback serves whichever
		// record init stored last. A record with an error text shows that text and sends no
		// request.
		receive->setClickCallback([this] {
			if (error_)
				return ZadaDShowMsgTip(error_);
			soundAux->playName("sound_common_receive");
			ctrl<CouncilCtrl>().requirePositionReward(post_);
		});
	}
	void init(const Record &reward, int)
	{
		post_ = reward.councilType;
		error_ = reward.textError;
		Value cfg = ctrl<CouncilCtrl>().getPositionCfgForId(post_), name = i18nt(cfg["positionName"]);
		child<Sprite>("iconPost")->setSpriteFrame(resourceRead::getIcon(cfg["positionIcon"].toWhole()), false);
		setLocalString(child<Label>("labTitle"), name);
		setLocalString(child<Label>("labTask"), i18nt("council_reward_task", {{"post", name}}));
		// At most one of the two is visible; for a status that is neither of these, both stay
		// hidden.
		child("btnReceive")->setVisible(reward.taskStatus == TaskRewardStatus::CAN_RECEIVE);
		child("nodeReceived")->setVisible(reward.taskStatus == TaskRewardStatus::RECEIVED);
	}
	void showThings(const Record &reward, const Ref<ScrollView> &list)
	{
		resItemFactory::createItemsWithParam(
			{.resCfgs = reward.rewardShow, .parent = child("rowRewards"), .scale = 0.8, .scrollView = list});
	}

private:
	int post_ = 0;
	Value error_;
};

void CouncilRewardView::onMessageListener()
{
	listen("MESSAGE_COUNCIL_REWARD_RECEIVED", [this] { updateScrollView(); });
}

void CouncilRewardView::updateScrollView()
{
	auto scroll = child<ScrollView>("scrollViewDispatchShow");
	// showThings needs the list besides the record, and init has no parameter for it, so the list
	// comes in through this callback.
	FillCell<Row> fill = [scroll](Row &row, const CouncilCtrl::Reward &reward, int) { row.showThings(reward, scroll); };
	scroll->as<commonAutoScrollList>()->updateScrollView(
		cellsOf<Row>(child("_rewardItem"), ctrl<CouncilCtrl>().getAllPositionFirstReward(), fill));
}

} // namespace game
