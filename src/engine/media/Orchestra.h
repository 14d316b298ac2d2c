#pragma once

#include "engine/media/Score.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

constexpr int soundRate = 44100; // samples a second of all that is heard

// Real instruments, out of a free soundfont that the machine has. Nothing else knows the library that plays them.
//
// Whoever makes sounds on a thread of his own has an orchestra of his own there: it belongs to one thread. Without a soundfont it
// says so once, and whatever it plays is silent.
class Orchestra {
public:
	Orchestra(); // reads the list of instruments and opens the soundfont, in half a second
	~Orchestra();
	bool isThere() const; // false: there is no soundfont

	bool knows(const std::string &instrument) const;
	bool isDrum(const std::string &instrument) const; // it has one key, which the score needn't name
	void
	keep(const std::string &instrument); // stays in memory, for what must be heard at once; others are read anew by each score

	// One playing of a score. Equal scores give equal samples, however often they are played.
	class Performance {
	public:
		~Performance();
		void play(float *into, size_t frames); // the next ones, both ears in turn; a score that loops never ends
		bool hasEnded() const;                 // of what doesn't loop: also its echo has died away

	private:
		friend class Orchestra;
		Performance();
		struct State;
		std::unique_ptr<State> state_;
	};
	// From that second of the score on. It ends before the orchestra does.
	std::unique_ptr<Performance> perform(std::shared_ptr<const Score> score, double from = 0);

private:
	struct State;
	std::unique_ptr<State> state_;
};

} // namespace engine
