/*
 * Lets the player choose how often to sweep a stage and sends the request, either for the usual
 * costs or with free sweeps. Buttons, slider and text field all go through updateSweep(), which
 * brings the number, the controls and the costs into line. Messages about changed resources lead
 * to updateSweepMax(), which finds the new limit and then calls it too. On confirming, the costs
 * are checked first, then for a usual sweep the stage's rules and the room in the bag, and only
 * then does sweep() ask the server.
 */
#include "app/game/battleChapterView/SectionSweepView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/battleChapterView/ChapterMapView.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/ItemBuyTip.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RecoverCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<SectionSweepView> sectionSweepViewScreen{"SectionSweepView"};
const Screen<SectionSweepFreeView> freeScreen{"SectionSweepFreeView"};

SectionSweepView::SectionSweepView(Node &layout, bool isFree) : touchPanel(layout), isFree_(isFree)
{
	setIsHidePrePanel(false);
	time_->setInfo(CdDef::FREE_SWEEP);
	child<Button>("btnReduce")->setClickCallback([this] { updateSweep(std::max(1, count_ - 1)); });
	// With a limit of 0 the number still stays at 1: the costs of one sweep remain in view, and
	// confirming tells what is missing.
	child<Button>("btnAdd")->setClickCallback([this] { updateSweep(std::min(std::max(1, sweepMax_), count_ + 1)); });
	child<Button>("btnDefine")->setClickCallback([this] { onBtnDefine(); });
	editBox->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
		if (event == EditBoxEvent::changed)
			onEdit();
	});
	sliderSweep->addSliderEventListener(
		[this](Slider &slider, SliderEvent) { updateSweep(int(slider.getFraction() * sweepMax_ + 0.001)); });
}

void SectionSweepView::onMessageListener()
{
	// The answer to sweep(): the button works again, and the limit is found anew after what was
	// spent.
	listen("MESSAGE_PVE_SWEEP", [this] {
		child<Button>("btnDefine")->setTouchEnabled(true);
		updateSweepMax();
	});
	for (const char *changed :
		 {"MESSAGE_PVE_STAMTAIN_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_ACTIVITY_BATTLE_MAP_SYNC"})
		listen(changed, [this] {
			if (!gIsReconnecting) // else he has nothing yet, and the chosen number would be lost
				updateSweepMax();
		});
	listen("MESSAGE_FREE_SWEEP_UPDATE", [this] {
		if (gIsReconnecting)
			return;
		// Nothing is left to do here once the free sweeps are used up. The test of sectionID_
		// keeps a message that comes before onInit() from closing the panel.
		if (isFree_ && sectionID_ && !ctrl<ChapterBattleCtrl>().getFreeSwee())
			closePanel();
		else
			updateSweepMax();
	});
}

void SectionSweepView::onInit(const Args &args)
{
	sectionID_ = args.sectionID;
	setLocalString(child<Label>("txtTitle"), i18nt(isFree_ ? 120058 : 100016));
	setLocalString(child<Label>("labSection"), i18nt(mainSectionRead::getName(sectionID_)));
	child<Button>("btnDefine")->setTouchEnabled(true);
	auto costs = ChapterBattleCtrl::getSweepCost(sectionID_, isFree_);
	// The layout has places for two costs; further ones get no tip here and aren't drawn in
	// updateSweep(), though checkCostEnough() still counts them.
	for (size_t i = 0; i < std::min<size_t>(costs.size(), 2); i++)
		UIUtil::setLayoutResourceTip(child<Widget>("nodeCostRes" + std::to_string(i + 1)), {.resTab = costs[i]});
	updateSweepMax(true);
}

void SectionSweepView::onShow(bool first)
{
	touchPanel::onShow(first);
	std::vector<int64_t> used{ResourceIDEnum::PVE_STA};
	// The free sweeps go in front of the stamina.
	if (isFree_)
		used.insert(used.begin(), ResourceIDEnum::FREE_SWEEP);
	if (auto bar = UIMgrAux::showTopView(true, false, {.nStyle = 1, .resType = used}))
		bar->node.setLocalZOrder(node.getLocalZOrder() + 1);
}

void SectionSweepView::onDestroy(bool cleanup, bool byExit)
{
	touchPanel::onDestroy(cleanup, byExit);
	if (auto map = gUIMgr->get<ChapterMapView>())
		map->recoverBars();
}

void SectionSweepView::updateSweepMax(bool init)
{
	// Messages may arrive before onInit() has named a stage.
	if (!sectionID_)
		return;
	showTickets();
	sweepMax_ = ctrl<ChapterBattleCtrl>().getSweepMax(sectionID_, isFree_);
	// The chosen number is kept and only lowered if need be: 8 becomes 5 when the limit falls to
	// 5, but stays 8 when it rises to 20.
	updateSweep(init ? 1 : std::min(count_, sweepMax_));
}

