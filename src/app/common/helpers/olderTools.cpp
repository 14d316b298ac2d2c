/*
 * Collects small helpers that don't depend on each other: tests on shapes, ways to make up a sum,
 * version comparison, pictures, random draws, texts and dates, placing of nodes and tests of loose
 * values. Most of them compute from their arguments alone or hand over to a newer helper. The
 * random draws share the engine's generator, which setRandomSeed() at the end sets, and the date
 * functions take the system time when they get no timestamp. The texts of time spans all start
 * from parseSecondToDHMS(), so a change there reaches each of them.
 */
#include "app/common/helpers/olderTools.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/helpers/geometry.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/serviceTools.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/update/versions.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Codes.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/widget/ImageView.h"

namespace game {

// --- shapes

bool VelDIsPointInPolygon(const std::vector<Point> &polygon, Point point)
{
	if (polygon.size() < 3)
		return false;
	// The middle between the first and third corner serves as a point known to be inside. If the
	// line from there to the tested point meets a side, the point is outside: in the square from
	// 0, 0 to 10, 10 the middle is 5, 5, and the way to 20, 5 crosses the right side. This relies
	// on the middle lying inside, as it does in a convex shape of four or more corners.
	Point middle = (polygon[0] + polygon[2]) * 0.5;
	for (size_t i = 0; i < polygon.size(); i++)
		if (serviceFunctions::getHitPoint(point, middle, polygon[i], polygon[(i + 1) % polygon.size()]).point)
			return false;
	return true;
}

Point CoordinatesInCircular(const OnCircle &data)
{
	// An angle, in degrees, wins over the percent, which is a share from 0 to 1. Zero lies on the
	// positive y axis and grows towards positive x, hence sine for x and cosine for y: radius 10
	// with 0.25 gives 10, 0.
	double angle = data.angle.value_or(data.percent * 360) * M_PI / 180;
	return {data.radius * std::sin(angle), data.radius * std::cos(angle)};
}

// --- sums

namespace {

// The search keeps its own list of what is open, so that many small things need no deep calls.
Combinations allocations(int64_t target, std::vector<OwnedFace> faces, std::optional<size_t> limit, bool largestFirst)
{
	// Only faces that can take part stay. That all values are positive is what lets the search
	// stop adding as soon as the sum would pass the target.
	std::erase_if(faces, [target](const OwnedFace &face) { return face.value <= 0 || face.owned <= 0 || face.value > target; });
	// The order decides which combinations are found first, and so which ones a limit keeps. For 5
	// from one 5, two 2s and three 1s, a limit of one gives 5 with the largest first, but 1, 1, 1,
	// 2 with the smallest first.
	std::sort(faces.begin(), faces.end(), [largestFirst](const OwnedFace &a, const OwnedFace &b) {
		return largestFirst ? a.value > b.value : a.value < b.value;
	});
	for (size_t i = 1; i < faces.size();) // the same twice is one
		if (faces[i].value == faces[i - 1].value)
			faces.erase(faces.begin() + int64_t(i));
		else
			i++;
	Combinations found;
	std::vector<size_t> chosen; // places of faces, in their order
	int64_t sum = 0;
	// The first face that may still be tried on top of those chosen. Throughout the loop sum is
	// the total of the chosen ones, and owned counts only what is left of each face.
	size_t next = 0;
	auto isFull = [&] { return limit && found.size() >= *limit; };
	while (!isFull()) {
		// Without the test for a positive target, a target of 0 would match before anything is
		// chosen and report an empty combination.
		if (sum == target && target > 0) {
			std::vector<int64_t> values;
			for (size_t face : chosen)
				values.push_back(faces[face].value);
			found.push_back(values);
			// Nothing can be added to a full sum, so this skips all faces and leads to the step
			// back below.
			next = faces.size();
		}
		while (next < faces.size() && (faces[next].owned == 0 || sum + faces[next].value > target))
			next++;
		if (next < faces.size()) {
			// The place stays on this face, so the next round may take it again while some are
			// owned. Faces before it aren't tried any more, which keeps 2, 1 and 1, 2 from both
			// being found.
			chosen.push_back(next);
			faces[next].owned--;
			sum += faces[next].value;
		} else if (chosen.empty()) {
			// Nothing is left to take back, so every way has been tried.
			break;
		} else {
			// Takes back the last piece and goes on with the face after it; without that step the
			// same piece would be chosen again for ever.
			next = chosen.back();
			chosen.pop_back();
			faces[next].owned++;
			sum -= faces[next].value;
			next++;
		}
	}
	return found;
}

} // namespace

Combinations ZadaDBestAllocation_max(int64_t target, std::vector<OwnedFace> faces, std::optional<size_t> limit)
{
	return allocations(target, std::move(faces), limit, true);
}
Combinations ZadaDBestAllocation_min(int64_t target, std::vector<OwnedFace> faces, std::optional<size_t> limit)
{
	return allocations(target, std::move(faces), limit, false);
}

// --- versions

std::optional<VersionJudgement> ZadaDCompareGameVersion(const std::string &target)
{
	std::string own = versions::installed();
	log("GAME_VERSION:" + own + " target_verstion " + target);
	// The percent sign makes the dot a plain one in the split pattern. Both versions need the same
	// number of parts, else there is no judgement: 1.2 isn't compared with 1.2.0.
	auto mine = serviceFunctions::split(own, "%."), wanted = serviceFunctions::split(target, "%.");
	if (target.empty() || mine.size() != wanted.size()) {
		log("the two versions can't be compared");
		return {};
	}
	for (size_t i = 0; i < mine.size(); i++) {
		// Parts are compared as numbers, since as text 10 would come before 9. A part that is no
		// number ends the comparison without a result, but only if no earlier part has already
		// decided it.
		double a = Value(mine[i]).toReal(NAN), b = Value(wanted[i]).toReal(NAN);
		if (std::isnan(a) || std::isnan(b)) {
			log("no version: " + target);
			return {};
		}
		// The first different part decides, and its place is told from 1. The flag is set only
		// when the installed version is behind in one of the first two parts: 1.2.5 against 1.3.0
		// gives SMALLER, true, 2, and against 1.2.9 SMALLER, false, 3.
		if (a != b)
			return VersionJudgement{a < b ? VersionJudgement::SMALLER : VersionJudgement::BIGGER, a < b && i < 2, int(i) + 1};
	}
	return VersionJudgement{VersionJudgement::EQUAL, false, int(mine.size())};
}

std::string ZadaDGetInAppPlatformName()
{
	return device().platform == "android" ? "Google Play Store" : device().platform == "ios" ? "IOS App Store" : "desktop";
}

// --- pictures

void VellChangeSpriteImage(Node &picture, const std::string &frame)
{
	// The node's real type decides how its picture is changed. A node of neither kind stays as it
	// is and leaves only a line in the log.
	if (auto *sprite = dynamic_cast<Sprite *>(&picture))
		sprite->setSpriteFrame(frame, false);
	else if (auto *view = dynamic_cast<ImageView *>(&picture))
		view->loadTexture(frame);
	else
		log("VellChangeSpriteImage: no picture: " + picture.getName());
}

void ZadaDRemoveSpriteFramesWithFile(const std::string &sheet, const std::string &picture)
{
	director().pictures().removeSheet(sheet);
	if (!picture.empty())
		director().pictures().removeTexture(picture);
}

} // namespace game

