#pragma once

#include "engine/node/Node.h"

namespace engine {

// One finger from its landing to its lifting; the mouse is finger 0. Points are the world's.
struct Touch {
	int id = 0;
	Point start, previous, current;
};

enum class TouchPhase { began, moved, ended, cancelled };

// Brings touches to those who listen, front to back by their place in the tree.
//
// Who takes "began" gets exactly one ended or cancelled later, whatever has happened to its node
// meanwhile. A taker that swallows ends the round; else those behind are asked too.
class TouchDispatcher {
public:
	struct Listener {
		std::function<bool(const Touch &)> began; // true: taken
		std::function<void(const Touch &)> moved, ended, cancelled;
		bool swallow = false;
		int priority = 0; // below 0: before the tree; above: after it; 0: by place
	};
	using Id = uint64_t;

	Id listen(Node &node, Listener listener); // ends with the node
	void remove(Id id);
	void setSwallow(Id id, bool swallow);
	void setEnabled(Id id, bool enabled);

	// From the window, or from a script that plays the game.
	void touch(int finger, TouchPhase phase, Point world);
	// Takes the running touches of a listener away from it: it gets "cancelled".
	void cancel(Id id);
	void cancelAll();

private:
	struct Entry;
	std::vector<std::shared_ptr<Entry>> entries_;
	struct Running {
		Touch touch;
		std::vector<std::shared_ptr<Entry>> takers;
	};
	std::vector<Running> running_;
	Id lastId_ = 0;
};

} // namespace engine
