#pragma once

#include "app/common/ConfigManager.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/play/BattleActor.h"
#include "support/Game.h"

namespace test {

// A battle in the real client, played by touches.
//
//	struct MyBattle : test::Battle {};
//	TEST_F(MyBattle, ...) { begin(); player().playOn(); EXPECT_TRUE(waitFor("RewardView")); }
struct Battle : Game {
	void begin(int strength = 6000) // the next stage of the campaign, its enemies that strong: 15000 is an even fight
	{
		logIn();
		weaken(strength);
		tap("tabBattle/btnTab");
		wait(1);
		tap("btnChapter901000001/btnChapter");
		wait(3); // the stage shows that it has come open
		fight();
	}
	void weaken(int strength)
	{
		changeRows("battle_section", [=](engine::Value stage) { stage.set("strength", strength); });
	}
	// The client's and the server's, which plays reported fights again.
	void changeRows(const char *table, const std::function<void(engine::Value row)> &change)
	{
		for (const engine::Value &rows : {game::gConfig->getServerTable(table), server().world().table(table)})
			for (engine::Value row : rows.items()) // shared
				change(row);
	}
	void fight() // the stage that comes next in the chapter that is seen, up to the player's turn
	{
		enter();
		ASSERT_TRUE(player().waitForTurn());
	}
	void enter()
	{
		int section = game::ctrl<game::ChapterBattleCtrl>().getCurPrgSection(901000001);
		tap("nodeSectionItem" + std::to_string(section) + "/btnSection");
		wait(0.5);
		tap("btnChallenge");
		wait(1);
		tap("ChapterTroopSelectView/btnChallenge");
		ASSERT_TRUE(waitFor("BattleView"));
	}
	void hearStory()
	{
		ASSERT_TRUE(waitFor("gamePlotView/labGoOn"));
		for (int lines = 0; lines < 10 && isShown("gamePlotView"); lines++) {
			tap("gamePlotView/labGoOn");
			wait(1);
		}
	}
	void playUntil(const std::string &screen) // on a busy machine a turn may come late
	{
		for (int i = 0; i < 10 && !isShown(screen); i++) {
			player().playOn();
			waitFor(screen, 20);
		}
	}
	game::BattleActor player() { return game::BattleActor(actor()); }
	game::BattleView &view() { return *game::gBattleMgr->battleView(); }
	game::gemClient &gems() { return *game::GameBattle::current()->gemClient; }
};

} // namespace test
