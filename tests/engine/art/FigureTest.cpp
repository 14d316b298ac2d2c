/*
 * Tests figures written as text, from reading them to drawing them in the game. The first tests
 * read short texts, pose the bones and follow one point, or collect the log to compare the
 * mistakes found. Then the packaged figures are read and drawn through Recipes, and a Skeleton is
 * shown in a scene while its pictures are still being painted. Where the log is collected, the
 * former sink is put back before the messages are checked.
 */
#include "engine/art/Figure.h"
#include "engine/art/Recipes.h"
#include "engine/base/Log.h"
#include "engine/draw/Gpu.h"
#include "engine/files/FileUtils.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Director.h"
#include "support/until.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;

namespace {

std::shared_ptr<const Figure> read(std::string_view text, std::shared_ptr<const Figure> base = nullptr)
{
	// Whatever name a text asks for after "like", it gets this base.
	return Figure::read("test", text, [&](const std::string &) { return base; });
}

// Indentation tells which bone hangs on which. Positions are those in the figure as a whole: the
// hand is 10 to the right of the arm, which turns about 0 0.
const char *const arm = R"(stands 0 100 2
bones
	root 0 100
		arm 0 0
			hand 10 0
slots
	sleeve arm+hand
	ring hand
movements
	swing 1
		event 0.5 blow
		arm turn 0:0 1:90
	lift 1
		arm turn to 0:~ 0.5:-90 1:~
		ring picture 0:ring 0.5:gem
names
	swing throw
)";

// Starts from rest, adds one movement at the given time and returns where the point that lies at
// (20, 0) at rest has gone. The movement must exist, since its pointer is followed unchecked.
Point tipOf(const Figure &figure, const char *movement, double time)
{
	Figure::Pose pose = figure.atRest();
	figure.add(*figure.movement(movement), time, pose);
	std::vector<Affine> bones;
	figure.place(pose, bones);
	return bones[size_t(figure.bone("hand"))]({20, 0});
}

} // namespace

TEST(FigureTest, BonesCarryWhatHangsOnThemAndMovementsTurnThem)
{
	auto figure = read(arm);
	// The names section lets "throw" find swing, which has turned the arm by 90 degrees at second
	// 1: (20, 0) goes to (0, 20).
	Point down = tipOf(*figure, "throw", 1); // clockwise, y down
	EXPECT_NEAR(0, down.x, 1e-4);
	EXPECT_NEAR(20, down.y, 1e-4);
	std::vector<Affine> bones;
	figure->place(figure->atRest(), bones);
	Point still = figure->bend(figure->slots[0], bones, {13, 5});
	EXPECT_NEAR(13, still.x, 1e-4);
	EXPECT_NEAR(5, still.y, 1e-4);

	// another one of its kind stands differently by itself, but lifts its arm as high
	auto other = read("like test\nstance\n\tarm turn 40\n", figure);
	// At 0 the arm stands at its own 40 degrees. At 0.5 "turn to" sets -90 whatever the stance;
	// added to it, that would be only -50.
	Point own = tipOf(*other, "lift", 0), high = tipOf(*other, "lift", 0.5);
	EXPECT_NEAR(20 * std::cos(40 * M_PI / 180), own.x, 1e-4);
	EXPECT_NEAR(0, high.x, 1e-4);
	EXPECT_NEAR(-20, high.y, 1e-4);

	// one that turns along with another does so on top of what it hangs on
	auto cuffed = read("like test\nbones\n\troot\n\t\thand 0 0 arm 0.5\n", figure);
	// The arm's 90 degrees and half of them again make 135, hence x below zero and y above it.
	Point half = tipOf(*cuffed, "throw", 1);
	EXPECT_NEAR(-20 * std::cos(M_PI / 4), half.x, 1e-4);
	EXPECT_NEAR(20 * std::cos(M_PI / 4), half.y, 1e-4);

	// it does what the other does, and more
	auto moved = read("like test\nmovements\n\tlift 1\n\t\twith lift\n\t\tarm x 0:0 0.5:7\n", figure);
	// The 7 comes from the arm's own shift, the -20 from the lift that is taken over.
	EXPECT_NEAR(7, tipOf(*moved, "lift", 0.5).x, 1e-4);
	EXPECT_NEAR(-20, tipOf(*moved, "lift", 0.5).y, 1e-4);

	// names of its own come before those of its kind, and before the one for all others
	auto named = read("like test\nnames\n\tlift throw\n", read(std::string(arm) + "\tswing *\n"));
	EXPECT_EQ("lift", named->movement("throw")->name);
	EXPECT_EQ("swing", named->movement("dance")->name);
}

