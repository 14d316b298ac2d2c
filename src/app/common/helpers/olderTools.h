#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/helpers/serviceFunctions.h"
#include "engine/base/Value.h"
#include "engine/files/Codes.h"
#include "engine/node/Node.h"

#include <optional>
#include <vector>

// Kept whole: an agreed set of names, whoever calls them here. Each tool has a newer relative beside it, which new code takes.
namespace game {

// --- shapes; ZadaDIsPointInPolygonAll (geometry.h) knows all shapes, this one but those that bulge outwards
bool VelDIsPointInPolygon(const std::vector<Point> &polygon, Point point);
struct OnCircle {
	double radius = 0, percent = 0;
	std::optional<double> angle = {}; // in degrees; else the percent of a turn
};
Point CoordinatesInCircular(const OnCircle &data); // from the top, clockwise

// --- sums; ZadaDItemUseAllocation (itemAllocation.h) also finds the nearest larger one
// All ways to make up exactly that sum, by the largest things first or by the smallest; no more of them than the limit.
struct OwnedFace {
	int64_t value = 0, owned = 0;
};
using Combinations = std::vector<std::vector<int64_t>>;
Combinations ZadaDBestAllocation_max(int64_t target, std::vector<OwnedFace> faces, std::optional<size_t> limit = {});
Combinations ZadaDBestAllocation_min(int64_t target, std::vector<OwnedFace> faces, std::optional<size_t> limit = {});

// --- versions; versions::compare() in gameFlow/update tells the same without the place
struct VersionJudgement {
	enum Result { SMALLER = -1, EQUAL, BIGGER } result;
	bool needsUpdate; // behind in one of the first two numbers
	int position;     // of the first number that differs, from 1
	bool operator==(const VersionJudgement &) const = default;
};
std::optional<VersionJudgement> ZadaDCompareGameVersion(const std::string &target); // nothing: the two can't be compared

std::string ZadaDGetInAppPlatformName(); // where a phone's player pays

// --- places
enum class adaptationType { TopAndBottom, BottomAndTop, LeftAndRight, RightAndLeft };

void VellChangeSpriteImage(Node &picture, const std::string &frame);
void ZadaDRemoveSpriteFramesWithFile(const std::string &sheet, const std::string &picture = {}); // and its texture

} // namespace game

namespace game::RandomUtil {
int64_t getRandom(int64_t beginNum, int64_t endNum, int64_t scale = 1);          // both may come
std::optional<size_t> getRanomIndexByWeight(const std::vector<double> &weights); // from 1; nothing, and a line, when none weighs
template <class T> std::optional<T> getRanomByWeight(const std::vector<T> &list, const std::vector<double> &weights)
{
	auto place = getRanomIndexByWeight(weights);
	return place && *place <= list.size() ? std::optional(list[*place - 1]) : std::nullopt;
}
void testRandomWeight(); // prints how often each of five comes
} // namespace game::RandomUtil

namespace game::StringUtil {
// Of a schedule: 1 {hour, min, sec}, 2 with weekDay, 3 with day, 4 with month and day before them. Without enough numbers the
// record is empty; nothing for other types.
Value parseTimeStr(int type, std::string_view text);
std::string parseToSignNumber(double num);                                           // "+15", without the fraction
std::string parseToThousandsFormat(double num);                                      // "1,234"
std::string parseToSignThousandsFormat(double num);                                  // "+1,234"
std::string parseToNumberWithUnit(double num, bool isCeil = false, int decimal = 1); // "1.2K"
std::string firstToUpper(std::string text);
} // namespace game::StringUtil

// A second look at dates. All are told in the device's zone, so nothing is added to a moment before.
namespace game::TimeUtil {
constexpr int64_t getTimeZone()
{
	return 0;
}
Date getTimeZoneInfo(std::optional<int64_t> timestamp = {});
std::string getTimeZoneFormat(std::string_view pattern, std::optional<int64_t> timestamp = {});
inline std::string getTimeZoneText(std::optional<int64_t> timestamp = {})
{
	return getTimeZoneFormat("%Y/%m/%d %H:%M:%S", timestamp);
}
struct Duration { // all its days, and what is left of the last one; each with two digits
	std::string year, day, hour, min, sec;
	bool operator==(const Duration &) const = default;
};
Duration parseSecondToDHMS(int64_t seconds);
Duration parseSecondToDHM(int64_t seconds);                 // up to whole minutes, and without seconds
int64_t getRemainTime(int64_t beginTime, int64_t duration); // until then by the server's time, between 0 and the duration
int weekDay(std::optional<int64_t> timestamp = {});         // in UTC; gWeekDay
int getCurrentDay(std::optional<int64_t> timestamp = {});   // of the month, in UTC
std::string parseSecondToHMStr(int64_t seconds, const Value &textID = 550003); // hour and min of the last day
std::string getTimeCheatFormat(int64_t timestamp, bool hasWeek = false);       // for developers
std::string getTimeCheatInterval(int64_t seconds = 0);
} // namespace game::TimeUtil

namespace game::UIUtil {
// Places a node at one of two edges: so far from the second one when both distances fit in the screen, else so far from the
// first.
void adaptationPosition(Node &node, double priority, double second, adaptationType placement = adaptationType::TopAndBottom);
// A hero stands as he does in that building, which is a SystemID: some look the other way there, and stand a little beside.
void HeroSpriteTurn(Node &hero, int heroID, int systemID);
// What was won rises, one thing after another, while the parent stands. ZadaDShowCustomMsgTip (msgTip.h) shows cells.
void playResourceRewardFly(const Ref<Node> &parent, const std::vector<ItemInfo> &resources);
} // namespace game::UIUtil

namespace game::serviceFunctions {
// Calls the function with the server's time, when that time is of the same day, or of another one.
template <class F, class... A> void sameDayDo(Time time, F call, A &&...arguments)
{
	if (isSameDay(time))
		call(systemTime(), std::forward<A>(arguments)...);
}
template <class F, class... A> void notSameDayDo(Time time, F call, A &&...arguments)
{
	if (!isSameDay(time))
		call(systemTime(), std::forward<A>(arguments)...);
}
bool isNilOrZero(const Value &value);
bool isSameButNotNil(const Value &a, const Value &b); // nor 0
bool greaterThan0(const Value &value);                // a number, and no text of one
void setRandomSeed(std::optional<int64_t> seed = {}); // of all that is drawn for looks; without one by the server's time
} // namespace game::serviceFunctions
