#pragma once

#include "app/game/mainBars/topBarPanel.h"

namespace game {

// Chooses the hero for a place in one of the kingdom's houses, or calls home who is there; also who travels with a carriage.
class ChooseMinister : public topBarPanel {
public:
	struct Args {
		int occupation = 0;   // gDispatchType, or a carriage's post
		int dispatchHero = 0; // who has been chosen so far; 0: who is there now
		static Args from(const Value &data) { return {data["occupation"].toInt(), data["dispatchHero"].toInt()}; }
	};
	explicit ChooseMinister(Node &layout);
	void onInit(const Args &args);
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "free": who may take an empty place in a house

private:
	class Cell;
	void choose(int heroID);
	void sendAbroad(int heroID, int carriage);

	Args args_;
};

} // namespace game
