#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a cue sounds like: notes one after another on an instrument, or a piece of music.
struct Tone {
	double seconds = 0.5;
	bool loops = false;
	std::string instrument = "bell";
	std::vector<std::vector<int>> notes; // each a chord; 60 is the middle C
};

// The sounds of the game are made, not recorded: res/sound/*.tones tells for patterns of cue names how
// long each is and what it is played on.
class Tones {
public:
	Tones(); // reads the files
	void add(std::string_view file, std::string_view text);
	// Cues of music play for ever. A cue that no line fits is a soft bell of half a second.
	Tone find(std::string_view cue, bool isMusic) const;

private:
	std::vector<std::pair<std::string, Tone>> tones_; // the most telling patterns first
};

constexpr int toneRate = 32000; // samples a second

// One channel, quiet. The seed makes pieces of one kind differ; the same one sounds the same everywhere.
std::vector<float> render(const Tone &tone, std::string_view seed);

} // namespace engine
