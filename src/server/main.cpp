#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderLock.h"
#include "server/Commands.h"
#include "server/FileHost.h"
#include "server/Server.h"

#include <poll.h>
#include <sys/resource.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <filesystem>

// Runs the game server alone, for clients that are given its port. What is typed tells it how to behave.

namespace {

std::atomic<bool> ended = false;

constexpr const char *usage = R"(kingdom-server [--port N] [--token WORD] [--data FOLDER] [--kingdom NAME] [COMMAND]...
  --port N       listen there (9001), for this machine alone: accounts have no secrets
  --token WORD   what a login has to send as its sdkToken (anything)
  --data FOLDER  where the kingdoms are kept (where the game keeps its own)
  --kingdom NAME as which new accounts begin, a file of res/server/kingdoms (new lords)
  --store        what players order for money is paid by itself; developers' clients can order
  --files PORT   serves what ./dev packages has made there, too; "files slow 2000" and the like change its manners
  --developers NAMES   accounts that may use the developers' panel, with commas between them; "*": all
  COMMAND        in quotes, at the start or typed while it runs:)";

std::unique_ptr<server::FileHost> host;

void tell(server::Server &server, const std::string &line)
{
	bool isForHost = host && line.starts_with("files ");
	if (std::string problem = isForHost ? host->obey(line.substr(6)) : server::obey(server, line); !problem.empty())
		engine::log(problem);
}

// Waits a little for lines; false once there won't be any more.
bool listenToPerson(server::Server &server, std::string &typed)
{
	if (pid_t front = tcgetpgrp(STDIN_FILENO); front >= 0 && front != getpgrp()) { // in the background reading would stop it
		usleep(5000);
		return true;
	}
	pollfd input{STDIN_FILENO, POLLIN, 0};
	if (poll(&input, 1, 5) <= 0)
		return true;
	char bytes[4096];
	ssize_t count = read(STDIN_FILENO, bytes, sizeof bytes);
	if (count <= 0)
		return false;
	typed.append(bytes, static_cast<size_t>(count));
	for (size_t end; (end = typed.find('\n')) != typed.npos; typed.erase(0, end + 1))
		tell(server, typed.substr(0, end));
	return true;
}

[[noreturn]] void refuse(const std::string &why)
{
	engine::log(why);
	std::exit(2);
}

int readPort(const std::string &text)
{
	constexpr int last = 65535;
	int port = engine::Value(text).toInt();
	if (port < 1 || port > last)
		refuse("a port is a number from 1 to 65535, not \"" + text + "\"");
	return port;
}

} // namespace

int main(int count, char **arguments)
{
	rlimit handles{}; // a file handle for each connection
	if (getrlimit(RLIMIT_NOFILE, &handles) == 0) {
		handles.rlim_cur = handles.rlim_max;
		setrlimit(RLIMIT_NOFILE, &handles);
	}
	server::Server::Options options{.port = 9001};
	std::string data = engine::FileUtils::defaultWritablePath();
	std::vector<std::string> orders;
	std::string developers;
	int filesPort = 0;
	for (int i = 1; i < count; i++) {
		std::string option = arguments[i];
		auto next = [&]() -> std::string { return i + 1 < count ? arguments[++i] : (refuse(option + " needs a word more"), ""); };
		if (option == "--port") {
			options.port = readPort(next());
		} else if (option == "--token") {
			options.token = next();
		} else if (option == "--kingdom") {
			options.kingdom = next();
		} else if (option == "--store") {
			options.isStoreOpen = true;
		} else if (option == "--files") {
			filesPort = readPort(next());
		} else if (option == "--data") {
			data = std::filesystem::absolute(next()).string() + "/";
		} else if (option == "--developers") {
			developers = next();
		} else if (option.starts_with("-")) {
			std::string all = usage;
			for (const std::string &command : server::commands())
				all += "\n  " + command;
			engine::log(all);
			return 2;
		} else {
			orders.push_back(option);
		}
	}
	engine::FileUtils files(data);
	if (std::string why = options.kingdom.empty() ? "" : server::whyNoKingdom(options.kingdom); !why.empty())
		refuse(why);
	if (engine::FolderLock kingdoms(files.writablePath() + options.folder); kingdoms.isTaken())
		refuse("The kingdoms in " + data + " are in use by " + kingdoms.holder() +
			   ". End it, or give this server a folder of its own: --data FOLDER");
	server::Server server(std::move(options));
	if (!server.port())
		return 1;
	server::obeyDevelopers(server, developers);
	if (filesPort) {
		host = std::make_unique<server::FileHost>(std::filesystem::absolute("build/packages/host").string(), filesPort);
		engine::log(host->port() ? "files are served on port " + std::to_string(filesPort)
								 : "somebody else has the port for files");
	}
	for (auto &order : orders)
		tell(server, order);
	std::signal(SIGINT, [](int) { ended = true; });
	std::signal(SIGTERM, [](int) { ended = true; });
	engine::log("the kingdom listens on port " + std::to_string(server.port()) + ", for this machine alone");
	std::string typed;
	for (bool listens = true; !ended;) {
		server.poll();
		if (host)
			host->poll();
		if (listens)
			listens = listenToPerson(server, typed);
		else
			usleep(5000);
	}
}
