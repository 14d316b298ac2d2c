#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"
#include "app/game/guideViews/PlotScene.h"

namespace game {

// Tells a story: who speaks stands before a place of the kingdom, and each tap brings the next line. A button skips the rest.
//
// PlotPlayer opens it and gives it a step after the other; docs/guides.md tells what one may say. What a step leaves out stays as
// it was, but for the way in which it is told. Effects are actions of nodes: nothing waits for them, so a tap always goes on.
// A figure or name that is External is asked for: whoever hears MESSAGE_GUIDE_PLOT_WAIT_AVATAR_ID or ..._NAME calls its
// replayFunc with an avatar's id or a name.
class gamePlotView : public basePanel {
public:
	explicit gamePlotView(Node &layout);

	Tab tabContentEnter(int64_t plotID, const Value &step); // ends with the player's tap
	bool isJumpedOut() const { return isJumpedOut_; }       // he wants no more of it
	int getAnswer() const { return answer_; }               // his latest one, from 1; 0: he hasn't been asked
	void setBackgroundPicture(const Value &step);
	void showAgain(const Value &step); // in place of the one that is shown, without effects; it waits for the same tap

	Value stepData, lastStepData;

private:
	Flow<> showStep(Context &c, Value step);
	Flow<> ask(Context &c, std::string message, Value *answer);
	void showPicture(const Value &step);
	void beginScene();
	void reveal(const ViewRef<PlotScene> &former, int transition, double darkness);
	void say(const Value &step, const std::string &layout);
	void sayInBubble(Node &room, const Value &step);
	void offer(const Value &answers);

	ViewRef<PlotScene> scene_;
	Value givenAvatar_, givenName_; // what the game has answered last
	std::string words_;             // the layout with the words that are shown
	int taps_ = 0, answer_ = 0;
	double lineSince_ = -1; // when the words that are shown came
	bool isJumpedOut_ = false;
};

} // namespace game
