#pragma once

#include "app/game/commonView/events/EventCards.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The events that are fought in battles, a card each. Opened with a chapter, it goes on to its stages, and with a stage to the
// team choice: so a battle leads back here. Who looks for a thing is led to the stages that bring it today, else to the plan of
// the week.
class ActivityDungeonsView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		int chapterID = 0, sectionID = 0;
		bool enterTroopSelectView = false;
		int64_t thingID = 0;
		static Args from(const Value &data)
		{
			return {data["chapterID"].toInt(), data["sectionID"].toInt(), data["enterTroopSelectView"].toBool(),
					data["thing"].toWhole()};
		}
	};
	explicit ActivityDungeonsView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { goTo(Args::from(param)); }

	static void showSection(int chapterID);
	static void startChallenge(int chapterID, int sectionID); // on the open screen of the chapter's event

private:
	void onMessageListener() override;
	void onRestore() override { updateList(); }
	void onDestroy(bool cleanup, bool byExit) override;
	void updateList();
	static void goTo(Args args);       // static: stages that are open below close this screen when they come to the front
	static void showChallengeResult(); // of the last one, once
	void refreshCards(bool isNormalOnly);
};

} // namespace game
