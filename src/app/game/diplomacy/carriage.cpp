/*
 * Draws one carriage and turns taps on it into boxes or a lock tip. updateQueue() reads the queue
 * and status from DiplomacyCtrl, has updateStatus() switch the nodes, and keeps the length and end
 * of a running journey. updateTime() counts down from those two and goes back to updateQueue()
 * when the time is up, to fetch the new status. init() must come first, because it sets the queue
 * index that the lookups use.
 */
#include "app/game/diplomacy/carriage.h"

#include "app/common/ShaderUtil.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/util/nodes.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game::diplomacy {

using Status = DiplomacyCtrl::DiplomacyStatus;

diplomacyCarriageItem::diplomacyCarriageItem(Node &place) : View(place)
{
	child<Button>("btnChooseHero")->setClickCallback([this] { btnChooseHero_onClick(); });
	child<Button>("btnSpeedUp")->setClickCallback([this] { btnSpeedUp_onClick(); });
	child<Button>("btnOpenRwd")->setClickCallback([this] { btnOpenRwd_onClick(); });
	util::addTouch(*child("bgCarriage"), [this](Node &, TouchPhase phase, Point) {
		// status_ is the status last drawn, so the tip fits what he sees. Other statuses have
		// their own buttons.
		if (phase == TouchPhase::ended && status_ == Status::LOCK)
			ctrl<SystemUnlockCtrl>().tipSysLock(DiplomacyCtrl::getPost(queueIndex_));
	});
}

void diplomacyCarriageItem::init(int queueIndex)
{
	queueIndex_ = queueIndex;
	updateQueue();
}

void diplomacyCarriageItem::updateQueue()
{
	// Both are cleared first, so that updateTime() does nothing unless a journey is found below.
	timeNeed_ = 0;
	end_ = 0;
	auto &carriages = ctrl<DiplomacyCtrl>();
	auto queue = carriages.getDiplomacyQueue(queueIndex_);
	int status = carriages.getDiplomacyQueueStatus(queueIndex_);
	// Done before the queue is tested, so a carriage without a queue still shows its status.
	updateStatus(status);
	if (!queue)
		return;
	Value tribute = queue->getCfg();
	bool isKnown = status >= Status::READY; // what comes next isn't told while it rests
	child("nodeStar")->as<heroStarItem>()->init({.starNum = isKnown ? tribute["tributeStar"].toInt() : 0, .forceDoLayout = true});
	// Without a hero the old portrait stays in the sprite, but updateStatus() hides it below
	// DISPATCH.
	if (queue->heroID)
		child<Sprite>("iconHeroHead")
			->setSpriteFrame(resourceRead::getAvatarHeadL(ctrl<heroCtrl>().getHeroAvatarID(queue->heroID)), false);
	if (status == Status::DISPATCH) {
		timeNeed_ = tribute["timeNeed"].toReal();
		end_ = queue->endTimeStamp;
		// Draws the countdown at once instead of at the next tick of the screen's timer.
		updateTime();
	}
}

void diplomacyCarriageItem::updateStatus(int status)
{
	static constexpr std::pair<int, const char *> nodes[] = {{Status::LOCK, "nodeLock"},
															 {Status::IDLE, "nodeRest"},
															 {Status::READY, "nodePrepare"},
															 {Status::DISPATCH, "nodeIng"},
															 {Status::BACK, "nodeComeBack"}};
	for (auto [of, name] : nodes)
		child(name)->setVisible(of == status);
	// These comparisons need the statuses numbered in the order of a journey: READY below
	// DISPATCH, and DISPATCH below BACK.
	child("bgStar")->setVisible(status >= Status::READY);
	child("frameHeroHead")->setVisible(status >= Status::READY);
	child("iconHeroHead")->setVisible(status >= Status::DISPATCH);
	child("iconCarriageBack")->setVisible(status >= Status::BACK);
	child("iconNone")->setVisible(status < Status::DISPATCH);
	setLocalString(child<Label>("stateTxt"), status == Status::DISPATCH ? i18nt(470009)
											 : status == Status::BACK   ? i18nt(470010)
																		: Value(""));
	ZadaDSetGray(*child("bgCarriage"), status == Status::LOCK, true);
	if (status == Status::LOCK)
		setLocalString(child<Label>("labLock"), ctrl<SystemUnlockCtrl>().getUnlockDesc(DiplomacyCtrl::getPost(queueIndex_)));
	status_ = status;
	Ref<Node> rest = child("nodeRest");
	// Updates come again and again, so the earlier loop is stopped before another starts, and a
	// carriage that no longer rests keeps none running.
	rest->stopAllActions();
	if (rest->isVisible())
		ZadaDPlayCreatorAnim(*this, {.target = Ref<Node>(&node),
									 .animNodeName = "nodeRest",
									 .animName = "Rest" + std::to_string(queueIndex_),
									 .loop = true});
	// Sent at each update that finds the carriage back, not just when it changes, so listeners
	// must put up with repeats.
	if (status == Status::BACK)
		send("MESSAGE_DIPLOMACY_STATUS_BACK");
}

bool diplomacyCarriageItem::updateTime()
{
	// Not on the road. The second test also keeps the division below from a zero length.
	if (!end_ || timeNeed_ <= 0)
		return false;
	double left = double(std::max<int64_t>(0, end_ - ctrl<TimeCtrl>().getServerTime()));
	// The bar shows what is left: with 900 of 3600 seconds to go it stands at 25.
	child<ProgressBar>("diplomacyProgressBar")->setPercent(100 * left / timeNeed_);
	child<Label>("txtTime")->setString(ZadaDGetRemainTimeString(left));
	if (left <= 0)
		updateQueue();
	return left > 0;
}

void diplomacyCarriageItem::btnChooseHero_onClick()
{
	// The post that decides the lock is also the occupation the hero is chosen by.
	gUIMgr->show("ChooseMinister", Value::table({{"occupation", DiplomacyCtrl::getPost(queueIndex_)}}));
}

void diplomacyCarriageItem::btnSpeedUp_onClick()
{
	gUIMgr->showBox("DiplomacySpeedUpView", Value::table({{"queueIndex", queueIndex_}}));
}

void diplomacyCarriageItem::btnOpenRwd_onClick()
{
	gUIMgr->showBox("BoxOpenView", Value::table({{"queueIndex", queueIndex_}}));
}

} // namespace game::diplomacy
