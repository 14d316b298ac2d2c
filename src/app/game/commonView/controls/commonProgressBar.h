#pragma once

#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// A bar with its value written on it, "40/100": more comes step by step, less is there at once. It stands on a
// node that has a "LoadingBar_progress" and, if it likes, a "Text_progress".
//
//	auto bar = child("nodeProgress")->as<commonProgressBar>();
//	bar->setActionDelay(0.5);
//	bar->setProgressDate({.maxValue = 100, .curValue = 40}); // at once; later ones with updateData(value)
class commonProgressBar : public View {
public:
	struct Progress {
		double maxValue = 100, curValue = 0;
		double actionValue = 0; // what is shown while it rises
	};
	using Handle = std::function<void(const Progress &)>;

	explicit commonProgressBar(Node &on);

	void setHandle(Handle handle) { handle_ = std::move(handle); }  // hears of each step
	void setActionDelay(double seconds) { actionDelay_ = seconds; } // of a rise, at 60 frames a second; 0: none
	void setProgressDate(const Progress &data);
	void updateData(double value);
	void setProgressLabel(const std::string &text);
	void setNoRefreshLabel(bool off) { noRefreshLabel_ = off; } // the label is somebody else's
	void setProgressImg(const std::string &picture) { bar_->loadTexture(picture); }
	void setProgressContentSize(Size size) { bar_->setContentSize(size); }

	double getProgress() const { return bar_->getPercent(); }
	double getProgressValue() const { return data_.curValue; }
	const Progress &getProgressData() const { return data_; }
	void setInitState(bool isInit) { isInit_ = isInit; } // off: the next value is there at once
	bool getInitState() const { return isInit_; }

protected:
	void onExit() override { stop(); }

private:
	void stop();
	void step();
	void show(double value);
	void tell();

	Ref<ProgressBar> bar_ = child<ProgressBar>("LoadingBar_progress");
	Ref<Label> label_;
	Progress data_;
	Handle handle_;
	double actionDelay_ = 0, step_ = 0;
	bool isInit_ = false, noRefreshLabel_ = false;
	Scheduler::Handle timer_ = 0;
};

} // namespace game
