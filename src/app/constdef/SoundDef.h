#pragma once

#include "engine/base/Enum.h"

// What the sound and video players are set up with, and what they report.
namespace game::SoundDef {

ENUM(MusicType, BGM = 0, SOUND, VOICE); // each has a player of its own

inline constexpr const char *AcfPath = "Sound/qx.acf";
inline constexpr int MaxVoices = 32;
inline constexpr int MaxSamplingRate = 48000;

// Folders of the cue sheets by kind. Those of voices go on with the language's.
inline constexpr auto MusicPath = lookup<int, const char *>(
	{{MusicType::BGM, "Sound/BGM/"}, {MusicType::SOUND, "Sound/SFX/"}, {MusicType::VOICE, "Sound/VOICE/"}});
inline constexpr auto LanguagePath = lookup<std::string_view, const char *>({{"default", "en/"}, {"en", "en/"}});

// The volume control of a kind. The player sees a percentage of its range.
struct Volume {
	const char *control = "";
	double value = 0, low = 0, high = 1; // value: until the player sets one
};
inline constexpr auto VolumeInfo = lookup<int, Volume>({{MusicType::BGM, {"Music_volume", 0.5}},
														{MusicType::SOUND, {"SFX_volume", 0.85}},
														{MusicType::VOICE, {"Voice_volume", 0.85}}});

ENUM(PlayerStatus, STOP = 0, PREP, PLAYING, PLAYEND, ERROR);
ENUM(PlaybackStatus, PREP = 1, PLAYING, REMOVED);
ENUM(VideoStatus, Stop = 0, DecHdr, WaitPrep, Prep, Ready, Playing, PlayEnd, Error, StopProcessing);
ENUM(VideoCodecType, Unknown = 0, SofdecPrime, H264 = 5, VP9 = 9);

// When a cue sheet is loaded (column "group" of sound_config).
inline constexpr const char *CommonAcb = "common";     // always
inline constexpr const char *MainAcb = "city";         // outside of battles
inline constexpr const char *BattleAcb = "battle";     // in battles
inline constexpr const char *LanguageAcb = "language"; // with the voices of the chosen language

} // namespace game::SoundDef
