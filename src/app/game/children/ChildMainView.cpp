#include "app/game/children/ChildMainView.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/valueAnimations.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/children/RapidLessonCell.h"
#include "app/game/children/childLooks.h"
#include "app/game/commonView/boxes/CommonCheckTip.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/lists/CommonListReward.h"
#include "app/game/commonView/lists/GestureLayer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ChildMainView> childMainViewScreen{"ChildMainView"};

using State = ChildCtrl::childState;
using children::showElement, children::showHead, children::showStars;

constexpr const char *training = "playTrainAni", *growing = "ChildMainView:refreshExp";
constexpr const char *talentIcons[] = {"icon_offspring_07.png", "icon_offspring_08.png", "icon_offspring_09.png"};
constexpr const char *talentBoxes[] = {"bgPhysique", "bgWisdom", "bgCommand"};
constexpr const char *actions[] = {"btnCulture", "btnSupplement", "btnGetGift", "btnGuardRandom"};

// --- the heads

class ChildMainView::Head : public View {
public:
	using View::View;
	void init(const Value &place)
	{
		index_ = place.toInt();
		ChildCtrl &children = ctrl<ChildCtrl>();
		ChildPtr who = children.getChildByIdx(index_);
		HintButton::extend(child<Button>("btnSelect"), gHintType::CHILD_HEAD).setHintConditionParam(index_);
		child("nodeUnlockChildPlace")->setVisible(!children.isUnlock(index_));
		child("nodeHasChild")->setVisible(bool(who));
		Ref<Node> badge = child("iconStateBg"); // it could lead a troop
		badge->stopAllActions();
		badge->setRotation(0);
		badge->setVisible(who && ChildCtrl::getChildState(*who) == State::useTroops);
		if (badge->isVisible())
			badge->run(boxShake());
		if (!who)
			return;
		showHead(*this, *who);
		setLocalString(child<Label>("labChildLevel"), i18nt(381044, {{"num1", who->level}, {"num2", ChildCtrl::getMaxLevel()}}));
	}
	void choose(bool isChosen) { child("nodeChooseChild")->setVisible(isChosen); }
	void play(const char *effect)
	{
		ZadaDPlayCreatorAnim(*this, {.layout = effect, .addToObj = child("nodeAni"), .isAutoRemove = true});
	}
	int index() const { return index_; }

private:
	int index_ = 0;
};

void ChildMainView::refreshHeads()
{
	ChildCtrl &children = ctrl<ChildCtrl>();
	std::vector<Value> places;
	for (int i = 1; i <= std::min(children.getBagUnlockNum() + 1, ChildCtrl::getMaxChildCount()); i++)
		places.push_back(i);
	Ref<ScrollView> scroll = child<ScrollView>("scrollHeads");
	auto row = child<Container>("rowHeads");
	showRows<Head>(child("head1"), places, [this, scroll](Head &head) {
		int index = head.index();
		head.choose(index == curSelect);
		auto button = head.child<Button>("btnSelect");
		button->setSwallowTouches(false);
		button->setCheckScroll(scroll);
		button->setActionTarget(head.child("nodeScaleAction"));
		button->enableClickAction(true, 0.96);
		button->setClickCallback([this, index] {
			if (!ctrl<ChildCtrl>().isUnlock(index))
				unlockPlace();
			else
				refresh(index);
		});
	});
	UIUtil::fitRow(*scroll, *row);
}

Ref<Node> ChildMainView::getChildHeadNode(int index) const
{
	const NodeList &heads = child("rowHeads")->getChildren();
	return index >= 1 && index <= int(heads.size()) ? heads[size_t(index) - 1] : Ref<Node>();
}

// --- opening

