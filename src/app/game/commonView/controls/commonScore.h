#pragma once

#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// Goes from one number to another over a while, along an easing curve. It ends with its node, and when that
// leaves the scene.
class ScoreRoll : public View {
public:
	using View::View;
	void setEaseType(std::string name) { easeType_ = std::move(name); } // "outSine" unless set

protected:
	void roll(double duration);
	virtual void show(double fraction) = 0;
	void onExit() override { stop(); }

private:
	void step(double seconds);
	void stop();

	std::string easeType_ = "outSine";
	double duration_ = 0, accuTime_ = 0;
	Scheduler::Handle timer_ = 0;
};

// A number that rolls: ZadaDCreateScoreLabel(label, true)->runScoreAnimation(1200, 15300, 1);
class commonScoreLabel : public ScoreRoll {
public:
	using ScoreRoll::ScoreRoll;
	void runScoreAnimation(double numFrom, double numTo, double duration);
	void setIsFormatThousands(bool grouped);
	void setFormatHandle(std::function<std::string(int64_t)> format) { format_ = std::move(format); }
	std::optional<int64_t> getNumber() const { return number_; } // what it shows; none before the first time
	void setUpdateHandler(std::function<void(int64_t)> handler) { update_ = std::move(handler); } // each shown number

protected:
	void show(double fraction) override;

private:
	double numFrom_ = 0, numTo_ = 0;
	std::optional<int64_t> number_;
	std::function<std::string(int64_t)> format_;
	std::function<void(int64_t)> update_;
};

// A bar that fills in the same way.
class commonScoreBar : public ScoreRoll {
public:
	using ScoreRoll::ScoreRoll;
	void runScoreAnimation(double numFrom, double numTo, double numMax, double duration);

protected:
	void show(double fraction) override;

private:
	double from_ = 0, to_ = 0; // whole percents
};

// Without a label: a new one, of drawn digits.
ViewRef<commonScoreLabel> ZadaDCreateScoreLabel(Ref<Label> label = nullptr, bool isThousandFormat = false);
ViewRef<commonScoreBar> ZadaDCreateScoreBar(const Ref<ProgressBar> &progressBar);

} // namespace game
