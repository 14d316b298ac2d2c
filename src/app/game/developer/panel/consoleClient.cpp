/*
 * Connects to a terminal on this machine and opens the screens that it names. connect() stops the
 * former client and starts a new one on the root flow; s1() sets the callbacks before it connects,
 * update() polls the socket, and final() closes it.
 */
#include "app/game/developer/panel/consoleClient.h"

#include "app/common/helpers/olderNames.h"
#include "app/common/helpers/timers.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/base/Log.h"

namespace game::developer {

void consoleClient::connect(int port)
{
	if (!gGameFlowContext)
		return;
	gGameFlowContext->stop("consoleClient");
	gGameFlowContext->call<consoleClient>("consoleClient", {}, port);
}

void consoleClient::s1()
{
	socket_.onConnected = [this] { onConnected(); };
	socket_.onData = [](std::string_view data) {
		log("consoleClient received: " + std::string(data));
		// "open/testDataLog\n" becomes "open" and "testDataLog". Without a line end the whole text
		// counts, and what follows the first line end in the same data is dropped.
		auto parts = ZadaDStringSplit(data.substr(0, data.find_first_of("\r\n")), "/"); // a terminal ends its lines
		if (parts.size() >= 2 && parts[0] == "open")
			gUIMgr->show(parts[1]);
	};
	socket_.onClose = [] { log("consoleClient:onClose()"); };
	socket_.onClosed = [this] {
		log("consoleClient:onClosed()");
		socket_.removeAllListeners();
	};
	socket_.onConnectFailure = [] { log("consoleClient:onConnectFailed()"); };
	socket_.connect("127.0.0.1", port_);
}

void consoleClient::onConnected()
{
	log("consoleClient:onConnected() -- success");
	socket_.send("I'm consoleClient-------");
	auto doClose = [this] {
		log("consoleClient:doClose()-----------");
		socket_.send("exit");
	};
	ZadaDCreateDelayTimer(*this, doClose, 3);
}

} // namespace game::developer
