#pragma once

#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace server {

// Remembers how things were before an answer changed them, so that a refusal can take everything back, and that only what has
// really changed is saved.
//
// Whoever hands out a thing to be changed calls keep() first. Outside of an answer nothing is remembered.
class Undo {
public:
	bool isOpen() const { return isOpen_; }
	void begin() { isOpen_ = true; }
	// Gives whose things have changed.
	std::set<int64_t> end(bool takesBack)
	{
		isOpen_ = false;
		kept_.clear();
		std::set<int64_t> changed;
		auto back = std::exchange(back_, {});
		if (takesBack)
			for (auto step = back.rbegin(); step != back.rend(); ++step) // the last change first
				step->takeBack();
		else
			for (auto &step : back)
				if (!changed.contains(step.whose) && step.hasChanged())
					changed.insert(step.whose);
		return changed;
	}

	struct Step {
		std::function<void()> takeBack;
		std::function<bool()> hasChanged; // since it was kept
		int64_t whose = 0;                // a lord's uid; 0: the world's
	};
	// Calls `copy` when this part of the thing is handed out for the first time: it takes a copy and returns the step.
	template <class Copy> void keep(int64_t whose, const void *thing, std::string_view part, Copy &&copy)
	{
		if (!isOpen_ || !kept_.emplace(thing, part).second)
			return;
		back_.push_back(copy());
		back_.back().whose = whose;
	}

private:
	bool isOpen_ = false;
	std::set<std::pair<const void *, std::string>> kept_;
	std::vector<Step> back_;
};

} // namespace server