ChildMainView::ChildMainView(Node &layout) : topBarPanel(layout)
{
	ZadaDShowCountDownIconAni(child("iconTime"));
	setTopBarStyle(3, 981008);
	setTopBarResType({ResourceIDEnum::CRYSTAL});
	quickTip_.init(i18nt_rich_html(470018), AttributeTypeEnum::QUICK_TRAIN);
	child("nodeChildImage")->addChild(figure_->getNode());
	figure_->enabledClickAnim(false, [this] { figure_->playAnimFullHappy(); });

	for (const char *action : actions)
		child<Button>(action)->setClickCallback([this] { act(); });
	child("btnCulture")->as<EachTapCounts>();
	for (int talent = 1; talent <= int(std::size(talentBoxes)); talent++)
		children::explainTalent(child(talentBoxes[talent - 1]), talent);
	child<Button>("btnOneTouch")->setClickCallback([this] {
		ctrl<ChildCtrl>().setGrowIsChecked(!ctrl<ChildCtrl>().quickGrowIsChecked());
		refreshVitality();
		TapGuard::screenHasChanged();
	});
	child<Button>("btnRapidCulture")->setClickCallback([this] { trainAll(); });
	child<Button>("btnRule")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::CHILD); });
	child<Button>("btnTroopInfo")->setClickCallback([this] {
		if (selected())
			gUIMgr->showBox("ChildTroopViewNew", toRecord(*selected()));
	});
	child<Button>("btnReName")->setClickCallback([this] {
		if (selected())
			gUIMgr->showBox("ChildAttributeView", toRecord(*selected()));
	});
	child<Button>("btnGotoHarem")->setClickCallback([] {
		if (ctrl<BeautyCtrl>().getBeautyList().empty())
			ctrl<SystemJumpCtrl>().enterSystem(SystemDef::SystemID::VISIT_NEW);
		else
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::BEDROOM, Value::table({{"fromChild", true}}));
	});
	child<Button>("btnLeft")->setClickCallback([this] { turn(-1); });
	child<Button>("btnRight")->setClickCallback([this] { turn(1); });
	child<Label>("labHaremDesc")->as<LiveText>()->show([] {
		if (ctrl<BeautyCtrl>().getBeautyList().empty())
			return i18nt("child_no_partner");
		int64_t now = serviceFunctions::systemTime(), next = ctrl<ChildCtrl>().getNextBirth();
		if (next && next <= now) // it only waited for a place: children come at midnight
			next = TimeTools::ConversionTimeToTime_TomorrowZero(now);
		return next ? i18nt("child_expected", {{"time", ZadaDGetRemainTimeString(double(next - now))}}) : i18nt(381025);
	});
	createGestureLayer(*child("nodeSwipe"),
					   {.least = 51, .swipLeftHandler = [this] { turn(-1); }, .swipRightHandler = [this] { turn(1); }});
	node.schedule([this](double) { refreshTime(); }, 1);
}

void ChildMainView::onInit(const Args &args)
{
	curSelect = std::max(1, ctrl<ChildCtrl>().getChildIndex(args.childID));
	refreshHeads();
	refresh(curSelect);
}

void ChildMainView::select(int64_t childID)
{
	refresh(std::max(1, ctrl<ChildCtrl>().getChildIndex(childID)));
}

