/*
 * Turns the text of a piece into a Score. The lines are first only collected: settings, players
 * and sections, whose bars are kept as nested words. A player must stand above the sections that
 * name him, and a section above whatever is made like it, while a "play" line may name sections
 * that come later. Only then does Reader::play walk the sections in playing order with one running
 * time in seconds, turning words into notes by the chord and loudness of their beat. At the end
 * rolls are split up and the notes sorted by time. Mistakes are reported and reading goes on.
 */
#include "engine/media/Piece.h"

#include "engine/base/Log.h"
#include "engine/layout/Lines.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <functional>
#include <map>
#include <optional>

namespace engine {

namespace {

// The whole text has to be the number: "4" passes, "4x" and an empty text don't. A leading plus
// sign isn't taken by from_chars, so who allows one must cut it off first.
template <class Number> bool isNumber(std::string_view from, Number &into)
{
	return !from.empty() && std::from_chars(from.data(), from.data() + from.size(), into).ptr == from.data() + from.size();
}

// Reads "C", "F#" or "Bb" and moves rest behind it: 0 to 11, nothing for what is no note.
std::optional<int> readStep(std::string_view &rest)
{
	constexpr std::array<int, 7> steps{9, 11, 0, 2, 4, 5, 7}; // A to G
	if (rest.empty() || rest[0] < 'A' || rest[0] > 'G')
		return {};
	int step = steps[static_cast<size_t>(rest[0] - 'A')];
	rest.remove_prefix(1);
	// A sharp or flat counts only directly behind the letter, so "Bb" is 11 - 1 = 10, and in
	// "Bm7b5" the later b is left to the chord's kind.
	if (!rest.empty() && (rest[0] == '#' || rest[0] == 'b')) {
		step += rest[0] == '#' ? 1 : -1;
		rest.remove_prefix(1);
	}
	// Brings the two that leave the octave back into it: "Cb" is -1 and becomes 11, "B#" is 12 and
	// becomes 0. The octave itself is put right in keyOfNote.
	return (step + 12) % 12;
}

struct Harmony {
	// 0 to 11 like the steps, but it needn't be one of them: in "C/D" it is 2.
	int bass = 0;
	std::vector<int> steps; // 0 to 11, from the root up
	// The chord's notes from there up, counted from 1: from its bass, or from whichever comes first.
	int key(int number, int from, bool nearest) const
	{
		auto isIn = [this](int note) { return std::find(steps.begin(), steps.end(), note % 12) != steps.end(); };
		int note = from;
		// Number 1 is the first fitting key at or above from. For a C chord and from 50 that is
		// 60, the next C, or with nearest 52, the E close by. The bass is always met within twelve
		// keys.
		while (nearest ? !isIn(note) : note % 12 != bass)
			note++;
		// Upwards each number is one chord note further. With C major from 48, number 2 is 52, 3
		// is 55 and 4 is 60.
		for (; number > 1; number--)
			do
				note++;
			while (!isIn(note));
		// There is no gap below 1: number 0 is the chord note just beneath it, so C major from 48
		// gives 43.
		for (; number < 1; number++)
			do
				note--;
			while (!isIn(note));
		return note;
	}
};

std::optional<Harmony> readHarmony(std::string_view name)
{
	static const std::map<std::string_view, std::vector<int>> kinds{
		{"", {0, 4, 7}},         {"m", {0, 3, 7}},        {"5", {0, 7}},
		{"7", {0, 4, 7, 10}},    {"maj7", {0, 4, 7, 11}}, {"m7", {0, 3, 7, 10}},
		{"6", {0, 4, 7, 9}},     {"m6", {0, 3, 7, 9}},    {"sus4", {0, 5, 7}},
		{"sus2", {0, 2, 7}},     {"dim", {0, 3, 6}},      {"dim7", {0, 3, 6, 9}},
		{"m7b5", {0, 3, 6, 10}}, {"aug", {0, 4, 8}},      {"7sus4", {0, 5, 7, 10}},
		{"add9", {0, 2, 4, 7}},  {"madd9", {0, 2, 3, 7}}, {"9", {0, 2, 4, 7, 10}},
		{"m9", {0, 2, 3, 7, 10}}};
	// This takes the root off the name, so the slash and the kind are looked for in what is left.
	// "Am7/G" leaves "m7/G", of which "m7" is the kind; a plain "A" leaves the empty kind, which
	// is major.
	auto root = readStep(name);
	auto slash = std::min(name.find('/'), name.size());
	auto kind = kinds.find(name.substr(0, slash));
	if (!root || kind == kinds.end())
		return {};
	Harmony harmony{*root, {}};
	for (int step : kind->second)
		harmony.steps.push_back((*root + step) % 12);
	if (slash < name.size()) {
		name.remove_prefix(slash + 1);
		auto bass = readStep(name);
		// Behind the slash stands one note and nothing else; otherwise the whole chord is refused,
		// not just its bass.
		if (!bass || !name.empty())
			return {};
		harmony.bass = *bass;
	}
	return harmony;
}

constexpr std::array<std::pair<std::string_view, double>, 7> forces{
	{{"pp", 44}, {"p", 56}, {"mp", 67}, {"mf", 78}, {"f", 91}, {"ff", 105}, {"fff", 118}}};

// Either text or inner is filled. A share with inner words divides its own time among them, to any
// depth.
struct Share { // of a bar's time: a word, or some in brackets
	std::string text;
	std::vector<Share> inner;
};
using Bar = std::vector<Share>;

struct Row { // of a section
	// Kept for reports, since faults in the words show only when the section is played.
	int line = 0;
	std::vector<Bar> bars;
	std::string counts; // whose numbers they are, if they are another's
	int octaves = 0;    // higher than it is written
};

// Rows are found by the player's name; "chords" and "loud" lie among them under those words.
struct Part {
	std::map<std::string, Row> rows;
	std::vector<std::string> tune;
};

struct Voice { // a player while his lines are read
	int from = 48;
	bool nearest = false;
	// These are positions in piece.score.notes, so that list may only be added to, not sorted,
	// until the last section is played.
	std::vector<int> sounding; // his last notes: "-" makes them longer
};

// A small generator of our own: nobody plays like a clock, and each playing of a piece is the same.
struct Hand {
	// Must not be 0: shifting and combining zeros would give 0 forever.
	uint32_t state = 2166136261u;
	double next() // -1 to 1
	{
		state ^= state << 13;
		state ^= state >> 17;
		state ^= state << 5;
		return static_cast<double>(state) / 2147483648.0 - 1;
	}
};

struct Reader {
	std::string file;
	Piece piece;
	std::map<std::string, Part> parts;
	std::map<std::string, Voice> voices;
	// A player's place in names is also his place in score.players, and the number that his notes
	// carry.
	std::vector<std::string> order, names;
	// Runs parallel to score.notes: who adds a note here must add its mark too, or roll() splits
	// the wrong ones.
	std::vector<bool> rolls; // of each note
	bool goesOn = false;
	Hand hand;

