/*
 * Checks that stored settings are kept apart by player and account, and that they survive a killed
 * process and a blocked write. The first test goes through the ZadaDConfig calls and then looks at
 * the raw keys beneath them; the others use engine::localSettingRead directly in a temporary
 * folder and read back through a new object.
 */
#include "app/common/helpers/settings.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/files/localSettingRead.h"
#include "support/Game.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

using namespace game;

struct SettingsTest : test::Game {};

TEST_F(SettingsTest, EachPlayerAndAccountHasItsOwn)
{
	constexpr const char *key = "Game:Test:tab-integer";
	EXPECT_TRUE(ZadaDConfigGet(key).isNothing());
	ZadaDConfigSet(key, 1, {.byUID = true}); // nobody has logged in: everybody's
	EXPECT_EQ(ZadaDConfigGet(key), 1);
	logIn();
	// With both flags the 2 is found under the UID key, and with byKQID alone the 3 is found under
	// KQID0_, so neither replaces the plain 1.
	ZadaDConfigSet(key, 2, {.byUID = true, .byKQID = true});
	ZadaDConfigSet(key, 3, {.byKQID = true});
	EXPECT_EQ(ZadaDConfigGet(key), 1);
	EXPECT_EQ(ZadaDConfigGet(key, {.byUID = true}), 2);
	EXPECT_EQ(engine::localSettings().getItem("UID" + ctrl<PlayerBaseCtr>().getPlayerID() + "_" + key), 2);
	EXPECT_EQ(engine::localSettings().getItem(std::string("KQID0_") + key), 3);
	ZadaDConfigClear();
	EXPECT_TRUE(ZadaDConfigGet(key, {.byUID = true}).isNothing());
}

// Whatever has been told to be stored is there after the process was killed, in the middle of another write as well.
TEST(localSettingRead, OutlivesAKilledGame)
{
	test::TempFolder folder;
	for (int round = 0; round < 10; round++) {
		int stored[2];
		ASSERT_EQ(pipe(stored), 0);
		pid_t game = fork();
		if (game == 0) {
			engine::localSettingRead settings;
			for (int i = 1;; i++) {
				settings.setItem("count-integer", i);
				settings.setItem("long-string", std::string(size_t(i % 97) * 500, 'x'));
				if (write(stored[1], &i, sizeof i) != sizeof i)
					_exit(1);
			}
		}
		close(stored[1]);
		int last = 0;
		for (int i = 0; i < 20 + round * 7; i++)
			ASSERT_EQ(read(stored[0], &last, sizeof last), ssize_t(sizeof last));
		kill(game, SIGKILL);
		waitpid(game, nullptr, 0);
		close(stored[0]);
		engine::localSettingRead settings;
		// The child sends a number only after both setItem calls have returned, so the stored
		// count is at least the last number read; it may be higher, as the child runs on until the
		// kill.
		EXPECT_GE(settings.getItem("count-integer").toInt(), last);
		settings.clear();
	}
}

TEST(localSettingRead, WhatHadNoRoomIsSavedOnceThereIsSome)
{
	test::TempFolder folder;
	std::string file = folder.files.writablePath() + "localSetting.json";
	{
		engine::localSettingRead settings;
		// A folder in the place of the file blocks the write; the value must still be saved by the
		// time this block destroys settings.
		std::filesystem::create_directories(file + "/in the way");
		settings.setItem("count-integer", 1);
		std::filesystem::remove_all(file);
	}
	EXPECT_EQ(engine::localSettingRead().getItem("count-integer"), 1);
}
