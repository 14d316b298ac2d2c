#pragma once

#include "server/Lord.h"
#include "server/PlayerEnum.h"

#include <functional>

// In what heroes grow beside their levels, and how far. The server goes by it, and the client, which offers a step before it is
// taken, foresees by the same rules.
namespace server {

// How far heroes of a rarity grow: a row of "hero_levelimit". Without one they have nothing.
class HeroLimits {
public:
	explicit HeroLimits(Value row) : row_(std::move(row)) {}
	std::vector<int> qualities() const; // the lowest first
	int highestQuality() const;
	int qualityAt(int level) const; // that a hero of this level has at least
	int levelAt(int quality) const; // the highest level at it; 0: there is no such quality
	int skillAt(int quality) const; // the skill's highest level at it
	int highestSkill() const { return skillAt(highestQuality()); }
	int breaks() const { return row_["breakMax"].toInt(); }
	int highestTalent() const { return row_["talentMax"].toInt(); }

private:
	Value row_;
};

struct HeroStep {
	int level = 0;          // that it reaches; 0: the last one has been taken
	std::string first = {}; // the error that says what he needs first; "": he may take it
	Value needRes = {};     // what it costs: [type, id, count]...
};

class World;
using TableOf = std::function<Value(const char *name)>; // of res/tables/server, its rows by id
TableOf tablesOf(const World &world);

HeroLimits limitsOf(const Hero &hero, const TableOf &table);
int soundQuality(const Hero &hero, const TableOf &table); // his own, but no less than his template and his level say
constexpr int breakthroughs = 56;                         // the system that must be open before limits are broken
// What he would rise by next, of a HeroGrowthEnum; for a lord who has that system.
HeroStep nextStep(const Hero &hero, int kind, const TableOf &table);
int Hero::*levelOf(int kind); // where he has it; null for an unknown kind

int rivalQuality(int level); // of a generated lord's hero, whom nobody trains by these steps

} // namespace server
