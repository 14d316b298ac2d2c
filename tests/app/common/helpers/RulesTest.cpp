#include "app/common/helpers/curves.h"
#include "app/common/helpers/geometry.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/timeTrigger.h"
#include "app/constdef/wholeDefine.h"
#include "engine/base/Log.h"
#include "engine/node/Director.h"

#include <gtest/gtest.h>

using namespace game;
namespace sf = serviceFunctions;

namespace {

// A device in New York, where it is five hours earlier than in UTC, or four in summer. Texts show their id and arguments.
struct RulesTest : testing::Test {
	RulesTest()
	{
		setZone("America/New_York");
		gTimeTrigger = &triggers;
		gTexts = &texts;
		Value all = Value::table();
		for (int id : {320007, 320008, 320009, 320010, 320011})
			all.set(id, " u" + std::to_string(id % 100));
		all.set(450051, "%{minute}m%{sec}s");
		all.set(450052, "%{hour}h%{minute}m");
		all.set(450053, "%{day}d%{hour}h");
		all.set(320001, "%{sec}sec");
		all.set(320004, "%{day}days");
		all.set(320005, "%{time} back");
		all.set(810084, "month%{num}");
		texts.setOriginalData(all);
	}
	~RulesTest() override
	{
		gTimeTrigger = nullptr;
		gTexts = nullptr;
		engine::setLogSink({});
		setZone(nullptr);
	}
	static void setZone(const char *name)
	{
		name ? setenv("TZ", name, 1) : unsetenv("TZ");
		tzset();
	}
	static int64_t utc(int year, int month, int day, int hour = 0, int min = 0, int sec = 0)
	{
		return engine::timeOf({year, month, day, hour, min, sec}, true);
	}

	engine::LogSink quiet = engine::setLogSink([](std::string_view) {});
	engine::Director director;
	int64_t now = utc(2025, 3, 5, 1);
	timeTrigger triggers{engine::Ref<engine::Scheduler>(&director.scheduler()), [this] { return double(now); }};
	TextTable texts;
};

} // namespace

TEST_F(RulesTest, TimesAsTexts)
{
	for (auto [seconds, text] : {std::pair{-5.0, "0m0s"}, {3600, "60m0s"}, {3601, "1h0m"}, {86400, "24h0m"}, {90000, "1d1h"}})
		EXPECT_EQ(ZadaDGetRemainTimeString(seconds), text);
	EXPECT_EQ(ZadaDConvertSecondToString(59), "00:00:59");
	ClockParts parts;
	EXPECT_EQ(ZadaDConvertSecondToString(90061, &parts), "1 u8 01:01:01");
	EXPECT_EQ(std::to_string(parts.d) + parts.h + parts.m + parts.s, "1010101");
	EXPECT_EQ(ZadaDConvertSecondToStringNoDayNoHour(75), "01:15");
	EXPECT_EQ(ZadaDConvertSecondToStringNoDayNoHour(360000), "100:00:00");
	EXPECT_EQ(ZadaDConverSecondToDayAndHours(86400), (DayAndHours{1, 86400, 24}));
	EXPECT_EQ(ZadaDConverSecondToDayAndHours(90000), (DayAndHours{1, 3600, 25}));
	EXPECT_EQ(ZadaDConverSecondToDate(59.5, {.isEnglish = true}), "59.5s");
	EXPECT_EQ(ZadaDConverSecondToDate(7200, {.isEnglish = true, .isPast = true}), "2h ago");
	EXPECT_EQ(ZadaDConverSecondToDate(2 * 86400, {.isPast = true}), "2days back");
	EXPECT_EQ(ZadaDConverSecondToDateByTime(double(now + 9), {}, true), "0sec"); // from a clock that runs ahead
	EXPECT_EQ(GetTimeText(2592000), "1 u7");
	EXPECT_EQ(GetTimeText(-30), "1 u11");
	EXPECT_EQ(ZadaDChatTimeFormat(double(now - 31 * 86400)), "month1");
}

TEST_F(RulesTest, DatesAreTheDevices)
{
	EXPECT_EQ(ZadaDConvertFormatTime(now), "2025-03-04 20:00:00");
	EXPECT_EQ(ZadaDTodayLeftSeconds(), 4 * 3600);
	EXPECT_EQ(ZadaDGetDayPeriod(), gDay::DAY_NIGHT);
	EXPECT_EQ(ZadaDConvertTimeToDate(double(now - 2 * 86400 + 1), {.isEnglish = true}, true), "1d");
	int64_t longAgo = utc(2021, 7, 1, 12);
	EXPECT_EQ(ZadaDConvertTimeToDate(double(longAgo), {}, true), "2021-07-01");
	EXPECT_EQ(ZadaDDateToTime(ZadaDTimeToDate(longAgo)), longAgo);
	now = utc(2025, 3, 9, 5); // this day has 23 hours
	EXPECT_EQ(ZadaDTodayLeftSeconds(), 23 * 3600);
}

