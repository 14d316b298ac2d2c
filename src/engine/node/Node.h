#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Hidden.h"
#include "engine/node/Object.h"
#include "engine/node/Scheduler.h"

#include <string>
#include <string_view>
#include <typeindex>

namespace engine {

class Action;
class ActionManager;
class Node;
class Painter;
class View;
class ProgramState;
struct Blend;
struct DrawState; // what a node hands down to its children while drawing: see draw/DrawState.h
struct Shown;
struct Look; // a node's own gray, mask, program, group: see draw/DrawState.h

using NodeList = std::vector<Ref<Node>>;

// A place in the scene: a tree of children, geometry, timers, actions, and the views that live on it.
//
// Children stand from the parent's lower-left corner and are drawn by z, equal z in the order of
// adding. A node removed from its parent ends after the frame unless it has a parent again or is held;
// removed without clean-up it stands still until it is added again.
class Node : public Object {
public:
	Node();
	~Node() override;

	// --- tree
	virtual void addChild(const Ref<Node> &child, int z, std::string_view name = {}); // scroll views pass it on to their content
	void addChild(const Ref<Node> &child);                                            // keeps its z and name
	const NodeList &getChildren() const { return children_; } // in drawing order; copy it to change the tree while walking
	Node *getParent() const { return parent_; }
	Ref<Node> childByName(std::string_view name) const; // of the direct children, the first; else empty
	// Of all descendants: a node's own children first, then all that is below the first child, below the second...
	Ref<Node> find(std::string_view name) const; // else empty
	template <class T> Ref<T> find(std::string_view name) const { return Ref<T>(dynamic_cast<T *>(find(name).get())); }
	// What a widget is made of stands under it, but not among its children; the widget draws it.
	NodeList getParts() const;
	void removeFromParent(bool cleanup = true);
	virtual void removeAllChildren();
	void moveTo(Node &parent);                  // with its actions and state, at the same coordinates
	bool isRunning() const { return running_; } // stands in the running scene
	bool isInside(const Node &ancestor) const;

	const std::string &getName() const { return name_; }
	void setName(std::string name) { name_ = std::move(name); }
	int getTag() const { return tag_; }
	void setTag(int tag) { tag_ = tag; }
	int getLocalZOrder() const { return z_; }
	void setLocalZOrder(int z); // also puts the node on top of its equals
	virtual const char *kind() const { return "Node"; }

	// --- geometry
	Point getPosition() const { return position_; }
	virtual void setPosition(Point position);
	void setPosition(double x, double y) { setPosition(Point{x, y}); }
	double getPositionX() const { return position_.x; }
	double getPositionY() const { return position_.y; }
	void setPositionX(double x) { setPosition(Point{x, position_.y}); }
	void setPositionY(double y) { setPosition(Point{position_.x, y}); }
	double getScaleX() const { return scale_.x; }
	double getScaleY() const { return scale_.y; }
	double getScale() const { return scale_.x; }
	void setScale(double x, double y);
	void setScale(double scale) { setScale(scale, scale); }
	void setScaleX(double x) { setScale(x, scale_.y); }
	void setScaleY(double y) { setScale(scale_.x, y); }
	double getRotation() const { return rotation_; }
	void setRotation(double degrees);
	Point getSkew() const { return skew_; }
	void setSkew(Point degrees);
	Vec3 getRotation3D() const { return {turn_.x, turn_.y, rotation_}; }
	void setRotation3D(Vec3 degrees); // seen without perspective
	Point getAnchorPoint() const { return anchor_; }
	void setAnchorPoint(Point fraction);
	// Off on layers: the position then is that of the lower-left corner, and turning stays about the anchor.
	bool isAnchorHonoured() const { return anchorHonoured_; }
	void setAnchorHonoured(bool honoured);
	Size getContentSize() const { return size_; }
	virtual void setContentSize(Size size);
	void setContentSize(double width, double height) { setContentSize(Size{width, height}); }

	const Affine &transform() const; // to the parent's space
	Affine worldTransform() const;
	Point toWorld(Point inNode) const { return worldTransform()(inNode); }
	Point toNode(Point inWorld) const { return worldTransform().inverse()(inWorld); }
	Rect box() const;             // in the parent's space
	Rect cascadeBox() const;      // with all visible descendants
	bool hits(Point world) const; // inside the content size

	// --- look
	bool isVisible() const { return visible_; } // the own flag
	void setVisible(bool visible);
	bool isShown() const;                          // and so are all parents
	double getOpacity() const { return opacity_; } // 0 to 255, fractions kept
	void setOpacity(double opacity);
	Color getColor() const { return color_; }
	void setColor(Color color);
	bool isCascadeOpacity() const { return cascadeOpacity_; }
	void setCascadeOpacityEnabled(bool cascade);
	bool isCascadeColor() const { return cascadeColor_; }
	void setCascadeColorEnabled(bool cascade);
	void setCascadeOpacityEnabledEx(bool cascade); // on all present descendants
	void setCascadeColorEnabledEx(bool cascade);
	// Gray in its general form: hue -180 to 180, saturation and lightness -100 to 100. Plain gray is (0, -100, 0).
	void setGray(bool gray);
	bool isGray() const;
	void setHsl(int hue, int saturation, int lightness); // counts while gray is on
	void setCascadeGrayEnabled(bool cascade);
	void setCascadeGrayEnabledEx(bool cascade); // on all present descendants
	void setBlendFunc(const Blend &blend);
	void setShine(uint8_t strength);                        // of all that is additive in it; 255: as its colours say
	void setProgramState(const Ref<ProgramState> &program); // none: the plain one
	const Ref<ProgramState> &getProgramState() const;
	void setClippingEnabled(bool clips); // to the content size
	bool isClippingEnabled() const;
	// What is drawn is multiplied by the sprite's alpha at that place of the screen, whether the sprite is shown or not.
	void setMask(const Ref<Node> &sprite); // of the node alone; with setMaskCascadeEx(true, true) of all in it
	void setMaskCascadeEx(bool self, bool descendants, bool join = false); // join: this node alone takes its parent's mask
	// Members of a render group are drawn at the place of its anchor, an empty node; 0: none.
	void setGroupID(int id, bool anchor = false);
	int getGroupID() const;
	void setGroupPassedOn(bool passOn); // children follow
	bool isGroupPassedOn() const;
	Look &look(); // all of it; made when asked for the first time
	const Look *ownLook() const { return look_.get(); }
	void lookChanged() { changed_ = true; } // after writing to look()