TEST(FigureTest, MistakesAreNamedByTheirLines)
{
	std::vector<std::string> told;
	LogSink before = setLogSink([&](std::string_view line) { told.emplace_back(line); });
	// Reading goes on after a mistake, so one text yields six messages, with lines counted from 1.
	// The last movement has two keys at time 0, which is already out of order.
	read("bones\n\troot 0 0\n\t\tarm 0 zero\nslots\n\thand fist\nmovements\n\tfall 0\n\tfall 1\n\t\troot spin 0:1\n\t\troot turn "
		 "0:1 0:2\nfeathers\n");
	setLogSink(before);
	std::string all;
	for (auto &line : told)
		all += line + "\n";
	EXPECT_EQ("figure test line 3: a number is expected, not \"zero\"\n"
			  "figure test line 5: no bone is called fist\n"
			  "figure test line 7: a movement has a name and a length in seconds\n"
			  "figure test line 9: nothing called root has spin\n"
			  "figure test line 10: keys stand in the order of their times\n"
			  "figure test line 11: nothing is called feathers\n",
			  all);
}

// Every figure is read and drawn once, small; whatever is wrong with one is logged, and fails the test.
TEST(FigureTest, AllFiguresCanBeDrawn)
{
	std::vector<std::string> told;
	LogSink before = setLogSink([&](std::string_view line) { told.emplace_back(line); });
	Recipes recipes;
	for (const char *folder : {"spine", "spineEffect", "testSpine"}) {
		std::error_code none;
		// With the error code, a folder that is absent counts as empty and does not throw.
		for (auto &entry : std::filesystem::directory_iterator(FileUtils::defaultPackagedPath() + folder, none)) {
			if (entry.path().extension() != ".skel")
				continue;
			std::string who = Recipes::whoIn(entry.path().string());
			auto figure = recipes.figure(who);
			ASSERT_TRUE(figure) << who;
			size_t drawn = 0;
			for (auto &part : recipes.drawParts(who, figure->pictures, 0.3))
				drawn += !part.pixels.rgba.empty();
			EXPECT_TRUE(drawn > 0 || figure->pictures.empty()) << who;
			// Only figures in the spine folder must know these movements. The std::string makes
			// this compare text, not pointers.
			for (const char *movement : {"idle", "attack", "skill", "hit", "death", "happy", "talk"})
				EXPECT_TRUE(figure->movement(movement) || folder != std::string("spine")) << who << " " << movement;
		}
	}
	setLogSink(before);
	for (auto &line : told)
		ADD_FAILURE() << line;
}

// Painting a figure takes longer than a frame may.
TEST(FigureTest, TheGameGoesOnWhileAFigureIsPainted)
{
	FileUtils files{"/tmp/"};
	Director director;
	Painter painter{std::make_unique<RecordingGpu>()};
	auto cornersDrawn = [&] {
		painter.begin(director.screen().realSize, director.screen().sizeInPixels);
		director.draw(painter, 0.004);
		painter.end();
		return painter.cornersWritten();
	};
	auto hero = make<Skeleton>("spine/action_hero_lord_ice_2.skel");
	hero->setScale(0.3);
	hero->setPosition(200, 200);
	director.scene().addChild(hero);
	// The first frame comes without the figure, as it must not wait for the painting.
	EXPECT_EQ(0u, cornersDrawn());
	size_t drawn = 0;
	EXPECT_TRUE(test::until([&] { return drawn > 0; }, [&] { drawn = cornersDrawn(); }));
	EXPECT_GT(drawn, 100u);

	hero->load("spine/action_hero_lord_dark_9.skel", {});
	// Switched off after the load was asked for, yet the very next frame must show the new figure.
	hero->setAsyncLoad(false);
	EXPECT_GT(cornersDrawn(), 100u);
}
