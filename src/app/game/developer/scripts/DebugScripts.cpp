/*
 * Runs debug scripts and collects what they print. A script comes whole, or as marked lines that
 * are gathered between a begin and an end line and then run. Results, errors and watched messages
 * end in print, which logs them and keeps them until takeNews fetches them. Taps wait in a queue
 * that a single flow works off.
 */
#include "app/game/developer/scripts/DebugScripts.h"

#include "app/common/tabMachine/g_t.h"
#include "app/game/commonView/lists/bringIntoView.h"
#include "app/game/developer/diagnostics/dataDumps.h"
#include "app/game/developer/scripts/scriptFunctions.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/play/Actor.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

#include <sstream>

namespace game::developer {

namespace {

constexpr const char *name = "DEBUG_ARG";
constexpr std::string_view mark = "----PEX----", firstLine = "--PEX_BEGIN", lastLine = "--PEX_END";

} // namespace

DebugScripts &DebugScripts::get()
{
	if (!gGameFlowContext->hasSub(name))
		gGameFlowContext->call<DebugScripts>(name);
	return *gGameFlowContext->getSub<DebugScripts>(name);
}

DebugScripts::DebugScripts()
{
	for (const ScriptFunction &function : scriptFunctions())
		script_.add(function.name, [this, run = function.run](const Value &arguments) { return run(*this, arguments); });
}

void DebugScripts::print(const std::string &text)
{
	log(text);
	printed_ += text + "\n";
}

void DebugScripts::tell(const Script::Result &result)
{
	if (result.isDone) {
		if (!result.text.empty())
			print(result.text);
		return;
	}
	print("-------------console error -------------");
	print("PEX ERROR: " + result.text);
	if (!result.trace.empty())
		print(result.trace);
	print(std::string(40, '-'));
}

// Unlike get() this creates nothing: without scripts the news is empty. The exchange clears
// printed_, so each text is handed out once.
std::string DebugScripts::takeNews()
{
	auto scripts = gGameFlowContext ? gGameFlowContext->getSub<DebugScripts>(name) : nullptr;
	return scripts ? std::exchange(scripts->printed_, {}) : std::string();
}

void DebugScripts::run(const std::string &script)
{
	tell(script_.run(script));
}

void DebugScripts::append(const std::string &line)
{
	// A begin line drops what an unfinished script left behind.
	if (line == firstLine) {
		lines_.clear();
	} else if (line != lastLine) {
		lines_ += line + "\n";
	} else {
		// Emptied before the script runs, so lines that arrive meanwhile start afresh.
		run(std::exchange(lines_, {}));
	}
}

void DebugScripts::listen(const std::string &message, int function)
{
	// A mistyped name fails here at once instead of waiting in silence.
	if (!gMessage->getMessageByDefine(message))
		throw std::runtime_error("no message is called " + message);
	registerMsg(message, [this, message, function](const Value &record) {
		// A function of 0 stands for none, and the record is printed instead.
		if (function)
			tell(script_.call(function, masked(record)));
		else
			print(message + " " + Json::encode(masked(record)));
	});
}

// --- taps

void DebugScripts::tap(Ref<Node> node)
{
	taps_.push_back(std::move(node));
	// A flow that is already running finds the new node in the queue, so taps never overlap.
	if (!hasSub("taps"))
		call("taps", flow(this, &DebugScripts::tapAll));
}

Flow<> DebugScripts::tapAll(Context &)
{
	constexpr double frame = 1 / 30.0;
	while (!taps_.empty()) {
		// Held by its own Ref, because the queue's entry goes away and several waits follow.
		Ref<Node> node = taps_.front();
		taps_.pop_front();
		co_await g_t::delay(frame);
		bringIntoView(*node);
		while (!Actor::hasSeen(*node))
			co_await g_t::delay(frame);
		// Taken after the waiting, since bringing the node into view may have moved it.
		Point middle = Actor::middleOf(*node);
		if (!node->isShown() || !isReachable(*node, middle)) { // closed by the tap before it, say
			print(node->getName() + " can't be tapped now");
			continue;
		}
		director().touches().touch(0, TouchPhase::began, middle);
		co_await g_t::delay(2 * frame);
		director().touches().touch(0, TouchPhase::ended, middle);
	}
}

// --- by name

bool isScriptLine(const std::string &text)
{
	// The mark must be followed by something, so the mark alone counts as an ordinary script.
	return text.size() > mark.size() && text.starts_with(mark);
}

void ZadaDDebugDone(const std::string &argument)
{
	if (isScriptLine(argument))
		ZadaDDebugAppendPexLine(argument.substr(mark.size()));
	else
		ZadaDDebugRunPexScript(argument);
}

void ZadaDDebugAppendPexLine(const std::string &line)
{
	DebugScripts::get().append(line);
}

// Makes the form that ZadaDDebugDone takes line by line: a script of two lines becomes four, with
// begin and end around it and the mark before each.
std::string ZadaDDebugWarpScript(const std::string &script)
{
	std::string framed = std::string(mark) + std::string(firstLine) + "\n";
	std::istringstream lines(script);
	for (std::string line; std::getline(lines, line);)
		framed += std::string(mark) + (line.empty() ? " " : line) + "\n"; // the mark alone is no line of a script
	return framed + std::string(mark) + std::string(lastLine) + "\n";
}

void ZadaDDebugRunPexScript(const std::string &script)
{
	DebugScripts::get().run(script);
}

} // namespace game::developer
