#pragma once

#include "engine/net/Tcp.h"

#include <functional>
#include <list>

namespace engine {

// A small web server for this machine: answers each request with what its owner says. Polled, or on a thread of its own.
// It can be told to be slow and to cut its answers, as hosts far away do.
class WebServer {
public:
	using Answer = std::function<std::string(const std::string &request)>; // the whole answer; "" leaves it waiting
	explicit WebServer(Answer answer, int port = 0) : listener_(port), answer_(std::move(answer)) {}
	int port() const { return listener_.port(); } // 0: somebody else has it
	std::string url(const std::string &path) const { return "http://127.0.0.1:" + std::to_string(port()) + path; }
	void poll();
	static std::string ok(const std::string &body, const std::string &status = "200 OK", const std::string &headers = "");

	size_t pace = 0;     // bytes that a link gets at each poll; 0: all at once
	size_t cutAfter = 0; // links end after so many bytes; 0: never

private:
	struct Link {
		TcpClient tcp;
		std::string request, answer; // what hasn't been sent yet
		size_t sent = 0;
	};
	TcpListener listener_;
	Answer answer_;
	std::list<Link> links_;
};

} // namespace engine
