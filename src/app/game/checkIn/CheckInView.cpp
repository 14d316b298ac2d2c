#include "app/game/checkIn/CheckInView.h"

#include "app/common/ConfigManager.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/settings.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/boxes/CommonCheckTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/BuffCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CheckInCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Timeline.h"
#include "engine/node/Actions.h"
#include "server/PlayerEnum.h"

namespace game {

const Screen<CheckInView> checkInViewScreen{"CheckInView"};

namespace {

constexpr const char *asksNoMore = "CheckInViewSeniorCheck-bool", *asksNoMoreSince = "CheckInViewSeniorCheckTime-string";
constexpr double talkSeconds = 10;
constexpr int stargazer = 102000004; // her avatar

CheckInCtrl &stars()
{
	return ctrl<CheckInCtrl>();
}
bool isDoneToday()
{
	return stars().isCheckInToday() || stars().isSeniorToday();
}
Value resultRow(int index)
{
	return gConfig->getServerConfig("daily_checkin_reward", index, true);
}

} // namespace

CheckInView::CheckInView(Node &layout) : basePanel(layout)
{
	for (auto [label, text] :
		 {std::pair("txtTitle", 724000), {"labBuffTitle", 251234}, {"labFree", 251228}, {"labSenior", 251229}})
		setLocalString(child<Label>(label), i18nt(text));
	UIUtil::labelAutoHeightByFontModel(*child<Label>("labDetail"), i18nt(251233), {"09_CHANGGUI", "08_CHANGGUI", "78_CHANGGUI"},
									   120);
	child("nodeTalk")->addChild(Ref<Node>(&talk_->node));
	child("iconBegin")->setVisible(false);
	child("CommonEllipseBar")->as<CommonEllipseBar>()->set3DRotation();

	child<Button>("btnBack")->setClickCallback(
		[this] {
			if (canNavigateBack())
				closePanel();
		},
		"sound_common_back");
	child<Button>("btnDetail")->setClickCallback([this] {
		if (!isBusy())
			gUIMgr->showBox("CheckInRewardShow");
	});
	auto btnFree = child<Button>("btnFree"), btnSenior = child<Button>("btnSenior");
	HintButton::extend(btnFree, gHintType::CHECKIN_FREE_BUTTON);
	HintButton::extend(btnSenior, gHintType::CHECKIN_SENIOR_BUTTON);
	for (const Ref<Button> &button : {btnFree, btnSenior})
		button->enableClickSound(false);
	btnFree->setClickCallback([this] { onFree(); });
	btnSenior->setClickCallback([this] { onSenior(); });
	btnSenior->as<Pays>();

	for (int id = 1; Ref<Node> box = node.find("nodeBox" + std::to_string(id)); id++)
		box->find<Button>("btnBox")->setClickCallback([this, id] {
			if (!isBusy())
				gUIMgr->showBox("CheckInRewardPreView",
								Value::table({{"row", gConfig->getServerConfig("daily_checkin_accumulate", id, true)},
											  {"state", stars().getBoxState(id)}}));
		});

	film("vfx_ui_checkin_ballfrog02", -1, false);
	light_ = film("vfx_ui_checkin_balllight", 2, false);
	dark_ = film("vfx_ui_checkin_balldark", 2, false);
	dark_->setScale(1.08);
	film("vfx_ui_checkin_ballfrog01", 3, true)->setOpacity(200);
	if (!gResMgr->isLowDevice())
		star_ = film("checkin_star", 1, true);
	generic_ = film("checkin_constellation", 3, true);
	constellation->setVisible(false);
	updateBall();
}

Ref<VideoSprite> CheckInView::film(const char *name, int layer, bool isAdditive, bool isLoop)
{
	auto video = videoMgr->newVideo(*this, {.name = {name}, .isLoop = isLoop, .isAutoRemove = !isLoop, .isAdditive = isAdditive});
	nodeCrystal->addChild(video, layer);
	return video;
}

void CheckInView::onInit(const Args &)
{
	gResMgr->call("freeRes_checkin_init", gResMgr->tabFreeRes(true));
	refresh();
	restartTalk();
	if (!guide_) {
		guide_ = gameUnitViewsUtils::createAvatarPalaceView(stargazer);
		guide_->playAnimIdle();
		child("imgHero")->addChild(guide_->getNode());
	}
	playEntry();
}

void CheckInView::onMessageListener()
{
	listen("MESSAGE_DAILYCHECKIN_CHECKIN", [this](const Value &content) { present(content); });
	listen("MESSAGE_DAILYCHECKIN_BOXREWARD", [this](const Value &content) {
		boxes_ = content["reward"].clone();
		showBoxes();
	});
	listen("MESSAGE_DAILYCHECKIN_UPDATE", [this] { // a new day, or the link is back
		if (!gUIContext->hasSub(presentation) && !stars().isAsking())
			refresh();
	});
	listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", [this](const Value &content) {
		for (const Value &change : content["itemChanges"].items())
			if (change["itemCfgID"] == stars().getExchangeItemID())
				updateItem();
	});
}

