#pragma once

#include "engine/base/Value.h"
#include "engine/node/Scheduler.h"
#include "engine/node/View.h"

#include <optional>

namespace engine {
class Label;
}

namespace game {

// A label that counts down once a second: label->as<TimeText>()->startTimestamp(end).
class TimeText : public View {
public:
	using OnTime = std::function<void(double seconds)>;

	explicit TimeText(Node &label);

	// How to show the time, instead of the usual text, and what else to do after each refresh. The first
	// stays when it is not given, the second goes.
	void setInfo(OnTime updateTextFun, OnTime updateTextCall = {});
	void setTimeEndCallback(std::function<void()> callback) { timeEndCallback_ = std::move(callback); }
	void startTimestamp(double serverTime); // the moment to which it counts
	void startCountdown(double seconds);    // of the game's own time, which stands still while the device sleeps
	void start();                           // again, from what is left
	void stop();                            // and shows nothing
	double getTimeNum() const;
	void updateTimeText(std::optional<double> seconds = {});

protected:
	virtual void tick();
	void tickEverySecond();
	bool isTicking() const { return timer_; }
	void stopTicking();

	Label &label_;
	OnTime updateTextFun_, updateTextCall_;
	std::optional<double> countdown_;

private:
	std::optional<double> endTimestamp_;
	std::function<void()> timeEndCallback_;
	Scheduler::Handle timer_ = 0;
};

// Shows when the next point of a stamina comes. It counts to the end once; start it again when the
// stamina has changed. A label that is hidden, or whose parents are, stops counting.
class STACdTimeText : public TimeText {
public:
	using TimeText::TimeText;
	void setInfo(const Value &type, OnTime updateTextFun = {}, OnTime updateTextCall = {});
	void start();
	void stop();               // refreshes with 0
	bool checkVisible() const; // it and its three nearest parents

private:
	void tick() override;
	Value type_;
};

} // namespace game
