/*
 * Lists the alliance's presents, to be claimed one by one or all together. The presents and their
 * states belong to AlliancePresentCtrl; a row keeps only an id and looks its present up again
 * whenever it is redrawn. Messages that change the list rebuild it, while those about a claim or a
 * lapsed time only refresh the rows in use and the button. A claim changes nothing on screen until
 * such a message arrives.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AlliancePresentCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

using PresentState = AlliancePresentCtrl::PresentState;

// A present: from whom, what it holds, and for how long.
class AllianceGiftListItem : public View {
public:
	using Record = AlliancePresentCtrl::Present;
	explicit AllianceGiftListItem(Node &row) : View(row)
	{
		ZadaDChangeTextToHtml(child<Label>("txtAchievementTask"));
		auto receive = child<Button>("btnReceive");
		receive->passDrags();
		receive->as<EachTapCounts>();
		receive->setClickCallback([this] { ctrl<AlliancePresentCtrl>().requestRecvAlliancePresent(presentID_); });
	}
	void init(const Record &present, int)
	{
		presentID_ = present.presentID;
		// Two lookups: the present's cfgID leads to the goods, and their extraAllianceContent to
		// the alliance's gift. If there is no such gift, the row keeps its text and hides the
		// rewards.
		Value goods = tradeRead::getGiftCfg(present.cfgID), gift = tradeRead::getAllianceGiftCfg(goods["extraAllianceContent"]);
		setLocalString(child<Label>("txtAchievementTask"),
					   i18nt_rich_html(903004, Value::table({{"name", present.name}, {"giftName", i18n(goods["name"])}})));
		child("rewardItemLayout")->setVisible(bool(gift));
		if (gift) {
			child<Sprite>("bgGift")->setSpriteFrame(gift["imgBG"].toText(), false);
			resItemFactory::createItemsWithParam(
				{.resCfgs = resItemFactory::thingsOf(gift["content"]), .parent = child("rewardItemLayout"), .scale = 0.66});
		}
		// Must come after the rewards are created, because it sets the hook on each of their
		// icons.
		reUpdateUI();
	}
	// Redraws only what depends on the state, so it can be called again without creating the icons
	// anew.
	void reUpdateUI()
	{
		const Record *present = ctrl<AlliancePresentCtrl>().getPresentByPresentID(presentID_);
		// The present may have been removed while its row is still there; the row then stays as it
		// is.
		if (!present)
			return;
		int state = ctrl<AlliancePresentCtrl>().getState(*present);
		// A present that can be claimed shows the button and the countdown. Any other shows the
		// mask and a state text instead: 691008 with hooked icons if it is finished, 903005
		// without hooks otherwise.
		child("btnReceive")->setVisible(state == PresentState::CanGet);
		child("nodeTime")->setVisible(state == PresentState::CanGet);
		child("labState")->setVisible(state != PresentState::CanGet);
		child("iconMask")->setVisible(state != PresentState::CanGet);
		setLocalString(child<Label>("labState"), i18nt(state == PresentState::Finish ? 691008 : 903005));
		for (const Ref<Node> &thing : child("rewardItemLayout")->getChildren())
			childOf<Node>(*thing, "iconHook")->setVisible(state == PresentState::Finish);
		// The countdown runs to the present's end, and is started only where nodeTime is visible.
		if (state == PresentState::CanGet)
			child<Label>("labTime")->as<TimeText>()->startTimestamp(double(present->end()));
	}

private:
	int64_t presentID_ = 0;
};

// The alliance's presents. More of them come when the list is pulled beyond its end.
class AllianceGiftView : public touchPanel {
public:
	explicit AllianceGiftView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnCreate")->enableClickSound(false); // what comes is heard
		child<Button>("btnCreate")->setClickCallback([] {
			// The button can be tapped even with nothing to claim, and then answers with a toast.
			if (ctrl<AlliancePresentCtrl>().hasReward())
				ctrl<AlliancePresentCtrl>().requestRecvAllAlliancePresent();
			else
				ZadaDShowMsgTip(i18nt(903006));
		});
		child("scrollView")->as<commonAutoScrollList>()->setScrollBottomFun([] {
			ctrl<AlliancePresentCtrl>().requestAlliancePresentList();
		});
	}

private:
	void onShow(bool) override
	{
		// The request is answered later by message, so the presents already held are sorted and
		// shown meanwhile. The sorting has to precede showList(), which takes the list in the
		// order it finds.
		ctrl<AlliancePresentCtrl>().requestAlliancePresentListUIFirst();
		ctrl<AlliancePresentCtrl>().sortPresentList();
		showList();
	}
	void onRestore() override
	{
		// Back to the top before the first presents are requested again.
		child("scrollView")->as<commonAutoScrollList>()->jumpIndexToTop();
		ctrl<AlliancePresentCtrl>().requestAlliancePresentListUIFirst();
	}
	void onMessageListener() override
	{
		for (const char *message : {"MESSAGE_ALLIANCE_GIFT_LIST", "MESSAGE_ALLIANCE_GIFT_NEW", "MESSAGE_ALLIANCE_GIFT_DEL"})
			listen(message, [this](const Value &) { showList(); });
		// Here only states have changed, not which presents there are, so the rows redraw
		// themselves and the list isn't rebuilt.
		for (const char *message : {"MESSAGE_ALLIANCE_GIFT_REWARD", "MESSAGE_ALLIANCE_GIFT_CDTIMEOVER"})
			listen(message, [this](const Value &) {
				for (const Ref<Node> &row : child("scrollView")->as<commonAutoScrollList>()->getChildrenByUse())
					row->as<AllianceGiftListItem>()->reUpdateUI();
				updateButton();
			});
	}
	// Also right for an empty list: the notice appears and the list is updated with no cells. The
	// button is refreshed here too, as new or removed presents can change whether there is
	// anything to claim.
	void showList()
	{
		auto presents = ctrl<AlliancePresentCtrl>().getPresentList();
		child("labelNoRecord")->setVisible(presents.empty());
		child("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(
				cellsOf<AllianceGiftListItem>(child("nodeAchievement"), presents),
				{.paddingTop = 3, .paddingBottom = 20, .appearType = commonAutoScrollList::AppearAniType::FadeAppear});
		updateButton();
	}
	// Changes only the look of the button; its callback checks hasReward() for itself.
	void updateButton() { child<Button>("btnCreate")->setBright(ctrl<AlliancePresentCtrl>().hasReward()); }
};
// The class is local to this file, so other code reaches the screen by the name registered here.
const Screen<AllianceGiftView> allianceGiftViewScreen{"AllianceGiftView"};

} // namespace

} // namespace game
