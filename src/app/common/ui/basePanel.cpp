/*
 * Carries a screen through its life on the view stack. build puts the layout under a root node and
 * the constructor wires the touches; onInitBase fills the screen and starts its opening,
 * onShowBase and delayHide follow it as it is uncovered and covered. closePanel hands the close to
 * gUIMgr, and onDestroyBase leads, after a fade where there is one, to closeBehaviorImp, which
 * ends timers and waiting flows. The flags bOnShowing_, bOnClosing_, bOnDoingAni_ and removed_
 * keep these phases apart.
 */
#include "app/common/ui/basePanel.h"

#include "app/common/gameTimerManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/BlurBackground.h"
#include "app/common/ui/ClickEffectMgr.h"
#include "app/common/ui/ScreenRoot.h"
#include "app/common/ui/SkinMgr.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/viewHistory.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/widget/Button.h"
#include "engine/widget/ImageView.h"

namespace game {

namespace {

constexpr double designHeight = 960;
constexpr int closeFadeTag = 10086;

std::vector<std::string> segments(const std::string &name)
{
	// Starting with one empty part means that parts[0] exists even for an empty name.
	// "Top_ySize_1" gives "Top", "ySize" and "1".
	std::vector<std::string> parts{""};
	for (char c : name)
		if (c == '_')
			parts.emplace_back();
		else
			parts.back() += c;
	return parts;
}

void tile(Node &node)
{
	// An ImageView draws through an inner renderer, so that one is tiled; a node that is neither
	// this nor a Sprite stays as it is.
	auto image = dynamic_cast<ImageView *>(&node);
	if (auto picture = image ? image->getRenderer().get() : dynamic_cast<Sprite *>(&node))
		picture->setFill(Sprite::Fill::tiled);
}

// Keeps a node as large as what it stands in, less these margins, whatever becomes of the window.
void fill(Node &node, const Insets &margins)
{
	Alignment rule;
	rule.x.to = rule.y.to = Alignment::To::both;
	rule.x.low = {margins.left};
	rule.x.high = {margins.right};
	rule.y.low = {margins.bottom};
	rule.y.high = {margins.top};
	node.as<Aligned>()->set(rule);
}

Insets acrossNotches()
{
	// Negative margins push the edges outwards: a notch of 44 at the top gives -44, and the
	// picture reaches 44 beyond the screen node.
	auto &notch = director().screen().insets;
	return {-notch.left, -notch.right, -notch.top, -notch.bottom};
}

// A screen stands between a phone's notches; the pictures that fill it reach across them.
void fillNotches(const Node &screen)
{
	Ref<Node> layout = screen.childByName("ccsView");
	for (const Ref<Node> &child : layout ? layout->getChildren() : NodeList()) {
		// Only sprites directly in the layout count, and only those whose rule fills both axes
		// completely; one with a fixed margin keeps its place.
		Aligned *place = dynamic_cast<Sprite *>(child.get()) ? child->has<Aligned>() : nullptr;
		auto isFull = [](const Alignment::Axis &axis) { return axis.share == 1 && axis.more == 0; };
		if (place && isFull(place->rule().x) && isFull(place->rule().y))
			fill(*child, acrossNotches());
	}
}

} // namespace

ViewRef<basePanel> basePanel::build(const ScreenClass &type)
{
	Ref<Node> layout = loadLayout(SkinMgr::layoutOf(type.layout));
	if (!layout)
		return {};
	SkinMgr::dressTitleBar(*layout);
	auto &screen = director().screen();
	Ref<Node> root = make<ScreenRoot>();
	root->setName(type.name);
	root->setAnchorPoint({0.5, 0.5});
	fill(*root, screen.insets);
	root->setContentSize(screen.size); // it stands nowhere yet
	layout->setAnchorPoint({0, 0});
	layout->setPosition(0, 0);
	root->addChild(layout, 1, "ccsView");
	// The layout has to hang under the root by now, because the constructors that run here look up
	// their nodes in it. The type is set only afterwards, so className() gives _name until then.
	std::shared_ptr<basePanel> view = type.build(*root);
	view->type = &type;
	if (root->find("roomOfTopBar")) // topBarPanel takes it away
		reportOnce("bars of " + type.name, type.name + ": its layout leaves room for the main top bar, which only a topBarPanel "
													   "brings; without it there is no way back");
	root->addView(view);
	return view.get();
}

basePanel::basePanel(Node &layout, bool isTouchBox) : baseView(layout), isTouchBox_(isTouchBox)
{
	auto &screen = director().screen();
	layout.setCascadeOpacityEnabled(true);
	if (isTouchBox) {
		// A touch box covers the whole display, notches included. Its defaults are set here in the
		// base constructor, so a derived constructor or onInit can still change them.
		fill(layout, {});
		layout.setContentSize(screen.realSize);
		autoCloseByClickEmpty_ = blurScreenBGEnabled_ = true;
	} else {
		deviceFitOffset();
		fillNotches(layout);
	}
	// nothing behind a screen reacts to touches on it
	director().touches().listen(
		layout, {.began = [this](const Touch &touch) { return isSwallowing_ && node.isShown() && node.hits(touch.current); },
				 .ended =
					 [this](const Touch &touch) {
						 // The start of the touch decides: a finger that goes down on "bgMain" and
						 // slides off it does not close the box. Without a "bgMain", a tap
						 // anywhere on the box counts as beside the content.
						 Ref<Node> paper = node.find("bgMain");
						 if (isTouchBox_ && !touch.endsTyping && !(paper && paper->hits(touch.start)))
							 onLayerTouchEnded();
					 },
				 .swallow = true});
	director().touches().listenWheel(
		layout, [this](Point cursor, Point) { return isSwallowing_ && node.isShown() && node.hits(cursor); });
	createTopAndBottomTouchNode();
	if (Ref<Node> bar = layout.find("titleBar"))
		if (Ref<Button> back = bar->find<Button>("btnBack"))
			back->setClickCallback([this] { closePanel(); });
	if (Ref<WidgetManager> manager = layout.find<WidgetManager>("_widgetManager"))
		manager->align();
}

basePanel::~basePanel() = default;

void basePanel::setViewName(const std::string &name)
{
	_name = name;
	node.setName(name);
}

const std::string &basePanel::className() const
{
	return type ? type->name : _name;
}

void basePanel::bindBtnClose()
{
	if (Ref<Button> button = node.find<Button>("Button_close"))
		button->setClickCallback([this] { gUIMgr->close(this); });
}

void basePanel::beTip()
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	// Keeps takesTouches() true although swallowing has just been switched off.
	isTip_ = true;
	auto btnClose = child<Button>("btnClose");
	btnClose->setSwallowTouches(false);
	// Reacts to the finger going down, not to a full click, and the button swallows nothing, so
	// the same touch can also work on what lies below.
	btnClose->setTouchEvent([this](Button &, TouchPhase phase) {
		if (phase == TouchPhase::began)
			closePanel();
	});
}

