#include "server/Commands.h"

#include "engine/base/Log.h"
#include "engine/base/TableText.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "server/Feature.h"
#include "server/Server.h"

#include <map>
#include <sstream>

namespace server {

namespace {

struct Entry {
	std::string usage;
	Handler ofPlayer;
	std::function<Answer(Server &server, Player *asks, const Value &args)> ofServer;
};

std::map<std::string, Entry> &registered() // filled before main(), never changed after
{
	static std::map<std::string, Entry> all;
	return all;
}

// A word, a number, or a table in braces as JSON or as people write it.
Value readArgument(const std::string &text, std::string &problem)
{
	if (text.starts_with('{') || text.starts_with('[')) {
		auto json = engine::Json::decode(text);
		return json ? json.value : engine::readArguments(text, &problem);
	}
	Value number = engine::readArguments("{" + text + "}").at(1);
	return number.isNumber() ? number : Value(text);
}

// Blanks part the words, but for a table, which is all the rest, and for what stands in quotes.
Value readArguments(std::istream &line, std::string &problem)
{
	Value all = Value::list();
	for (line >> std::ws; line.good() && problem.empty(); line >> std::ws) {
		std::string word;
		if (int first = line.peek(); first == '{' || first == '[') {
			std::getline(line, word);
			Value table = readArgument(word.substr(0, word.find_last_not_of(" \t\r") + 1), problem);
			if (all.empty())
				return table;
			all.push(table);
		} else if (first == '"') {
			line.get();
			std::getline(line, word, '"');
			all.push(word);
		} else {
			line >> word;
			all.push(readArgument(word, problem));
		}
	}
	return all;
}

} // namespace

Command::Command(std::string name, std::string usage, Handler run)
{
	registered().insert_or_assign(std::move(name), Entry{std::move(usage), std::move(run), {}});
}
Command::Command(std::string name, std::string usage, std::function<Answer(Server &, const Value &)> run)
	: Command(std::move(name), std::move(usage),
			  [run = std::move(run)](Server &server, Player *, const Value &args) { return run(server, args); })
{
}
Command::Command(std::string name, std::string usage, std::function<Answer(Server &, Player *, const Value &)> run)
{
	registered().insert_or_assign(std::move(name), Entry{std::move(usage), {}, std::move(run)});
}

std::string whyNoKingdom(const std::string &name)
{
	std::string known;
	for (auto &file : engine::files().list("server/kingdoms")) {
		std::string one = file.name.substr(0, file.name.find('.'));
		if (one == name)
			return {};
		known += (known.empty() ? "" : ", ") + one;
	}
	return "no kingdom is called " + name + ", only " + known;
}

std::vector<std::string> commands()
{
	std::vector<std::string> lines;
	for (auto &[name, entry] : registered())
		lines.push_back(entry.usage.empty() ? name : name + " " + entry.usage);
	return lines;
}

const Value &argument(const Value &args, int place, const char *name)
{
	const Value &named = args[name];
	return named.isNothing() ? args[Value(place)] : named;
}

static Answer obey(Server &server, Player &player, const std::string &name, const Value &args)
{
	auto found = registered().find(name);
	if (found == registered().end())
		return Answer::refused("CHEAT_UNKNOWN");
	Answer answer = found->second.ofServer ? found->second.ofServer(server, &player, args) : found->second.ofPlayer(player, args);
	if (answer.error.find(' ') == std::string::npos)
		return answer;
	engine::reportTrouble("server: " + name + " " + found->second.usage + ": " +
						  answer.error); // words for a person, and no known error
	return Answer::refused("WRONG_PARAMETER");
}

void obeyDevelopers(Server &server, const std::string &accounts)
{
	server.answerWith("cheat", [&server, accounts](Player &player, const Value &order) {
		bool isDeveloper = accounts == "*";
		std::istringstream names(accounts);
		for (std::string name; !isDeveloper && std::getline(names >> std::ws, name, ',');) {
			name.resize(name.find_last_not_of(" \t") + 1);
			isDeveloper = !name.empty() && player.state("login")["account"].text() == name; // who asks has logged in
		}
		auto args = engine::Json::decode(order["args"] ? order["args"].text() : "{}");
		return !isDeveloper ? Answer::refused("CHEAT_REFUSED")
			   : !args      ? Answer::refused("WRONG_PARAMETER")
							: obey(server, player, order["cmd"].toText(), args.value);
	});
}

static const Register refusal{
	{.name = "cheat", .requests = {{"cheat", [](Player &, const Value &) { return Answer::refused("CHEAT_REFUSED"); }}}}};

std::string obey(Server &server, const std::string &line)
{
	std::istringstream words(line);
	std::string name, problem;
	if (!(words >> name))
		return {};
	auto found = registered().find(name);
	if (found == registered().end()) {
		std::string all = "nobody knows \"" + name + "\", but";
		for (const std::string &usage : commands())
			all += "\n  " + usage;
		return all;
	}
	Value args = readArguments(words, problem);
	if (!problem.empty())
		return name + ": " + problem;
	auto complain = [&](const Answer &answer) {
		if (!answer.error.empty())
			problem = name + " " + found->second.usage + ": " + answer.error;
		return answer.error.empty();
	};
	if (found->second.ofServer) {
		complain(found->second.ofServer(server, nullptr, args));
		return problem;
	}
	bool isAnybodyThere = false;
	for (const Lord *lord : server.world().lords())
		if (Player *person = server.world().player(lord->uid)) {
			isAnybodyThere = true;
			server.world().attempt(name, [&] { return complain(found->second.ofPlayer(*person, args)); });
		}
	return isAnybodyThere ? problem : name + ": nobody has an account yet";
}

} // namespace server
