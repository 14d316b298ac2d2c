#pragma once

#include "engine/base/Owner.h"
#include "engine/media/Tones.h"

#include <array>
#include <chrono>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <set>

namespace engine {

// Plays cues out of cue sheets, on one player for each type of sound.
//
// Everything runs by the frames, heard or not: a cue lasts its time, then its playback is gone. openDevice() makes it sound, from
// notes, or as recorded in "Sound/BGM/BGM0001.wav" beside the sheet. Ids and names that nothing is known of are harmless.
class Audio : public Owner {
public:
	enum Type { bgm, sound, voice };
	enum class PlayerStatus { stop, prep, playing, playEnd, error };
	enum class PlaybackStatus { none, prep, playing, removed };

	Audio(); // registers itself for audio()
	~Audio();
	// False: there is none yet, and all goes on in silence until one comes.
	bool openDevice(std::chrono::seconds atMost = patience);

	void init(std::string settings = {}, int voices = 32, int sampleRate = 48000);
	void destroy(); // everything ends; init() starts again

	void loadAcb(const std::string &sheet, const std::string &path,
				 const std::string &bank = {}); // a loaded name takes the new files
	void unloadAcb(const std::string &sheet);   // its playing cues end

	using Id = int; // 0: nothing plays
	Id playName(const std::string &sheet, const std::string &cue, Type type);
	// Plays the cue as the label wants it; running music of the cue changes over.
	Id switchSelector(const std::string &sheet, const std::string &selector, const std::string &label, const std::string &cue,
					  Type type);

	void pause(Type type, bool paused);
	bool isPause(Type type) const;
	void stop(Type type, bool atOnce = false);
	void stopLastMusic(Type type);
	void stopMusicByID(Id id);
	void pauseMusicByID(Id id, bool paused = true);
	void setControlValue(Type type, const std::string &name, double value); // volumes 0 to 1, "audio_pitch"
	void setSpeed(Type type, double speed);

	PlayerStatus getPlayerStatus(Type type) const;
	PlaybackStatus getPlaybackStatus(Id id) const;
	int getMusicPlayingCount(const std::string &sheet, const std::string &cue) const;
	std::string getUsedVoiceString() const;
	void freeAudio(); // made sounds that nothing plays are dropped

	// The plain player, apart from the cues: effects by file name.
	Id playEffect(const std::string &file, bool loop = false);
	void preloadEffect(const std::string &file); // it will sound at once

	void advance(double seconds); // called each frame

private:
	struct Playback {
		Id id;
		std::string sheet, cue, label;
		int player;                 // the type, or the plain player
		double length, elapsed = 0; // length 0: until it is stopped
		bool paused = false;
		const std::string &name() const { return label.empty() ? cue : label; }
	};
	struct Player {
		bool paused = false, hasPlayed = false;
		double speed = 1;
		std::map<std::string, double> controls;
		double volume() const;
		double pitch() const;
	};
	static constexpr int effects = 3;

	Id start(const std::string &sheet, const std::string &cue, const std::string &label, int player, std::optional<bool> loop);
	Playback *find(Id id);
	const Playback *find(Id id) const { return const_cast<Audio *>(this)->find(id); }
	void makeHeard(Playback &playback, const Tone &tone);
	double volumeOf(const Playback &playback) const;
	template <class Which> void end(Which which, double fadeSeconds = 0.05);
	void follow(); // tells the device of volumes, pitches and pauses
	void exchangeDevice(bool forAnother);

	class Device;
	static constexpr std::chrono::seconds patience{2}; // with a sound server that hangs
	std::unique_ptr<Device> device_;
	std::future<std::unique_ptr<Device>> coming_; // while one is looked for
	std::optional<double> silence_;               // seconds without one since the last was looked for
	std::unique_ptr<Tones> tones_;
	std::vector<Playback> playing_; // in the order of starting
	std::array<Player, 4> players_;
	std::map<std::string, std::string> sheets_;
	std::set<std::string> preloaded_;    // the next device makes them, too
	std::map<std::string, double> left_; // the second at which each piece of music was left
	size_t voices_ = 32;
	Id lastId_ = 0;
	Audio *former_;
};

Audio &audio();

} // namespace engine
