/*
 * Keeps the list of running cues and counts their time by the game's frames, whether or not a
 * device makes them heard. A start adds a playback to the list and hands it to the device, if
 * there is one; advance() adds the frame's time and takes out what is over. Volume, pitch, speed
 * and pause are kept for each player, and follow() sends them on after a change. Devices are
 * opened and closed on a detached thread, and a future brings back the result. A device that comes
 * late is given all that is still in the list.
 */
#include "engine/media/Audio.h"

#include "engine/draw/Pictures.h"
#include "engine/media/Device.h"
#include "engine/node/Director.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine {

namespace {

Audio *current = nullptr; // the client's

// A label of music is a piece of its own; other labels say as whom or as what the cue sounds: "male_attack_noble".
Tone toneOf(const Tones &tones, const std::string &cue, const std::string &label, bool isMusic)
{
	return tones.find(label.empty() ? cue : isMusic ? label : cue + "_" + label, isMusic);
}

} // namespace

Audio &audio()
{
	if (!current)
		throw std::logic_error("no Audio yet");
	return *current;
}

Audio::Audio() : tones_(std::make_unique<Tones>()), former_(current)
{
	current = this;
	director().scheduler().schedule(*this, [this](double seconds) { advance(seconds); });
}

Audio::~Audio()
{
	endLife();
	// With several alive, only the one in charge hands back to the one before it.
	if (current == this)
		current = former_;
	if (device_)
		exchangeDevice(false);
	// This future comes from a packaged_task, so its own destructor wouldn't wait. The wait here
	// ends after the patience, even if the thread still hangs.
	if (coming_.valid())
		coming_.wait_for(patience);
}

// Beside the game, on a thread that nobody has to wait for: a sound server that hangs holds it as long as it likes.
void Audio::exchangeDevice(bool forAnother)
{
	// The move leaves device_ null at once, so the frames go on in silence while the thread closes
	// the old device.
	std::packaged_task<std::unique_ptr<Device>()> task([former = std::move(device_), forAnother]() mutable {
		static std::mutex oneAtATime; // a former client's may still hang
		std::lock_guard lock(oneAtATime);
		former.reset();
		auto next = forAnother ? Device::open() : nullptr;
		// SDL didn't create this thread, so what SDL stored for it has to be released by hand.
		SDL_TLSCleanup();
		return next;
	});
	// The future has to be taken before the task moves into the thread.
	coming_ = task.get_future();
	std::thread(std::move(task)).detach();
}

bool Audio::openDevice(std::chrono::seconds atMost)
{
	// From the first call on, silence_ holds a number, and that is what lets advance() look again
	// by itself.
	silence_ = 0;
	if (!coming_.valid())
		exchangeDevice(true);
	// After a timeout coming_ stays valid, and a later call goes on waiting for the same search.
	// get() uses it up, so after a null result the next call starts a new one.
	if (coming_.wait_for(atMost) != std::future_status::ready || !(device_ = coming_.get()))
		return false;
	device_->begin(tones_->instruments());
	for (auto &file : preloaded_)
		device_->prepare(toneOf(*tones_, file, {}, false), file);
	for (auto &playback : playing_) {
		Tone tone = toneOf(*tones_, playback.cue, playback.label, playback.player == bgm);
		tone.loops = playback.length == 0;
		makeHeard(playback, tone);
	}
	follow();
	return true;
}

// Who comes back to a piece for a moment, again and again, hears the section behind the one in which he left it.
static double entryAfter(const Score &music, double left)
{
	// With entries at 8 and 24 in a piece of 40 seconds, leaving at 50 is 10 within the piece and
	// gives 24. Leaving at 30 finds no later entry and gives 0, the beginning.
	auto next = std::ranges::upper_bound(music.entries, std::fmod(left, music.seconds));
	return next == music.entries.end() ? 0 : *next;
}

// A cue, or its label, is played from notes, unless there is a recording of it beside its sheet.
void Audio::makeHeard(Playback &playback, const Tone &tone)
{
	const std::string &name = playback.name();
	Device::Recording recording;
	// A path without a slash works as well: npos + 1 is 0, so the folder is empty and the name
	// stands alone.
	if (auto sheet = sheets_.find(playback.sheet); sheet != sheets_.end())
		recording = director().pictures().hd().reading(HDResMgr::soundEvent,
													   sheet->second.substr(0, sheet->second.rfind('/') + 1) + name + ".wav");
	// The playback still lasts its time in the list. Turning the volume up later doesn't bring it
	// back, as the device has no voice with its id.
	if (!device_ || (!tone.loops && volumeOf(playback) == 0))
		return; // nobody would hear it
	if (playback.player == bgm) {
		auto music = tones_->music(name);
		auto left = left_.find(name);
		// The playback's clock is set to the second from which the device plays, so that the next
		// leaving is noted rightly.
		playback.elapsed = left == left_.end() ? 0 : entryAfter(*music, left->second);
		device_->start(playback.id, music, playback.elapsed, std::move(recording));
	} else {
		device_->start(playback.id, tone, playback.cue + playback.label, std::move(recording));
	}
}

