#include "app/game/developer/panel/RemoteConsole.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/workshop/GemQueue.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/TableText.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/UdpSocket.h"

namespace game::developer {

namespace {

struct Command {
	const char *name, *usage;
	std::string (*run)(const std::string &rest);
};

const Command commands[] = {
	{"open", "SCREEN",
	 [](const std::string &screen) {
		 if (!Screens::find(screen))
			 return "no screen is called " + screen;
		 return std::string(gUIMgr->show(screen) ? "" : "it did not open");
	 }},
	{"close", "SCREEN",
	 [](const std::string &screen) {
		 gUIMgr->closeByName(screen);
		 return std::string();
	 }},
	{"screens", "those that are open", [](const std::string &) { return gUIMgr->getStackString(); }},
	{"flows", "the tree of all that waits", [](const std::string &) { return gGameFlowContext->getTreeMsg(); }},
	{"memory", "of the program, in MB", [](const std::string &) { return std::to_string(gResMgr->showMemoryUsage()); }},
	{"cheat", "COMMAND {arguments}",
	 [](const std::string &rest) {
		 size_t end = std::min(rest.find(' '), rest.size());
		 if (!hasCtrl<PlayerCheatCtr>())
			 return std::string("nobody is logged in");
		 ctrl<PlayerCheatCtr>().reqCmd(rest.substr(0, end), end < rest.size() ? readArguments(rest.substr(end + 1)) : Value());
		 return std::string();
	 }},
	{"convertToSpawnListString", "{{row, column, gem}, ...}",
	 [](const std::string &board) {
		 std::vector<GemQueue::Cell> cells;
		 for (const Value &cell : readArguments(board).items())
			 cells.push_back({cell.at(1).toInt(), cell.at(2).toInt(), cell.at(3).toInt()});
		 return GemQueue::convertToSpawnListString(cells);
	 }},
	{"convertToBoardData", "10101,nil,...",
	 [](const std::string &text) {
		 std::string board;
		 for (const GemQueue::Cell &cell : GemQueue::convertToBoardData(text))
			 board += format("{%d, %d, %d}, ", {cell.row, cell.col, cell.id});
		 return "{" + board + "}";
	 }},
};

} // namespace

void RemoteConsole::open(int port)
{
	if (!gGameFlowContext)
		return;
	log("先停掉console-----");
	gGameFlowContext->stop(name);
	gGameFlowContext->call<RemoteConsole>(name, {}, port);
}

std::string RemoteConsole::obey(const std::string &line)
{
	size_t end = std::min(line.find_first_of(" /"), line.size());
	std::string word = line.substr(0, end), rest = end < line.size() ? line.substr(end + 1) : "", help;
	for (const Command &command : commands) {
		if (word == command.name)
			return command.run(rest);
		help += std::string(help.empty() ? "" : "\n") + command.name + " " + command.usage;
	}
	return help;
}

void RemoteConsole::s1()
{
	listener_ = std::make_unique<engine::TcpListener>(port_);
	log(port() ? "console: nc 127.0.0.1 " + std::to_string(port()) : "console: the port is taken");
	if (!port())
		stop();
}

void RemoteConsole::update(double seconds)
{
	announced_ -= seconds;
	if (announced_ <= 0) {
		announced_ = 1;
		announce();
	}
	while (auto client = listener_->accept())
		peers_.push_back({std::move(*client), {}});
	for (Peer &peer : peers_) {
		auto received = peer.client.receive();
		peer.text += received.data;
		for (size_t end; (end = peer.text.find('\n')) != peer.text.npos;) {
			std::string line = peer.text.substr(0, end);
			peer.text.erase(0, end + 1);
			if (line.ends_with('\r'))
				line.pop_back();
			peer.client.send(obey(line) + "\n");
		}
		constexpr size_t longest = 10000;
		if (peer.text.size() > longest || !received.status.empty())
			peer.client.close();
	}
	std::erase_if(peers_, [](const Peer &peer) { return !peer.client.isConnected(); });
}

void RemoteConsole::final()
{
	peers_.clear();
	listener_.reset();
}

void RemoteConsole::announce() const
{
	constexpr int port = 9088;
	engine::UdpSocket socket;
	if (socket && socket.setBroadcast(true))
		socket.sendTo(" " + device().platform + " " + gSDKMgr->getDeviceModel(), "255.255.255.255", port);
}

} // namespace game::developer
