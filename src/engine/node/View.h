#pragma once

#include "engine/node/Node.h"

namespace engine {

// What gives a node its behaviour: a screen, a page, a list cell, a decoration of a label.
//
// It is made by node.as<T>(), found again by the same call with its state, and ends with the node.
// Several may share one node. Functions that take an owner take a view, so [this] is safe in them.
class View : public Owner, public std::enable_shared_from_this<View> {
public:
	explicit View(Node &on) : node(on) {}
	virtual ~View() { endLife(); }

	Node &node;

	// A descendant by name. If it is missing, this is reported once, and the result is a new node that is never
	// shown, so that the screen works with what its layout has.
	template <class T = Node> Ref<T> child(std::string_view name) const { return childOf<T>(node, name); }

protected:
	// A view may take over what is done to its node: true means that it has been dealt with.
	friend class Node;
	virtual bool onRemoveNode(bool /*cleanup*/) { return false; }
	virtual bool onRemoveAllChildren() { return false; }
	virtual void onEnter() {}
	virtual void onExit() {}
	virtual void onResize() {}
	virtual void onClone(Node & /*copy*/) const {} // copies have no views: here a view may add one to the copy

public:
	virtual bool onSetString(const std::string & /*text*/) { return false; }
	virtual bool onSetTouchEnabled(bool /*enabled*/) { return false; }

	template <class T> static Ref<T> childOf(const Node &root, std::string_view name)
	{
		Ref<Node> found = root.find(name);
		if (Ref<T> fitting{dynamic_cast<T *>(found.get())}; fitting)
			return fitting;
		reportMissing(root, name, found ? found->kind() : nullptr);
		return make<T>();
	}

private:
	static void reportMissing(const Node &root, std::string_view name, const char *otherKind);
};

// Points at a view and keeps its memory, with that of its node. True until the view ends. Calls on
// an ended one are harmless: its node and children still exist, but aren't shown any more.
template <class T> class ViewRef {
public:
	ViewRef() = default;
	ViewRef(std::nullptr_t) {}
	ViewRef(T *view)
	{
		if (view) {
			node_ = Ref<Node>(&view->node);
			view_ = std::static_pointer_cast<T>(view->shared_from_this());
		}
	}
	template <class U, std::enable_if_t<std::is_convertible_v<U *, T *>, int> = 0> ViewRef(const ViewRef<U> &other)
		: ViewRef(other.get())
	{
	}

	explicit operator bool() const { return view_ && !view_->hasEnded(); }
	T *get() const { return view_.get(); }
	T *operator->() const
	{
		if (!view_)
			throw std::logic_error("call through an empty view reference");
		return view_.get();
	}
	T &operator*() const { return *operator->(); }
	friend bool operator==(const ViewRef &a, const ViewRef &b) { return a.view_ == b.view_; }

private:
	Ref<Node> node_; // released last: the view refers to it
	std::shared_ptr<T> view_;
};

} // namespace engine
