/*
 * Lets the player choose an area for a partner, shows its price and sends the request. onInit()
 * builds a row per area and chooses the first open one; onChooseArea() keeps the choice in
 * curSelectAreaID, and updateCost() derives from it what is lacking, in nTipsID. The button checks
 * both before begin() locks the panel and asks the server. The answer comes as a message: a
 * refusal unlocks the panel at once, a success first plays the story and the result, then
 * refreshes the row and unlocks.
 */
#include "app/game/visits/VisitAssignView.h"

#include "app/common/UnlockLogic.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/VisitDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/visits/VisitConfig.h"
#include "app/game/visits/VisitOnceRewardView.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {

const Screen<VisitAssignView> visitAssignViewScreen{"VisitAssignView"};

VisitAssignView::VisitAssignView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnBeginVisit")->setClickCallback([this] { onBtnBeginVisit(); });
}

void VisitAssignView::onInit(const Args &args)
{
	args_ = args;
	curSelectAreaID = 0;
	rows_.clear();
	Ref<Node> first = child("nodeBuild"), column = child("nodeBuildLayout");
	size_t count = 0;
	for (const Value &pair : visitRead::getPartnerAreaEvent(args.partnerID).items()) {
		int areaID = pair.at(1).toInt();
		// Rows left from an earlier onInit() are used again, and the first one is cloned only when
		// they run out. updateRow() therefore has to set every state, not just the deviating ones.
		Ref<Node> row = count < column->getChildren().size() ? column->getChildren()[count] : first->clone();
		if (!row->getParent())
			column->addChild(row);
		count++;
		// Open takes two things: the partner's condition for this place and the area's own. An
		// area that isn't in allUnlocks stays closed.
		bool isOpen = false;
		for (const VisitMeeting &place : args.allUnlocks)
			if (place.areaID == areaID)
				isOpen = UnlockLogic::isUnlock(place.unlock) && VisitConfig::unlockSys.isUnlock(areaID);
		rows_[areaID] = row;
		row->setVisible(true);
		childOf<Label>(*row, "labAdd")->setString("+" + std::to_string(visitRead::getEventAwardExpPoint(pair.at(2).toWhole())));
		updateRow(*row, areaID, isOpen);
		// Remembers the first open area; it is properly chosen only after the loop, when all rows
		// exist.
		if (isOpen && !curSelectAreaID)
			curSelectAreaID = areaID;
	}
	// Rows beyond this partner's areas are hidden and kept for the next one.
	for (size_t i = count; i < column->getChildren().size(); i++)
		column->getChildren()[i]->setVisible(false);
	// Reset to 0 first because onChooseArea() toggles: called with the area already set, it would
	// take the choice back.
	int chosen = std::exchange(curSelectAreaID, 0);
	child("nodeCosts")->setVisible(chosen);
	if (chosen)
		onChooseArea(chosen);
	forceDoLayout(*column);
	// The panel grows with its rows: three areas make 244 + 3 * 96 = 532.
	constexpr double rest = 244, rowHeight = 96;
	child("nodeMain")->setContentSize(child("nodeMain")->getContentSize().width, rest + rowHeight * double(count));
}

void VisitAssignView::onMessageListener()
{
	listen("MESSAGE_SERVER_VISIT_BUILD_ASSIGN",
		   [this](const Value &message) { visitBuildAssign(fromRecord<VisitResult>(message["result"])); });
	// A refusal has no story to wait for, so the panel is released directly.
	listen("MESSAGE_SERVER_VISIT_BUILD_REFUSED", [this] { unlockButton(); });
	// What the player owns may change while the panel is open, and with it the colours of the
	// price and nTipsID.
	for (const char *changed : {"MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE"})
		listen(changed, [this] { updateCost(); });
	listen("MESSAGE_SERVER_VISIT_COMMON_REWARD", [](const Value &message) {
		// Other kinds of visit send the same message; only rewards of an assignment are shown from
		// here.
		if (message["visitType"] == int(VisitDef::VisitType::Assign))
			gameUtil::commonShowReward({.rewards = message["rewards"],
										.showType = gameUtil::ViewType::VISIT,
										.judgementList = message["judgementList"]});
	});
}

void VisitAssignView::onExitPanel()
{
	gUIContext->stop(visits::searchTask);
}

void VisitAssignView::updateRow(Node &row, int areaID, bool isOpen)
{
	childOf<Node>(row, "iconLock")->setVisible(!isOpen);
	childOf<Node>(row, "btnItem")->setVisible(isOpen);
	// The hook always goes off here. Whoever updates a chosen row has to put it back, as
	// visitBuildAssign() does.
	childOf<Node>(row, "iconHook")->setVisible(false);
	childOf<Node>(row, "box")->setVisible(isOpen);
	Ref<Node> look = childOf<Node>(row, "nodeBuildScale");
	UIUtil::SetHSL(*look, {.u_dL = -50}, true);
	look->setGray(!isOpen); // the row may be a copy of a closed one
	childOf<Sprite>(row, "iconBuild")->setSpriteFrame(visitRead::getAreaCfg(areaID)["iconBuild"].toText(), false);
	int level = ctrl<VisitCtrl>().getBuildingLevel(areaID);
	// This text stands in for the numbers once the area is at its highest level; below that it is
	// replaced by experience and need.
	Value progress = i18nt(831009);
	if (level < visitRead::getAreaCfg(areaID)["lvLimit"].toInt())
		progress = groupThousands(ctrl<VisitCtrl>().getBuildingExp(areaID)) + "/" +
				   groupThousands(visitRead::getProsperityNeed(areaID, level));
	setLocalString(
		childOf<Label>(row, "labBuild"),
		i18nt(449056, {{"build", i18nt(visitRead::getAreaCfg(areaID)["nameID"])}, {"level", level}, {"buildExp", progress}}));
	childOf<Button>(row, "btnItem")->setClickCallback([this, areaID] { onChooseArea(areaID); });
}