	void report(int line, const std::string &problem) const { reportTrouble(file + ":" + std::to_string(line) + ": " + problem); }

	void readHead(const Line &line)
	{
		auto &words = line.words;
		const std::string &what = words[0].text;
		auto text = [&](size_t i) { return i < words.size() ? words[i].text : std::string(); };
		double number = 0;
		if (what == "beats" && isNumber(text(1), piece.beats) && text(2) == "at" && isNumber(text(3), number) && number > 0 &&
			piece.beats > 0)
			piece.beat = 60 / number;
		else if (what == "key")
			return; // for who reads the piece
		else if (what == "volume" && isNumber(text(1), number))
			piece.score.volume = number;
		else if (what == "room" && isNumber(text(1), number))
			piece.score.room = number;
		else if (what == "again" && text(1) == "next")
			goesOn = true;
		else if (what == "play")
			for (size_t i = 1; i < words.size(); i++)
				order.push_back(text(i));
		else if (what == "player" && words.size() > 2)
			readPlayer(line);
		else if (what == "section" && words.size() > 1)
			readSection(line);
		else
			report(line.number, "nothing is known of such a line");
	}

	void readPlayer(const Line &line)
	{
		Score::Player player{line.words[1].text, line.words[2].text};
		Voice voice;
		for (size_t i = 3; i < line.words.size(); i++) {
			auto &word = line.words[i];
			double number = 0;
			bool isRight = isNumber(word.value, number);
			// Decibels are taken as they are, while left and right come in hundredths: left=30
			// gives a pan of -0.3.
			if (word.text == "level" && isRight)
				player.level = number;
			else if ((word.text == "left" || word.text == "right") && isRight)
				player.pan = (word.text == "left" ? -number : number) / 100;
			else if ((word.text == "root" || word.text == "near") && keyOfNote(word.value) > 0)
				voice.from = keyOfNote(word.value), voice.nearest = word.text == "near";
			else
				report(line.number, "a player has level=, left=, right=, and root= or near= with a note");
		}
		if (names.size() == 32)
			return report(line.number, "there is room for 32 players");
		names.push_back(player.name);
		voices[player.name] = voice;
		piece.score.players.push_back(player);
	}