void SectionSweepView::updateSweep(int count)
{
	count_ = std::max(1, count);
	// Text that already agrees is left alone, so the field isn't rewritten under the player's
	// typing.
	if (editBox->getString() != std::to_string(count_))
		editBox->setString(std::to_string(count_));
	// Without a possible sweep the slider stands at its end, which also avoids dividing by 0.
	sliderSweep->setFraction(sweepMax_ > 0 ? std::min(1.0, double(count_) / sweepMax_) : 1);
	int place = 0;
	for (const ItemInfo &one : ChapterBattleCtrl::getSweepCost(sectionID_, isFree_)) {
		std::string number = std::to_string(++place);
		if (place > 2)
			break;
		// A cost of 6 for one sweep shows as 18 when 3 are chosen, next to what the player has.
		int64_t total = one.count * count_, has = ResourceHelper::GetResourceValue(one);
		child<Sprite>("iconCostRes" + number)->setSpriteFrame(ResourceHelper::GetResourceImg(one), false);
		auto label = child<Label>("labelCostRes" + number);
		bool isOfEvent = place == 1 && ChapterBattleCtrl::isEventNeed(sectionID_);
		label->setString(groupThousands(total) + " / " + groupThousands(has) + (isOfEvent ? i18n(132073) : ""));
		label->setFontModelName(has < total ? "106_JINGSHI" : "09_CHANGGUI");
	}
}

// What isn't a number goes back to the last one.
void SectionSweepView::onEdit()
{
	std::string typed = editBox->getString();
	// An empty field passes this test, so the player can delete all digits and type new ones.
	if (typed.find_first_not_of("0123456789") != std::string::npos)
		return editBox->setString(std::to_string(count_));
	// Nine digits fit into an int, so a longer entry is cut before it can overflow. With a limit
	// of 40, 250 becomes 40 and 0 becomes 1.
	int64_t count = Value(typed.substr(0, 9)).toWhole();
	updateSweep(int(std::min<int64_t>(std::max(1, sweepMax_), count)));
	if (count < 1)
		editBox->chooseAll(); // the 1 that stands there now isn't the player's: his next digit replaces it
}

// What is missing first is told, with ways to more of it.
bool SectionSweepView::checkCostEnough() const
{
	auto &shortage = ctrl<InsufficientTipsCtrl>();
	// The order of the costs decides which shortage is told; the later ones aren't looked at until
	// that one is settled.
	for (const ItemInfo &one : ChapterBattleCtrl::getSweepCost(sectionID_, isFree_)) {
		int tipsID = shortage.getTipsID(one.id);
		if (!shortage.checkCount(tipsID, one.count * count_)) {
			shortage.showInsufficientTips({.nTipsID = tipsID, .minCost = one.count * count_});
			return false;
		}
	}
	return true;
}

void SectionSweepView::onBtnDefine()
{
	if (!checkCostEnough())
		return;
	// A free sweep skips the stage's rules and the question about the bag.
	if (isFree_)
		return sweep();
	auto verdict = ChapterTool::isSweepSection(ChapterTool::mainChapterData(sectionID_), count_);
	if (!verdict.isAllowed)
		ZadaDShowMsgTip(verdict.text);
	else if (ctrl<RecoverCtrl>().isEnoughtBag() || !ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::TRADE))
		sweep();
	else
		askForRoom();
}

void SectionSweepView::askForRoom()
{
	auto &bag = ctrl<RecoverCtrl>();
	auto price = bag.getBagPrice();
	CommonMsgTip::Question question{.msg = i18nt(price ? 140256 : 140272, {{"num", bag.getBagStep()}}), .title = i18nt(140258)};
	question.okTxt = i18nt(140271);
	question.cancelTxt = i18nt(140257);
	// Confirming sweeps in spite of the full bag; the other button leads to buying more room, and
	// the sweep then has to be confirmed again.
	question.callBack = [this] { sweep(); };
	question.cancelHandler = [this, price, step = bag.getBagStep()] {
		gUIMgr->showBox<ItemBuyTip>({.cost = *price,
									 .titleID = 140257,
									 .msg = i18nt(140276, {{"num", step}}),
									 .handler = {*this, [] { ctrl<RecoverCtrl>().reqBuyBagRoom(); }}});
	};
	// Without a price there is no more room to buy. The box then has the Ok type, since the other
	// handler reads the price and needs one to be there.
	if (!price)
		question.tipType = CommonDef::CommonTipType::Ok;
	showCommonMsgTip(*this, std::move(question));
}

void SectionSweepView::sweep()
{
	// Keeps a second tap from sending another request.
	child<Button>("btnDefine")->setTouchEnabled(false); // until the server has answered
	ctrl<BattleBaseCtrl>().reqSweep(sectionID_, count_, isFree_);
}

// How many there are of what is used up, and when the next free one comes.
void SectionSweepView::showTickets()
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	// The last cost is the one treated as the ticket, so the list must not be empty.
	const ItemInfo ticket = ChapterBattleCtrl::getSweepCost(sectionID_, isFree_).back();
	child<Sprite>("iconTicket")->setSpriteFrame(ResourceHelper::GetResourceImg(ticket), false);
	child<Label>("labNum")->setString(
		isFree_ ? i18n(140032, Value::table({{"num1", campaign.getFreeSwee()}, {"num2", campaign.getMaxFreeSwee()}}))
				: groupThousands(ResourceHelper::GetResourceValue(ticket)));
	child("btnAccess")->setVisible(!isFree_);
	// The ticket is captured by copy, as the local one is gone by the time of the click.
	child<Button>("btnAccess")->setClickCallback([ticket, this] {
		resourceMsgUtil::showResTabView(ticket, *child("btnAccess"));
	});
	// The countdown to the next free sweep is shown only while there are fewer than the maximum.
	child("nodeTime")->setVisible(isFree_ && !campaign.isMaxFreeSwee());
	if (child("nodeTime")->isVisible())
		time_->start();
}

} // namespace game
