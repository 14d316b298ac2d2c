#include "engine/media/Audio.h"
#include "engine/media/Wav.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"
#include "support/until.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>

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
	EXPECT_EQ(hit, audio.playName("battle", "sound_skill_hit", Audio::sound)); // two at once are one
	frames(0.1);
	EXPECT_NE(hit, audio.playName("battle", "sound_skill_hit", Audio::sound));
	audio.pause(Audio::sound, true);
	frames(5);
	EXPECT_EQ(Audio::PlaybackStatus::playing, audio.getPlaybackStatus(hit));
	// more than there are voices: the oldest sounds go, music stays
	for (auto cue : {"sound_skill_neve", "sound_skill_fenn", "sound_skill_nyx"})
		audio.playName("battle", cue, Audio::sound);
	EXPECT_EQ(Audio::PlaybackStatus::removed, audio.getPlaybackStatus(hit));
	EXPECT_EQ(Audio::PlaybackStatus::playing, audio.getPlaybackStatus(battle));
	audio.unloadAcb("battle");
	EXPECT_EQ("1 of 3 voices", audio.getUsedVoiceString());
	audio.stopMusicByID(99);
	audio.destroy();
	EXPECT_EQ(Audio::PlayerStatus::stop, audio.getPlayerStatus(Audio::bgm));

	// every piece can be heard, and nothing is too loud
	Tones tones;
	Orchestra orchestra;
	for (auto cue : {"sound_common_button", "sound_battle_victory_show", "battleamb", "female_attack_gentle", "anything"}) {
		auto samples = render(tones.find(cue, false), cue, orchestra);
		double sum = 0, peak = 0;
		for (float sample : samples)
			sum += sample * sample, peak = std::max(peak, std::abs(double(sample)));
		EXPECT_GT(std::sqrt(sum / double(samples.size())), 0.005) << cue;
		EXPECT_LE(peak, 1) << cue;
	}
}

namespace {

constexpr std::chrono::minutes atMost{1}; // a busy machine takes its time

// What the speakers get, both ears in turn, some eight times as fast as one hears it.
struct Speakers {
	Speakers()
	{
		setenv("SDL_AUDIODRIVER", "disk", 1);
		setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
		setenv("SDL_DISKAUDIODELAY", "4", 1);
	}
	~Speakers() { unsetenv("SDL_AUDIODRIVER"); }
	std::vector<float> listen() const
	{
		std::string bytes = files.read(heard);
		std::vector<float> out(bytes.size() / sizeof(float));
		if (!out.empty())
			std::memcpy(out.data(), bytes.data(), out.size() * sizeof(float));
		return out;
	}
	test::TempFolder folder;
	FileUtils files{folder.path + "own", {FileUtils::defaultPackagedPath()}};
	std::string heard = folder.path + "heard";
};

float peakOf(const std::vector<float> &samples)
{
	float peak = 0;
	for (float sample : samples)
		peak = std::max(peak, std::abs(sample));
	return peak;
}

} // namespace

TEST(AudioTest, ATapIsCrispAndManySoundsStayBelowFullScale)
{
	Speakers speakers;
	Director director;
	Audio audio;
	ASSERT_TRUE(audio.openDevice(atMost));
	std::vector<float> out;
	auto listen = [&] { out = speakers.listen(); };
	const std::string tap = "sound_common_button";
	Orchestra orchestra;
	audio.playEffect(tap);
	audio.advance(2); // that one comes too late, and isn't heard with the next
	audio.playEffect(tap);
	auto hasEnded = [&] { return peakOf(out) > 0 && peakOf({out.end() - 2000, out.end()}) == 0; };
	EXPECT_TRUE(test::until(hasEnded, listen));
	float peak = peakOf(render(Tones().find(tap, false), tap, orchestra));
	EXPECT_GT(peakOf(out), 0.95f * peak);
	EXPECT_LT(peakOf(out), 1.5f * peak);

	for (int i = 0; i < 10; i++)
		audio.playEffect("mana", true);
	auto isLoud = [&] { return std::count_if(out.begin(), out.end(), [](float sample) { return sample > 0.9f; }) > 1000; };
	EXPECT_TRUE(test::until(isLoud, listen));
	EXPECT_LE(peakOf(out), 1);
}

