/*
 * Reads small pieces written as text and checks the notes, times and loudness that come out, then
 * checks that every label of the sound table leads to a playable piece. The fixture takes over the
 * log for the length of a test, so that whatever the reader complains of lands in one string. A
 * good text must leave that string empty, and a bad one must leave its messages there.
 */
#include "engine/media/Piece.h"
#include "engine/base/Log.h"
#include "engine/files/Table.h"
#include "engine/media/Tones.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace {

struct PieceTest : testing::Test {
	PieceTest() : former(setLogSink([this](std::string_view line) { complaints += std::string(line) + "\n"; })) {}
	~PieceTest() override { setLogSink(former); }
	// What a player has, as "key@beat+beats ..."
	static std::string notesOf(const Piece &piece, const std::string &player)
	{
		std::vector<std::array<int, 3>> notes; // nobody plays quite on the beat, so it is rounded
		// At 120 beats a minute a beat lasts 0.5 s, so a note at 3.02 s gives 12.08 and is rounded
		// to half-beat 12.
		auto halves = [&](double seconds) { return static_cast<int>(std::lround(seconds / piece.beat * 2)); };
		for (auto &note : piece.score.notes)
			if (piece.score.players[size_t(note.player)].name == player)
				notes.push_back({halves(note.at), note.key, halves(note.seconds)});
		// Sorting by start, then key, makes the text independent of the score's own order and
		// lists chords from low to high.
		std::sort(notes.begin(), notes.end());
		std::string all;
		for (auto [at, key, length] : notes)
			all += (all.empty() ? "" : " ") + noteOfKey(key) + "@" + std::to_string(at) + "+" + std::to_string(length);
		return all;
	}
	// Must stand before former, whose initialisation installs the sink that writes here.
	std::string complaints;
	LogSink former;
};

} // namespace

TEST_F(PieceTest, WordsShareABarAndNumbersFollowTheChords)
{
	auto piece = readPiece("test", R"(beats 4 at 120
player flute flute
player harp harp root=C3
player strings strings near=G3
player cello cello
section A
  tune flute
  chords | C | F/A |
  loud | p | f |
  flute | E5 - (G5 F5) . | - C6 |
  harp | 1 2 3 4 |
  strings | 1+2 |
section B like A
  cello as flute -2
  flute .
play A B
)");
	EXPECT_EQ(complaints, "");
	EXPECT_EQ(notesOf(piece, "flute"), "E5@0+4 G5@4+1 F5@5+1 C6@12+4"); // halves of beats; nothing to hold after a rest
	// One written bar serves both bars of the section, with numbers counting up the chord's notes:
	// F/A starts on A. The text is cut inside the first note of section B, at half-beat 16.
	EXPECT_EQ(notesOf(piece, "harp").substr(0, 63), "C3@0+2 E3@2+2 G3@4+2 C4@6+2 A3@8+2 C4@10+2 F4@12+2 A4@14+2 C3@1");
	EXPECT_EQ(notesOf(piece, "strings").substr(0, 31), "G3@0+8 C4@0+8 A3@8+8 C4@8+8 G3@");
	// B starts after 8 beats, so the flute's notes come back 16 halves later and two octaves
	// lower.
	EXPECT_EQ(notesOf(piece, "cello"), "E3@16+4 G3@20+1 F3@21+1 C4@28+4");
	EXPECT_DOUBLE_EQ(piece.score.seconds, 8);
	EXPECT_GT(piece.score.notes.back().force, piece.score.notes.front().force + 15);
}

TEST_F(PieceTest, MistakesAreToldWithTheirLine)
{
	readPiece(
		"test",
		"beats 4 at 120\nplayer flute flute\nsection A\n  chords | C | H |\n  flute | E5 | 9x | E5 |\n  horn | C4 |\nplay A X\n");
	for (auto part : {"test:4: \"H\" is no chord", "test:5: \"9x\" is no note", "test:5: 3 bars don't fill the section's 2",
					  "test:6: there is no player horn", "no section X"})
		EXPECT_NE(complaints.find(part), std::string::npos) << part << " in\n" << complaints;
}

// Whoever writes music or a sound misspells something now and then.
TEST_F(PieceTest, AllMusicAndSoundsCanBePlayed)
{
	test::TempFolder folder;
	Orchestra orchestra;
	Tones tones;
	std::map<std::string, std::string> labels; // of each piece
	for (const Value &label : readTable("tables/client/sound_config")["BGM"]["cueList"].at(1)["labels"].items()) {
		auto tone = tones.find(label.toText(), true);
		auto score = tones.music(label.toText());
		EXPECT_GT(score->seconds, 60) << label.toText();
		EXPECT_GE(score->players.size(), 8u) << label.toText();
		for (auto &player : score->players)
			EXPECT_TRUE(orchestra.knows(player.instrument)) << tone.piece << ": " << player.instrument;
		// Looking up a new piece creates an empty entry, so a text found here means that two
		// labels share one piece.
		EXPECT_EQ(labels[tone.piece], "") << "plays " << tone.piece << ", as " << label.toText();
		labels[tone.piece] = label.toText();
	}
	EXPECT_EQ(complaints, "");
}
