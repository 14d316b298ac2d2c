#pragma once

#include "engine/node/Node.h"

#include <deque>

namespace game {

// Toasts that come one after another: each rises from its place while the older ones make room above it, and is gone
// after less than a second. Who adds one says how it is made; that happens when its turn has come.
class RisingTips : public Owner {
public:
	struct Tip {
		Ref<Node> node;
		double extra = 0; // by which it is higher than one line
	};
	explicit RisingTips(double startOpacity) : startOpacity_(startOpacity) {}
	~RisingTips() { endLife(); }

	void showAt(Point place) { place_ = place; } // for all from now on, those that wait included
	void add(std::function<Tip()> make);
	bool isRunning() const { return run_ != nullptr; }
	void removeAllTip();

private:
	void next();
	void restack();

	double startOpacity_;
	Point place_;
	std::deque<std::function<Tip()>> waiting_;
	std::vector<Tip> shown_;     // the newest first
	std::unique_ptr<Scope> run_; // while some wait, and shortly after
};

} // namespace game
