#include "engine/media/Tones.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Lines.h"
#include "engine/media/Loudness.h"
#include "engine/media/Piece.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <numbers>

namespace engine {

namespace {

constexpr double tau = 2 * std::numbers::pi;

// A small generator of our own, so that a voice sounds the same on every machine.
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
	double noise() { return static_cast<double>(next()) / 2147483648.0 - 1; }
	uint32_t state = 2166136261u;
};

struct Partial {
	double ratio, level, decay; // the decay in halvings a second
};

// What no orchestra has: voices and the wind are made of sines and noise.
struct Breath {
	double attack; // seconds; 0: it blows all the time, for what goes round
	std::vector<Partial> partials;
	double noise = 0, noiseDecay = 0;
	double drop = 0; // halves its pitch so often a second
	// Of a voice: the heights, in Hz, that its mouth lets through. Its partials are all the overtones, as loud as these make
	// them.
	std::vector<double> formants;
	double brightness = 0.35; // of its noise: 1 hisses
};

const std::map<std::string, Breath> breaths{
	{"wind", {0.08, {{1, 0.05, 3}}, 0.5, 5}},
	{"breeze", {0, {}, 0.15, 0, 0, {}, 0.06}},
	{"ah", {0.02, {}, 0.1, 9, 0.7, {730, 1090, 2440}}},
	{"oh", {0.03, {}, 0.06, 9, 0.5, {570, 840, 2410}}},
	{"eh", {0.015, {}, 0.1, 12, 0.8, {530, 1840, 2480}}},
	{"ih", {0.015, {}, 0.06, 12, 0.4, {390, 1990, 2550}}},
	{"growl", {0.02, {}, 0.5, 5, 1.4, {320, 720, 1400}}},
};

// What sounds at that pitch. The higher a voice, the smaller the head that it comes out of.
std::vector<Partial> partialsOf(const Breath &with, double pitch)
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

// Adds a note at that frame; what would go beyond the end goes on at the start of what loops.
void breathe(std::vector<float> &into, const Breath &with, int note, double start, double seconds, double level, Chance &chance,
			 bool loops)
{
	double pitch = 440 * std::pow(2, (note - 69) / 12.0), phase = 0, soft = 0;
	const std::vector<Partial> partials = partialsOf(with, pitch);
	auto first = static_cast<size_t>(start * soundRate), count = static_cast<size_t>(seconds * soundRate);
	for (size_t i = 0; i < count; i++) {
		size_t at = first + i;
		if (at >= into.size() / 2) {
			if (!loops)
				return;
			at %= into.size() / 2;
		}
		double t = static_cast<double>(i) / soundRate, value = 0;
		phase += tau * pitch * std::exp2(-with.drop * t) / soundRate;
		for (auto &partial : partials)
			value += partial.level * std::exp2(-partial.decay * t) * std::sin(phase * partial.ratio);
		if (with.noise > 0) {
			soft += with.brightness * (chance.noise() - soft);
			value += with.noise * std::exp2(-with.noiseDecay * t) * soft * 2;
		}
		double edge = with.attack > 0 ? std::min({1.0, t / with.attack, (seconds - t) / 0.02}) : 1; // no clicks
		for (size_t ear = 0; ear < 2; ear++)
			into[2 * at + ear] += static_cast<float>(value * level * edge);
	}
}

// Its notes one after another in the first part of the time; each rings to the end.
void breathe(std::vector<float> &into, const Tone &tone, const Tone::Player &player, Chance &chance)
{
	double step = tone.seconds * (player.words.size() > 1 && !tone.loops ? 0.6 : 1) / static_cast<double>(player.words.size());
	for (size_t i = 0; i < player.words.size(); i++)
		breathe(into, breaths.at(player.instrument), keyOfNote(player.words[i]), static_cast<double>(i) * step,
				tone.seconds - static_cast<double>(i) * step, 0.3 * std::pow(10, player.level / 20), chance, tone.loops);
}

// Who plays an instrument has a bar of music in C, as long as the tone.
std::shared_ptr<const Score> write(const Tone &tone, Chance &chance)
{
	std::string head = "beats 1 at " + std::to_string(60 / tone.seconds) + "\nroom 0.15\n", bars = "section A\n  chords | C\n";
	for (size_t i = 0; i < tone.players.size(); i++) {
		auto &player = tone.players[i];
		if (breaths.contains(player.instrument))
			continue;
		std::string name = "player" + std::to_string(i);
		head += "player " + name + " " + player.instrument + " level=" + std::to_string(player.level) + " root=C5\n";
		bars += "  " + name + " |";
		for (auto &word : player.words)
			bars += " " + word;
		if (player.words.empty())
			bars += " " + std::to_string(1 + chance.next() % 6);
		bars += "\n";
	}
	Score score = readPiece("a sound", head + bars + "play A\n").score;
	score.loops = tone.loops;
	return score.notes.empty() ? nullptr : std::make_shared<Score>(std::move(score));
}

} // namespace

