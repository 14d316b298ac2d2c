#pragma once

#include "engine/media/Score.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A piece of music as its composer writes it (docs/music.md): chords, and a line a player, bar by bar. Files are
// res/sound/music/NAME.piece.
struct Piece {
	struct Section {
		std::string name;
		double at = 0; // seconds
		int bars = 0;
		std::vector<int> tune; // the players who carry it
	};
	struct Chord {
		double at = 0;
		std::vector<int> steps; // 0 for C to 11 for B, the lowest note first
		std::string name;
	};
	Score score;
	std::vector<Section> sections; // as they are played
	std::vector<Chord> chords;
	double beat = 0.5; // seconds
	int beats = 4;     // a bar
};

// What is wrong is logged with its line.
Piece readPiece(std::string_view file, std::string_view text);

// "C4", "F#5", "Bb3" as a key; nothing else is a note, and gives 0.
int keyOfNote(std::string_view name);
std::string noteOfKey(int key);

} // namespace engine
