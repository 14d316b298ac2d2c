#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/media/Loudness.h"
#include "engine/media/Wav.h"
#include "music/Lesson.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <vector>

// Plays a piece of music into a file and tells what a teacher would say, for people who write music.

namespace {

constexpr const char *usage =
	R"(music NAME...   plays res/sound/music/NAME.piece into build/music/NAME.wav, draws its notes into NAME.svg, and tells how it is made
music --all     the same with all of them, a line each
)";

std::string wavOf(const std::vector<float> &samples)
{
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
			auto &tune = piece.sections[s].tune;
			bool isTune = std::find(tune.begin(), tune.end(), static_cast<int>(i)) != tune.end();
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
	std::printf("A \"volume\" higher by %.1f makes it -17 LUFS.\n", -17 - lesson.loudness);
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
	bool all = names[0] == "--all";
	if (all) {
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
