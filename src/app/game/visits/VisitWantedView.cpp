/*
 * Two pages: the wanted, who can be arrested for chains, and the prison with its inmates. Both
 * take their lists from controllers and hand them as records to a commonAutoScrollList, whose
 * cards fill themselves in init. The cards of the wanted are kept up to date one by one, by a
 * timer and by messages about items; the prison refreshes its whole list each second. An arrest
 * runs from the card's button through two checks and a question to the controller, and comes back
 * to the page as a message.
 */
#include "app/common/helpers/effects.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

// Somebody who is wanted: what his arrest brings and costs, and how long his trail stays warm.
class VisitWantedItem : public View {
public:
	using Record = VisitCtrl::Wanted;
	explicit VisitWantedItem(Node &card) : View(card)
	{
		ZadaDShowCountDownIconAni(child("iconTime"));
		child<Button>("btnUse")->setClickCallback([this] { onBtnUse(); });
	}
	// wanted_ and cost_ are set before the two updates at the end, which read them, as onBtnUse
	// does later.
	void init(const Record &wanted, int)
	{
		wanted_ = wanted;
		Value row = visitRead::getVisitWantedCfg(wanted.tid), prisoner = prisonRead::getPrisonerCfg(row["prisionID"].toWhole());
		cost_ = ItemInfo::from(row["arrest"].at(1));
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = row["star"].toInt(), .forceDoLayout = true});
		setLocalString(child<Label>("labName"), i18nt(prisoner["prisonerName"]));
		child<Sprite>("imgPrisoner")->setSpriteFrame(prisonRead::getPrisonerHeadL(row["prisionID"].toWhole()), false);
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(prisoner["rewardShow"]),
											  .parent = child("layoutReward"),
											  .scale = 0.62,
											  .unSort = true});
		std::vector<ItemInfo> lucky = resItemFactory::thingsOf(prisoner["rewardShowRandom"]);
		child("nodeProbability")->setVisible(!lucky.empty());
		resItemFactory::createItemsWithParam(
			{.resCfgs = lucky, .parent = child("layoutProReward"), .scale = 0.62, .unSort = true});
		updateArrastItem();
		updatePrisonerItemTimer(serviceFunctions::systemTime());
	}
	// Separate from init so that a change in the number of items can colour the price again
	// without filling the whole card. Owning exactly as many as needed counts as affordable.
	void updateArrastItem()
	{
		child<Sprite>("iconCost")->setSpriteFrame(ResourceHelper::GetResourceImg(cost_), false);
		Ref<Label> label = child<Label>("labCost");
		label->setString(groupThousands(cost_.count));
		label->setTextColor(getResourceOrItemNum(cost_.id) >= cost_.count ? paperPrice : paperUnaffordable);
	}
	void updatePrisonerItemTimer(int64_t now)
	{
		// The configured span is added to wanted_.time: 1000 + 3600 at a now of 4000 leaves 600.
		// At 0 or below nodeTime is hidden, while the card itself stays until the list is updated.
		int64_t left = wanted_.time + visitRead::getVisitWantedCfg(wanted_.tid)["time"].toWhole() - now;
		child("nodeTime")->setVisible(left > 0);
		child<Label>("labTime")->setString(ZadaDGetRemainTimeString(double(left)));
	}

private:
	// Three hurdles in order: enough chains, room in the prison, the player's yes. The first that
	// fails ends it, so the question comes up just when the arrest can be paid for and the prison
	// has room.
	void onBtnUse()
	{
		auto &tips = ctrl<InsufficientTipsCtrl>();
		constexpr int chains = InsufficientTipsCtrl::TIPS_ID::CHAINS_ITEM;
		if (!tips.checkCount(chains, cost_.count))
			return tips.showInsufficientTips({.nTipsID = chains, .minCost = cost_.count});
		if (ctrl<PrisonCtrl>().isPrisonerMax()) {
			auto leave = [] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::PRISON, Value::table({{"buy", true}})); };
			showCommonMsgTip(*this, {.msg = i18nt(750067), .okTxt = i18nt(811015), .callBack = leave});
			return;
		}
		Value question = i18nt(449050, {{"num1", cost_.count}, {"num2", visitRead::getVisitWantedCfg(wanted_.tid)["star"]}});
		// The id is copied, so the answer counts for the person asked about even if the card shows
		// somebody else by then.
		showCommonMsgTip(*this,
						 {.msg = question, .callBack = [id = wanted_.id] { ctrl<VisitCtrl>().requestVisitCaptureCriminal(id); }});
	}
	Record wanted_;
	ItemInfo cost_;
};

