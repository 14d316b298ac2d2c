#pragma once

#include "app/common/tabMachine/g_t.h"

namespace engine {
class Button;
class Timeline;
} // namespace engine

// Waits of the step library for what happens outside: taps, moments, frame events, answers of web servers.
namespace game::g_t {

// A tap on the button. ignoreReconnection: also while the client is cut off from the server.
Tab click(Ref<Button> button, bool ignoreReconnection = false);

Tab waitForUtc(double serverTime);
Tab waitForTimeOut(double seconds); // on the server's clock, so that a paused subtree goes on waiting

// A frame event of that name, or any. With a message name, every event on the way is told upwards, as
// {name = message, eventName}.
Tab waitForFrameEvent(Ref<Timeline> timeline, std::string event = {}, std::string message = {});
// As many events as the list is long, of those it names; told upwards with the parameter as param.
Tab waitForFrameEvents(Ref<Timeline> timeline, std::vector<std::string> events, std::string message = {}, Value parameter = {});
// Tells every event upwards, and at the last frame "getAllForFrameEvent_stop".
Tab getAllForFrameEvent(Ref<Timeline> timeline, std::string message);

double curveCircleEaseOut(double from, double to, double rate);
double curveCircleEaseIn(double from, double to, double rate);

TabOf<bool> tabConnectTestPing(std::string host, double timeout = 3); // whether port 80 answers

// {status, response}: the HTTP status and the text; both empty when there was no answer.
TabOf<Value> tabHttpGet(std::string url, double timeout = 15);
TabOf<Value> tabHttpPost(std::string url, Value data);          // a text, or the fields of a form; the response is decoded JSON
TabOf<Value> httpGetJson(std::string url, double timeout = 15); // the text alone, nothing unless the status is 200

} // namespace game::g_t