void ChildMainView::onMessageListener()
{
	listen("MESSAGE_PRINCE_NAME_CHANGED", [this] {
		if (selected())
			child<Label>("labChildName")->setString(selected()->name);
	});
	listen("MESSAGE_PRINCE_TRAINCHILD",
		   [this](const Value &message) { c().call(training, flow(this, &ChildMainView::playTraining, message)); });
	listen("MESSAGE_PRINCE_TRAINCHILD_RET", [this] { setTrainEnabled(true); });
	listen("MESSAGE_PRINCE_VITALITY_RECOVER", [this](const Value &message) {
		if (message["isOneKey"].toBool()) {
			int old = selected() ? message["oldVitality"][selected()->uniqueID].toInt() : 0;
			if (int points = selected() ? ctrl<ChildCtrl>().getVitality(*selected()) : 0; old > points)
				fallSeconds_ = vitality_.playFall(old, points, [this] { refreshVitality(true); });
		} else if (isSelected(message["child"])) {
			refreshVitality(message["isReduce"].toBool());
		}
	});
	listen("MESSAGE_PRINCE_UP_LEVEL", [this] { refreshHeads(); });
	listen("MESSAGE_PRINCE_UNLOCK_SPACE", [this] {
		refreshHeads();
		UIUtil::jumpToEnd(*child<ScrollView>("scrollHeads")); // the new place is the last one
		refresh(curSelect);
		if (Ref<Node> head = getChildHeadNode(ctrl<ChildCtrl>().getBagUnlockNum()))
			head->as<Head>()->play("effect_ui_child_placeUnlock");
		ZadaDShowMsgTip(i18nt(381047));
	});
	listen("MESSAGE_PRINCE_DEL_CHILD", [this] { // some have come or gone
		onAnimation = false;
		refresh(std::clamp(curSelect, 1, std::max(1, ctrl<ChildCtrl>().getChildCount())));
	});
	listen("MESSAGE_PRINCE_QUICK_TRAIN", [this](const Value &message) { // when the leaves are gone
		node.after(std::exchange(fallSeconds_, 0), [this, message] { showLessons(message); });
	});
	listen("MESSAGE_PRINCE_MIRACLE", [](const Value &message) {
		GlobalAniMgr::showMiracleAni(message["miracleType"].toInt(), message["miracleCount"].toInt());
	});
	listen("MESSAGE_PRINCE_TROOPS_AWARD", [this](const Value &message) {
		if (message["rarity"].toInt() <= childRead::getLowStar()) // others are shown by the roll
			c().call("getTroopAwardLow", flow([this, message](Context &context) -> Flow<> {
						 stopTalk();
						 co_await context.call(
							 "troop", children::tabShowTroop(message["troopsID"].toWhole(), message["captain"].toText()));
						 resumeTalk();
					 }));
	});
	for (const char *changed : {"MESSAGE_TRADE_SUBSCRIBE_UPDATE", "MESSAGE_ATTRIBUTE_SYSTEM_ATTRIBUTE_CHANGED"})
		listen(changed, [this] { updateQuickUnlock(); });
}

void ChildMainView::onShow(bool first)
{
	if (first)
		playEntry();
	setTrainEnabled(true);
	resumeTalk();
	ctrl<ChildCtrl>().setIsCheckView();
}

void ChildMainView::playEntry()
{
	constexpr double fades = 0.34, settles = 0.4, wide = 1.01;
	for (const char *part : {"nodeChildName", "nodeChildImage", "nodeChildInfoCulture", "nodeRapidCulture", "nodeGetChild",
							 "nodeBtnTroopInfo", "nodeTalents"})
		UIUtil::fadeInShowNode(child(part), {.fadeInTime = fades});
	child("bgChildMainView")->setScale(wide);
	child("bgChildMainView")->run(scaleTo(settles, 1));
	UIUtil::playScrollViewAction(child("rowHeads")->getChildren());
}

void ChildMainView::onExitPanel()
{
	GlobalAniMgr::stopMiracleAni();
}

void ChildMainView::onDisconnect()
{
	c().stop(training);
	setTrainEnabled(true);
}

void ChildMainView::onRestore()
{
	refresh(curSelect);
}

// --- showing

