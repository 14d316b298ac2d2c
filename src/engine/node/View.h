#pragma once

#include "engine/node/Node.h"

namespace engine {

// What gives a node its behaviour: a screen, a page, a list cell, a decoration of a label.
//
// It is made by node.as<T>(), found again by the same call with its state, and ends with the node.
// Several may share one node. Functions that take an owner take a view, so [this] is safe in them.
class View : public Owner {
public:
	explicit View(Node &on) : node(on) {}
	virtual ~View() { endLife(); }

	Node &node;

	// A descendant by name. A missing one is reported once, and a stand-in that is nowhere shown returned,
	// so that a screen goes on with what its layout has.
	template <class T = Node> Ref<T> child(std::string_view name) const { return childOf<T>(node, name); }

protected:
	// A view may take over what is done to its node: true means that it has been dealt with.
	friend class Node;
	virtual bool onRemoveNode(bool /*cleanup*/) { return false; }
	virtual bool onRemoveAllChildren() { return false; }
	virtual void onEnter() {}
	virtual void onExit() {}
	virtual void onResize() {}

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

} // namespace engine
