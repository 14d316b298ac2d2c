#pragma once

#include "app/common/ui/Screens.h"
#include "app/common/ui/basePanel.h"

#include <deque>
#include <set>

namespace game {

// Opens every screen, places it in depth, finds it by name and closes it.
//
// Views stand on layers; those of Scene, Panel and Box also form the back stack that the back key
// walks. A unique view is open at most once under its name; of a multiple one there may be several.
class UIMgr : public Owner {
public:
	using ViewPtr = ViewRef<basePanel>;
	static constexpr double TIME_FOREVER = 999999999; // cached until a forced purge
	static constexpr double DEFAULT_LIFE_TIME = 15;

	UIMgr();
	~UIMgr();
	void init(Node &scene); // whose child "panelView" holds every view
	Node *getRoot() const { return root_.get(); }

	// --- opening. A name without a class opens a screen that says "not available yet". The result is empty when the layout is
	// missing, when a screen of that name is just being built, or when the new screen has nothing to show. An error while a
	// screen is made or shown closes the screen and is thrown on to the caller.
	ViewPtr showScene(const std::string &name, const ScreenArgs &args = {}); // closes the previous scene view
	ViewPtr show(const std::string &name, const ScreenArgs &args = {}) { return showBase(UIType::Panel, name, true, args); }
	ViewPtr showMulti(const std::string &name, const ScreenArgs &args = {}) { return showBase(UIType::Panel, name, false, args); }
	ViewPtr showMenu(const std::string &name, const ScreenArgs &args = {})
	{
		return showBase(UIType::FuncMenu, name, true, args);
	}
	ViewPtr showBox(const std::string &name, const ScreenArgs &args = {}) { return showBase(UIType::Box, name, true, args); }
	ViewPtr showBoxMulti(const std::string &name, const ScreenArgs &args = {})
	{
		return showBase(UIType::Box, name, false, args);
	}
	ViewPtr showPlot(const std::string &name, const ScreenArgs &args = {}) { return showBase(UIType::Plot, name, true, args); }
	ViewPtr showGuide(const std::string &name, const ScreenArgs &args = {}) { return showBase(UIType::Guide, name, true, args); }
	ViewPtr showSysBox(const std::string &name, const ScreenArgs &args = {})
	{
		return showBase(UIType::SysBox, name, true, args);
	}
	ViewPtr showSysBoxMulti(const std::string &name, const ScreenArgs &args = {})
	{
		return showBase(UIType::SysBox, name, false, args);
	}
	ViewPtr showTip(const std::string &name, const ScreenArgs &args = {}) { return showBase(UIType::Tip, name, true, args); }
	ViewPtr showTipMulti(const std::string &name, const ScreenArgs &args = {})
	{
		return showBase(UIType::Tip, name, false, args);
	}
	ViewPtr showBase(UIType layer, const std::string &name, bool unique = false, const ScreenArgs &args = {});

	// The same by type: showBox<AcademyExpansionView>({...}) on the layer that is asked for.
	template <class T> ViewRef<T> show(typename T::Args args = {}, UIType layer = UIType::Panel, bool unique = true)
	{
		ViewPtr view = showBase(layer, Screen<T>::nameOf(), unique, ScreenArgs::of(std::move(args)));
		return ViewRef<T>(static_cast<T *>(view.get()));
	}
	template <class T> ViewRef<T> showBox(typename T::Args args = {}) { return show<T>(std::move(args), UIType::Box); }
	template <class T> ViewRef<T> showTip(typename T::Args args = {}) { return show<T>(std::move(args), UIType::Tip); }

	// Opens at once or, while another view of this queue is open, when a view of the same layer closes. Panel, Box or Tip.
	ViewPtr showOneByOne(const std::string &name, UIType layer, bool unique = true, const ScreenArgs &args = {});
	void showOneByOneListener(basePanel &closed);

	// A view without a place of its own: the caller adds its node somewhere.
	ViewPtr create(const std::string &name, const ScreenArgs &args = {}, bool *fromCache = nullptr);
	void addPreLoadUI(const std::string &name, UIType layer = UIType::Panel); // built ahead of use, into the cache

