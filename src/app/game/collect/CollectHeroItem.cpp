/*
 * Shows the figure that stands for the income and lets swipes or arrows move between its kinds.
 * Two slots share the work: one stands in the middle, the other waits at the edge, and middle_
 * tells which is which. A step goes through switchPageLogic to the screen's handler or straight to
 * updateHero, which finds the figure, places it through show and then starts its talk or the
 * soldiers' chat. The nodes on the screen itself are connected by build; until then updateHero
 * works but leaves the dispatch effect alone. A drag moves the whole strip, and show hands that
 * shift over to the slots.
 */
#include "app/game/collect/CollectHeroItem.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/dispatchRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/CollectConfig.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

#include <cmath>

namespace game {

constexpr int house = SystemDef::SystemID::COLLECT;

CollectHeroItem::CollectHeroItem(Node &strip) : View(strip)
{
	rest_ = nodeHero->getPosition();
	Size screen = director().screen().size;
	// Screens narrower in proportion than 640 to 1136 get figures larger by 0.08.
	bool isTall = screen.width / screen.height < 640.0 / 1136;
	for (size_t i = 0; i < slots_.size(); i++) {
		Slot &slot = slots_[i];
		// Slot 0 starts in the middle and slot 1 at the edge; after a slide the roles are
		// reversed, so later code should use middle() and edge() rather than an index.
		slot.node = child(i ? "nodeHeroAction" : "nodeHeroItem");
		slot.nodeHeroDress = childOf<Node>(*slot.node, "nodeHeroDress");
		slot.nodeHeroNull = childOf<Node>(*slot.node, "nodeHeroNull");
		slot.btnReport = childOf<Button>(*slot.node, "btn_report");
		slot.btnReport->setClickCallback([] { gUIMgr->showBox("CollectDetailView"); });
		auto shine = ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_report_01", .addToObj = slot.btnReport, .loop = true});
		shine.node->setPosition(slot.btnReport->getContentSize().width / 2, slot.btnReport->getContentSize().height / 2);
		Ref<Node> image = childOf<Node>(*slot.node, "imgHero"); // only tells where the figure stands, and how large
		image->setVisible(false);
		slot.avatar = gameUnitViewsUtils::createAvatarPalaceView();
		slot.avatar->setExtraScale(image->getScale() + (isTall ? 0.08 : 0));
		slot.avatar->getNode()->setPosition(image->getPositionX(), image->box().y);
		slot.avatar->enabledClickAnim(true, [avatar = slot.avatar.get()] { avatar->playAnimFullHappy(); });
		slot.avatar->setIsFadeInShowAvatar(true);
		slot.nodeHeroDress->addChild(slot.avatar->getNode());
	}
	Ref<Node> image = childOf<Node>(*slots_[0].node, "imgHero");
	// Half the screen plus half the picture as drawn, enough to carry a centred figure fully out
	// of sight: a 640 wide screen and a 200 wide picture give 320 + 100 = 420.
	double side = screen.width / 2 + image->getContentSize().width * image->getScaleX() / 2;
	Point at = slots_[0].node->getPosition();
	places_ = {Point{at.x - side, at.y}, at, Point{at.x + side, at.y}};
	slots_[1].node->setVisible(false);
	btnReplaceHero->addTouchEventListener([this](Widget &area, TouchPhase phase) { onTouch(area, phase); });
	btnReplaceHero->setVisible(false);
}

void CollectHeroItem::build(const Node &screen)
{
	effect_ = childOf<Node>(screen, "nodeDispatchEffect");
	for (bool isRight : {false, true}) {
		auto arrow = childOf<Button>(screen, isRight ? "btnRight" : "btnLeft");
		arrow->setVisible(false);
		// At either end getNextPageType gives 0, which switchPageLogic ignores, so the arrow needs
		// no check of its own.
		arrow->setClickCallback([this, isRight] { switchPageLogic(getNextPageType(isRight)); });
	}
	childOf<Button>(*effect_, "btnDispatch")->setClickCallback([] {
		gUIMgr->showBox("CouncilAttributeBonusView", Value::table({{"systemID", house}}));
	});
}

// --- who is shown

int CollectHeroItem::resolveAvatar()
{
	auto &dispatch = ctrl<DispatchCtrl>();
	int place = dispatch.getRepresentDispatchType(house);
	int hero = place ? dispatch.getDispatchHero(place) : 0;
	// Without a hero the configured minister stands in. If that is 0 too, the result is 0 and the
	// callers show the soldiers.
	return hero ? ctrl<heroCtrl>().getHeroAvatarID(hero) : dispatchDefaultConfigRead::getCfg(house)["defaultMinister"].toInt();
}

void CollectHeroItem::updateHero(int type)
{
	// The order matters: show compares the new type_ with the old typeShown_ to choose whether and
	// where to slide, so typeShown_ follows afterwards. Talk has to come after show, which may
	// have exchanged the slots.
	type_ = type;
	int avatar = resolveAvatar();
	nodeTip->setVisible(avatar != 0);
	auto *soldiers = nodeSoldierTip->as<CollectSoldierChat>();
	if (avatar)
		soldiers->hide();
	show(avatar);
	if (avatar)
		talk();
	else
		soldiers->show(type);
	typeShown_ = type;
	setDispatchEffect();
	constexpr double lower = 15; // the usual minister, than a hero who has been sent
	double feet = childOf<Node>(*middle().node, "imgHero")->box().y;
	// Counted from the placeholder's lower edge and not from the current height, so repeated
	// updates do not push the figure further down.
	middle().avatar->getNode()->setPositionY(feet - (ctrl<CollectCtrl>().getDispatchHero(CollectionTypeEnum::TAX) ? 0 : lower));
}

void CollectHeroItem::load(const Slot &slot, int avatar)
{
	slot.node->setVisible(true);
	slot.nodeHeroDress->setVisible(avatar != 0);
	slot.nodeHeroNull->setVisible(!avatar);
	// The figure is rebuilt just when it differs from the one this slot already holds.
	if (avatar && avatar != slot.avatar->getAvatarID())
		gameUnitViewsUtils::updateAvatarPalaceView(*slot.avatar, avatar);
}

// A figure that is shown is changed where it stands; soldiers leave to one side while the next ones come.
void CollectHeroItem::show(int avatar)
{
	// Tests the figure shown so far, not the new one. This path leaves the strip's position alone,
	// so after a drag onTouch has to bring it back.
	if (avatar_) {
		avatar_ = avatar;
		return load(middle(), avatar);
	}
	// The strip's shift is remembered before the strip is put back, and added to both slots below.
	// The figures therefore go on from where the finger left them: a strip dragged by 60 returns
	// to rest while the slots start 60 further right.
	double offset = nodeHero->getPositionX() - rest_.x;
	nodeHero->stopAllActions();
	nodeHero->setPosition(rest_);
	for (const Slot &slot : slots_)
		slot.node->stopAllActions();
	edge().node->setVisible(false);
	// On the first call typeShown_ is 0, so the figure is simply loaded in the middle without a
	// slide.
	if (typeShown_ && typeShown_ != type_) {
		constexpr double seconds = 0.5;
		// With a shift of DragDistance or more, the drag has already filled the edge slot in
		// onTouch. Arrows and small shifts arrive here with it not yet prepared.
		if (std::abs(offset) < CollectConfig::DragDistance)
			load(edge(), avatar);
		edge().node->setVisible(true);
		// A higher kind comes in from the right and pushes the old one out to the left; a lower
		// kind does the reverse.
		bool isRight = type_ > typeShown_;
		middle().node->setPosition(places_[1].x + offset, places_[1].y);
		edge().node->setPosition(places_[isRight ? 2 : 0].x + offset, places_[1].y);
		middle().node->run(eased(moveTo(seconds, places_[isRight ? 0 : 2]), "EaseExponentialOut"));
		edge().node->run(eased(moveTo(seconds, places_[1]), "EaseExponentialOut"));
		// The roles change after both movements have been started, since middle() and edge() above
		// must still mean the old and the new slot.
		middle_ = 1 - middle_;
	} else {
		load(middle(), avatar);
	}
	avatar_ = avatar;
}

void CollectHeroItem::talk()
{
	Value row = dispatchDefaultConfigRead::getCfg(house);
	bool hasHero = ctrl<CollectCtrl>().getDispatchHero(CollectionTypeEnum::TAX) != 0;
	std::vector<Value> texts;
	// A hero has a list of lines; the minister's single line is wrapped in a list so that both
	// take the same path.
	for (const Value &text : (hasHero ? row["normalText"] : Value::list({row["incomeTypeText"]})).items())
		texts.push_back(i18nt(text));
	// The edge slot may have been the middle one before a slide, and would otherwise keep on
	// talking.
	edge().avatar->disableClickTalk();
	if (texts.empty())
		return middle().avatar->disableClickTalk();
	bool isSingle = texts.size() == 1;
	middle().avatar->enabledClickTalk({.txtList = std::move(texts),
									   .pos = {nodeTip->getPositionX() * (VellDFIsRA() ? -1 : 1), nodeTip->getPositionY()},
									   .least = 5,
									   .most = 7,
									   .autoPlay = !isSingle,
									   .bubble = {.maxW = 220, .horizontalPlace = CommonTalk::Horizontal::Left}});
	// A single line does not play by itself, so it is brought up once here.
	if (isSingle)
		middle().avatar->showTalk();
}

void CollectHeroItem::setDispatchEffect()
{
	// Before build there is no node to fill.
	if (!effect_)
		return;
	auto &dispatch = ctrl<DispatchCtrl>();
	int adds = dispatch.getPlaceShare(dispatch.getRepresentDispatchType(house)); // each hero helps one kind of income only
	bool isOpen = ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::COUNCIL);
	childOf<Node>(*effect_, "btnDispatch")->setVisible(isOpen);
	if (!isOpen)
		return;
	setLocalString(childOf<Label>(*effect_, "labDispatch"), i18nt("dispatch_effect", {{"num", adds}}));
	if (ctrl<CollectCtrl>().getDispatchHero(CollectionTypeEnum::TAX))
		ZadaDPlayCreatorAnim(*this, {.layout = "dispatchEffect",
									 .addToObj = childOf<Node>(*effect_, "nodeShine"),
									 .addCheck = true,
									 .isAutoRemove = true});
}

