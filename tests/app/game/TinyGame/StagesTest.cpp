/*
 * Plays the stages of the line game through StagePlayer, without a screen, and checks how long the
 * characters stay unhurt. Each numbered stage is tried with its line from the list and with hardly
 * any line; two further tests try a straight line over one pit, and the guide's own lines drawn
 * slightly off. Seeds stand for different runs, so a failure names its seed and what did the harm.
 */
#include "app/game/TinyGame/StagePlayer.h"
#include "engine/files/Table.h"

#include <gtest/gtest.h>

using engine::Point;

// A line for each stage with which nobody is hurt, whatever the wasps do.
static const std::vector<Point> solutions[] = {
	{{-232, -183}, {-173, -215}, {10, -186}, {237, -174}},
	{{-242, -133}, {4, -128}, {202, -133}},
	{{-210, -132}, {90, -141}, {90, -147}},
	{{-232, -183}, {-173, -215}, {10, -186}, {237, -174}},
	{{-91, -339}, {-91, -154}, {163, -163}, {163, -247}},
	{{-309, -136}, {-200, -97}, {-139, -110}, {-139, -308}},
	{{-283, -161}, {-167, -136}, {-167, -198}, {-162, -138}, {43, -138}, {48, -193}, {48, -142}, {156, -152}},
	{{-92, -7}, {-24, -16}, {-24, -82}, {-19, -3}, {138, -3}, {143, -57}, {143, -3}, {219, -33}},
	{{-300, -394}, {-24, -40}, {24, -40}, {300, -394}},
	{{-8, -105},
	 {-5, -61},
	 {-26, -20},
	 {-65, 9},
	 {-116, 21},
	 {-168, 12},
	 {-210, -15},
	 {-233, -54},
	 {-234, -99},
	 {-212, -139},
	 {-171, -167},
	 {-119, -177},
	 {-68, -167}},
	{{-81, -205},
	 {-43, -229},
	 {4, -236},
	 {50, -226},
	 {87, -200},
	 {107, -162},
	 {108, -120},
	 {88, -83},
	 {53, -55},
	 {7, -44},
	 {-40, -50},
	 {-79, -73},
	 {-104, -109}},
	{{-91, -246}, {-46, -191}, {94, -269}, {94, -408}},
	{{-80, -212}, {-80, -28}},
	{{-206, -201}, {-137, -215}, {-137, -230}, {-132, -203}, {54, -203}, {59, -228}, {59, -216}, {118, -210}},
	{{-60, -392}, {-60, 52}},
	{{-115, -143}, {-115, 30}, {115, 30}, {115, -143}},
	{{-241, -130},
	 {-201, -155},
	 {-153, -165},
	 {-104, -157},
	 {-62, -134},
	 {-36, -98},
	 {-27, -56},
	 {-39, -15},
	 {-69, 19},
	 {-113, 40},
	 {-162, 44},
	 {-209, 32},
	 {-247, 4}},
	{{-155, 100}, {-68, 100}, {-68, 30}, {-8, 30}, {-8, 100}, {55, 100}},
	{{-205, 100}, {-77, 100}, {-77, 45}, {77, 45}, {77, 100}, {205, 100}},
	{{-125, -58}, {-125, -242}, {-125, -190}, {-65, -190}, {-65, -230}, {-60, -190}, {312, -190}},
};

// StagePlayer reads its stage through engine::files() as soon as it is constructed, so the
// FileUtils is made before the player.
struct StagesTest : testing::TestWithParam<int> {
	engine::FileUtils files;
};

TEST_P(StagesTest, CanBeWonAndIsLostWithoutALine)
{
	engine::Value row = engine::readTable("tables/server/dog_section")[GetParam()];
	test::StagePlayer player(row["mapID"].toInt());
	// A way of one point begins a line but never extends it, which is as near to no line as play()
	// allows.
	EXPECT_LT(player.play({{0, 250}}, 1).seconds, 6);
	// play() runs odd seeds at 60 frames a second and even ones at 30, so these three cover both.
	for (uint32_t seed : {11, 12, 13}) {
		auto played = player.play(solutions[GetParam() - 1], seed);
		// play() stops at 10.5 seconds unless told otherwise, so a stage asking for longer would
		// need a higher limit. A blocked line counts as 0 seconds, and played.by says so.
		EXPECT_GE(played.seconds, row["winCondition"].at(1).toReal()) << "seed " << seed << ": " << played.by;
		EXPECT_LT(played.length, row["lengthMax"].toReal());
	}
}

// One straight line over the pit, from rim to rim.
TEST(StageLineTest, LetsNoWaspThrough)
{
	engine::FileUtils files;
	test::StagePlayer player(1);
	for (uint32_t seed = 1; seed <= 24; seed++) {
		auto played = player.play({{-300, -207}, {300, -207}}, seed);
		EXPECT_GE(played.seconds, 10) << "seed " << seed << ": " << played.by;
	}
}

// Nobody draws a line exactly where the hand has shown it.
TEST(StageLineTest, HoldsBesideWhereTheHandShowsIt)
{
	engine::FileUtils files;
	constexpr double beside = 12;
	const engine::Value lines = game::util::readTableText(files.read("stages/tinySaveDogGuidePathLineData.txt"));
	for (auto [mapID, line] : lines.entries()) {
		test::StagePlayer player(mapID.toInt());
		for (uint32_t seed = 1; seed <= 4; seed++) {
			std::vector<Point> way;
			for (const engine::Value &point : line["points"].items())
				way.push_back({point.at(1).toReal() + (seed % 2 ? beside : -beside), point.at(2).toReal() + beside});
			auto played = player.play(way, seed);
			EXPECT_GE(played.seconds, 10) << "map " << mapID.toText() << " seed " << seed << ": " << played.by;
		}
	}
}

// The end of the range is left out, so this runs stages 1 to 20, one for each entry of solutions;
// a new stage needs a line there and a higher end here.
INSTANTIATE_TEST_SUITE_P(All, StagesTest, testing::Range(1, 21));
