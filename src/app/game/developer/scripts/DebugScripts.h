#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/developer/scripts/Script.h"
#include "engine/node/Node.h"

#include <deque>

namespace game::developer {

// The scripts that developers send to the running game through RemoteConsole, and what they have set: docs/panel.md shows them.
//
// A child of the root flow, made by the first script and there until the game restarts. By it scripts listen to messages and tap.
// What else they reach stands in scriptFunctions.cpp, a row each.
class DebugScripts : public vandoContext {
public:
	STEPS(DebugScripts, event)
	static DebugScripts &get();
	static std::string takeNews(); // all that was printed since the last time, each line with its end

	DebugScripts();
	void run(const std::string &script);                   // prints what its last statement gives, or its error
	void append(const std::string &line);                  // of a framed script, which runs at its last line
	void print(const std::string &text);                   // to the log and the console
	void listen(const std::string &message, int function); // a script's own; 0: prints the message
	void tap(Ref<Node> node);                              // after those before it, and not sooner than a person could

private:
	void tell(const Script::Result &result);
	Flow<> tapAll(Context &c);

	Script script_;
	std::string lines_; // of a framed script that hasn't ended yet
	std::string printed_;
	std::deque<Ref<Node>> taps_;
};

// The console's command "done": a script in one line, or a line of one that has several. Those are framed by
// ZadaDDebugWarpScript.
void ZadaDDebugDone(const std::string &argument);
void ZadaDDebugAppendPexLine(const std::string &line);
std::string ZadaDDebugWarpScript(const std::string &script);
void ZadaDDebugRunPexScript(const std::string &script);
bool isScriptLine(const std::string &text); // as that has marked it

} // namespace game::developer
