/*
 * Reads a figure from text and turns its poses into a transformation for each bone. Figure::read
 * hands the lines to a Reader, which fills bones, slots and movements; settle then derives tips,
 * key values and slopes, which depend on the whole text. To show a figure, add lays movements on a
 * pose, place turns the pose into transformations, and bend moves points of a picture with them.
 * Channels and shades in a pose are offsets from rest, so 0 changes nothing. Bones are kept
 * parents first, and settle and place lean on that order.
 */
#include "engine/art/Figure.h"

#include "engine/base/Log.h"

#include <charconv>
#include <numbers>

namespace engine {

namespace {

struct Problem {
	std::string text;
};

// The parts are views into text, which has to outlive them. Empty parts are dropped, so several
// blanks in a row count as one.
std::vector<std::string_view> cut(std::string_view text, char at = ' ')
{
	std::vector<std::string_view> parts;
	while (!text.empty()) {
		size_t end = std::min(text.find(at), text.size());
		if (end > 0)
			parts.push_back(text.substr(0, end));
		text.remove_prefix(std::min(end + 1, text.size()));
	}
	return parts;
}

// The whole text must be the number: "12px" throws, and so does "+3", as from_chars takes no plus
// sign.
double number(std::string_view text)
{
	double value = 0;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
	if (error != std::errc() || end != text.data() + text.size())
		throw Problem{"a number is expected, not \"" + std::string(text) + "\""};
	return value;
}

template <class T> int indexOf(const std::vector<T> &all, std::string_view name)
{
	for (size_t i = 0; i < all.size(); i++)
		if (all[i].name == name)
			return int(i);
	return -1;
}

// Smooth curves pass through their keys without going beyond them.
void setSlopes(std::vector<Figure::Key> &keys)
{
	// The first and the last key are left out and keep their slope of 0, so a smooth curve starts
	// and ends level.
	for (size_t i = 1; i + 1 < keys.size(); i++) {
		float before = (keys[i].value - keys[i - 1].value) / std::max(1e-5f, keys[i].time - keys[i - 1].time);
		float after = (keys[i + 1].value - keys[i].value) / std::max(1e-5f, keys[i + 1].time - keys[i].time);
		// The harmonic mean stays near the flatter side: slopes of 2 before and 6 after give 2 * 2
		// * 6 / 8 = 3. Where the curve turns round or is level on one side the slope is 0, or it
		// would swing past the key.
		keys[i].slope = before * after > 0 ? 2 * before * after / (before + after) : 0;
	}
}

// Needs at least one key, in the order of their times. Before the first key its value holds, after
// the last one that one's; in between the way of the earlier key decides how the value gets to the
// later one.
float valueAt(const std::vector<Figure::Key> &keys, float time)
{
	size_t next = 0;
	while (next < keys.size() && keys[next].time <= time)
		next++;
	if (next == 0)
		return keys.front().value;
	const Figure::Key &a = keys[next - 1];
	if (next == keys.size() || a.way == '|')
		return a.value;
	const Figure::Key &b = keys[next];
	float span = b.time - a.time, t = (time - a.time) / span;
	if (a.way == '/')
		return a.value + (b.value - a.value) * t;
	// A cubic Hermite curve. Slopes are per second, so span brings them to the scale of t. From 0
	// to 10 with slopes of 0, t = 0.25 gives 10 * (0.1875 - 0.03125) = 1.5625.
	float t2 = t * t, t3 = t2 * t;
	return a.value * (2 * t3 - 3 * t2 + 1) + a.slope * span * (t3 - 2 * t2 + t) + b.value * (3 * t2 - 2 * t3) +
		   b.slope * span * (t3 - t2);
}

constexpr std::pair<std::string_view, Figure::Channel> channelNames[] = {
	{"x", Figure::x},           {"y", Figure::y},         {"turn", Figure::turn},  {"scalex", Figure::scaleX},
	{"scaley", Figure::scaleY}, {"sizex", Figure::sizeX}, {"sizey", Figure::sizeY}};
constexpr std::pair<std::string_view, Figure::Shade> shadeNames[] = {
	{"alpha", Figure::alpha}, {"red", Figure::red}, {"green", Figure::green}, {"blue", Figure::blue}};

} // namespace

// Keys win over the wave. A wave runs count times through the length, and phase shifts it by parts
// of a turn: 0.25 starts at its full height. With a whole count it ends where it began, so a
// repeated movement joins without a jump.
float Figure::Curve::at(float time, float length) const
{
	if (!keys.empty())
		return valueAt(keys, time);
	return wave * std::sin(2 * std::numbers::pi_v<float> * (count * time / length + phase));
}

// --- reading

struct Figure::Reader {
	Figure &into;
	const std::function<std::shared_ptr<const Figure>(const std::string &)> &like;
	std::string section = {};
	// Numbers of the bones on the way from a root down to the bone read last.
	std::vector<int> parents = {}; // by depth
	Movement *movement = nullptr;
	Movement former = {}; // of the same name, as the other figure has it

