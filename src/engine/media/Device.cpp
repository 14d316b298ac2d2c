#include "engine/media/Device.h"

#include "engine/base/Log.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cmath>

namespace engine {

// Samples are stored in 16 bits. They have room above full scale: many at once are bent only when they have been mixed.
static constexpr float unit = 1 / 16384.0f;

constexpr float soft = 0.00004f; // how music and winds come and go, a frame

static std::vector<int16_t> store(const std::vector<float> &samples)
{
	std::vector<int16_t> stored;
	stored.reserve(samples.size());
	for (float sample : samples)
		stored.push_back(static_cast<int16_t>(std::lrint(std::clamp(sample / unit, -32767.0f, 32767.0f))));
	return stored;
}

static void saysNothing(const char *, int, const char *, int, const char *, ...) {}

// The sound library of Linux prints a page of its own when there is no device; one sentence says as much.
static void quietenLibrary()
{
	void *library = dlopen("libasound.so.2", RTLD_LAZY | RTLD_NOLOAD);
	if (void *set = library ? dlsym(library, "snd_lib_error_set_handler") : nullptr)
		reinterpret_cast<int (*)(decltype(&saysNothing))>(set)(saysNothing);
}

static void tellSilence()
{
	if (static bool isTold = false; !std::exchange(isTold, true)) // one is looked for again and again
		reportTrouble(std::string("This machine has no sound device; the game plays on without sound (") + SDL_GetError() + ").");
}

std::unique_ptr<Audio::Device> Audio::Device::open()
{
	if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
		tellSilence();
		return nullptr;
	}
	quietenLibrary();
	auto device = std::make_unique<Device>();
	SDL_AudioSpec wanted{}, given{};
	wanted.freq = soundRate;
	wanted.format = AUDIO_F32SYS;
	wanted.channels = 2;
	wanted.samples = 2048; // with half of it a busy machine makes gaps
	wanted.userdata = device.get();
	wanted.callback = [](void *self, Uint8 *stream, int bytes) {
		static_cast<Device *>(self)->mix(reinterpret_cast<float *>(stream), bytes / static_cast<int>(2 * sizeof(float)));
	};
	device->hadDevices_ = SDL_GetNumAudioDevices(0) > 0;
	device->device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);
	if (device->device_ == 0) {
		tellSilence();
		return nullptr;
	}
	SDL_PauseAudioDevice(device->device_, 0);
	return device;
}

void Audio::Device::begin(std::set<std::string> instruments)
{
	instruments_ = std::move(instruments);
	maker_ = std::thread([this] { make(); });
}

// Newer libraries go on saying that it plays; but they know no device any more.
bool Audio::Device::isGone() const
{
	return SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_STOPPED || (hadDevices_ && SDL_GetNumAudioDevices(0) == 0);
}

