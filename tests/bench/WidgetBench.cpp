/*
 * Measures what a long list costs, once for a touch that has to find its widget and once for a
 * frame while a finger drags it. Both build the same 300 rows with a button each outside the timed
 * part, and give the seconds of the timed part times 1000. The painter writes to a recording Gpu,
 * so no graphics chip is timed.
 */
#include "bench/Bench.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Painter.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/ListView.h"

using namespace engine;

namespace {

// A list of 300 rows with a button each, as long lists are before they are made to recycle.
struct LongList {
	// Members are built from here downwards and destroyed in reverse, so files and director
	// outlast the list.
	FileUtils files{"/tmp/"};
	Director director;
	Painter painter{std::make_unique<RecordingGpu>()};
	Ref<ListView> list = make<ListView>(Size{600, 1000});
	LongList()
	{
		director.scene().addChild(list);
		for (int i = 0; i < 300; i++) {
			auto row = make<Widget>();
			row->setContentSize(600, 100);
			row->setTouchEnabled(true);
			auto button = make<Button>("btn_green");
			button->setTitleText("Go");
			button->setPosition(500, 50);
			row->addChild(button);
			list->addChild(row);
		}
	}
};

} // namespace

BENCH("a touch among 600 widgets, ms", 0.3)
{
	LongList all;
	return 1000 * bench::seconds([&] {
			   all.director.touches().touch(0, TouchPhase::began, {500, 500});
			   all.director.touches().touch(0, TouchPhase::ended, {900, 500});
		   });
}

BENCH("a frame while a list of 300 rows is dragged, ms", 1)
{
	LongList all;
	double y = 100;
	all.director.touches().touch(0, TouchPhase::began, {300, y});
	return 1000 * bench::seconds([&] {
			   // One step a call from 100 up to 901, then back to 100, so that the finger moves in
			   // every frame.
			   y = y > 900 ? 100 : y + 1;
			   all.director.touches().touch(0, TouchPhase::moved, {300, y});
			   all.director.frame(1 / 60.0);
			   all.painter.begin(all.director.screen().realSize, all.director.screen().sizeInPixels);
			   all.director.draw(all.painter);
			   all.painter.end();
		   });
}