void CheckInView::onDestroy(bool cleanup, bool byExit)
{
	gUIContext->stop(presentation);
	basePanel::onDestroy(cleanup, byExit);
}

void CheckInView::onRestore()
{
	refresh();
}
bool CheckInView::canNavigateBack()
{
	return !gUIContext->hasSub(presentation) && basePanel::canNavigateBack();
}

// --- what it shows

void CheckInView::refresh()
{
	showTalk();
	updateBuff();
	updateFree();
	updateItem();
	updateBall();
	updateConstellation();
	updateDays();
}

void CheckInView::updateDays()
{
	setLocalString(child<Label>("labTotal"), i18nt(251230, {{"num", stars().getCheckUpDays()}}));
	for (int id = 1; Ref<Node> box = node.find("nodeBox" + std::to_string(id)); id++) {
		bool isOpened = stars().getBoxState(id) == CheckInCtrl::boxState::empty;
		box->find<Sprite>("box")->setSpriteFrame(isOpened ? "icon_chest_open" : "chest", false);
		box->setCascadeGrayEnabledEx(true);
		box->setGray(isOpened);
	}
}

void CheckInView::showTalk()
{
	Value texts = isDoneToday() ? resultRow(stars().getLastRewardIndex())["talkText"] : Value();
	Value text = texts.empty() ? Value(724001) : texts.at(randomWhole(1, int(texts.size())));
	talk_->updateView({.txt = i18nt(text),
					   .maxW = 230,
					   .horizontalPlace = CommonTalk::Horizontal::Left,
					   .arrowHDirection = CommonTalk::Horizontal::Right});
}

void CheckInView::restartTalk()
{
	node.unschedule(talkTimer_);
	talkTimer_ = node.schedule([this](double) { showTalk(); }, talkSeconds);
}

void CheckInView::updateBuff()
{
	stopBuffTimer();
	nodeBuff->setVisible(stars().isSeniorToday());
	if (!stars().isSeniorToday())
		return;
	setLocalString(child<Label>("labBuff"), stars().getBuffDesc());
	buffTimer_ = node.schedule([this](double) { tickBuff(); }, 1);
	tickBuff();
}

void CheckInView::tickBuff()
{
	int64_t left = ctrl<BuffCtrl>().getRemainTime(AttributeSourceEnum::DAILY_CHECK_IN, stars().seniorIndex());
	if (!stars().isSeniorToday())
		updateBuff();
	else if (left >= 0) // else the last text stays until the controller says that the day is over
		setLocalString(child<Label>("labBuffTime"), i18nt(550003, {{"Time", ZadaDGetRemainTimeString(double(left))}}));
}

void CheckInView::updateFree()
{
	UIUtil::SetGray(*child("nodeFree"), stars().isCheckInToday());
}
void CheckInView::updateItem()
{
	setLocalString(child<Label>("labItemNum"),
				   i18nt(251235, {{"num", ctrl<PlayerBagCtrl>().getItemNum(stars().getExchangeItemID())}}));
}

