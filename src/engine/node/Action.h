#pragma once

#include "engine/node/Node.h"

namespace engine {

// Something that changes a node over time: node.run(moveBy(1, {100, 0})). One object serves one node.
// The kinds and the easing stand in Actions.h.
class Action : public Object {
public:
	int getTag() const { return tag_; }
	void setTag(int tag) { tag_ = tag; }
	virtual double duration() const { return 0; } // of one pass; endless ones have none
	virtual Ref<Action> copy() const = 0;

	virtual void start(Node &node) { node_ = &node; } // applies the value at time 0
	// Goes on by so many seconds; what is left over once it has ended, or less than 0 while it runs.
	virtual double advance(double seconds) = 0;
	virtual bool canRunAgain() const { return false; } // lives on after its end, as long as somebody keeps it

protected:
	Node &node() const { return *node_; }

private:
	Node *node_ = nullptr;
	int tag_ = -1;
};

// Steps the actions of nodes. The director has one; battles make their own beside their scheduler.
class ActionManager : public Object {
public:
	explicit ActionManager(std::shared_ptr<const FrameClock> clock = nullptr) : clock_(std::move(clock)) {}
	void run(Node &node, const Ref<Action> &action);
	void stop(const Ref<Action> &action); // nothing is called for a stopped action
	void stopAll(const Node &node);
	Ref<Action> byTag(const Node &node, int tag) const;
	int running(const Node &node) const;
	void moveTo(const Node &node, ActionManager &other);
	void step(double seconds);

protected:
	void onDispose() override { entries_.clear(); }

private:
	struct Entry {
		const Node *node; // ends its actions when it ends
		Ref<Action> action;
		uint64_t born;
	};
	std::vector<Entry> entries_;
	std::shared_ptr<const FrameClock> clock_;
};

} // namespace engine
