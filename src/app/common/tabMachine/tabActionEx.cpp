/*
 * Builds step tables that wait for something outside the machine: a tap, a moment, a timeline's
 * frame events or an answer over the network. The first step hands a callback to the source,
 * except for the port test, which asks its socket again at every update. When the awaited thing
 * comes, the output is set, if there is one, and the context is then stopped.
 */
#include "app/common/tabMachine/tabActionEx.h"

#include "app/common/timeTrigger.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/layout/Timeline.h"
#include "engine/net/Http.h"
#include "engine/net/Tcp.h"
#include "engine/widget/Button.h"

namespace game::g_t {

Tab click(Ref<Button> button, bool ignoreReconnection)
{
	return Tab{{"s1",
				[=](Context &c) {
					c._nick("click");
					if (ignoreReconnection)
						button->setCheckReconnect(false);
					// The callback holds a counted reference, so the context is still there when
					// the tap comes; the final step puts an empty callback in its place.
					button->setClickCallback([self = Ref<vandoContext>(&c)] {
						self->output(true);
						self->stop();
					});
				}},
			   {"event", empty_event},
			   {"final", [=] { button->setClickCallback(std::function<void()>()); }}};
}

// ---- moments

namespace {

class TimeWait : public vandoContext {
public:
	TimeWait(double time, bool isServerTime) : time_(time), isServerTime_(isServerTime) {}
	GAME_STEP_TABLE(TimeWait, nullptr, s1, event, final)

private:
	void s1()
	{
		// Holds a bare this, so it must not be called once the context is gone; final unregisters
		// it also when the wait is stopped early.
		auto end = [this] { stop(); };
		handle_ =
			isServerTime_ ? gTimeTrigger->register_(*this, time_, end, false) : gTimeTrigger->timeout(*this, time_, end, false);
	}
	void final() { gTimeTrigger->unregister(handle_); }

