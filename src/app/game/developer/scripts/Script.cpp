#include "app/game/developer/scripts/Script.h"

#include "engine/base/Errors.h"
#include "engine/files/Json.h"

#include <duktape.h>

namespace game::developer {

namespace {

// What a trace calls a script.
std::string firstLine(const std::string &script)
{
	constexpr size_t longest = 40;
	std::string line = script.substr(0, std::min(script.find('\n'), script.size()));
	return line.size() <= longest ? line : line.substr(0, longest) + "...";
}

// Duktape writes an emoji as two halves, in three bytes each.
std::string whole(std::string text)
{
	auto byte = [&](size_t at) { return at < text.size() ? uint32_t(static_cast<unsigned char>(text[at])) : 0; };
	for (size_t at = 0; (at = text.find('\xed', at)) != text.npos; at++)
		if (byte(at + 1) >> 4 == 0xa && byte(at + 3) == 0xed && byte(at + 4) >> 4 == 0xb) {
			uint32_t high = (byte(at + 1) & 0xf) << 6 | (byte(at + 2) & 0x3f),
					 low = (byte(at + 4) & 0xf) << 6 | (byte(at + 5) & 0x3f);
			uint32_t code = 0x10000 + (high << 10 | low);
			text.replace(at, 6,
						 {char(0xf0 | code >> 18), char(0x80 | (code >> 12 & 0x3f)), char(0x80 | (code >> 6 & 0x3f)),
						  char(0x80 | (code & 0x3f))});
		}
	return text;
}

} // namespace

// Duktape leaves a function by a jump that ends no C++ object. So none may live in these while they call it.
struct Script::Inside {
	static Script &scriptOf(duk_context *duk)
	{
		duk_push_heap_stash(duk);
		duk_get_prop_string(duk, -1, "script");
		void *script = duk_get_pointer(duk, -1);
		duk_pop_2(duk);
		return *static_cast<Script *>(script);
	}

	// One of ours, whose number is the function's "magic".
	static duk_ret_t callOurs(duk_context *duk)
	{
		Script &script = scriptOf(duk);
		duk_idx_t count = duk_get_top(duk), arguments = duk_push_array(duk);
		for (duk_idx_t i = 0; i < count; i++) {
			if (duk_is_function(duk, i)) {
				duk_push_global_stash(duk);
				duk_dup(duk, i);
				duk_put_prop_index(duk, -2, duk_uarridx_t(++script.given_));
				duk_pop(duk);
				duk_push_int(duk, script.given_);
			} else {
				duk_dup(duk, i);
				if (duk_is_error(duk, -1)) // as JSON it would say nothing
					duk_to_string(duk, -1);
			}
			duk_put_prop_index(duk, arguments, duk_uarridx_t(i));
		}
		bool isDone = script.answer(duk_get_current_magic(duk), duk_json_encode(duk, arguments));
		duk_push_lstring(duk, script.answer_.data(), script.answer_.size());
		if (!isDone) {
			duk_push_error_object_raw(duk, DUK_ERR_ERROR, nullptr, 0, "%s", duk_get_string(duk, -1));
			return duk_throw(duk);
		}
		if (script.answer_.empty())
			return 0;
		duk_json_decode(duk, -1);
		return 1;
	}

	// The result as a text.
	static duk_ret_t tell(duk_context *duk)
	{
		if (duk_is_undefined(duk, -1) || duk_is_function(duk, -1))
			duk_push_string(duk, "");
		else if (duk_is_object(duk, -1) && !duk_is_error(duk, -1))
			duk_json_encode(duk, -1);
		duk_to_string(duk, -1);
		return 1;
	}

	// On the stack lie a script and its name in traces.
	static duk_ret_t runScript(duk_context *duk, void *)
	{
		duk_compile(duk, DUK_COMPILE_EVAL);
		duk_call(duk, 0);
		return tell(duk);
	}

	// On the stack lie a function and, as JSON, what it is given.
	static duk_ret_t callTheirs(duk_context *duk, void *)
	{
		duk_json_decode(duk, -1);
		duk_call(duk, 1);
		return tell(duk);
	}
};

Script::Script() : duk_(duk_create_heap_default())
{
	duk_push_heap_stash(duk_);
	duk_push_pointer(duk_, this);
	duk_put_prop_string(duk_, -2, "script");
	duk_pop(duk_);
	// Ours stand behind the global variables, so a script can't lose them.
	duk_push_global_object(duk_);
	duk_push_object(duk_);
	duk_set_prototype(duk_, -2);
	duk_del_prop_string(duk_, -1, "Duktape"); // has coroutines, from which ours can't call a script back
	duk_pop(duk_);
}

Script::~Script()
{
	duk_destroy_heap(duk_);
}

void Script::add(const char *name, Function function)
{
	duk_push_global_object(duk_);
	duk_get_prototype(duk_, -1);
	duk_push_c_function(duk_, Inside::callOurs, DUK_VARARGS);
	duk_set_magic(duk_, -1, duk_int_t(functions_.size()));
	duk_push_string(duk_, "name"); // for traces
	duk_push_string(duk_, name);
	duk_def_prop(duk_, -3, DUK_DEFPROP_HAVE_VALUE);
	duk_put_prop_string(duk_, -2, name);
	duk_pop_2(duk_);
	functions_.push_back(std::move(function));
}

bool Script::answer(int function, const char *arguments) noexcept
{
	constexpr int deepest = 20; // each takes much of the program's own stack
	depth_++;
	bool isDone = false;
	try {
		if (depth_ > deepest)
			throw std::runtime_error("it calls itself for ever");
		auto given = engine::Json::decode(whole(arguments));
		if (!given) // half an emoji, say
			throw std::runtime_error(given.error);
		Value value = functions_[size_t(function)](given.value);
		answer_ = value.isNothing() ? "" : engine::Json::encode(value);
		isDone = true;
	} catch (...) {
		answer_ = engine::currentError();
	}
	depth_--;
	return isDone;
}

Script::Result Script::run(const std::string &script)
{
	duk_push_lstring(duk_, script.data(), script.size());
	std::string name = firstLine(script);
	duk_push_lstring(duk_, name.data(), name.size());
	return take(duk_safe_call(duk_, Inside::runScript, nullptr, 2, 1) == DUK_EXEC_SUCCESS);
}

Script::Result Script::call(int function, const Value &argument)
{
	std::string text = engine::Json::encode(argument);
	duk_push_global_stash(duk_);
	duk_get_prop_index(duk_, -1, duk_uarridx_t(function));
	duk_remove(duk_, -2);
	duk_push_lstring(duk_, text.data(), text.size());
	return take(duk_safe_call(duk_, Inside::callTheirs, nullptr, 2, 1) == DUK_EXEC_SUCCESS);
}

Script::Result Script::take(bool isDone)
{
	Result result{.isDone = isDone};
	duk_dup(duk_, -1);
	result.text = whole(duk_safe_to_string(duk_, -1));
	duk_pop(duk_);
	if (!isDone) { // the trace begins with the error
		result.trace = whole(duk_safe_to_stacktrace(duk_, -1));
		result.trace.erase(0, std::min(result.text.size() + 1, result.trace.size()));
	}
	duk_pop(duk_);
	return result;
}

} // namespace game::developer