	void readSection(const Line &section)
	{
		auto &words = section.words;
		Part part;
		if (words.size() == 4 && words[2].text == "like") {
			if (!parts.contains(words[3].text))
				report(section.number, "there is no section " + words[3].text + " above");
			// A copy, so lines below replace single rows of it without touching the section it
			// came from.
			part = parts[words[3].text];
		}
		for (auto &line : section.deeper) {
			const std::string &who = line.words[0].text;
			if (who == "tune") {
				part.tune.clear();
				for (size_t i = 1; i < line.words.size(); i++)
					part.tune.push_back(line.words[i].text);
			} else if (who == "chords" || who == "loud" || voices.contains(who)) {
				// The right side is worked out before the row on the left exists, so "flute as
				// flute 1" finds only a flute taken over by "like" or written further up.
				part.rows[who] = line.words.size() > 1 && line.words[1].text == "as" ? copyRow(line, part) : readRow(line);
			} else {
				report(line.number, "there is no player " + who);
			}
		}
		parts[words[1].text] = part;
	}

	// "as flute -1": what the flute has in this section up to here, an octave lower.
	Row copyRow(const Line &line, const Part &part)
	{
		auto &words = line.words;
		auto other = words.size() > 2 ? part.rows.find(words[2].text) : part.rows.end();
		if (other == part.rows.end()) {
			report(line.number, "nothing is written for that player yet");
			// One bar of rest fits a section of whatever length, so the mistake is reported once
			// and the player is silent.
			return {line.number, {{{".", {}}}}, {}, 0};
		}
		Row row = other->second;
		int octaves = 0;
		// Copies of copies keep the first owner: if the horn copies the flute and the tuba the
		// horn, the tuba's numbers still count from where the flute's do.
		if (row.counts.empty())
			row.counts = other->first;
		// The comparison gives 1 for a leading plus and so skips it: "+1" is read as "1", while
		// "-1" keeps its sign.
		if (words.size() > 3 && !isNumber(std::string_view(words[3].text).substr(words[3].text[0] == '+'), octaves))
			report(line.number, "after the player comes by how many octaves it is higher");
		row.octaves += octaves;
		return row;
	}

