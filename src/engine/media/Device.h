#pragma once

#include "engine/media/Audio.h"
#include "engine/media/Orchestra.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <list>
#include <mutex>
#include <set>
#include <thread>

namespace engine {

// Makes playbacks heard: a thread makes the sounds and the music, the device's own thread mixes them.
class Audio::Device {
public:
	static std::unique_ptr<Device> open(); // null: there is none
	~Device();
	// Makes sounds from now on, out of the game's files. Those instruments stay at hand, so that sounds come at once.
	void begin(std::set<std::string> instruments);
	bool isGone() const; // say with its server
	void pass(double seconds) { time_ += seconds; }

	using Recording = std::function<std::string()>; // the bytes of a .wav file, read on another thread
	void start(Id id, const Tone &tone, const std::string &seed, Recording recording = {});
	void start(Id id, std::shared_ptr<const Score> music, double from, Recording recording = {}); // made while it is heard
	void prepare(const Tone &tone, const std::string &seed); // made when nothing else is to be, and kept
	void stop(Id id, double fadeSeconds);
	void set(Id id, double volume, double pitch, bool paused);
	void drop(); // sounds that nothing plays

private:
	struct Sound {
		std::vector<int16_t> samples; // both ears in turn; empty until it has been made
		bool loops = false;
		bool isKept = false;  // also while nothing plays it
		bool isMusic = false; // played once; it stands still while nobody hears it
		bool grows = false;   // music that is made bit by bit: what has been heard is gone
	};
	struct Voice {
		Id id;
		std::shared_ptr<Sound> sound;
		double at = 0, pitch = 1;
		float volume = 0, wanted = 0, step = 0.0007f; // moves to what is wanted, without clicks
		bool paused = true, ending = false;           // silent until it is told how loud it is
		bool hasBegun = false;
		double since = 0; // when it was to be heard, by the game's time
		bool isPlaying() const { return !paused && (!sound->isMusic || volume > 0 || wanted > 0); }
	};
	struct Order {
		std::shared_ptr<Sound> sound;
		Tone tone;
		std::string seed;
		Recording recording;
		bool isAhead = false; // nobody waits for it yet
	};
	struct Piece {
		std::shared_ptr<Sound> sound;
		std::shared_ptr<const Score> score;
		double from; // seconds
		Recording recording;
		std::unique_ptr<Orchestra::Performance> performance = {}; // the maker's
	};
	void order(Order &&what);
	void mix(float *into, int frames);
	Voice *hungry(double enough = 4); // seconds
	Piece &pieceOf(const Voice &voice);

	void make(); // all that is heard, on a thread of its own
	void makeSound(Orchestra &orchestra, std::unique_lock<std::mutex> &lock);
	void makeMusic(Piece &piece, Orchestra &orchestra, std::unique_lock<std::mutex> &lock);

	uint32_t device_ = 0;
	bool hadDevices_ = false;      // when it was opened; some libraries can't list any
	std::atomic<double> time_ = 0; // the game's, which stands still while the game does
	std::set<std::string> instruments_;
	std::mutex mutex_; // of all below
	std::vector<Voice> voices_;
	std::map<std::string, std::shared_ptr<Sound>> sounds_;
	std::deque<Order> orders_;
	std::list<Piece> pieces_; // that somebody hears
	std::condition_variable ordered_;
	bool ending_ = false;
	std::thread maker_;
};

} // namespace engine
