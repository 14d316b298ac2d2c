#pragma once

#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace server {

// Remembers how things were before an answer changed them, so that a refusal can take everything back.
//
// Whoever hands out a thing to be changed calls keep() first. Outside of an answer nothing is remembered.
class Undo {
public:
	bool isOpen() const { return isOpen_; }
	void begin() { isOpen_ = true; }
	void end(bool takesBack)
	{
		isOpen_ = false;
		kept_.clear();
		auto back = std::exchange(back_, {});
		if (takesBack)
			for (auto step = back.rbegin(); step != back.rend(); ++step) // the last change first
				(*step)();
	}

	// Calls `copy` when this part of the thing is changed for the first time: it takes a copy and returns what puts it back.
	template <class Copy> void keep(const void *thing, std::string_view part, Copy &&copy)
	{
		if (isOpen_ && kept_.emplace(thing, part).second)
			back_.push_back(copy());
	}

private:
	bool isOpen_ = false;
	std::set<std::pair<const void *, std::string>> kept_;
	std::vector<std::function<void()>> back_;
};

} // namespace server