TEST_F(RulesTest, DaysAndWeeksOfTheServer)
{
	EXPECT_EQ(sf::getTodayRemainTime(), 23 * 3600);
	EXPECT_TRUE(sf::isSameDay(utc(2025, 3, 5)));
	EXPECT_FALSE(sf::isSameDay(utc(2025, 3, 4, 23)));
	EXPECT_EQ(sf::differDays(utc(2025, 3, 4, 23)), 1);
	EXPECT_EQ(sf::differDays(utc(2025, 3, 5, 12), utc(2025, 3, 3)), 2);
	EXPECT_EQ(sf::getWeehoursUTC(), utc(2025, 3, 4, 5));
	now = utc(2025, 3, 2, 5);
	EXPECT_TRUE(sf::isInSundayWeehours());
	// the 1st of January 2025 was a Wednesday
	EXPECT_FALSE(sf::isSameYearWeeks(gWeekDay::MONDAY, utc(2025, 1, 5, 12), utc(2025, 1, 6, 12)));
	EXPECT_TRUE(sf::isSameYearWeeks(gWeekDay::MONDAY, utc(2025, 1, 6, 12), utc(2025, 1, 12, 12)));
	EXPECT_TRUE(sf::isSameYearWeeks(gWeekDay::WEDNESDAY, utc(2025, 1, 1, 12), utc(2025, 1, 7, 12)));
}

TEST_F(RulesTest, NumbersInALanguageWithOtherMarks)
{
	texts.setOriginalData(Value::table({{"number_marks", ".,"}}));
	EXPECT_EQ(ZadaDGetThousandsDivideStr(-1234567.25), "-1.234.567,25");
	EXPECT_EQ(ZadaDConvertNumberWithUnit(1234), "1,2K");
}

TEST_F(RulesTest, PricesInGold)
{
	for (auto [id, amount, price] :
		 {std::tuple{1002, 1000, 5}, {1004, 100000, 2063}, {1005, 1000000, 55001}, {1027, 10, 5}, {1002, 0, 0}})
		EXPECT_EQ(sf::resConvertToGold(id, amount), price);
	EXPECT_EQ(sf::timeConvertToGold(3600), 150);
	EXPECT_EQ(sf::timeConvertToGold(3600, sf::TimeOf::army), 164);
	EXPECT_EQ(sf::timeConvertToGold(3600, sf::TimeOf::allianceTech), 38);
	EXPECT_EQ(sf::timeConvertToGold(3600, sf::TimeOf::materialFactory), 30);
	EXPECT_EQ(sf::timeConvertToGold(60), 1);
	for (auto [seconds, price] : {std::pair{0, 0}, {1, 1}, {61, 1}, {121, 2}})
		EXPECT_EQ(sf::refineryTimeCovertToGold(seconds), price);
}

TEST_F(RulesTest, TypedValuesConditionsAndDraws)
{
	EXPECT_EQ(sf::getPermillageValue(10050), 50);
	EXPECT_EQ(sf::getValue(10050), 0);
	EXPECT_EQ(sf::getIntPart(2.9999995), 3);
	EXPECT_EQ(sf::getIntPart(-2.5), -3);
	EXPECT_EQ(sf::randomItem({0, 1}), 2u);
	EXPECT_EQ(sf::randomItem({0, 0}), 0u);
	std::array<int, 4> drawn{};
	for (int i = 0; i < 4000; i++)
		drawn[sf::randomItem({1, 0, 3})]++;
	EXPECT_EQ(drawn[0] + drawn[2], 0);
	EXPECT_NEAR(drawn[3], 3000, 200);
	sf::Condition castle{gConditionType::CASTLE_LEVEL, 5}, vip{gConditionType::VIP_LEVEL, 3};
	EXPECT_EQ(sf::checkCondtion({castle, vip}, {.vipLevel = 2, .castleLevel = 5}), vip);
	EXPECT_FALSE(sf::checkCondtion({castle}, {.castleLevel = 5}));
	Value formulas = Value::table({{7, Value::table({{"formula", 7.5}})}});
	EXPECT_EQ(calcFormulaI(formulas, 7, {1, 2}), 7);
	EXPECT_EQ(calcFormulaI(formulas, 8), 0);
}

