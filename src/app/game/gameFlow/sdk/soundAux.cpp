/*
 * Plays cues by finding their sheet and its kind through soundRead, and using the engine's player
 * of that kind. init must run before anything is played: it starts the engine, loads the sheets
 * and applies the kept volumes. Screens ask for music by a message that ends in switchSelector,
 * which remembers the choice in music_ so that the same music isn't started twice. Sheets are
 * loaded and unloaded by group as the game moves between city and battle or changes its language.
 */
#include "app/game/gameFlow/sdk/soundAux.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/soundRead.h"
#include "app/constdef/GameMusicDef.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/soundDataList.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

namespace game {

SoundAux *soundAux = nullptr;

using SoundDef::MusicType;
using soundRead::getSheetsOf;

namespace {

constexpr int types[] = {MusicType::BGM, MusicType::SOUND, MusicType::VOICE};

Audio::Type playerOf(int type)
{
	// The number is taken over as it is, so MusicType and Audio::Type must keep the same numbers
	// for the same kinds.
	return static_cast<Audio::Type>(type);
}

void notFound(const char *line, std::initializer_list<std::string> names)
{
	// An empty name is written as "nil", so that the log shows which part was missing.
	ValueList arguments;
	for (auto &name : names)
		arguments.push_back(name.empty() ? "nil" : name);
	log(engine::format(line, arguments)); // std has one, too
}

} // namespace

SoundAux::SoundAux() : former_(soundAux)
{
	// former_ was set in the initializer list, before this line overwrites the global. The
	// destructor puts it back, so nested instances have to be destroyed in the reverse order.
	soundAux = this;
	listen(*this, "MESSAGE_MAIN_UPDATE_BGM",
		   [this](const Value &message) { changeMusic(message["sViewName"].toText(), message["bgm"].toText()); });
}

SoundAux::~SoundAux()
{
	endLife();
	if (soundAux == this)
		soundAux = former_;
}

void SoundAux::init()
{
	checkAcbConfig();
	audio().init(files().fullPath(SoundDef::AcfPath), SoundDef::MaxVoices, SoundDef::MaxSamplingRate);
	loadAcbList(getSheetsOf(SoundDef::MainAcb));
	loadAcbList(getSheetsOf(SoundDef::CommonAcb));
	// Voices are loaded by a method of their own because language_ has to be set first: getResPath
	// puts it into their paths.
	loadLanguageAcb();
	// volumes_ is empty at this point, so every kind's volume really reaches the engine that has
	// just been started.
	for (int type : types)
		setVolumePercentMusicType(type, getVolumeConfig(type));
	// Common sheets of other kinds are loaded above as well, but their cues are not preloaded as
	// effects.
	for (const std::string &sheet : getSheetsOf(SoundDef::CommonAcb))
		if (soundRead::getSheetType(sheet) == MusicType::SOUND) // what is heard at taps
			for (const Value &cue : soundRead::getSheetConfig(sheet)["cueList"].items())
				audio().preloadEffect(cue["name"].toText());
	for (const char *category : gSoundPreload)
		for (const std::string &name : gSoundsOf(category))
			audio().preloadEffect(name);
}

void SoundAux::reboot()
{
	// Both members must be cleared before init. With the old language_, loadLanguageAcb would
	// return early and leave the new engine without voices; with the old volumes_,
	// setVolumePercentMusicType would take each volume as already set.
	audio().destroy();
	language_.clear();
	volumes_.clear();
	init();
}

// --- playing

SoundAux::Id SoundAux::playName(const std::string &cue)
{
	std::string sheet = soundRead::getCueFileName(cue);
	// A cue that is in no sheet is expected to end here too, as its sheet has no kind.
	if (auto type = soundRead::getSheetType(sheet))
		return audio().playName(sheet, cue, playerOf(*type));
	notFound("[SOUND ERROR]:soundAux.playName File not found [%s]", {cue});
	return 0;
}

SoundAux::Id SoundAux::switchSelector(const std::string &sheet, const std::string &selector, const std::string &label)
{
	auto type = soundRead::getSheetType(sheet);
	std::string cue = soundRead::getSelectorCueName(sheet, selector);
	if (!type || cue.empty() || label.empty()) {
		notFound("[SOUND ERROR]:soundAux.switchSelector Cue not found [%s] [%s] [%s]", {sheet, selector, label});
		return 0;
	}
	// Only music is compared with what plays. The 0 returned here means that nothing new was
	// started, not that something failed.
	if (type == MusicType::BGM) {
		if (isEqualSelector(sheet, selector, label) && audio().getMusicPlayingCount(sheet, cue) > 0)
			return 0;
		// Remembered before the engine is asked, so that updateSoundDownloadRes can start this
		// music once its files have arrived.
		music_ = {sheet, selector, label, cue};
	}
	return audio().switchSelector(sheet, selector, label, cue, playerOf(*type));
}

bool SoundAux::getIsPlaying(Id id) const
{
	return audio().getPlaybackStatus(id) == Audio::PlaybackStatus::playing;
}

int SoundAux::getMusicPlayingCount(const std::string &cue) const
{
	std::string sheet = soundRead::getCueFileName(cue);
	if (!sheet.empty())
		return audio().getMusicPlayingCount(sheet, cue);
	notFound("[SOUND ERROR]:soundAux.getMusicPlayingCount File not found [%s]", {cue});
	return 0;
}

// --- by kind

int SoundAux::getPlayerStatus(int type) const
{
	return static_cast<int>(audio().getPlayerStatus(playerOf(type)));
}
void SoundAux::pauseMusicType(int type)
{
	audio().pause(playerOf(type), true);
}
void SoundAux::restoreMusicType(int type)
{
	audio().pause(playerOf(type), false);
}
void SoundAux::stopMusicType(int type)
{
	audio().stop(playerOf(type));
}
void SoundAux::stopLastMusic(int type)
{
	audio().stopLastMusic(playerOf(type));
}

void SoundAux::pauseAll()
{
	for (int type : types)
		pauseMusicType(type);
}
void SoundAux::restoreAll()
{
	for (int type : types)
		restoreMusicType(type);
}
void SoundAux::stopAll()
{
	for (int type : types)
		stopMusicType(type);
}

void SoundAux::setSpeed(int type, double speed)
{
	// A speed of 0 or less pauses the player and leaves its speed alone. A positive one also lifts
	// a pause set by pauseMusicType.
	audio().pause(playerOf(type), speed <= 0);
	if (speed > 0)
		audio().setSpeed(playerOf(type), speed);
}

void SoundAux::setAllSpeed(double speed)
{
	// Only this method changes speed_. After setSpeed for a single kind, getAllSpeed still tells
	// the last common speed.
	speed_ = speed;
	for (int type : types)
		setSpeed(type, speed);
}

// --- volumes

std::string SoundAux::getVolumeConfigKey(int type)
{
	// The kind's number is part of the key under which the player's setting is kept, so
	// renumbering the kinds would mix up or lose settings.
	return "UserMusicVolumeType" + std::to_string(type) + "-integer";
}

double SoundAux::parseVolumePercent(int type, double percent)
{
	auto volume = SoundDef::VolumeInfo[type];
	// A straight line from low to high: with low 0.2 and high 1, 50 percent gives 0.2 + 0.8 * 50 /
	// 100 = 0.6.
	return volume.low + (volume.high - volume.low) * percent / 100;
}

double SoundAux::parseVolumeValue(int type, double value)
{
	auto volume = SoundDef::VolumeInfo[type];
	// The reverse of parseVolumePercent: with low 0.2 and high 1, 0.6 gives 50. The two bounds
	// must differ, or this divides by zero.
	return (value - volume.low) / (volume.high - volume.low) * 100;
}

double SoundAux::getVolumeConfig(int type)
{
	Value kept = ZadaDConfigGet(getVolumeConfigKey(type));
	// The config keeps percentages, while the default in VolumeInfo is in the engine's own numbers
	// and has to be converted.
	return kept.isNumber() ? kept.toReal() : parseVolumeValue(type, SoundDef::VolumeInfo[type].value);
}

std::optional<double> SoundAux::getVolumePercentMusicType(int type) const
{
	auto known = volumes_.find(type);
	return known == volumes_.end() ? std::nullopt : std::optional(known->second);
}

void SoundAux::setVolumePercentMusicType(int type, double percent)
{
	// An empty optional equals no number, so the first call for a kind always goes through.
	if (getVolumePercentMusicType(type) == percent)
		return;
	volumes_[type] = percent;
	// Compared first because init passes in the value it has just read, which needn't be written
	// again. A default that was never kept is written here.
	if (ZadaDConfigGet(getVolumeConfigKey(type)) != percent)
		ZadaDConfigSet(getVolumeConfigKey(type), percent);
	audio().setControlValue(playerOf(type), SoundDef::VolumeInfo[type].control, parseVolumePercent(type, percent));
}

void SoundAux::resetVolumeMusicType(int type)
{
	setVolumePercentMusicType(type, parseVolumeValue(type, SoundDef::VolumeInfo[type].value));
}

void SoundAux::setAllVolumePercent(double percent)
{
	for (int type : types)
		setVolumePercentMusicType(type, percent);
}

// --- the music of the screens

void SoundAux::changeMusic(const std::string &view, const std::string &label)
{
	std::string wanted = label;
	// The label in the message comes first, then the one chosen for this view in gGlobalVal, then
	// the one from GameMusicDef.
	if (auto chosen = gGlobalVal->bgm.find(view); wanted.empty() && chosen != gGlobalVal->bgm.end())
		wanted = chosen->second;
	if (wanted.empty())
		wanted = GameMusicDef::bgm[view];
	if (!wanted.empty()) // others leave what plays
		switchSelector("BGM", "BGM_switch", wanted);
}

SoundAux::Selector SoundAux::getPlayingSelectorInfo() const
{
	// music_ stays set after the music has ended, so the engine is asked whether it is still
	// heard.
	return audio().getMusicPlayingCount(music_.fileName, music_.cueName) > 0 ? music_ : Selector();
}

bool SoundAux::isEqualSelector(const std::string &sheet, const std::string &selector, const std::string &label) const
{
	// Before any music was chosen, fileName is empty and nothing counts as equal, not even empty
	// arguments.
	return !music_.fileName.empty() && music_.fileName == sheet && music_.selectorName == selector && music_.labelName == label;
}

// --- cue sheets

std::string SoundAux::getLanguagePath()
{
	std::string path = SoundDef::LanguagePath[gConfig->getLanguage()];
	return path.empty() ? SoundDef::LanguagePath["default"] : path;
}

std::optional<SoundAux::Paths> SoundAux::getResPath(const std::string &sheet) const
{
	Value config = soundRead::getSheetConfig(sheet);
	if (!config)
		return {};
	int type = config["musicType"].toInt();
	// The parts are joined without separators, so the folders must bring their own slashes. Only
	// voices get the language's folder in between.
	std::string path = SoundDef::MusicPath[type] + (type == MusicType::VOICE ? language_ : "") + config["name"].toText();
	return Paths{path + ".acb", config["isExistAwb"] == 1 ? path + ".awb" : ""};
}

void SoundAux::loadAcbList(const std::vector<std::string> &sheets)
{
	// A sheet without a config is logged and skipped; the rest of the list is still loaded.
	for (const std::string &sheet : sheets)
		if (auto paths = getResPath(sheet))
			audio().loadAcb(sheet, paths->acb, paths->awb);
		else
			notFound("[SOUND ERROR]:soundAux.loadAcbList File not found [%s]", {sheet});
}

void SoundAux::unloadAcbList(const std::vector<std::string> &sheets)
{
	for (const std::string &sheet : sheets)
		audio().unloadAcb(sheet);
}

void SoundAux::loadLanguageAcb(bool isForced)
{
	std::string language = getLanguagePath();
	if (language == language_ && !isForced)
		return;
	// An empty language_ means that no voices are loaded yet, so there is nothing to unload.
	if (!language_.empty())
		unloadAcbList(getSheetsOf(SoundDef::LanguageAcb));
	// Must come before the loading, since getResPath reads it for each voice sheet.
	language_ = language;
	loadAcbList(getSheetsOf(SoundDef::LanguageAcb));
}

void SoundAux::loadBattleSheets()
{
	loadAcbList(getSheetsOf(SoundDef::BattleAcb));
}

void SoundAux::initBatle()
{
	unloadAcbList(getSheetsOf(SoundDef::MainAcb));
	loadBattleSheets();
}

void SoundAux::quitBattle()
{
	// The music is stopped before the battle's sheets are unloaded.
	stopBgm();
	unloadAcbList(getSheetsOf(SoundDef::BattleAcb));
	loadAcbList(getSheetsOf(SoundDef::MainAcb));
}

void SoundAux::updateSoundDownloadRes(const std::string &sheet)
{
	auto paths = getResPath(sheet);
	if (!paths)
		return;
	audio().loadAcb(sheet, paths->acb, paths->awb);
	if (music_.fileName != sheet)
		return;
	// Emptying music_ is what makes the music start again. Otherwise switchSelector would find the
	// same selector, perhaps still playing, and return without touching the newly loaded sheet.
	Selector played = std::exchange(music_, {});
	switchSelector(sheet, played.selectorName, played.labelName);
}

void SoundAux::checkAcbConfig() const
{
	// Sheets are loaded by group, so one with an unknown group would be passed over silently; this
	// only logs it.
	for (auto [sheet, config] : soundRead::getAll().entries())
		if (std::string group = config["group"].toText(); group != SoundDef::CommonAcb && group != SoundDef::MainAcb &&
														  group != SoundDef::BattleAcb && group != SoundDef::LanguageAcb)
			notFound("[SOUND WARN]:SoundDef is missing [%s]", {sheet.toText()});
}

SoundAux::Id ZadaDPlaySound(std::string_view category, const Value &index, double delay)
{
	if (delay > 0) {
		// The category is copied into a string because the view may point to text that is gone
		// when the delay ends. The later call has no delay, so it plays at once, and the mute
		// setting is looked at then.
		director().scheduler().after(audio(), delay,
									 [category = std::string(category), index] { ZadaDPlaySound(category, index); });
		return 0;
	}
	if (gGlobalVal->gIsGameSoundEffectMuted)
		return 0;
	std::string name = category.empty() ? "" : gSoundDataList(category, index);
	return audio().playEffect(name.empty() ? "city_click" : name);
}

} // namespace game
