/*
 * Judges a piece of music by its notes and by its sound, and draws it. look first reads the score
 * for the tune's range, steps, parallels, fit to the chords and clashes, then measures the
 * finished recording, and last has each player recorded alone to compare loudness section by
 * section. record turns a score into interleaved stereo samples, left before right. Times are in
 * seconds. The searches rely on sections, chords and notes being sorted by their start, and a
 * tolerance of about 0.03 s lets a note that is played slightly early belong to the beat, chord or
 * section it is meant for.
 */
#include "music/Lesson.h"

#include "engine/media/Loudness.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>
#include <sstream>

namespace music {

using engine::Piece;
using engine::Score;

namespace {

// Keeps a rounding error in the piece's length from adding one more beat or bar line at its very
// end.
constexpr double brief = 1e-3;

// Where a moment lies, as composers say it: "B, bar 3, beat 2".
std::string placeOf(const Piece &piece, double at)
{
	auto next = std::find_if(piece.sections.begin(), piece.sections.end(), [&](auto &one) { return one.at > at + 0.03; });
	if (next == piece.sections.begin())
		return "";
	auto &section = *std::prev(next);
	// With beats of 0.5 s, four to a bar, and a section from 8 s, the moment 10.98 gives 3.01 /
	// 0.5, so beat 6 counted from 0: bar 2, beat 3. Without the 0.03 it would fall into the beat
	// before.
	int beat = static_cast<int>((at - section.at + 0.03) / piece.beat);
	return section.name + ", bar " + std::to_string(beat / piece.beats + 1) + ", beat " + std::to_string(beat % piece.beats + 1);
}

// A moment before the first section counts as part of it, where placeOf gives an empty text. There
// must be at least one section.
const Piece::Section &sectionAt(const Piece &piece, double at)
{
	auto next = std::find_if(piece.sections.begin(), piece.sections.end(), [&](auto &one) { return one.at > at + 0.03; });
	return next == piece.sections.begin() ? *next : *std::prev(next);
}

const Piece::Chord &chordAt(const Piece &piece, double at)
{
	// Chosen as in sectionAt: the last chord that has begun, or the first if none has. The piece
	// must have a chord.
	auto next = std::find_if(piece.chords.begin(), piece.chords.end(), [&](auto &one) { return one.at > at + 0.03; });
	return next == piece.chords.begin() ? *next : *std::prev(next);
}

bool has(const std::vector<int> &all, int one)
{
	return std::find(all.begin(), all.end(), one) != all.end();
}

// The tune's notes, the highest where several sound at once.
std::vector<Score::Note> tuneOf(const Piece &piece)
{
	std::vector<Score::Note> tune;
	for (auto &note : piece.score.notes) {
		// Only the first of a section's tune players is followed, so the tune may pass to another
		// player at a section's border. A section that names none adds nothing to the tune.
		auto &players = sectionAt(piece, note.at).tune;
		if (players.empty() || note.player != players[0])
			continue;
		// Notes that begin together count as one: 60, 64 and 67 at the same moment leave 67.
		if (!tune.empty() && note.at - tune.back().at < 0.03) {
			if (note.key > tune.back().key)
				tune.back() = note;
		} else {
			tune.push_back(note);
		}
	}
	return tune;
}

// Keeps a reference to the piece, so the piece must outlive it. isDrum is indexed by a note's
// player.
struct Pitched { // leaves drums out
	const Piece &piece;
	std::vector<bool> isDrum;
	Pitched(const Piece &of, engine::Orchestra &orchestra) : piece(of)
	{
		for (auto &player : piece.score.players)
			isDrum.push_back(orchestra.isDrum(player.instrument));
	}
	int bassAt(double at) const // the lowest note that sounds then, 0: none
	{
		int lowest = 0;
		for (auto &note : piece.score.notes) {
			// The notes are sorted by start, so no later one can sound yet. A note must last
			// beyond at + 0.04 to count, which leaves out one that ends just as the next begins.
			if (note.at > at + 0.03)
				break;
			if (!isDrum[static_cast<size_t>(note.player)] && note.at + note.seconds > at + 0.04 &&
				(lowest == 0 || note.key < lowest))
				lowest = note.key;
		}
		return lowest;
	}
};

void lookAtTune(Lesson &lesson, const Piece &piece, const Pitched &pitched)
{
	auto tune = tuneOf(piece);
	if (tune.empty())
		return;
	int strong = 0, fitting = 0, steps = 0, moves = 0;
	lesson.lowest = lesson.highest = tune[0].key;
	for (size_t i = 0; i < tune.size(); i++) {
		auto &note = tune[i];
		lesson.lowest = std::min(lesson.lowest, note.key);
		lesson.highest = std::max(lesson.highest, note.key);
		if (i == 0)
			continue;
		auto &before = tune[i - 1];
		int move = note.key - before.key;
		// A move needs a change of key and less than a beat of rest before it. From 60 to 62 is a
		// step, from 60 to 64 a move but no step, and a repeated note is neither.
		if (note.at - before.at - before.seconds < piece.beat && move != 0) {
			moves++;
			steps += std::abs(move) <= 2;
		}
		int bass = pitched.bassAt(note.at), formerBass = pitched.bassAt(before.at);
		// Intervals are taken without their octaves. Tune 67 over bass 48, then 69 over 50, gives
		// 19 % 12 = 7 twice, and both rise: parallel fifths. Where nothing sounds below the tune,
		// bassAt returns the tune's own note, which the test of bass against note.key leaves out.
		int apart = (note.key - bass) % 12, formerlyApart = (before.key - formerBass) % 12;
		if (bass && formerBass && apart == formerlyApart && (apart == 0 || apart == 7) && bass != note.key &&
			move * (bass - formerBass) > 0) {
			lesson.parallels++;
			lesson.where.push_back("parallel " + std::string(apart ? "fifths" : "octaves") +
								   " of tune and bass: " + placeOf(piece, note.at));
		}
	}
	int half = piece.beats % 2 == 0 ? piece.beats / 2
									: piece.beats; // a bar's strong beats are its first and, if it has halves, its second half's
	// Four beats to a bar test beats 0, 2, 4 and so on, three beats test 0, 3, 6. A note held over
	// from earlier counts as well, and a strong beat on which the tune rests counts neither for
	// nor against.
	for (int beat = 0; beat * piece.beat < piece.score.seconds - brief; beat += half) {
		double at = beat * piece.beat;
		for (auto &note : tune)
			if (note.at <= at + 0.03 && note.at + note.seconds > at + 0.05) {
				strong++;
				auto &chord = chordAt(piece, at);
				// The chord's steps are compared without octaves, as 0 to 11, so the tune may lie
				// in any octave.
				if (has(chord.steps, note.key % 12))
					fitting++;
				else
					lesson.where.push_back(engine::noteOfKey(note.key) + " over " + chord.name + ": " + placeOf(piece, at));
				break;
			}
	}
	// Both are percentages; with nothing to count they are 0 rather than a division by zero.
	lesson.steps = moves ? 100.0 * steps / moves : 0;
	lesson.inChord = strong ? 100.0 * fitting / strong : 0;
}

void lookForClashes(Lesson &lesson, const Piece &piece, const Pitched &pitched)
{
	auto &notes = piece.score.notes;
	// Each pair is met once, the earlier note first. Because of the order by start, the inner loop
	// can stop at the first note that begins after this one has ended.
	for (size_t i = 0; i < notes.size(); i++)
		for (size_t j = i + 1; j < notes.size() && notes[j].at < notes[i].at + notes[i].seconds; j++) {
			auto &one = notes[i], &other = notes[j];
			int apart = std::abs(one.key - other.key);
			// The other note begins no earlier, so the overlap starts with it. Only 1 or 13
			// semitones apart count, and only when held together for more than a beat: with beats
			// of 0.5 s, longer than 0.53 s. Shorter friction, as from passing notes, is let
			// through.
			double together = std::min(one.at + one.seconds, other.at + other.seconds) - other.at;
			if ((apart != 1 && apart != 13) || together <= piece.beat + 0.03 || pitched.isDrum[static_cast<size_t>(one.player)] ||
				pitched.isDrum[static_cast<size_t>(other.player)])
				continue;
			lesson.clashes++;
			lesson.where.push_back(engine::noteOfKey(one.key) + " of " +
								   piece.score.players[static_cast<size_t>(one.player)].name + " against " +
								   engine::noteOfKey(other.key) + " of " +
								   piece.score.players[static_cast<size_t>(other.player)].name + ": " + placeOf(piece, other.at));
		}
}

void transform(std::vector<std::complex<double>> &wave) // Fourier's; the length is a power of two
{
	size_t size = wave.size();
	// Puts the values into the order of their reversed bits, which the rounds below need to work
	// in place. j counts along with i, but carries from the top bit down: of 8 values, 1 (001)
	// changes places with 4 (100) and 3 with 6. The test i < j keeps a pair from being swapped
	// back.
	for (size_t i = 1, j = 0; i < size; i++) {
		size_t bit = size >> 1;
		for (; j & bit; bit >>= 1)
			j ^= bit;
		j ^= bit;
		if (i < j)
			std::swap(wave[i], wave[j]);
	}
	// Each round joins neighbouring transforms of half the length into one, until a single one is
	// left. The result isn't divided by the size, which doesn't matter where loudnesses are only
	// compared with each other.
	for (size_t length = 2; length <= size; length <<= 1) {
		auto turn = std::polar(1.0, -2 * std::numbers::pi / static_cast<double>(length));
		for (size_t i = 0; i < size; i += length) {
			std::complex<double> now = 1;
			for (size_t j = 0; j < length / 2; j++, now *= turn) {
				auto even = wave[i + j], odd = wave[i + j + length / 2] * now;
				wave[i + j] = even + odd;
				wave[i + j + length / 2] = even - odd;
			}
		}
	}
}

// Which key stands out there: whose overtones are the loudest together. Heights count more, as ears take them for the tune.
int loudestKey(const std::vector<float> &samples, size_t at, int lowest, int highest)
{
	constexpr size_t size = 8192;
	std::vector<std::complex<double>> wave(size);
	// Adds both channels and fades the stretch in and out, since hard edges would spread each tone
	// over many places of the spectrum. What lies past the end of the samples stays 0.
	for (size_t i = 0; i < size && 2 * (at + i) + 1 < samples.size(); i++)
		wave[i] = (samples[2 * (at + i)] + samples[2 * (at + i) + 1]) *
				  (0.5 - 0.5 * std::cos(2 * std::numbers::pi * static_cast<double>(i) / size));
	transform(wave);
	int best = 0;
	double most = 0;
	for (int key = lowest; key <= highest; key++) {
		// Key 69 is 440 Hz and twelve keys double it, so 57 is 220 Hz. Each further overtone
		// weighs 0.7 of the one before: 1, 0.7, 0.49.
		double pitch = 440 * std::pow(2, (key - 69) / 12.0), sum = 0, weight = 1;
		for (int overtone = 1; overtone <= 6; overtone++, weight *= 0.7) {
			double place = pitch * overtone * size / engine::soundRate, loud = 0;
			// Looks 1.5 percent to either side, about a quarter of a semitone, for tones that are
			// slightly off or fall between two places. Above size / 2 the spectrum only mirrors
			// itself.
			for (auto i = static_cast<size_t>(place * 0.985); i <= static_cast<size_t>(place * 1.015) + 1 && i < size / 2; i++)
				loud = std::max(loud, std::abs(wave[i]));
			// The root keeps a single loud overtone from outweighing several quieter ones: 100
			// counts as 10, 4 as 2.
			sum += weight * std::sqrt(loud);
		}
		if (sum > most)
			most = sum, best = key;
	}
	return best;
}

double follow(const Piece &piece, const std::vector<float> &samples)
{
	int heard = 0, all = 0;
	// Listens every 0.1 s inside a note and keeps 0.05 s from its ends, where its neighbours blur
	// it. A note of 0.45 s is tried four times, so long notes weigh more. Octaves don't matter, as
	// overtones easily mislead there.
	for (auto &note : tuneOf(piece))
		for (double at = note.at + 0.05; at < note.at + note.seconds - 0.05; at += 0.1) {
			all++;
			int key = loudestKey(samples, static_cast<size_t>(at * engine::soundRate), 55, 96);
			heard += key % 12 == note.key % 12;
		}
	return all ? 100.0 * heard / all : 0;
}

std::vector<float> slice(const Piece &piece, const std::vector<float> &samples, const Piece::Section &section)
{
	// Two samples make a frame, so the index is always even and a slice begins with a left sample.
	// The limit cuts off a section that runs past the recording.
	auto frame = [&](double at) { return std::min(static_cast<size_t>(at * engine::soundRate) * 2, samples.size()); };
	double end = section.at + section.bars * piece.beats * piece.beat;
	return {samples.begin() + static_cast<std::ptrdiff_t>(frame(section.at)),
			samples.begin() + static_cast<std::ptrdiff_t>(frame(end))};
}

void listenToPlayers(Lesson &lesson, const Piece &piece, engine::Orchestra &orchestra)
{
	std::vector<std::vector<float>> alone;
	// Every player is recorded once for the whole piece and sliced afterwards, so what still rings
	// from the section before is heard, too.
	for (int i = 0; i < lesson.players; i++)
		alone.push_back(record(piece.score, orchestra, {i}));
	for (auto &section : piece.sections) {
		Lesson::Section told{section.name, {}, 0};
		std::vector<float> tune, others;
		for (int i = 0; i < lesson.players; i++) {
			auto part = slice(piece, alone[static_cast<size_t>(i)], section);
			told.players.push_back(engine::Loudness(part, engine::soundRate).whole());
			auto &into = has(section.tune, i) ? tune : others;
			// The recordings are equally long, so only the first resize adds samples, all 0, and
			// later ones leave the sums alone.
			into.resize(part.size());
			for (size_t at = 0; at < part.size(); at++)
				into[at] += part[at];
		}
		told.tune = engine::Loudness(tune, engine::soundRate).whole() - engine::Loudness(others, engine::soundRate).whole();
		lesson.sections.push_back(told);
	}
}

} // namespace

std::vector<float> record(const Score &score, engine::Orchestra &orchestra, const std::vector<int> &only)
{
	auto played = std::make_shared<Score>(score);
	// An empty list means everybody. Only notes are removed, so the players keep their numbers.
	if (!only.empty())
		std::erase_if(played->notes, [&](auto &note) { return !has(only, note.player); });
	auto performance = orchestra.perform(played);
	auto length = static_cast<size_t>(score.seconds * engine::soundRate);
	constexpr double tail = 4;
	// The echo is laid over the beginning, so it may not be longer than the piece: one of 3 s gets
	// 3 s of it.
	auto before = std::min(length, static_cast<size_t>(tail * engine::soundRate));
	std::vector<float> samples(length * 2), echo(before * 2);
	performance->play(samples.data(), length);
	performance->play(echo.data(), before); // the next round begins with the end's echo
	std::copy(echo.begin(), echo.end(), samples.begin());
	return samples;
}

Lesson look(const Piece &piece, engine::Orchestra &orchestra, const std::vector<float> &samples)
{
	Lesson lesson;
	lesson.seconds = piece.score.seconds;
	// Must be set before listenToPlayers, which counts up to it.
	lesson.players = static_cast<int>(piece.score.players.size());
	// sectionAt can't answer without a section, so such a piece gets only its length and its
	// number of players.
	if (piece.sections.empty() || piece.score.notes.empty())
		return lesson;
	Pitched pitched(piece, orchestra);
	lookAtTune(lesson, piece, pitched);
	lookForClashes(lesson, piece, pitched);
	lesson.followed = follow(piece, samples);
	engine::Loudness loudness(samples, engine::soundRate);
	lesson.loudness = loudness.whole();
	lesson.range = loudness.range();
	double middle = 0, sides = 0;
	for (size_t i = 0; i + 1 < samples.size(); i += 2) {
		double left = samples[i], right = samples[i + 1];
		lesson.peak = std::max({lesson.peak, std::abs(left), std::abs(right)});
		middle += (left + right) * (left + right);
		sides += (left - right) * (left - right);
	}
	// In decibels. Sound from one side alone makes both sums equal and gives 0; the same sound on
	// both sides leaves no difference and falls far below. The small addends keep silence from
	// dividing by zero.
	lesson.width = 10 * std::log10((sides + 1e-9) / (middle + 1e-9));
	listenToPlayers(lesson, piece, orchestra);
	return lesson;
}

std::string draw(const Piece &piece)
{
	// A second is 22 units wide and a key 6 high, so a note at 10 s begins at 220.
	constexpr double second = 22, row = 6;
	constexpr int top = 100, bottom = 28;
	static constexpr std::array<const char *, 8> colours{"#4472a8", "#5a9e5a", "#a07ab8", "#c89a3c",
														 "#4aa3a3", "#8a8a8a", "#b0785a", "#7a8a3c"};
	double width = piece.score.seconds * second, height = (top - bottom) * row + 40;
	std::ostringstream svg;
	svg << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << width << "\" height=\"" << height
		<< "\" font-family=\"sans-serif\" font-size=\"10\"><rect width=\"100%\" height=\"100%\" fill=\"white\"/>\n";
	auto heightOf = [&](int key) { return 30 + (top - key) * row; };
	// Starts at 28 - 4 + 12 = 36, the first multiple of 12 above the bottom, and so marks every C.
	for (int key = bottom - bottom % 12 + 12; key < top; key += 12)
		svg << "<rect x=\"0\" width=\"" << width << "\" y=\"" << heightOf(key) << "\" height=\"" << row
			<< "\" fill=\"#eee\"/><text x=\"1\" y=\"" << heightOf(key) + row << "\" fill=\"#999\">" << engine::noteOfKey(key)
			<< "</text>\n";
	double bar = piece.beats * piece.beat;
	for (int i = 0; i * bar < piece.score.seconds - brief; i++)
		svg << "<path d=\"M" << i * bar * second << " 14V" << height << "\" stroke=\"#ccc\" stroke-width=\"0.7\"/>\n";
	for (auto &section : piece.sections)
		svg << "<path d=\"M" << section.at * second << " 0V" << height << "\" stroke=\"#555\"/><text x=\""
			<< section.at * second + 3 << "\" y=\"11\" font-weight=\"bold\">" << section.name << "</text>\n";
	for (auto &chord : piece.chords)
		svg << "<text x=\"" << chord.at * second + 2 << "\" y=\"24\" fill=\"#555\">" << chord.name << "</text>\n";
	// What is drawn later covers what is there, so the tune comes in a second pass, on top.
	for (bool isTune : {false, true})
		for (auto &note : piece.score.notes)
			if (has(sectionAt(piece, note.at).tune, note.player) == isTune)
				svg << "<rect x=\"" << note.at * second << "\" y=\"" << heightOf(note.key) << "\" width=\""
					<< std::max(note.seconds * second - 0.8, 1.0) << "\" height=\"" << row - 0.6 << "\" fill=\""
					<< (isTune ? "#d03030" : colours[static_cast<size_t>(note.player) % colours.size()]) << "\" fill-opacity=\""
					<< (isTune ? 1 : 0.55) << "\"/>\n";
	// The names serve as the legend. Colours repeat after eight players, here as with the notes; a
	// player's notes are red only in sections where he has the tune.
	for (size_t i = 0; i < piece.score.players.size(); i++)
		svg << "<text x=\"" << 60 + i * 110 << "\" y=\"" << height - 4 << "\" fill=\"" << colours[i % colours.size()] << "\">"
			<< piece.score.players[i].name << "</text>\n";
	svg << "</svg>\n";
	return svg.str();
}

} // namespace music
