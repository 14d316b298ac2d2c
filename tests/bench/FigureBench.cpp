/*
 * Times a frame with ten animated skeletons and one with an empty scene, and returns the
 * difference as a share of a frame of 1/60 second. play() fills the scene, moves and draws it
 * through a RecordingGpu, and is called once for each count.
 */
#include "bench/Bench.h"
#include "engine/draw/Gpu.h"
#include "engine/files/FileUtils.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Director.h"

using namespace engine;

BENCH("ten figures that move, in hundredths of a frame", 3)
{
	constexpr double frame = 1 / 60.0;
	FileUtils files{"/tmp/"};
	Director director;
	Painter painter{std::make_unique<RecordingGpu>()};
	const char *heroes[] = {"princess_fire_1", "lord_ice_2", "princess_nature_5", "lord_dark_9", "lord_holy_21"};
	size_t drawn = 0;
	auto play = [&](int count) {
		director.scene().removeAllChildren();
		for (int i = 0; i < count; i++) {
			auto hero = make<Skeleton>(std::string("spine/action_hero_") + heroes[i % 5] + ".skel");
			hero->setScale(0.27);
			hero->setPosition(60 + 50 * i, 300);
			hero->setAnimation(0, i % 2 ? "attack" : "idle", true);
			director.scene().addChild(hero);
		}
		auto run = [&] {
			director.frame(frame);
			painter.begin(director.screen().realSize, director.screen().sizeInPixels);
			director.draw(painter);
			painter.end();
		};
		// Two frames go untimed, so that what the first ones do once stays out of the measure.
		run();
		run();
		drawn = painter.cornersWritten();
		return bench::seconds(run);
	};
	double empty = play(0);
	double full = play(10);
	// With 0.1 ms for the empty scene and 0.4 ms for the full one, 0.3 / 16.67 * 100 gives 1.8.
	// Too few corners give 1e9, far above the bound.
	return drawn > 2000 ? (full - empty) / frame * 100 : 1e9; // all of them are there, and all move
}
