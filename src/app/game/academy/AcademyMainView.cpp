/*
 * Binds the yard's houses, the coach and the buttons for level and seats, then keeps the screen in
 * step with AcademyCtrl. The constructor sets up clicks and map; after that onShow and the
 * listened messages redraw what has changed. Drawing has two halves: updateAcademy writes level
 * and seats, updateTourState writes the coach, and refresh runs both. While a hero is abroad, the
 * countdown on labTime calls showTourTime; updateTourState stops that countdown at each change and
 * starts it again only if the tour still runs.
 */
#include "app/game/academy/AcademyMainView.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/academyRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/academy/AcademyHeroView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mainBars/showPage.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<AcademyMainView> academyMainViewScreen{"AcademyMainView"};
using State = AcademyCtrl::seatState;

AcademyMainView::AcademyMainView(Node &layout) : topBarPanel(layout), tourTime(academyRead::getConfigTourTime())
{
	setTopBarStyle(3, 981056);
	setTopBarResType({ResourceIDEnum::CRYSTAL});
	setLocalString(child<Label>("labCouncil"), i18nt(100059));
	setLocalString(child<Label>("labLibrary"), i18nt(770000));
	setLocalString(child<Label>("labOfficial"), i18nt(770150));

	// The guide flag is written at each click, true or false, so that one left by an earlier guide
	// is overwritten before the page opens.
	bindHouse("btnLibrary", "nodeLibraryTip", gHintType::ACADEMY_LIBRARY, [] {
		// who is led to a book waits for it a few seconds only
		ctrl<AcademyCtrl>().setGuideFlag(gGameGuide->hasGuideOn("AcademyHeroView"));
		UIMgrAux::showPage("AcademyLibraryView");
	});
	bindHouse("btnCouncil", "nodeCouncilTip", gHintType::ACADEMY_COUNCIL,
			  [] { ctrl<SystemJumpCtrl>().enterSystem(SystemDef::SystemID::COUNCIL); });
	bindHouse("btnOfficial", "nodeOfficialTip", gHintType::ACADEMY_MINISTERS, [] { UIMgrAux::showPage("CouncilOverviewView"); });
	// onBtnTourClick plays a sound of its own, one for a refusal and another for success, so the
	// usual click sound is turned off on this button.
	bindHouse("btnTour", "nodeTourTip", gHintType::ACADEMY_TOUR, [this] { onBtnTourClick(); }).enableClickSound(false);

	child<Button>("btnLevel")->setClickCallback([] { gUIMgr->showBox("AcademyBuildPreView"); });
	child<Button>("btnSeats")->setClickCallback([] {
		if (ctrl<AcademyCtrl>().getIsPosLimit()) // else he might go for crystals that buy nothing
			ZadaDShowMsgTip(i18nt(770007));
		else
			gUIMgr->showBox("AcademyExpansionView");
	});

	child("nodeTourAction")->addChild(carriage);
	// Set only once. Nothing runs until updateTourState starts the countdown with the time at
	// which the tour ends.
	labTime->as<TimeText>()->setInfo([this](double remain) { showTourTime(remain); });
	buildMap();
}

// A house and its sign are one. A finger that drags the map may begin on them.
Button &AcademyMainView::bindHouse(const char *name, const char *sign, int hintType, std::function<void()> open)
{
	Ref<Button> button = child<Button>(name);
	Ref<Node> target = child(sign);
	HintButton::extend(button, hintType,
					   hintType == gHintType::ACADEMY_TOUR ? nullptr : target); // the coach has a place of its own
	// The sign may have no button, and then only the house gets the click. Where there are two,
	// both do the same and both move the whole sign.
	for (const Ref<Button> &part : {button, target->find<Button>("btnSign")})
		if (part) {
			part->setClickCallback(open);
			part->setActionTarget(target);
			part->setMovableClickDisabled(true); // one takes the touch where both lie, or both would shrink the sign
		}
	return *button;
}

void AcademyMainView::buildMap()
{
	constexpr double margin = 1000, scale = 0.9, up = 50;
	Ref<Node> content = child("content");
	map.setMap(content, {margin, 0});
	// Centred, then moved by 50: a screen 1000 high and content 1200 high give (1000 - 1200) / 2 +
	// 50 = -50. The height has to be right from the start, because the player can't scroll up or
	// down.
	content->setPositionY((director().screen().size.height - content->getContentSize().height) / 2 + up);
	map.setScrollScale(false);
	map.setContainerScale(scale);
	map.setScrollVertical(false);
	map.setTouchEnabled(true);
	map.focusOn("centerNode");
}

void AcademyMainView::onMessageListener()
{
	listen("MESSAGE_ACADEMY_SHOW", [this] { refresh(); });
	listen("MESSAGE_ACADEMY_NEW_SEAT", [this] { updateAcademy(); });
	listen("MESSAGE_ACADEMY_UP_LEV", [this] {
		updateAcademy();
		if (!gUIMgr->getByName("AcademyLibraryView")) // it tells it by itself
			gUIMgr->showOneByOne("AcademyLevelUpView", UIType::Box);
	});
	listen("MESSAGE_ACADEMY_NEW_DAY", [this] { updateTourState(); });
	// Position 0 is the coach. The library's desks count from 1, and a change there alters nothing
	// that is drawn here.
	listen("MESSAGE_ACADEMY_SEAT_STATE_CHANGE", [this](const Value &message) {
		if (message["pos"] == 0)
			updateTourState();
	});
	listen("MESSAGE_ACADEMY_TOUR", [this] {
		soundAux->playName("sound_search_begin");
		updateTourState();
	});
	// The data is passed on as it came; AcademyTourBackView takes tourOverData and friendList out
	// of it.
	listen("MESSAGE_ACADEMY_TOUR_OVER", [](const Value &message) { gUIMgr->showBox("AcademyTourBackView", message["data"]); });
	listen("MESSAGE_ACADEMY_TOUR_GIFT", [](const Value &message) { showGift(message["data"]); });
}

