/*
 * Takes names from the command line and turns each into files plus a printed report. For a piece,
 * the score is first recorded into samples, and these same samples go into the WAV and into the
 * analysis, so the printed numbers describe what was written. With --sounds, cues go a similar way
 * through tones and rendering, and are also measured behind a simulated small speaker. Samples are
 * interleaved, left and right in turn, which the filter and the length calculation rely on.
 */
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Table.h"
#include "engine/media/Loudness.h"
#include "engine/media/Tones.h"
#include "engine/media/Wav.h"
#include "music/Lesson.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <vector>

// Plays a piece of music into a file and tells what a teacher would say, for people who write music.

namespace {

constexpr const char *usage =
	R"(music NAME...   plays res/sound/music/NAME.piece into build/music/NAME.wav, draws its notes into NAME.svg, and tells how it is made
music --all     the same with all of them, a line each
music --sounds [CUE...]  makes these sounds, or all that the tables name, into build/music/sounds, and tells how they are made
)";

std::string wavOf(const std::vector<float> &samples)
{
	// Clamping comes before the scaling, as a float beyond full scale wouldn't fit 16 bits: 1.5
	// becomes 32767, and -1 becomes -32767.
	std::vector<int16_t> whole(samples.size());
	std::transform(samples.begin(), samples.end(), whole.begin(),
				   [](float one) { return static_cast<int16_t>(std::lround(32767 * std::clamp(one, -1.0f, 1.0f))); });
	return engine::writeWav(whole, engine::soundRate);
}

void tellRow(const std::string &name, const music::Lesson &lesson)
{
	std::printf(
		"%-13s %5.0f s %3d players  in chord %3.0f %%  clashes %2d  steps %2.0f %%  %s-%s  parallels %2d  followed %2.0f %%  "
		"%5.1f LUFS  range %4.1f  peak %4.2f  sides %4.1f dB",
		name.c_str(), lesson.seconds, lesson.players, lesson.inChord, lesson.clashes, lesson.steps,
		engine::noteOfKey(lesson.lowest).c_str(), engine::noteOfKey(lesson.highest).c_str(), lesson.parallels, lesson.followed,
		lesson.loudness, lesson.range, lesson.peak, lesson.width);
	// Starts above what a section is expected to reach; a piece without sections is therefore
	// shown with +100.0.
	double least = 100;
	for (auto &section : lesson.sections)
		least = std::min(least, section.tune);
	std::printf("  tune above the others by %+.1f dB at least\n", least);
}

void tellAll(const engine::Piece &piece, const music::Lesson &lesson)
{
	std::printf("\nLoudness by section (LUFS; * carries the tune)\n%-14s", "");
	for (auto &section : lesson.sections)
		std::printf("%8s", section.name.c_str());
	for (size_t i = 0; i < piece.score.players.size(); i++) {
		std::printf("\n%-14s", piece.score.players[i].name.c_str());
		for (size_t s = 0; s < lesson.sections.size(); s++) {
			// The index s counts the piece's sections as well as the lesson's, and i the players
			// of both, so the lesson must have been made from this very piece.
			auto &tune = piece.sections[s].tune;
			bool isTune = std::find(tune.begin(), tune.end(), static_cast<int>(i)) != tune.end();
			// Both branches print eight characters, as wide as the section names above them, or
			// the columns would shift.
			if (double loud = lesson.sections[s].players[i]; loud > -45) // else only an echo
				std::printf("%7.1f%c", loud, isTune ? '*' : ' ');
			else
				std::printf("%7s ", ".");
		}
	}
	std::printf("\n%-14s", "tune - others");
	for (auto &section : lesson.sections)
		std::printf("%+7.1f ", section.tune);
	std::printf("\n\n");
	for (auto &line : lesson.where)
		std::printf("  %s\n", line.c_str());
	// A piece at -20.5 LUFS gets 3.5 here; one louder than -17 gets a negative number.
	std::printf("A \"volume\" higher by %.1f makes it -17 LUFS.\n", -17 - lesson.loudness);
}

