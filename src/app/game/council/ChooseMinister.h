#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

// Chooses the hero for a place in one of the kingdom's houses, or calls home who is there. Whoever waits for this screen is told
// {eventName "requestDispatchHero", selectMinisterID, occupation}. For a carriage it only tells: the opener sends the hero, and
// closes this screen.
class ChooseMinister : public topBarPanel {
public:
	struct Args {
		int occupation = 0;   // gDispatchType
		int dispatchHero = 0; // who has been chosen so far; 0: who is there now
		static Args from(const Value &data) { return {data["occupation"].toInt(), data["dispatchHero"].toInt()}; }
	};
	explicit ChooseMinister(Node &layout);
	void onInit(const Args &args);

private:
	class Cell;
	void choose(int heroID);

	Args args_;
};

} // namespace game