void ChildMainView::refresh(int index, Way way)
{
	if (onAnimation)
		return;
	curSelect = index;
	ChildPtr who = selected();
	for (const char *part : {"nodeChildName", "nodeTalents", "nodeChildImage", "nodeChildInfoCulture"})
		child(part)->setVisible(bool(who));
	child("nodeGetChild")->setVisible(!who);
	child<Button>("btnGotoHarem")->setLocalTitleText(i18nt(ctrl<BeautyCtrl>().getBeautyList().empty() ? 310108 : 381027));
	child("nodeBtnTroopInfo")->setVisible(who && who->rarity > childRead::getLowStar());
	child("btnLeft")->setVisible(who && index > 1);
	child("btnRight")->setVisible(who && index < ctrl<ChildCtrl>().getChildCount());
	refreshHeads();
	updateQuickUnlock();
	if (!who)
		return stopTalk();
	c().stop(training);
	child<Label>("labChildName")->setString(who->name);
	showStars(*this, who->rarity);
	showElement(*this, who->faction);
	refreshTalent();
	refreshInteract();
	refreshVitality();
	refreshExp();
	refreshFigure(way);
}

void ChildMainView::refreshTalent()
{
	for (size_t i = 0; i < 3 && selected(); i++)
		childOf<Label>(*child(talentBoxes[i]), "labValue")->setString(std::to_string(selected()->talent[i]));
}

void ChildMainView::refreshInteract()
{
	int state = ChildCtrl::getChildState(*selected());
	child("nodeCulture")->setVisible(state == State::useTrain);
	child("btnGetGift")->setVisible(state == State::useGift);
	child("btnGuardRandom")->setVisible(state == State::useTroops);
	bool isLow = selected()->rarity <= childRead::getLowStar();
	child<Button>("btnGuardRandom")->setLocalTitleText(i18nt(isLow ? 381075 : 381074));
	if (state == State::useGift)
		ZadaDPlayCreatorAnim(
			*this, {.layout = "effect_ui_child_giftLight", .addToObj = child("nodeGetGiftAni"), .addCheck = true, .loop = true});
	if (state == State::useTroops)
		ZadaDPlayCreatorAnim(
			*this, {.layout = "effect_ui_child_guard", .addToObj = child("nodeGuardAni"), .addCheck = true, .loop = true});
}

void ChildMainView::refreshVitality(bool hasFallen)
{
	if (!selected())
		return;
	int points = ctrl<ChildCtrl>().getVitality(*selected());
	bool isQuick = ctrl<ChildCtrl>().quickGrowIsChecked(), isTired = points < 1 && !isQuick;
	vitality_.show(points, hasFallen);
	child("btnCulture")->setVisible(!isTired);
	child("btnSupplement")->setVisible(isTired);
	child("checkmark")->setVisible(isQuick);
	refreshTime();
}

void ChildMainView::refreshTime()
{
	if (!selected())
		return;
	double left = gCdMgr->getCdTime(ChildCtrl::getCDLogicID(*selected()));
	child("nodeTimeCD")->setVisible(left > 0);
	child<Label>("labTimeCD")->setString(ZadaDGetRemainTimeString(left));
}

void ChildMainView::refreshExp()
{
	UIUtil::stopBarChangeAction(growing);
	ChildPtr who = selected();
	shownExp_ = {who->level, who->exp};
	int64_t need = ChildCtrl::getExpNeed(*who);
	setLocalString(child<Label>("labChildExp"), i18nt(381043, {{"num", who->level}}));
	auto bar = child<ProgressBar>("childExpProgressBar");
	bar->loadTexture(need ? "progressbar_line_public_03.png" : "progressbar_line_public_02.png");
	bar->setPercent(need ? 100.0 * double(who->exp) / double(need) : 100);
	setLocalString(child<Label>("labchildExpProgressBar"),
				   need ? i18nt(381053, {{"num1", who->exp}, {"num2", need}}) : i18nt(151011));
}

void ChildMainView::refreshFigure(Way way)
{
	Value look = childRead::getChildImage(selected()->imageID, selected()->phase);
	if (!look)
		return;
	auto dress = [this, look, phase = selected()->phase] {
		constexpr double ofPhase[] = {0.56, 0.58, 0.6, 0.57}; // whoever has grown up still stands below the stars
		gameUnitViewsUtils::updateAvatarPalaceView(*figure_, look["image"].toInt());
		figure_->setExtraScale(ofPhase[std::clamp(phase, 1, 4) - 1]);
		child<Sprite>("bgChildMainView")->setSpriteFrame(look["background"].toText(), false);
		if (speaker_ != speaker()) // else it goes on with what it is saying
			resumeTalk();
	};
	if (way == Way::none)
		dress();
	else
		UIUtil::switchAvatarPalaceViewAni(figure_->getNode(), way == Way::left ? UIUtil::Paging::right : UIUtil::Paging::left, 0,
										  dress); // with the finger
}