	// With isServerTime_ a moment on the server's clock, otherwise a number of seconds from the
	// start of the step.
	double time_;
	bool isServerTime_;
	timeTrigger::Handle handle_ = 0;
};

void tellUpwards(Context &c, const std::string &message, const std::string &event, const Value &parameter = {})
{
	if (message.empty())
		return;
	Value record = Value::table({{"name", message}, {"eventName", event}});
	record.set("param", parameter);
	c.upwardNotify(record);
}

} // namespace

Tab waitForUtc(double serverTime)
{
	return Tab::of<TimeWait>(serverTime, true);
}
Tab waitForTimeOut(double seconds)
{
	return Tab::of<TimeWait>(seconds, false);
}

// ---- frame events

Tab waitForFrameEvent(Ref<Timeline> timeline, std::string event, std::string message)
{
	return Tab{{"s1",
				[=](Context &c) {
					timeline->setFrameEventCallback(c, [=, &c](const std::string &name) {
						// Keeps the context alive to the end of the callback: a listener above may
						// stop it while it is being told, and c is used again after that.
						Ref<vandoContext> self(&c);
						tellUpwards(c, message, name);
						if (event.empty() || name == event)
							c.stop();
					});
				}},
			   {"event", empty_event}};
}

Tab waitForFrameEvents(Ref<Timeline> timeline, std::vector<std::string> events, std::string message, Value parameter)
{
	return Tab{{"s1",
				[=](Context &c) {
					// Shared, because copies of the callback must count in one place. It counts
					// events, not different names: with {a, b}, hearing a twice goes from 2 to 0
					// and ends the wait. With an empty list no name matches, so only a stop from
					// outside ends it.
					auto remaining = std::make_shared<size_t>(events.size());
					timeline->setFrameEventCallback(c, [=, &c](const std::string &name) {
						if (std::find(events.begin(), events.end(), name) == events.end())
							return;
						Ref<vandoContext> self(&c);
						bool isLast = --*remaining == 0;
						tellUpwards(c, message, name, parameter);
						if (isLast)
							c.stop();
					});
				}},
			   {"event", empty_event}};
}

Tab getAllForFrameEvent(Ref<Timeline> timeline, std::string message)
{
	return Tab{{"s1",
				[=](Context &c) {
					timeline->setFrameEventCallback(c, [=, &c](const std::string &name) { tellUpwards(c, message, name); });
					timeline->setLastFrameCallback(c, [=, &c] {
						Ref<vandoContext> self(&c);
						// Told before the stop, as the last message. With an empty message nothing
						// is told, but the wait still ends here.
						tellUpwards(c, message, "getAllForFrameEvent_stop");
						c.stop();
					});
				}},
			   {"event", empty_event}};
}

// A quarter circle, fast at first: from 0 to 10 at rate 0.5 it gives 10 * sqrt(0.75), about 8.66.
// A rate below 0 or above 2 would put a negative number under the root.
double curveCircleEaseOut(double from, double to, double rate)
{
	return from + (to - from) * std::sqrt(1 - (rate - 1) * (rate - 1));
}
// Slow at first: from 0 to 10 at rate 0.5 it gives about 1.34.
double curveCircleEaseIn(double from, double to, double rate)
{
	return from + (from - to) * (std::sqrt(1 - rate * rate) - 1);
}

// ---- network

namespace {

class Ping : public vandoContext {
public:
	Ping(std::string host, double timeout) : host_(std::move(host)), timeout_(timeout), left_(timeout) {}
	GAME_STEP_TABLE(Ping, nullptr, s1, s1_update)

private:
	void s1() { tryToConnect(); }
	void s1_update(double seconds)
	{
		left_ -= seconds;
		tryToConnect();
	}
	void tryToConnect()
	{
		// The connection is looked at before the time, so one made in the very last try still
		// counts as reached, and a timeout of 0 still gets one try.
		if (connection_.connect(host_, 80))
			end(true);
		else if (connection_.hasFailed() || left_ <= 0)
			end(false);
	}
	void end(bool reached)
	{
		connection_.close();
		log("ping " + host_ + ", at most " + Value(timeout_).toText() + " s" + (reached ? ": reached" : ": not reached"));
		output(reached);
		stop();
	}
	std::string host_;
	double timeout_, left_;
	TcpClient connection_;
};

// The answer's text is not logged, nor what stands behind the address: they may be somebody's.
Tab request(HttpRequest request, std::function<Value(const HttpAnswer &)> read)
{
	return Tab{{"s1",
				[=](Context &c) {
					http().send(c, request, [=, &c](const HttpAnswer &answer) {
						log(request.method + " " + request.url.substr(0, request.url.find('?')) + ": " + answer.event + " " +
							std::to_string(answer.status));
						Ref<vandoContext> self(&c);
						// An empty result ends the wait without any output.
						if (Value result = read(answer))
							c.output(result);
						c.stop();
					});
				}},
			   {"s1_event", empty_event}};
}

Value record(int status, const Value &response)
{
	Value result = Value::table();
	result.set("status", status ? Value(status) : Value());
	result.set("response", status ? response : Value());
	return result;
}

} // namespace

TabOf<bool> tabConnectTestPing(std::string host, double timeout)
{
	return Tab::of<Ping>(std::move(host), timeout);
}

TabOf<Value> tabHttpGet(std::string url, double timeout)
{
	return request({std::move(url), "GET", timeout},
				   [](auto &answer) { return record(answer.event == "completed" ? answer.status : 0, answer.text); });
}

TabOf<Value> httpGetJson(std::string url, double timeout)
{
	return request({std::move(url), "GET", timeout},
				   [](auto &answer) { return answer.status == 200 ? Value(answer.text) : Value(); });
}

TabOf<Value> tabHttpPost(std::string url, Value data)
{
	HttpRequest post{std::move(url), "POST"};
	if (data.isText())
		post.body = data.toText();
	for (auto [name, value] : data.entries())
		post.fields.emplace_back(name.toText(), value.toText());
	return request(std::move(post), [](auto &answer) {
		// A status from 200 to 207 is told as 200, any other as no answer at all: a 201 gives 200
		// with the decoded text, a 404 gives two empty fields.
		if (answer.status < 200 || answer.status > 207)
			return record(0, {});
		return record(200, Json::decode(answer.text).value); // nothing when it isn't JSON; it has arrived all the same
	});
}

} // namespace game::g_t