	// The number of leading tabs says what a line belongs to: without any it is a heading,
	// otherwise part of the section opened last. In movements one tab names a movement and deeper
	// lines fill it. read has dropped empty lines, so there is at least one word.
	void take(std::string_view line)
	{
		size_t depth = line.find_first_not_of('\t');
		auto words = cut(line.substr(depth));
		if (depth == 0)
			heading(words);
		else if (section == "bones")
			bone(words, depth);
		else if (section == "slots")
			slot(words);
		else if (section == "stance")
			curve(words, nullptr);
		else if (section == "movements")
			depth == 1 ? begin(words) : curve(words, movement);
		else if (section == "names")
			name(words);
		else if (section == "outlines")
			outline(words);
		else
			throw Problem{"this belongs to nothing"};
	}

	void heading(const std::vector<std::string_view> &words)
	{
		section = words[0];
		auto n = [&](size_t i) {
			if (i >= words.size())
				throw Problem{section + " needs more numbers"};
			return number(words[i]);
		};
		if (section == "like") {
			auto base = words.size() > 1 ? like(std::string(words[1])) : nullptr;
			if (!base)
				throw Problem{"there is no such figure to be like"};
			// The copy replaces all that was read so far except the name, so a "like" further down
			// loses what stands above it.
			std::string own = into.name;
			into = *base;
			into.name = own;
		} else if (section == "slots" && words.size() == 2 && words[1] == "anew") { // none of the other figure's
			// Shades and pictures in the movements hold numbers of slots and pictures, so they go
			// together with the lists that these numbers count in. Curves of bones stay.
			into.slots.clear();
			into.pictures.clear();
			into.stance_.slots.clear();
			for (Movement &one : into.movements) {
				one.slots.clear();
				one.pictures.clear();
			}
		} else if (section == "stands") {
			into.origin = {n(1), n(2)};
			into.unit = n(3);
		} else if (section == "box") {
			into.box = {n(1), n(2), n(3) - n(1), n(4) - n(2)};
		} else if (section == "portrait") { // its middle and its size
			// Middle 100 58 and size 92 give the square from 54, 12 with sides of 92.
			into.portrait = {n(1) - n(3) / 2, n(2) - n(3) / 2, n(3), n(3)};
		} else if (section == "mix") {
			into.mix = n(1);
		} else if (section == "skins") {
			into.skins.assign(words.begin() + 1, words.end());
		} else if (section == "look") {
			for (size_t i = 1; i < words.size(); i++) {
				size_t equals = words[i].find('=');
				if (equals == words[i].npos)
					throw Problem{"a look is name=value"};
				into.look.emplace_back(words[i].substr(0, equals), words[i].substr(equals + 1));
			}
		} else if (section != "bones" && section != "slots" && section != "stance" && section != "movements" &&
				   section != "names" && section != "outlines") {
			throw Problem{"nothing is called " + section};
		}
	}

