/*
 * Each poll() accepts waiting connections, gathers bytes until a request is whole, asks the owner
 * for the answer and sends as much of it as pace and cutAfter permit. An unsent rest stays with
 * its link for the next poll.
 */
#include "engine/net/WebServer.h"

#include <algorithm>
#include <charconv>

namespace engine {

void WebServer::poll()
{
	while (auto client = listener_.accept())
		links_.push_back({std::move(*client), {}, {}});
	for (auto link = links_.begin(); link != links_.end();) {
		auto received = link->tcp.receive();
		link->request += received.data;
		size_t head = link->request.find("\r\n\r\n"), length = link->request.find("Content-Length: ");
		size_t body = 0; // also when what is told is no number
		// A length found behind the blank line belongs to the body and doesn't count; with neither
		// found, npos < npos is false.
		if (length < head)
			std::from_chars(link->request.data() + length + 16, link->request.data() + link->request.size(), body);
		if (head != std::string::npos && link->request.size() >= head + 4 + body) {
			link->answer += answer_(link->request);
			link->request.clear();
		}
		size_t now = std::min(link->answer.size(), pace ? pace : std::string::npos);
		bool isCut = cutAfter && link->sent + now >= cutAfter;
		// With cutAfter 100, sent 90 and now 30, ten more bytes go out.
		if (isCut)
			now = std::min(now, cutAfter - link->sent);
		if (now > 0) {
			link->tcp.send(std::string_view(link->answer).substr(0, now));
			link->answer.erase(0, now);
			link->sent += now;
		}
		if (isCut)
			link->tcp.shutdown();
		link = received.status.empty() && !isCut ? std::next(link) : links_.erase(link);
	}
}

std::string WebServer::ok(const std::string &body, const std::string &status, const std::string &headers)
{
	return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" + headers + "\r\n" + body;
}

} // namespace engine
