/*
 * Lets the player crop a screenshot between two handles and save or share the framed result.
 * onInit() places the picture and notes the limits of the handles; each touch then moves a handle
 * and goes through held() to updateFrame(), which derives all other positions from the two. The
 * buttons go through btnClickCallBack(), which may put them off, to act(). There writePicture()
 * must have written the file before the SDK gets its name. Loadings share one tag, so the message
 * that sharing is over can close whichever is open.
 */
#include "app/game/commonView/share/commonSharePic.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/drawing.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SoundDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/gameFlow/ctrl/gModuleMgr.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/SDKDef.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

namespace {

const Screen<commonSharePic> commonSharePicScreen{"commonSharePic"};

// A screen 640 wide comes out 450 wide at this scale; the frame leaves 4 on either side.
constexpr double shownScale = 0.703125, shownWidth = 450, frameWidth = 458; // of the picture on this screen
constexpr const char *fileName = "share.jpg", *waiting = "commonSharePic", *hintKey = "Game:Guide:sharePicFirstCut-bool";

} // namespace

commonSharePic::commonSharePic(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	if (UserSDKManager::isKO())
		child<Sprite>("logo_25")->setSpriteFrame("switcher_bg_title_ko.png", false);
	child<Sprite>("Sprite_game")->setSpriteFrame(UserSDKManager::isAR() ? "icon_game.png" : "icon_tal_game.png", false);
	child<Button>("Button_save")->setLocalTitleText(i18nt("share_save"));
	child<Button>("Button_share")->setLocalTitleText(i18nt("share_share"));
	setLocalString(*child<Label>("labGuide"), i18nt("screen_text_08"));
	for (auto &handle : {up_, down_})
		handle->enableClickAction(false);
	up_->setTouchEvent([this](Button &, TouchPhase phase) { btnUpClickCallBack(phase); });
	down_->setTouchEvent([this](Button &, TouchPhase phase) { btnDownClickCallBack(phase); });
	child<Button>("Button_save")->setClickCallback([this] { btnClickCallBack(Press::save); });
	child<Button>("Button_share")->setClickCallback([this] { btnClickCallBack(Press::share); });
	child<Button>("Button_close")->setClickCallback([this] { btnClickCallBack(Press::close); });
	// This answer ends the loading that act() opens for saving and sharing.
	listen("MESSAGE_TOP_COMMON_SHARE_BACK", [] { gLoadingMgr->closeLoading(waiting); });
	listen("MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", [this] {
		if (device().platform != "ios")
			return;
		needDelay_ = true;
		node.after(2, [this] { needDelay_ = false; });
	});
}

void commonSharePic::onInit(const Args &args)
{
	ZadaDPlaySound("uicontrol", 42);
	tableHappleBigDataType_ = args.type;
	closeCallBack_ = args.closeCallBack;
	Ref<RenderTexture> shot = args.rtPoint ? args.rtPoint : ZadaDCreateScreenShot({});
	rtSprite_ = make<Sprite>(shot->getTexture());
	// The rows of a render texture are stored upside down.
	rtSprite_->setFlippedY(true);
	rtSprite_->setContentSize(director().screen().realSize);
	rtSprite_->setScale(shownScale);
	rtSprite_->setAnchorPoint({0, 0});
	cut_->addChild(rtSprite_);
	// The window of the cut begins 117.5 above the bar. updateFrame() needs this first height to
	// keep the picture in place.
	basePosY_ = bar_->getPositionY() + 117.5;
	// With the bar at 112.5 the window is then just as high as the picture: 232.5 - 112.5 - 120 =
	// 0 remains.
	up_->setPositionY(rtSprite_->getContentSize().height * shownScale + 232.5);
	// These are the outermost places of both handles and the least distance between them. They
	// have to be read before anything is dragged.
	baseDownY_ = bar_->getPositionY();
	baseUpY_ = up_->getPositionY();
	baseMinH_ = child("Image_bottom")->getContentSize().height;
	updateFrame();
	initView();
	logEvent("share_button_cut");
	showGuideFinger();
}

void commonSharePic::logEvent(const char *event) const
{
	userSDKManager->logEvent(gSDKDef::TDonEvent(event), Value::table({{"entrance", tableHappleBigDataType_}}));
}

std::string commonSharePic::getShareUrl()
{
	// The link of the channel comes first, then the one under "ar", and last what the SDK itself
	// gives.
	Value links = gConfig->getCustomTable("sdk_def")["shareLinks"], link = links[gSDKMgr->getChannel()];
	link = link ? link : links["ar"];
	return link ? link.toText() : gSDKMgr->getShareURL();
}