void CollectHeroItem::showHeroViewAni()
{
	constexpr double seconds = 0.3, rises = 3;
	Ref<Node> all = child("nodeHeroView");
	all->setCascadeOpacityEnabledEx(true);
	all->setOpacity(0);
	// Starts 3 points lower, so that the relative move up ends at the original height.
	all->setPositionY(all->getPositionY() - rises);
	all->run(together({fadeIn(seconds), eased(moveBy(seconds, {0, rises}), "EaseCubicActionInOut")}));
}

// --- stepping between the kinds of income

int CollectHeroItem::getNextPageType(bool isRight) const
{
	int next = type_ + (isRight ? 1 : -1);
	// Relies on the kinds being consecutive numbers and on 0 not being one of them.
	return next >= CollectionTypeEnum::TAX && next <= CollectionTypeEnum::TRAIN ? next : 0;
}

bool CollectHeroItem::isCanSwitchNextPage(bool isRight) const
{
	int next = getNextPageType(isRight);
	return next && ctrl<CollectCtrl>().isUnlockByType(next).isOpen;
}

void CollectHeroItem::switchPageLogic(int type)
{
	if (!type || type == type_ || !ctrl<CollectCtrl>().isUnlockByType(type).isOpen)
		return;
	// With a handler set, nothing changes here: the screen is told the kind, and the figure
	// follows once updateHero is called. Without one the figure changes directly.
	if (switch_)
		switch_(type);
	else
		updateHero(type);
}

