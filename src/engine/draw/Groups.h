#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

class Node;

// The anchors of render groups: where the members of a group are drawn. The director has one.
//
// Of several anchors of one id a member takes the one with which it shares the closest ancestor, so that
// each list draws the cells that stand in it.
class Groups {
public:
	void add(int id, Node *anchor);
	void remove(int id, Node *anchor);
	void treeChanged() { fresh_ = false; }
	Node *anchorOf(const Node &member, int id, const Node *root); // below root; null: none

	// Groups may have names too; one that has no number yet gets one of its own.
	void name(const std::string &key, int id) { named_[key] = id; }
	int named(const std::string &key) { return named_.try_emplace(key, firstOwn + int(named_.size())).first->second; }

private:
	struct Group {
		std::vector<Node *> anchors;
		std::unordered_map<const Node *, Node *> below; // from each ancestor to its first anchor
	};
	static constexpr int firstOwn = 1000000;
	std::unordered_map<int, Group> groups_;
	std::unordered_map<std::string, int> named_;
	bool fresh_ = false;
};

} // namespace engine