	Row readRow(const Line &line)
	{
		Row row{line.number, {}, {}, 0};
		auto &words = line.words;
		// The lists that are being filled, the bar first and the innermost bracket last. Words go
		// only into the last one, so the outer lists don't move while pointers into them are open.
		std::vector<Bar *> open;
		row.bars.emplace_back();
		for (size_t i = 1; i < words.size(); i++) {
			std::string text = words[i].text;
			if (text == "|") {
				if (!row.bars.back().empty())
					row.bars.emplace_back();
				// A new bar may move all the others in memory, so the pointers must go; the next
				// word opens the current bar again. A bracket left open ends here too.
				open.clear();
				continue;
			}
			if (open.empty())
				open.push_back(&row.bars.back());
			for (; text.starts_with('('); text.erase(0, 1)) {
				open.back()->emplace_back();
				open.push_back(&open.back()->back().inner);
			}
			// For "5))" the last other character is at 0, so two brackets are counted and "5"
			// remains.
			size_t closing = text.size() - std::min(text.size(), text.find_last_not_of(')') + 1);
			text.resize(text.size() - closing);
			// Stands for the whole bar before it. In the first bar there is none, and the sign
			// stays an ordinary word, which is reported when it is played.
			if (text == "%" && row.bars.size() > 1)
				row.bars.back() = row.bars[row.bars.size() - 2];
			else if (!text.empty())
				open.back()->push_back({text, {}});
			for (; closing > 0 && open.size() > 1; closing--)
				open.pop_back();
			if (closing > 0)
				report(line.number, "a bracket is closed that nobody has opened");
		}
		// A bar line at the end of the row has begun a bar that nobody filled. Empty bars mustn't
		// stay, as share() divides by the number of words.
		if (row.bars.back().empty())
			row.bars.pop_back();
		if (row.bars.empty()) // he rests
			row.bars.push_back({{".", {}}});
		return row;
	}

	// Calls back for each word with its time in beats of the bar.
	static void share(const Bar &bar, double at, double length,
					  const std::function<void(const std::string &, double, double)> &each)
	{
		// Words share the time evenly, whatever they are. In a bar of 4 beats "1 2 (3 4) 5" gives
		// each of the four shares one beat, so 3 begins at beat 2 and 4 at beat 2.5, for half a
		// beat each.
		double part = length / static_cast<double>(bar.size());
		for (auto &word : bar) {
			if (word.inner.empty())
				each(word.text, at, part);
			else
				share(word.inner, at, part, each);
			at += part;
		}
	}

	struct Times { // of a section: what holds from each beat on
		std::vector<std::pair<double, Harmony>> chords;
		std::vector<std::pair<double, double>> loud;
		const Harmony &chord(double at) const
		{
			// Needs at least one chord, which playSection sees to. The small allowance is for
			// beats that are sums of thirds and the like and may come out a hair too early.
			auto next = std::find_if(chords.begin() + 1, chords.end(), [&](auto &one) { return one.first > at + 1e-6; });
			return std::prev(next)->second;
		}
		double force(double at) const // it grows and fades from one word to the next
		{
			// Before the first word its force holds, after the last one that one's, and with no
			// words at all 78, the same as "mf". Between p (56) at beat 0 and f (91) at beat 4,
			// beat 2 gets 73.5.
			auto next = std::find_if(loud.begin(), loud.end(), [&](auto &one) { return one.first > at + 1e-6; });
			if (next == loud.begin() || next == loud.end())
				return loud.empty() ? 78 : next == loud.end() ? loud.back().second : next->second;
			auto before = std::prev(next);
			return std::lerp(before->second, next->second, (at - before->first) / (next->first - before->first));
		}
	};