void CheckInView::updateBall()
{
	light_->setVisible(!isDoneToday());
	dark_->setVisible(isDoneToday());
}

void CheckInView::updateConstellation()
{
	constellation->setVisible(stars().isSeniorToday());
	generic_->setVisible(!stars().isSeniorToday());
	Value row = stars().isSeniorToday() ? resultRow(stars().seniorIndex()) : Value();
	if (!row)
		return;
	constellation->setOpacity(255);
	static_cast<Sprite &>(*constellation).setSpriteFrame(row["constellation"].toText(), false);
}

void CheckInView::playEntry()
{
	auto lightUp = [this](const char *part, double seconds) {
		child(part)->setCascadeOpacityEnabledEx(true);
		child(part)->setOpacity(0);
		child(part)->run(fadeIn(seconds));
	};
	for (const char *part : {"btnBack", "btnDetail", "txtTitle", "labTotal", "imgHero"})
		lightUp(part, 0.2);
	lightUp("CommonEllipseBar", 0.6);
	Ref<Node> ground = child("Image_bg"); // it is larger only when it has been fitted into the window
	ground->run(sequence({call([ground = ground.get()] { ground->setScale(1.017); }), scaleTo(0.36, 1),
						  call([place = ground->as<Aligned>()] { place->align(); })}));
	child("nodeCursor")->setOpacity(0);
	child("labTotal")->setScale(0);
	child("labTotal")->run(scaleTo(0.2, 1));
	child("nodeHanging")->run(sequence({moveBy(0.36, {0, -15}), moveBy(0.14, {0, 1})}));
	constexpr double rises = 93, seconds = 0.44;
	nodeBall->setPositionY(nodeBall->getPositionY() - rises);
	nodeBall->setCascadeOpacityEnabledEx(true);
	nodeBall->setOpacity(0);
	nodeBall->run(together({fadeIn(seconds), sequence({eased(moveBy(seconds, {0, rises}), "EaseSineOut"),
													   call([this] { nodeBall->as<Aligned>()->align(); })})}));
	if (stars().isSeniorToday()) {
		constellation->setOpacity(0);
		constellation->run(sequence({delay(seconds), fadeIn(seconds)}));
	}
}

// --- asking the stars

bool CheckInView::isBusy() const
{
	return isPresenting_ || stars().isAsking() || gUIMgr->isVisible("CheckInResultView");
}

void CheckInView::onFree()
{
	if (isBusy())
		return;
	if (stars().isCheckInToday())
		return ZadaDShowMsgTip(i18nt(724004));
	stars().reqCheckUp();
}

bool CheckInView::mustAsk(const Value &isOff, const Value &offSince, int64_t now)
{
	if (!isOff.toBool() || !offSince)
		return true;
	Date then = dateOf(offSince.toWhole()), today = dateOf(now);
	return then.year != today.year || then.yday != today.yday;
}

void CheckInView::onSenior()
{
	if (isBusy())
		return;
	auto &shortage = ctrl<InsufficientTipsCtrl>();
	int tips = shortage.getTipsID(stars().getExchangeItemID());
	if (!shortage.checkCount(tips, 1))
		return shortage.showInsufficientTips(tips);
	int64_t now = ctrl<TimeCtrl>().getServerTime();
	constexpr ConfigOptions each{.byKQID = true};
	if (!stars().isSeniorToday() || !mustAsk(ZadaDConfigGet(asksNoMore, each), ZadaDConfigGet(asksNoMoreSince, each), now))
		return stars().reqSeniorCheckUp();
	showCommonCheckTip(*this, {.describe = i18nt_rich_html(251232),
							   .toggleTxt = i18nt(460097),
							   .isHtmlDesc = true,
							   .cancelTxt = i18nt(160004),
							   .callBack = [each](bool isTicked) {
								   ZadaDConfigSet(asksNoMore, isTicked, each);
								   if (isTicked)
									   ZadaDConfigSet(asksNoMoreSince, ctrl<TimeCtrl>().getServerTime(), each);
								   stars().reqSeniorCheckUp();
							   }});
}