void basePanel::setCache(bool cached, std::optional<double> seconds)
{
	bCache_ = cached;
	_recycleTime = seconds;
}

// For layouts that are drawn 960 high: the names of their top nodes say how those follow a higher screen. Ours align themselves.
void basePanel::deviceFitOffset()
{
	Ref<Node> layout = node.childByName("ccsView");
	if (!layout || layout->getContentSize().height != designHeight)
		return;
	Size size = director().screen().size;
	// On a screen 1280 high, delta is 320: a "Top" node at y 900 moves to 1220, a "Center" node at
	// 480 moves to 480 * 1280 / 960 = 640, and "Size" adds 320 to the height, "ySize" to the
	// width.
	double delta = size.height - designHeight;
	layout->setContentSize(size);
	for (auto &child : NodeList(layout->getChildren())) {
		auto parts = segments(child->getName());
		Size own = child->getContentSize();
		for (auto &part : parts) {
			if (part == "Size")
				own.height += delta;
			else if (part == "ySize")
				own.width += delta;
			else if (part == "Tile")
				tile(*child);
		}
		if (child->getName() == "Image_bg")
			own = size;
		child->setContentSize(own);
		if (parts[0] == "Top")
			child->setPositionY(child->getPositionY() + delta);
		else if (parts[0] == "Center")
			child->setPositionY(child->getPositionY() * size.height / designHeight);
	}
}

