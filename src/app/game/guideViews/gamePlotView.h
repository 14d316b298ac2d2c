#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"

namespace game {

// Tells a story: who speaks stands before a place of the kingdom, and each tap brings the next line. A button skips the rest.
//
// PlotPlayer opens it and gives it a step after the other: {text, name: a text, or PlotNameType, image: [PlotImageType,
// [avatars]], imagePosition: [SeatType], backgroundPicture, and what showRole() reads}. What a step leaves out stays as it was.
// A figure or name that is External is asked for: whoever hears MESSAGE_GUIDE_PLOT_WAIT_AVATAR_ID or ..._NAME calls its
// replayFunc with an avatar's id or a name.
class gamePlotView : public basePanel {
public:
	explicit gamePlotView(Node &layout);

	Tab tabContentEnter(int64_t plotID, const Value &step); // ends with the player's tap
	bool isJumpedOut() const { return isJumpedOut_; }       // he wants no more of it
	void setBackgroundPicture(const Value &step);
	void showAgain(const Value &step); // in place of the one that is shown; it waits for the same tap

	Value stepData, lastStepData;

private:
	Flow<> showStep(Context &c, Value step);
	Flow<> ask(Context &c, std::string message, Value *answer);
	void showSpeaker(const Value &step);
	void shareStage(int newcomer); // who has just come, -1: nobody

	Value givenAvatar_, givenName_; // what the game has answered last
	int taps_ = 0;
	double lineSince_ = -1; // when the words that are shown came
	double seats_[3];       // where one stands who is alone
	bool isJumpedOut_ = false;
};

// How somebody in a story stands and moves: {imageFlip: [1: mirrored; else who stands right is], imageRatio: [percent],
// imageAction: a movement, "talk"; actionLoopPlay: 1: again and again}. Whoever is new there also comes in: imageEffect, an
// ImageEffectType; else from his side.
void showRole(gameUnitBaseView &figure, const Value &step, bool isNew);

} // namespace game