	// --- closing. With cleanup at once, else with the view's own closing animation.
	void close(const ViewPtr &view, bool cleanup = false);
	void closeByName(const std::string &name, bool cleanup = false, std::optional<size_t> index = {});
	void closeAll(bool cleanup = false); // Plot, Guide and Tip views stay on screen, but are forgotten
	void closeAllImmediately(bool cleanup = false);
	void closeAllExceptA(const std::vector<std::string> &names, bool cleanup = false);
	void closeAllExcept(const std::string &name, bool cleanup = false);
	bool isExitUI() const;

	// --- asking
	ViewPtr getByName(const std::string &name, std::optional<size_t> index = {}) const; // of several the newest; index from 1
	template <class T> ViewRef<T> get() const { return ViewRef<T>(static_cast<T *>(getByName(Screen<T>::nameOf()).get())); }
	ViewPtr getPrePanel(const std::string &name) const;
	ViewPtr getStackTop() const { return stack_.empty() ? ViewPtr() : stack_.back(); }
	const std::vector<ViewPtr> &getStack() const { return stack_; }
	bool isVisible(const std::string &name) const;
	bool getViewVisibleForSysID(int sysID) const; // the entry screen of a system
	ViewPtr getSceneView() const { return tabBarPanel_; }
	std::string getStackString() const;
	void printState() const;

	// --- the back key
	void pressBackKey(); // whatever lies above answers first, and nobody hears it whom the player can't see
	bool navigateBack(int levels = 1, bool force = false);
	void setCantNavigateBack(bool locked) { bCantNavigate_ = locked; }
	bool isCantNavigateBack() const { return bCantNavigate_; }
	std::function<bool()> isLoading; // the loading overlay is up: the back key does nothing

	// How many seconds the views below the next covering view stay visible; used once.
	void setNextDelayHideTime(double seconds) { nextDelayHideTime_ = seconds; }
	void resetNextDelayHideTime() { nextDelayHideTime_.reset(); }

	// --- for the screen base and the game flow
	void putInCache(basePanel &view);
	void forget(basePanel &gone); // it has left the scene without being closed
	void checkAndCleanNodeFromCacheNode(bool force = false);
	void adapterMenuZOrder(basePanel &menu); // just above the topmost Scene or Panel view
	void disconnect();
	void restore();
	void checkAndRecoverMgr(); // builds the main view again when nothing is open shortly after
	std::function<void(const std::string &cue)> playSound;
	bool isWeakDevice = false;             // backdrops are coarser
	std::function<bool()> isShortOfMemory; // true on a weak device that needs memory: cached views are freed then...
	std::function<void()> freeResources;   // ...and this is called
	std::function<void()> creatMainView;
	std::function<double()> clock;                      // wall seconds
	std::function<void(const std::string &)> onRecover; // told the state that was found
	void clear();                                       // forgets everything and closes nothing
	std::deque<std::string> history;                    // what was opened and closed last: see viewHistory.h

private:
	using Layer = std::vector<ViewPtr>;
	struct Request {
		std::string name;
		UIType layer;
		bool unique;
		ScreenArgs args;
	};

	struct Services;
	ViewPtr build(const std::string &name);
	bool unregister(const ViewPtr &view); // whether it was open
	void place(const ViewPtr &view, UIType layer, const std::string &name, bool unique, bool isNew);
	ViewPtr fromCache(const std::string &name);
	void adaptZOrder(basePanel &view, bool isOpen);
	void hidePrePanel(basePanel &view);
	void recoverPrePanel(bool hid);
	ViewPtr getStackFront() const;
	bool showUIInQuene(UIType layer);
	void liveBlur();
	double now() const;

	Hidden<Services> services_; // what else every screen finds: toasts, popups, tap effects
	Ref<Node> scene_, root_;
	std::map<UIType, Layer> ui_;
	std::map<std::string, ViewPtr> mapName2Obj_;
	std::map<std::string, Layer> multiMap_;
	std::vector<ViewPtr> stack_;
	ViewPtr tabBarPanel_;
	std::set<std::string> createLock_;
	std::vector<ViewPtr> viewsCache_;
	std::map<UIType, std::deque<Request>> uiQuene_;
	bool bShowFirstQuene_ = false, bCantNavigate_ = false, recovering_ = false;
	std::optional<double> nextDelayHideTime_;
	double defaultDelayHideTime_ = 0.5;
};

extern UIMgr *gUIMgr;

} // namespace game