	// "armL 72 112", deeper than what it hangs on; without numbers one that is there already. "padL 72 112 armL 0.5" turns half
	// as far as the arm.
	void bone(const std::vector<std::string_view> &words, size_t depth)
	{
		if (depth > parents.size() + 1)
			throw Problem{"too deep"};
		// Cuts the path back to the ancestors of this depth: its last entry is the parent, and an
		// empty path makes a root.
		parents.resize(depth - 1);
		int known = into.bone(words[0]);
		if (known < 0) {
			// A new bone goes to the end and so behind its parent, which place needs. A known one
			// keeps its place and its parent, whatever depth it has here.
			known = int(into.bones.size());
			into.bones.push_back({std::string(words[0]), parents.empty() ? -1 : parents.back()});
		}
		Bone &made = into.bones[size_t(known)];
		if (words.size() != 1 && words.size() != 3 && words.size() != 5)
			throw Problem{"a bone has a name and two numbers"};
		if (words.size() > 1)
			made.at = {number(words[1]), number(words[2])};
		if (words.size() > 3) {
			made.with = into.bone(words[3]);
			made.part = number(words[4]);
			if (made.with < 0)
				throw Problem{"no bone is called " + std::string(words[3])};
		}
		parents.push_back(known);
	}

	// "cape chest+cape1+cape2 drawing under=armL"
	void slot(const std::vector<std::string_view> &words)
	{
		Slot made{std::string(words[0]), {}, -1};
		if (words.size() < 2)
			throw Problem{"a slot hangs on a bone"};
		for (auto part : cut(words[1], '+')) {
			made.bones.push_back(into.bone(part));
			if (made.bones.back() < 0)
				throw Problem{"no bone is called " + std::string(part)};
		}
		// Without a recipe a slot is drawn by the one that has the slot's name; "none" leaves it
		// empty until a movement shows something.
		std::string recipe = made.name;
		int under = -1;
		for (size_t i = 2; i < words.size(); i++)
			if (words[i].starts_with("under=")) {
				under = into.slot(words[i].substr(6));
				if (under < 0)
					throw Problem{"no slot is called " + std::string(words[i].substr(6))};
			} else {
				recipe = words[i];
			}
		made.picture = recipe == "none" ? -1 : into.pictureNumber(recipe);
		// A known slot is replaced where it stands, and under= has no effect on it. A new one goes
		// in front of all others or right behind the slot that under= names.
		if (int known = into.slot(made.name); known >= 0)
			into.slots[size_t(known)] = made;
		else if (under < 0)
			into.slots.push_back(made);
		else
			insert(made, under);
	}

	// The new slot takes the number at, and all from there on move up by one. Whatever names a
	// slot by number has to follow: with at = 2 a target of 1 stays and 2 becomes 3.
	void insert(const Slot &made, int at)
	{
		into.slots.insert(into.slots.begin() + at, made);
		auto moved = [at](int &slot) { slot += slot >= at; };
		for (Movement &one : into.movements) {
			for (Curve &shade : one.slots)
				moved(shade.target);
			for (auto &picture : one.pictures)
				moved(picture.first);
		}
		// The stance reaches only as far as the text has set values. If it ends before the new
		// slot nothing has to move, and settle fills up the rest with 0.
		if (auto &values = into.stance_.slots; values.size() > size_t(at) * shades)
			values.insert(values.begin() + at * shades, shades, 0);
	}

	// Starts a movement from nothing, even if the base figure has one of that name; the old
	// content waits in former, where "with" can fetch it. The length must be above 0, since waves
	// are divided by it.
	void begin(const std::vector<std::string_view> &words)
	{
		if (words.size() != 2 || number(words[1]) <= 0)
			throw Problem{"a movement has a name and a length in seconds"};
		int known = indexOf(into.movements, words[0]);
		if (known < 0) {
			known = int(into.movements.size());
			into.movements.emplace_back();
		}
		movement = &into.movements[size_t(known)];
		former = std::move(*movement);
		*movement = {
			.name = std::string(words[0]), .length = number(words[1]), .bones = {}, .slots = {}, .pictures = {}, .events = {}};
	}

