#pragma once

#include "engine/net/Tcp.h"

#include <functional>
#include <list>

namespace test {

// A web server that answers each request with what the test says. Polled, or on a thread of its own.
class WebServer {
public:
	using Answer = std::function<std::string(const std::string &request)>; // the whole answer; "" leaves it waiting
	explicit WebServer(Answer answer) : answer_(std::move(answer)) {}
	std::string url(const std::string &path) const { return "http://127.0.0.1:" + std::to_string(listener_.port()) + path; }

	void poll()
	{
		while (auto client = listener_.accept())
			links_.push_back({std::move(*client), {}});
		for (auto link = links_.begin(); link != links_.end();) {
			auto received = link->tcp.receive();
			link->request += received.data;
			size_t head = link->request.find("\r\n\r\n"), length = link->request.find("Content-Length: ");
			size_t body = length < head ? std::stoul(link->request.substr(length + 16)) : 0;
			if (head != std::string::npos && link->request.size() >= head + 4 + body) {
				std::string answer = answer_(link->request);
				link->tcp.send(answer);
				link->request.clear();
			}
			link = received.status.empty() ? std::next(link) : links_.erase(link);
		}
	}
	static std::string ok(const std::string &body, const std::string &status = "200 OK", const std::string &headers = "")
	{
		return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" + headers + "\r\n" + body;
	}

private:
	struct Link {
		engine::TcpClient tcp;
		std::string request;
	};
	engine::TcpListener listener_;
	Answer answer_;
	std::list<Link> links_;
};

} // namespace test
