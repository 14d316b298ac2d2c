#include "engine/media/Tones.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Lines.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr double tau = 2 * std::numbers::pi;

// A small generator of our own, so that a piece sounds the same on every machine.
struct Chance {
	explicit Chance(std::string_view seed)
	{
		for (char c : seed)
			state = (state ^ static_cast<uint8_t>(c)) * 16777619u;
	}
	uint32_t next()
	{
		state ^= state << 13;
		state ^= state >> 17;
		return state ^= state << 5;
	}
	int below(int limit) { return static_cast<int>(next() % static_cast<uint32_t>(limit)); }
	double noise() { return static_cast<double>(next()) / 2147483648.0 - 1; }
	uint32_t state = 2166136261u;
};

struct Partial {
	double ratio, level, decay; // the decay in halvings a second
};

struct Instrument {
	double attack; // seconds; 0: it blows all the time, for what goes round
	std::vector<Partial> partials;
	double noise = 0, noiseDecay = 0; // breath, wind, hits
	double drop = 0;                  // halves its pitch so often a second: drums
	// Of a voice: the heights, in Hz, that its mouth lets through. Its partials are all the overtones, as loud as these make
	// them.
	std::vector<double> formants;
	double brightness = 0.35; // of its noise: 1 hisses
};

const Instrument &instrument(const std::string &name)
{
	static const std::map<std::string, Instrument> all{
		{"bell", {0.003, {{1, 0.6, 3}, {2.76, 0.25, 6}, {5.4, 0.1, 12}}}},
		{"pluck", {0.002, {{1, 0.7, 6}, {2, 0.25, 10}, {3, 0.1, 14}}}},
		{"wood", {0.001, {{1, 0.8, 28}, {3.9, 0.2, 60}}, 0.15, 120}},
		{"flute", {0.05, {{1, 0.8, 1.5}, {2, 0.1, 2}}, 0.02, 2}},
		{"horn", {0.04, {{1, 0.5, 2}, {2, 0.3, 3}, {3, 0.2, 4}, {4, 0.1, 6}}}},
		{"pad", {0.5, {{1, 0.5, 0.25}, {1.005, 0.4, 0.25}, {2, 0.1, 0.5}}}},
		{"drum", {0.001, {{1, 1, 12}}, 0.25, 40, 6}},
		{"wind", {0.08, {{1, 0.05, 3}}, 0.5, 5}},
		{"breeze", {0, {}, 0.15, 0, 0, {}, 0.06}},
		{"spark", {0.002, {{1, 0.4, 10}, {2.01, 0.3, 14}, {4.03, 0.2, 20}}, 0.08, 30}},
		{"ah", {0.02, {}, 0.1, 9, 0.7, {730, 1090, 2440}}},
		{"oh", {0.03, {}, 0.06, 9, 0.5, {570, 840, 2410}}},
		{"eh", {0.015, {}, 0.1, 12, 0.8, {530, 1840, 2480}}},
		{"ih", {0.015, {}, 0.06, 12, 0.4, {390, 1990, 2550}}},
		{"growl", {0.02, {}, 0.5, 5, 1.4, {320, 720, 1400}}},
	};
	auto at = all.find(name);
	return at != all.end() ? at->second : all.at("bell");
}

// What sounds at that pitch. The higher a voice, the smaller the head that it comes out of.
std::vector<Partial> partialsOf(const Instrument &with, double pitch)
{
	if (with.formants.empty())
		return with.partials;
	constexpr double width = 130, smallHead = 1.17, high = 170;
	std::vector<Partial> partials;
	for (int overtone = 1; pitch * overtone < 4000; overtone++) {
		double level = 0, loudness = 1;
		for (double formant : with.formants) {
			double away = (pitch * overtone - formant * (pitch > high ? smallHead : 1)) / width;
			level += loudness / (1 + away * away);
			loudness /= 2;
		}
		partials.push_back({double(overtone), level / std::sqrt(overtone), 4});
	}
	return partials;
}

// Adds a note at that sample; what would go beyond the end goes on at the start of what loops.
void play(std::vector<float> &into, const std::string &on, int note, double start, double seconds, double level, Chance &chance,
		  bool loops)
{
	const Instrument &with = instrument(on);
	double pitch = 440 * std::pow(2, (note - 69) / 12.0), phase = 0, soft = 0;
	const std::vector<Partial> partials = partialsOf(with, pitch);
	auto first = static_cast<size_t>(start * toneRate), count = static_cast<size_t>(seconds * toneRate);
	for (size_t i = 0; i < count; i++) {
		size_t at = first + i;
		if (at >= into.size()) {
			if (!loops)
				return;
			at %= into.size();
		}
		double t = static_cast<double>(i) / toneRate, value = 0;
		phase += tau * pitch * std::exp2(-with.drop * t) / toneRate;
		for (auto &partial : partials)
			if (pitch * partial.ratio < toneRate / 2.5)
				value += partial.level * std::exp2(-partial.decay * t) * std::sin(phase * partial.ratio);
		if (with.noise > 0) {
			soft += with.brightness * (chance.noise() - soft);
			value += with.noise * std::exp2(-with.noiseDecay * t) * soft * 2;
		}
		double edge = with.attack > 0 ? std::min({1.0, t / with.attack, (seconds - t) / 0.02}) : 1; // no clicks
		into[at] += static_cast<float>(value * level * edge);
	}
}

