/*
 * Checks the game's sound: which music goes with which screen, how volumes are stored, how sounds
 * follow speed and delay, and that the cues named in sources and data exist. The tests act through
 * soundAux and messages and then ask the audio engine how many of a cue are playing. Failed
 * requests show as lines in the log, which errors() counts, so a test can also prove that nothing
 * went wrong unheard.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/read/soundRead.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Pattern.h"
#include "engine/files/localSettingRead.h"
#include "support/Game.h"

#include <fstream>

using namespace game;
using SoundDef::MusicType;

namespace {

struct SoundTest : test::Game {
	SoundTest() { waitFor("btnStart"); }
	size_t errors() const
	{
		return static_cast<size_t>(
			std::count_if(lines().begin(), lines().end(), [](auto &line) { return line.starts_with("[SOUND"); }));
	}
};

} // namespace

TEST_F(SoundTest, TheScreensHaveTheirMusic)
{
	logIn();
	EXPECT_EQ(soundAux->getPlayingSelectorInfo().labelName, "BGM0001");
	auto playing = [] { return engine::audio().getMusicPlayingCount("BGM", "BGM_switch"); };
	EXPECT_EQ(playing(), 1);
	// Asking for the music that is already on begins nothing and gives 0, so coming back to a
	// screen doesn't start its tune from the top.
	EXPECT_EQ(soundAux->switchSelector("BGM", "BGM_switch", "BGM0001"), 0); // goes on
	send("MESSAGE_MAIN_UPDATE_BGM", {{"sViewName", "PrisonMainView"}});
	EXPECT_EQ(soundAux->getPlayingSelectorInfo().labelName, "BGM0007");
	// A screen that has no music of its own leaves the last one playing, and by the count at the
	// end this isn't an error either.
	send("MESSAGE_MAIN_UPDATE_BGM", {{"sViewName", "a screen without music"}});
	EXPECT_EQ(soundAux->getPlayingSelectorInfo().labelName, "BGM0007");
	// A selector of another sheet must not replace what is remembered as the playing music, or the
	// next switch would compare with the wrong label.
	soundAux->switchSelector("Characters_Voice", "male_pain", "noble");
	EXPECT_EQ(soundAux->getPlayingSelectorInfo().labelName, "BGM0007");
	EXPECT_EQ(playing(), 1);
	soundAux->initBatle();
	EXPECT_EQ(playing(), 1);
	soundAux->quitBattle();
	EXPECT_EQ(soundAux->getPlayingSelectorInfo().labelName, "");
	// The same label that would have given 0 while it played starts anew here, since quitBattle()
	// has ended it and cleared what was remembered.
	EXPECT_NE(soundAux->switchSelector("BGM", "BGM_switch", "BGM0007"), 0); // it had ended
	tap("tabBattle/btnTab");
	wait(1);
	EXPECT_EQ(soundAux->getMusicPlayingCount("battleamb"), 1); // wind over the campaign's map, and nowhere else
	tap("tabCastle/btnTab");
	wait(1);
	EXPECT_EQ(soundAux->getMusicPlayingCount("battleamb"), 0);
	EXPECT_EQ(errors(), 0u);
}

TEST_F(SoundTest, VolumesAreKeptByKind)
{
	EXPECT_EQ(soundAux->getVolumePercentBgm(), 50);
	EXPECT_EQ(soundAux->getVolumePercentVoice(), 85);
	soundAux->setVolumePercentBgm(20);
	EXPECT_EQ(engine::localSettings().getItem("UserMusicVolumeType0-integer"), 20);
	// The whole client ends and starts again, so the 20 can only come from the stored setting.
	end();
	start();
	waitFor("btnStart");
	EXPECT_EQ(soundAux->getVolumePercentBgm(), 20);
	soundAux->resetVolumeBgm();
	EXPECT_EQ(soundAux->getVolumePercentBgm(), 50);

	auto click = soundAux->playClick();
	// At speed 0 the click is held and not ended: it is still there after five seconds and
	// finishes within one second once the speed is 1 again.
	soundAux->setSpeedSound(0);
	wait(5);
	EXPECT_TRUE(soundAux->getIsPlaying(click));
	soundAux->setSpeedSound(1);
	wait(1);
	EXPECT_FALSE(soundAux->getIsPlaying(click));
	auto later = [] { return engine::audio().getMusicPlayingCount("", "screenshots"); };
	// The last argument is a delay in seconds: nothing is heard after 0.9, and the cue plays after
	// 1.1.
	ZadaDPlaySound("uicontrol", 42, 1);
	wait(0.9);
	EXPECT_EQ(later(), 0);
	wait(0.2);
	EXPECT_EQ(later(), 1);
	EXPECT_EQ(errors(), 0u);
	// An unknown cue and an empty label both give 0, and the two calls leave two lines in the log.
	EXPECT_EQ(soundAux->playName("sound_of_silence"), 0);
	EXPECT_EQ(soundAux->switchSelector("battle", "combo", ""), 0);
	EXPECT_EQ(errors(), 2u);
}

// A cue that stands in no sheet is never heard.
TEST_F(SoundTest, EveryCueThatTheGameNamesStandsInASheet)
{
	std::filesystem::path top = std::filesystem::path(engine::FileUtils::defaultPackagedPath()).parent_path().parent_path();
	int found = 0;
	for (const char *place : {"src/app", "res/layouts", "res/tables"})
		for (auto &entry : std::filesystem::recursive_directory_iterator(top / place)) {
			std::ifstream file(entry.path());
			for (std::string line; entry.is_regular_file() && std::getline(file, line);)
				for (size_t from = 0; auto name = engine::findPattern(line, "[\"=]sound_[%w_]+", from);) {
					from = name->end;
					std::string cue = line.substr(name->begin + 1, name->end - name->begin - 1);
					// a table, an option of the adverts' kit, a step of the start that is reported
					if (cue == "sound_config" || cue == "sound_enable" || cue == "sound_init")
						continue;
					EXPECT_NE(soundRead::getCueFileName(cue), "") << entry.path() << ": " << cue;
					found++;
				}
		}
	// Guards the test itself: if the pattern stopped matching, no cue would be checked and the
	// loop would pass in silence.
	EXPECT_GT(found, 100);
}
