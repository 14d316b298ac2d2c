#pragma once

#include "engine/node/Action.h"
#include "engine/node/Node.h"

#include <cstdint>

namespace engine {

class Groups;
class Pictures;
class TouchDispatcher;

// How large the window is and what of it the game may use. Screens stand on size().
struct ScreenMetrics {
	Size sizeInPixels{640, 1136}, realSize{640, 1136}, size{640, 1136}, designSize{640, 960};
	Insets insets; // in points, 0 without a notch
	double contentScaleFactor = 1, labelScaleFactor = 1;
	Point centre() const { return {size.width / 2, size.height / 2 + insets.bottom}; }
};

// How a scene of a chosen size fits the window: all of it is seen, or one side is kept and the other follows the window.
enum class DesignFit { showAll, fixedWidth, fixedHeight };

// Runs the frames: events and answers from outside, timers, actions, layout, drawing, release.
//
// One at a time; director() finds it. Everything happens on the thread that calls frame().
class Director {
public:
	Director();
	~Director();

	void frame(double seconds); // without drawing
	void draw(Painter &painter,
			  double paintingSeconds = 1e9); // how long new scenery may take; the rest of it comes in later drawings
	// Called each frame before the timers: platform events, answers of jobs, HTTP and sockets.
	void addSource(const Owner &owner, std::function<void()> poll);

	Node &scene() { return *scene_; }
	void runScene(const Ref<Node> &scene); // the old one ends with clean-up
	Scheduler &scheduler() { return *scheduler_; }
	ActionManager &actions() { return *actions_; }
	TouchDispatcher &touches() { return *touches_; }
	Pictures &pictures() { return *pictures_; }
	Groups &groups() { return *groups_; }
	Painter &painter();                // the window's; without a window one that only records
	void setPainter(Painter *painter); // the window's; null when it closes
	std::shared_ptr<const FrameClock> clock() const { return clock_; }
	// For a battle that has a clock of its own: call step(seconds) on both by hand, on the scheduler first.
	Ref<Scheduler> newScheduler() { return make<Scheduler>(clock_); }
	Ref<ActionManager> newActionManager() { return make<ActionManager>(clock_); }

	const ScreenMetrics &screen() const { return screen_; }
	void setScreen(Size pixels, Insets pixelInsets = {}); // lays everything out again
	void setDesignResolution(Size size, DesignFit fit);   // for tools; without a size the scene is as large as players see it

	void endAfterFrame(const Ref<Node> &node);  // unless it has a parent again or is held
	void layoutLater(const Ref<Node> &node);    // once before the next drawing, inner ones first
	void later(std::function<void()> callback); // at the end of this frame; for what must not happen inside a dispatch

private:
	friend class Object;
	friend class Node;
	void bury(Object *object);
	void buryView(std::shared_ptr<View> view);
	void releaseDead();
	void layout();

	std::shared_ptr<FrameClock> clock_ = std::make_shared<FrameClock>();
	Ref<Scheduler> scheduler_;
	Ref<ActionManager> actions_;
	std::unique_ptr<TouchDispatcher> touches_;
	std::unique_ptr<Pictures> pictures_;
	std::unique_ptr<Groups> groups_;
	std::unique_ptr<Painter> recorder_;
	Painter *painter_ = nullptr;
	Ref<Node> scene_;
	ScreenMetrics screen_;
	Size design_; // chosen by a tool, else none
	DesignFit designFit_ = DesignFit::showAll;
	std::vector<std::pair<Owner::Life, std::function<void()>>> sources_;
	NodeList loose_, toLayout_;
	std::vector<std::function<void()>> later_;
	std::vector<Object *> dead_;
	std::vector<std::shared_ptr<View>> deadViews_;
	bool ending_ = false;
};

Director &director();
bool hasDirector();

} // namespace engine
