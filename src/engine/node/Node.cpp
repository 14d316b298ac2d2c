/*
 * Keeps the tree of nodes and what each one carries: place, look, timers, actions and views.
 * Children are sorted by z and parts stand in a list of their own; both are entered, left, paused
 * and ended together through below(). Handlers may change the tree while it is being walked, so
 * walks over it use copies and check parent_ and running_ again before each step. Setters only
 * mark the transform as stale, and transform() works it out when it is next asked for. A removed
 * node ends after the frame through the director, unless it has found a parent or a holder by
 * then.
 */
#include "engine/node/Node.h"

#include "engine/base/Log.h"
#include "engine/draw/DrawState.h"
#include "engine/draw/Groups.h"
#include "engine/draw/Program.h"
#include "engine/node/Action.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"

namespace engine {

// Most nodes have neither timers nor a pair of their own.
struct Node::Timing {
	// May contain timers that have already ended; schedule() clears them out from time to time.
	std::vector<Scheduler::Handle> timers;
	Ref<Scheduler> scheduler;
	Ref<ActionManager> actions;
	// Whether children and parts, present and future, get the same pair.
	bool passOn = false;
};

Node::Node() = default;
Node::~Node()
{
	for (auto &child : below()) // of one that had ended already
		child->parent_ = nullptr;
	dropLook();
}

// --- tree

void Node::place(const Ref<Node> &child, int z)
{
	changed_ |= children_.empty(); // what goes down to children is worked out only for those who have some
	if (hasDirector())
		director().groups().treeChanged();
	child->z_ = z;
	// Finds the first child with a greater z, so a newcomer stands after its equals: z of 0, 0, 1
	// plus another 0 puts it third.
	auto place = std::upper_bound(children_.begin(), children_.end(), z,
								  [](int value, const Ref<Node> &other) { return value < other->z_; });
	children_.insert(place, child);
	onChildrenChanged();
}

void Node::addChild(const Ref<Node> &child, int z, std::string_view name)
{
	if (!name.empty())
		child->name_ = name;
	// A node that stands above this one, or is this one, would close a ring, and walks along
	// parent_ would never end.
	if (child->parent_ || !child || isInside(*child)) {
		reportTrouble("cannot add \"" + child->name_ + "\" to \"" + name_ + "\": " +
					  (!child           ? "it has ended"
					   : child->parent_ ? "it has a parent"
										: "that stands in it"));
		return;
	}
	child->parent_ = this;
	child->changed_ = true;
	place(child, z);
	// Before entering, so that timers started by enter handlers already run on the passed pair.
	if (timing_ && timing_->passOn)
		child->setTiming(timing_->scheduler, timing_->actions, true);
	if (running_)
		child->enterScene();
}

void Node::addChild(const Ref<Node> &child)
{
	addChild(child, child->z_);
}

void Node::addPart(const Ref<Node> &part, bool behind)
{
	if (!parts_)
		parts_ = std::make_unique<NodeList>();
	// drawParts() visits in list order, so a part at the beginning is drawn before the others.
	parts_->insert(behind ? parts_->begin() : parts_->end(), part);
	part->parent_ = this;
	if (timing_ && timing_->passOn)
		part->setTiming(timing_->scheduler, timing_->actions, true);
	if (running_)
		part->enterScene();
}

NodeList Node::getParts() const
{
	return parts_ ? *parts_ : NodeList();
}

void Node::drawParts(Painter &painter, const DrawState &state)
{
	if (parts_)
		for (size_t i = 0; i < parts_->size(); i++)
			(*parts_)[i]->visit(painter, state);
}

NodeList Node::below() const
{
	// A copy whose references hold the nodes, so callers can walk it while handlers add and
	// remove.
	NodeList all = children_;
	if (parts_)
		all.insert(all.end(), parts_->begin(), parts_->end());
	return all;
}

void Node::detach(Node &child)
{
	// Parts leave without a word to groups or onChildrenChanged(), which are told about children
	// only.
	if (parts_ && std::erase(*parts_, &child))
		child.parent_ = nullptr;
	auto at = std::find(children_.begin(), children_.end(), &child);
	if (at == children_.end())
		return;
	if (hasDirector())
		director().groups().treeChanged();
	child.parent_ = nullptr;
	children_.erase(at);
	onChildrenChanged();
}

void Node::removeFromParent(bool cleanup)
{
	// detach() drops the parent's reference, which may be the last one.
	Ref<Node> self(this);
	// By index, here and in the other walks over views, because a handler may add or remove views
	// and so end iterators. A view that returns true has taken over the removal.
	for (size_t i = 0; i < views_.size(); i++)
		if (views_[i]->onRemoveNode(cleanup))
			return;
	if (!parent_)
		return;
	// Leaves while parent_ is still set, so exit handlers can look upwards.
	exitScene();
	if (parent_) // an exit handler may have removed it already
		parent_->detach(*this);
	// Without cleanup the actions stay with the node, for it may be added again.
	if (cleanup) {
		stopAllActions();
		director().endAfterFrame(self);
	}
}

void Node::removeAllChildren()
{
	for (size_t i = 0; i < views_.size(); i++)
		if (views_[i]->onRemoveAllChildren())
			return;
	auto children = children_; // what comes while they leave stays
	for (auto &child : children)
		if (child->parent_ == this)
			child->exitScene();
	// Children that an exit handler moved elsewhere belong to others now and must not be ended.
	std::erase_if(children, [this](auto &child) { return child->parent_ != this; });
	if (children.empty())
		return;
	for (auto &child : children) {
		child->parent_ = nullptr;
		director().endAfterFrame(child);
	}
	// The leaving children have no parent any more, so exactly those go; what was added meanwhile
	// still names this node.
	std::erase_if(children_, [this](auto &child) { return child->parent_ != this; });
	director().groups().treeChanged();
	onChildrenChanged();
}

void Node::moveTo(Node &parent)
{
	Ref<Node> self(this);
	if (parent_)
		parent_->detach(*this);
	// Between two running parents the node neither exits nor enters, so its handlers are not
	// called and its timers go on.
	bool wasRunning = running_;
	parent_ = &parent;
	changed_ = true;
	parent.place(self, z_);
	if (parent.running_ && !wasRunning)
		enterScene();
	else if (!parent.running_ && wasRunning)
		exitScene();
}

void Node::setLocalZOrder(int z)
{
	Ref<Node> self(this);
	z_ = z;
	// Also for an unchanged z, which puts the node after its equals. A part is not found in
	// children_ and only keeps the number.
	if (parent_ && std::erase(parent_->children_, self)) // parts have no order of their own
		parent_->place(self, z);
}

Ref<Node> Node::childByName(std::string_view name) const
{
	for (auto &child : children_)
		if (child->name_ == name)
			return child;
	return {};
}

Ref<Node> Node::find(std::string_view name) const
{
	// A direct child wins over a deeper one of the same name; below that the search goes branch by
	// branch. Parts are not searched.
	if (Ref<Node> own = childByName(name); own.get())
		return own;
	for (auto &child : children_)
		if (!child->children_.empty())
			if (Ref<Node> found = child->find(name); found.get())
				return found;
	return {};
}

bool Node::isInside(const Node &ancestor) const
{
	// Starts with the node itself, so a node counts as inside itself.
	for (const Node *node = this; node; node = node->parent_)
		if (node == &ancestor)
			return true;
	return false;
}

void Node::enterScene()
{
	if (running_ || !alive())
		return;
	// Set before the handlers, so that a child added in onEnter() enters at once; the walk below
	// then passes over it, as it is already running.
	running_ = true;
	if (!paused_ && timing_)
		for (auto handle : timing_->timers)
			getScheduler().setPaused(handle, false);
	Ref<Node> self(this);
	onEnter();
	for (size_t i = 0; i < views_.size() && running_; i++)
		views_[i]->onEnter();
	auto children = below();
	// A handler may have taken this node out of the scene or the child out of this node, so both
	// are checked each time.
	for (auto &child : children)
		if (running_ && child->parent_ == this)
			child->enterScene();
}

void Node::exitScene()
{
	if (!running_)
		return;
	// Cleared first, so a second call from an exit handler returns at once.
	running_ = false;
	if (timing_)
		for (auto handle : timing_->timers)
			getScheduler().setPaused(handle, true);
	Ref<Node> self(this);
	onExit();
	for (size_t i = 0; i < views_.size(); i++)
		views_[i]->onExit();
	auto children = below();
	for (auto &child : children)
		if (child->parent_ == this)
			child->exitScene();
}

// --- geometry

void Node::setPosition(Point position)
{
	if (position == position_)
		return;
	position_ = position;
	placed_ = true;
	// A mere move changes only the translation, and pivot_ is still valid. If the transform is
	// stale, transform() will use the new position anyway.
	if (!moved_) {
		transform_.tx = position.x - pivot_.x;
		transform_.ty = position.y - pivot_.y;
	}
}

void Node::setScale(double x, double y)
{
	if (scale_ == Point{x, y})
		return;
	scale_ = {x, y};
	moved();
}

void Node::setRotation(double degrees)
{
	if (rotation_ == degrees)
		return;
	rotation_ = degrees;
	moved();
}

void Node::setSkew(Point degrees)
{
	skew_ = degrees;
	moved();
}

void Node::setRotation3D(Vec3 degrees)
{
	turn_ = {degrees.x, degrees.y};
	rotation_ = degrees.z;
	moved();
}

void Node::setAnchorPoint(Point fraction)
{
	if (anchor_ == fraction)
		return;
	anchor_ = fraction;
	moved();
}

void Node::setAnchorHonoured(bool honoured)
{
	anchorHonoured_ = honoured;
	moved();
}

void Node::setContentSize(Size size)
{
	if (size == size_)
		return;
	size_ = size;
	// The pivot is a fraction of the size, so a new size shifts the node.
	moved();
	for (size_t i = 0; i < views_.size(); i++)
		views_[i]->onResize();
	if (parent_)
		parent_->onChildrenChanged();
}

namespace {

struct Turn {
	double sine, cosine;
};

// Exact for quarters of a turn, and several times as fast as the library's, whose last digit nobody sees.
Turn turnOf(double degrees)
{
	if (degrees == 0)
		return {0, 1};
	constexpr double radians = M_PI / 180, many = 1e9;
	// Written as a negation so that NaN goes this way too; neither it nor a huge number could be
	// cast to an integer below.
	if (!(std::abs(degrees) < many))
		return {std::sin(degrees * radians), std::cos(degrees * radians)};
	// Rounds to the nearest quarter on either side of 0: 100 degrees give 1 with 10 left over,
	// -100 give -1 with -10 left over.
	auto quarters = int64_t(degrees * (1 / 90.0) + std::copysign(0.5, degrees));
	double x = (degrees - double(quarters) * 90) * radians, s = x * x; // an eighth of a turn at most: short series do
	double sine = x * (1 - s * (1 / 6.0 - s * (1 / 120.0 - s * (1 / 5040.0 - s * (1 / 362880.0 - s * (1 / 39916800.0))))));
	double cosine =
		1 - s * (1 / 2.0 - s * (1 / 24.0 - s * (1 / 720.0 - s * (1 / 40320.0 - s * (1 / 3628800.0 - s * (1 / 479001600.0))))));
	// An odd quarter swaps the two: for 100 degrees the sine becomes cos 10, about 0.985, and the
	// cosine -sin 10, about -0.174. The second bit stands for half a turn and flips both signs;
	// this holds for negative quarters too.
	if (quarters & 1)
		sine = std::exchange(cosine, -sine);
	return quarters & 2 ? Turn{-sine, -cosine} : Turn{sine, cosine};
}

} // namespace

const Affine &Node::transform() const
{
	if (!moved_)
		return transform_;
	moved_ = false;
	constexpr double radians = M_PI / 180;
	Affine m;
	if (rotation_ != 0 || turn_ != Point() || skew_ != Point()) {
		// Negated, so positive degrees turn clockwise where y points up.
		auto [sine, cosine] = turnOf(-rotation_);
		// Turns about the other axes only shorten the picture, without perspective: turn_.y of 60
		// halves the width, and 90 makes it exactly 0.
		double x = scale_.x * turnOf(turn_.y).cosine, y = scale_.y * turnOf(turn_.x).cosine;
		m = {cosine * x, sine * x, -sine * y, cosine * y, 0, 0};
		if (skew_ != Point())
			m = m * Affine{1, std::tan(skew_.y * radians), std::tan(skew_.x * radians), 1, 0, 0};
	} else {
		m = {scale_.x, 0, 0, scale_.y, 0, 0};
	}
	// The pivot is where the anchor lands after scaling and turning. Size 100 x 50, anchor 0.5 and
	// 0.5, scale 2: pivot {50, 25}, pivot_ {100, 50}, so at position {300, 200} the corner lies at
	// {200, 150}.
	Point pivot{anchor_.x * size_.width, anchor_.y * size_.height};
	pivot_ = {m.a * pivot.x + m.c * pivot.y, m.b * pivot.x + m.d * pivot.y};
	// The anchor then remains the centre of scaling and turning, but an unscaled node has its
	// corner at the position: in the example above the corner goes to {250, 175}, and at scale 1
	// to {300, 200}.
	if (!anchorHonoured_)
		pivot_ = pivot_ - pivot;
	m.tx = position_.x - pivot_.x;
	m.ty = position_.y - pivot_.y;
	return transform_ = m;
}

Affine Node::worldTransform() const
{
	Affine world = transform();
	// Each parent goes on the left, so its transform is applied after those below it.
	for (const Node *node = parent_; node; node = node->parent_)
		world = node->transform() * world;
	return world;
}

Rect Node::box() const
{
	return transform().box({0, 0, size_.width, size_.height});
}

Rect Node::cascadeBox() const
{
	std::optional<Rect> all;
	auto add = [&](const Rect &box) { all = all ? all->unite(box) : box; };
	if (size_.width > 0 && size_.height > 0)
		add({0, 0, size_.width, size_.height});
	// Each child's box is already in this node's coordinates, so the transform is applied once, at
	// the end. Hidden children and boxes without any extent do not count; if nothing remains, the
	// result is the bare position.
	for (auto &child : children_)
		if (child->visible_)
			if (Rect box = child->cascadeBox(); box.width > 0 || box.height > 0)
				add(box);
	return all ? transform().box(*all) : Rect{position_.x, position_.y, 0, 0};
}

bool Node::hits(Point world) const
{
	Affine place = worldTransform();
	// Asked first because a flat transform has no inverse.
	bool isFlat = place.a * place.d == place.b * place.c; // scaled to nothing
	return !isFlat && Rect{0, 0, size_.width, size_.height}.contains(place.inverse()(world));
}

// --- look

void Node::setVisible(bool visible)
{
	if (visible == visible_)
		return;
	visible_ = visible;
	changed_ = true;
	if (parent_)
		parent_->onChildrenChanged();
}

bool Node::isShown() const
{
	// Looks at visibility only; a node with opacity 0 counts as shown.
	for (const Node *node = this; node; node = node->parent_)
		if (!node->visible_)
			return false;
	return true;
}

void Node::setOpacity(double opacity)
{
	if (opacity == opacity_)
		return;
	opacity_ = opacity;
	changed_ = true;
}

void Node::setColor(Color color)
{
	if (color_ == color)
		return;
	color_ = color;
	changed_ = true;
}

void Node::setCascadeOpacityEnabled(bool cascade)
{
	changed_ |= cascadeOpacity_ != cascade;
	cascadeOpacity_ = cascade;
}

void Node::setCascadeColorEnabled(bool cascade)
{
	changed_ |= cascadeColor_ != cascade;
	cascadeColor_ = cascade;
}

void Node::setCascadeOpacityEnabledEx(bool cascade)
{
	setCascadeOpacityEnabled(cascade);
	for (auto &child : children_)
		child->setCascadeOpacityEnabledEx(cascade);
}

void Node::setCascadeColorEnabledEx(bool cascade)
{
	setCascadeColorEnabled(cascade);
	for (auto &child : children_)
		child->setCascadeColorEnabledEx(cascade);
}

// --- timers and actions

Scheduler &Node::getScheduler() const
{
	// Each half of the pair falls back to the director's by itself when it is null.
	return timing_ && timing_->scheduler ? *timing_->scheduler : director().scheduler();
}
ActionManager &Node::getActionManager() const
{
	return timing_ && timing_->actions ? *timing_->actions : director().actions();
}

Scheduler::Handle Node::schedule(Scheduler::Tick tick, double interval, int priority)
{
	if (!timing_)
		timing_ = std::make_unique<Timing>();
	// A timer of a node outside the scene, or of a paused one, starts paused; enterScene() or
	// resume() sets it going.
	auto handle = getScheduler().schedule(*this, std::move(tick), interval, paused_ || !running_, priority);
	// Keeps the list from growing without end in a node that often starts short timers.
	if (timing_->timers.size() >= 16)
		std::erase_if(timing_->timers, [&](auto old) { return !getScheduler().isScheduled(old); });
	timing_->timers.push_back(handle);
	return handle;
}

Scheduler::Handle Node::after(double seconds, std::function<void()> callback)
{
	// The callback needs a handle that exists only once schedule() has returned, so both share one
	// that is filled in afterwards. Unscheduling on the first tick is what makes the timer fire
	// once.
	auto handle = std::make_shared<Scheduler::Handle>();
	*handle = schedule(
		[this, handle, callback = std::move(callback)](double) {
			unschedule(*handle);
			callback();
		},
		seconds);
	return *handle;
}

void Node::unschedule(Scheduler::Handle handle)
{
	// Only a handle that this node lists is passed on, so another node's timer is left alone.
	if (timing_ && std::erase(timing_->timers, handle))
		getScheduler().unschedule(handle);
}

Ref<Action> Node::run(const Ref<Action> &given, int tag)
{
	Ref<Action> action = given ? given : given->copy(); // one that has ended begins anew
	if (tag != -1)
		action->setTag(tag);
	// A node that has ended gets the action back without starting it.
	if (alive())
		getActionManager().run(*this, action);
	return action;
}

void Node::stopAction(const Ref<Action> &action)
{
	getActionManager().stop(action);
}
void Node::stopActionByTag(int tag)
{
	getActionManager().stop(getActionByTag(tag));
}
void Node::stopAllActions()
{
	getActionManager().stopAll(*this);
}
Ref<Action> Node::getActionByTag(int tag) const
{
	return getActionManager().byTag(*this, tag);
}

void Node::pause(bool descendants)
{
	// Kept apart from running_, so a pause outlasts leaving and entering the scene. Timers go only
	// while the node is running and not paused.
	paused_ = true;
	if (timing_)
		for (auto handle : timing_->timers)
			getScheduler().setPaused(handle, true);
	if (descendants)
		for (auto &child : below())
			child->pause(true);
}

void Node::resume(bool descendants)
{
	paused_ = false;
	// Outside the scene only the flag is cleared, and enterScene() starts the timers later.
	if (timing_ && running_)
		for (auto handle : timing_->timers)
			getScheduler().setPaused(handle, false);
	if (descendants)
		for (auto &child : below())
			child->resume(true);
}

void Node::setTiming(const Ref<Scheduler> &scheduler, const Ref<ActionManager> &actions, bool passOn)
{
	if (!timing_)
		timing_ = std::make_unique<Timing>();
	ActionManager &before = getActionManager();
	// Looked up before the fields change, as timers and actions must be moved from the old pair to
	// the new one. The reference keeps the old scheduler until its timers have left.
	Ref<Scheduler> former(&getScheduler());
	timing_->scheduler = scheduler;
	timing_->actions = actions;
	timing_->passOn = passOn;
	before.moveTo(*this, getActionManager());
	for (auto handle : timing_->timers)
		former->moveTo(getScheduler(), handle);
	if (passOn)
		for (auto &child : below())
			child->setTiming(scheduler, actions, true);
}

// --- views, copies, end

void Node::addView(std::shared_ptr<View> view)
{
	// The pointer is moved into the list on the next line, so the view is reached through this
	// reference.
	View &added = *view;
	views_.push_back(std::move(view));
	if (!alive())
		added.endLife(); // it came too late: nothing will call it
	if (running_)
		added.onEnter();
}

void Node::removeView(View &view)
{
	for (auto at = views_.begin(); at != views_.end(); ++at)
		if (at->get() == &view) {
			// Ended at once, so that it gets no more calls, but released only after the frame.
			view.endLife();
			director().buryView(std::move(*at)); // it may be the one that is calling
			views_.erase(at);
			return;
		}
}

Ref<Node> Node::makeClone() const
{
	return make<Node>();
}

Ref<Node> Node::clone() const
{
	Ref<Node> copy = makeClone();
	copyTo(*copy);
	for (auto &child : children_)
		copy->addChild(child->clone());
	// Views are not copied here; each is told of the copy once the children stand in it, and
	// decides for itself. Parts, timers and actions are not carried over by this method.
	for (auto &view : views_)
		view->onClone(*copy);
	return copy;
}

void Node::copyTo(Node &copy) const
{
	copy.name_ = name_;
	copy.tag_ = tag_;
	copy.z_ = z_;
	copy.position_ = position_;
	copy.scale_ = scale_;
	copy.rotation_ = rotation_;
	copy.skew_ = skew_;
	copy.turn_ = turn_;
	copy.anchor_ = anchor_;
	copy.anchorHonoured_ = anchorHonoured_;
	// Through the setter, unlike the fields around it, so that views of the copy hear of the size.
	copy.setContentSize(size_);
	copy.opacity_ = opacity_;
	copy.color_ = color_;
	copy.visible_ = visible_;
	copy.cascadeOpacity_ = cascadeOpacity_;
	copy.cascadeColor_ = cascadeColor_;
	copyLook(copy);
	// The fields were written directly, so the transform has to be marked as stale by hand.
	copy.moved();
}

void Node::onReleased()
{
	// With the last reference gone and no parent, the node still lives until the end of the frame
	// and is saved if it is added somewhere before.
	if (!parent_)
		director().endAfterFrame(Ref<Node>(this));
}

void Node::onDispose()
{
	// Without a director there are no timers or actions to stop and nowhere to bury views, so only
	// the tree is taken apart.
	if (hasDirector()) {
		exitScene();
		if (parent_)
			parent_->detach(*this);
		stopAllActions();
		// Swapped out first, so that views_ is already empty while the views end.
		for (auto &view : std::exchange(views_, {})) {
			view->endLife();
			director().buryView(std::move(view));
		}
	}
	// The copy holds the children while both lists are emptied. Those held elsewhere live on
	// without a parent; the others end with this node.
	auto children = below();
	children_.clear();
	parts_.reset();
	for (auto &child : children) {
		child->parent_ = nullptr;
		if (!child->isHeld())
			child->dispose();
	}
	dropLook();
	// Last, because stopping the actions above still needs the node's own manager.
	timing_.reset();
}

} // namespace engine
