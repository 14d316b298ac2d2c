/*
 * Sends requests through the HTTP client to a small server in the same thread and compares the one
 * line each answer leaves behind. Nothing moves unless both are polled, which the fixture's until
 * does until its condition holds. The client's clock is a plain number set by the tests, so a
 * timeout of 15 seconds takes no real time.
 */
#include "engine/net/Http.h"

#include "support/WebServer.h"
#include "support/until.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct HttpTest : testing::Test {
	struct Me : Owner {};

	void until(const std::function<bool()> &done)
	{
		EXPECT_TRUE(test::until(done, [&] { server.poll(), web.poll(); }));
	}
	// Makes a callback that adds "name event status text" to lines, so a second call for the same
	// request would show as an extra line.
	Http::Done writes(const std::string &name)
	{
		return [this, name](const HttpAnswer &answer) {
			lines.push_back(name + " " + answer.event + " " + std::to_string(answer.status) + " " + answer.text);
		};
	}

	double now = 0;
	Http web{[this] { return now; }};
	test::WebServer server{[](const std::string &request) {
		if (request.starts_with("GET /slow"))
			return std::string();
		if (request.starts_with("GET /moved"))
			return test::WebServer::ok("", "302 Found", "Location: file:///etc/passwd\r\n");
		if (request.starts_with("GET /none"))
			return test::WebServer::ok("nothing here", "404 Not Found");
		// Echoes the method, a mark for a form with field a, and what follows the last line break,
		// which is the body: a POST of "body" gives "POSTbody".
		return test::WebServer::ok(request.substr(0, request.find(' ')) +
								   (request.find("form-data; name=\"a\"") != std::string::npos ? " form" : "") +
								   request.substr(request.rfind('\n') + 1));
	}};
	std::vector<std::string> lines;
	// Declared last and so destroyed first: requests still running lose their owner before lines
	// is gone.
	std::unique_ptr<Me> me = std::make_unique<Me>();
};

} // namespace

TEST_F(HttpTest, EachRequestEndsOnceAndNeverInsideItsStart)
{
	web.send(*me, {.url = server.url("/a")}, writes("get"));
	// The callback must wait for a poll, even if the outcome is known at once.
	EXPECT_TRUE(lines.empty());
	until([&] { return lines.size() == 1; });
	web.send(*me, {.url = server.url("/a"), .method = "POST", .body = "body"}, writes("post"));
	until([&] { return lines.size() == 2; });
	web.send(*me, {.url = server.url("/a"), .method = "POST", .fields = {{"a", "1"}}}, writes("form"));
	until([&] { return lines.size() == 3; });
	web.send(*me, {.url = server.url("/none")}, writes("missing"));
	until([&] { return lines.size() == 4; });
	EXPECT_EQ(lines, (std::vector<std::string>{"get completed 200 GET", "post completed 200 POSTbody",
											   "form completed 200 POST form", "missing completed 404 nothing here"}));
}

TEST_F(HttpTest, WhatCanNotBeAnsweredIsOneFailure)
{
	// No address, a scheme other than HTTP, a port nobody listens on, and a redirect to a local
	// file: each has to end as failed with status 0.
	for (std::string url : {std::string("nonsense"), std::string("file:///etc/passwd"),
							"http://127.0.0.1:" + std::to_string(TcpListener().port()), server.url("/moved")}) {
		web.send(*me, {.url = url}, writes("x"));
		EXPECT_TRUE(lines.empty());
		until([&] { return !lines.empty(); });
		EXPECT_EQ(lines, std::vector<std::string>{"x failed 0 "}) << url;
		lines.clear();
	}
	web.send(*me, {.url = server.url("/slow"), .timeout = 15}, writes("slow"));
	now = 14.9;
	// Many polls just before the limit show that the clock decides, not the number of polls.
	for (int i = 0; i < 100; i++)
		web.poll();
	EXPECT_TRUE(lines.empty());
	now = 15;
	until([&] { return !lines.empty(); });
	EXPECT_EQ(lines, std::vector<std::string>{"slow timeout 0 "});
	EXPECT_EQ(web.running(), 0u);
}

TEST_F(HttpTest, AnOwnerThatHasGoneHearsNothing)
{
	web.send(*me, {.url = server.url("/a")}, writes("gone"));
	Me other;
	web.send(other, {.url = server.url("/a")}, writes("other"));
	me.reset();
	// The request without an owner has to finish too, or running() would never reach zero.
	until([&] { return web.running() == 0; });
	EXPECT_EQ(lines, std::vector<std::string>{"other completed 200 GET"});
}

// Anybody on this machine can ask, and the local server ends with what is thrown here.
TEST_F(HttpTest, ALengthThatIsNoNumberEndsNoServer)
{
	TcpClient anybody;
	until([&] { return anybody.connect("127.0.0.1", server.port()); });
	anybody.send("GET / HTTP/1.1\r\nContent-Length: x\r\n\r\n");
	std::string answer;
	// The answer may come in pieces, so it is collected until it ends with the echoed method.
	until([&] { return (answer += anybody.receive().data).ends_with("GET"); });
}