	// "armL turn 0:0 0.3:-40 0.5:0", "chest y wave 2 0.25", "event 0.4 skillaction1"; in a stance "armL turn 20"
	void curve(const std::vector<std::string_view> &words, Movement *of)
	{
		if (section == "movements" && !of)
			throw Problem{"no movement is named yet"};
		if (of && words[0] == "event" && words.size() == 3) {
			Event event{number(words[1]), std::string(words[2])};
			// upper_bound puts an event behind those of the same time, so they keep the order of
			// the text.
			of->events.insert(
				std::upper_bound(of->events.begin(), of->events.end(), event, [](auto &a, auto &b) { return a.time < b.time; }),
				event);
			return;
		}
		if (of && words[0] == "with" && words.size() == 2) { // all that another movement does
			// The entry of this name in the list is already emptied, hence the look at former
			// first.
			const Movement *other = words[1] == former.name ? &former : into.movement(words[1]);
			if (!other)
				throw Problem{"there is no movement " + std::string(words[1])};
			// The copy takes the place of all lines read for this movement before, so "with"
			// belongs at the top. Keys keep their times; they are not stretched to the new length.
			Movement copy = *other;
			copy.name = of->name;
			copy.length = of->length;
			*of = copy;
			return;
		}
		if (words.size() < 3)
			throw Problem{"who, what and how much are expected"};
		std::string_view what = words[1];
		if (what == "picture")
			return pictures(words, of);
		std::vector<Curve> made;
		auto find = [&](auto &names, int target) {
			for (auto &[word, channel] : names)
				if (word == what || (what == "scale" && word.starts_with("scale")) ||
					(what == "size" && word.starts_with("size")))
					made.push_back({.target = target, .channel = channel, .keys = {}});
		};
		// A bone and a slot may share a name. The second word decides: shades go to the slot, all
		// else to the bone.
		int bone = into.bone(words[0]), slot = into.slot(words[0]);
		bool isShade = std::any_of(std::begin(shadeNames), std::end(shadeNames), [&](auto &s) { return s.first == what; });
		if (isShade && slot >= 0)
			find(shadeNames, slot);
		else if (!isShade && bone >= 0)
			find(channelNames, bone);
		if (made.empty())
			throw Problem{"nothing called " + std::string(words[0]) + " has " + std::string(what)};
		// These are written as factors, with 1 for unchanged, but kept as offsets from it: a scale
		// of 1.2 becomes 0.2.
		bool aboutOne = isShade || what.starts_with("scale") || what.starts_with("size");
		for (Curve &curve : made) {
			fill(curve, words, aboutOne);
			if (of) {
				(isShade ? of->slots : of->bones).push_back(std::move(curve));
			} else {
				// One flat list with a row for each bone or slot: turn of bone 3 is at 3 * 7 + 2 =
				// 23.
				size_t at = size_t(curve.target) * (isShade ? size_t(shades) : size_t(channels)) + size_t(curve.channel);
				auto &values = isShade ? into.stance_.slots : into.stance_.bones;
				values.resize(std::max(values.size(), at + 1));
				values[at] = curve.at(0, 1);
			}
		}
	}

	// Reads a wave as height, phase and count, with 1, 0 and 1 for what is left out, or else a
	// list of keys. "to" in front of the keys marks values that count from the board; settle takes
	// the stance off them once it is complete.
	void fill(Curve &curve, const std::vector<std::string_view> &words, bool aboutOne)
	{
		if (words[2] == "wave") {
			auto n = [&](size_t i, double other) { return float(i < words.size() ? number(words[i]) : other); };
			curve.wave = n(3, 1);
			curve.phase = n(4, 0);
			curve.count = n(5, 1);
			return;
		}
		curve.fromRest = words[2] == "to";
		curve.keys = keys(
			words, [&](std::string_view value) { return value == "~" ? 0 : float(number(value) - aboutOne); },
			2 + curve.fromRest);
		if (curve.keys.empty())
			throw Problem{"a value is missing"};
	}