// The first showing is no special case: each time the yard is redrawn, a waiting offline reward
// gets its box, and the gift data is asked for.
void AcademyMainView::onShow(bool)
{
	refresh();
	if (!ctrl<AcademyCtrl>().getOfflineReward().empty())
		gUIMgr->showOneByOne("AcademyAutoView", UIType::Box);
	ctrl<AcademyCtrl>().reqAcademyGiftData();
}

// It would stand in the way of a guide, and waits until the player comes again.
void AcademyMainView::showGift(const Value &gift)
{
	if (gGameGuide->hasGuide())
		return;
	gUIMgr->showOneByOne("AcademyFriendTourView", UIType::Box, true, gift);
	// Reached only when the box has been asked for. A gift held back by a guide isn't marked as
	// seen.
	ctrl<AcademyCtrl>().setTourGiftSeen();
}

void AcademyMainView::refresh()
{
	updateAcademy();
	updateTourState();
}

void AcademyMainView::updateAcademy()
{
	int owned = ctrl<AcademyCtrl>().getPosNum(), level = ctrl<AcademyCtrl>().getCurrentAcademyLevel();
	setLocalString(child<Label>("labLevel"), i18nt(770104, {{"lv", level}}));
	setLocalString(child<Label>("labSeats"), i18nt(140032, {{"num1", owned}, {"num2", academyRead::getPosLimit(level)}}));
	// The button goes by maxSeat and not by the level's limit. It can still be there when the
	// label reads 4 of 4, as long as maxSeat is higher; the click then tells why no seat can be
	// bought.
	child("btnSeats")->setVisible(owned < AcademyCtrl::maxSeat);
}

// --- the coach

void AcademyMainView::updateTourState()
{
	int state = ctrl<AcademyCtrl>().getTourSeatState();
	bool isEmpty = state == State::empty, isAbroad = state == State::patched, isBack = state == State::complete;
	// Stopped before anything is written: a countdown still running would soon replace the fixed
	// text of a finished tour.
	labTime->as<TimeText>()->stop();
	nodeTourTip->setVisible(isEmpty);
	nodeTour->setVisible(!isEmpty);
	imgComplete->setVisible(isBack);
	nodeTourAni->setVisible(isAbroad);
	carriage->setAnimation(0, isAbroad ? "move" : "idle", true);
	if (isEmpty) {
		// With 3 tours allowed and 1 made, the label gets 2 and 3. The return below keeps the
		// rest, which reads the tour's hero, to a coach that has one.
		int64_t most = ctrl<AcademyCtrl>().getTourCountMax(), left = most - ctrl<AcademyCtrl>().getCurTourCount();
		setLocalString(labTour, i18nt(770151, {{"num1", left}, {"num2", most}}));
		return;
	}
	int avatar = ctrl<heroCtrl>().getHeroAvatarID(ctrl<AcademyCtrl>().getTourData()->heroID);
	imgHero->setSpriteFrame(resourceRead::getAvatarHeadL(avatar), false);
	if (isAbroad) {
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_academy_carriage", .addToObj = nodeTourAni, .addCheck = true, .loop = true});
		labTime->as<TimeText>()->startTimestamp(static_cast<double>(ctrl<AcademyCtrl>().getTourData()->end()));
	} else {
		// No countdown runs for a hero who is back, so the text and the full bar are set by hand.
		setLocalString(labTime, i18nt(770128));
		tourProgressBar->setPercent(100);
	}
}

// The time that is left and "on tour" take turns.
void AcademyMainView::showTourTime(double remain)
{
	constexpr double turn = 5, least = 4;
	// Ten seconds make one round: with 23 left the remainder is 3 and the time is shown, with 27
	// it is 7 and the words are.
	if (std::fmod(remain, 2 * turn) < turn)
		labTime->setString(ZadaDGetRemainTimeString(remain));
	else
		setLocalString(labTime, i18nt(770126));
	// The bar shows what has passed, and at least 4 so that a beginning can be seen. Of 1000
	// seconds, 250 left give 75, while 990 left give 1, which is raised to 4.
	tourProgressBar->setPercent(std::max(least, std::floor(100 * (1 - remain / static_cast<double>(tourTime)))));
}

void AcademyMainView::onBtnTourClick()
{
	AcademyCtrl &academy = ctrl<AcademyCtrl>();
	auto refuse = [](int text) {
		soundAux->playName("sound_common_error");
		ZadaDShowMsgTip(i18nt(text));
	};
	int state = academy.getTourSeatState();
	if (state == State::patched)
		return refuse(770124);
	// This test and the next ask for an empty coach, as they concern a new departure only. A hero
	// who is back can be fetched even when the tours are used up or the alliance has shrunk.
	if (state == State::empty && academy.getTourCountMax() <= academy.getCurTourCount())
		return refuse(332659);
	if (state == State::empty && ctrl<AllianceCtrl>().getMemberCount() < 2)
		return refuse(332661);
	soundAux->playName("sound_common_button");
	// An empty coach needs a hero first, so the choice opens for the tour and not for a desk.
	// Otherwise the request to end the tour goes out at once.
	if (state == State::empty)
		gUIMgr->show<AcademyHeroView>({.seatType = AcademyCtrl::seatType::tour});
	else
		academy.reqAcademyOverAbroad();
}

} // namespace game
