#include "engine/media/Device.h"

#include "engine/base/Log.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cmath>

namespace engine {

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
	log(std::string("This machine has no sound device; the game plays on without sound (") + SDL_GetError() + ").");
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
	wanted.samples = 1024;
	wanted.userdata = device.get();
	wanted.callback = [](void *self, Uint8 *stream, int bytes) {
		static_cast<Device *>(self)->mix(reinterpret_cast<float *>(stream), bytes / static_cast<int>(2 * sizeof(float)));
	};
	device->device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);
	if (device->device_ == 0) {
		tellSilence();
		return nullptr;
	}
	device->maker_ = std::thread([device = device.get()] { device->make(); });
	SDL_PauseAudioDevice(device->device_, 0);
	return device;
}

Audio::Device::~Device()
{
	if (device_ != 0)
		SDL_CloseAudioDevice(device_);
	if (maker_.joinable()) {
		{
			std::lock_guard lock(mutex_);
			ending_ = true;
		}
		ordered_.notify_one();
		maker_.join();
	}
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
		voices_.back().step = 0.00005f; // music comes in softly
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
			voice.paused = false;
			voice.wanted = 0;
			voice.step = static_cast<float>(1 / (std::max(fadeSeconds, 0.005) * soundRate));
		}
}

void Audio::Device::set(Id id, double volume, double pitch, bool paused)
{
	std::lock_guard lock(mutex_);
	for (auto &voice : voices_)
		if (voice.id == id && !voice.ending) {
			voice.wanted = static_cast<float>(volume);
			voice.pitch = pitch;
			voice.paused = paused;
		}
}

void Audio::Device::drop()
{
	std::lock_guard lock(mutex_);
	std::erase_if(sounds_, [](auto &entry) { return !entry.second->isKept && entry.second.use_count() == 1; });
}

void Audio::Device::mix(float *into, int frames)
{
	std::fill(into, into + frames * 2, 0.0f);
	std::lock_guard lock(mutex_);
	for (auto &voice : voices_) {
		auto &samples = voice.sound->samples;
		if (samples.empty() || voice.paused)
			continue;
		size_t channels = voice.sound->channels, length = samples.size() / channels;
		if (voice.at == 0 && !voice.sound->loops) // a blow is loudest where it begins
			voice.volume = voice.wanted;
		for (int i = 0; i < frames; i++) {
			auto at = static_cast<size_t>(voice.at);
			if (at + 1 >= length) {
				if (!voice.sound->loops) {
					voice.ending = true;
					voice.volume = voice.wanted = 0;
					break;
				}
				voice.at -= static_cast<double>(length - 1);
				at = static_cast<size_t>(std::max(voice.at, 0.0));
			}
			auto part = static_cast<float>(voice.at - static_cast<double>(at));
			voice.volume += std::clamp(voice.wanted - voice.volume, -voice.step, voice.step);
			for (size_t ear = 0; ear < 2; ear++) {
				const float *sample = &samples[at * channels + (channels == 2 ? ear : 0)];
				into[2 * static_cast<size_t>(i) + ear] += (sample[0] + (sample[channels] - sample[0]) * part) * voice.volume;
			}
			voice.at += voice.pitch;
		}
	}
	std::erase_if(voices_, [](auto &voice) { return voice.ending && voice.volume == 0; });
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

void Audio::Device::make()
{
	Orchestra orchestra;
	std::unique_lock lock(mutex_);
	while (true) {
		ordered_.wait(lock, [&] { return ending_ || !orders_.empty(); });
		if (ending_)
			return;
		Order order = std::move(orders_.front());
		orders_.pop_front();
		lock.unlock();
		auto samples = decode(order.recording ? order.recording() : "");
		bool isRecorded = !samples.empty();
		if (!isRecorded && order.tone.piece.empty()) {
			samples = render(order.tone, order.seed, orchestra);
		} else if (!isRecorded) {
			auto score = Tones().music(order.seed.substr(order.seed.find("BGM_switch") == 0 ? 10 : 0));
			samples.resize(static_cast<size_t>(score->seconds * soundRate) * 2);
			orchestra.perform(score)->play(samples.data(), samples.size() / 2);
		}
		lock.lock();
		if (order.recording && !isRecorded) // the next playback looks again
			std::erase_if(sounds_, [&](auto &entry) { return entry.second == order.sound; });
		order.sound->samples = std::move(samples);
		order.sound->channels = 2;
	}
}

} // namespace engine
