#include "app/game/visits/VisitMainView.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/settings.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/VisitDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/CommonCheckTip.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/boxes/QuickUnlockTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/visits/VisitBuildView.h"
#include "app/game/visits/VisitOnceRewardView.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<VisitMainView> visitMainViewScreen{"VisitMainView"};

constexpr const char *oneTouchChoice = "Game:VisitMainView:IsSelected-bool";

VisitMainView::VisitMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, 981003);
	setTopBarResType({226060001, ResourceIDEnum::CRYSTAL});
	child<Button>("btnRule")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::SEARCH); });
	child<Button>("btnLetter")->setClickCallback([] { gUIMgr->showBox("VisitMailView"); });
	child<Button>("btnPreview")->setClickCallback([] { gUIMgr->showBox("VisitRewardPreView"); });
	child<Button>("btnPartner")->setClickCallback([] { gUIMgr->show("VisitPartnerView"); });
	child<Button>("btnPrisoner")->setClickCallback([] { gUIMgr->show("VisitWantedView"); });
	child<Button>("btnStamina")->setClickCallback([this] { visits::onVisitOrderAdd(*this); });
	HintButton::extend(child<Button>("btnPrisoner"), gHintType::SEARCH_ARRAST);
	HintButton::extend(btnSearch, gHintType::SEARCH_BTN);
	btnSearch->setActionTarget(child("nodeSearch"));
	btnSearch->setClickCallback([this] { onBtnSearch(); });
	child<Button>("btnOneTouchSelect")->setClickCallback([this] { onBtnOneTouchSelect(); });
	child("nodeQuickUnlockTip")->as<QuickUnlockTip>()->init(i18nt_rich_html(470016), AttributeTypeEnum::QUICK_VISIT);
	UIUtil::createSpriteResourceTip(child("iconStamina"), {child("labStamina")}, {.title = i18nt(790075), .desc = i18nt(790076)});
	ZadaDShowCountDownIconAni(child("iconTime"));

	minister->init(SystemDef::SystemID::VISIT_NEW);

	constexpr double margin = 400, deceleration = 0.06, elastic = 200;
	Ref<Node> content = child("content");
	map.setMap(content, {margin, 0});
	map.setScrollScale(false);
	map.setContainerScale(director().screen().size.height / content->getContentSize().height);
	map.setScrollVertical(false);
	map.setScrollDecelerationRate(deceleration);
	map.setHorizontalElasticWidth(elastic);
	map.setTouchEnabled(true);
	map.focusOn("centerNode");

	ctrl<VisitCtrl>().setWantedSeen();
	checkMark->setVisible(ZadaDConfigGet(oneTouchChoice, {.byUID = true}).toBool());
	refreshView();
}

void VisitMainView::onMessageListener()
{
	listen("MESSAGE_SERVER_VISIT_DATA_SYNC", [this] { refreshView(); });
	for (const char *changed : {"MESSAGE_SERVER_VISIT_UPDATE", "MESSAGE_LOCALIZATION_CHANGED"})
		listen(changed, [this] {
			boxes->refresh();
			updateStamina();
			areas.updateBuilding();
		});
	listen("MESSAGE_SERVER_VISIT_POINT_UPDATE", [this] { boxes->refresh(); });
	listen("MESSAGE_SERVER_VISIT_STAMINA_UPDATE", [this] { updateStamina(); });
	listen("MESSAGE_SERVER_VISIT_BUILD_NORMAL", [this](const Value &message) {
		auto result = fromRecord<VisitResult>(message["result"]);
		VisitAreas::isKnown(result.areaID) ? present(result) : unlockSearch();
	});
	listen("MESSAGE_SERVER_VISIT_BUILD_REFUSED", [this] { unlockSearch(); });
	listen("MESSAGE_SERVER_VISIT_BUILD_ASSIGN",
		   [this](const Value &message) { areas.newPartners(fromRecord<VisitResult>(message["result"]).levelUpDatas); });
	listen("MESSAGE_SERVER_VISIT_BUILD_ONEKEY", [this](const Value &message) {
		areas.newPartners(fromRecord<VisitBatch>(message["result"]).levelUpDatas);
		gUIMgr->showBox("VisitOneKeyRewardView", message["result"]);
	});
	listen("MESSAGE_SERVER_VISIT_GUIDE", [this](const Value &message) {
		if (!VisitAreas::isKnown(message["areaID"].toInt()))
			return unlockSearch();
		c().call(visits::searchTask, flow(this, &VisitMainView::tabShowPlace, message["areaID"].toInt()));
		node.after(2, [this] {
			map.node.run(scaleTo(0.24, 1));
			unlockSearch();
		});
	});
	listen("MESSAGE_SERVER_VISIT_COMMON_REWARD", [](const Value &message) {
		if (message["visitType"] == int(VisitDef::VisitType::Normal))
			gameUtil::commonShowReward({.rewards = message["rewards"],
										.showType = gameUtil::ViewType::VISIT,
										.judgementList = message["judgementList"]});
	});
	listen("MESSAGE_SERVER_VISIT_ARRAST_RED", [this] {
		bool isSeen = ctrl<HintCtrl>().hasHint(gHintType::SEARCH_ARRAST);
		if (child("btnPrisoner")->isVisible() || !isSeen)
			return;
		child("btnPrisoner")->setVisible(true);
		ctrl<VisitCtrl>().setWantedUnlock(true);
	});
	for (const char *changed : {"MESSAGE_TRADE_SUBSCRIBE_UPDATE", "MESSAGE_ATTRIBUTE_SYSTEM_ATTRIBUTE_CHANGED"})
		listen(changed, [this] { updateOneTouch(); });
}

