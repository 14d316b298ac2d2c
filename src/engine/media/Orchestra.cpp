/*
 * Plays scores through FluidSynth. One Orchestra holds the list of instruments, the settings and a
 * silent synth that owns the soundfont; each Performance gets its own synth, which borrows that
 * font. perform() sets up a channel for each player and finds the first note, then play() hands
 * out samples from a small buffer and has makeStep() refill it whenever it runs empty. Time is
 * counted in steps of 64 frames, and notes begin, swell and end only between steps. Without a
 * soundfont no synth is made, and a performance is silent and, unless it loops, over at once.
 */
#include "engine/media/Orchestra.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Lines.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <list>
#include <map>
#include <numbers>
#include <optional>

// What we use of FluidSynth, declared here: its development package would bring a synthesiser that starts with the desktop, or
// remove libraries that other programs stand on.
extern "C" {
struct fluid_settings_t;
struct fluid_synth_t;
struct fluid_sfont_t;
// With C linkage the linker compares names only, so a signature that differs from the library's
// would go unnoticed here.
fluid_settings_t *new_fluid_settings();
void delete_fluid_settings(fluid_settings_t *);
int fluid_settings_setnum(fluid_settings_t *, const char *name, double value);
int fluid_settings_setint(fluid_settings_t *, const char *name, int value);
int fluid_settings_copystr(fluid_settings_t *, const char *name, char *into, int size);
fluid_synth_t *new_fluid_synth(fluid_settings_t *);
void delete_fluid_synth(fluid_synth_t *);
int fluid_synth_sfload(fluid_synth_t *, const char *file, int resetsPresets);
fluid_sfont_t *fluid_synth_get_sfont_by_id(fluid_synth_t *, int id);
int fluid_synth_add_sfont(fluid_synth_t *, fluid_sfont_t *);
int fluid_synth_remove_sfont(fluid_synth_t *, fluid_sfont_t *);
int fluid_synth_pin_preset(fluid_synth_t *, int font, int bank, int program);
int fluid_synth_unset_program(fluid_synth_t *, int channel);
int fluid_synth_set_channel_type(fluid_synth_t *, int channel, int type);
int fluid_synth_program_select(fluid_synth_t *, int channel, int font, int bank, int program);
int fluid_synth_cc(fluid_synth_t *, int channel, int control, int value);
int fluid_synth_set_gen(fluid_synth_t *, int channel, int generator, float value);
int fluid_synth_noteon(fluid_synth_t *, int channel, int key, int force);
int fluid_synth_noteoff(fluid_synth_t *, int channel, int key);
int fluid_synth_get_active_voice_count(fluid_synth_t *);
int fluid_synth_write_float(fluid_synth_t *, int frames, void *left, int leftAt, int leftStep, void *right, int rightAt,
							int rightStep);
using fluid_log_function_t = void (*)(int level, const char *message, void *data);
fluid_log_function_t fluid_set_log_function(int level, fluid_log_function_t, void *data);
}

