#pragma once

#include "engine/media/Orchestra.h"

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a cue sounds like.
struct Tone {
	struct Player {
		std::string instrument;
		double level = 0;               // decibels against the others
		std::vector<std::string> words; // his bar, as a piece of music has it; none: a note by chance
	};
	double seconds = 0.5;
	bool loops = false;
	double loudness = -21; // LUFS, of its loudest 0.4 s
	std::vector<Player> players{{"celesta"}};
	std::string piece; // of a cue of music: what is played
};

// The sounds of the game are made, not recorded: res/sound/*.tones tells for patterns of cue names how long and how loud each
// is, and who plays what.
class Tones {
public:
	Tones(); // reads the files
	void add(std::string_view file, std::string_view text);
	// A cue that no line fits is a soft bell of half a second; music that none fits is the city's.
	Tone find(std::string_view cue, bool isMusic) const;
	std::shared_ptr<const Score> music(std::string_view label) const;
	std::set<std::string> instruments() const; // of all sounds

private:
	std::vector<std::pair<std::string, Tone>> tones_; // the most telling patterns first
};

// Both ears in turn, with an echo that goes on behind the tone's seconds unless it loops. The seed makes voices and winds differ;
// the same one sounds the same everywhere.
std::vector<float> render(const Tone &tone, std::string_view seed, Orchestra &orchestra);

} // namespace engine
