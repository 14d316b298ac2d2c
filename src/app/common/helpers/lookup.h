#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

#include <map>

namespace game {

// Several nodes of a layout at once. One alone: node.find("txtName"), or a view's child<Label>("txtName").

// One node where there may be no parent: nothing then. unNest: of the parent's own children alone.
template <class T = Node> Ref<T> ZadaDGetChildByName(const Ref<Node> &parent, std::string_view name, bool unNest = false)
{
	Ref<Node> found = !parent ? parent : unNest ? parent->childByName(name) : parent->find(name);
	return Ref<T>(dynamic_cast<T *>(found.get()));
}
Ref<Node> ZadaDGetCSBFather(const Ref<Node> &node); // a screen's layout; the node itself when it is none

// A node may tell by its name which view it has: "Top_CCS_commonFramTitle_chat" is a commonFramTitle. Such a view enters itself
// with one line in its .cpp:
//	const LayoutPart<commonFramTitle> part{"commonFramTitle"};
std::map<std::string, void (*)(Node &), std::less<>> &layoutParts();
template <class T> struct LayoutPart {
	explicit LayoutPart(const std::string &name)
	{
		layoutParts()[name] = [](Node &node) { node.as<T>(); };
	}
};
// Gives it that view, which has<commonFramTitle>() finds then. false: its name tells none. With fit it follows the screen's
// height.
bool extendByName(const Ref<Node> &node, bool fit = false);
Ref<Node> ZadaDGetExtendChildFromCCSByName(const Ref<Node> &parent, std::string_view name, bool fit = false); // or nothing

// "star1", "star2"...: so many, up to the first that is missing, which is reported. With show they are shown or hidden; extended:
// each gets the view that its name tells.
template <class T = Node> std::vector<Ref<T>> ZadaDGetChildsArrayByName(const Node &parent, const std::string &prefix, int count,
																		int first = 1, std::optional<bool> show = {},
																		bool extended = false, bool fit = false)
{
	std::vector<Ref<T>> nodes;
	for (int i = first; i < first + count; i++) {
		Ref<T> child = View::childOf<T>(parent, prefix + std::to_string(i));
		if (!child->getParent()) // a stand-in
			break;
		if (extended && !extendByName(child, fit))
			break;
		if (show)
			child->setVisible(*show);
		nodes.push_back(child);
	}
	return nodes;
}
Ref<Node> ZadaDGetChildByFullPath(const Ref<Node> &root, const std::vector<std::string> &names); // each a child of the one before
NodeList ZadaDGetAllChildrenRecursive(const Node &parent);                             // each followed by what is below it
std::map<std::string, Ref<Node>> ZadaDGetAllChildTab(const Node &parent);              // by name; the first of each
std::map<std::string, Ref<Node>> ZadaDGetAllChildFromWidget(const Ref<Node> &root);    // with the root; the last of each
void ZadaDSetLabelString(const Node &node, std::string_view label, const Value &text); // plain or deferred

} // namespace game