// Cues as the game asks for them, those with labels as "cue_label".
std::vector<std::string> allSounds()
{
	std::vector<std::string> names;
	for (auto [sheet, row] : engine::readTable("tables/client/sound_config").entries())
		for (const engine::Value &cue : row["cueList"].items()) {
			std::string name = cue["name"].toText();
			if (row["musicType"].toInt() == 0 || name.ends_with('*'))
				continue;
			// A cue "a" with labels x and y gives a_x and a_y, but no plain "a".
			if (!cue["labels"])
				names.push_back(name);
			for (const engine::Value &label : cue["labels"].items())
				names.push_back(name + "_" + label.toText());
		}
	// These names are added after those of the cues, and only if they aren't in the list yet.
	for (auto [category, sounds] : engine::readTable("tables/custom/soundDataList").entries())
		for (auto [key, name] : sounds.entries())
			if (!name.toText().empty() && std::find(names.begin(), names.end(), name.toText()) == names.end())
				names.push_back(name.toText());
	return names;
}

// What a phone's or laptop's speaker leaves of it.
std::vector<float> onSmallSpeakers(std::vector<float> samples)
{
	constexpr double lowest = 250;
	// The factor of a first-order high-pass filter: at 48000 samples a second it would be about
	// 0.968. Three passes make it fall by about 18 dB an octave, and take about 9 dB at 250 Hz
	// itself.
	double keep = 1 / (1 + 2 * std::numbers::pi * lowest / engine::soundRate);
	for (int steepness = 0; steepness < 3; steepness++)
		for (size_t ear = 0; ear < 2; ear++) {
			// Each ear and each pass starts from silence, so nothing leaks from one ear into the
			// other.
			double before = 0, out = 0;
			for (size_t i = ear; i < samples.size(); i += 2) {
				out = keep * (out + samples[i] - before);
				// Must be kept before the sample is overwritten: the next step needs the input,
				// not the filtered value.
				before = samples[i];
				samples[i] = static_cast<float>(out);
			}
		}
	return samples;
}

void tellSounds(engine::FileUtils &files, std::vector<std::string> names)
{
	engine::Orchestra orchestra;
	engine::Tones tones;
	std::printf("%-36s %7s %7s %6s %6s %14s  played on\n", "cue", "seconds", "ends at", "LUFS", "peak", "small speakers");
	for (auto &name : names.empty() ? allSounds() : names) {
		auto tone = tones.find(name, false);
		auto samples = engine::render(tone, name, orchestra);
		files.write("sounds/" + name + ".wav", wavOf(samples));
		// Measured before wavOf clamps, so a peak above 1 means that the file has been cut off
		// there.
		float peak = 0;
		for (float sample : samples)
			peak = std::max(peak, std::abs(sample));
		double loud = engine::Loudness(samples, engine::soundRate).loudest();
		// Printed as the difference to the full sound: -20 LUFS that shrink to -32 are shown as
		// -12.0.
		double small = engine::Loudness(onSmallSpeakers(samples), engine::soundRate).loudest();
		std::printf("%-36s %7.2f %7.2f %6.1f %6.2f %+14.1f ", name.c_str(), tone.seconds,
					static_cast<double>(samples.size()) / 2 / engine::soundRate, loud, peak, small - loud);
		for (auto &player : tone.players) {
			std::printf(" %s", player.instrument.c_str());
			for (auto &word : player.words)
				std::printf(" %s", word.c_str());
		}
		std::printf("\n");
	}
}

} // namespace

int main(int count, char **arguments)
{
	std::vector<std::string> names(arguments + 1, arguments + count);
	if (names.empty()) {
		std::printf("%s", usage);
		return 2;
	}
	engine::FileUtils files("build/music/");
	// Counts only as the first argument; all that follow are cues.
	if (names[0] == "--sounds") {
		tellSounds(files, {names.begin() + 1, names.end()});
		return 0;
	}
	bool all = names[0] == "--all";
	if (all) {
		// Names given after --all are dropped.
		names.clear();
		for (auto &entry : files.list("sound/music"))
			if (entry.name.ends_with(".piece"))
				names.push_back(entry.name.substr(0, entry.name.size() - 6));
	}
	engine::Orchestra orchestra;
	for (auto &name : names) {
		std::string file = "sound/music/" + name + ".piece";
		if (!files.isFileExist(file)) {
			std::printf("There is no res/%s\n", file.c_str());
			// Stops at the first missing piece; those named before it have already been written
			// and told.
			return 1;
		}
		auto piece = engine::readPiece(file, files.read(file));
		auto samples = music::record(piece.score, orchestra);
		files.write(name + ".wav", wavOf(samples));
		files.write(name + ".svg", music::draw(piece));
		auto lesson = music::look(piece, orchestra, samples);
		tellRow(name, lesson);
		if (!all)
			tellAll(piece, lesson);
	}
	return 0;
}
