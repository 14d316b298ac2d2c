/*
 * Runs web requests side by side on one curl multi handle, which moves on only while poll() is
 * called. send() lists a Running, whose curl callbacks gather text and byte counts in it. poll()
 * lets curl work, marks what has ended by its result, its owner's end or its time, takes that off
 * the list, and only then calls back. The newest Http is the one that http() gives, and it brings
 * back the former one when it ends.
 */
#include "engine/net/Http.h"

#include "engine/base/Errors.h"
#include "engine/net/Curl.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

namespace engine {

namespace {

Http *current = nullptr; // the client's; it sets and clears it

double machineSeconds()
{
	return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

} // namespace

struct Http::Running {
	HttpRequest request;
	Done done;
	Progress progress;
	Owner::Life owner;
	double end;
	Curl curl;
	std::unique_ptr<curl_mime, decltype(&curl_mime_free)> form{nullptr, curl_mime_free};
	HttpAnswer answer;
	int64_t received = 0, total = 0, told = 0;
	bool hasEnded = false;

	static size_t take(char *data, size_t, size_t size, void *self)
	{
		auto &running = *static_cast<Running *>(self);
		std::string &text = running.answer.text;
		// Taking less than was offered makes curl stop with a write error. With a limit of 10 and
		// 8 bytes held, a piece of 2 fits and one of 3 fails.
		if (text.size() + size > running.request.largest)
			return 0; // ends it as a failure
		text.append(data, size);
		return size;
	}
	static int count(void *self, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
	{
		auto &running = *static_cast<Running *>(self);
		running.total = total;
		running.received = received;
		return 0;
	}
	void prepare()
	{
		CURL *easy = curl.get();
		curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, take);
		// Curl keeps this bare pointer, so a Running must stay at its address: the list holds it
		// by unique_ptr and moves only the pointer.
		curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
		curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, count);
		curl_easy_setopt(easy, CURLOPT_XFERINFODATA, this);
		curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
		if (request.method == "GET")
			return;
		if (!request.fields.empty()) {
			form.reset(curl_mime_init(easy));
			for (auto &[name, value] : request.fields) {
				curl_mimepart *part = curl_mime_addpart(form.get());
				curl_mime_name(part, name.c_str());
				curl_mime_data(part, value.data(), value.size());
			}
			curl_easy_setopt(easy, CURLOPT_MIMEPOST, form.get());
		} else {
			curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
			// Curl doesn't copy these bytes, so the body must stay unchanged in the request until
			// the transfer is over. The form's values above are copied.
			curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.c_str());
		}
		// This changes only the word that is sent; the options above have already chosen how the
		// body goes.
		curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
	}
};

Http &http()
{
	if (!current)
		throw std::logic_error("no Http yet");
	return *current;
}

Http::Http(std::function<double()> clock) : clock_(clock ? std::move(clock) : machineSeconds), former_(current)
{
	// The handle is dropped at once, but the library's global start stays done, and it has to come
	// before the multi handle.
	makeCurl(""); // the library's own start
	multi_ = curl_multi_init();
	current = this;
}

Http::~Http()
{
	// The handles leave the multi handle before they are freed with their Running, and it is
	// cleaned up last.
	for (auto &request : running_)
		if (request->curl)
			curl_multi_remove_handle(multi_, request->curl.get());
	running_.clear();
	curl_multi_cleanup(multi_);
	if (current == this)
		current = former_;
}

void Http::send(const Owner &owner, HttpRequest request, Done done, Progress progress)
{
	auto running = std::make_unique<Running>(Running{.request = std::move(request),
													 .done = std::move(done),
													 .progress = std::move(progress),
													 .owner = owner.life(),
													 .end = 0,
													 .curl = Curl(nullptr, curl_easy_cleanup)});
	// The time counts from here and covers the whole transfer, connecting included.
	running->end = clock_() + running->request.timeout;
	running->curl = makeCurl(running->request.url);
	if (running->curl) {
		running->prepare();
		curl_multi_add_handle(multi_, running->curl.get());
	}
	// One without a handle is listed too, so its failure is told by poll() and not inside this
	// call.
	running_.push_back(std::move(running));
}

void Http::finish(Running &request, int curlError)
{
	request.hasEnded = true;
	request.answer.errorCode = curlError;
	request.answer.event = curlError == CURLE_OK ? "completed" : curlError == CURLE_OPERATION_TIMEDOUT ? "timeout" : "failed";
	if (request.curl) {
		long status = 0;
		curl_easy_getinfo(request.curl.get(), CURLINFO_RESPONSE_CODE, &status);
		request.answer.status = curlError == CURLE_OK ? static_cast<int>(status) : 0;
		curl_multi_remove_handle(multi_, request.curl.get());
	}
	if (curlError != CURLE_OK)
		request.answer.text.clear();
}

void Http::poll()
{
	int count = 0;
	if (!running_.empty())
		curl_multi_perform(multi_, &count);
	while (CURLMsg *message = curl_multi_info_read(multi_, &count)) {
		auto request =
			std::find_if(running_.begin(), running_.end(), [&](auto &one) { return one->curl.get() == message->easy_handle; });
		// The result goes by value, since finish() removes the handle and the message can't be
		// read after that.
		if (message->msg == CURLMSG_DONE && request != running_.end())
			finish(**request, message->data.result);
	}
	// What curl has just finished is skipped here, so an answer that arrives together with its
	// deadline still counts as completed.
	for (auto &request : running_) {
		if (request->hasEnded)
			continue;
		if (!request->curl)
			finish(*request, CURLE_FAILED_INIT);
		else if (request->owner.expired())
			finish(*request, CURLE_ABORTED_BY_CALLBACK);
		else if (clock_() >= request->end)
			finish(*request, CURLE_OPERATION_TIMEDOUT);
	}
	// callbacks may send, and may even end what they belong to: they run on what has left the list
	std::list<std::unique_ptr<Running>> ended;
	for (auto at = running_.begin(); at != running_.end();) {
		// Splicing moves the entry into the other list, so its successor here must be known
		// before.
		auto next = std::next(at);
		if ((*at)->hasEnded)
			ended.splice(ended.end(), running_, at);
		at = next;
	}
	// These calls are copied out first, because a callback may send() and change the list. Only
	// growth is told: after 100 bytes, 250 gives one call, and a poll without new bytes none. A
	// request that ended in this poll gets just its answer.
	std::vector<std::pair<Owner::Life, std::function<void()>>> steps;
	for (auto &request : running_)
		if (request->progress && std::exchange(request->told, request->received) != request->received)
			steps.emplace_back(request->owner, [call = request->progress, done = request->received, total = request->total] {
				call(done, total);
			});
	// The owner is looked at right before its call, as an earlier callback may have ended it.
	for (auto &[owner, step] : steps)
		if (!owner.expired())
			guarded(step);
	for (auto &request : ended)
		if (!request->owner.expired() && request->done)
			guarded([&] { request->done(request->answer); });
}

} // namespace engine
