#include "app/common/stackTrace.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

namespace game {

namespace {

struct Frames {
	void *places[48];
	int count = 0;
};
thread_local Frames thrown; // for diagnosis: by the time an error is caught, the way to it is gone

// program(_ZN4game3fooEv+0x12) [0x55...] with its name in words
std::string readable(std::string line)
{
	size_t open = line.find('('), plus = line.find('+', open);
	if (plus == line.npos || plus == open + 1)
		return line;
	int status = 0;
	std::unique_ptr<char, void (*)(void *)> name(
		abi::__cxa_demangle(line.substr(open + 1, plus - open - 1).c_str(), nullptr, nullptr, &status), std::free);
	return status == 0 && name ? line.replace(open + 1, plus - open - 1, name.get()) : line;
}

std::string describe(const Frames &frames, int skip)
{
	std::unique_ptr<char *, void (*)(void *)> lines(backtrace_symbols(frames.places, frames.count), std::free);
	std::string text;
	for (int i = skip; lines && i < frames.count; i++)
		text.append(text.empty() ? "" : "\n").append(readable(lines.get()[i]));
	return text;
}

} // namespace

std::string stackTrace(int skip)
{
	Frames frames;
	frames.count = backtrace(frames.places, std::size(frames.places));
	return describe(frames, skip + 1);
}

std::string throwTrace()
{
	return describe(thrown, 2);
}

} // namespace game

// Every throw of the program comes by here and goes on to the real one.
extern "C" [[noreturn]] void __cxa_throw(void *error, void *type, void (*end)(void *))
{
	using Throw = void (*)(void *, void *, void (*)(void *));
	static const auto real = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
	game::thrown.count = backtrace(game::thrown.places, std::size(game::thrown.places));
	real(error, type, end);
	__builtin_unreachable();
}
