/*
 * Turns touches on a widget into taps or long presses and hands both to a single callback. The
 * listener looks at isLongTouch_ on each event: onTouch() judges taps by how far the finger moved,
 * onPress() by whether a delayed action fired before the release. setLongHandle() and
 * setItemInfo() switch to the second way, and nothing here switches back. An item's ID makes a
 * long press show a tip instead of calling the callback.
 */
#include "app/game/commonView/controls/commonBtnInstance.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/read/skinRead.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

constexpr double longPressTime = 0.4, moveTolerance = 8;
constexpr int longPressTag = 100, pressLookTag = 200;

} // namespace

commonBtnInstance::commonBtnInstance(Node &on) : View(on), scale_(on.getScale())
{
	if (auto button = dynamic_cast<Button *>(&node))
		button->enableClickSound(false); // it is heard from here
	widget().setTouchEnabled(true);
	widget().addTouchEventListener([this](Widget &, TouchPhase phase) { isLongTouch_ ? onPress(phase) : onTouch(phase); });
}

void commonBtnInstance::setHandle(Handle handle)
{
	handle_ = std::move(handle);
	// In long-press mode this lets short presses through to the callback as well.
	isSpecialEvent_ = true;
}

void commonBtnInstance::setLongHandle(Handle handle)
{
	handle_ = std::move(handle);
	isLongTouch_ = true;
}

void commonBtnInstance::setItemInfo(const Ref<Node> &parent, int64_t itemID, int64_t itemCount)
{
	itemID_ = itemID;
	itemCount_ = itemCount;
	isLongTouch_ = true;
	tipParent_ = parent;
}

void commonBtnInstance::openClickActSwitch(const Ref<Action> &customAct)
{
	isClickAct_ = true;
	// Without an action, one given earlier stays in use.
	if (customAct)
		customAct_ = customAct;
	// The button's own click action would otherwise run along with the one from here.
	if (auto button = dynamic_cast<Button *>(&node))
		button->enableClickAction(false);
}

void commonBtnInstance::testClick()
{
	if (isLongTouch_)
		onPress(TouchPhase::ended);
	else
		onTap(true);
}

bool commonBtnInstance::isInView(Point world) const
{
	if (!scroll_ || scroll_->hits(world))
		return true;
	log("node is not on view");
	return false;
}

// --- taps

void commonBtnInstance::onTouch(TouchPhase phase)
{
	if (phase == TouchPhase::began) {
		hasMoved_ = false;
		if (isClickAct_)
			runCustomAct();
	} else if (phase == TouchPhase::moved) {
		// Once over the tolerance it stays set, so a finger that comes back to where it began
		// still makes no tap.
		hasMoved_ |= (widget().getTouchMovePosition() - widget().getTouchBeganPosition()).length() > moveTolerance;
	} else if (phase == TouchPhase::cancelled) {
		hasMoved_ = false;
	} else {
		onTap(false);
	}
}

void commonBtnInstance::onTap(bool isSimulated)
{
	if (!isSimulated && !isInView(widget().getTouchEndPosition()))
		return;
	// The exchange stands first so that the flag is cleared even where movement is ignored.
	if (std::exchange(hasMoved_, false) && !ignoresMove_)
		return;
	if (!isSimulated)
		playSound();
	tell(TouchPhase::ended);
}

// Always from the scale of rest, so that quick taps don't make it grow.
void commonBtnInstance::runCustomAct()
{
	node.stopActionByTag(pressLookTag);
	node.setScale(scale_);
	Ref<Action> usual =
		sequence({eased(scaleTo(1 / 6.0, scale_ + 0.1), Easing::backOut()), eased(scaleTo(0.5, scale_), Easing::bounceOut())});
	// A copy is run, so the stored action can serve the next press too.
	node.run(customAct_ ? customAct_->copy() : usual, pressLookTag);
}

// --- long presses

void commonBtnInstance::onPress(TouchPhase phase)
{
	if (phase == TouchPhase::moved)
		return;
	if (phase == TouchPhase::began) {
		if (!isInView(widget().getTouchBeganPosition()))
			return;
		playSound();
		isLong_ = false;
		// The tag lets a release or a cancel stop the wait; if that comes before 0.4 seconds,
		// holdDown() is not called and isLong_ stays false.
		node.run(sequence({delay(longPressTime), call([this] { holdDown(); })}), longPressTag);
		return;
	}
	node.stopActionByTag(longPressTag);
	hideItemTip();
	// A short press counts as a tap here, however far it moved. After a long one the release says
	// nothing, because holdDown() has already acted.
	if (phase == TouchPhase::ended && !isLong_ && isSpecialEvent_)
		tell(phase);
}

void commonBtnInstance::holdDown()
{
	isLong_ = true;
	if (itemID_)
		showItemTip();
	else
		tell(TouchPhase::began);
}

// Above the finger, within the parent.
void commonBtnInstance::showItemTip()
{
	bool isSkin = skinRead::getSkinTypeForDecorateID(itemID_) != 0;
	if (isSkin || !itemRead::getContents(itemID_).empty()) { // there is more to see than fits above a finger
		resourceMsgUtil::showResTabView(ItemInfo{{isSkin ? ResourceTypeEnum::SKIN : ResourceTypeEnum::ITEM, itemID_, itemCount_}},
										widget());
		return;
	}
	Node &parent = tipParent_ ? *tipParent_ : node;
	// Made at the first showing and afterwards just hidden and filled again.
	if (!tip_) {
		constexpr int aboveAll = 1000;
		tip_ = loadLayout("itemTip");
		parent.addChild(tip_, aboveAll);
	}
	bool isBuff = bool(skillRead::getSkillBuffName(int(itemID_)));
	childOf<Sprite>(*tip_, "icon")
		->setSpriteFrame(isBuff ? skillRead::getSkillBuffIconRes(int(itemID_)) : itemRead::getItemIcon(itemID_), false);
	childOf<Label>(*tip_, "labNum")->setString(ZadaDGetThousandsDivideStr(static_cast<double>(itemCount_)));
	tip_->setVisible(true);
	// The new texts may change the size, which is read next.
	forceDoLayout(*tip_);
	Size size = childOf<Node>(*tip_, "nodeMain")->getContentSize(), room = parent.getContentSize();
	Point finger = parent.toNode(widget().getTouchBeganPosition());
	// The tip's left edge. With a parent 600 wide, a tip 200 wide and a margin of 10, a finger at
	// 50 gives -50, which is raised to 10, so the tip's middle stands at 110. If the tip is too
	// wide for the parent, the left margin wins.
	double x = std::max(offsetX_, std::min(finger.x - size.width / 2, room.width - size.width - offsetX_));
	// The tip's top is kept within the parent first, then its height is taken off, so the result
	// is not below 0 even if the tip is higher than the parent.
	tip_->setPosition(x + size.width / 2, std::max(std::min(finger.y + size.height, room.height), size.height) - size.height);
}

void commonBtnInstance::hideItemTip()
{
	if (tip_)
		tip_->setVisible(false);
}

// --- what both do

void commonBtnInstance::playSound() const
{
	if (auto &play = director().touches().buttons.playSound)
		play(sound_);
}

void commonBtnInstance::tell(TouchPhase phase)
{
	// Called through a copy, so that the callback may set another handle while it runs.
	if (auto handle = handle_)
		handle(widget(), phase);
}

} // namespace game