void basePanel::createTopAndBottomTouchNode()
{
	for (bool top : {true, false}) {
		const char *name = top ? "__touch_top" : "__touch_bottom";
		if (Ref<Node> old = node.childByName(name))
			old->removeFromParent();
		Ref<Node> margin = make<Node>();
		margin->setContentSize(2000, 2000);
		// The upper area is anchored at its bottom and the lower one at its top, so each begins at
		// the screen's edge and extends away from it.
		margin->setAnchorPoint({0.5, top ? 0.0 : 1.0});
		Node *area = margin.get();
		director().touches().listen(
			*margin,
			{.began = [this, area](const Touch &touch) { return isSwallowing_ && area->isShown() && area->hits(touch.current); },
			 .ended =
				 [this](const Touch &touch) {
					 if (!touch.endsTyping) // who puts the keyboard away wants to keep what he has written
						 onLayerTouchEnded();
				 },
			 .swallow = true});
		node.addChild(margin, -9999, name);
		Alignment edge;
		edge.x.to = Alignment::To::middle;
		edge.y.to = Alignment::To::anchor;
		edge.y.low = {top ? 1.0 : 0.0, true};
		margin->as<Aligned>()->set(edge);
	}
}

void basePanel::onLayerTouchEnded()
{
	// Touches on the margins arrive here for every kind of screen, those on the empty area only
	// for a touch box. A full screen with auto close therefore closes only by its margins.
	if (autoCloseByClickEmpty_)
		closePanel();
}

// --- opening

void basePanel::onInitBase(const ScreenArgs &args)
{
	// A screen from the cache comes through here again, with removed_ still set from its last
	// close and its opacity at 0 if it faded out.
	removed_ = false;
	if (bOnClosing_ || bOnShowing_)
		return;
	node.setOpacity(255);
	if (type)
		type->init(*this, args);
	if (removed_) // it had nothing to show
		return;
	gClickEffectMgr->setPanelClickEffect(className());
	// Comes after init, because onInit may still change the blur settings.
	createBlurBG();
	if (customOpenAni_) {
		// Stays set until openBehaviorImp() or closePanel() clears it; meanwhile another
		// onInitBase does not fill the screen again.
		bOnShowing_ = true;
		playOpenAni();
	} else if (blurScreenBGEnabled_ && isPlayBlurBGAction_ && blurScreenBG_) {
		// bOnDoingAni_ makes canNavigateBack() refuse until the ground has faded in.
		bOnShowing_ = bOnDoingAni_ = true;
		blurScreenBG_->stopAllActions();
		blurScreenBG_->setOpacity(0);
		blurScreenBG_->run(sequence({fadeTo(0.25, 255), call([this] {
										 openBehaviorImp();
										 bOnDoingAni_ = false;
									 })}));
		if (Ref<Node> hint = node.find("txtQuit")) {
			hint->setOpacity(0);
			hint->run(fadeTo(0.4, 255));
		}
	} else {
		openBehaviorImp();
	}
	if (!sOpenSoundName_.empty())
		gUIMgr->playSound(sOpenSoundName_);
}

void basePanel::openBehaviorImp()
{
	bOnShowing_ = false;
	if (blurScreenBG_)
		blurScreenBG_->setOpacity(255);
}

void basePanel::createBlurBG()
{
	// A reopened screen may still have the backdrop of its last opening, which shows an outdated
	// picture.
	if (blurScreenBG_)
		blurScreenBG_->removeFromParent();
	blurScreenBG_ = nullptr;
	if (!blurScreenBGEnabled_)
		return;
	auto backdrop = make<BlurBackground>(isBlackBlurScreenBg_);
	blurScreenBG_ = backdrop;
	node.addChild(backdrop, -99999);
	// not on the stack yet, so the copy shows what was on screen before
	backdrop->customRender(gUIMgr->getStackTop());
	fill(*backdrop, isTouchBox_ ? Insets{} : acrossNotches());
}

bool basePanel::hasBackdrop() const
{
	return bool(blurScreenBG_);
}

