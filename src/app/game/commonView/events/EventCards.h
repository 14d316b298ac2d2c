#pragma once

#include "app/constdef/ActivityDungeonsDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

using ActivityCard = ActivityChapterCtrl::Card;

// What an event's time label says: how long its stage lasts, that its places are being counted, or that they are settled.
//
// prepareText: a text with %{time} around the time of one that is only announced; 0: the time alone.
Value eventTimeText(int challengeState, int64_t endTime, int prepareText = 0);
Value timeLeftText(int64_t endTime); // the time alone; none is left when it is 0

// The stages of a chapter along its bar: ST1, ST2...
void showProgressMarks(const View &view, int count, int passed);

void playNewMark(const View &card); // the word "new" in its "nodeHint", which HintButton shows in place of a dot

// An event's card in the list of dungeons: its picture, its time, and the way into it. What kinds there are, and their layouts,
// is known to makeDungeonCard().
class DungeonCard : public View {
public:
	explicit DungeonCard(Node &card);
	void setScroll(const Ref<ScrollView> &list) { btnActivity->setCheckScroll(list); }
	void updateData(const ActivityCard &card);
	void showNewAni(); // the mark of something new springs up

protected:
	virtual void showCard() {}
	virtual Value timeText() const { return eventTimeText(card_.stageCurrent, card_.endTime, 723133); }
	virtual void enter() = 0; // tapped
	void showScene();
	void setDimmed(bool isDimmed); // it hasn't opened yet

	Ref<Button> btnActivity = child<Button>("btnActivity");
	ActivityCard card_;
};

struct DungeonEntry {
	int itemType = 0; // ActivityDungeonsDef::itemType
	ActivityCard card;
	bool operator==(const DungeonEntry &) const = default;
};
// The card in a node of its own. Nothing, and a line on the console, when its layout is missing: it alone is left out.
Ref<Node> makeDungeonCard(const DungeonEntry &entry);
DungeonCard *dungeonCardOf(Node &node);

} // namespace game
