#include "app/game/developer/panel/RemoteConsole.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/scripts/DebugScripts.h"
#include "app/game/developer/workshop/GemQueue.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/play/Samples.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/TableText.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/UdpSocket.h"

namespace game::developer {

namespace {

const RemoteConsole::Command allCommands[] = {
	{"open", "SCREEN",
	 [](const std::string &screen) {
		 if (!Screens::find(screen))
			 throw std::runtime_error("no screen is called " + screen);
		 auto samples = Sample::of(screen); // some screens can't be there without what they show
		 if (!(samples.empty() ? gUIMgr->show(screen) : samples[0].open()))
			 throw std::runtime_error("it did not open");
		 return std::string();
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
			 throw std::runtime_error("nobody is logged in");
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

void ZadaDOpenConsole()
{
	log("ZadaDOpenConsole");
	RemoteConsole::open();
}

std::span<const RemoteConsole::Command> RemoteConsole::commands()
{
	return allCommands;
}

std::string RemoteConsole::obey(const std::string &line)
try {
	if (isScriptLine(line) || line.starts_with("done ")) {
		ZadaDDebugDone(isScriptLine(line) ? line : line.substr(5));
		std::string answer = DebugScripts::takeNews();
		return answer.substr(0, answer.size() - !answer.empty());
	}
	size_t end = std::min(line.find_first_of(" /"), line.size());
	std::string word = line.substr(0, end), rest = end < line.size() ? line.substr(end + 1) : "", help;
	for (const Command &command : commands()) {
		if (word == command.name)
			return command.run(rest);
		help += std::string(command.name) + " " + command.usage + "\n";
	}
	return help + "done";
} catch (const std::exception &error) {
	return error.what();
}

void RemoteConsole::s1()
{
	listener_ = std::make_unique<engine::TcpListener>(port_);
	log("listenOnTCP: " + (port() ? "nc 127.0.0.1 " + std::to_string(port()) : "the port is taken"));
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
	if (std::string news = DebugScripts::takeNews(); !news.empty()) // before an answer takes it along to one alone
		for (Peer &peer : peers_)
			peer.client.send(news);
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
			if (std::string answer = obey(line);
				!answer.empty() || !isScriptLine(line)) // most lines of a framed script say nothing
				peer.client.send(answer + "\n");
		}
		constexpr size_t longest = 10000;
		if (peer.text.size() > longest || (!received.status.empty() && !peer.client.waiting())) // he may still read his answers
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