void basePanel::startCustomRenderBGTimer(ViewRef<basePanel> source, bool force)
{
	// Unless forced, a running timer keeps its present source.
	if (backdropTimer_ && !force)
		return;
	rtRenderingTarget_ = source;
	backdropTimer_ = std::make_unique<Scope>();
	director().scheduler().schedule(*backdropTimer_, [this](double) {
		// Looked up at every tick, since createBlurBG may have replaced or removed the backdrop in
		// the meantime.
		if (blurScreenBG_)
			static_cast<BlurBackground &>(*blurScreenBG_).customRender(rtRenderingTarget_);
	});
}

void basePanel::stopCustomRenderBGTimer()
{
	backdropTimer_.reset();
	rtRenderingTarget_ = nullptr;
}

void basePanel::onShowBase(bool first)
{
	// A hide that is still pending from delayHide would otherwise make the screen invisible after
	// it has come back.
	stopDelayHide();
	// A cached screen can still bear the shield from its last closing fade, which would block its
	// buttons.
	shieldButtons(false);
	recoverBars();
	onShow(first);
	send("MESSAGE_MAIN_UPDATE_BGM", {{"sViewName", _name}});
	ZadaDShowCurrentViewName(_name, true, className());
}

// --- covering

void basePanel::onHideBase()
{
	ZadaDShowCurrentViewName(_name, false, className());
	onHide();
}

void basePanel::delayHide(double seconds)
{
	// onHide has already run for the pending hide, so it is not called a second time.
	if (hideTimer_)
		return;
	onHideBase();
	if (seconds <= 0) {
		node.setVisible(false);
		return;
	}
	hideTimer_ = std::make_unique<Scope>();
	director().scheduler().after(*hideTimer_, seconds, [this] {
		// Cleared here so that the next delayHide is not taken for a repeated one.
		hideTimer_.reset();
		node.setVisible(false);
	});
}

void basePanel::stopDelayHide()
{
	hideTimer_.reset();
}

// --- closing

void basePanel::closePanel()
{
	// When the close comes during the opening, the flags of the opening are cleared first, so the
	// screen no longer counts as busy with it.
	if (std::exchange(bOnShowing_, false))
		bOnDoingAni_ = false;
	auto closeTip = [this](const char *tip) {
		// A tip that closes itself is left out here; the call at the end of closePanel deals with
		// it.
		if (auto view = gUIMgr->getByName(tip); view && view.get() != this)
			gUIMgr->close(view);
	};
	closeTip("ResourceTips");
	closeTip("ItemNewQuickLookTipView");
	closeTip("itemSimpleTip");
	if (_name != "ResourceTips" && _name != "ItemNewQuickLookTipView") { // they may tell of a thing in one of these
		closeTip("ItemQuickLookTipView");
		closeTip("CommonItemListView");
	}
	if (!bOnClosing_)
		gUIMgr->close(this);
}

void basePanel::onDestroyBase(bool cleanup, bool byExit)
{
	stopDelayHide();
	if (!byExit)
		leaveBars();
	if (!sCloseSoundName_.empty())
		gUIMgr->playSound(sCloseSoundName_);
	// There is no time for an animation here. This stands before the check of bOnClosing_, so that
	// a screen whose node leaves in the middle of its fade is still cleaned up.
	if (cleanup || byExit) {
		closeBehaviorImp(cleanup, byExit);
		return;
	}
	if (bOnClosing_)
		return;
	if (customCloseAni_) {
		bOnClosing_ = bOnDoingAni_ = true;
		shieldButtons(true);
		// Ends listeners and timers at once but leaves the node in place, as the screen plays its
		// own animation. bOnDoingAni_ stays set until onRemoveNode.
		closeBehaviorImp(cleanup, byExit);
	} else if (blurScreenBGEnabled_ && isPlayBlurBGAction_) {
		bOnClosing_ = bOnDoingAni_ = true;
		shieldButtons(true);
		child("ccsView")->setCascadeOpacityEnabledEx(true); // all of it goes with its ground
		node.stopActionByTag(closeFadeTag);
		node.run(sequence({fadeTo(0.2, 0), call([this] {
							   closeBehaviorImp(false, false);
							   bOnDoingAni_ = false;
						   })}),
				 closeFadeTag);
	} else {
		closeBehaviorImp(cleanup, byExit);
	}
}

