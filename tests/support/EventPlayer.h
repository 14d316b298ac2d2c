#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "support/BattlePlayer.h"

namespace test {

// Events that are fought in battles, as a player goes through them.
struct Events : Battle {
	void enterDungeons()
	{
		logIn();
		weaken(1);
		tap("btnDungeon");
		ASSERT_TRUE(waitFor("ActivityDungeonsView"));
		wait(1);
	}
	// From the choice of a team through the battle to what is told after it.
	void fightOut(const std::string &choice = "ActivityChapterTroopSelectView", const std::string &result = "RewardView/btnNext")
	{
		ASSERT_TRUE(waitFor(choice));
		wait(1);
		tap(choice + "/btnChallenge");
		ASSERT_TRUE(waitFor("BattleView", 20));
		playUntil(result);
		ASSERT_TRUE(isShown(result));
		wait(2);
	}
	void leaveVictory()
	{
		tap("RewardView/btnNext");
		wait(4);
	}
	void lose(const std::string &choice =
				  "ActivityChapterTroopSelectView") // to much stronger ones; the offer to revive the heroes is declined
	{
		weaken(200000);
		fightOut(choice, "RewardView/btnRetry");
		tap("RewardView/btnRetry");
		wait(5);
		weaken(1);
	}
	void jumpToTeam(int jumpID, int chapterID, int sectionID) // as after a battle that is to be fought again
	{
		EXPECT_TRUE(game::ctrl<game::SystemJumpCtrl>().JumpTo(
			jumpID, engine::Value::table({{"chapterID", chapterID}, {"sectionID", sectionID}, {"enterTroopSelectView", true}})));
	}
	int64_t has(int64_t resource) { return server().player("player")->count({.id = resource}); }
};

} // namespace test
