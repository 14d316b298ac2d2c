#include "app/game/academy/AcademyLibraryView.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/academy/AcademyOneTouchView.h"
#include "app/game/academy/quickStudy.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/lists/CommonListReward.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/store.h"
#include "engine/node/Director.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<AcademyLibraryView> academyLibraryViewScreen{"AcademyLibraryView"};

using academy::LibrarySeat;
using State = AcademyCtrl::seatState;

AcademyLibraryView::AcademyLibraryView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, 981005);
	setTopBarResType({ResourceIDEnum::CRYSTAL});
	quickTip.init(i18nt_rich_html(470017), AttributeTypeEnum::QUICK_LEARN);

	btnAddSeat->setClickCallback([this] { buySeat(); });
	btnAddSeat->setActionTarget(child("nodeAddSeat"));
	btnAddSeat->enableClickSound(false);
	child<Button>("btnDetail")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::ACADEMY); });
	btnOneRead->setClickCallback([this] { readAll(); });
	btnOneComplete->setClickCallback([] { ctrl<AcademyCtrl>().reqAcademyQuickEndReadBook(); });
	child<Button>("btnSubscribe")->setClickCallback([this] { askSubscription(); });

	buildRoom();
	initAllSeat();
}

void AcademyLibraryView::buildRoom()
{
	constexpr double margin = 240;
	Ref<Node> content = child("content");
	map.setMap(content, {margin, 0});
	map.setContainerScale(director().screen().size.height / content->getContentSize().height);
	map.setScrollScale(false);
	map.setScrollVertical(false);
	map.setTouchEnabled(true);
	map.focusOn("nodeFocus");
}

// The back row stands behind the front one, and heroes behind their desks.
void AcademyLibraryView::initAllSeat()
{
	for (int pos = 1; pos <= LibrarySeat::count; pos++) {
		bool isFront = LibrarySeat::isFront(pos);
		Ref<Node> desk = loadLayout("AcademyNodeSeat"), hero = loadLayout("AcademyNodeSeatHero");
		child(isFront ? "nodeSeatFront" : "nodeSeatBehind")->addChild(desk, 0, "AcademyNodeSeat" + std::to_string(pos));
		child(isFront ? "nodeHeroFront" : "nodeHeroBehind")->addChild(hero);
		seats_.push_back(desk->as<LibrarySeat>());
		seats_.back()->init(pos, hero);
		auto locked = seats_.back()->child<Button>("btnLocked");
		locked->passDrags(); // the room can be dragged across it
		locked->setClickCallback([this] { buySeat(); });
	}
}

LibrarySeat *AcademyLibraryView::seat(int pos) const
{
	return pos >= 1 && pos <= LibrarySeat::count ? seats_[static_cast<size_t>(pos) - 1] : nullptr;
}

void AcademyLibraryView::onInit(const Args &)
{
	refresh();
}

void AcademyLibraryView::onShow(bool)
{
	if (!ctrl<AcademyCtrl>().getOfflineReward().empty()) // not everybody comes through the academy
		gUIMgr->showOneByOne("AcademyAutoView", UIType::Box);
}

void AcademyLibraryView::onMessageListener()
{
	listen("MESSAGE_ACADEMY_SHOW", [this] { refresh(); });
	listen("MESSAGE_ACADEMY_SEAT_STATE_CHANGE", [this](const Value &message) {
		if (LibrarySeat *changed = seat(message["pos"].toInt())) {
			changed->setSeatState(message["state"].toInt(), true);
			refreshSeatCount();
			updateQuickButtons();
		}
	});
	listen("MESSAGE_ACADEMY_SET_HERO", [this](const Value &message) { playStart(message["academyData"]); });
	listen("MESSAGE_ACADEMY_QUICK_SET", [this](const Value &message) { playStart(message["academyData"]); });
	listen("MESSAGE_ACADEMY_NEW_SEAT", [this] { playNewSeat(); });
	listen("MESSAGE_ACADEMY_GET_AWARD", [this](const Value &message) { playReward(message["academyOverData"]); });
	listen("MESSAGE_ACADEMY_UP_LEV", [] { gUIMgr->showOneByOne("AcademyLevelUpView", UIType::Box); });
	for (const char *changed : {"MESSAGE_ATTRIBUTE_SYSTEM_ATTRIBUTE_CHANGED", "MESSAGE_TRADE_SUBSCRIBE_UPDATE"})
		listen(changed, [this] {
			updateQuickButtons();
			updateSubscribeButton();
		});
}

void AcademyLibraryView::onRestore()
{
	ctrl<AcademyCtrl>().reqAcademyGiftData();
}

void AcademyLibraryView::onDestroy(bool, bool)
{
	ctrl<AcademyCtrl>().setGuideFlag(false);
	map.stop();
}

// --- showing

void AcademyLibraryView::refresh()
{
	constexpr double interval = 0.4;
	refreshSeatCount();
	updateSubscribeButton();
	for (int pos = 1; pos <= LibrarySeat::count; pos++) {
		int state = ctrl<AcademyCtrl>().getSeatState(pos);
		if (state == State::patched)
			seat(pos)->playSeatAni("effect_ui_academy_studing", true);
		seat(pos)->setSeatState(state);
	}
	updateQuickButtons();
	node.unschedule(countdown_);
	countdown_ = node.schedule(
		[this](double) {
			for (LibrarySeat *one : seats_)
				one->refreshTime();
		},
		interval);
}