// While a screen fades out, nothing on it can be pressed a second time.
void basePanel::shieldButtons(bool on)
{
	constexpr const char *name = "__closing";
	if (Ref<Node> old = node.childByName(name))
		old->removeFromParent();
	// The old shield is gone by now, so switching on twice does not stack two. A screen that lets
	// touches through gets none.
	if (!on || !isSwallowing_)
		return;
	director().touches().cancelIn(node); // other fingers that are down on it
	auto shield = make<Widget>();
	Size size = node.getContentSize();
	shield->setContentSize(size);
	shield->setAnchorPoint({0, 0});
	shield->setTouchEnabled(true);
	node.addChild(shield, 1 << 20, name);
}

void basePanel::closeBehaviorImp(bool cleanup, bool byExit)
{
	// Holds the node until the function ends, since removing it from its parent could otherwise
	// destroy it halfway.
	Ref<Node> self(&node);
	// Set before anything else, so that isClosed() is already true for whoever is woken below, and
	// onExitOther does not start a second close when the node is removed.
	removed_ = true;
	bOnClosing_ = false;
	ZadaDShowCurrentViewName(_name, false, className());
	dropScope();
	ZadaDManagerRemoveTimerByTarget(*this);
	gUIMgr->showOneByOneListener(*this);
	// _c is emptied before the stop, so the "final" step of waitClose sees that the close itself
	// ended the flow and does not call closePanel.
	if (Ref<vandoContext> waiting = std::exchange(_c, nullptr))
		waiting->stop();
	stopCustomRenderBGTimer();
	stopDelayHide();
	ZadaDRemoveViewName(_name);
	onDestroy(cleanup, byExit);
	// On exit the node is already leaving, and with a close animation of its own the screen
	// removes it when done.
	if (!byExit && !customCloseAni_)
		node.removeFromParent();
	if (auto tips = gUIMgr->getByName("ResourceTips"); tips && tips->node.isRunning())
		tips->closePanel();
}

Tab basePanel::waitClose(bool closeWhenStopped)
{
	ViewRef<basePanel> view(this);
	return Tab{{"s1",
				[view](Context &c) {
					// For a screen that has closed already nothing would stop the flow later, so
					// it ends at once; otherwise closeBehaviorImp stops it through _c.
					if (view->isClosed())
						c.stop();
					else
						view->_c = Ref<vandoContext>(&c);
				}},
			   {"event", g_t::empty_event},
			   {"final", [view, closeWhenStopped](Context &c) {
					if (view->_c == &c) { // not ended by the close
						view->_c = nullptr;
						if (closeWhenStopped && view)
							view->closePanel();
					}
				}}};
}

bool basePanel::onRemoveNode(bool)
{
	// True tells the caller that the screen went into the cache. removeForGood() gets past that,
	// whatever setCache said.
	if (removingForGood_)
		return false;
	// The removal of the node marks the end of the screen's own close animation.
	if (customCloseAni_)
		bOnDoingAni_ = false;
	if (!bCache_)
		return false;
	gUIMgr->putInCache(*this);
	return true;
}

void basePanel::removeForGood()
{
	// Must be set before the removal, during which onRemoveNode reads it.
	removingForGood_ = true;
	node.removeFromParent();
}

void basePanel::onEnterOther()
{
	onEnterPanel();
}

void basePanel::onExitOther()
{
	auto &touches = director().touches();
	if (const Node *typed = isHaveTextField_ ? touches.keysNode() : nullptr)
		touches.dropKeys(*typed);
	gClickEffectMgr->restorePanelClickEffect(className());
	onExitPanel();
	// The node was taken out of the tree without a close, for instance together with its parent.
	// The close is made up for without a fade, and the stack drops its entry; after a regular
	// close removed_ is set and this is skipped.
	if (!removed_) {
		onDestroyBase(true, true);
		gUIMgr->forget(*this);
	}
}

} // namespace game