	// "0.3:-40/" is a value of -40 at 0.3 seconds, from where a straight line goes on. Without a
	// colon the time is 0, so just the first key can do without one. Times have to rise, as
	// valueAt looks for the first key that is later.
	std::vector<Key> keys(const std::vector<std::string_view> &words, const std::function<float(std::string_view)> &read,
						  size_t first = 2)
	{
		std::vector<Key> made;
		for (size_t i = first; i < words.size(); i++) {
			std::string_view word = words[i];
			Key key{};
			if (word.ends_with('/') || word.ends_with('|')) {
				key.way = word.back();
				word.remove_suffix(1);
			}
			size_t colon = word.find(':');
			key.time = colon == word.npos ? 0 : float(number(word.substr(0, colon)));
			key.own = word.ends_with('~');
			// written keeps what the text says. settle works out value from it, also for a figure
			// that took over these keys and has a stance of its own.
			key.written = key.value = read(colon == word.npos ? word : word.substr(colon + 1));
			if (!made.empty() && key.time <= made.back().time)
				throw Problem{"keys stand in the order of their times"};
			made.push_back(key);
		}
		return made;
	}

	void pictures(const std::vector<std::string_view> &words, Movement *of)
	{
		int slot = into.slot(words[0]);
		if (slot < 0)
			throw Problem{"no slot is called " + std::string(words[0])};
		auto made = keys(words, [&](std::string_view recipe) {
			return recipe == "none" ? -1.0f : float(into.pictureNumber(std::string(recipe)));
		});
		if (of)
			of->pictures.emplace_back(slot, std::move(made));
		else
			into.slots[size_t(slot)].picture = int(made[0].value);
	}

	// "hit wound hurt": what is called wound or hurt is the movement hit
	void name(const std::vector<std::string_view> &words)
	{
		for (size_t i = 1; i < words.size(); i++)
			into.names.emplace_back(words[i], words[0]);
	}

