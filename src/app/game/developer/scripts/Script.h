#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

struct duk_hthread;

namespace game::developer {

// Runs JavaScript, one piece after another: what one sets, the next one knows.
//
// A script has the language's own library and the functions that it is given here; files, processes and the network it has not.
// What goes in and out is copied as JSON, so a list counts from 1 in a Value and from 0 in a script. A script's own variable may
// have a function's name; "delete" brings the function back. An endless loop can't be stopped.
class Script {
public:
	using Function = std::function<Value(const Value &arguments)>; // a list; what it throws is an error of the script

	Script();
	~Script();
	Script(const Script &) = delete;
	Script &operator=(const Script &) = delete;

	void add(const char *name, Function function);

	struct Result {
		bool isDone = false;
		std::string text;  // what the last statement gives, "" for nothing; or the error
		std::string trace; // of an error: a line for each function that was running, with the first line of its script
	};
	Result run(const std::string &script);
	Result call(int function, const Value &argument); // one that a script has given to one of ours, which sees its number

private:
	struct Inside; // what Duktape calls
	bool answer(int function, const char *arguments) noexcept;
	Result take(bool isDone);

	duk_hthread *duk_;
	std::vector<Function> functions_;
	int given_ = 0;      // functions of scripts
	int depth_ = 0;      // of our functions that are running
	std::string answer_; // of the last one that has ended: JSON, or its error
};

} // namespace game::developer
