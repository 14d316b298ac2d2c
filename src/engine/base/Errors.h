#pragma once

#include <functional>
#include <string>

namespace engine {

void dealWithError();

// Calls what belongs to somebody else: a timer, a touch, an answer. An error in it goes to the handler,
// and the caller goes on, so that one broken screen doesn't end the game. Without a handler it is thrown
// on: tests and scripts end with it.
template <class F> void guarded(F &&function)
{
	try {
		function();
	} catch (...) {
		dealWithError();
	}
}
void setErrorHandler(std::function<void()> handler); // called while the error is being caught

std::string currentError(); // what the error says that is being caught
// Who called whom, a line each, for reports. The callers up to skip are left out.
std::string stackTrace(int skip = 0);
std::string throwTrace(); // the same, from where this thread threw its last error

} // namespace engine