void commonSharePic::initView()
{
	child<Label>("Text_url")->setString(getShareUrl());
	Value info = gModuleMgr::getModule("lordInfoCtrl")["getLordInfo"].call(), base = info["base"];
	// A sourceKid of 0 or none falls back to the partition.
	Value kid = base["sourceKid"].toInt() > 0 ? base["sourceKid"] : base["partition"];
	setLocalString(*child<Label>("Text_king"), i18nt("common_text_342", {{"kid", kid.toText()}}));
	Value name = base["nickName"];
	if (info["abbr"].toText().empty())
		child<Label>("Text_name")->setString(name.toText());
	else
		setLocalString(*child<Label>("Text_name"), i18nt("common_text_186", {{"abbr", info["abbr"]}, {"name", name}}));
	UIUtil::updateMyHeadNode(*child("Image_head"));
}

// What is cut away goes at the edges; the picture itself stays where it is.
void commonSharePic::updateFrame()
{
	double top = up_->getPositionY(), low = bar_->getPositionY(), height = top - low;
	cut_->setPositionY(top - 2.5);
	cut_->setContentSize(shownWidth, height - 120);
	frame_->setContentSize(frameWidth, height + 5);
	frame_->setPositionY(low - 2);
	down_->setPositionY(low);
	// Moves the picture against its window. If the bar goes up by 50, the window's lower edge does
	// too, and the picture gets y = -50 inside it, so it seems to stand still.
	rtSprite_->setPosition(0, basePosY_ - (top - 2.5 - (height - 120)));
	// The size is readable while at least one handle is held. A fade still running must be
	// stopped, or it would go on dimming the text.
	if (cutCount_ > 0) {
		readout_->stopAllActions();
		readout_->setOpacity(255);
	} else {
		readout_->run(fadeOut(0.5));
	}
	readout_->setPositionY(low + height / 2);
	Size window = director().screen().size;
	// The same sum as in writePicture(), so the text tells the size of the file. In a window of
	// 640 x 1136 a frame of 458 x 800 has the scale 1.397; squared, that gives 894 x 1562.
	double scale = std::min(window.width / frameWidth, window.height / (height + 5));
	child<Label>("Text_size")
		->setString(std::to_string(int(scale * scale * frameWidth)) + " x " + std::to_string(int(scale * scale * (height + 5))));
}

// --- handles

void commonSharePic::held(TouchPhase phase)
{
	// Two fingers may hold both handles, hence a count and not a flag. A cancelled touch lowers it
	// as well, but isn't logged as a cut.
	if (phase == TouchPhase::began) {
		cutCount_++;
		removeGuideFinger();
	} else if (phase != TouchPhase::moved) {
		cutCount_--;
	}
	if (phase == TouchPhase::ended)
		logEvent("share_pic_cut");
	updateFrame();
}

void commonSharePic::btnDownClickCallBack(TouchPhase phase)
{
	// The bar stays between its first place and baseMinH_ below the upper handle. down_ itself
	// isn't moved here: updateFrame() sets it to the bar.
	if (phase == TouchPhase::moved)
		bar_->setPositionY(std::max(
			baseDownY_, std::min(nodePicture_->toNode(down_->getTouchMovePosition()).y, up_->getPositionY() - baseMinH_)));
	held(phase);
}

void commonSharePic::btnUpClickCallBack(TouchPhase phase)
{
	// With a first place of 900, the bar at 100 and a least distance of 160, a finger at 200
	// leaves the handle at 260, and one at 950 leaves it at 900.
	if (phase == TouchPhase::moved)
		up_->setPositionY(
			std::min(baseUpY_, std::max(nodePicture_->toNode(up_->getTouchMovePosition()).y, bar_->getPositionY() + baseMinH_)));
	// Comes after the move, because it draws the frame from where the handles now stand.
	held(phase);
}

// --- how it is done, shown to who does it for the first time

