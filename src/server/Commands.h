#pragma once

#include "server/Player.h"

#include <string>
#include <vector>

namespace server {

class Server;

// What developers may tell a running server: typed at "./dev server", as a "server" line of a play script, or from the
// panel, whose request "cheat" names a command and its arguments. All three know the same commands.
//
//	late heartbeat 5                 words are the arguments in their order
//	addResource {{type=1,id=10001,count=500}}     so is one table
//
// From a line a command that is about somebody's kingdom is done to everybody who has an account; from the panel to the one who
// asks. A feature adds its own beside its rules, and each answers like a request, so a refusal changes nothing:
//
//	const Command academyCheat{"finishReading", "", [](Player &player, const Value &args) { ...; return Answer(); }};
struct Command {
	Command(std::string name, std::string usage, Handler run);
	Command(std::string name, std::string usage, std::function<Answer(Server &server, const Value &args)> run);
	// The same, and is told who asks from the panel; from a line nobody does.
	Command(std::string name, std::string usage, std::function<Answer(Server &server, Player *asks, const Value &args)> run);
};

std::string obey(Server &server, const std::string &line); // what is wrong with the line, or ""

// Lets these accounts send "cheat", with commas between them; "*": all. Without this call, and for all others, it is refused.
void obeyDevelopers(Server &server, const std::string &accounts);
std::vector<std::string> commands(); // each with its usage

// Why new accounts can't begin as this one: "no kingdom is called Tom, only mira"; "": they can.
std::string whyNoKingdom(const std::string &name);

// The arguments that a table has in words' places or by name: {"START", 5} and {what = "START", id = 5}.
const Value &argument(const Value &args, int place, const char *name);

} // namespace server
