#pragma once

#include "app/common/ui/Screens.h"
#include "app/common/ui/baseView.h"

namespace game {

class BlurBackground;

// The layers of the view stack. A layer's first view has the layer's number plus 10 as its z (menus: see adapterMenuZOrder()).
enum class UIType {
	none = 0,
	Scene = 1000,
	Panel = 3000,
	FuncMenu = 5000,
	Box = 7000,
	Plot = 7400,
	Guide = 7500,
	SysBox = 8000,
	Tip = 9000
};

// Base of every screen that the view stack opens, covers, hides, caches and closes.
//
// A screen class finds its nodes as members, binds its buttons in the constructor and fills itself in
// onInit(const Args &), which runs at every opening, also for one that comes from the cache. Its layout
// stands under `node` and bears the screen's name. Everything it listens to ends when it closes.
class basePanel : public baseView {
public:
	struct Args {}; // what the screen is opened with; a screen with arguments names its own

	explicit basePanel(Node &layout, bool isTouchBox = false);
	~basePanel() override;
	static ViewRef<basePanel> build(const ScreenClass &type); // nothing when the layout is missing

	// --- settings, from the constructor or onInit
	void setIsHidePrePanel(bool hides) { isHidePrePanel_ = hides; } // opening hides the screens below
	bool getIsHidePrePanel() const { return isHidePrePanel_; }
	void setCache(bool cached = true, std::optional<double> seconds = {});
	bool isCache() const { return bCache_; }
	void setHaveTextField(bool has) { isHaveTextField_ = has; } // typing ends when the screen leaves
	void setCantNavigateBack(bool refuses = true) { bIsCantCloseByReturn_ = refuses; }
	void setAutoClose(bool closes) { autoCloseByClickEmpty_ = closes; } // by a tap beside the content
	bool getAutoClose() const { return autoCloseByClickEmpty_; }
	void setSwallowTouches(bool swallow) { isSwallowing_ = swallow; } // off: what lies behind can be touched
	bool takesTouches() const { return isSwallowing_ || isTip_; }     // anywhere on the screen
	bool isTip() const { return isTip_; }
	void setBlurBGEnable(bool blurred) { blurScreenBGEnabled_ = blurred; }
	void setBlurBGActionEnable(bool fades) { isPlayBlurBGAction_ = fades; }
	void setBlackBlurBG(bool veiled) { isBlackBlurScreenBg_ = veiled; }
	void setBlurBGRTRendering(bool live) { isBlurBGRTRendering_ = live; }
	bool getBlurBGRTRendering() const { return isBlurBGRTRendering_; }
	void setCustomOpenAniFlag(bool own) { customOpenAni_ = own; }   // then the screen calls openBehaviorImp()
	void setCustomCloseAniFlag(bool own) { customCloseAni_ = own; } // then it removes its node when done
	void setPlayOpenSound(std::string cue) { sOpenSoundName_ = std::move(cue); }
	void setPlayCloseSound(std::string cue) { sCloseSoundName_ = std::move(cue); }
	void bindBtnClose(); // the layout's "Button_close", where there is one
	void beTip();        // what lies below stays and can be touched; the next touch closes the tip, by a "btnClose" over all

	void closePanel(); // the usual way
	bool isClosed() const { return removed_ || hasEnded(); }
	// Ends when the screen has closed: co_await c.call("box", view->closed()). If the flow is stopped before, the screen closes.
	Tab closed() { return tabWaitClose(); }
	Tab tabWaitClose() { return waitClose(true); }
	Tab tabWaitClose2() { return waitClose(false); } // leaves the screen open when it is stopped

	// --- called by the view stack
	void onInitBase(const ScreenArgs &args);
	void onShowBase(bool first);
	void onHideBase();
	void onDestroyBase(bool cleanup, bool byExit);
	void delayHide(double seconds);
	void stopDelayHide();
	virtual void onStackTop() {}
	virtual void onDisconnect() {}
	virtual void onRestore() {}                 // the link to the server is back, and the screen stayed open
	virtual void recoverBars() {}               // before each onShow and onRestore: the main bars as this screen wants them
	virtual void leaveBars() {}                 // when it closes
	virtual void playSideAction(bool /*in*/) {} // of the side menu
	virtual void onNavigateBack() { closePanel(); }
	virtual bool canNavigateBack() { return !bIsCantCloseByReturn_ && !bOnDoingAni_; }
	virtual bool customNavigateBackHandler() { return false; } // true: the back key has been dealt with
	virtual Ref<Node> gameGuide_getTarget(const std::string &item) { return node.find(item); }
	void startCustomRenderBGTimer(ViewRef<basePanel> source, bool force = false);
	void stopCustomRenderBGTimer();
	bool hasBackdrop() const;
	void removeForGood(); // without keeping it in the cache
	void setViewName(const std::string &name);
	const std::string &className() const;                // as registered; several view names may share a class
	bool topBarVisble = false, bottomBarVisible = false; // the main bars stand over it, so a copy of it shows them too

	// --- the view stack's own notes
	std::string _name;
	UIType _uiType = UIType::none;
	bool _unique = true, closeLock = false;
	size_t _multi_index = 0;
	double _createTime = 0;
	std::optional<double> _recycleTime;
	const ScreenClass *type = nullptr;

protected:
	virtual void onShow(bool /*first*/) {}
	virtual void onHide() {}
	virtual void onDestroy(bool /*cleanup*/, bool /*byExit*/) {}
	virtual void onEnterPanel() {}
	virtual void onExitPanel() {}
	virtual void playOpenAni() {}
	void openBehaviorImp();
	void onLayerTouchEnded(); // on the margins and a touch box's empty area

	bool onRemoveNode(bool cleanup) override;
	void onEnterOther() override;
	void onExitOther() override;

	bool isTouchBox_, isHidePrePanel_ = true, bCache_ = false, bIsCantCloseByReturn_ = false, autoCloseByClickEmpty_ = false;
	bool blurScreenBGEnabled_ = false, isBlackBlurScreenBg_ = true, isPlayBlurBGAction_ = true, isBlurBGRTRendering_ = false;
	bool customOpenAni_ = false, customCloseAni_ = false, isHaveTextField_ = false, isSwallowing_ = true, isTip_ = false;
	bool bOnShowing_ = false, bOnClosing_ = false, bOnDoingAni_ = false, removed_ = false;
	std::string sOpenSoundName_, sCloseSoundName_;

private:
	Tab waitClose(bool closeWhenStopped);
	void closeBehaviorImp(bool cleanup, bool byExit);
	void shieldButtons(bool on);
	void deviceFitOffset();
	void createTopAndBottomTouchNode();
	void createBlurBG();

	Ref<Node> blurScreenBG_;
	ViewRef<basePanel> rtRenderingTarget_;
	Hidden<Scope> backdropTimer_, hideTimer_;
	Ref<vandoContext> _c; // the sequence that waits for the close
	bool removingForGood_ = false;
};

} // namespace game