// How a kind of music goes.
struct Style {
	std::array<int, 7> scale;  // its steps in half tones
	int beats;                 // a minute
	int meter;                 // beats a bar
	const char *figure, *lead; // who plays the broken chords, and who the melody
	std::string_view drums{};  // a letter for each half beat: x deep, o high
	int notes = 2;             // of the melody in a bar
};

constexpr std::array<int, 7> major{0, 2, 4, 5, 7, 9, 11}, minor{0, 2, 3, 5, 7, 8, 10}, dorian{0, 2, 3, 5, 7, 9, 10},
	lydian{0, 2, 4, 6, 7, 9, 11}, folk{0, 2, 4, 5, 7, 9, 10}, harmonic{0, 2, 3, 5, 7, 8, 11}, desert{0, 1, 4, 5, 7, 8, 10},
	phrygian{0, 1, 3, 5, 7, 8, 10};

const Style &style(const std::string &name)
{
	static const std::map<std::string, Style> all{
		{"bright", {major, 78, 4, "bell", "flute"}},
		{"calm", {major, 66, 4, "bell", "flute"}},
		{"dark", {minor, 62, 4, "pluck", "flute"}},
		{"battle", {minor, 104, 4, "pluck", "flute", "x.o.x.o."}},
		{"waltz", {major, 100, 3, "pluck", "flute", "", 3}},
		{"lullaby", {major, 72, 3, "bell", "flute", "", 1}},
		{"stroll", {folk, 92, 4, "pluck", "flute", "..o...o.", 4}},
		{"march", {dorian, 92, 4, "pluck", "horn", "x..ox.o."}},
		{"contest", {major, 108, 4, "pluck", "horn", "x.xox.oo", 4}},
		{"triumph", {major, 84, 4, "bell", "horn", "x...x..."}},
		{"morning", {lydian, 84, 4, "bell", "pluck", "", 4}},
		{"play", {major, 120, 4, "wood", "pluck", "..o..oo.", 4}},
		{"mystic", {lydian, 58, 4, "spark", "bell"}},
		{"adventure", {harmonic, 112, 4, "pluck", "horn", "x.ox.xo."}},
		{"wood", {dorian, 96, 3, "wood", "flute", "x..o.o", 3}},
		{"sea", {folk, 116, 3, "pluck", "horn", "x.o.o.", 3}},
		{"canyon", {desert, 104, 4, "pluck", "flute", "x.oox.o.", 4}},
		{"embers", {phrygian, 116, 4, "pluck", "horn", "xxoxx.o."}},
		{"snow", {minor, 88, 4, "bell", "flute", "x.....o."}},
		{"bells", {harmonic, 96, 3, "bell", "bell", "x....o", 3}},
		{"jungle", {folk, 108, 4, "wood", "flute", "xo.oxo.o", 4}},
		{"dragon", {phrygian, 96, 4, "horn", "horn", "x.xxo.x."}},
	};
	auto at = all.find(name);
	return at != all.end() ? at->second : all.at("bright");
}

// Eight bars over a round of chords: a soft bass, broken chords and a melody above them.
std::vector<float> music(const Tone &tone, std::string_view seed)
{
	static const std::vector<std::vector<int>> rounds{{0, 5, 3, 4}, {0, 3, 5, 4}, {0, 4, 5, 3},
													  {5, 3, 0, 4}, {0, 2, 3, 4}, {0, 5, 1, 4}};
	const Style &how = style(tone.instrument);
	Chance chance(seed);
	int key = 55 + chance.below(7);
	double beat = 60.0 / (how.beats + chance.below(8)), length = how.meter * beat; // of a bar
	auto &chords = rounds[static_cast<size_t>(chance.below(static_cast<int>(rounds.size())))];
	std::vector<float> into(static_cast<size_t>(length * 8 * toneRate));
	auto pitch = [&](int step) {
		return key + how.scale[static_cast<size_t>(((step % 7) + 7) % 7)] + 12 * (step >= 0 ? step / 7 : (step - 6) / 7);
	};
	std::vector<int> figure{0, 2, 4, 7, 4, 2};
	for (int i = 0; i < 3; i++)
		std::swap(figure[static_cast<size_t>(chance.below(6))], figure[static_cast<size_t>(chance.below(6))]);
	int melody = 7 + chance.below(5);
	for (int bar = 0; bar < 8; bar++) {
		int chord = chords[static_cast<size_t>(bar % 4)];
		double start = bar * length;
		play(into, "pad", pitch(chord) - 12, start, length + beat / 2, 0.5, chance, true);
		play(into, "pad", pitch(chord + 4) - 12, start, length + beat / 2, 0.25, chance, true);
		for (int eighth = 0; eighth < how.meter * 2; eighth++)
			if (eighth % 2 == 0 || chance.below(3) > 0)
				play(into, how.figure, pitch(chord + figure[static_cast<size_t>(eighth) % figure.size()]),
					 start + eighth * beat / 2, 1.2, eighth == 0 ? 0.3 : 0.2, chance, true);
		for (size_t eighth = 0; eighth < how.drums.size(); eighth++)
			if (char drum = how.drums[eighth]; drum != '.')
				play(into, "drum", drum == 'x' ? 40 : 47, start + static_cast<double>(eighth) * beat / 2, 0.4,
					 eighth == 0 ? 0.6 : 0.35, chance, true);
		for (int note = 0; note < how.notes && bar % 4 != 3; note++) {
			if (note % 2 == 1 && how.notes > 2 && chance.below(3) == 0)
				continue; // it breathes
			melody = std::clamp(melody + chance.below(5) - 2, 6, 14);
			int step = chord + ((melody - chord + 1) / 2) * 2; // on a note of the chord
			play(into, how.lead, pitch(step), start + note * length / how.notes, 0.9 * length / how.notes, 0.16, chance, true);
		}
	}
	return into;
}

} // namespace

