#pragma once

#include "engine/base/Log.h"

#include <cstddef>
#include <cstdio>
#include <functional>
#include <string>
#include <utility>

namespace game {

// A list of nodes that their owner makes and keeps, so that one can leave it without a search.
//
// With a compare function, a new node goes before the first one for which it answers true; else to the end.
template <class T> class linkList {
public:
	struct Node {
		explicit Node(T value) : data(std::move(value)) {}
		Node(const Node &) = delete;
		T data;
		Node *pre = nullptr, *next = nullptr;
	};
	using Compare = std::function<bool(const T &added, const T &existing)>;

	explicit linkList(Compare compare = {}) : compare_(std::move(compare)) {}
	void setCompare(Compare compare) { compare_ = std::move(compare); }

	void insert(Node &node)
	{
		if (node.pre || node.next || &node == first_) {
			log("linklist:insert: invalid node!");
			return;
		}
		Node *before = first_;
		while (before && !(compare_ && compare_(node.data, before->data)))
			before = before->next;
		node.next = before;
		node.pre = before ? before->pre : last_;
		(node.pre ? node.pre->next : first_) = &node;
		(before ? before->pre : last_) = &node;
		size_++;
	}
	void remove(Node &node)
	{
		if (!node.pre && &node != first_) {
			log("linklist:remove: invalid node!");
			return;
		}
		(node.pre ? node.pre->next : first_) = node.next;
		(node.next ? node.next->pre : last_) = node.pre;
		node.pre = node.next = nullptr;
		size_--;
	}
	Node *pop()
	{
		Node *node = first_;
		if (node)
			remove(*node);
		return node;
	}
	void clean() // its nodes keep their links
	{
		first_ = last_ = nullptr;
		size_ = 0;
	}
	void sort() // equal ones keep their order
	{
		Node *next = first_;
		clean();
		while (Node *node = next) {
			next = node->next;
			node->pre = node->next = nullptr;
			insert(*node);
		}
	}
	Node *front() const { return first_; }
	Node *last() const { return last_; }
	bool empty() const { return !first_; }
	size_t size() const { return size_; }
	Node *getNode(size_t position) const // from 1
	{
		Node *node = position > 0 ? first_ : nullptr;
		while (node && --position > 0)
			node = node->next;
		return node;
	}
	size_t getPos(const Node &wanted) const // 0: not in the list
	{
		size_t position = 1;
		for (Node *node = first_; node; node = node->next, position++)
			if (node == &wanted)
				return position;
		return 0;
	}
	Node *removePos(size_t position)
	{
		Node *node = getNode(position);
		if (node)
			remove(*node);
		return node;
	}

	// To the console. Without a function of its own, a node is told by its place in memory.
	void dump(const std::string &title = "linklist", const std::function<std::string(const T &data)> &tell = {}) const
	{
		log("============" + title + "===========");
		if (empty())
			log("list is empty!\n");
		size_t position = 1;
		for (const Node *node = first_; node; node = node->next, position++) {
			std::string name = position == 1 ? "first node" : "the " + std::to_string(position) + " node!";
			char place[32];
			std::snprintf(place, sizeof place, "%p", static_cast<const void *>(node));
			log(name + ":\t" + (tell ? tell(node->data) : place) + "\n");
		}
	}

private:
	Node *first_ = nullptr, *last_ = nullptr;
	size_t size_ = 0;
	Compare compare_;
};

} // namespace game
