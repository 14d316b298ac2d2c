/*
 * Helpers for a row of battle units kept as 1-based places, where a place may be empty. A row is a
 * vector of view references, so place 1 lies at vector index 0 and an empty place holds null. The
 * lookups answer null instead of failing, and the change of places builds on them.
 */
#pragma once

#include "app/game/battleView/units/BattleChar.h"
#include "engine/base/Faults.h"

// What the heroes' row and the enemies' formation do alike.
namespace game {

inline BattleUnitData unitDataOf(const Value &entry, const char *side, int index, int wave = 1)
{
	return {.battleSide = side,
			.unitDataType = entry["unitDataType"].toInt(),
			.avatarID = entry["avatarID"].toInt(),
			.heroID = entry["heroID"].toInt(),
			.index = index,
			.waveRound = wave,
			.hero = entry["hero"]};
}

template <class T> using Units = std::vector<ViewRef<T>>;

template <class T> ViewRef<T> unitAt(const Units<T> &units, int index)
{
	// Place 0, a negative place and one past the end give null; with three units, 3 is the last
	// that can give a unit.
	return index < 1 || index > static_cast<int>(units.size()) ? nullptr : units[static_cast<size_t>(index) - 1];
}

template <class T> ViewRef<T> unitByID(const Units<T> &units, int uniqueID)
{
	for (auto &unit : units)
		if (unit && unit->uniqueID == uniqueID)
			return unit;
	return nullptr;
}

template <class T> Units<T> livingOf(Units<T> units)
{
	// The row came by value, so the caller's places stay as they are.
	std::erase_if(units, [](auto &unit) { return !unit || unit->isDead; });
	return units;
}

// Flat pairs of places, old and new, all read from the row as it was.
template <class T> Tab tabChangePlaces(Units<T> &units, const Value &changeList, std::function<void(T &unit, int to)> place)
{
	return Tab{{"s1", [&units, changeList, place = std::move(place)](Context &c) {
					// With {1, 2, 2, 1} the second pair must still find the old unit of place 2,
					// which the first pair has just overwritten in units.
					Units<T> before = units;
					if (changeList.size() % 2)
						return reportFault("a change of places of units needs pairs, old and new: " + changeList.dump());
					for (int64_t i = 1; i < static_cast<int64_t>(changeList.size()); i += 2) {
						int from = changeList.at(i).toInt(), to = changeList.at(i + 1).toInt();
						auto unit = unitAt(before, from);
						// An empty or outside place at either end skips the pair, which also keeps
						// the write below in range.
						if (!unit || !unitAt(before, to))
							continue;
						units[static_cast<size_t>(to) - 1] = unit;
						unit->index = to;
						place(*unit, to);
					}
					c.call("s2", g_t::delay(0.3));
				}}};
}

} // namespace game