// --- what they tell

void CheckInView::present(const Value &content)
{
	Tab steps = flow(this, &CheckInView::tabPresent, content.clone());
	auto finish = [view = ViewRef<CheckInView>(this)] {
		if (view)
			view->settle();
	};
	gUIContext->stop(presentation);
	gUIContext->call(presentation, Tab{{"s1", [steps](Context &c) { c.call("steps", steps); }}, {"final", finish}});
}

void CheckInView::playBall(const char *timeline, std::function<void()> atEnd)
{
	auto manager = node.find<AnimationManager>("_animationManager");
	Ref<Timeline> moves = manager ? manager->getAnimation(timeline) : nullptr;
	if (!moves)
		return;
	nodeGlow->stopAllActions();
	if (atEnd)
		moves->setLastFrameCallback(*this, std::move(atEnd));
	moves->play();
	nodeGlow->run(moves);
}

Flow<> CheckInView::tabPresent(vandoContext &, Value content)
{
	bool isSenior = content["isSenior"].toBool();
	isPresenting_ = true;
	constellation->run(fadeOut(0.2));
	nodeGlow->run(fadeOut(0.2));
	soundAux->playName("sound_divination_bullet");
	if (isSenior) {
		nodeBuff->setCascadeOpacityEnabledEx(true);
		nodeBuff->run(fadeOut(0.3));
	}
	co_await g_t::delay(0.2);

	if (guide_)
		guide_->playAnimFullHappy();
	auto sink = [this] { playBall("effect_ui_divination_horoscopig_down"); };
	if (isSenior && gResMgr->isLowDevice())
		playBall("effect_ui_divination_horoscopig_up", sink);
	else if (isSenior) {
		playBall("effect_ui_divination_horoscopig_up");
		film("checkin_star_brighter", 3, true, false);
		auto inhale = videoMgr->newVideo(*this, {.name = {"checkin_star_inhale"},
												 .isAutoRemove = true,
												 .isAdditive = true,
												 .onFrameEvent = [sink](const std::string &event) {
													 if (event == "light")
														 sink();
												 }});
		inhale->addFrameEvent(44, "light");
		inhale->setPosition(node.toNode(nodeCrystal->toWorld({})));
		node.addChild(inhale, 999);
	} else {
		nodeGlow->run(fadeIn(2));
	}
	film("checkin_constellation_speedup", 3, true, false);
	generic_->run(fadeOut(0.5));
	if (isSenior && star_)
		star_->run(fadeOut(0.5));
	co_await g_t::delay(1.5);

	isPresenting_ = false;
	if (guide_)
		guide_->playAnimIdle();
	nodeGlow->run(fadeOut(0.1));
	soundAux->playName("sound_divination_result");
	showResult(content);
	updateDays();
	showTalk();
	updateBuff();
	updateFree();
	restartTalk();
	co_await g_t::delay(1);

	updateConstellation();
	generic_->run(fadeIn(0.5));
	if (star_)
		star_->run(fadeIn(0.5));
}

void CheckInView::showResult(const Value &content)
{
	if (content["isSenior"])
		gUIMgr->showBox("CheckInResultView", Value::table({{"param", content}, {"bShowAward", true}}));
	else if (!content["reward"].empty()) {
		int stage = resultRow(content["rewardIndex"].toInt())["stage"].toInt();
		gameUtil::commonShowReward({.rewards = content["reward"], .title = i18nt(stage ? 724059 + stage : 100031)});
	}
}

// After what the stars have brought.
void CheckInView::showBoxes()
{
	if (gUIContext->hasSub(presentation) || gUIMgr->isVisible("CheckInResultView") || gameUtil::isRewardShown())
		node.after(0.3, [this] { showBoxes(); });
	else if (Value things = std::exchange(boxes_, {}))
		gameUtil::commonShowReward({.rewards = things});
}

// Also when it was ended before.
void CheckInView::settle()
{
	isPresenting_ = false;
	updateBall();
}

} // namespace game