void commonSharePic::showGuideFinger()
{
	Value isNew = ZadaDConfigGet(hintKey, {.byUID = true});
	// Nothing stored counts as new. The mark is kept for each player, not for the device.
	guide_->setVisible(isNew.isNothing() || isNew.toBool());
	if (!guide_->isVisible())
		return;
	guide_->setPositionY(baseUpY_ - 90);
	auto showPull = [this](const Ref<Node> &handle, double way, double before, double after) {
		auto finger = ZadaDFingerAction({.hideEffect = true});
		finger->setCascadeOpacityEnabledEx(true);
		finger->setOpacity(0);
		node.addChild(finger, 5);
		// The handle's place is given in its own parent, while the finger is added to the panel's
		// node.
		Point from = node.toNode(handle->getParent()->toWorld(handle->getPosition()));
		finger->run(
			forever(sequence({place(from), delay(before), fadeIn(0.1), moveBy(1, {0, way}), fadeOut(0.5), delay(after)})));
		return finger;
	};
	// One pull takes 0.1 + 1 + 0.5 = 1.6 seconds. One finger waits that long after its pull and
	// the other before it, so they take turns in a round of 3.2.
	fingers_[0] = showPull(up_, -100, 0, 1.6);
	fingers_[1] = showPull(down_, 100, 1.6, 0);
}

void commonSharePic::removeGuideFinger()
{
	// Both fingers are set together, so the first tells for both. The hint is marked as seen only
	// here, at the first grip; who closes without one sees it again.
	if (!fingers_[0])
		return;
	for (auto &finger : fingers_) {
		finger->removeFromParent();
		finger = {};
	}
	guide_->setVisible(false);
	ZadaDConfigSet(hintKey, false, {.byUID = true});
}

// --- buttons

// An iPhone that has just come back is not ready to take a picture.
void commonSharePic::btnClickCallBack(Press press)
{
	if (!needDelay_) {
		act(press);
		return;
	}
	// Further presses during the wait are dropped, so only the first one is carried out.
	if (isAlready_)
		return;
	isAlready_ = true;
	gLoadingMgr->showLoading({.tag = waiting});
	node.after(2, [this, press] {
		isAlready_ = false;
		gLoadingMgr->closeLoading(waiting);
		act(press);
	});
}

void commonSharePic::act(Press press)
{
	if (press == Press::close) {
		// Asks only as long as no picture has been written; after a save or share the panel closes
		// at once.
		noOperation_ ? askToClose() : leave();
		return;
	}
	if (!writePicture()) {
		ZadaDShowMsgTip(i18nt(190036));
		return;
	}
	noOperation_ = false;
	// Stays until MESSAGE_TOP_COMMON_SHARE_BACK comes, with timeOut as the limit if it doesn't.
	gLoadingMgr->showLoading({.tag = waiting, .timeOut = 60});
	node.after(0.01, [this, press] {
		if (device().isDesktop())
			send("MESSAGE_TOP_COMMON_SHARE_BACK", {{"isSuccess", true}}); // the picture lies in the game's own folder
		else if (press == Press::save)
			userSDKManager->saveShareImage(fileName);
		else
			userSDKManager->commonShare(i18n("common_text_4332", Value::table({{"url", getShareUrl()}})), fileName);
		logEvent(press == Press::save ? "share_pic_save" : "share_pic_share");
	});
}

void commonSharePic::askToClose()
{
	showCommonMsgTip(
		*this,
		{.msg = i18nt("common_text_204"), .title = i18nt("screen_text_01"), .sTip = i18nt("common_text_054"), .callBack = [this] {
			 logEvent("share_pic_delete");
			 leave();
		 }});
}

void commonSharePic::leave()
{
	// Taken out before the call, so it is told once at most, and while the panel still exists.
	if (auto told = std::exchange(closeCallBack_, {}))
		told();
	gLoadingMgr->closeLoading(waiting);
	closePanel();
}

// The frame with all in it, as large as it would fill the screen.
bool commonSharePic::writePicture()
{
	Size frame = frame_->getContentSize(), window = director().screen().size;
	double scale = std::min(window.width / frame.width, window.height / frame.height), larger = scale * scale;
	auto target = make<RenderTexture>(int(larger * frame.width), int(larger * frame.height));
	// The frame's position is the middle of its lower edge, so half the width leads to the corner.
	Point corner = frame_->getPosition() - Point{frame.width / 2, 0}, former = nodePicture_->getPosition(),
		  anchor = nodePicture_->getAnchorPoint();
	nodePicture_->setAnchorPoint({0, 0});
	nodePicture_->setScale(larger);
	// Brings that corner to the origin of the target. A corner at (91, 100) enlarged twice needs
	// the node at (-182, -200).
	nodePicture_->setPosition(corner * -larger);
	target->drawOnce(nodePicture_);
	// The node drawn is the one on the screen, so it gets its place back at once. Its scale is set
	// to 1, not restored: it must have no other.
	nodePicture_->setAnchorPoint(anchor);
	nodePicture_->setScale(1);
	nodePicture_->setPosition(former);
	return target->saveToFile(fileName, false);
}

} // namespace game
