#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "server/Server.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <thread>

// Runs the game server alone, for clients that are given its port.

namespace {

std::atomic<bool> ended = false;

constexpr const char *usage = R"(kingdom-server [OPTIONS]
  --port N              listen there (9001)
  --token TEXT          what a login has to send as its sdkToken (anything)
  --late NAME SECONDS   answer this request so much later; NAME "" means every one
  --refuse NAME CODE    refuse it with this code
  --drop-after N        cut the connection after N packages
)";

} // namespace

int main(int count, char **arguments)
{
	server::Server::Options options{.port = 9001};
	std::vector<server::Server::Fault> faults;
	int dropAfter = -1;
	for (int i = 1; i < count; i++) {
		std::string option = arguments[i];
		auto next = [&]() -> std::string { return i + 1 < count ? arguments[++i] : ""; };
		if (option == "--port") {
			options.port = std::atoi(next().c_str());
		} else if (option == "--token") {
			options.token = next();
		} else if (option == "--late" || option == "--refuse") {
			std::string request = next(), value = next();
			bool isLate = option == "--late";
			faults.push_back({.request = request,
							  .late = isLate ? std::atof(value.c_str()) : 0,
							  .code = isLate ? 0 : std::atoi(value.c_str()),
							  .times = 0});
		} else if (option == "--drop-after") {
			dropAfter = std::atoi(next().c_str());
		} else {
			engine::log(usage);
			return 2;
		}
	}
	engine::FileUtils files;
	server::Server server(std::move(options));
	if (!server.port())
		return 1;
	for (auto &fault : faults)
		server.add(fault);
	if (dropAfter >= 0)
		server.dropAfter(dropAfter);
	std::signal(SIGINT, [](int) { ended = true; });
	std::signal(SIGTERM, [](int) { ended = true; });
	engine::log("the kingdom listens on port " + std::to_string(server.port()));
	while (!ended) {
		server.poll();
		std::this_thread::sleep_for(std::chrono::milliseconds(5));
	}
}
