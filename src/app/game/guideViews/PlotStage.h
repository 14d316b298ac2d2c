#pragma once

#include "app/game/commonView/figures/gameUnitViews.h"

namespace game {

// Who stands in a story's scene, one at each of three places. Those who speak are bright, the others listen in the dark. Whoever
// comes in somebody's place fades over him, and all make room for one another.
class PlotStage : public View {
public:
	explicit PlotStage(Node &layout);

	// What a step says of them: {image: [PlotImageType, [avatars]], imagePosition: [SeatType], and what showRole() reads}. In
	// place of an avatar that is External stands the given one. Without an image somebody speaks who isn't seen.
	void showSpeakers(const Value &step, const Value &givenAvatar);
	void setAside(bool aside);      // a page is held up before them
	Point overHead(int seat) const; // in the world; also where nobody stands

private:
	bool sit(int seat, int avatar); // false: he has been there already
	void share(const std::vector<int> &newcomers);

	struct Seat {
		Ref<Node> place;
		ViewRef<gameUnitBaseView> person;
		double alone; // where one stands who has the stage to himself
	};
	std::vector<Seat> seats_; // SeatType's, from Left on
};

// How one of a step's people, the first or another, stands and moves: {imageFlip: [1: mirrored; else who stands right is],
// imageRatio: [percent], imageAction: a movement, "talk"; actionLoopPlay: 1: again and again}. Whoever is new there also comes
// in: imageEffect, an ImageEffectType; else from his side.
void showRole(gameUnitBaseView &figure, const Value &step, bool isNew, size_t which = 1);

} // namespace game