	void playSection(const std::string &name, double &begin)
	{
		auto &part = parts[name];
		auto &chords = part.rows["chords"];
		int bars = static_cast<int>(chords.bars.size());
		if (bars == 0)
			return reportTrouble(file + ": section " + name + " has no chords");
		auto eachBar = [&](const Row &row, const std::function<void(const std::string &, double, double)> &each) {
			// Shorter rows come round again: 2 bars fill a section of 8 four times. With 3 bars it
			// is reported, and the last round is cut off.
			if (bars % static_cast<int>(row.bars.size()) != 0)
				report(row.line, std::to_string(row.bars.size()) + " bars don't fill the section's " + std::to_string(bars));
			for (int bar = 0; bar < bars; bar++)
				share(row.bars[static_cast<size_t>(bar) % row.bars.size()], bar * piece.beats, piece.beats, each);
		};
		Times times;
		eachBar(chords, [&](const std::string &word, double at, double) {
			auto harmony = readHarmony(word);
			if (word == "-" && !times.chords.empty())
				return;
			if (!harmony)
				report(chords.line, "\"" + word + "\" is no chord");
			// An unreadable chord becomes C major, so there is something to count from at every
			// beat.
			times.chords.emplace_back(at, harmony.value_or(Harmony{0, {0, 4, 7}}));
			auto steps = times.chords.back().second.steps;
			// Puts the bass in front without having it twice: "Am7/G" has the steps 9 0 4 7 and is
			// listed as 7 9 0 4.
			std::erase(steps, times.chords.back().second.bass);
			steps.insert(steps.begin(), times.chords.back().second.bass);
			piece.chords.push_back({begin + at * piece.beat, steps, word});
		});
		if (auto loud = part.rows.find("loud"); loud != part.rows.end())
			eachBar(loud->second, [&](const std::string &word, double at, double) {
				auto force = std::find_if(forces.begin(), forces.end(), [&](auto &one) { return one.first == word; });
				if (force != forces.end())
					times.loud.emplace_back(at, force->second);
				else if (word != "-")
					report(loud->second.line, "\"" + word + "\" isn't one of pp p mp mf f ff fff");
			});
		for (size_t i = 0; i < names.size(); i++) {
			auto row = part.rows.find(names[i]);
			Voice &voice = voices[names[i]];
			if (row == part.rows.end()) {
				// Otherwise a "-" in a later section would lengthen a note from before his pause.
				// Who does play on keeps his notes across the border and can hold them there.
				voice.sounding.clear();
				continue;
			}
			const Voice &written = row->second.counts.empty() ? voice : voices[row->second.counts];
			// A copied row counts from where its owner's does, so equal numbers give equal notes;
			// only the octaves set the copy apart.
			Voice counting{written.from, written.nearest, {}};
			eachBar(row->second, [&](const std::string &word, double at, double length) {
				play(static_cast<int>(i), voice, counting, row->second, word, begin, at, length, times);
			});
		}
		std::vector<int> tune;
		for (auto &who : part.tune)
			if (auto at = std::find(names.begin(), names.end(), who); at != names.end())
				tune.push_back(static_cast<int>(at - names.begin()));
			else
				reportTrouble(file + ": the tune of section " + name + " is given to " + who + ", who doesn't play");
		piece.sections.push_back({name, begin, bars, tune});
		// More than the 0.005 and 0.002 seconds by which play() can shift a note, so who enters
		// here doesn't miss the first one.
		constexpr double early = 0.01; // by which somebody may be before the beat
		if (goesOn)
			piece.score.entries.push_back(std::max(begin - early, 0.0));
		begin += bars * piece.beats * piece.beat;
	}

	// One word of a player: notes, "-" to hold them, "." to rest.
	void play(int player, Voice &voice, const Voice &counting, const Row &row, std::string word, double begin, double at,
			  double length, const Times &times)
	{
		double seconds = length * piece.beat;
		if (word == "-") {
			for (int note : voice.sounding)
				piece.score.notes[static_cast<size_t>(note)].seconds += seconds;
			return;
		}
		voice.sounding.clear();
		bool isShort = false, isRolled = false;
		double force = times.force(at);
		// The marks may stand in any order and number: "C4!!'" is 28 stronger and short.
		for (; !word.empty() && std::string_view("!'~").find(word.back()) != std::string_view::npos; word.pop_back()) {
			isShort |= word.back() == '\'';
			isRolled |= word.back() == '~';
			force += word.back() == '!' ? 14 : 0;
		}
		if (word == ".")
			return;
		double inBeat = std::fmod(at + 1e-6, 1.0);
		// The first beat of a bar is stressed by 4, other full beats by 1, and what lies between
		// is 3 weaker. With 4 beats a bar, beat 4 gets 4, beat 5 gets 1 and beat 5.5 loses 3.
		force += at - piece.beats * std::floor((at + 1e-6) / piece.beats) < 1e-3 ? 4 : inBeat < 1e-3 ? 1 : -3;
		// Shared by all notes of the word, so a chord stays together; each note adds only a
		// smaller shift of its own.
		double late = 0.005 * hand.next();
		for (std::string_view rest = word; !rest.empty();) {
			auto end = std::min(rest.find('+'), rest.size());
			std::string_view one = rest.substr(0, end);
			rest.remove_prefix(std::min(end + 1, rest.size()));
			int number = 0, key = one == "x" ? 60 : keyOfNote(one);
			// Names come first, then numbers, which are counted in the chord of this beat. 0 can
			// mean "no note" here because the lowest name, "Cb0", is already 11.
			if (key == 0 && isNumber(one, number))
				key = times.chord(at).key(number, counting.from, counting.nearest);
			if (key == 0) {
				report(row.line, "\"" + std::string(one) + "\" is no note");
				continue;
			}
			double start = std::max(0.0, begin + at * piece.beat + late + 0.002 * hand.next());
			int struck = static_cast<int>(std::clamp(force + 3 * hand.next(), 1.0, 127.0));
			voice.sounding.push_back(static_cast<int>(piece.score.notes.size()));
			piece.score.notes.push_back({start, isShort ? seconds * 0.45 : seconds, player, key + 12 * row.octaves, struck});
			rolls.push_back(isRolled);
		}
		// A "-" behind a short note is then silence and doesn't stretch it.
		if (isShort)
			voice.sounding.clear();
	}