// Whom visits have turned up, and who may be arrested for some chains.
class VisitWantedView : public topBarPanel {
public:
	explicit VisitWantedView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, 981034);
		setTopBarResType({226090001, ResourceIDEnum::CRYSTAL});
		ctrl<VisitCtrl>().updateWantedList();
		ctrl<VisitCtrl>().setWantedSeen();
		// Fills the page from what the controller holds now; later changes come through
		// onMessageListener.
		updateViewData();
		// Once a second the cards in use write their remaining time again; the list itself is not
		// rebuilt.
		node.schedule(
			[this](double) {
				eachCard([](VisitWantedItem &card) { card.updatePrisonerItemTimer(serviceFunctions::systemTime()); });
			},
			1);
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", [this] { eachCard([](VisitWantedItem &card) { card.updateArrastItem(); }); });
		listen("MESSAGE_SERVER_VISIT_ARRAST_UPDATE", [this] { updateViewData(); });
		// The box gets the message as it came, and the list is drawn again at once without waiting
		// for the update message.
		listen("MESSAGE_SERVER_VISIT_ARRAST_PRISONER", [this](const Value &message) {
			gUIMgr->showBox("PrisonerCustodyView", message);
			updateViewData();
		});
	}
	void onRestore() override { ctrl<VisitCtrl>().updateWantedList(); }
	void eachCard(const std::function<void(VisitWantedItem &)> &work)
	{
		for (const Ref<Node> &card : list_->as<commonAutoScrollList>()->getChildrenByUse())
			work(*card->as<VisitWantedItem>());
	}
	void updateViewData()
	{
		// A list that has not come yet counts as empty, so nodeNoPrisoner may be seen until it
		// does.
		std::vector<VisitCtrl::Wanted> wanted = ctrl<VisitCtrl>().getWantedList().value_or(std::vector<VisitCtrl::Wanted>());
		// Sorting by id keeps the cards in the same order from one update to the next.
		std::ranges::sort(wanted, {}, &VisitCtrl::Wanted::id);
		child("nodeNoPrisoner")->setVisible(wanted.empty());
		// talk_ is tested because this runs at each update, and a second figure would otherwise be
		// laid over the first.
		if (wanted.empty() && !talk_) {
			talk_ = CommonTalk::create();
			child("nodeTalk")->addChild(Ref<Node>(&talk_->node));
			talk_->updateView({.txt = i18nt(449052), .maxW = 346});
		}
		// wanted is moved away here, so the tests for an empty list have to stand above.
		list_->as<commonAutoScrollList>()->updateScrollView(cellsOf<VisitWantedItem>(child("nodePrisoner"), std::move(wanted)),
															{.paddingBottom = 10});
	}

	Ref<ScrollView> list_ = child<ScrollView>("prisonerScrollView");
	ViewRef<CommonTalk> talk_;
};
const Screen<VisitWantedView> wantedScreen{"VisitWantedView"};

// --- the prison

class PrisonerItem : public View {
public:
	using Record = PrisonCtrl::Prisoner;
	explicit PrisonerItem(Node &card) : View(card) {}
	void init(const Record &prisoner, int)
	{
		Value row = prisonRead::getPrisonerCfg(prisoner.prisonerID);
		setLocalString(child<Label>("labName"), i18nt(row["prisonerName"]));
		child<Sprite>("imgPrisoner")->setSpriteFrame(prisonRead::getPrisonerHeadL(prisoner.prisonerID), false);
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(row["fine"]), .parent = child("layoutReward"), .scale = 0.62, .unSort = true});
		// Written once for each init; it counts down because PrisonMainView refreshes the list
		// every second.
		Value left = ZadaDGetRemainTimeString(double(ctrl<PrisonCtrl>().getJudgeTime(prisoner)));
		setLocalString(child<Label>("labTime"), i18nt("prison_waits", {{"time", left}}));
	}
};

// Who sits in the prison, when each is judged, and what that will bring.
class PrisonMainView : public topBarPanel {
public:
	explicit PrisonMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt("prison_title"));
		// Does more than move the clock: refresh also asks for new fines, so those that turn up
		// while the page is open are told too.
		node.schedule([this](double) { refresh(); }, 1);
	}

private:
	void onShow(bool) override { refresh(); } // not before: what has been paid is told above this page
	void onMessageListener() override
	{
		listen("MESSAGE_PRISON_SYNC_DATA", [this] { refresh(); });
	}
	void refresh()
	{
		auto &prison = ctrl<PrisonCtrl>();
		setLocalString(child<Label>("labRoom"),
					   i18nt("prison_room", {{"num", prison.getPrisoners().size()}, {"max", prison.getMaxNum()}}));
		child("txtNobody")->setVisible(prison.getPrisoners().empty());
		child<ScrollView>("prisonerScrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<PrisonerItem>(child("nodePrisoner"), prison.getPrisoners()), {.paddingBottom = 10});
		// Fines are shown in the common reward box with an empty rewards list, since what was paid
		// goes into judgementList.
		if (Value fines = prison.getAutoPrisonerReward())
			gameUtil::commonShowReward({.rewards = Value::list(), .showType = gameUtil::ViewType::VISIT, .judgementList = fines});
	}
};
const Screen<PrisonMainView> prisonScreen{"PrisonMainView"};

} // namespace game
