#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Value.h"

#include <optional>
#include <vector>

namespace game {

ENUM(gWeekDay, MONDAY = 1, TUESDA, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY, SUNDAY);
ENUM(gConditionType, ITEM = 1, VIP_LEVEL_AND_ACTIVE, VIP_ACTIVE, VIP_LEVEL, CASTLE_LEVEL);

// By a table of functions and constants: the row's result for these arguments, also rounded down; 0 without a row.
Value calcFormula(const Value &prop_formula, const Value &id, const ValueList &arguments = {});
int64_t calcFormulaI(const Value &prop_formula, const Value &id, const ValueList &arguments = {});

} // namespace game

// Rules of the game that the client works out by itself: prices of time and goods, where days and weeks begin, draws.
namespace game::serviceFunctions {

using Time = int64_t; // seconds since 1970

Time systemTime(); // the server's; the device's until it is known
Time deviceTime();

// --- days; where nothing is said of it, of the server's time
Time getTodayZeroHourUTC(std::optional<Time> time = {});     // the midnight before it
Time getTodayRemainTime();                                   // to the next one, in UTC
bool isSameDay(Time time1, std::optional<Time> time2 = {});  // in UTC
Time differDays(Time time1, std::optional<Time> time2 = {}); // how many midnights lie between, in UTC
Time getWeehoursUTC();                                       // the midnight before, on the device whatever the name says
bool isInWeehours();                                         // it is that very second
bool isInSundayWeehours();
Time getCurDate(std::optional<Time> time = {}); // the device's midnight before it; of the device's time
bool isSameYearWeeks(int firstDay, Time time1, std::optional<Time> time2 = {}); // weeks of this year that begin with a gWeekDay

// --- prices in gold
int64_t resConvertToGold(int64_t id, double amount);
enum class TimeOf { building, army, allianceTech, materialFactory };
int64_t timeConvertToGold(double seconds, TimeOf what = TimeOf::building);
int64_t refineryTimeCovertToGold(double seconds);

// --- numbers
int64_t getPermillageValue(int64_t encoded); // 10050 is 50 permille, 20050 a plain 50; 0 and a line for the other kind
int64_t getValue(int64_t encoded);
double getIntPart(double x); // what lacks a millionth is whole

// --- conditions
struct Condition {
	int condKey, condValue;
	bool operator==(const Condition &) const = default;
};
struct Lord {
	int vipLevel = 0, castleLevel = 0;
	bool isVipActive = false;
};
std::optional<Condition> checkCondtion(const std::vector<Condition> &conditions, const Lord &lord); // the first that fails

// --- draws
size_t randomItem(const std::vector<double> &weights); // the place of one, from 1; 0 when none weighs anything

} // namespace game::serviceFunctions