void Audio::init(std::string, int voices, int)
{
	voices_ = static_cast<size_t>(std::max(voices, 1));
}

void Audio::destroy()
{
	// What was left of the music, the preloaded names and the last id outlast this, so old ids
	// aren't given out again.
	end([](auto &) { return true; });
	players_ = {};
	sheets_.clear();
}

void Audio::loadAcb(const std::string &sheet, const std::string &path, const std::string &)
{
	sheets_[sheet] = path;
}

void Audio::unloadAcb(const std::string &sheet)
{
	sheets_.erase(sheet);
	// The plain player's number is above voice, so its effects go on.
	end([&](auto &playback) { return playback.sheet == sheet && playback.player <= voice; });
}

Audio::Id Audio::start(const std::string &sheet, const std::string &cue, const std::string &label, int player,
					   std::optional<bool> loop)
{
	bool isMusic = player == bgm;
	Tone tone = toneOf(*tones_, cue, label, isMusic);
	if (loop)
		tone.loops = *loop;
	// Copies of one sound in step are no more than one that is far too loud: who starts it again at once gets the one that plays.
	constexpr double atOnce = 0.04;
	// At 60 frames a second and normal speed, a repeat two frames later (0.033) gets the first
	// one's id; three frames later (0.05) it is a new sound.
	if (!tone.loops)
		for (auto &other : playing_)
			if (other.cue == cue && other.label == label && other.sheet == sheet && other.player == player && other.length > 0 &&
				other.elapsed < atOnce && !other.paused)
				return other.id;
	// The first pass spares whatever has length 0, so looping sounds are spared along with music.
	// The second takes the oldest of all.
	if (playing_.size() >= voices_) // the oldest sound makes room, music last
		for (bool musicToo : {false, true})
			if (auto oldest =
					std::find_if(playing_.begin(), playing_.end(), [&](auto &other) { return musicToo || other.length > 0; });
				oldest != playing_.end()) {
				// The id is copied because end() erases from the list that oldest points into.
				Id id = oldest->id;
				end([id](auto &other) { return other.id == id; });
				break;
			}
	playing_.push_back({++lastId_, sheet, cue, label, player, tone.loops ? 0 : tone.seconds});
	players_[static_cast<size_t>(player)].hasPlayed = true;
	// The device's voice begins paused and silent; only follow() afterwards gives it its volume
	// and lets it run.
	makeHeard(playing_.back(), tone);
	follow();
	return lastId_;
}

Audio::Id Audio::playName(const std::string &sheet, const std::string &cue, Type type)
{
	return cue.empty() ? 0 : start(sheet, cue, {}, type, {});
}

Audio::Id Audio::switchSelector(const std::string &sheet, const std::string &, const std::string &label, const std::string &cue,
								Type type)
{
	// The old version fades for a second beneath the new one. end() also notes where it was left,
	// under its label, for a later return.
	if (type == bgm)
		end([&](auto &playback) { return playback.player == type && playback.sheet == sheet && playback.cue == cue; }, 1);
	return start(sheet, cue, label, type, {});
}

Audio::Playback *Audio::find(Id id)
{
	auto at = std::find_if(playing_.begin(), playing_.end(), [&](auto &playback) { return playback.id == id; });
	// The pointer holds only until playing_ changes.
	return at == playing_.end() ? nullptr : &*at;
}

template <class Which> void Audio::end(Which which, double fadeSeconds)
{
	std::erase_if(playing_, [&](auto &playback) {
		if (!which(playback))
			return false;
		// The playback leaves the list at once, while the device fades its voice out on its own.
		if (device_)
			device_->stop(playback.id, fadeSeconds);
		if (playback.player == bgm)
			left_[playback.name()] = playback.elapsed;
		return true;
	});
}

void Audio::pause(Type type, bool paused)
{
	// The player is marked, not its playbacks: those paused by id stay so afterwards, and a cue
	// started meanwhile waits too.
	players_[type].paused = paused;
	follow();
}

bool Audio::isPause(Type type) const
{
	return players_[type].paused;
}

void Audio::stop(Type type, bool atOnce)
{
	// The status is then stop; a cue that ran out by itself leaves playEnd.
	players_[type].hasPlayed = false;
	end([&](auto &playback) { return playback.player == type; }, atOnce ? 0 : 0.3);
}

