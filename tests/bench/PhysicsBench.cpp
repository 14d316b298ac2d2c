/*
 * Builds a stage from its text files, draws a long line, starts the game with eight wasps and
 * returns the mean milliseconds of work in a frame.
 */
#include "app/common/util/serialize.h"
#include "app/game/TinyGame/TinySaveDogStage.h"
#include "bench/Bench.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

using namespace engine;

// The line game at its fullest: eight wasps press a line of 400 pieces onto the ground.
BENCH("a frame of eight wasps and a line of 400 pieces, ms", 2)
{
	FileUtils files;
	Director director;
	PhysicsLoan physics;
	physics->setGravity({});
	auto read = [](const char *name) { return game::util::readTableText(engine::files().read(std::string("stages/") + name)); };
	Ref<Node> root = make<Node>();
	director.scene().addChild(root);
	auto &stage = *root->as<game::TinySaveDogStage>();
	stage.initStage(read("tinySaveDogMaps/tinySaveDog_1.txt"), read("tinySaveDogPhysicsConfigs.txt"));
	stage.beginLine({-300, -160});
	// The points lie 1.5 apart and end at x = 300, in a wave 30 high around -160.
	for (int i = 1; i <= 400; i++)
		stage.extendLine({-300 + i * 1.5, -160 + 30 * std::sin(i * 0.2)});
	stage.commitLine();
	// Looks for a seed whose first draw from 5 to 8 is 8. Seeding again with it undoes that draw,
	// so the game starts from the same state; the look for wasp_8 then checks that there are
	// eight.
	uint32_t seed = 0;
	do
		seedRandom(++seed);
	while (randomWhole(5, 8) < 8);
	seedRandom(seed);
	stage.startGameplay();
	if (!root->childByName("wasp_8"))
		return 1e9;
	constexpr int frames = 240;
	// Three seconds of game time go by unmeasured, then four are measured.
	for (int i = 0; i < 180; i++) // until they are there
		director.frame(1.0 / 60);
	double begin = bench::worked();
	for (int i = 0; i < frames; i++)
		director.frame(1.0 / 60);
	return 1000 * (bench::worked() - begin) / frames;
}