void VisitMainView::onShow(bool first)
{
	ctrl<VisitCtrl>().syncCurPartnerInfo();
	if (!first) {
		boxes->refresh();
		updateStamina();
		areas.updateBuilding();
	}
	stopAmbience();
	ambience_ = soundAux->playName("sound_search_ambient");
	if (Value fines = ctrl<PrisonCtrl>().getAutoPrisonerReward())
		gameUtil::commonShowReward({.rewards = Value::list(), .showType = gameUtil::ViewType::VISIT, .judgementList = fines});
}

void VisitMainView::stopAmbience()
{
	soundAux->stopByID(std::exchange(ambience_, 0));
}

void VisitMainView::onRestore()
{
	refreshView();
	if (!gUIContext->hasSub(visits::searchTask))
		unlockSearch();
}

// A presentation that still runs ends as if it had been seen; its popups close with it.
void VisitMainView::onExitPanel()
{
	stopAmbience();
	gUIContext->stop(visits::searchTask);
	map.stop();
}

void VisitMainView::refreshView()
{
	boxes->refresh();
	updateStamina();
	areas.updateBuilding();
	child("btnPrisoner")->setVisible(ctrl<VisitCtrl>().getWantedUnlock());
	updateOneTouch();
	showEnterViewAni();
}

void VisitMainView::showEnterViewAni()
{
	constexpr double seconds = 0.34;
	for (const char *part : {"bgTopNode", "nodeSide", "btnPartner", "btnPrisoner", "nodeBottom"}) {
		child(part)->setCascadeOpacityEnabledEx(true);
		child(part)->setOpacity(0);
		child(part)->run(fadeIn(seconds));
	}
	Point rest = minister->node.getPosition();
	minister->node.setPosition(rest + Point{0, -2});
	minister->node.run(moveTo(0.4, rest));
	map.node.setScale(1.02);
	map.node.run(scaleTo(0.24, 1));
	areas.fadeIn();
	isEntering_ = true;
	boxes->fill(seconds, [this] { isEntering_ = false; });
	node.after(0.3, [this] { areas.showHeads(); });
}

// --- strength

void VisitMainView::updateStamina()
{
	int64_t now = ctrl<VisitCtrl>().getStamina(), most = ctrl<VisitCtrl>().getStaminaMaxVal();
	Ref<Label> label = child<Label>("labStamina");
	setLocalString(label, i18nt(140032, {{"num1", now}, {"num2", most}}));
	label->setFontModelName(now < 1 ? "125_JINGSHI" : "07_CHANGGUI");
	child("bgSearchText")->setVisible(now > 0);
	child("bgSupplement")->setVisible(now == 0);
	startCountdown();
	refreshTalk(now == 0 ? "notEnoughText" : now >= most ? "fullText" : "normalText");
}

void VisitMainView::startCountdown()
{
	auto show = [this] {
		double left = gCdMgr->getSTACdTime(CdDef::VISIT_STA);
		child("nodeTime")->setVisible(left > 0);
		child<Label>("labTime")->setString(ZadaDGetRemainTimeString(left));
	};
	show();
	node.unschedule(std::exchange(countdown_, node.schedule([show](double) { show(); }, 1)));
}

void VisitMainView::refreshTalk(const char *kind)
{
	minister->say(visitRead::getTalkContent()[kind]);
}

// --- searching

void VisitMainView::updateOneTouch()
{
	bool isOpen = ctrl<AttributeCtrl>().isUnlock(AttributeTypeEnum::QUICK_VISIT);
	child("LayoutOneTouch")->setVisible(isOpen);
	child("btnOneTouchSelect")->setVisible(isOpen);
	if (!isOpen)
		checkMark->setVisible(false);
}

