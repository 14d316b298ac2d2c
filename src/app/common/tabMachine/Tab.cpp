/*
 * Turns the names in a step table into links between its steps. The StepTable constructor takes in
 * its own steps, adds those of a base table, splits each name into a stem with a number or a
 * label, and only then links each entry to its successor and its labelled companions. The links
 * are plain pointers and views into entries_, so that vector must not grow or move once they are
 * taken.
 */
#include "app/common/tabMachine/Tab.h"

#include <charconv>

namespace game {

// Arguments that a step asks for but wasn't given refer to this one, so it has to outlive every
// call.
const Value noValue;

Exception &exceptionOf(const Value &value)
{
	if (auto *exception = value.as<Exception *>())
		return **exception;
	throw std::logic_error("a catch step was called without an exception");
}

namespace {

// The index is cast to StepLabel, so the order must be that of the enum.
constexpr std::string_view labelNames[] = {"update", "updateInterval", "tick", "event", "catch", "final"};

StepLabel labelOf(std::string_view name)
{
	for (size_t i = 0; i < std::size(labelNames); i++)
		if (name == labelNames[i])
			return static_cast<StepLabel>(i);
	return StepLabel::none;
}

// "s12" is s and 12; -1 when no digits end it, or more than anybody counts to
int64_t splitNumber(std::string_view name, std::string_view &stem)
{
	size_t digits = name.size();
	while (digits > 0 && name[digits - 1] >= '0' && name[digits - 1] <= '9')
		digits--;
	stem = name.substr(0, digits);
	int64_t number = -1;
	if (digits < name.size() && std::from_chars(name.data() + digits, name.data() + name.size(), number).ec != std::errc())
		stem = name, number = -1;
	return number;
}

bool isSpelledPlainly(std::string_view name, std::string_view stem, int64_t number)
{
	return name.size() == stem.size() + 1 || name[stem.size()] != '0' || number < 0;
}

} // namespace

StepTable::StepTable(std::initializer_list<Entry> entries, const StepTable *base)
{
	entries_.reserve(entries.size() + (base ? base->entries_.size() : 0));
	for (auto &entry : entries) {
		std::string_view name = entry.name;
		if (name.size() > 1 && name.back() == '_') // a method whose name is a C++ word
			name.remove_suffix(1);
		entries_.emplace_back(name, std::move(entry.step));
	}
	// Own entries win: a step of the base is taken over only when its name isn't there yet.
	if (base)
		for (auto &entry : base->entries_)
			if (!find(entry.name))
				entries_.emplace_back(entry.name, entry.step);

	for (Entry &entry : entries_) {
		if (StepLabel own = labelOf(entry.name); own != StepLabel::none)
			own_[static_cast<size_t>(own)] = &entry.step;
		// For s1_event the stem is s1 and the label event. s_1 has no label after its underscore,
		// so it is split as a number, into s_ and 1.
		size_t underscore = entry.name.rfind('_');
		if (underscore != std::string::npos && underscore > 0)
			entry.label = labelOf(std::string_view(entry.name).substr(underscore + 1));
		if (entry.label != StepLabel::none) {
			entry.stem = std::string_view(entry.name).substr(0, underscore);
			hasLabels_ = true;
		} else {
			entry.number = splitNumber(entry.name, entry.stem);
			entry.isPlain = isSpelledPlainly(entry.name, entry.stem, entry.number);
		}
	}
	for (Entry &entry : entries_) {
		entry.next = successor(entry.name);
		entry.hasLabels = hasLabels_ && labelsOf(entry.name, entry.labels);
	}
}

const StepTable::Entry *StepTable::find(std::string_view name) const
{
	for (const Entry &entry : entries_)
		if (entry.name == name)
			return &entry;
	return nullptr;
}

// A plain s2 wins over s02, wherever they stand in the table; s02 serves only when there is no s2,
// and nothing follows s02 itself.
const StepTable::Entry *StepTable::successor(std::string_view name) const
{
	std::string_view stem;
	int64_t number = splitNumber(name, stem);
	if (!isSpelledPlainly(name, stem, number))
		return nullptr;
	const Entry *odd = nullptr;
	for (const Entry &entry : entries_)
		if (entry.number == (number < 0 ? 1 : number + 1) && entry.stem == stem) {
			if (entry.isPlain)
				return &entry;
			odd = &entry;
		}
	return odd;
}

// Only fills in what it finds and never clears the rest, so the caller passes an empty array.
bool StepTable::labelsOf(std::string_view name, Labels &found) const
{
	bool any = false;
	if (hasLabels_)
		for (const Entry &entry : entries_)
			if (entry.label != StepLabel::none && entry.stem == name) {
				found[static_cast<size_t>(entry.label)] = &entry.step;
				any = true;
			}
	return any;
}

Tab::Tab(std::initializer_list<StepTable::Entry> entries) : table_(std::make_shared<StepTable>(entries)) {}

} // namespace game
