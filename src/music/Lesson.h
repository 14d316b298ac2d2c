#pragma once

#include "engine/media/Orchestra.h"
#include "engine/media/Piece.h"

#include <string>
#include <vector>

namespace music {

// What a teacher and a sound engineer would look at, for who can't hear a piece.
//
// The tune is what the piece's sections call so. Each number has its own way to lie: a piece may break a rule on purpose.
struct Lesson {
	double seconds = 0;
	int players = 0;
	double inChord = 0;                       // percent of the tune's strong beats that stand on a note of the chord
	int clashes = 0;                          // half tones that are held against each other for more than a beat
	double steps = 0;                         // percent of the tune's intervals that are no leaps
	int lowest = 0, highest = 0;              // of the tune
	int parallels = 0;                        // fifths and octaves in which tune and bass move side by side
	double followed = 0;                      // percent of the time in which the loudest voice of the whole is the written tune
	double loudness = 0, range = 0, peak = 0; // LUFS, LU, and 1 is full scale
	double width = 0;                         // decibels of the sides against the middle
	struct Section {
		std::string name;
		std::vector<double> players; // LUFS
		double tune = 0;             // decibels above all others together
	};
	std::vector<Section> sections;
	std::vector<std::string> where; // of clashes and parallels, and strong beats beside the chord
};

Lesson look(const engine::Piece &piece, engine::Orchestra &orchestra, const std::vector<float> &samples);

// One round of it, both ears in turn, beginning with the echo of its end; only some players if they are named.
std::vector<float> record(const engine::Score &score, engine::Orchestra &orchestra, const std::vector<int> &only = {});

std::string draw(const engine::Piece &piece); // its notes as a picture (SVG): a row a half tone, the tune in red

} // namespace music
