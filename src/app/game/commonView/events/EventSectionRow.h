#pragma once

#include "app/common/ui/baseView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

// How a list of stages shows those that are won, the next one, and those that are locked.
struct SectionStyle {
	struct Look {
		const char *badge, *frame;
	};
	Look passed, current, locked;
	const char *enough = "32_CHANGGUI", *missing = "105_JINGSHI"; // font models of the cost
	bool passedHasButton = false;                                 // a tap there only says that it is over
};

// A stage of an event in a list: its number, how strong one should be, what it costs and brings, and the button that begins it.
// Its layout stands on eventSectionRow.
//
// The lists differ in their pictures (SectionStyle) and in what their layouts leave out.
class EventSectionRow : public baseView {
public:
	using Record = ActivityChapterCtrl::Section;
	explicit EventSectionRow(Node &row);
	void bind(const SectionStyle &style, const Ref<ScrollView> &list,
			  std::function<void(const Record &)> clicked); // before it is filled
	void init(const Record &section, int index);
	void updateStamina();

private:
	enum State { passed, current, locked };
	void onMessageListener() override;
	void showState(State state);
	void showNote();
	void showEnemies(State state);
	void showRewards();
	void updateSectionAnimation(bool isCurrent);
	void showLimits();

	const SectionStyle *style_ = nullptr;
	Ref<ScrollView> list_;
	std::function<void(const Record &)> clicked_;
	Record section_;
	State state_ = locked;
	const Color nameColor_; // of the note where it tells no grade
};

// The barred heroes of a chapter as a team choice takes them; nothing when all may fight.
Value barredHeroes(int chapterID);

// Begins the battle of a stage, by way of the team choice, if it is the one that comes next; else tells why not. False: its event
// is over.
bool startEventSection(const ActivityChapterCtrl::Section &section);

// Whoever has won a whole chapter is told, once each time the event comes, that a harder one follows.
void showNextChapterTip(int chapterID);

// The first row to be shown, so that the next stage is seen and the last page is full. Below 1: the top.
int firstRow(int current, int rows, int fitting);

} // namespace game
