#include "app/common/stackTrace.h"

#include <cxxabi.h>
#include <execinfo.h>

namespace game {

namespace {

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

} // namespace

std::string stackTrace(int skip)
{
	void *frames[64];
	int count = backtrace(frames, std::size(frames));
	std::unique_ptr<char *, void (*)(void *)> lines(backtrace_symbols(frames, count), std::free);
	std::string text;
	for (int i = skip + 1; lines && i < count; i++)
		text.append(text.empty() ? "" : "\n").append(readable(lines.get()[i]));
	return text;
}

} // namespace game
