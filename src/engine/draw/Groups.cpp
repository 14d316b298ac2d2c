/*
 * Finds where a member of a group is drawn. For each id it maps all nodes from an anchor up to the
 * top of its tree to that anchor, and rebuilds these maps at the first look-up after a change.
 */
#include "engine/draw/Groups.h"

#include "engine/node/Node.h"

namespace engine {

void Groups::add(int id, Node *anchor)
{
	groups_[id].anchors.push_back(anchor);
	fresh_ = false;
}

void Groups::remove(int id, Node *anchor)
{
	auto at = groups_.find(id);
	if (at == groups_.end())
		return;
	std::erase(at->second.anchors, anchor);
	if (at->second.anchors.empty())
		groups_.erase(at);
	fresh_ = false;
}

Node *Groups::anchorOf(const Node &member, int id, const Node *root)
{
	if (!fresh_) {
		fresh_ = true;
		for (auto &[_, group] : groups_) {
			group.below.clear();
			// try_emplace keeps what is there, so a node above two anchors leads to the one added
			// first.
			for (Node *anchor : group.anchors)
				for (const Node *node = anchor; node; node = node->getParent())
					group.below.try_emplace(node, anchor);
		}
	}
	auto group = groups_.find(id);
	if (group == groups_.end())
		return nullptr;
	for (const Node *node = &member; node; node = node->getParent()) {
		if (auto found = group->second.below.find(node); found != group->second.below.end())
			return found->second;
		// The root itself has been looked up by now.
		if (node == root)
			break;
	}
	return nullptr;
}

} // namespace engine
