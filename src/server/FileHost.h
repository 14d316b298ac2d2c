#pragma once

#include "engine/net/WebServer.h"

namespace server {

// The host of what clients fetch while one plays: the files of a folder, at "/PLATFORM/VERSION/path". It goes on with broken
// downloads. To see what clients do then, it can be slow, cut its answers, and send something else.
class FileHost {
public:
	explicit FileHost(std::string folder, int port = 0);
	std::string address() const { return web_.url("/%s/%s/%s"); } // for the client's settings: resProductAddr
	int port() const { return web_.port(); }
	void poll() { web_.poll(); }

	// "slow N": bytes a poll; "cut N": after so many bytes; "lie N": each N-th answer; "busy": for all; "well": none of it.
	// Why it doesn't understand; "": it does.
	std::string obey(const std::string &order);
	int asked() const { return asked_; }

private:
	std::string answer(const std::string &request);

	std::string folder_;
	int lies_ = 0, asked_ = 0;
	bool isBusy_ = false;
	engine::WebServer web_;
};

} // namespace server