std::vector<float> render(const Tone &tone, std::string_view seed, Orchestra &orchestra)
{
	constexpr double moment = 0.03;   // its echo is made in such pieces...
	constexpr float soft = 1 / 80.0f; // ...until it is softer than that part of the loudest sample
	const double echo = std::min(0.3 + 2 * tone.seconds, 1.2);
	Chance chance(seed);
	auto frames = static_cast<size_t>(tone.seconds * soundRate);
	std::vector<float> samples(frames * 2);
	std::unique_ptr<Orchestra::Performance> performance;
	if (auto score = write(tone, chance)) {
		performance = orchestra.perform(score);
		performance->play(samples.data(), frames);
		if (tone.loops) // the second round begins with the echo of the first
			performance->play(samples.data(), frames);
	}
	for (auto &player : tone.players)
		if (breaths.contains(player.instrument) && !player.words.empty())
			breathe(samples, tone, player, chance);

	float loudest = 0;
	for (float sample : samples)
		loudest = std::max(loudest, std::abs(sample));
	if (performance && !tone.loops) {
		auto step = static_cast<size_t>(moment * soundRate);
		for (float heard = loudest;
			 heard > loudest * soft && samples.size() / 2 < frames + static_cast<size_t>(echo * soundRate);) {
			samples.resize(samples.size() + step * 2);
			auto begin = samples.end() - static_cast<std::ptrdiff_t>(step * 2);
			performance->play(&*begin, step);
			heard = std::abs(*std::max_element(begin, samples.end(), [](float a, float b) { return std::abs(a) < std::abs(b); }));
		}
		size_t fading = std::min(samples.size() / 2, 4 * step);
		for (size_t i = 0; i < fading * 2; i++)
			samples[samples.size() - 1 - i] *= static_cast<float>(i / 2) / static_cast<float>(fading);
	}
	auto gain = static_cast<float>(std::pow(10, (tone.loudness - Loudness(samples, soundRate).loudest()) / 20));
	if (loudest > 0)
		for (float &sample : samples)
			sample *= gain;
	return samples;
}

Tones::Tones()
{
	for (auto &folder : files().searchPaths())
		for (auto &entry : files().listAll(folder + "sound"))
			if (entry.name.ends_with(".tones"))
				add(entry.name, files().read(folder + "sound/" + entry.name));
}

// pattern[,pattern] seconds|loop loudness instrument [level] words... [& instrument ...]; or pattern music piece
void Tones::add(std::string_view file, std::string_view text)
{
	auto report = [&](int line, const std::string &problem) {
		reportTrouble(std::string(file) + ":" + std::to_string(line) + ": " + problem);
	};
	auto isNumber = [](std::string_view from, double &into) {
		return std::from_chars(from.data(), from.data() + from.size(), into).ptr == from.data() + from.size();
	};
	for (auto &line : readLines(text, report)) {
		auto &words = line.words;
		Tone tone;
		auto word = [&](size_t i) { return i < words.size() ? std::string_view(words[i].text) : std::string_view(); };
		if (word(1) == "music" && words.size() == 3) {
			tone.piece = word(2);
			tone.loops = true;
		} else {
			tone.loops = word(1) == "loop";
			tone.seconds = 4;
			if (words.size() < 4 || !(tone.loops || isNumber(word(1), tone.seconds)) || tone.seconds <= 0 || tone.seconds > 60 ||
				!isNumber(word(2), tone.loudness)) {
				report(line.number, "a tone is \"cue seconds loudness instrument notes\", or \"loop\" instead of the seconds");
				continue;
			}
			tone.players.clear();
			for (size_t i = 3; i < words.size(); i++) {
				Tone::Player player{std::string(word(i))};
				if (isNumber(word(i + 1), player.level) && !word(i + 1).empty() && player.level <= 0)
					i++;
				else
					player.level = 0;
				for (i++; i < words.size() && word(i) != "&"; i++)
					player.words.emplace_back(word(i));
				tone.players.push_back(player);
			}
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
		if (fitsPattern(cue, pattern) && (!isMusic || !tone.piece.empty()))
			return tone;
	Tone tone;
	tone.loops = isMusic;
	tone.piece = isMusic ? "city" : "";
	return tone;
}

std::shared_ptr<const Score> Tones::music(std::string_view label) const
{
	std::string file = "sound/music/" + find(label, true).piece + ".piece";
	return std::make_shared<Score>(readPiece(file, files().read(file)).score);
}

std::set<std::string> Tones::instruments() const
{
	std::set<std::string> instruments;
	for (auto &[pattern, tone] : tones_)
		if (tone.piece.empty())
			for (auto &player : tone.players)
				instruments.insert(player.instrument);
	return instruments;
}

} // namespace engine
