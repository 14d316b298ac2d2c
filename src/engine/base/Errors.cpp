#include "engine/base/Errors.h"

#include "engine/base/Value.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

namespace engine {

namespace {

struct Frames {
	void *places[48];
	int count = 0;
};
thread_local Frames thrown; // for diagnosis: by the time an error is caught, the way to it is gone

std::function<void()> errorHandler; // the process's, like the console

std::string demangled(const std::string &name)
{
	int status = 0;
	std::unique_ptr<char, void (*)(void *)> text(abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status), std::free);
	return status == 0 && text ? text.get() : name;
}

// program(_ZN4game3fooEv+0x12) [0x55...] with its name in words
std::string readable(std::string line)
{
	size_t open = line.find('('), plus = line.find('+', open);
	if (plus == line.npos || plus == open + 1)
		return line;
	return line.replace(open + 1, plus - open - 1, demangled(line.substr(open + 1, plus - open - 1)));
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

void setErrorHandler(std::function<void()> handler)
{
	errorHandler = std::move(handler);
}

void dealWithError()
{
	if (!errorHandler)
		throw;
	errorHandler();
}

std::string currentError()
{
	try {
		throw;
	} catch (const std::exception &error) {
		return error.what();
	} catch (const std::string &text) {
		return text;
	} catch (const char *text) {
		return text;
	} catch (const Value &value) {
		return value.dump();
	} catch (...) {
		std::type_info *type = abi::__cxa_current_exception_type();
		return "an error of type " + demangled(type ? type->name() : "?");
	}
}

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

} // namespace engine

// Every throw of the program comes by here and goes on to the real one.
extern "C" [[noreturn]] void throwWithTrace(void *error, void *type, void (*end)(void *)) asm("__cxa_throw");
void throwWithTrace(void *error, void *type, void (*end)(void *))
{
	using Throw = void (*)(void *, void *, void (*)(void *));
	static const auto real = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
	engine::thrown.count = backtrace(engine::thrown.places, std::size(engine::thrown.places));
	real(error, type, end);
	__builtin_unreachable();
}