std::vector<float> render(const Tone &tone, std::string_view seed)
{
	std::vector<float> into;
	if (tone.notes.empty() && tone.loops) {
		into = music(tone, seed);
	} else {
		Chance chance(seed);
		into.resize(static_cast<size_t>(tone.seconds * toneRate));
		auto notes = tone.notes;
		if (notes.empty())
			notes = {{72 + std::vector{0, 2, 4, 7, 9, 12}[static_cast<size_t>(chance.below(6))]}};
		double step = tone.seconds * (notes.size() > 1 && !tone.loops ? 0.6 : 1) / static_cast<double>(notes.size());
		for (size_t i = 0; i < notes.size(); i++)
			for (int note : notes[i])
				play(into, tone.instrument, note, static_cast<double>(i) * step, tone.seconds - static_cast<double>(i) * step,
					 0.6 / std::sqrt(static_cast<double>(notes[i].size())), chance, tone.loops);
	}
	float loudest = 0.3f;
	for (float sample : into)
		loudest = std::max(loudest, std::abs(sample));
	for (float &sample : into)
		sample *= 0.3f / loudest;
	return into;
}

Tones::Tones()
{
	for (auto &folder : files().searchPaths())
		for (auto &entry : files().listAll(folder + "sound"))
			if (entry.name.ends_with(".tones"))
				add(entry.name, files().read(folder + "sound/" + entry.name));
}

// pattern[,pattern] seconds|loop instrument notes...: a note is a number, a chord "60+64+67"
void Tones::add(std::string_view file, std::string_view text)
{
	auto report = [&](int line, const std::string &problem) {
		log(std::string(file) + ":" + std::to_string(line) + ": " + problem);
	};
	for (auto &line : readLines(text, report)) {
		auto &words = line.words;
		Tone tone;
		double seconds = 0;
		auto whole = [](std::string_view from, auto &into) {
			return std::from_chars(from.data(), from.data() + from.size(), into).ptr == from.data() + from.size();
		};
		if (words.size() < 3 || (words[1].text != "loop" && (!whole(words[1].text, seconds) || seconds <= 0 || seconds > 60))) {
			report(line.number, "a tone is \"cue seconds instrument notes\", or \"loop\" instead of the seconds");
			continue;
		}
		tone.loops = words[1].text == "loop";
		tone.seconds = tone.loops ? 4 : seconds;
		tone.instrument = words[2].text;
		for (size_t i = 3; i < words.size(); i++) {
			std::vector<int> chord;
			std::string_view rest = words[i].text;
			while (!rest.empty()) {
				auto end = std::min(rest.find('+'), rest.size());
				int note = 0;
				if (!whole(rest.substr(0, end), note) || note < 12 || note > 120)
					report(line.number, "\"" + std::string(rest.substr(0, end)) + "\" is no note from 12 to 120");
				else
					chord.push_back(note);
				rest.remove_prefix(std::min(end + 1, rest.size()));
			}
			tone.notes.push_back(chord);
		}
		std::string_view names = words[0].text;
		while (!names.empty()) {
			auto end = std::min(names.find(','), names.size());
			tones_.emplace_back(names.substr(0, end), tone);
			names.remove_prefix(std::min(end + 1, names.size()));
		}
	}
	std::stable_sort(tones_.begin(), tones_.end(), [](auto &a, auto &b) { return a.first.size() > b.first.size(); });
}

Tone Tones::find(std::string_view cue, bool isMusic) const
{
	for (auto &[pattern, tone] : tones_)
		if (fitsPattern(cue, pattern) && (!isMusic || tone.loops))
			return tone;
	Tone tone;
	tone.loops = isMusic;
	return tone;
}

} // namespace engine