void CollectHeroItem::onTouch(Widget &area, TouchPhase phase)
{
	constexpr double still = 10;
	Point from = area.getTouchBeganPosition(),
		  to = phase == TouchPhase::moved ? area.getTouchMovePosition() : area.getTouchEndPosition();
	double delta = to.x - from.x;
	switch (phase) {
	case TouchPhase::began:
		isDragged_ = false;
		dragged_ = 0;
		break;
	case TouchPhase::moved: {
		// Once set, this stays set until the next touch begins, so a finger that returns to its
		// start does not count as a tap. The distance counts in both directions: 6 across and 9 up
		// make about 10.8, which is above 10.
		isDragged_ |= std::hypot(delta, to.y - from.y) > still;
		if (!isDragged_)
			break;
		int side = delta > 0 ? 1 : -1; // to the right it reveals the one before
		// Fills the edge slot when the drag first turns to a side, not on each movement. Dragging
		// left asks for the next kind and places the slot on the right, places_[2].
		if (side != dragged_ && isCanSwitchNextPage(side < 0)) {
			dragged_ = side;
			edge().node->setPosition(places_[side > 0 ? 0 : 2]);
			load(edge(), resolveAvatar());
		}
		// The strip follows the finger even when there is no kind to step to; letting go then
		// takes it back.
		nodeHero->setPositionX(rest_.x + delta);
		break;
	}
	case TouchPhase::ended:
		// A tap counts just while nobody is shown; with a figure in place it does nothing here.
		if (!isDragged_ && !avatar_)
			gUIMgr->show("ChooseMinister",
						 Value::table({{"occupation", CollectConfig::HeroOccupationCfg(CollectionTypeEnum::TAX)},
									   {"dispatchHero", ctrl<CollectCtrl>().getDispatchHero(CollectionTypeEnum::TAX)}}));
		if (std::abs(delta) >= CollectConfig::DragDistance && isCanSwitchNextPage(delta < 0))
			switchPageLogic(getNextPageType(delta < 0));
		// Checked after the switch, because a slide has already put the strip at rest, and a
		// second movement is then not needed.
		if (nodeHero->getPositionX() != rest_.x)
			returnToRest();
		if (isDragged_ && avatar_)
			talk();
		break;
	// A cancelled touch takes the strip back without stepping, however far it was dragged.
	case TouchPhase::cancelled:
		returnToRest();
		if (isDragged_ && avatar_)
			talk();
		break;
	}
}

void CollectHeroItem::returnToRest()
{
	nodeHero->run(eased(moveTo(0.3, rest_), "EaseExponentialOut"));
}

} // namespace game
