#pragma once

#include <string>
#include <vector>

namespace engine {

// Music or a sound, written out: who plays, and when each note sounds how loud.
struct Score {
	struct Player {
		std::string name;
		std::string instrument; // a line of res/sound/instruments.txt
		double level = 0;       // decibels against the others
		double pan = 0;         // -1 left, 1 right
	};
	struct Note {
		double at = 0, seconds = 0;
		int player = 0;
		int key = 60;   // the middle C; a drum has only one
		int force = 80; // 1 to 127, as hard as it is struck or blown
	};
	std::vector<Player> players;
	std::vector<Note> notes; // in the order in which they begin
	// Where it can go on for who comes back to it, in seconds; without any it always begins at its beginning.
	std::vector<double> entries;
	double seconds = 0; // until it ends or comes round
	bool loops = false;
	double volume = 0; // decibels for all of it
	double room = 0.5; // how much of the hall is heard, 0 to 1
};

} // namespace engine
