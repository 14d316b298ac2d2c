/*
 * Measures node trees in two ways: whether taking children out and putting them back costs the
 * same for each however many there are, and how long a generated layout takes to load. Both
 * include a director.frame(0) in the time, so what that frame does with the new tree counts too.
 */
#include "bench/Bench.h"
#include "engine/draw/Pictures.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"

using namespace engine;

BENCH("a child taken out with all 8,000, by one of 80", 3)
{
	FileUtils files("/tmp/kingdom-bench/");
	Director director;
	auto takeOut = [&](int count) {
		auto parent = make<Node>();
		for (int i = 0; i < count; i++)
			parent->addChild(make<Node>());
		double seconds = bench::seconds([&] {
			// A copy, since the parent is emptied before the loop adds them again.
			auto children = parent->getChildren();
			parent->removeAllChildren();
			for (auto &child : children)
				parent->addChild(child);
			director.frame(0);
		});
		return seconds / count;
	};
	// Both sides are seconds per child, so 1 means that the cost grows in step with the number.
	// Work that grew with its square would give about 100.
	return takeOut(8000) / takeOut(80);
}

BENCH("milliseconds to load a screen of 300 nodes", 4)
{
	FileUtils files("/tmp/kingdom-bench/");
	Director director;
	Layouts layouts;
	std::string text = "screen300 : panelFull\n  nodeMain\n";
	for (int i = 0; i < 30; i++)
		text += "    row" + std::to_string(i) + " : listItem center," + std::to_string(i * 120) + "\n      labName text=\"Row " +
				std::to_string(i) + "\"\n      btnGo text=Go\n";
	layouts.define("screen300", text);
	return 1000 * bench::seconds([&] {
			   bench::keep(loadLayout("screen300"));
			   director.frame(0);
		   });
}