	// A roll becomes many strokes, as even as a drummer's.
	void roll()
	{
		// Half a second holds 7 whole strokes, which are spread to 0.0714 seconds each so that
		// they fill the note exactly. The first keeps its force, the others are about 12 weaker.
		constexpr double stroke = 0.07;
		std::vector<Score::Note> strokes;
		for (size_t i = 0; i < rolls.size(); i++) {
			auto note = piece.score.notes[i];
			if (!rolls[i])
				continue;
			int count = std::max(1, static_cast<int>(note.seconds / stroke));
			double each = note.seconds / count;
			piece.score.notes[i].seconds = each;
			for (int n = 1; n < count; n++)
				strokes.push_back({note.at + n * each, each, note.player, note.key,
								   std::clamp(note.force - 12 + static_cast<int>(5 * hand.next()), 1, 127)});
		}
		// Added only after the loop, since rolls knows nothing of these. The notes must still be
		// in the order of their making here, so sorting comes later.
		piece.score.notes.insert(piece.score.notes.end(), strokes.begin(), strokes.end());
	}

	void play()
	{
		double end = 0;
		for (auto &name : order)
			if (parts.contains(name))
				playSection(name, end);
			else
				reportTrouble(file + ": there is no section " + name + " to play");
		piece.score.seconds = end;
		piece.score.loops = true;
		roll();
		// Sections are written player by player, but a score wants its notes by time. Being
		// stable, it leaves notes of the same moment in the same order at each reading.
		std::stable_sort(piece.score.notes.begin(), piece.score.notes.end(), [](auto &a, auto &b) { return a.at < b.at; });
	}
};

} // namespace

Piece readPiece(std::string_view file, std::string_view text)
{
	Reader reader;
	reader.file = file;
	for (auto &line : readLines(text, [&](int number, const std::string &problem) { reader.report(number, problem); }))
		reader.readHead(line);
	reader.play();
	return std::move(reader.piece);
}

int keyOfNote(std::string_view name)
{
	std::string_view rest = name;
	auto step = readStep(rest);
	int octave = 0;
	if (!step || !isNumber(rest, octave) || octave < 0 || octave > 8)
		return 0;
	bool isBelow = name.starts_with("Cb"), isAbove = name.starts_with("B#"); // these belong to the neighbouring octaves
	// "C4" is 12 * 5 + 0 = 60. "Cb4" has step 11 and goes down an octave to 59, and "B#3" has step
	// 0 and goes up one to 60.
	return 12 * (octave + 1 - isBelow + isAbove) + *step;
}

std::string noteOfKey(int key)
{
	static constexpr std::array<const char *, 12> names{"C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"};
	// Takes keys from 0 up. Each black key has one fixed spelling, so "D#4" comes back as "Eb4".
	return names[static_cast<size_t>(key % 12)] + std::to_string(key / 12 - 1);
}

} // namespace engine