// Once more takes the choice back.
void VisitAssignView::onChooseArea(int areaID)
{
	// With area 3 chosen, a click on 3 gives 0 and a click on 5 gives 5.
	curSelectAreaID = curSelectAreaID == areaID ? 0 : areaID;
	for (auto &[id, row] : rows_)
		childOf<Node>(*row, "iconHook")->setVisible(id == curSelectAreaID);
	// Only the look changes. The button still takes clicks, so that onBtnBeginVisit() can tell
	// that no area is chosen.
	child<Button>("btnBeginVisit")->setBright(curSelectAreaID);
	updateCost();
}

void VisitAssignView::updateCost()
{
	// With nothing chosen, the old price and nTipsID stay as they are; that does no harm, because
	// onBtnBeginVisit() looks at the choice first.
	if (!curSelectAreaID)
		return;
	auto &tips = ctrl<InsufficientTipsCtrl>();
	nTipsID = 0;
	std::vector<ItemInfo> price = resItemFactory::thingsOf(visitRead::getAreaCfg(curSelectAreaID)["designatedProspetityItem"]);
	Ref<Node> row = child("nodeCosts"), first = child("nodeCost");
	// Cost nodes are added when the price has more things than before and never removed; the loop
	// below hides those left over.
	while (row->getChildren().size() < price.size())
		row->addChild(first->clone());
	for (size_t i = 0; i < row->getChildren().size(); i++) {
		Node &cost = *row->getChildren()[i];
		cost.setVisible(i < price.size());
		if (i >= price.size())
			continue;
		bool isEnough = getResourceOrItemNum(price[i].id) >= price[i].count;
		// Only the first thing lacking is kept: if the second and third are short, the tip is
		// about the second.
		if (!isEnough && !nTipsID)
			nTipsID = tips.getTipsID(price[i].id);
		auto icon = childOf<Sprite>(cost, "iconCost");
		icon->setSpriteFrame(ResourceHelper::GetResourceImg(price[i]), false);
		Ref<Label> label = childOf<Label>(cost, "labCost");
		label->setString(ZadaDGetThousandsDivideStr(price[i].count));
		label->setTextColor(isEnough ? paperPrice : paperUnaffordable);
		UIUtil::createSpriteResourceTip(icon, {label}, {.resTab = price[i]});
	}
	forceDoLayout(*row);
}

bool VisitAssignView::isPartnerMaxLevel() const
{
	visits::Affection affection = visits::affectionOf(args_.partnerID);
	// A partner the player has, with nothing needed for a next level, is at the top.
	return affection.isGet && !affection.need;
}

void VisitAssignView::onBtnBeginVisit()
{
	// The order is the order of the messages: no area, then not enough to pay, and last the
	// question whether to go on with a partner at the highest level. In that case begin() runs
	// only from the box's callback.
	if (!curSelectAreaID)
		return ZadaDShowMsgTip(i18nt(251125));
	if (nTipsID)
		return ctrl<InsufficientTipsCtrl>().showInsufficientTips(nTipsID);
	if (!isPartnerMaxLevel())
		return begin();
	showCommonMsgTip(*this, {.msg = i18nt_rich_html(449065), .title = i18nt(140081), .callBack = [this] { begin(); }});
}

void VisitAssignView::begin()
{
	// The panel is locked before the request goes out. A refusal can come at once, and if it came
	// before the locking, unlockButton() would have run already and the panel would stay locked.
	setCantNavigateBack();
	child<Button>("btnBeginVisit")->setTouchEnabled(false);
	child("btnVisitBlock")->setVisible(true);
	ctrl<VisitCtrl>().requestVisitAssignBuilding(args_.partnerID, curSelectAreaID); // without a link it is refused at once
	node.after(2, [this] { child("btnVisitBlock")->setVisible(false); }); // the button waits for the answer: it costs something
}

void VisitAssignView::unlockButton()
{
	setCantNavigateBack(false);
	child<Button>("btnBeginVisit")->setTouchEnabled(true);
	child("btnVisitBlock")->setVisible(false);
}

static Flow<> tabAssigned(Context &c, VisitResult result)
{
	// The result box opens only after the story has been told, and the flow waits until it is
	// closed. If no box comes up, the flow just ends.
	co_await c.call("story", visits::tellStory(result));
	if (auto box = gUIMgr->show<VisitOnceRewardView>({result}))
		co_await c.call("result", box->closed());
}

void VisitAssignView::visitBuildAssign(const VisitResult &result)
{
	// The result is copied into the flow: the reference belongs to the message handler and is gone
	// long before the story ends.
	Tab steps = flow([result](Context &c) { return tabAssigned(c, result); });
	// Runs after the steps, when the view may no longer exist; hence the ViewRef, and the area's
	// ID by value.
	auto finish = [view = ViewRef<VisitAssignView>(this), areaID = result.areaID] {
		if (!view)
			return;
		// Looked up again, as the rows may have been rebuilt for a partner who doesn't visit this
		// area.
		if (auto row = view->rows_.find(areaID); row != view->rows_.end())
			view->updateRow(*row->second, areaID, true);
		view->unlockButton();
		// updateRow() has taken the hook off, and the row may be the chosen one.
		if (view->curSelectAreaID)
			childOf<Node>(*view->rows_[view->curSelectAreaID], "iconHook")->setVisible(true);
		view->updateCost();
	};
	gUIContext->stop(visits::searchTask);
	gUIContext->call(visits::searchTask, Tab{{"s1", [steps](Context &c) { c.call("steps", steps); }}, {"final", finish}});
}

} // namespace game