	void outline(const std::vector<std::string_view> &words)
	{
		if (words.size() < 8 || words.size() % 2 || into.bone(words[1]) < 0)
			throw Problem{"an outline has a name, a bone and at least three corners"};
		Outline made{into.bone(words[1]), {}};
		for (size_t i = 2; i + 1 < words.size(); i += 2)
			made.corners.push_back({number(words[i]), number(words[i + 1])});
		into.outlines[std::string(words[0])] = made;
	}
};

// Gives a figure even if lines fail: each Problem is reported with the number of its line, and
// reading goes on with the next one.
std::shared_ptr<const Figure> Figure::read(std::string_view name, std::string_view text,
										   const std::function<std::shared_ptr<const Figure>(const std::string &)> &like)
{
	auto made = std::make_shared<Figure>();
	made->name = name;
	Reader reader{*made, like};
	int line = 0;
	for (size_t at = 0; at < text.size();) {
		size_t end = std::min(text.find('\n', at), text.size());
		std::string_view one = text.substr(at, end - at);
		at = end + 1;
		line++;
		one = one.substr(0, one.find("//"));
		one = one.substr(0, one.find_last_not_of(" \t\r") + 1);
		if (one.empty())
			continue;
		try {
			reader.take(one);
		} catch (const Problem &problem) {
			reportTrouble("figure " + made->name + " line " + std::to_string(line) + ": " + problem.text);
		}
	}
	made->settle();
	return made;
}

// The same recipe gets the same number. New ones go to the end, so the numbers given out before
// stay right.
int Figure::pictureNumber(const std::string &recipe)
{
	auto at = std::find(pictures.begin(), pictures.end(), recipe);
	if (at == pictures.end())
		at = pictures.insert(at, recipe);
	return int(at - pictures.begin());
}

// Has to run after the last line. The parts of a figure made like another were settled before, so
// the steps start from what was read and not from earlier results.
void Figure::settle()
{
	if (bones.empty())
		bones.push_back({.name = "root", .at = origin});
	for (size_t i = 0; i < bones.size(); i++) {
		Bone &bone = bones[i];
		// Children stand behind their parent, so the search can start at i. Without a child the
		// bone goes on as far as it came from its parent: a parent at 10, 10 and a bone at 10, 30
		// give a tip at 10, 50.
		auto child =
			std::find_if(bones.begin() + long(i), bones.end(), [&](const Bone &other) { return other.parent == int(i); });
		bone.tip = child != bones.end() ? child->at : bone.parent >= 0 ? bone.at * 2 - bones[size_t(bone.parent)].at : bone.at;
	}
	stance_.bones.resize(bones.size() * channels);
	stance_.slots.resize(slots.size() * shades);
	for (Movement &movement : movements)
		for (Curve &curve : movement.bones) {
			// Curves are added to the stance. With "to", a key written as 50 over a stance of 20
			// becomes 30, so the sum is 50 again; "~" becomes 0, the stance itself. Slopes come
			// last because these steps change the differences between keys.
			float stance = curve.fromRest ? stance_.bones[size_t(curve.target * channels + curve.channel)] : 0;
			for (Key &key : curve.keys)
				key.value = key.own ? 0 : key.written - stance;
			setSlopes(curve.keys);
		}
	for (Movement &movement : movements)
		for (Curve &curve : movement.slots)
			setSlopes(curve.keys);
	stance_.pictures.clear();
	for (auto &slot : slots)
		stance_.pictures.push_back(slot.picture);
}

// --- what it knows

int Figure::bone(std::string_view wanted) const
{
	return indexOf(bones, wanted);
}
// True for the bone itself too, and false for -1. The walk ends because a parent has a smaller
// number than its child.
bool Figure::hangsOn(int bone, std::string_view other) const
{
	while (bone >= 0 && bones[size_t(bone)].name != other)
		bone = bones[size_t(bone)].parent;
	return bone >= 0;
}
int Figure::slot(std::string_view wanted) const
{
	return indexOf(slots, wanted);
}

// A name that leads to no movement is passed over, so an older entry can still answer.
const Figure::Movement *Figure::movement(std::string_view wanted) const
{
	if (int at = indexOf(movements, wanted); at >= 0)
		return &movements[size_t(at)];
	// Its own names stand behind those of the figure that it is like, and any name behind "*", which is for what has none.
	for (std::string_view word : {wanted, std::string_view("*")})
		for (auto known = names.rbegin(); known != names.rend(); ++known)
			if (known->first == word)
				if (int at = indexOf(movements, known->second); at >= 0)
					return &movements[size_t(at)];
	return nullptr;
}

// --- posing

void Figure::Pose::mix(const Pose &to, float part)
{
	// A part of 0.25 from 10 towards 30 gives 15. Pictures can't be mixed and change over at once,
	// whatever the part is.
	for (size_t i = 0; i < std::min(bones.size(), to.bones.size()); i++)
		bones[i] += (to.bones[i] - bones[i]) * part;
	for (size_t i = 0; i < std::min(slots.size(), to.slots.size()); i++)
		slots[i] += (to.slots[i] - slots[i]) * part;
	pictures = to.pictures;
}

void Figure::Pose::add(const Pose &other)
{
	// The other pose needs at least as many entries as this one, which holds for poses of the same
	// figure.
	for (size_t i = 0; i < bones.size(); i++)
		bones[i] += other.bones[i];
	for (size_t i = 0; i < slots.size(); i++)
		slots[i] += other.slots[i];
	for (size_t i = 0; i < pictures.size(); i++)
		if (other.pictures[i] != kept)
			pictures[i] = other.pictures[i];
}

void Figure::clear(Pose &pose) const
{
	pose.bones.assign(bones.size() * channels, 0);
	pose.slots.assign(slots.size() * shades, 0);
	pose.pictures.assign(slots.size(), Pose::kept);
}

// The pose must already have its full size, from clear or as a copy of atRest. Curves on the same
// channel add up, while of several entries for a slot's picture the last one wins. Time is not
// wrapped round: past the end, keys hold their last value.
void Figure::add(const Movement &movement, double time, Pose &to) const
{
	auto t = float(time), length = float(movement.length);
	for (const Curve &curve : movement.bones)
		to.bones[size_t(curve.target * channels + curve.channel)] += curve.at(t, length);
	for (const Curve &curve : movement.slots)
		to.slots[size_t(curve.target * shades + curve.channel)] += curve.at(t, length);
	for (auto &[slot, keys] : movement.pictures) {
		const Key *last = &keys.front();
		for (const Key &key : keys)
			if (key.time <= t)
				last = &key;
		to.pictures[size_t(slot)] = int(last->value);
	}
}

// Goes through the bones once and builds two transformations for each: a frame for the children,
// and the result, which also has the size of the bone's own picture. At rest the result leaves the
// board as it is.
void Figure::place(const Pose &pose, std::vector<Affine> &into) const
{
	thread_local std::vector<Affine> frames; // what children hang on: without the size of what the bone carries
	frames.resize(bones.size());
	into.resize(bones.size());
	for (size_t i = 0; i < bones.size(); i++) {
		const Bone &bone = bones[i];
		const float *v = &pose.bones[i * channels];
		Point at = bone.at;
		const Affine *parent = nullptr;
		if (bone.parent >= 0) {
			auto above = size_t(bone.parent);
			const float *u = &pose.bones[above * channels];
			parent = &frames[above];
			at = at - bones[above].at;
			// Children don't grow with the parent's size but move out with it: a sizeY of 0.5 puts
			// a child that hangs 40 below at 60.
			at = {at.x * (1 + double(u[sizeX])), at.y * (1 + double(u[sizeY]))};
		}
		double turned = double(v[turn]), wide = 1 + double(v[sizeX]), tall = 1 + double(v[sizeY]);
		if (bone.with >= 0) {
			// The other bone's numbers come from the pose, not from its frame, so it may stand
			// anywhere in the list.
			const float *other = &pose.bones[size_t(bone.with) * channels];
			turned += double(other[turn]) * bone.part;
			wide *= 1 + double(other[sizeX]);
			tall *= 1 + double(other[sizeY]);
		}
		double angle = turned * (std::numbers::pi / 180), cos = std::cos(angle), sin = std::sin(angle);
		double sx = 1 + double(v[scaleX]), sy = 1 + double(v[scaleY]);
		Affine own{cos * sx, sin * sx, -sin * sy, cos * sy, at.x + double(v[x]), at.y + double(v[y])};
		frames[i] = parent ? *parent * own : own;
		const Affine &f = frames[i];
		Affine sized{f.a * wide, f.b * wide, f.c * tall, f.d * tall, f.tx, f.ty};
		// Points come in as places on the board, so the bone's own place at rest has to be taken
		// off before the frame applies.
		Point zero = sized({-bone.at.x, -bone.at.y});
		into[i] = {sized.a, sized.b, sized.c, sized.d, zero.x, zero.y};
	}
}

// Writes one number for each bone of the slot, and they add up to 1.
void Figure::weights(const Slot &slot, Point at, float *into) const
{
	if (slot.bones.size() == 1) {
		into[0] = 1;
		return;
	}
	float sum = 0;
	for (size_t i = 0; i < slot.bones.size(); i++) { // the nearer the bone, the more it counts
		const Bone &bone = bones[size_t(slot.bones[i])];
		Point along = bone.tip - bone.at, to = at - bone.at;
		double length = along.x * along.x + along.y * along.y;
		double t = length > 0 ? std::clamp((to.x * along.x + to.y * along.y) / length, 0.0, 1.0) : 0;
		Point off = to - along * t;
		// The 4 keeps the weight finite right on the bone. A point on one bone and 4 away from
		// another gets 1/16 and 1/400, which is about 0.96 and 0.04 after the division by the sum.
		double distance = off.x * off.x + off.y * off.y + 4;
		into[i] = float(1 / (distance * distance));
		sum += into[i];
	}
	for (size_t i = 0; i < slot.bones.size(); i++)
		into[i] /= sum;
}

// The weighted mean of where each bone would take the point. A slot on more than 16 bones doesn't
// bend at all: its points come back unchanged.
Point Figure::bend(const Slot &slot, const std::vector<Affine> &placed, Point at) const
{
	float part[16];
	if (slot.bones.size() > std::size(part))
		return at;
	weights(slot, at, part);
	Point sum;
	for (size_t i = 0; i < slot.bones.size(); i++)
		sum = sum + placed[size_t(slot.bones[i])](at) * double(part[i]);
	return sum;
}

} // namespace engine