namespace engine {

namespace {

// FluidSynth takes the reverb send in tenths of a percent and the attenuation in tenths of a
// decibel.
constexpr int panControl = 10, expressionControl = 11, reverbSend = 16, attenuation = 48; // numbers of MIDI and of soundfonts
constexpr int full = 127;
constexpr int drumBank = 128;
constexpr int channels = 32;

struct Instrument {
	int bank = 0, program = 0;
	bool sings = false;
	std::optional<int> key; // of a drum
};

// Lines that don't fit are reported and left out, and the rest still count. If a name comes twice,
// the later line wins.
std::map<std::string, Instrument> readInstruments()
{
	const std::string file = "sound/instruments.txt";
	std::map<std::string, Instrument> all;
	auto report = [&](int line, const std::string &problem) {
		reportTrouble(file + ":" + std::to_string(line) + ": " + problem);
	};
	for (auto &line : readLines(files().read(file), report)) {
		Instrument one;
		auto number = [](std::string_view from, int &into) {
			// Right only if the number takes up the whole text: "12" passes, "12x" doesn't.
			return std::from_chars(from.data(), from.data() + from.size(), into).ptr == from.data() + from.size();
		};
		auto &words = line.words;
		std::string place = words.size() > 1 ? words[1].text : "";
		// Without a colon this is the length of the text, which makes the line wrong before any
		// number is read.
		auto colon = std::min(place.find(':'), place.size());
		bool isRight =
			colon < place.size() && number(place.substr(0, colon), one.bank) && number(place.substr(colon + 1), one.program);
		for (size_t i = 2; i < words.size(); i++)
			if (int key = 0; words[i].text == "sings")
				one.sings = true;
			else if (number(words[i].text, key))
				one.key = key;
			else
				isRight = false;
		if (isRight)
			all[words[0].text] = one;
		else
			report(line.number, "an instrument is \"name bank:program\", then \"sings\" or a drum's key");
	}
	return all;
}

// The one that all music was mixed with; else whatever the machine has.
std::string findSoundfont(fluid_settings_t *settings)
{
	namespace fs = std::filesystem;
	// With an error code, the filesystem calls report a missing folder here instead of throwing.
	std::error_code error;
	std::string ours = "/usr/share/sounds/sf3/FluidR3Mono_GM.sf3";
	if (fs::exists(ours, error))
		return ours;
	std::array<char, 1024> named{};
	fluid_settings_copystr(settings, "synth.default-soundfont", named.data(), static_cast<int>(named.size()));
	if (named[0] != 0 && fs::exists(named.data(), error))
		return named.data();
	std::vector<std::string> others;
	for (fs::directory_iterator at("/usr/share/sounds/sf2", error), end; !error && at != end; at.increment(error))
		if (at->path().extension() == ".sf2")
			others.push_back(at->path());
	// A folder is listed in no certain order; taking the smallest path gives the same font each
	// time.
	return others.empty() ? "" : *std::min_element(others.begin(), others.end());
}

} // namespace

struct Orchestra::State {
	std::map<std::string, Instrument> instruments = readInstruments();
	fluid_settings_t *settings = new_fluid_settings();
	fluid_synth_t *keeper = nullptr; // holds the soundfont, plays nothing
	fluid_sfont_t *font = nullptr;
	int fontId = 0;

	State()
	{
		for (int level = 0; level < 5; level++) // its warnings are of no use to players
			fluid_set_log_function(level, nullptr, nullptr);
		// A synth reads its settings when it is made, so all of them are set before the keeper.
		// The performances' synths use the same ones later.
		fluid_settings_setnum(settings, "synth.sample-rate", soundRate);
		fluid_settings_setnum(settings, "synth.gain", 4);
		fluid_settings_setint(settings, "synth.polyphony", 200);
		fluid_settings_setint(settings, "synth.midi-channels", channels);
		// Samples are then loaded only when a preset is chosen or pinned, not with the whole font;
		// this is why keep() pins.
		fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1);
		fluid_settings_setint(settings, "synth.chorus.active", 0);
		fluid_settings_setnum(settings, "synth.reverb.room-size", 0.72);
		fluid_settings_setnum(settings, "synth.reverb.damp", 0.3);
		fluid_settings_setnum(settings, "synth.reverb.width", 0.9);
		fluid_settings_setnum(settings, "synth.reverb.level", 0.8);
		std::string file = findSoundfont(settings);
		keeper = new_fluid_synth(settings);
		// No file and a file that fails to load both end as a negative id, which leaves font null.
		fontId = file.empty() ? -1 : fluid_synth_sfload(keeper, file.c_str(), 0);
		if (fontId >= 0)
			font = fluid_synth_get_sfont_by_id(keeper, fontId);
		else
			reportOnce("soundfont",
					   "There is no soundfont (fluidr3mono-gm-soundfont), so one hears voices and wind, but no music.");
	}
	~State()
	{
		// The synth goes before the settings it was made from.
		delete_fluid_synth(keeper);
		delete_fluid_settings(settings);
	}
	const Instrument &named(const std::string &name) const
	{
		// Who asks for an unknown name gets bank 0, program 0, so the music goes on with that
		// instead of failing.
		static const Instrument unknown;
		auto at = instruments.find(name);
		if (at == instruments.end())
			reportOnce("instrument " + name, "Nobody can play \"" + name + "\": sound/instruments.txt has no such line.");
		return at == instruments.end() ? unknown : at->second;
	}
};

Orchestra::Orchestra() : state_(std::make_unique<State>()) {}
Orchestra::~Orchestra() = default;

bool Orchestra::isThere() const
{
	return state_->font;
}

bool Orchestra::knows(const std::string &instrument) const
{
	return state_->instruments.contains(instrument);
}