void AcademyLibraryView::refreshSeatCount()
{
	int owned = ctrl<AcademyCtrl>().getPosNum(), free = ctrl<AcademyCtrl>().getEmptySeatCount();
	setLocalString(child<Label>("labUnlockSeat"), i18nt(770009));
	setLocalString(child<Label>("labSeatNum"), i18nt(140032, {{"num1", free}, {"num2", owned}}));
	for (const Ref<Node> &part : {Ref<Node>(btnAddSeat), child("iconAdd")})
		part->setVisible(owned < AcademyCtrl::maxSeat);
}

void AcademyLibraryView::updateQuickButtons()
{
	bool isOpen = ctrl<AttributeCtrl>().isUnlock(AttributeTypeEnum::QUICK_LEARN),
		 hasOver = ctrl<AcademyCtrl>().getCompleteCount() > 0;
	quickTip.updataTipShow();
	btnOneComplete->setVisible(isOpen && hasOver);
	btnOneRead->setVisible(isOpen && !hasOver);
}

void AcademyLibraryView::updateSubscribeButton()
{
	bool isOpen = ctrl<AttributeCtrl>().isUnlock(AttributeTypeEnum::QUICK_LEARN); // with a subscription
	child("bgBottom")->setVisible(isOpen || !lacksStore(SystemDef::SystemID::SUBSCRIBE));
	setLocalString(child<Label>("labBtnSkinName"), i18nt(770160));
	Ref<Node> icon = child("iconSkin");
	icon->setHsl(0, -100, 0);
	icon->setGray(!isOpen);
}

void AcademyLibraryView::moveToSeat(int pos, bool isAnimation)
{
	map.focusOn("AcademyNodeSeat" + std::to_string(pos), isAnimation);
}

Ref<Button> AcademyLibraryView::getSeatAddBtn(int pos) const
{
	LibrarySeat *found = seat(pos);
	return found ? found->btnAdd : nullptr;
}

Ref<Node> AcademyLibraryView::gameGuide_getTarget(const std::string &item)
{
	if (item != "seat")
		return topBarPanel::gameGuide_getTarget(item);
	std::vector<int> free = ctrl<AcademyCtrl>().getEmptyPos();
	return free.empty() ? Ref<Node>() : Ref<Node>(getSeatAddBtn(free.front()).get());
}

Ref<Button> AcademyLibraryView::getSeatCompleteBtn(int pos) const
{
	LibrarySeat *found = seat(pos);
	return found && found->btnCompleted->isVisible() ? found->btnCompleted : nullptr;
}

// --- what its buttons do

void AcademyLibraryView::readAll()
{
	if (ctrl<AcademyCtrl>().getEmptySeatCount() < 1)
		ZadaDShowMsgTip(i18n(770011));
	else
		gUIMgr->showBox<AcademyOneTouchView>({academy::chooseReaders()});
}

void AcademyLibraryView::buySeat()
{
	constexpr int64_t noPrice = 999999;
	if (ctrl<AcademyCtrl>().getIsPosLimit()) {
		soundAux->playName("sound_common_error");
		ZadaDShowMsgTip(i18n(770007));
		return;
	}
	soundAux->playName("sound_common_button");
	Value row = gConfig->getServerConfig("academy_pos_value", ctrl<AcademyCtrl>().getPosNum() + 1, true);
	int64_t price = row["unlockNeed"].at(1).at(3).toWhole(noPrice);
	ZadaDShowConditionBuyLimit(*this, {.cost = Cost{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, price}.toValue(),
									   .handler = [] { ctrl<AcademyCtrl>().reqAcademyBuyPos(); },
									   .msg = i18nt(820002, {{"num", price}})});
}

void AcademyLibraryView::askSubscription()
{
	if (ctrl<AttributeCtrl>().isUnlock(AttributeTypeEnum::QUICK_LEARN))
		showCommonMsgTip(
			*this,
			{.msg = i18nt(770161), .title = i18nt(770163), .tipType = CommonDef::CommonTipType::Ok, .okTxt = i18nt(160003)});
	else
		showCommonMsgTip(*this, {.msg = i18nt(770162), .title = i18nt(770164), .okTxt = i18nt(770165), .callBack = [] {
									 ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::SUBSCRIBE);
								 }});
}

// --- what has happened

void AcademyLibraryView::playStart(const Value &started)
{
	refreshSeatCount();
	for (const Value &record : started.items())
		if (LibrarySeat *taken = seat(record["posID"].toInt()))
			taken->playStart();
	soundAux->playName("sound_library_study");
}

void AcademyLibraryView::playNewSeat()
{
	int pos = ctrl<AcademyCtrl>().getPosNum();
	moveToSeat(pos, true);
	soundAux->playName("sound_library_added");
	refresh();
	if (LibrarySeat *bought = seat(pos))
		ZadaDPlayCreatorAnim(
			*this, {.layout = "effect_ui_academy_pos_add", .addToObj = bought->child("nodeNewAni"), .isAutoRemove = true});
}

void AcademyLibraryView::playReward(const Value &content)
{
	refreshSeatCount();
	auto over = fromRecord<std::vector<AcademyCtrl::Over>>(content);
	for (auto &one : over)
		if (LibrarySeat *free = seat(one.posID))
			free->playReward();
	academy::rememberReaders(over);
	gUIMgr->showBox<CommonListReward>(CommonListReward::Args::of<academy::RewardCell>(
		"nodeAcademyReward", over, {.rowNum = 2, .itemWidth = 272, .itemHeight = 96}));
}

} // namespace game