void Audio::stopLastMusic(Type type)
{
	// New playbacks are added at the back, so the search from there meets the latest first. It
	// must return right after the stop, which changes the list.
	for (auto at = playing_.rbegin(); at != playing_.rend(); ++at)
		if (at->player == type)
			return stopMusicByID(at->id);
}

void Audio::stopMusicByID(Id id)
{
	end([&](auto &playback) { return playback.id == id; }, 0.1);
}

void Audio::pauseMusicByID(Id id, bool paused)
{
	if (auto playback = find(id))
		playback->paused = paused;
	follow();
}

void Audio::setControlValue(Type type, const std::string &name, double value)
{
	players_[type].controls[name] = value;
	follow();
}

void Audio::setSpeed(Type type, double speed)
{
	// Zero or less is ignored and the former speed stays; at speed 0 a sound would never reach its
	// end.
	if (speed > 0)
		players_[type].speed = speed;
	follow();
}

double Audio::Player::volume() const
{
	// All controls with that ending multiply: 0.5 and 0.8 give 0.4, and a single 0 silences the
	// player.
	double volume = 1;
	for (auto &[name, value] : controls)
		if (name.ends_with("_volume"))
			volume *= std::clamp(value, 0.0, 1.0);
	return volume;
}

double Audio::Player::pitch() const
{
	auto at = controls.find("audio_pitch"); // 0 as it is, 1 an octave up
	// The limits of 2 octaves keep the factor between 0.25 and 4; -1 gives 0.5.
	return at == controls.end() ? 1 : std::exp2(std::clamp(at->second, -2.0, 2.0));
}

double Audio::volumeOf(const Playback &playback) const
{
	// The plain player has no volume of its own here but takes that of sound.
	return players_[static_cast<size_t>(playback.player == effects ? sound : playback.player)].volume();
}

void Audio::follow()
{
	if (!device_)
		return;
	for (auto &playback : playing_) {
		auto &player = players_[static_cast<size_t>(playback.player)];
		bool isMusic = playback.player == bgm;
		double speed = isMusic ? 1 : player.speed; // faster music is another piece
		device_->set(playback.id, volumeOf(playback), player.pitch() * speed, playback.paused || player.paused);
	}
}

Audio::PlayerStatus Audio::getPlayerStatus(Type type) const
{
	// Paused playbacks count as playing, since they stay in the list.
	if (std::any_of(playing_.begin(), playing_.end(), [&](auto &playback) { return playback.player == type; }))
		return PlayerStatus::playing;
	return players_[type].hasPlayed ? PlayerStatus::playEnd : PlayerStatus::stop;
}

Audio::PlaybackStatus Audio::getPlaybackStatus(Id id) const
{
	// An id that was never given out is removed, too.
	return find(id) ? PlaybackStatus::playing : PlaybackStatus::removed;
}

int Audio::getMusicPlayingCount(const std::string &sheet, const std::string &cue) const
{
	return static_cast<int>(std::count_if(playing_.begin(), playing_.end(),
										  [&](auto &playback) { return playback.sheet == sheet && playback.cue == cue; }));
}

std::string Audio::getUsedVoiceString() const
{
	return std::to_string(playing_.size()) + " of " + std::to_string(voices_) + " voices";
}

void Audio::freeAudio()
{
	if (device_)
		device_->drop();
}

Audio::Id Audio::playEffect(const std::string &file, bool loop)
{
	return start({}, file, {}, effects, loop);
}

void Audio::preloadEffect(const std::string &file)
{
	preloaded_.insert(file);
	if (device_)
		device_->prepare(toneOf(*tones_, file, {}, false), file);
}

void Audio::advance(double seconds)
{
	constexpr double often = 3; // a sound server may be started, or a card plugged in, while one plays
	// While a device is lost or missing, silence_ grows, and at 3 seconds a search begins. From
	// then on each frame asks for its result without waiting.
	if (device_ && !device_->isGone())
		device_->pass(seconds);
	else if (coming_.valid() || (silence_ && (*silence_ += seconds) >= often))
		openDevice(std::chrono::seconds(0));
	std::erase_if(playing_, [&](auto &playback) {
		auto &player = players_[static_cast<size_t>(playback.player)];
		if (playback.paused || player.paused)
			return false;
		// At speed 2 a sound of 2 seconds is over after 1. Paused ones have returned above, so
		// their time stands still.
		playback.elapsed += seconds * (playback.player == bgm ? 1 : player.speed);
		return playback.length > 0 && playback.elapsed >= playback.length; // the device ends it by itself
	});
}

} // namespace engine