namespace game {

int64_t RandomUtil::getRandom(int64_t beginNum, int64_t endNum, int64_t scale)
{
	// Both ends can be drawn. The scale makes the draw finer and is divided out again: from 1 to 6
	// with scale 100, a random 0.5 gives 300 of 600, then 3, and so 4. A scale below 1 counts as
	// 1, which also prevents a division by zero.
	int64_t count = endNum - beginNum + 1, drawn = int64_t(randomReal() * double(count * std::max<int64_t>(1, scale)));
	return beginNum + drawn / std::max<int64_t>(1, scale);
}

std::optional<size_t> RandomUtil::getRanomIndexByWeight(const std::vector<double> &weights)
{
	// The drawn place counts from 1, so 0 is free to mean that none could be drawn; it becomes an
	// empty result here.
	if (size_t drawn = serviceFunctions::randomItem(weights))
		return drawn;
	log("compare error, return nil");
	return {};
}

void RandomUtil::testRandomWeight()
{
	constexpr int draws = 10000;
	const std::vector<double> weights{10, 10, 20, 20, 40};
	std::vector<int> counts(weights.size());
	// The weights add up to 100, so the logged shares should come near 0.1, 0.1, 0.2, 0.2 and 0.4.
	for (int i = 0; i < draws; i++)
		counts[serviceFunctions::randomItem(weights) - 1]++;
	for (size_t i = 0; i < counts.size(); i++)
		log(std::string(1, char('A' + i)) + ": count is " + std::to_string(counts[i]) + " ,probability is " +
			Value(double(counts[i]) / draws).toText());
}

Value StringUtil::parseTimeStr(int type, std::string_view text)
{
	static const std::vector<const char *> fields[] = {{"hour", "min", "sec"},
													   {"weekDay", "hour", "min", "sec"},
													   {"day", "hour", "min", "sec"},
													   {"month", "day", "hour", "min", "sec"}};
	if (type < 1 || type > 4)
		return {};
	std::vector<int64_t> numbers;
	// Each run of digits is one number and anything else parts them: "12:30:05" gives 12, 30 and
	// 5. A minus is a separator like the rest, so no number is negative.
	for (size_t i = 0; i < text.size(); i++) {
		bool isDigit = text[i] >= '0' && text[i] <= '9', isFirst = i == 0 || text[i - 1] < '0' || text[i - 1] > '9';
		if (isDigit && isFirst)
			numbers.push_back(0);
		// Digits past the thirteenth are dropped, so that a long run can't overflow.
		if (isDigit && numbers.back() < 1'000'000'000'000)
			numbers.back() = numbers.back() * 10 + (text[i] - '0');
	}
	Value record = Value::table();
	auto &names = fields[type - 1];
	// Fewer numbers than fields leave the table empty rather than half filled, and surplus ones at
	// the end are ignored. A type outside 1 to 4 has already given nothing at all, not a table.
	for (size_t i = 0; i < names.size() && numbers.size() >= names.size(); i++)
		record.set(names[i], numbers[i]);
	return record;
}

std::string StringUtil::parseToSignNumber(double num)
{
	// Only positive numbers are rounded down and signed: 3.7 becomes +3, while zero and negative
	// ones pass unchanged.
	return num > 0 ? "+" + numberText(std::floor(num)) : numberText(num);
}
std::string StringUtil::parseToThousandsFormat(double num)
{
	return ZadaDGetThousandsDivideStr(num);
}
std::string StringUtil::parseToSignThousandsFormat(double num)
{
	return (num > 0 ? "+" : "") + ZadaDGetThousandsDivideStr(num);
}
std::string StringUtil::parseToNumberWithUnit(double num, bool isCeil, int decimal)
{
	return ZadaDConvertNumberWithUnit(num, isCeil, decimal);
}
std::string StringUtil::firstToUpper(std::string text)
{
	// Only a to z are raised; a first letter of more than one byte stays, as changing a single
	// byte would break it.
	if (!text.empty() && text[0] >= 'a' && text[0] <= 'z')
		text[0] = char(text[0] - 'a' + 'A');
	return text;
}

// --- dates

TimeUtil::Duration TimeUtil::parseSecondToDHMS(int64_t seconds)
{
	auto two = [](int64_t number) { return format("%02d", {number}); };
	constexpr int64_t day = 86400;
	// Hours, minutes and seconds are what is left within the larger unit, but days are the full
	// count, with years not taken off: 400 days give 01 and 400. 90061 seconds are 01 day,
	// 01:01:01.
	return {two(seconds / (365 * day)), two(seconds / day), two(seconds / 3600 % 24), two(seconds / 60 % 60), two(seconds % 60)};
}

TimeUtil::Duration TimeUtil::parseSecondToDHM(int64_t seconds)
{
	// Adding 59 rounds up to whole minutes: 60 seconds stay one minute, 61 become two, and 00:00
	// appears only when nothing is left.
	Duration time = parseSecondToDHMS(seconds + 59);
	time.sec.clear();
	return time;
}

int64_t TimeUtil::getRemainTime(int64_t beginTime, int64_t duration)
{
	return std::max<int64_t>(0, std::min(duration, beginTime - serviceFunctions::systemTime()));
}

int TimeUtil::weekDay(std::optional<int64_t> timestamp)
{
	// Moves the start of the week on by one day within 1 to 7: a wday of 2 becomes 1, 7 becomes 6
	// and 1 becomes 7.
	return (dateOf(timestamp.value_or(serviceFunctions::systemTime()), true).wday + 5) % 7 + 1;
}

int TimeUtil::getCurrentDay(std::optional<int64_t> timestamp)
{
	return dateOf(timestamp.value_or(serviceFunctions::systemTime()), true).day;
}

Date TimeUtil::getTimeZoneInfo(std::optional<int64_t> timestamp)
{
	return dateOf(timestamp.value_or(serviceFunctions::systemTime()) + getTimeZone());
}

std::string TimeUtil::getTimeZoneFormat(std::string_view pattern, std::optional<int64_t> timestamp)
{
	return formatDate(pattern, timestamp.value_or(serviceFunctions::systemTime()) + getTimeZone());
}

std::string TimeUtil::parseSecondToHMStr(int64_t seconds, const Value &textID)
{
	Duration time = parseSecondToDHM(seconds);
	// The hours are those within a day, so 25 hours read 01:00; longer spans need the day from
	// elsewhere.
	return i18n(textID, Value::table({{"hour", time.hour}, {"min", time.min}, {"Time", time.hour + ":" + time.min}}));
}

std::string TimeUtil::getTimeCheatFormat(int64_t timestamp, bool hasWeek)
{
	return developer::dateText(timestamp, hasWeek);
}

std::string TimeUtil::getTimeCheatInterval(int64_t seconds)
{
	Duration time = parseSecondToDHMS(seconds);
	return time.day + "天" + time.hour + "时" + time.min + "分" + time.sec + "秒";
}

// --- places

void UIUtil::adaptationPosition(Node &node, double priority, double second, adaptationType placement)
{
	const ScreenMetrics &screen = director().screen();
	Insets inset = screen.insets;
	double width = screen.realSize.width, height = screen.realSize.height;
	// The screen's edges are in world coordinates, so the position is taken there, changed on one
	// axis and brought back into the parent's at the end. Without a parent it is used as it
	// stands.
	Point at = node.getParent() ? node.getParent()->toWorld(node.getPosition()) : node.getPosition();
	bool isUpright = placement == adaptationType::TopAndBottom || placement == adaptationType::BottomAndTop;
	// Both sizes have to fit with something to spare, as an exact fit isn't roomy. With
	// LeftAndRight, 300 and 200, a width of 1000 puts x at 800, and a width of 450 puts it at 300.
	bool isRoomy = priority + second < (isUpright ? height - inset.top - inset.bottom : width);
	switch (placement) {
	case adaptationType::TopAndBottom: at.y = isRoomy ? second + inset.bottom : height - priority - inset.top; break;
	case adaptationType::BottomAndTop: at.y = isRoomy ? height - second + inset.bottom : priority + inset.bottom; break;
	case adaptationType::LeftAndRight: at.x = isRoomy ? width - second : priority; break;
	case adaptationType::RightAndLeft: at.x = isRoomy ? second : width - priority; break;
	}
	node.setPosition(node.getParent() ? node.getParent()->toNode(at) : at);
}

void UIUtil::HeroSpriteTurn(Node &hero, int heroID, int systemID)
{
	Value row = gConfig->getCustomTable("hero_scale")[heroID];
	bool isTurned = false;
	for (const Value &building : row["turnedIn"].items())
		isTurned = isTurned || building == systemID;
	Value move = row[isTurned ? "turnedMove" : "move"];
	hero.setScaleX(isTurned ? -1 : 1);
	// The move is taken off the current position, so a second call shifts the hero again; the
	// position has to be set anew before. The scale above replaces any other horizontal one.
	hero.setPosition(hero.getPosition() - Point{move.at(1).toReal(), move.at(2).toReal()});
}

void UIUtil::playResourceRewardFly(const Ref<Node> &parent, const std::vector<ItemInfo> &resources)
{
	// The flow goes on after this call has returned, so it holds copies of the parent and the
	// list. The pause after each tip keeps them from appearing all at once.
	gUIContext->call("playResourceRewardFly", flow([parent, resources](Context &) -> Flow<> {
						 constexpr double apart = 0.2;
						 for (const ItemInfo &item : resources) {
							 if (!parent)
								 co_return;
							 ZadaDShowFloatTip(i18nt(449100, {{"cost", item.count}}), nullptr,
											   {.icon = ResourceHelper::GetResourceImg(item)});
							 co_await g_t::delay(apart);
						 }
					 }));
}

} // namespace game

namespace game::serviceFunctions {

bool isNilOrZero(const Value &value)
{
	// Text isn't converted, so "0" doesn't count as zero.
	return value.isNothing() || (value.isNumber() && value.toReal() == 0);
}
bool isSameButNotNil(const Value &a, const Value &b)
{
	// Two missing values or two zeros aren't the same here, unlike with a plain comparison.
	return !isNilOrZero(a) && !isNilOrZero(b) && a == b;
}
bool greaterThan0(const Value &value)
{
	return value.isNumber() && value.toReal() > 0;
}

void setRandomSeed(std::optional<int64_t> seed)
{
	std::string time = std::to_string(systemTime());
	std::reverse(time.begin(), time.end()); // its last digits differ from start to start
	// Without a seed, the time 1700000123 is reversed to 3210000071 and gives 321000; one second
	// later it gives 421000. A given seed is cut to 32 bits.
	seedRandom(uint32_t(seed ? *seed : std::stol(time.substr(0, 6))));
}

} // namespace game::serviceFunctions
