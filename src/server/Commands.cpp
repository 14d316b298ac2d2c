#include "server/Commands.h"

#include "engine/files/Json.h"
#include "server/Player.h"
#include "server/Server.h"

#include <iomanip>
#include <sstream>

namespace server {

std::string obey(Server &server, const std::string &line)
{
	std::istringstream words(line);
	std::string what, name;
	words >> what;
	auto number = [&](double without) {
		double value = 0;
		return words >> value ? value : without;
	};
	if (what == "late" || what == "refuse" || what == "lose") {
		Server::Fault fault;
		if (!(words >> std::quoted(fault.request)))
			return what + " needs the name of a request, or \"\" for every one";
		if (what == "late")
			fault.late = number(0);
		else if (what == "refuse")
			words >> fault.error;
		else
			fault.isLost = true;
		if (what != "lose" && !words)
			return what + " needs one thing more after the name";
		fault.times = static_cast<int>(number(1));
		server.add(fault);
	} else if (what == "push") {
		std::string rest;
		words >> name;
		std::getline(words >> std::ws, rest);
		auto content = engine::Json::decode(rest.empty() ? "{}" : rest);
		if (!content)
			return content.error;
		if (!server.push(name, content.value))
			return "no push is called \"" + name + "\"";
	} else if (what == "kick") {
		server.kick(static_cast<int>(number(1)));
	} else if (what == "drop") {
		server.dropAfter(static_cast<int>(number(0)));
	} else if (what == "pass") {
		std::getline(words >> std::ws, name);
		server.pass(static_cast<double>(secondsOf(name)));
	} else if (what == "event") {
		words >> name;
		auto &calendar = server.world().calendar();
		int id = static_cast<int>(number(0));
		if (!server.world().table("activity_config")[id] || (name != "start" && name != "next" && name != "end"))
			return "event needs start, next or end, and the id of an event";
		name == "start" ? calendar.start(id) : name == "next" ? calendar.nextStage(id) : calendar.finish(id);
	} else if (what == "did") {
		words >> name;
		auto deed = engine::membersOf<DeedEnum>().value(name);
		if (!deed)
			return "did needs a deed, as BATTLE_WON";
		auto count = static_cast<int64_t>(number(1)), which = static_cast<int64_t>(number(0));
		for (const Lord *lord : server.world().lords())
			if (Player *person = server.world().player(lord->uid))
				person->happened({.what = DeedEnum::Number(*deed), .count = count, .which = which});
	} else if (what == "well") {
		server.clearFaults();
	} else if (!what.empty()) {
		return std::string(commands);
	}
	return {};
}

} // namespace server