void ChildMainView::updateQuickUnlock()
{
	bool isOpen = ctrl<AttributeCtrl>().isUnlock(AttributeTypeEnum::QUICK_TRAIN);
	child("btnRapidCulture")->setVisible(isOpen);
	quickTip_.updataTipShow();
}

// --- talk

void ChildMainView::resumeTalk()
{
	if (!selected() || !node.isShown())
		return;
	gameUnitBaseView::Talk talk{
		.pos = {-40, figure_->getViewBoundingBox().height * 0.9}, .least = 2, .most = 5, .autoPlay = true, .cdTime = 12};
	for (const Value &line : childRead::getChildTalk(selected()->phase, "standBy").items())
		talk.txtList.push_back(i18nt(line));
	talk.bubble.maxW = 190;
	talk.bubble.horizontalPlace = talk.bubble.arrowHDirection = CommonTalkDef::Horizontal::Left;
	figure_->disableClickTalk();
	figure_->enabledClickTalk(talk);
	speaker_ = speaker();
}

void ChildMainView::stopTalk()
{
	speaker_ = {};
	figure_->disableClickTalk();
}

std::pair<int64_t, int> ChildMainView::speaker() const
{
	ChildPtr who = selected();
	return who ? std::pair(who->uniqueID, who->phase) : std::pair<int64_t, int>();
}

void ChildMainView::say(const char *kind)
{
	if (Value line = childRead::getChildTalk(selected()->phase, kind))
		figure_->insertTalk(i18nt(line), 3);
}

// --- taps

void ChildMainView::turn(int by)
{
	int index = curSelect + by;
	if (index >= 1 && index <= ctrl<ChildCtrl>().getChildCount())
		refresh(index, by < 0 ? Way::left : Way::right);
}

void ChildMainView::unlockPlace()
{
	int64_t price = ctrl<ChildCtrl>().getUnlockDiamond();
	ZadaDShowConditionBuyLimit(*this, {.cost = Cost{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, price}.toValue(),
									   .handler = [] { ctrl<ChildCtrl>().reqUnlockBagIndex(); },
									   .msg = i18nt(820001, {{"num", price}})});
}

void ChildMainView::setTrainEnabled(bool enabled)
{
	for (const char *action : actions)
		child<Button>(action)->setTouchEnabled(enabled);
}

void ChildMainView::act()
{
	ChildPtr who = selected();
	if (!who || onAnimation)
		return;
	int state = ChildCtrl::getChildState(*who);
	if (state == State::useTrain)
		train();
	else if (state == State::useGift)
		openGift();
	else if (who->rarity <= childRead::getLowStar())
		children::callTroop(*this, *who, [this] { setTrainEnabled(false); });
	else
		gUIMgr->showBox("TroopRandomView", toRecord(*who));
}

void ChildMainView::openGift()
{
	constexpr double opens = 0.3;
	onAnimation = true;
	ZadaDPlayCreatorAnim(*this,
						 {.layout = "effect_ui_child_giftOpen", .addToObj = child("nodeGetGiftAni"), .isAutoRemove = true});
	node.after(opens, [this] {
		onAnimation = false;
		if (selected())
			gUIMgr->showBox("ChildChooseGiftView", toRecord(*selected()));
	});
}

