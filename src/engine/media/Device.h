#pragma once

#include "engine/media/Audio.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// Makes playbacks heard: a thread makes the sounds, the device's own thread mixes them.
class Audio::Device {
public:
	static std::unique_ptr<Device> open(); // null: there is no device
	~Device();

	using Recording = std::function<std::string()>; // the bytes of a .wav file, read on another thread
	void start(Id id, const Tone &tone, const std::string &seed, Recording recording = {});
	void prepare(const Tone &tone, const std::string &seed); // made when nothing else is to be, and kept
	void stop(Id id, double fadeSeconds);
	void set(Id id, double volume, double pitch, bool paused);
	void drop(); // sounds that nothing plays

private:
	struct Sound {
		std::vector<float> samples; // empty until it has been made
		size_t channels = 1;
		bool loops = false;
		bool isKept = false; // also while nothing plays it
	};
	struct Voice {
		Id id;
		std::shared_ptr<Sound> sound;
		double at = 0, pitch = 1;
		float volume = 0, wanted = 0, step = 0.001f; // moves to what is wanted, without clicks
		bool paused = true, ending = false;          // silent until it is told how loud it is
	};
	struct Order {
		std::shared_ptr<Sound> sound;
		Tone tone;
		std::string seed;
		Recording recording;
		bool isAhead = false; // nobody waits for it yet
	};
	void order(Order &&what);
	void mix(float *into, int frames);
	void make();

	uint32_t device_ = 0;
	std::mutex mutex_; // of all below
	std::vector<Voice> voices_;
	std::map<std::string, std::shared_ptr<Sound>> sounds_;
	std::deque<Order> orders_;
	std::condition_variable ordered_;
	bool ending_ = false;
	std::thread maker_;
};

} // namespace engine
