/*
 * Runs one desk of the library: setSeatState turns a state into what is seen, and the buttons send
 * requests, open boxes or make the reader talk. A click doesn't change the seat's state here; the
 * desk shows a new one when setSeatState is called again. init has to come first, because it sets
 * the position by which the seat's data is found and the hero's node that setSeatState shows and
 * hides. Figure, speech bubble and book are made when first needed and then kept.
 */
#include "app/game/academy/LibrarySeat.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/academyRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/academy/AcademyHeroView.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/ItemBuyTip.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

namespace game::academy {

using State = AcademyCtrl::seatState;

namespace {

// From the middle outwards, as seats are bought; from the middle of the room.
struct SeatPlace {
	double x;
	bool isFront;
};
// Seat 1 is at index 0, so a position must lie within 1 to 10. Seats 1 and 2 stand in the front
// row on either side of the middle, 3 and 4 behind them, and 9 and 10 at the far ends.
constexpr SeatPlace places[] = {{-131, true}, {164, true},   {-114, false}, {138, false}, {-526, true},
								{522, true},  {-415, false}, {434, false},  {-823, true}, {814, true}};
constexpr double frontY = -260, backY = 108;
constexpr Point behindDesk{15, 39};

// Each name serves twice, as the layout of the effect and as the child that holds it, so the two
// must stay the same.
constexpr const char *starting = "effect_ui_academy_strat_study", *studying = "effect_ui_academy_studing",
					 *complete = "effect_ui_academy_complete", *reward = "effect_ui_academy_knowage_rward";

} // namespace

bool LibrarySeat::isFront(int pos)
{
	return places[pos - 1].isFront;
}

LibrarySeat::LibrarySeat(Node &seat) : View(seat), readingTime(academyRead::getAcademyTime())
{
	node.setCascadeOpacityEnabled(true);
	btnAdd->setClickCallback([this] { chooseHero(); });
	btnHero->setClickCallback([this] { talk(); });
	btnHero->enableClickSound(false);
	btnCompleted->setClickCallback([this] {
		// Hidden before the request goes out, so that a second tap can't ask for the same book
		// again. The next setSeatState decides whether it comes back.
		btnCompleted->setVisible(false);
		ctrl<AcademyCtrl>().reqAcademyEndReadBook(pos_);
	});
	for (auto &button : {btnAdd, btnHero, btnCompleted}) { // the room can be dragged across them
		button->passDrags();
	}
	child<Button>("btnSpeedup")->setClickCallback([this] { finishAtOnce(); });
	child<Button>("btnCancel")->setClickCallback([this] { cancel(); });
	ZadaDShowCountDownIconAni(child("iconTime"));
}

void LibrarySeat::init(int pos, const Ref<Node> &heroNode)
{
	pos_ = pos;
	heroNode_ = heroNode;
	imgHero_ = childOf<Node>(*heroNode, "imgHero");
	node.setPosition(places[pos - 1].x, isFront(pos) ? frontY : backY);
	// Reckoned from the desk, which must have its place by now: for seat 1 the desk is at (-131,
	// -260) and the hero at (-116, -221).
	heroNode->setPosition(node.getPosition() + behindDesk);
}

// --- what it shows

void LibrarySeat::setSeatState(int state, bool isStateChange)
{
	bool isReading = state == State::patched, isOver = state == State::complete;
	if (isStateChange && question_) // whether to end a reading that has just ended
		question_->closePanel();
	node.setVisible(true);
	deskObject->setVisible(state == State::locked);
	iconBook->setVisible(isReading || isOver);
	heroNode_->setVisible(isReading || isOver);
	nodeProgress->setVisible(isReading);
	btnHero->setVisible(isReading);
	btnAdd->setVisible(state == State::empty);
	btnCompleted->setVisible(isOver);
	// There is no book before the first reading. Later readings show and hide the same one.
	if (book_)
		book_->setVisible(isReading);
	if (isReading || isOver)
		showHero();
	if (isReading) {
		stopSeatAni(complete);
		if (!book_) {
			book_ = make<Skeleton>("spineEffect/action_ui_academy_book.skel");
			book_->setPosition(iconBook->getContentSize().width / 2, 0);
			book_->setAnimation(0, "idle", true);
			iconBook->addChild(book_);
		}
		refreshTime();
		return;
	}
	// The studying loop is only stopped here; playStart begins it once its opening effect is over.
	stopSeatAni(studying);
	if (!isOver) {
		stopSeatAni(complete);
		return;
	}
	playSeatAni(complete, true);
	// A desk that is merely redrawn as complete stays silent.
	if (isStateChange)
		soundAux->playName("sound_library_finish");
}

void LibrarySeat::showHero()
{
	auto seat = ctrl<AcademyCtrl>().getSeatData(pos_);
	if (!seat)
		return;
	// imgHero only marks the place: the figure takes over its position and scale, and it is
	// hidden. Later readers get the same figure with another look.
	if (!avatar_) {
		avatar_ = gameUnitViewsUtils::createAvatarPalaceView();
		avatar_->setIsFadeInShowAvatar(true);
		avatar_->setPlaySpeed(0); // who reads sits still
		avatar_->node.setPosition(imgHero_->getPosition());
		avatar_->node.setScale(imgHero_->getScale());
		imgHero_->getParent()->addChild(avatar_->getNode());
		imgHero_->setVisible(false);
	}
	gameUnitViewsUtils::updateAvatarPalaceView(*avatar_, ctrl<heroCtrl>().getHeroAvatarID(seat->heroID));
}

void LibrarySeat::talk()
{
	constexpr double seconds = 2, margin = 8;
	constexpr int tag = 1;
	if (!talk_) {
		talk_ = CommonTalk::create();
		child("nodeTalk")->addChild(Ref<Node>(&talk_->node));
	}
	talk_->node.setVisible(true);
	// The last talk may have moved the bubble to the other side, and the measuring below has to
	// start from the usual place.
	talk_->node.setPositionX(0);
	CommonTalk::Line line{.txt = i18nt(770154)};
	talk_->updateView(line);
	// beyond the screen's edge nobody could read it: then it stands at the reader's other side
	double width = talk_->getTalkSize().width, side = VellDFIsRA() ? -1 : 1, end = talk_->node.toWorld({side * width, 0}).x;
	if (end < margin || end > director().scene().getContentSize().width - margin) {
		// With nodeTalk at 40, a width of 200 and side 1 this gives -80 - 200 = -280. Seen from
		// nodeTalk's parent, that is -240, the mirror image of the bubble's old end at 240.
		talk_->node.setPositionX(-2 * child("nodeTalk")->getPositionX() - side * width);
		line.horizontalPlace = CommonTalk::Horizontal::Left;
		talk_->updateView(line);
	}
	// A tap within the two seconds starts them anew; the old action would hide the bubble too
	// early.
	talk_->node.stopActionByTag(tag);
	talk_->node.run(sequence({delay(seconds), hide()}), tag);
}

void LibrarySeat::refreshTime()
{
	constexpr double least = 2;
	// Does nothing unless somebody reads, so it can be called whatever the desk's state is.
	if (ctrl<AcademyCtrl>().getSeatState(pos_) != State::patched)
		return;
	auto remain = static_cast<double>(ctrl<AcademyCtrl>().getRemainTime(pos_)), whole = static_cast<double>(readingTime);
	labTime->setString(ZadaDGetRemainTimeString(remain));
	// A book of 100 seconds with 75 left gives 25; with 99 left it gives 1, which is raised to 2.
	progressBarTime->setPercent(std::max(least, std::floor((whole - remain) / whole * 100)));
}

// --- effects

void LibrarySeat::playSeatAni(const std::string &aniName, bool loop, std::function<void()> handler)
{
	Ref<Node> holder = child(aniName);
	holder->setVisible(true);
	// An effect that plays once is removed at its end; its holder is hidden before the handler
	// runs, so the handler can show the next effect. A loop isn't removed and stays until
	// stopSeatAni hides its holder.
	ZadaDPlayCreatorAnim(*this, {.layout = aniName,
								 .addToObj = holder,
								 .addCheck = true,
								 .loop = loop,
								 .isAutoRemove = !loop,
								 .onAutoRemoveHandle = [holder, handler] {
									 holder->setVisible(false);
									 if (handler)
										 handler();
								 }});
}

void LibrarySeat::stopSeatAni(const std::string &aniName)
{
	child(aniName)->setVisible(false);
}

void LibrarySeat::playStart()
{
	playSeatAni(starting, false, [this] {
		// Asked only when the effect has ended, as the reading may have been finished or cancelled
		// in the meantime.
		if (ctrl<AcademyCtrl>().getSeatState(pos_) == State::patched)
			playSeatAni(studying, true);
	});
}

void LibrarySeat::playReward()
{
	stopSeatAni(complete);
	playSeatAni(reward, false);
}

// --- what its buttons ask for

void LibrarySeat::chooseHero() const
{
	if (ctrl<AcademyCtrl>().getSeatState(pos_) == State::empty)
		gUIMgr->show<AcademyHeroView>({.pos = pos_});
}

void LibrarySeat::finishAtOnce()
{
	// Parts of an hour are paid in part, and only the price is rounded up. At 10 crystals an hour,
	// 5400 seconds are 1.5 hours and cost 15, while 100 seconds come to about 0.28 and cost 1.
	double hours = static_cast<double>(ctrl<AcademyCtrl>().getRemainTime(pos_)) / 3600;
	auto price = static_cast<int64_t>(std::ceil(hours * static_cast<double>(academyRead::getStudyHourNeed())));
	ZadaDShowConditionBuyLimit(*this, {.cost = Cost{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, price}.toValue(),
									   .handler = [pos = pos_] { ctrl<AcademyCtrl>().reqAcademyPromptlyOver(pos); },
									   .titleID = 770148,
									   .msg = i18nt(770149, {{"num", price}})});
	// The box can be looked up only after it has been opened. It is kept so that setSeatState can
	// close it if the reading ends first.
	question_ = gUIMgr->get<ItemBuyTip>();
}

void LibrarySeat::cancel()
{
	// The click only asks; the request is sent from the callback. This box is kept for
	// setSeatState too.
	question_ = showCommonMsgTip(
		*this,
		{.msg = i18nt(770158), .title = i18nt(140081), .okTxt = i18nt(160003), .cancelTxt = i18nt(160004), .callBack = [this] {
			 ctrl<AcademyCtrl>().requestAcademyCancelRead(pos_);
		 }});
}

} // namespace game::academy