void ChildMainView::train()
{
	ChildCtrl &children = ctrl<ChildCtrl>();
	int64_t id = selected()->uniqueID;
	if (!children.quickGrowIsChecked()) {
		if (offerVitality())
			return;
		setTrainEnabled(false);
		return children.reqTrainChild(id, false);
	}
	int64_t item = ChildCtrl::getVitalityRecoverItem(), count = ChildCtrl::getQuickGrowCostItemCount(*selected());
	if (!count)
		return children.reqTrainChild(id, true);
	bool isFree = children.quickLvMaxFree();
	showItemCost(*this, {.res = {ResourceTypeEnum::ITEM, item, count},
						 .func =
							 [id, item, count, isFree] {
								 auto &tips = ctrl<InsufficientTipsCtrl>();
								 if (isFree || tips.checkCount(tips.getTipsID(item), count))
									 ctrl<ChildCtrl>().reqTrainChild(id, true);
								 else
									 tips.showInsufficientTips({.nTipsID = tips.getTipsID(item), .minCost = count});
							 },
						 .isFree = isFree,
						 .purpose = i18nt("child_whole_level", {{"name", selected()->name}})});
}

bool ChildMainView::offerVitality()
{
	if (ctrl<ChildCtrl>().getVitality(*selected()) > 0)
		return false;
	if (TapGuard::isOneOfMany()) // who has been teaching until now doesn't know yet that the child is tired
		return true;
	auto &tips = ctrl<InsufficientTipsCtrl>();
	int64_t item = ChildCtrl::getVitalityRecoverItem();
	if (!tips.checkCount(tips.getTipsID(item), 1)) {
		tips.showInsufficientTips(tips.getTipsID(item));
		return true;
	}
	showItemUse(*this, {.itemCfgID = item,
						.btnUseCallback =
							[this](int64_t) {
								ChildPtr who = selected();
								if (who && ctrl<ChildCtrl>().getVitality(*who) >= ChildCtrl::getMaxVitality())
									ZadaDShowMsgTip(i18nt("子嗣精力已满"));
								else if (who)
									ctrl<ChildCtrl>().reqRecoverVitality(who->uniqueID);
							},
						.initSelectMaxNum = 1,
						.isHideNodeChoose = true});
	return true;
}

void ChildMainView::trainAll()
{
	ChildCtrl &children = ctrl<ChildCtrl>();
	auto go = [this] {
		constexpr double pause = 0.2; // a second tap of the same moment does nothing
		child<Button>("btnRapidCulture")->setTouchEnabled(false);
		node.after(pause, [this] { child<Button>("btnRapidCulture")->setTouchEnabled(true); });
		ctrl<ChildCtrl>().reqQuickTrain();
	};
	if (children.canQuickTrain()) {
		if (!children.isShowCheckRapidBox())
			return go();
		showCommonCheckTip(
			*this,
			{.describe = i18nt(381077), .toggleTxt = i18nt(460097), .cancelTxt = i18nt(540008), .callBack = [go](bool isTicked) {
				 if (isTicked)
					 ctrl<ChildCtrl>().setNotShowRapidBox();
				 go();
			 }});
	} else if (selected() && ChildCtrl::getChildState(*selected()) == State::useTroops) {
		ZadaDShowMsgTip(i18nt(381051));
	} else if (!selected() || ChildCtrl::getChildState(*selected()) == State::useGift || !offerVitality()) {
		ZadaDShowMsgTip(i18nt(381052));
	}
}

// --- what has happened

// What was learnt flies into the talents, then the child shows what it makes of it.
Flow<> ChildMainView::playTraining(Context &, Value message)
{
	constexpr double flies = 0.2;
	refreshHeads();
	if (!isSelected(message["child"]))
		co_return;
	for (const Value &gain : message["styleData"].items()) {
		size_t talent = size_t(std::clamp(gain["type"].toInt(), 1, 3)) - 1;
		ZadaDShowFloatTip("+" + gain["value"].toText(), nullptr, {.icon = talentIcons[talent], .scale = 0.6, .offset = {-10, 0}});
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_child_talent", .addToObj = child(talentBoxes[talent]), .isAutoRemove = true});
	}
	refreshTalent();
	growExp(message["oldLevels"][message["child"]["uniqueID"]].toInt(selected()->level));
	co_await g_t::delay(flies);
	send("MESSAGE_PRINCE_CULTUREANIOVER");
	if (isSelected(message["child"]))
		playGrowth(message);
}

