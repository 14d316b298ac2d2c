#include "engine/base/Errors.h"

#include "engine/base/Value.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#if !defined(NDEBUG) && __has_include(<backtrace.h>) // comes with GCC; players' builds have no line numbers to read
#include <backtrace.h>
#define KNOWS_LINES
#endif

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

// "game::Client::settle() src/app/game/Client.cpp:212", with what was inlined there above it; "": it isn't known.
std::string sourceLines([[maybe_unused]] void *place)
{
	std::string text;
#ifdef KNOWS_LINES
	static backtrace_state *const program = backtrace_create_state(nullptr, 1, [](void *, const char *, int) {}, nullptr);
	auto add = [](void *into, uintptr_t, const char *file, int line, const char *function) {
		if (!file || !function)
			return 0;
		std::string_view path = file;
		if (size_t source = path.find("src/"); source != path.npos)
			path.remove_prefix(source);
		auto &all = *static_cast<std::string *>(into);
		all.append(all.empty() ? "" : "\n").append(demangled(function)).append(" ").append(path) += ":" + std::to_string(line);
		return 0;
	};
	uintptr_t call = reinterpret_cast<uintptr_t>(place) - 1; // the place is where it goes on after the call
	backtrace_pcinfo(program, call, add, [](void *, const char *, int) {}, &text);
#endif
	return text;
}

std::string describe(const Frames &frames, int skip)
{
	std::unique_ptr<char *, void (*)(void *)> names(backtrace_symbols(frames.places, frames.count), std::free);
	std::string text;
	for (int i = skip; names && i < frames.count; i++) {
		std::string lines = sourceLines(frames.places[i]);
		text.append(text.empty() ? "" : "\n").append(lines.empty() ? readable(names.get()[i]) : lines);
	}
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
