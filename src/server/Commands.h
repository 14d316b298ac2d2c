#pragma once

#include <string>

namespace server {

class Server;

// What a person may tell a running server, a line each, to see how the client bears it:
//
//	late heartbeat 5      the next answer to this request comes so many seconds later
//	refuse tradeBuy NOT_ENOUGH   it is refused with this error
//	lose "" 3             the next three requests, whichever, are never answered
//	push resourceChange {"resources": [{"id": 10001, "count": 7}]}
//	kick 1                1 logged in elsewhere, 2 maintenance, 3 sealed
//	drop 12               the connection is cut after so many more packages; without a number at once
//	pass 1d               its clock goes ahead: "1d 8h 30m", or seconds
//	event start 920100601 the event begins now; "next": its next stage; "end": it is over
//	did BATTLE_WON 3      everybody has done that so many times; a third number tells which stage, hero or item it was
//	well                  nothing goes wrong any more
//
// A number at the end of the first three tells how many requests are meant; 0 means all.
inline constexpr const char *commands = "late NAME SECONDS [TIMES] | refuse NAME ERROR [TIMES] | lose NAME [TIMES] | push NAME JSON | kick REASON | drop [PACKAGES] | pass TIME | event start|next|end ID | did DEED [TIMES] [WHICH] | well";

std::string obey(Server &server, const std::string &line); // what is wrong with the line, or ""

} // namespace server