void ChildMainView::playGrowth(const Value &message)
{
	bool isGift = message["isGift"].toBool(), isUpLev = message["isUpLev"].toBool();
	refreshInteract();
	if (isGift)
		refreshFigure(Way::none);
	say(isGift ? "growUp" : isUpLev ? "lvUp" : "culture");
	if (isGift || isUpLev) {
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_child_upgrade", .addToObj = child("nodeGrowAni"), .isAutoRemove = true});
		figure_->playAnimFullHappy();
	}
	bool hasGrownUp = ChildCtrl::getChildState(*selected()) == State::useTroops;
	if (isUpLev)
		soundAux->playName(hasGrownUp ? "sound_child_expFull" : "sound_quarters_heirs_upgrade");
	else if (!isGift)
		soundAux->playName("sound_child_addExp");
}

void ChildMainView::growExp(int fromLevel)
{
	ChildPtr who = selected();
	auto [level, exp] = shownExp_;
	bool isKnown = level == fromLevel;
	shownExp_ = {who->level, who->exp};
	UIUtil::playBarChangeAction(
		{.bar = child<ProgressBar>("childExpProgressBar"),
		 .startLevel = fromLevel,
		 .startValue = isKnown ? double(exp) : 0,
		 .toLevel = who->level,
		 .toValue = double(who->exp),
		 .levelValue = [](int of) { return double(ChildCtrl::getExpNeed(of)); },
		 .maxLevel = ChildCtrl::getMaxLevel(),
		 .maxTime = 1.0 / 3},
		[this, shown = fromLevel](double value, double full, int at) mutable {
			if (std::exchange(shown, at) < at)
				ZadaDPlayCreatorAnim(
					*this, {.layout = "effect_ui_child_upgradeBar", .addToObj = child("nodeExpAni"), .isAutoRemove = true});
			setLocalString(child<Label>("labChildExp"), i18nt(381043, {{"num", at}}));
			setLocalString(child<Label>("labchildExpProgressBar"),
						   full > 0 ? i18nt(381053, {{"num1", int64_t(value)}, {"num2", int64_t(full)}}) : i18nt(151011));
		},
		[this] {
			if (selected())
				refreshExp();
		},
		growing);
}

void ChildMainView::showLessons(const Value &message)
{
	if (!selected())
		return ZadaDShowMsgTip(i18nt(381046));
	bool hasLearnt = false;
	std::vector<RapidLessonCell::Record> rows;
	for (const Value &record : message["changedChildren"].items()) {
		Value id = record["uniqueID"];
		hasLearnt |= id == selected()->uniqueID;
		rows.push_back({fromRecord<Child>(record), fromRecord<Child>(message["changedChildrenOldData"][id]),
						bool(message["miracleData"][id])});
		if (Ref<Node> head = getChildHeadNode(ctrl<ChildCtrl>().getChildIndex(id.toWhole())))
			head->as<Head>()->play("effect_ui_child_rapidCultivation");
	}
	refresh(curSelect);
	if (!hasLearnt)
		ZadaDShowMsgTip(i18nt(381046));
	if (rows.empty())
		return;
	CommonListReward::Look look{.title = i18nt(381046), .rowNum = 1, .itemWidth = 580, .itemHeight = 110, .interval = 0};
	look.backHandle = {*this, [] { ZadaDShowKingdomPowerTip({KingdomPowerEnum::CHILD}); }};
	gUIMgr->showBox<CommonListReward>(CommonListReward::Args::of<RapidLessonCell>("nodeChildRapid", rows, look));
}

} // namespace game
