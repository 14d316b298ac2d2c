#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// Who goes into a battle of the campaign: the five who stand ready, and all heroes below to choose from. What was chosen is
// the player's party from then on.
class ChapterTroopSelectView : public topBarPanel {
public:
	struct Args {
		Value chapterData;
		static Args from(const Value &data) { return {data["chapterData"]}; }
	};
	explicit ChapterTroopSelectView(Node &layout);
	void onInit(const Args &args);

private:
	class HeroCell;
	void onNavigateBack() override;
	void showList();
	void showParty();
	void choose(int heroID);
	void chooseStrongest();
	void fight();
	Value party() const;

	Value chapterData_;
	std::vector<int> chosen_; // by place; 0: nobody
};

} // namespace game