TEST(NumberTexts, AsPlayersReadThem)
{
	using Case = std::pair<double, const char *>;
	for (auto [number, text] : {Case{999, "999"},
								{1234, "1.2K"},
								{1290, "1.2K"},
								{2000, "2K"},
								{999999, "999.9K"},
								{1e6, "1M"},
								{1.5e12, "1,500B"},
								{-1234, "-1.3K"}})
		EXPECT_EQ(ZadaDConvertNumberWithUnit(number), text);
	EXPECT_EQ(ZadaDConvertNumberWithUnit(1290, true), "1.3K");
	EXPECT_EQ(ZadaDConvertNumberWithUnit(1234567, false, 2), "1.23M");
	for (auto [number, text] : {Case{99999, "99,999"},
								{99999.4, "100K"},
								{123456.2, "123K"},
								{1e8, "100M"},
								{-123456, "-123K"},
								{0.2, "1"},
								{-0.2, "-1"}})
		EXPECT_EQ(ZadaDConvertNumberWithIndentation(number), text);
	EXPECT_EQ(ZadaDGetThousandsDivideStr(-1234567.25), "-1,234,567.25");
	EXPECT_EQ(ZadaDRounding(-2.5), -3);
	EXPECT_EQ(ZadaDRounding(2.45, 1), 2.5);
	EXPECT_EQ(ZadaDIntegerToRoman(1994), "MCMXCIV");
}

TEST(Curves, NoiseIsTheSameEverywhere)
{
	EXPECT_EQ(Noise(0, 0), -0.2817909838631749);
	EXPECT_EQ(Noise(1, 0), -0.2263730512931943);
	EXPECT_EQ(Noise(0, 1), 0.20434398483484983);
	EXPECT_EQ(Noise(-1, 0), 0.9001262886449695);
	EXPECT_DOUBLE_EQ(SmoothedNoise(0, 0), 0.007429826073348522);
	EXPECT_DOUBLE_EQ(PerlinNoise(0, 0, 0.025, 2), 0.007615571725182235);
	EXPECT_NEAR(InterpolatedNoise(0.5, 0), (SmoothedNoise(0, 0) + SmoothedNoise(1, 0)) / 2, 1e-7);
	EXPECT_EQ(CubicInterpolate(0, 1, 2, 3, 0.5), 1.5);
	EXPECT_EQ(ZadaDCalcQuadBezier({0, 0}, {4, 8}, {8, 0}, 0.5), (Point{4, 4}));
	EXPECT_EQ(bin2hex("AB"), "41 42 ");
	EXPECT_EQ(hex2bin("41 42"), "A42");
	EXPECT_EQ(hex2bin(bin2hex(std::string("\0\xff\n", 3))), std::string("\0\xff\n", 3));
}

TEST(Geometry, PointsLinesAndShapes)
{
	std::vector<Point> arrow{{0, 0}, {10, 0}, {5, 4}, {10, 10}, {0, 10}}; // with a notch at its right
	for (Point inside : {Point{1, 1}, {0, 0}, {5, 4}, {5, 0}, {0, 5}, {7.5, 2}, {7, 9}})
		EXPECT_TRUE(ZadaDIsPointInPolygonAll(inside, arrow)) << inside.x << " " << inside.y;
	for (Point outside : {Point{9, 5}, {-1, 0}, {11, 0}, {5, 11}, {6, 4}})
		EXPECT_FALSE(ZadaDIsPointInPolygonAll(outside, arrow)) << outside.x << " " << outside.y;

	Rect box{0, 0, 10, 10};
	EXPECT_TRUE(ZadaDRectIntersectsRect(box, {10, 0, 5, 5}, true));
	EXPECT_FALSE(ZadaDRectIntersectsRect(box, {10, 0, 5, 5}));
	EXPECT_EQ(ZadaDLineIntersectRect({5, -5}, {5, 15}, box), (std::vector<Point>{{5, 0}, {5, 10}}));
	EXPECT_FALSE(ZadaDIsLineOutRect({-5, 5}, {15, 6}, box));
	EXPECT_TRUE(ZadaDIsLineOutRect({-5, 5}, {5, 16}, box));
	EXPECT_EQ(ZadaDGetAngleByPos({1, 1}, {1, 0}), -90);
	EXPECT_EQ(VellGetAngleByVector({0, 0}, {1, 0}, {0, 0}, {0, 1}), 90);
}
