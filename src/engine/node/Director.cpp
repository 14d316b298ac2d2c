/*
 * Owns the services of the running game and drives them once a frame: outside sources first, then
 * timers, actions and layout, then postponed callbacks and the release of what has ended. draw()
 * settles the layout again before it visits the scene. Nothing is deleted where it ends; nodes,
 * objects and views wait in lists that releaseDead() empties. Lists are swapped out or copied
 * before they are walked, so handlers may add to them meanwhile. One director stands at a time,
 * and nodes reach it through director().
 */
#include "engine/node/Director.h"

#include "engine/base/Errors.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Groups.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Scenery.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Touch.h"
#include "engine/node/View.h"

namespace engine {

namespace {
Director *current = nullptr;
}

Director &director()
{
	if (!current)
		throw std::logic_error("no director stands");
	return *current;
}

bool hasDirector()
{
	return current;
}

Director::Director()
{
	if (current)
		throw std::logic_error("a second director");
	// Set before the first scene is made, for nodes find their timers and actions through
	// director().
	current = this;
	scheduler_ = make<Scheduler>(clock_);
	actions_ = make<ActionManager>(clock_);
	touches_ = std::make_unique<TouchDispatcher>();
	pictures_ = std::make_unique<Pictures>();
	groups_ = std::make_unique<Groups>();
	runScene(make<Node>());
}

Director::~Director()
{
	// From here on layoutLater() takes nothing, so the tree can come apart without queueing nodes
	// again.
	ending_ = true;
	touches_->cancelAll();
	scene_->exitScene();
	scene_->dispose();
	scene_ = nullptr;
	sources_.clear();
	// The callbacks are dropped here, not called.
	while (!later_.empty()) // the end of one may add another
		std::exchange(later_, {}).clear();
	toLayout_.clear();
	scheduler_->dispose();
	actions_->dispose();
	// Ending nodes still stop their actions through the manager, so this comes before both
	// managers go.
	releaseDead();
	scheduler_ = nullptr;
	actions_ = nullptr;
	touches_.reset();
	recorder_.reset();
	pictures_.reset();
	releaseDead();
	// Last, because the ends above still call director().
	current = nullptr;
}

void Director::frame(double seconds)
{
	clock_->number++;
	clock_->running = true;
	// A poll may add a source, which could move the vector's storage; the copy stays whole, and
	// the new source is first polled in the next frame.
	auto sources = sources_;
	for (auto &[owner, poll] : sources)
		if (!owner.expired())
			guarded(poll);
	std::erase_if(sources_, [](auto &source) { return source.first.expired(); });
	scheduler_->step(seconds);
	actions_->step(seconds);
	layout();
	clock_->running = false;
	// What a callback posts with later() waits for the end of the next frame, so a callback that
	// posts itself again cannot hang this one.
	for (auto &callback : std::exchange(later_, {}))
		guarded(callback);
	releaseDead();
}

void Director::draw(Painter &painter, double paintingSeconds)
{
	layout();
	paintingSeconds >= Scenery::untilPainted ? pictures_->finishAll() : pictures_->takePainted(paintingSeconds);
	painter.root = scene_.get();
	pictures_->scenery().beginDrawing(paintingSeconds);
	pictures_->figures().areAwaited = paintingSeconds >= Scenery::untilPainted;
	scene_->visit(painter, DrawState());
	pictures_->figures().areAwaited = true; // by who draws one by itself
	pictures_->scenery().endDrawing();
}

Painter &Director::painter()
{
	if (painter_)
		return *painter_;
	if (!recorder_)
		recorder_ = std::make_unique<Painter>(std::make_unique<RecordingGpu>());
	return *recorder_;
}

void Director::setPainter(Painter *painter)
{
	painter_ = painter;
}

void Director::addSource(const Owner &owner, std::function<void()> poll)
{
	// Only the owner's life is kept. Once it has expired, frame() skips the source and erases it.
	sources_.emplace_back(owner.life(), std::move(poll));
}

void Director::runScene(const Ref<Node> &scene)
{
	// Null only in the constructor's call. The old scene has left and ended before the new one
	// enters.
	if (scene_) {
		scene_->exitScene();
		scene_->dispose();
	}
	scene_ = scene;
	scene_->setName("MainScene");
	scene_->setContentSize(screen_.realSize);
	scene_->enterScene();
}

void Director::setScreen(Size pixels, Insets pixelInsets)
{
	// Narrow windows are 640 points wide; wider ones 1136 high, up to 1050 wide. Still wider ones show what stands beside the
	// scene.
	screen_.sizeInPixels = pixels;
	double width = 640, height = pixels.height * 640 / pixels.width;
	// Compares the window's proportions with 640 to 1136 without dividing. 1536 x 2048 pixels are
	// wider, so the height is 1136 and the width 1536 * 1136 / 2048 = 852 points.
	if (pixels.width * 1136 > pixels.height * 640) {
		height = 1136;
		width = std::min(1050.0, pixels.width * 1136 / pixels.height);
	}
	screen_.contentScaleFactor = pixels.height / height;
	if (design_.width > 0 && design_.height > 0) {
		// A 640 x 960 design in a 1280 x 720 window has across 2 and along 0.75. showAll takes
		// 0.75 and stays 640 x 960; fixedWidth takes 2 and becomes 640 x 360.
		double across = pixels.width / design_.width, along = pixels.height / design_.height;
		screen_.contentScaleFactor = designFit_ == DesignFit::showAll      ? std::min(across, along)
									 : designFit_ == DesignFit::fixedWidth ? across
																		   : along;
		width = designFit_ == DesignFit::fixedHeight ? pixels.width / along : design_.width;
		height = designFit_ == DesignFit::fixedWidth ? pixels.height / across : design_.height;
	}
	screen_.realSize = {width, height};
	screen_.labelScaleFactor = screen_.contentScaleFactor;
	double points = 1 / screen_.contentScaleFactor;
	screen_.insets = {pixelInsets.left * points, pixelInsets.right * points, pixelInsets.top * points,
					  pixelInsets.bottom * points};
	screen_.size = {width - screen_.insets.left - screen_.insets.right, height - screen_.insets.top - screen_.insets.bottom};
	scene_->setContentSize(screen_.realSize);
}

void Director::setDesignResolution(Size size, DesignFit fit)
{
	design_ = size;
	designFit_ = fit;
	// The insets are stored in points, so they go back to pixels by the old scale before
	// setScreen() replaces it.
	double scale = screen_.contentScaleFactor;
	const Insets &in = screen_.insets;
	setScreen(screen_.sizeInPixels, {in.left * scale, in.right * scale, in.top * scale, in.bottom * scale});
}

void Director::endAfterFrame(const Ref<Node> &node)
{
	loose_.push_back(node);
}
void Director::layoutLater(const Ref<Node> &node)
{
	if (!ending_)
		toLayout_.push_back(node);
}
void Director::later(std::function<void()> callback)
{
	later_.push_back(std::move(callback));
}
void Director::bury(Object *object)
{
	// The flag keeps an object from standing in the list twice, which would delete it twice.
	if (!std::exchange(object->buried_, true))
		dead_.push_back(object);
}

void Director::buryView(std::shared_ptr<View> view)
{
	deadViews_.push_back(std::move(view));
}

void Director::layout()
{
	// a layout may change the size of what stands around it; a tree that never settles is left after some rounds
	for (int round = 0; round < 16 && !toLayout_.empty(); round++) {
		// Nodes that ask again during onLayout() go to the next round.
		auto nodes = std::exchange(toLayout_, {});
		auto depth = [](const Node *node) {
			int n = 0;
			for (; node; node = node->getParent())
				n++;
			return n;
		};
		std::stable_sort(nodes.begin(), nodes.end(), [&](auto &a, auto &b) { return depth(a.get()) > depth(b.get()); });
		for (auto &node : nodes)
			if (node)
				node->onLayout();
	}
}

void Director::releaseDead()
{
	// Ending one thing may bury others, so this goes on until all three lists stay empty.
	while (!loose_.empty() || !dead_.empty() || !deadViews_.empty()) {
		for (auto &node : std::exchange(loose_, {}))
			if (node && !node->getParent() && !node->isHeld())
				node->dispose();
		auto dead = std::exchange(dead_, {});
		std::erase_if(dead, [](Object *object) {
			object->buried_ = false;
			if (object->refs_ > 0) // found again meanwhile, and buried again when that reference goes
				return true;
			object->refs_ = 1; // the ends below may take references and give them back
			return false;
		});
		for (Object *object : dead)
			object->dispose();
		std::exchange(deadViews_, {}).clear(); // their ends may still look at their nodes
		// Every object has been disposed before the first is deleted, so those that refer to each
		// other still find each other. One that gained a lasting reference in dispose() is not
		// deleted here.
		for (Object *object : dead)
			if (--object->refs_ == 0)
				delete object;
	}
}

} // namespace engine