void VisitMainView::onBtnOneTouchSelect()
{
	bool isOn = !checkMark->isVisible();
	if (isOn && !ctrl<AttributeCtrl>().isUnlock(AttributeTypeEnum::QUICK_VISIT)) {
		soundAux->playClickError();
		return ZadaDShowMsgTip(i18nt(470016));
	}
	checkMark->setVisible(isOn);
	ZadaDConfigSet(oneTouchChoice, isOn, {.byUID = true});
}

static bool hasStrength()
{
	return ctrl<VisitCtrl>().getStamina() >= visitRead::getVisitConfigCfg()["expend"].toWhole();
}

Ref<Node> VisitMainView::gameGuide_getTarget(const std::string &item)
{
	return item == "search" ? Ref<Node>(hasStrength() ? btnSearch.get() : nullptr) : topBarPanel::gameGuide_getTarget(item);
}

void VisitMainView::onBtnSearch()
{
	if (isEntering_)
		return;
	if (!hasStrength())
		return visits::onVisitOrderAdd(*this);
	bool isOneTouch = checkMark->isVisible();
	if (!ctrl<VisitCtrl>().canShowCheckTipForCallIn(isOneTouch, !isOneTouch))
		return search(isOneTouch, false);
	showCommonCheckTip(
		*this, {.describe = i18nt(isOneTouch ? 750066 : 750060),
				.toggleTxt = i18nt(460097),
				.toggleState = isOneTouch,
				.cancelTxt = i18nt(811015),
				.callBack = [this, isOneTouch](bool isTicked) { search(isOneTouch, isTicked); },
				.cancelHandler = [] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::PRISON, Value::table({{"buy", true}})); }});
}

void VisitMainView::search(bool isOneTouch, bool asksNoMore)
{
	if (asksNoMore)
		ctrl<VisitCtrl>().setShowCheckTipTimeForCallIn(isOneTouch);
	if (isOneTouch)
		return ctrl<VisitCtrl>().requestVisitBuildingAll();
	soundAux->playName("sound_search_begin");
	btnSearch->setTouchEnabled(false);
	btnVisitBlock->setVisible(true);
	setCantNavigateBack();
	if (gGameGuide->hasMainStep()) // which shows a visit; any other guide promises what one brings
		ctrl<VisitCtrl>().requestGuideVisitBuilding();
	else
		ctrl<VisitCtrl>().requestVisitBuilding(0, VisitDef::VisitType::Normal);
	node.after(2, [this] { // whoever waits longer may leave
		btnVisitBlock->setVisible(false);
		setCantNavigateBack(false);
	});
}

void VisitMainView::unlockSearch()
{
	btnVisitBlock->setVisible(false);
	btnSearch->setTouchEnabled(true);
	setCantNavigateBack(false);
}

void VisitMainView::present(const VisitResult &result)
{
	Tab steps = flow(this, &VisitMainView::tabPresent, result);
	auto finish = [view = ViewRef<VisitMainView>(this), levelUps = result.levelUpDatas] {
		if (!view)
			return;
		view->map.node.run(scaleTo(0.24, 1));
		view->unlockSearch();
		view->boxes->refresh();
		view->updateStamina();
		view->areas.updateBuilding();
		view->areas.newPartners(levelUps);
	};
	gUIContext->stop(visits::searchTask);
	gUIContext->call(visits::searchTask, Tab{{"s1", [steps](Context &c) { c.call("steps", steps); }}, {"final", finish}});
}

Flow<> VisitMainView::tabShowPlace(vandoContext &, int areaID)
{
	areas.flash(areaID);
	map.focusOn(VisitAreas::buttonOf(areaID), true);
	map.node.run(sequence({delay(0.64), scaleTo(0.36, 1.06)})); // it draws near
	co_await g_t::delay(1.7);
}

Flow<> VisitMainView::tabPresent(vandoContext &c, VisitResult result)
{
	c.call("painting", visits::paintStory(result));
	if (!gUIMgr->getByName("VisitBuildView"))
		co_await c.call("place", flow(this, &VisitMainView::tabShowPlace, result.areaID));
	co_await c.call("story", visits::tellStory(result));
	if (auto box = gUIMgr->show<VisitOnceRewardView>({result}))
		co_await c.call("result", box->closed());
}

void VisitMainView::openArea(int areaID, int64_t characterID)
{
	if (gUIMgr->getByName("VisitBuildView"))
		return;
	if (auto area = gUIMgr->show<VisitBuildView>({areaID}); area && characterID)
		area->showVisitCharacter(characterID);
}

} // namespace game
