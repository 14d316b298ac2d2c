/*
 * Turns entries of the table samples/screens into samples and opens them. A key is cut at its
 * first blank, and an entry is taken when its whole key or the part before the blank is asked for.
 * Both all() and of() gather through add(); open() gives an empty pointer for a name that Screens
 * doesn't know.
 */
#include "app/play/Samples.h"

#include "engine/files/Table.h"
#include "engine/layout/Lines.h"

namespace game {

namespace {

// All samples of a screen, or the one that is called so.
void add(std::vector<Sample> &samples, const std::string &called, const Value &given)
{
	bool isGiven = false;
	for (auto [key, arguments] : given.entries()) {
		std::string name = key.toText(), screen = name.substr(0, name.find(' '));
		if (name != called && screen != called)
			continue;
		isGiven = true;
		if (arguments)
			samples.push_back({name, screen, arguments});
	}
	// An entry of false counts as given but adds nothing; just a missing one brings a sample with
	// empty arguments.
	if (!isGiven)
		samples.push_back({called, called, Value::table()});
}

} // namespace

std::vector<Sample> Sample::all()
{
	Value given = readTable("samples/screens");
	std::vector<Sample> samples;
	for (auto &screen : Screens::names())
		add(samples, screen, given);
	return samples;
}

std::vector<Sample> Sample::of(const std::string &screen)
{
	if (size_t comma = screen.find(','); comma != screen.npos) {
		// Takes off one name at a time: "A,B*" gives A's samples, then those that fit B*.
		// Duplicates stay.
		auto first = of(screen.substr(0, comma)), others = of(screen.substr(comma + 1));
		first.insert(first.end(), others.begin(), others.end());
		return first;
	}
	if (screen.find('*') != screen.npos) {
		auto fitting = all();
		std::erase_if(fitting, [&](auto &sample) { return !fitsPattern(sample.screen, screen); });
		return fitting;
	}
	std::vector<Sample> samples;
	add(samples, screen, readTable("samples/screens"));
	return samples;
}

UIMgr::ViewPtr Sample::open(const Value &with) const
{
	auto type = Screens::find(screen);
	return !type ? UIMgr::ViewPtr() : type->isBox ? gUIMgr->showBox(screen, with) : gUIMgr->show(screen, with);
}

} // namespace game
