#pragma once

namespace game {

// While one of these lives, it is a fault to listen to a message twice: the second handler of an owner silences his first.
// Views ask for their messages under it. Flows, which wait for the same message again and again, don't.
class SingleHandlers {
public:
	SingleHandlers() { count++; }
	~SingleHandlers() { count--; }
	SingleHandlers(const SingleHandlers &) = delete;
	SingleHandlers &operator=(const SingleHandlers &) = delete;
	static bool areWanted() { return count > 0; }

private:
	static inline int count = 0;
};

} // namespace game