	// --- timers and actions; they end with the node and stand still while it is out of the scene
	Scheduler::Handle schedule(Scheduler::Tick tick, double interval = 0, int priority = 0);
	Scheduler::Handle after(double seconds, std::function<void()> callback);
	void unschedule(Scheduler::Handle handle);
	Ref<Action> run(const Ref<Action> &action, int tag = -1);
	void stopAction(const Ref<Action> &action);
	void stopActionByTag(int tag);
	void stopAllActions(); // not its children's
	Ref<Action> getActionByTag(int tag) const;
	void pause(bool descendants = false);
	void resume(bool descendants = false);
	bool isPaused() const { return paused_; }
	Scheduler &getScheduler() const;
	ActionManager &getActionManager() const;
	// Moves the node's timers and actions to another pair; with passOn to those of all descendants, later ones too.
	void setTiming(const Ref<Scheduler> &scheduler, const Ref<ActionManager> &actions, bool passOn = true);

	// --- views
	// The view of type T on this node, made when it is asked for the first time; or the node itself as a T.
	template <class T> T *as()
	{
		if constexpr (std::is_base_of_v<Node, T>) {
			return dynamic_cast<T *>(this);
		} else {
			for (auto &view : views_)
				if (auto found = dynamic_cast<T *>(view.get()))
					return found;
			auto made = std::make_shared<T>(*this);
			T *view = made.get();
			addView(std::move(made));
			return view;
		}
	}
	template <class T> T *has() const // the same, but makes none
	{
		for (auto &view : views_)
			if (auto found = dynamic_cast<T *>(view.get()))
				return found;
		return nullptr;
	}
	void addView(std::shared_ptr<View> view);
	void removeView(View &view);
	const std::vector<std::shared_ptr<View>> &getViews() const { return views_; } // in the order of adding

	virtual Ref<Node> clone() const; // deep: tree, look, widget settings; no views, listeners, actions, timers

	// --- for the engine
	void visit(Painter &painter, const DrawState &from);       // draws the subtree
	void visitAnyway(Painter &painter, const DrawState &from); // also when it is hidden itself
	void drawAlone(Painter &painter, const DrawState &from);   // without children, at its place in the world, hidden or not
	void enterScene();
	void exitScene();

protected:
	void addPart(const Ref<Node> &part, bool behind = false); // in front of the other parts, or behind them
	void drawParts(Painter &painter, const DrawState &state); // from draw()
	virtual void onEnter() {}
	virtual void onExit() {}
	virtual void onChildrenChanged() {} // one has come, gone, been shown or hidden, or has another size
	virtual void onLayout() {}          // before drawing, when layoutLater() was called
	// The node's own picture. changed: the state is another one than at the last call.
	virtual void draw(Painter &, const DrawState &, bool /*changed*/) {}
	virtual void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last);
	virtual Ref<Node> makeClone() const;   // an empty one of the same class
	virtual void copyTo(Node &copy) const; // everything but children
	void onDispose() override;
	void onReleased() override;
	void moved() { moved_ = placed_ = true; }

private:
	friend class Director;
	struct Timing;
	void place(const Ref<Node> &child, int z);
	NodeList below() const; // children and parts
	void detach(Node &child);
	void refresh(const DrawState &from);
	void replace(const DrawState &from);
	void copyLook(Node &copy) const;
	void dropLook();
	void paint(Painter &painter, bool changed);
	void paintSpecial(Painter &painter, bool changed);

	// what every frame looks at stands together: reading memory is most of the work of drawing
	Hidden<Look> look_;
	Hidden<Shown> shown_; // as it was drawn last
	NodeList children_;
	bool visible_ = true;
	bool changed_ = true;       // another look than when it was drawn last
	bool placed_ = false;       // stands elsewhere since then: the most frequent change, and a cheap one
	mutable bool moved_ = true; // transform_ is out of date
	bool running_ = false, paused_ = false, anchorHonoured_ = true, cascadeOpacity_ = false, cascadeColor_ = false;
	int z_ = 0;
	Point position_;
	mutable Point pivot_; // from the transformed origin to the position
	mutable Affine transform_;
	int tag_ = -1;
	Node *parent_ = nullptr;
	Color color_;
	double opacity_ = 255;
	Point scale_{1, 1}, anchor_{0, 0}, skew_, turn_;
	double rotation_ = 0;
	Size size_;
	std::string name_;
	Hidden<NodeList> parts_;
	Hidden<Timing> timing_;
	std::vector<std::shared_ptr<View>> views_;
};

} // namespace engine