TEST(AudioTest, MusicIsMadeWhileItPlaysAndNothingOfItIsLost)
{
	Speakers speakers;
	Orchestra orchestra;
	if (!orchestra.isThere())
		GTEST_SKIP() << "nobody plays here";
	std::vector<float> made(size_t(soundRate) * 5 * 2); // more than is ever made ahead
	orchestra.perform(Tones().music("BGM0001"))->play(made.data(), made.size() / 2);
	constexpr float volume = 0.5f, step = 16384; // of a sample as it is kept
	for (float &sample : made)
		sample = std::nearbyint(sample * step) / step * volume;
	auto addHeard = [](std::vector<float> &to, const std::vector<float> &from, size_t at) { // a busy machine makes pauses, too
		for (; at + 1 < from.size(); at += 2)
			if (from[at] != 0 || from[at + 1] != 0)
				to.insert(to.end(), {from[at], from[at + 1]});
	};
	std::vector<float> piece, heard;
	addHeard(piece, made, 0);

	Director director;
	Audio audio;
	audio.setControlValue(Audio::bgm, "Music_volume", volume);
	ASSERT_TRUE(audio.openDevice(atMost));
	audio.switchSelector("BGM", "BGM_switch", "BGM0001", "BGM_switch", Audio::bgm);
	size_t known = 0;
	auto listen = [&] {
		std::vector<float> out = speakers.listen();
		out.resize(out.size() / 2 * 2);
		addHeard(heard, out, std::exchange(known, out.size()));
	};
	EXPECT_TRUE(test::until([&] { return heard.size() > piece.size() / 4; }, listen));
	audio.pause(Audio::bgm, true);
	auto goOn = [&](size_t samples) { EXPECT_TRUE(test::until([&, end = known + samples] { return known > end; }, listen)); };
	goOn(20000); // it may just have been mixing
	size_t before = heard.size();
	goOn(20000);
	EXPECT_EQ(heard.size(), before) << "it stands still";
	audio.pause(Audio::bgm, false);
	EXPECT_TRUE(test::until([&] { return heard.size() >= piece.size(); }, listen));
	heard.resize(piece.size());
	EXPECT_EQ(std::mismatch(piece.begin(), piece.end(), heard.begin()).first - piece.begin(), std::ptrdiff_t(piece.size()));

	// who comes back hears the next section
	audio.stop(Audio::bgm, true);
	goOn(20000); // what was heard before
	goOn(20000);
	auto music = Tones().music("BGM0001");
	ASSERT_GT(music->entries.size(), 1u);
	made.resize(size_t(soundRate) * 2);
	orchestra.perform(music, music->entries[1])->play(made.data(), made.size() / 2);
	for (float &sample : made)
		sample = std::nearbyint(sample * step) / step * volume;
	piece.clear();
	heard.clear();
	addHeard(piece, made, 0);
	audio.switchSelector("BGM", "BGM_switch", "BGM0001", "BGM_switch", Audio::bgm);
	EXPECT_TRUE(test::until([&] { return heard.size() >= piece.size(); }, listen));
	heard.resize(piece.size());
	EXPECT_EQ(std::mismatch(piece.begin(), piece.end(), heard.begin()).first - piece.begin(), std::ptrdiff_t(piece.size()));
}

TEST(AudioTest, ADeviceThatComesLaterIsHeard)
{
	for (auto first : {"no/such/device", "/dev/full"}) { // there is none; one goes away as soon as it plays
		Speakers speakers;
		std::filesystem::create_symlink(first, speakers.heard);
		Director director;
		Audio audio;
		EXPECT_EQ(audio.openDevice(atMost), first == std::string("/dev/full"));
		audio.playEffect("mana", true);
		std::filesystem::remove(speakers.heard);
		EXPECT_TRUE(test::until([&] { return peakOf(speakers.listen()) > 0; }, [&] { audio.advance(1); })) << first;
	}
}

TEST(AudioTest, NobodyWaitsForASoundServerThatHangs)
{
	Speakers speakers;
	ASSERT_EQ(mkfifo(speakers.heard.c_str(), 0600), 0); // who opens it hangs until somebody reads, and so does who writes much
	Director director;
	int ear = -1;
	std::string heard;
	auto listen = [&] {
		heard.resize(1 << 16);
		heard.resize(static_cast<size_t>(std::max(ssize_t(0), read(ear, heard.data(), heard.size()))));
	};
	EXPECT_FALSE(Audio().openDevice(std::chrono::seconds(0))); // what it has begun goes on
	{
		Audio audio;
		EXPECT_FALSE(audio.openDevice(std::chrono::seconds(0)));
		audio.playEffect("mana", true);
		for (int i = 0; i < 10; i++)
			audio.advance(1);
		ear = open(speakers.heard.c_str(), O_RDONLY | O_NONBLOCK);
		EXPECT_TRUE(test::until([&] { return heard.find_first_not_of('\0') != heard.npos; },
								[&] {
									audio.advance(1);
									listen();
								}));
		std::this_thread::sleep_for(std::chrono::milliseconds(100)); // then all is full, and it hangs again
	}
	EXPECT_TRUE(test::until([&] { return read(ear, heard.data(), heard.size()) == 0; }, [] {}));
	close(ear);
}

TEST(AudioTest, ARecordingIsHeardInPlaceOfTheNotes)
{
	Speakers speakers;
	std::vector<int16_t> samples(size_t(soundRate) * 2);
	for (size_t i = 0; i < samples.size(); i += 2) // in the left ear alone
		samples[i] = i % 128 < 64 ? 8000 : -8000;
	speakers.files.write(speakers.folder.path + "own/updatePackage/res/Sound/BGM/BGM0001.wav", writeWav(samples, soundRate));
	double ears[2] = {};
	{
		Director director;
		Audio audio;
		audio.loadAcb("BGM", "Sound/BGM/BGM.acb");
		audio.switchSelector("BGM", "BGM_switch", "BGM0001", "BGM_switch", Audio::bgm);
		ASSERT_TRUE(audio.openDevice(atMost));
		auto listen = [&] {
			std::vector<float> out = speakers.listen();
			for (size_t at = 0; at + 1 < out.size(); at += 2)
				for (size_t ear = 0; ear < 2; ear++)
					ears[ear] += std::abs(double(out[at + ear]));
		};
		EXPECT_TRUE(test::until([&] { return ears[0] >= 1; }, listen));
	}
	EXPECT_EQ(ears[1], 0);
}