Audio::Device::~Device()
{
	if (maker_.joinable()) {
		{
			std::lock_guard lock(mutex_);
			ending_ = true;
		}
		ordered_.notify_one();
		maker_.join();
	}
	if (device_ != 0)
		SDL_CloseAudioDevice(device_); // last: it may hang, and the game may have ended meanwhile
	SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Audio::Device::start(Id id, const Tone &tone, const std::string &seed, Recording recording)
{
	std::lock_guard lock(mutex_);
	auto &sound = sounds_[seed + (recording ? " recorded" : "")];
	if (!sound) {
		sound = std::make_shared<Sound>();
		sound->loops = tone.loops;
		order({sound, tone, seed, std::move(recording)});
	} else if (auto waiting = std::find_if(orders_.begin(), orders_.end(),
										   [&](const Order &one) { return one.isAhead && one.sound == sound; });
			   waiting != orders_.end()) {
		waiting->isAhead = false;
		std::rotate(orders_.begin(), waiting, waiting + 1);
	}
	voices_.push_back({id, sound});
	if (tone.loops)
		voices_.back().step = soft;
}

void Audio::Device::start(Id id, std::shared_ptr<const Score> music, double from, Recording recording)
{
	std::lock_guard lock(mutex_);
	auto sound = std::make_shared<Sound>();
	sound->isMusic = sound->grows = true;
	voices_.push_back({id, sound});
	voices_.back().step = soft;
	pieces_.push_back({sound, std::move(music), from, std::move(recording)});
}

void Audio::Device::prepare(const Tone &tone, const std::string &seed)
{
	std::lock_guard lock(mutex_);
	auto &sound = sounds_[seed];
	if (sound) {
		sound->isKept = true;
		return;
	}
	sound = std::make_shared<Sound>();
	sound->loops = tone.loops;
	sound->isKept = true;
	order({sound, tone, seed, {}, true});
}

void Audio::Device::order(Order &&what)
{
	auto before =
		what.isAhead ? orders_.end() : std::find_if(orders_.begin(), orders_.end(), [](const Order &one) { return one.isAhead; });
	orders_.insert(before, std::move(what));
	ordered_.notify_one();
}

void Audio::Device::stop(Id id, double fadeSeconds)
{
	std::lock_guard lock(mutex_);
	for (auto &voice : voices_)
		if (voice.id == id) {
			voice.ending = true;
			if (std::exchange(voice.paused, false))
				voice.volume = 0;
			voice.wanted = 0;
			voice.step = static_cast<float>(voice.volume / (std::max(fadeSeconds, 0.005) * soundRate));
		}
}

void Audio::Device::set(Id id, double volume, double pitch, bool paused)
{
	std::lock_guard lock(mutex_);
	for (auto &voice : voices_)
		if (voice.id == id && !voice.ending) {
			voice.wanted = static_cast<float>(volume);
			voice.pitch = pitch;
			if (std::exchange(voice.paused, paused) && !paused)
				voice.since = time_;
		}
	ordered_.notify_one(); // what was silent may want to go on
}

void Audio::Device::drop()
{
	std::lock_guard lock(mutex_);
	std::erase_if(sounds_, [](auto &entry) { return !entry.second->isKept && entry.second.use_count() == 1; });
}

// The piece that has least to go on with, unless all have enough.
Audio::Device::Voice *Audio::Device::hungry(double enough)
{
	Voice *hungry = nullptr;
	double least = enough * soundRate;
	for (auto &voice : voices_)
		if (double ahead = static_cast<double>(voice.sound->samples.size() / 2) - voice.at;
			voice.sound->grows && voice.isPlaying() && ahead < least) {
			hungry = &voice;
			least = ahead;
		}
	return hungry;
}

Audio::Device::Piece &Audio::Device::pieceOf(const Voice &voice)
{
	return *std::ranges::find(pieces_, voice.sound, &Piece::sound);
}

void Audio::Device::mix(float *into, int frames)
{
	std::fill(into, into + frames * 2, 0.0f);
	std::lock_guard lock(mutex_);
	for (auto &voice : voices_) {
		auto &sound = *voice.sound;
		size_t length = sound.samples.size() / 2;
		if (length == 0 || !voice.isPlaying())
			continue;
		if (!std::exchange(voice.hasBegun, true) && !sound.loops) {
			voice.volume = voice.wanted; // a blow is loudest where it begins, and so may music be
			double seconds = static_cast<double>(length) / soundRate;
			if (!sound.isMusic && time_ - voice.since > std::max(1.0, seconds)) // made when what it belongs to is over
				voice.at = static_cast<double>(length);
		}
		for (int i = 0; i < frames; i++) {
			auto at = static_cast<size_t>(voice.at);
			if (at + 1 >= length) {
				if (!sound.loops) {
					if (!sound.grows)
						voice.ending = true;
					if (voice.ending)
						voice.volume = voice.wanted = 0;
					break;
				}
				voice.at -= static_cast<double>(length - 1);
				at = static_cast<size_t>(std::max(voice.at, 0.0));
			}
			auto part = static_cast<float>(voice.at - static_cast<double>(at));
			voice.volume += std::clamp(voice.wanted - voice.volume, -voice.step, voice.step);
			for (size_t ear = 0; ear < 2; ear++) {
				const int16_t *sample = &sound.samples[at * 2 + ear];
				auto first = static_cast<float>(sample[0]), next = static_cast<float>(sample[2]);
				into[2 * static_cast<size_t>(i) + ear] += (first + (next - first) * part) * unit * voice.volume;
			}
			voice.at += voice.pitch;
		}
	}
	if (std::erase_if(voices_, [](auto &voice) { return voice.ending && voice.volume == 0; }) > 0 || hungry())
		ordered_.notify_one();
	constexpr float straight = 0.7f, rest = 1 - straight; // what is louder is bent, so that many at once stay below full scale
	for (int i = 0; i < frames * 2; i++)
		if (float above = std::abs(into[i]) - straight; above > 0)
			into[i] = std::copysign(straight + rest * above / (rest + above), into[i]);
}

// A .wav file as two channels; empty when it can't be read.
static std::vector<float> decode(const std::string &file)
{
	SDL_AudioSpec from{};
	Uint8 *bytes = nullptr;
	Uint32 size = 0;
	SDL_AudioCVT convert{};
	if (file.empty() || !SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1, &from, &bytes, &size))
		return {};
	std::vector<float> samples;
	if (SDL_BuildAudioCVT(&convert, from.format, from.channels, from.freq, AUDIO_F32SYS, 2, soundRate) >= 0) {
		samples.resize(size_t(size) * static_cast<size_t>(convert.len_mult) / sizeof(float) + 1);
		convert.buf = reinterpret_cast<Uint8 *>(samples.data());
		convert.len = static_cast<int>(size);
		std::copy_n(bytes, size, convert.buf);
		SDL_ConvertAudio(&convert);
		samples.resize(static_cast<size_t>(convert.needed ? convert.len_cvt : convert.len) / (2 * sizeof(float)) * 2);
	}
	SDL_FreeWAV(bytes);
	return samples;
}

