#pragma once

#include "engine/base/Value.h"

#include <map>
#include <optional>

namespace game {

// Scales of all maps that follow fingers. A pinch may go to the outer ones and springs back to the resting ones.
struct MapScales {
	double SCALE_MAX = 1.2, SCALE_MIN = 0.6;
	double SCALE_MAXCROSS = 1.3, SCALE_MINCROSS = 0.55;
};

// What any part of the client may look at and change while it runs: switches, developer flags, small counts.
// The client owns one, so that a restart begins afresh; the newest is gGlobalVal.
struct GlobalVal {
	explicit GlobalVal(int logLevel = 0, std::vector<std::string> logTags = {});
	~GlobalVal();
	GlobalVal(const GlobalVal &) = delete;
	GlobalVal &operator=(const GlobalVal &) = delete;

	bool gShowMsgTip = true;        // toasts are shown
	bool gEnableWorldMap3D = false; // positions on the map are converted through its tilt
	bool gIsGameSoundEffectMuted = false;
	std::string gSoundEffectPath, gSoundEffectDownloadPath;
	std::map<std::string, std::string, std::less<>> bgm; // by screen: goes before GameMusicDef's, for the audio test
	MapScales mapScales;
	struct OwnedHero {
		int quality = 0, heroID = 0;
	};
	std::function<std::optional<OwnedHero>(int64_t id)> ownedHero; // set by who keeps the player's heroes
	int RedCustomerService = 0;                                    // answers of customer service not read yet
	std::vector<std::string> commonArrayImagesPath;

	bool gIsGlobalClickEffect = false; // an effect at every touch...
	bool gIsButtonClickFlag = false;   // ...but not at the one that a button has taken
	bool gIsButtonDelayClick = false;
	bool avatarClickBtnAreaShow = false;
	Value gCheatFlag = Value::table(); // by name, such as showMissonBtn

	const int LOG_LEVEL;               // what the tagged log prints: see common/util/Log.h
	std::vector<std::string> LOG_TAGS; // patterns of the tags that it prints; none: all

private:
	GlobalVal *former_;
};

extern GlobalVal *gGlobalVal;

} // namespace game