bool Orchestra::isDrum(const std::string &instrument) const
{
	// Asks knows() first, as named() would report an unknown name as trouble.
	return knows(instrument) && state_->named(instrument).key;
}

void Orchestra::keep(const std::string &instrument)
{
	// Pinning loads the preset's samples and holds them in the shared font, so that a later
	// performance needn't load them when it starts.
	auto &one = state_->named(instrument);
	if (state_->font)
		fluid_synth_pin_preset(state_->keeper, state_->fontId, one.bank, one.program);
}

// --- playing

// A synth of its own, because one that has played before would sound a little different.
struct Orchestra::Performance::State {
	struct Player {
		bool sings = false;
		std::optional<int> key;
		// In seconds since the performance began, as now() counts them, not since the start of the
		// score.
		double at = 0, seconds = 0; // of his last note
		int expression = full;
	};
	struct Sounding {
		double end;
		// The key that was really struck, which for a drum is the instrument's and not the note's.
		int player, key;
	};
	static constexpr int step = 64; // frames; what happens between two steps happens at the first
	std::shared_ptr<const Score> score;
	fluid_sfont_t *font = nullptr;
	fluid_synth_t *synth = nullptr;
	std::vector<Player> players;
	std::vector<Sounding> sounding;
	size_t next = 0;   // note
	double round = 0;  // when this round began
	// A whole number, so that now() gathers no rounding errors however long the music plays.
	int64_t steps = 0; // that have been played
	std::array<float, size_t{2} * step> made{};
	// Counts as used up at first, so that the first play() makes a step.
	size_t used = made.size();
	float loudness = 1;

	~State()
	{
		if (synth) {
			// The font belongs to the keeper. Deleting a synth also deletes the fonts it still
			// holds, so this one has to be taken out first.
			fluid_synth_remove_sfont(synth, font);
			delete_fluid_synth(synth);
		}
	}
	double now() const { return static_cast<double>(steps) * step / soundRate; }

	void begin(const Score::Note &note, double at)
	{
		auto &player = players[static_cast<size_t>(note.player)];
		int key = player.key.value_or(note.key);
		// The old entry has to go as well, or its end would later silence the new note.
		std::erase_if(sounding, [&](auto &other) { // struck again before it has ended
			if (other.player != note.player || other.key != key)
				return false;
			fluid_synth_noteoff(synth, other.player, other.key);
			return true;
		});
		player.at = at;
		player.seconds = note.seconds;
		// Before the note is struck, so that it doesn't start with the expression of the last one.
		breathe(note.player);
		fluid_synth_noteon(synth, note.player, key, note.force);
		sounding.push_back({at + note.seconds, note.player, key});
	}

	// A long note swells, then fades a little.
	void breathe(int index)
	{
		constexpr double isLong = 0.7, least = 0.78;
		auto &player = players[static_cast<size_t>(index)];
		if (!player.sings)
			return;
		// The root puts the peak a quarter of the way into the note. A long one starts at 99 of
		// 127, reaches full there and falls back to 99; a short one stays at 121 throughout.
		double part = player.seconds < isLong ? 0.5 : std::clamp((now() - player.at) / player.seconds, 0.0, 1.0);
		int expression = static_cast<int>(full * (least + (1 - least) * std::sin(std::numbers::pi * std::sqrt(part))));
		if (expression != player.expression)
			fluid_synth_cc(synth, index, expressionControl, player.expression = expression);
	}

	void makeStep()
	{
		double end = now() + static_cast<double>(step) / soundRate;
		// Ends come before beginnings, so even a note shorter than a step sounds for one step
		// before it is released.
		std::erase_if(sounding, [&](auto &note) {
			if (note.end >= end)
				return false;
			fluid_synth_noteoff(synth, note.player, note.key);
			return true;
		});
		while (true) {
			// When a looping score runs out, its next round starts within the same step if it is
			// due: with a score of 10 seconds, round goes from 0 to 10 and the notes' times count
			// from there. Otherwise next stays at the end, which hasEnded() looks for.
			if (next == score->notes.size()) {
				if (!score->loops || score->notes.empty() || round + score->seconds >= end)
					break;
				round += score->seconds;
				next = 0;
			}
			auto &note = score->notes[next];
			if (round + note.at >= end)
				break;
			begin(note, round + note.at);
			next++;
		}
		// Every 1024 frames is often enough for a swell.
		if (steps % 16 == 0)
			for (size_t i = 0; i < players.size(); i++)
				breathe(static_cast<int>(i));
		// Left goes to the even places and right to the odd ones, both in the same buffer.
		fluid_synth_write_float(synth, step, made.data(), 0, 2, made.data(), 1, 2);
		for (float &sample : made)
			sample *= loudness;
		used = 0;
		steps++;
	}
};

