#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "engine/node/View.h"

// What a hero knows, as the academy's cells and boxes show it on nodes of the same names.
namespace game::academy {

void showPost(const View &on, int heroID);      // imgBase: the badge of its post; hidden without one
void showPostPlate(const View &on, int heroID); // bgName: in the colour of its office
void showKnowledge(const View &on,
				   int heroID);            // progressBar and labKnowledge towards the next post, imgFull when it is reached
void showHead(const View &on, int heroID); // imgHero in the colours of its element: colorHero, frameHero; btnHero opens its page

Value whyNobodyLearns(); // a text: there is nobody, or everybody is busy, or knows everything already

// A hero who has finished a book, and how far that has brought it: the layout nodeAcademyReward.
class RewardCell : public View {
public:
	using Record = AcademyCtrl::Over;
	explicit RewardCell(Node &cell) : View(cell) {}
	void init(const AcademyCtrl::Over &over, int index = 0);
	void runAnimation(); // the bar grows by what was gained

private:
	Scheduler::Handle growing_ = 0;
	double before_ = 0, now_ = 0; // percent
};

} // namespace game::academy
