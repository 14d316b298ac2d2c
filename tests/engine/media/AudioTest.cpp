#include "engine/media/Audio.h"
#include "engine/media/Wav.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"
#include "support/until.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>

using namespace engine;

TEST(AudioTest, CuesLastTheirTimeWithoutADevice)
{
	test::TempFolder folder;
	FileUtils files(folder.path + "own", {FileUtils::defaultPackagedPath()});
	Director director;
	Audio audio;
	audio.init("", 3);
	auto frames = [&](double seconds) {
		for (int i = 0; i < seconds * 60; i++)
			director.frame(1 / 60.0);
	};
	auto button = audio.playName("common", "sound_common_button", Audio::sound);
	auto city = audio.switchSelector("BGM", "BGM_switch", "BGM0001", "BGM_switch", Audio::bgm);
	EXPECT_EQ(Audio::PlaybackStatus::playing, audio.getPlaybackStatus(button));
	frames(0.5);
	EXPECT_EQ(Audio::PlaybackStatus::removed, audio.getPlaybackStatus(button));
	EXPECT_EQ(Audio::PlayerStatus::playEnd, audio.getPlayerStatus(Audio::sound));
	frames(200);
	auto battle = audio.switchSelector("BGM", "BGM_switch", "BGM0003", "BGM_switch", Audio::bgm);
	EXPECT_EQ(1, audio.getMusicPlayingCount("BGM", "BGM_switch"));
	EXPECT_EQ(Audio::PlaybackStatus::removed, audio.getPlaybackStatus(city));

	auto hit = audio.playName("battle", "sound_skill_hit", Audio::sound);
	audio.pause(Audio::sound, true);
	frames(5);
	EXPECT_EQ(Audio::PlaybackStatus::playing, audio.getPlaybackStatus(hit));
	for (int i = 0; i < 3; i++) // more than there are voices: the oldest sounds go, music stays
		audio.playName("battle", "sound_skill_hit", Audio::sound);
	EXPECT_EQ(Audio::PlaybackStatus::removed, audio.getPlaybackStatus(hit));
	EXPECT_EQ(Audio::PlaybackStatus::playing, audio.getPlaybackStatus(battle));
	audio.unloadAcb("battle");
	EXPECT_EQ("1 of 3 voices", audio.getUsedVoiceString());
	audio.stopMusicByID(99);
	audio.destroy();
	EXPECT_EQ(Audio::PlayerStatus::stop, audio.getPlayerStatus(Audio::bgm));

	// every piece can be heard, and nothing is too loud
	Tones tones;
	for (auto cue : {"sound_common_button", "sound_battle_victory_show", "battleamb", "BGM0003", "BGM0052",
					 "female_attack_gentle", "anything"}) {
		auto samples = render(tones.find(cue, std::string_view(cue).starts_with("BGM")), cue);
		double sum = 0, peak = 0;
		for (float sample : samples)
			sum += sample * sample, peak = std::max(peak, std::abs(double(sample)));
		EXPECT_GT(std::sqrt(sum / double(samples.size())), 0.005) << cue;
		EXPECT_LE(peak, 0.31) << cue;
	}
}

TEST(AudioTest, ARecordingIsHeardInPlaceOfTheNotes)
{
	test::TempFolder folder;
	FileUtils files(folder.path + "own", {FileUtils::defaultPackagedPath()});
	std::vector<int16_t> samples(size_t(toneRate) * 2);
	for (size_t i = 0; i < samples.size(); i += 2) // in the left ear alone
		samples[i] = i % 128 < 64 ? 8000 : -8000;
	files.write(folder.path + "own/updatePackage/res/Sound/BGM/BGM0001.wav", writeWav(samples, toneRate));
	std::string heard = folder.path + "heard";
	setenv("SDL_AUDIODRIVER", "disk", 1);
	setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
	setenv("SDL_DISKAUDIODELAY", "1", 1);
	double ears[2] = {};
	{
		Director director;
		Audio audio;
		audio.loadAcb("BGM", "Sound/BGM/BGM.acb");
		audio.switchSelector("BGM", "BGM_switch", "BGM0001", "BGM_switch", Audio::bgm);
		ASSERT_TRUE(audio.openDevice());
		auto listen = [&] {
			std::string bytes = files.read(heard);
			std::vector<float> out(bytes.size() / sizeof(float));
			if (!out.empty())
				std::memcpy(out.data(), bytes.data(), out.size() * sizeof(float));
			for (size_t at = 0; at + 1 < out.size(); at += 2)
				for (size_t ear = 0; ear < 2; ear++)
					ears[ear] += std::abs(double(out[at + ear]));
		};
		EXPECT_TRUE(test::until([&] { return ears[0] >= 1; }, listen));
	}
	unsetenv("SDL_AUDIODRIVER");
	EXPECT_EQ(ears[1], 0);
}
