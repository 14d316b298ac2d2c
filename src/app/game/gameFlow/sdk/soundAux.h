#pragma once

#include "app/constdef/SoundDef.h"
#include "engine/base/Owner.h"
#include "engine/base/Value.h"
#include "engine/media/Audio.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace game {

// Plays every sound of the game by its cue's name: clicks, effects, voices, ambience and the music of screens.
//
// The table "sound_config" has the cues of each sheet, and the sheet's kind (SoundDef::MusicType): music, effects and voices
// each have a volume, a pause and a speed of their own. Volumes are percentages, kept on the device. The client owns one.
class SoundAux : public Owner {
public:
	using Id = Audio::Id;

	SoundAux(); // sets soundAux
	~SoundAux();
	void init();   // once, on the way to the login
	void reboot(); // starts the sound engine again

	// --- playing. An unknown cue is logged, and nothing plays: the result is 0.
	Id playName(const std::string &cue);
	Id playClick(const std::string &cue = "sound_common_button") { return playName(cue); }
	Id playClickError(const std::string &cue = "sound_common_error") { return playName(cue); }
	Id switchSelector(const std::string &sheet, const std::string &selector,
					  const std::string &label); // music that is playing already just goes on
	void stopByID(Id id) { audio().stopMusicByID(id); }
	void pauseByID(Id id, bool isPaused = true) { audio().pauseMusicByID(id, isPaused); }
	bool getIsPlaying(Id id) const;
	int getMusicPlayingCount(const std::string &cue) const;

	// --- by kind
	int getPlayerStatus(int type) const; // SoundDef::PlayerStatus
	void pauseMusicType(int type);
	void restoreMusicType(int type);
	void stopMusicType(int type);
	void stopLastMusic(int type);
	void pauseAll();
	void restoreAll();
	void stopAll();

	// --- volumes, 0 to 100
	void setVolumePercentMusicType(int type, double percent);
	std::optional<double> getVolumePercentMusicType(int type) const;
	void resetVolumeMusicType(int type);
	void setAllVolumePercent(double percent);
	static double getVolumeConfig(int type); // as kept, or the default
	static std::string getVolumeConfigKey(int type);
	static double parseVolumePercent(int type, double percent); // to the sound engine's number...
	static double parseVolumeValue(int type, double value);     // ...and back

	void setSpeed(int type, double speed); // 0 pauses
	void setAllSpeed(double speed);
	double getAllSpeed() const { return speed_; }

	// The same with the kind in the name: stopBgm(), setVolumePercentVoice(70).
#define SHORTCUTS(Kind, type)                                                                                                    \
	void pause##Kind() { pauseMusicType(type); }                                                                                 \
	void restore##Kind() { restoreMusicType(type); }                                                                             \
	void stop##Kind() { stopMusicType(type); }                                                                                   \
	void stopLast##Kind() { stopLastMusic(type); }                                                                               \
	void setVolumePercent##Kind(double percent) { setVolumePercentMusicType(type, percent); }                                    \
	std::optional<double> getVolumePercent##Kind() const { return getVolumePercentMusicType(type); }                             \
	void resetVolume##Kind() { resetVolumeMusicType(type); }                                                                     \
	int getPlayerStatus##Kind() const { return getPlayerStatus(type); }                                                          \
	bool getIsPlaying##Kind() const { return getPlayerStatus(type) == SoundDef::PlayerStatus::PLAYING; }                         \
	void setSpeed##Kind(double speed) { setSpeed(type, speed); }
	SHORTCUTS(Bgm, SoundDef::MusicType::BGM)
	SHORTCUTS(Sound, SoundDef::MusicType::SOUND)
	SHORTCUTS(Voice, SoundDef::MusicType::VOICE)
#undef SHORTCUTS

	// --- the music of the screens: each changes it when it opens
	struct Selector {
		std::string fileName, selectorName, labelName, cueName;
	};
	Selector getPlayingSelectorInfo() const; // all empty when no music plays
	bool isEqualSelector(const std::string &sheet, const std::string &selector, const std::string &label) const;

	// --- cue sheets
	void loadAcbList(const std::vector<std::string> &sheets); // those of a group: soundRead::getSheetsOf(SoundDef::MainAcb)
	void unloadAcbList(const std::vector<std::string> &sheets);
	void loadLanguageAcb(bool isForced = false); // voices of the text's language
	static std::string getLanguagePath();
	void loadBattleSheets(); // beside the city's
	void initBatle();        // the same in place of the city's
	void quitBattle();       // only the city's are left, and the music ends
	struct Paths {
		std::string acb, awb; // below res/
	};
	std::optional<Paths> getResPath(const std::string &sheet) const;
	void updateSoundDownloadRes(const std::string &sheet); // call it when the sheet's files have been downloaded
	void checkAcbConfig() const;                           // logs each sheet without a known group
	void freeAudio() { audio().freeAudio(); }

private:
	void changeMusic(const std::string &view, const std::string &label);

	std::map<int, double> volumes_;
	std::string language_; // folder of the voices
	Selector music_;       // as last chosen
	double speed_ = 1;
	SoundAux *former_;
};

extern SoundAux *soundAux;

// Plays a sound effect that is no cue, by its category and key in gSoundDataList; a click when there is none of that name.
// With a delay, the effect begins so many seconds later, and the result is 0.
SoundAux::Id ZadaDPlaySound(std::string_view category = {}, const Value &index = {}, double delay = 0);

} // namespace game
