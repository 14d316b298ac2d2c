/*
 * Turns typed commands into calls of the server: faults that requests meet, pushes, kicks, a cut
 * connection, and jumps of the clock or of events. The four commands that spoil a request each
 * fill in one kind of fault and hand it to fault(), which adds the request and the number of
 * times. What is refused in these functions is refused before the server is changed.
 */
#include "server/Commands.h"
#include "server/Server.h"

// What goes wrong on demand, so that people see how the client bears it, and the clock with its events.
namespace server {

namespace {

// The caller has set only what goes wrong. timesPlace is 2 for lose and cut, and 3 for late and
// refuse, whose second argument is the seconds or the error.
Answer fault(Server &server, const Value &args, Server::Fault made, int timesPlace)
{
	const Value &request = argument(args, 1, "request");
	if (!request.isText())
		return Answer::refused("the name of a request comes first, or \"\" for every one");
	made.request = request.toText();
	if (!made.request.empty() && !server.hasRequest(made.request))
		return Answer::refused("no request is called \"" + made.request + "\"");
	// Left out, it means once; a 0 that is given stays 0, which stands for all.
	made.times = argument(args, timesPlace, "times").toInt(1);
	server.add(made);
	return {};
}

Answer late(Server &server, const Value &args)
{
	const Value &seconds = argument(args, 2, "seconds");
	return seconds.isNumber() ? fault(server, args, {.late = seconds.toReal()}, 3) : Answer::refused("seconds are missing");
}
Answer refuse(Server &server, const Value &args)
{
	const Value &error = argument(args, 2, "error");
	return error ? fault(server, args, {.error = error.toText()}, 3) : Answer::refused("an error is missing");
}
Answer lose(Server &server, const Value &args)
{
	return fault(server, args, {.isLost = true}, 2);
}
Answer cut(Server &server, const Value &args)
{
	return fault(server, args, {.isCut = true}, 2);
}
Answer push(Server &server, const Value &args)
{
	std::string name = argument(args, 1, "name").toText();
	// Without content an empty table is pushed, so a name alone is enough.
	const Value &content = argument(args, 2, "content");
	return server.push(name, content ? content : Value::table()) ? Answer()
																 : Answer::refused("no push is called \"" + name + "\"");
}
Answer kick(Server &server, const Value &args)
{
	server.kick(argument(args, 1, "reason").toInt(1));
	return {};
}
Answer drop(Server &server, const Value &args)
{
	server.dropAfter(argument(args, 1, "packages").toInt());
	return {};
}
Answer pass(Server &server, const Value &args)
{
	std::string time;
	for (const Value &word : args.items())
		time += word.toText() + " ";
	// Cuts the blank behind the last word: "1d 8h " has its last other sign at 4 and keeps 5
	// signs. Without words the search gives npos, and npos + 1 is 0, so the text stays empty.
	time.resize(time.find_last_not_of(' ') + 1);
	server.pass(static_cast<double>(secondsOf(time)));
	return {};
}
Answer upServerTime(Server &server, const Value &args)
{
	// Takes plain seconds, not a text such as 1d 8h, which pass reads.
	server.pass(argument(args, 1, "offsets").toReal());
	return {};
}
Answer event(Server &server, const Value &args)
{
	std::string what = argument(args, 1, "what").toText();
	int id = argument(args, 2, "id").toInt();
	auto &calendar = server.world().calendar();
	if (!server.world().table("activity_config")[id] || (what != "start" && what != "next" && what != "end"))
		return Answer::refused("start, next or end is needed, and the id of an event");
	// The check above has let only three words through, so the last branch means end.
	what == "start" ? calendar.start(id) : what == "next" ? calendar.nextStage(id) : calendar.finish(id);
	return {};
}
Answer well(Server &server, const Value &)
{
	server.clearFaults();
	return {};
}

// The order of the arguments in these texts must match the places that the functions above read.
const Command all[] = {
	{"late", "REQUEST SECONDS [TIMES]  its next answer comes later; TIMES here and below: for so many requests, 0 all", late},
	{"refuse", "REQUEST ERROR [TIMES]", refuse},
	{"lose", "REQUEST [TIMES]  never answered", lose},
	{"cut", "REQUEST [TIMES]  done, but the link breaks before anything comes back", cut},
	{"push", "NAME {CONTENT}", push},
	{"kick", "REASON  1 logged in elsewhere, 2 maintenance, 3 sealed", kick},
	{"drop", "[PACKAGES]  the connection is cut after so many more", drop},
	{"pass", "TIME  its clock goes ahead: 1d 8h 30m, or seconds", pass},
	{"upServerTime", "{offsets = SECONDS}", upServerTime},
	{"event", "start|next|end ID", event},
	{"well", "nothing goes wrong any more", well},
};

} // namespace

} // namespace server