Orchestra::Performance::Performance() : state_(std::make_unique<State>()) {}
Orchestra::Performance::~Performance() = default;

std::unique_ptr<Orchestra::Performance> Orchestra::perform(std::shared_ptr<const Score> score, double from)
{
	std::unique_ptr<Performance> performance(new Performance);
	auto &state = *performance->state_;
	state.score = std::move(score);
	// Shifts the score so that the performance starts at zero: from 12, a note at 12.5 begins
	// after half a second. Notes that began before are left out, even if they would still sound.
	// The search needs the notes sorted by their time, as makeStep() does.
	state.round = -from;
	auto &notes = state.score->notes;
	state.next = static_cast<size_t>(std::ranges::lower_bound(notes, from, {}, &Score::Note::at) - notes.begin());
	if (!state_->font)
		return performance;
	state.font = state_->font;
	state.synth = new_fluid_synth(state_->settings);
	// From decibels to a factor: -20 becomes 0.1.
	state.loudness = static_cast<float>(std::pow(10, state.score->volume / 20));
	for (int channel = 0; channel < channels; channel++) // else each unpacks a piano, or drums, which takes a second
		fluid_synth_unset_program(state.synth, channel);
	// The font gets an id in this synth, which needn't be the keeper's.
	int font = fluid_synth_add_sfont(state.synth, state.font);
	for (auto &player : state.score->players) {
		auto &instrument = state_->named(player.instrument);
		// A player's channel is his place in the score, and notes name their player by that same
		// number.
		int channel = static_cast<int>(state.players.size());
		state.players.push_back({instrument.sings, instrument.key});
		fluid_synth_set_channel_type(state.synth, channel, instrument.bank == drumBank);
		// If the font lacks the preset, drums fall back to the first kit, and others to the same
		// program in bank 0.
		if (fluid_synth_program_select(state.synth, channel, font, instrument.bank, instrument.program) != 0) // another soundfont
			fluid_synth_program_select(state.synth, channel, font, instrument.bank == drumBank ? drumBank : 0,
									   instrument.bank == drumBank ? 0 : instrument.program);
		constexpr double headroom = 9; // decibels by which a player may be louder than the others
		// Soundfonts can only be turned down, so level 0 already starts 9 decibels lower: level 0
		// gives 90, level 9 and above give 0, and level -3 gives 120.
		fluid_synth_set_gen(state.synth, channel, attenuation, static_cast<float>(10 * std::max(headroom - player.level, 0.0)));
		fluid_synth_set_gen(state.synth, channel, reverbSend, static_cast<float>(500 * state.score->room));
		// From -1, 0 and 1 to 1, 64 and 127.
		fluid_synth_cc(state.synth, channel, panControl,
					   static_cast<int>(std::lround(64 + 63 * std::clamp(player.pan, -1.0, 1.0))));
		// Must match what Player starts with, as breathe() sends only changes.
		fluid_synth_cc(state.synth, channel, expressionControl, full);
	}
	return performance;
}

void Orchestra::Performance::play(float *into, size_t frames)
{
	auto &state = *state_;
	if (!state.synth) {
		std::fill_n(into, frames * 2, 0.0f);
		return;
	}
	// Whatever is left of a step waits for the next call, so any number of frames will do: 100
	// frames take 128 samples of one step and 72 of the next, and 56 remain.
	for (size_t wanted = frames * 2; wanted > 0;) {
		if (state.used == state.made.size())
			state.makeStep();
		size_t count = std::min(wanted, state.made.size() - state.used);
		std::copy_n(state.made.data() + state.used, count, into);
		state.used += count;
		into += count;
		wanted -= count;
	}
}

bool Orchestra::Performance::hasEnded() const
{
	auto &state = *state_;
	if (state.score->loops)
		return false;
	// Released notes still fade for a while, so the synth's voices have to be gone too.
	return !state.synth || (state.next == state.score->notes.size() && state.sounding.empty() &&
							fluid_synth_get_active_voice_count(state.synth) == 0);
}

} // namespace engine
