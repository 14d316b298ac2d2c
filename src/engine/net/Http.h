#pragma once

#include "engine/base/Owner.h"

#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

struct HttpRequest {
	std::string url;                                              // http or https
	std::string method = "GET";                                   // what is sent goes with the others only
	double timeout = 30;                                          // seconds by the caller's clock
	std::string body = {};                                        // or
	std::vector<std::pair<std::string, std::string>> fields = {}; // of a form
	size_t largest = 64 * 1024 * 1024; // bytes; a longer answer fails. Larger things are downloaded into files
};

struct HttpAnswer {
	std::string event; // "completed" with any status, else why it failed: "failed", "timeout"
	int errorCode = 0; // not 0 after a failure
	int status = 0;    // 0 without an answer
	std::string text;
};

// Asks web servers without stopping the caller. Answers come from poll(), never from inside get() or send(),
// each request's once; an owner that has ended hears nothing. The peers of https are checked.
class Http {
public:
	using Done = std::function<void(const HttpAnswer &answer)>;
	using Progress = std::function<void(int64_t received, int64_t total)>; // total 0: unknown

	explicit Http(std::function<double()> clock = {}); // seconds; without one the machine's. Registers itself for http().
	~Http();
	Http(const Http &) = delete;
	Http &operator=(const Http &) = delete;

	void send(const Owner &owner, HttpRequest request, Done done, Progress progress = {});
	void poll();
	size_t running() const { return running_.size(); }

private:
	struct Running;
	void finish(Running &request, int curlError);

	std::function<double()> clock_;
	void *multi_;
	std::list<std::unique_ptr<Running>> running_;
	Http *former_;
};

Http &http();

} // namespace engine
