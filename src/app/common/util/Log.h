#pragma once

#include "engine/base/Value.h"
#include "engine/node/Node.h"

// A log for developers, by tag and level: `Log::i("[net]", "%d bytes", {n})` prints "[PEX:INFO][net] 12 bytes".
//
// LOG_LEVEL 1 prints information, 2 warnings too, 3 and more all; 4 what is for debugging alone. At 0 it is silent. logLevel and
// logTags in res/settings/server.json say so.
namespace game::Log {

using Arguments = std::initializer_list<Value>;

void d(std::string_view tag, std::string_view format = {}, Arguments arguments = {});
void i(std::string_view tag, std::string_view format = {}, Arguments arguments = {});
void w(std::string_view tag, std::string_view format = {}, Arguments arguments = {});
// As d, and then a line for each node: what the callback tells of it, or its tag.
void d_CCArray(std::string_view tag, const NodeList &array, const std::function<std::string(const Node &)> &callback = {},
			   std::string_view format = {}, Arguments arguments = {});
// For slips of the programmer: the line is thrown, at every level.
[[noreturn]] void e(std::string_view tag, std::string_view format = {}, Arguments arguments = {});
void a(bool condition, std::string_view tag, std::string_view format = {}, Arguments arguments = {}); // unless it holds

} // namespace game::Log

namespace game::util {

// Throws, as Log::a does, at the first condition that doesn't hold: "sell() invalid params: count".
void checkParams(std::string_view tag, std::string_view methodName,
				 std::initializer_list<std::pair<bool, std::string_view>> checks);

// A value with all in it, a line each, with the keys in order. Tables met before are left out.
std::vector<std::string> vardump(const Value &object, std::string_view label = "<var>");

} // namespace game::util
