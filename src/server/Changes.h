#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace server {

// What is kept stands in records: an owner's uid (0: the world), what it is, and a number where there are many of it.
struct RecordName {
	int64_t owner = 0;
	std::string state;
	int64_t key = 0;
	friend auto operator<=>(const RecordName &, const RecordName &) = default;
};

// Knows which records have changed since they were saved, and how they were before an answer changed them, so that a refusal can
// take everything back.
//
// Whoever hands out a thing to be changed calls lend() first. Within an answer it is saved only if it has changed by its end;
// else it counts as changed at once.
class Changes {
public:
	struct Step {
		std::function<void()> takeBack;
		std::function<bool()> hasChanged; // since it was lent
	};
	// Calls `copy` when the record is handed out for the first time: it remembers how it is and returns the step.
	template <class Copy> void lend(RecordName name, Copy &&copy)
	{
		if (!isOpen_)
			add(std::move(name));
		else if (lent_.insert(name).second)
			steps_.emplace_back(std::move(name), copy());
	}
	void add(RecordName name) { changed_.insert(std::move(name)); }
	std::set<RecordName> take() { return std::exchange(changed_, {}); } // since the last time

	bool isOpen() const { return isOpen_; } // an answer is being made
	void begin() { isOpen_ = true; }
	void end(bool takesBack)
	{
		isOpen_ = false;
		auto steps = std::exchange(steps_, {});
		if (takesBack)
			for (auto step = steps.rbegin(); step != steps.rend(); ++step) // the last change first
				step->second.takeBack();
		else
			for (auto &[name, step] : steps)
				if (step.hasChanged())
					add(name);
		lent_.clear();
	}

private:
	bool isOpen_ = false;
	std::set<RecordName> lent_, changed_;
	std::vector<std::pair<RecordName, Step>> steps_;
};

} // namespace server