// Sounds play it again and again, so it isn't unpacked for each.
static void keep(const std::string &instrument, Orchestra &orchestra)
{
	if (orchestra.knows(instrument)) // others are voices and winds
		orchestra.keep(instrument);
}

void Audio::Device::make()
{
	Orchestra orchestra;
	std::unique_lock lock(mutex_);
	while (!ending_) {
		auto unheard = std::find_if(pieces_.begin(), pieces_.end(), [](auto &piece) { return piece.sound.use_count() == 1; });
		if (unheard != pieces_.end()) {
			std::list<Piece> gone;
			gone.splice(gone.end(), pieces_, unheard);
			lock.unlock();
			gone.clear(); // with its instruments, which takes a while
			lock.lock();
		} else if (!orders_.empty() && !orders_.front().isAhead) {
			if (auto *voice = hungry(0.25); voice && voice->hasBegun) // many sounds in a row would make a gap in it
				makeMusic(pieceOf(*voice), orchestra, lock);
			makeSound(orchestra, lock);
		} else if (auto *voice = hungry()) {
			makeMusic(pieceOf(*voice), orchestra, lock);
		} else if (!orders_.empty()) {
			makeSound(orchestra, lock);
		} else if (!instruments_.empty()) {
			lock.unlock();
			keep(instruments_.extract(instruments_.begin()).value(), orchestra);
			lock.lock();
		} else {
			ordered_.wait(lock);
		}
	}
	pieces_.clear(); // before the orchestra
}

void Audio::Device::makeSound(Orchestra &orchestra, std::unique_lock<std::mutex> &lock)
{
	Order order = std::move(orders_.front());
	orders_.pop_front();
	lock.unlock();
	auto samples = store(decode(order.recording ? order.recording() : ""));
	bool isRecorded = !samples.empty();
	if (!isRecorded) {
		for (auto &player : order.tone.players)
			keep(player.instrument, orchestra);
		samples = store(render(order.tone, order.seed, orchestra));
	}
	lock.lock();
	if (order.recording && !isRecorded) // the next playback looks again
		std::erase_if(sounds_, [&](auto &entry) { return entry.second == order.sound; });
	order.sound->samples = std::move(samples);
}

// The next quarter of a second; a tap needn't wait for more.
void Audio::Device::makeMusic(Piece &piece, Orchestra &orchestra, std::unique_lock<std::mutex> &lock)
{
	lock.unlock();
	std::vector<int16_t> recorded, next;
	if (!piece.performance) {
		recorded = store(decode(piece.recording ? piece.recording() : ""));
		if (recorded.empty())
			piece.performance = orchestra.perform(piece.score, piece.from);
	}
	if (piece.performance) {
		std::vector<float> made(soundRate / 4 * 2);
		piece.performance->play(made.data(), made.size() / 2);
		next = store(made);
	}
	lock.lock();
	auto &sound = *piece.sound;
	if (!recorded.empty()) {
		sound.samples = std::move(recorded);
		sound.loops = true;
		sound.grows = false;
		return;
	}
	for (auto &voice : voices_)
		if (voice.sound == piece.sound) {
			auto heard = std::min(static_cast<size_t>(voice.at), sound.samples.size() / 2);
			sound.samples.erase(sound.samples.begin(), sound.samples.begin() + static_cast<std::ptrdiff_t>(heard * 2));
			voice.at -= static_cast<double>(heard);
		}
	sound.samples.insert(sound.samples.end(), next.begin(), next.end());
}

} // namespace engine
